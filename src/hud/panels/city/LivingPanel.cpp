/*
 * Builds a three-tab window for resident goals, the bank account and zoo shifts, and the prompt
 * that opens it near a bank or at the zoo. For a given tab, TextOf writes the summary and
 * ActionsOf lists the buttons, both from the current NetworkCityLiving state. Buttons that change
 * something go through Request, which only sends the action; the panel itself alters no balance or
 * stage. Map buttons go through Track, which moves a single shared marker object.
 */
#include "hud/panels/city/LivingPanel.h"

#include "game/economy/living/CityLivingCatalog.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

constexpr LivingAction Transfers[] = {LivingAction::Deposit100,   LivingAction::Deposit1000,
                                      LivingAction::Deposit10000, LivingAction::Withdraw100,
                                      LivingAction::Withdraw1000, LivingAction::Withdraw10000};

} // namespace

// The prompt picks its tab when pressed, testing the bank first just as Update does, so caption
// and opened tab agree even where bank and zoo overlap.
LivingPanel::LivingPanel(CompactCityHud& hud)
    : TabbedActionsPanel(hud), living(Own<NetworkCityLiving>()),
      target(CreateWorldObject("LivingDestination")),
      prompt(hud, "Банк / смотритель", 140, {390, 60},
             [this] { OpenTab(living->AtBank() ? Bank : Zoo); })
{
    AddMenuShortcut("Жизнь в городе 407", [this] { OpenTab(Goals); });
    SceneObject& card = BuildWindow("CityLiving", {1080, 880});
    UiKit::Title(card, "ЖИЗНЬ В ГОРОДЕ 407", {0, 384}, {990, 48}, 30);
    // Captions follow the order of Tab (Goals 0, Bank 1, Zoo 2), the numbers that TextOf and
    // ActionsOf compare against.
    AddTabs({"Мой путь", "Банковский счёт", "Работа в зоопарке"}, 314, 340, {326, 55});
    UiKit::Inset(card, "Summary", {0, 187}, {1010, 170});
    text = UiKit::LeftLabel(card, {}, {0, 187}, {980, 170}, 22);
    // Rows are 48 high and step down by 55 (65, 10, -45 and so on), leaving a gap of 7. The number
    // of slots follows the goals, while the bank tab returns seven actions and the zoo tab four.
    for (int i = 0; i < CityLivingRules::GoalCount; ++i)
        AddSlot({0, 65 - 55 * i}, {980, 48});
    UiKit::Button(card, "Закрыть", {0, -381}, {500, 54}, [this] { Close(); });
}

std::string LivingPanel::TextOf(int tab) const
{
    // The delivery bonus is one less than the rank: rank 1 gives 0%, rank 20 gives 19%.
    if (tab == Goals)
        return fmt::format("Ранг жителя: {} / 20 · выполнено работ: {}\nСледующий ранг: каждые 5 "
                           "работ. Бонус к оплате доставки в Кул-Шариф: {}%.\n{}",
                           living->Rank(), living->State().jobs, living->Rank() - 1,
                           living->Notice());
    if (tab == Bank)
        return fmt::format(
            "Наличные: {} ₽\nНа банковском счёте: {} ₽ · без процентов и комиссии\n{}",
            Money::Rubles(Own<NetworkWallet>()->BalanceKopeks()),
            Money::Rubles(living->State().bank), living->Notice());
    const LivingPlace* stand = NextCareStand();
    return fmt::format("Помощник смотрителя · оплата {} ₽ за смену\n{}\n{}",
                       Money::Spelled(CityLivingRules::ZooWage),
                       stand ? "Передайте корм: " + stand->title
                             : "Получите корм у служебной стойки у входа.",
                       living->Notice());
}

std::vector<LivingPanel::Action> LivingPanel::ActionsOf(int tab)
{
    return tab == Goals ? GoalActions() : (tab == Bank ? BankActions() : ZooActions());
}

std::vector<LivingPanel::Action> LivingPanel::GoalActions()
{
    std::vector<Action> actions;
    for (int goal = 0; goal < CityLivingRules::GoalCount; ++goal) {
        // One bit per goal, goal 0 being the lowest: a value of 5 (binary 101) marks goals 0 and 2
        // as paid out and leaves goal 1 open.
        const bool rewarded = living->State().goals >> goal & 1;
        const bool claimable = !rewarded && living->GoalReady(goal);
        const std::string mark =
            claimable ? fmt::format("Забрать +{} ₽ · ", NetworkCityLiving::GoalRubles[goal])
                      : (rewarded ? "✓ " : "○ ");
        actions.push_back(Request(mark + NetworkCityLiving::GoalNames[goal],
                                  LivingAction::ClaimGoal, claimable, goal));
    }
    return actions;
}

std::vector<LivingPanel::Action> LivingPanel::BankActions()
{
    std::vector<Action> actions;
    const bool atBank = living->AtBank();
    // The caption test relies on LivingAction declaring the deposits before Withdraw100 and the
    // other withdrawals after it.
    for (const LivingAction action : Transfers)
        actions.push_back(
            Request(fmt::format("{} {} ₽", action < LivingAction::Withdraw100 ? "Внести" : "Снять",
                                Money::Spelled(CityLivingRules::TransferAmount(action))),
                    action, atBank));
    const int nearest = living->NearestBank();
    // Not built through Request, so it stays usable while a request is pending. A negative index
    // means no bank was found, and disabling the button keeps it from reaching the lookup.
    actions.push_back({"Ближайший банк на карте",
                       [this, nearest] { Track(living->catalog->banks.at(nearest)); },
                       nearest >= 0});
    return actions;
}

std::vector<LivingPanel::Action> LivingPanel::ZooActions()
{
    const LivingPlace* stand = NextCareStand();
    const bool onShift = stand != nullptr;
    // Copied rather than pointed to, because the button keeps it after this method returns and the
    // off-shift entrance is only a temporary.
    const LivingPlace goal =
        onShift ? *stand : LivingPlace{"Зоопарк · работа смотрителя", living->catalog->zooEntrance};
    return {Request("Начать смену", LivingAction::StartZoo, !onShift),
            Request("Передать корм смотрителю", LivingAction::CareZoo,
                    onShift && living->Near(stand->point)),
            Request("Отменить смену", LivingAction::CancelZoo, onShift),
            {"Показать цель на карте", [this, goal] {
                 // The stage is captured at the press, so the condition holds until the shift
                 // moves on: shown at stage 1, it turns false at stage 2 or on cancelling.
                 Track(goal,
                       [this, stage = living->ZooStage()] { return living->ZooStage() == stage; });
             }}};
}

// Readiness is sampled when the action is built, so the list has to be rebuilt before a button
// reflects a finished request. Callers other than the goal list leave goal at 0.
LivingPanel::Action LivingPanel::Request(std::string caption, LivingAction action, bool enabled,
                                         int goal)
{
    return {std::move(caption), [this, action, goal] { living->Request(action, goal); },
            enabled && living->requests.Ready()};
}

// Stages count from 1 and stands from 0: stage 1 leads to care[0], stage 2 to care[1]. Stage 0
// means no shift.
const LivingPlace* LivingPanel::NextCareStand() const
{
    return living->ZooStage() > 0 ? &living->catalog->care.at(living->ZooStage() - 1) : nullptr;
}

bool LivingPanel::AtZoo() const
{
    const LivingPlace* stand = NextCareStand();
    return living->Near(living->catalog->zooEntrance) || (stand && living->Near(stand->point));
}

// Each call moves the same object, so a new destination replaces the previous one. An empty
// condition is passed on for banks.
void LivingPanel::Track(const LivingPlace& place, std::function<bool()> needed)
{
    target->SetPosition(place.point);
    ShowOnMap(*target, place.title, std::move(needed));
}

void LivingPanel::Update(bool free)
{
    const bool offered = free && !Player().InTransport();
    if (offered && living->AtBank())
        prompt.Show("Банковский счёт");
    else if (offered && AtZoo())
        prompt.Show("Работа смотрителя");
    else
        prompt.Hide();
}

} // namespace Zolvan
