/*
 * Builds a window of four cards (hero, acquaintances, first work, garage) and a separate
 * invitation box on the HUD. Refresh fills the window from the player's identity, jobs, wallet,
 * contract and garage state, while the buttons send requests or open other panels. Update decides
 * whether the invitation shows, and it also builds `preferenceKey`, which DismissHint needs before
 * it can store the refusal. RefreshWork and OpenStoryContract test the same conditions in the same
 * order, so they have to change together.
 */
#include "hud/panels/work/FirstStepsPanel.h"

#include "engine/core/Preferences.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/PlayerGarage.h"
#include "game/session/progression/StarterJourney.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/cards/WorkRouter.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/CharacterCreator.h"
#include "hud/panels/Coins.h"

namespace Zolvan {
namespace {

// Limits how often Update repeats the invitation's checks, to about four times a second.
constexpr double InvitationCheckSeconds = 0.25;

// The city contracts that the story's people stand for.
constexpr int MiraContract = 0;
constexpr int NikaContract = 2;
constexpr int AsyaContract = 4;

UiText& AddBody(SceneObject& card, std::string text = {})
{
    return UiKit::LeftLabel(card, std::move(text), {0, 18}, {435, 92}, 20);
}

// Takes the same place as a pair of half buttons, so a card with both has to show one or the
// other, as RefreshGarage does by ownership.
UiButton& AddWideButton(SceneObject& card, std::string caption, std::function<void()> action)
{
    return UiKit::Button(card, std::move(caption), {0, -84}, {435, 57}, std::move(action),
                         Anchor::Center, 21);
}

// `side` is -1 for left or 1 for right: positions -112 and 112 with a width of 211 leave a gap of
// 13.
UiButton& AddHalfButton(SceneObject& card, float side, std::string caption,
                        std::function<void()> action)
{
    return UiKit::Button(card, std::move(caption), {side * 112, -84}, {211, 57}, std::move(action),
                         Anchor::Center, 19);
}

// The checks run in order, so the car counts only once a job is done: an owner with no jobs still
// reads about the first order.
std::string_view HeroStory(bool created, int jobs, bool ownsCar)
{
    if (!created)
        return "Ты приехал в город без связей.\nВыбери имя и внешность —\nМира подскажет, с чего "
               "начать.";
    if (jobs == 0)
        return "Мира ждёт у склада.\nКофейной точке нужна поставка.\nВозьми первый заказ ниже.";
    if (ownsCar)
        return "Первый ключ у тебя.\nБери водительские заказы\nи развивай своё дело.";
    return "Тебя уже знают в квартале.\nВыбери, кому помочь дальше,\nи заработай на свои колёса.";
}

// Names one missing step at a time, in the order jobs, cash, hero; the garage's availability
// matters once those are met.
std::string_view SavingAdvice(bool created, int jobs, int64_t cash, bool available)
{
    if (jobs < StarterJourney::RequiredJobs)
        return "Освойся в городе: выполни три работы.";
    if (cash < StarterJourney::CarPrice)
        return "Продолжай работать или сними деньги в банке.";
    if (!created)
        return "Осталось создать героя.";
    return available ? "Накоплено! Можно купить свой седан." : PlayerGarage::NotAvailable;
}

} // namespace

FirstStepsPanel::FirstStepsPanel(CompactCityHud& hud) : HudPanel(hud)
{
    AddMenuShortcut("История / гараж", [&hud] { hud.OpenFirstSteps(); });
    SceneObject& card = BuildWindow("FirstSteps", {1060, 880});
    heading = UiKit::Title(card, "ТВОЯ ПЕРВАЯ ИСТОРИЯ / ZOLVAN", {0, 376}, {970, 48}, 29);
    UiKit::Label(card, "Бесплатная альфа · покупки только за заработанные игровые монеты", {0, 321},
                 {970, 44}, 20)
        .color = UiTheme::Muted;
    BuildCards();
    UiKit::Label(card, "Слева — движение пальцем, справа — камера. ПК: WASD и ПКМ.", {0, -295},
                 {970, 42}, 20)
        .color = UiTheme::Muted;
    route = UiKit::Button(card, "К парковке", {-250, -376}, {460, 58}, [this] { TrackGarage(); });
    UiKit::Button(card, "Понятно, в город", {250, -376}, {460, 58}, [this] {
        DismissHint();
        Close();
    });
    BuildInvitation();
}

SceneObject& FirstStepsPanel::AddCard(std::string name, Vec2 position, std::string title)
{
    SceneObject& card = UiKit::Inset(View(), std::move(name), position, {480, 255}).Object();
    UiKit::LeftLabel(card, std::move(title), {0, 92}, {435, 42}, 24).color = {0.73f, 0.93f, 0.82f};
    return card;
}

void FirstStepsPanel::BuildCards()
{
    SceneObject& hero = AddCard("GuideHero", {-250, 152}, "01 / Твой герой");
    heroText = AddBody(hero);
    AddWideButton(hero, "Открыть героя", [this] { hud.OpenIdentity(); });

    SceneObject& people = AddCard("GuideControls", {250, 152}, "02 / Знакомые в городе");
    AddBody(people, "Выбирай: доставка или сервис.\nАся ждёт груз для медпункта.\nНика — помощника "
                    "у автомата.");
    AddHalfButton(people, -1, "Ася · доставка", [this] { OpenStoryContract(AsyaContract); });
    AddHalfButton(people, 1, "Ника · сервис", [this] { OpenStoryContract(NikaContract); });

    SceneObject& work = AddCard("GuideWork", {-250, -123}, "03 / Первые монеты");
    workText = AddBody(work);
    jobButton =
        AddWideButton(work, "Выбрать доставку", [this] { OpenStoryContract(MiraContract); });
    UiKit::Select(*jobButton, true);

    // Makes the click handler for one garage action. The handler copies `action` because it
    // outlives BuildCards, and it redraws the panel right after sending the request.
    const auto request = [this](int action) {
        return [this, action] {
            Own<NetworkProgression>()->RequestGarage(action);
            Refresh();
        };
    };
    SceneObject& garage = AddCard("GuideGarage", {250, -123}, "04 / Первый личный седан");
    garageText = UiKit::LeftLabel(garage, {}, {0, 14}, {435, 118}, 18);
    buy = AddWideButton(garage,
                        fmt::format("Купить · {} ₽", Money::Spelled(StarterJourney::CarPrice)),
                        request(NetworkProgression::BuyCar));
    take = AddHalfButton(garage, -1, "Выдать машину", request(NetworkProgression::IssueCar));
    store = AddHalfButton(garage, 1, "На хранение", request(NetworkProgression::StoreCar));
}

void FirstStepsPanel::BuildInvitation()
{
    // Hung on the HUD and not on the window's card, so it can show while the guide is closed.
    invitation =
        UiKit::Box(hud, "FirstStepsInvitation", {255, -466}, {480, 62}, Anchor::TopLeft).Object();
    UiKit::Select(UiKit::Button(
                      invitation, "Первый раз? Начни с первых шагов", {-33, 0}, {414, 62},
                      [this] { hud.OpenFirstSteps(); }, Anchor::Center, 20),
                  true);
    UiKit::Button(invitation, "×", {210, 0}, {60, 62}, [this] { DismissHint(); });
    HideHint();
}

// Without a key there is nothing to store under, so the box is just hidden for now and Update may
// show it again.
void FirstStepsPanel::DismissHint()
{
    if (!preferenceKey.empty()) {
        Preferences::SetInt(preferenceKey, 1);
        Preferences::Save();
    }
    HideHint();
}

void FirstStepsPanel::Update(bool free)
{
    // Hiding comes before the throttle and takes effect at once; showing may wait for the next
    // check.
    if (!free)
        HideHint();
    if (!nextInvitationCheck.TryStart(InvitationCheckSeconds))
        return;

    const NetworkBusiness& business = *Own<NetworkBusiness>();
    const auto streamer = WorldChunkStreamer::Active();
    const bool ready = Player().IsOwner() && business.WorkReady() &&
                       !business.WorkIdentity().empty() && streamer && streamer->Ready();
    // Built once the work identity is known and kept from then on. The identity in the key
    // separates one character's answer from another's.
    if (ready && preferenceKey.empty())
        preferenceKey = "Zolvan.FirstSteps.v1." + business.WorkIdentity();

    // `ready` stands first: it implies a filled key, so the preference is not read under an empty
    // name. The box also needs a player who is free, alive, outside transport and without an owned
    // car, the character creator's `Offered`, and a stored value of 0, which DismissHint turns
    // into 1.
    invitation->SetActive(ready && free && Own<NetworkProgression>()->OwnedCar() == 0 &&
                          hud.Call<CharacterCreator>(&CharacterCreator::Offered) && PlayerAlive() &&
                          !Player().InTransport() && Preferences::GetInt(preferenceKey) == 0);
}

void FirstStepsPanel::Refresh()
{
    const NetworkProgression& progression = *Own<NetworkProgression>();
    const bool created = Own<NetworkIdentity>()->Created();
    const int jobs = progression.PersonalFacts().jobs;
    const int chapter = StarterJourney::Chapter(created, jobs, progression.OwnedCar());
    heading->text = "ПЕРВАЯ ИСТОРИЯ / " + Text::Upper(StarterJourney::Title(chapter));
    heroText->text = HeroStory(created, jobs, progression.OwnedCar() == 1);
    RefreshWork();
    RefreshGarage();
}

// An active contract comes before waiting payment, and both before a new order, matching where
// OpenStoryContract sends the click. That keeps the caption true to what the button does.
void FirstStepsPanel::RefreshWork()
{
    const NetworkBusiness& business = *Own<NetworkBusiness>();
    if (business.ContractActive()) {
        workText->text = "У тебя уже есть активный контракт.\nКарта покажет следующую "
                         "точку.\nНовый заказ не заменит текущий.";
        jobButton->SetCaption("Показать маршрут");
    } else if (PaymentReady()) {
        workText->text = "Оплата за работу уже готова.\nОткрой биржу и получи выплаты.\nМонеты "
                         "зачисляются на сервере.";
        jobButton->SetCaption("Забрать оплату");
    } else {
        workText->text =
            "Получение → доставка → оплата.\nУ метки постой 3 секунды.\nДеньги забери на бирже.";
        jobButton->SetCaption("Выбрать доставку");
    }
    jobButton->interactable = business.WorkReady() && !business.WorkBusy();
}

void FirstStepsPanel::RefreshGarage()
{
    const NetworkProgression& progression = *Own<NetworkProgression>();
    const bool created = Own<NetworkIdentity>()->Created();
    const int jobs = progression.PersonalFacts().jobs;
    const int64_t cash = Own<NetworkWallet>()->BalanceKopeks();
    const bool available = Own<PlayerGarage>()->Available();
    const bool owned = progression.OwnedCar() == 1;
    const bool out = bool(progression.PersonalCar());

    // The job count is capped: with three required, five finished jobs read as 3 / 3. Cash is
    // shown uncapped.
    garageText->text = owned ? fmt::format("{}\nПосле выхода машина уходит на хранение.",
                                           progression.GarageNotice())
                             : fmt::format("Работы: {} / {}\nНаличные: {} / {} ₽\n{}",
                                           std::min(jobs, StarterJourney::RequiredJobs),
                                           StarterJourney::RequiredJobs, Coins(cash),
                                           Money::Spelled(StarterJourney::CarPrice),
                                           SavingAdvice(created, jobs, cash, available));
    route->SetCaption(out ? "К моей машине" : "К парковке");
    UiKit::SetActive(buy, !owned);
    UiKit::SetActive(take, owned);
    UiKit::SetActive(store, owned);
    // Buying needs both the garage's availability and CanBuy's consent. The other two buttons
    // depend on `out` in opposite ways, so at most one of them is enabled.
    buy->interactable =
        available && StarterJourney::CanBuy(created, jobs, progression.OwnedCar(), cash);
    take->interactable = owned && !out;
    store->interactable = owned && out;
    // Can switch buttons off but not on, as &= keeps a false value false. The list copies the
    // references, so the writes still reach the buttons themselves.
    for (const auto& button : {buy, take, store})
        button->interactable &= Own<PlayerGarage>()->requests.Ready();
}

// One credit above zero is enough; zero amounts do not count, and an empty list gives false.
bool FirstStepsPanel::PaymentReady() const
{
    return std::ranges::any_of(Own<NetworkBusiness>()->Board().credits,
                               [](const WorkCredit& credit) { return credit.amount > 0; });
}

// The id matters in the last case alone. With a contract running the click tracks it, and with
// payment waiting it opens the work board, so the three story buttons then do the same thing.
void FirstStepsPanel::OpenStoryContract(int id)
{
    if (Own<NetworkBusiness>()->ContractActive())
        hud.Call<WorkRouter>(&WorkRouter::TrackWork);
    else if (PaymentReady())
        hud.OpenWork();
    else
        hud.OpenContractBriefing(id);
}

// With the car out, the map points at it; otherwise the map opens and looks for the nearest
// parking place that PlayerGarage serves.
void FirstStepsPanel::TrackGarage()
{
    if (const auto car = Own<NetworkProgression>()->PersonalCar()) {
        ShowOnMap(car->Object(), "Мой седан");
        return;
    }

    Close();
    const auto servesGarage = [](const CityMapPlace& place) {
        return PlayerGarage::Serves(place.parkingId);
    };
    CityNavigation& map = *hud.Navigation();
    map.Open();
    // With no match nothing new is tracked and the map just stays open.
    if (map.SelectNearest(servesGarage))
        map.TrackSelection();
}

} // namespace Zolvan
