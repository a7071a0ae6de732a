/*
 * Lays out the front page of the work exchange once, then redraws its texts and button states from
 * the business state on each Refresh. The constructor creates the widgets that Refresh later
 * writes to, with the offers and the hiring row split into their own builders. A press may send a
 * request through WorkView::Request, open another view, or raise one of the counters page,
 * kindChoice and payChoice, which the refresh that follows wraps back into range.
 */
#include "hud/panels/work/WorkBoardPanel.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkWallet.h"
#include "hud/cards/WorkRouter.h"
#include "hud/panels/Coins.h"
#include "hud/panels/work/WorkCancellationPanel.h"

namespace Zolvan {
namespace {

constexpr std::array HireKinds = {WorkRoutes::Courier, WorkRoutes::Cargo, WorkRoutes::Raid};
// In kopeks, since the cost built from it is compared with BalanceKopeks(): 20'000 is 200 rubles.
constexpr std::array<int64_t, 3> HirePay = {20'000, 25'000, 30'000};
constexpr int64_t BatchRevenue = BusinessEconomy::Pack * BusinessEconomy::SalePrice;

} // namespace

WorkBoardPanel::WorkBoardPanel(CompactCityHud& hud) : WorkView(hud, "WorkBoard", FullSize)
{
    SceneObject& card = *View();
    UiKit::Title(card, "БИРЖА 407", {-170, 414}, {650, 54}, 32);
    UiKit::Select(UiKit::Button(
                      card, "Подобрать работу", {335, 414}, {300, 50},
                      [&hud] { hud.OpenContracts(-1); }, Anchor::Center, 20),
                  true);
    summary = UiKit::Label(card, {}, {0, 344}, {990, 78}, 21);
    // The offset 1.5 centres four columns: kinds 0 to 3 land at x -375, -125, 125 and 375.
    for (int kind = 0; kind < WorkRoutes::KindCount; ++kind)
        UiKit::Button(
            card, fmt::format("{}\n3 задания", WorkRoutes::Title(kind)), {(kind - 1.5) * 250, 259},
            {238, 66}, [&hud, kind] { hud.OpenContracts(kind); }, Anchor::Center, 19);

    UiKit::Inset(card, "ActiveContract", {0, 158}, {1010, 114});
    active = UiKit::Label(card, {}, {0, 156}, {990, 114}, 21);
    route = UiKit::Button(card, "Маршрут", {-330, 65}, {310, 56},
                          [&hud] { hud.Call<WorkRouter>(&WorkRouter::TrackWork); });
    cancel = UiKit::Button(card, "Отказаться", {0, 65}, {310, 56}, [&hud] {
        hud.Call<WorkCancellationPanel>(&WorkCancellationPanel::Ask);
    });
    claim = UiKit::Button(
        card, "Получить выплаты", {330, 65}, {310, 56}, [this] { Request("claim"); },
        Anchor::Center, 20);

    BuildOffers();
    BuildHiring();
    more = UiKit::Button(card, "Другие заказы", {-330, -417}, {310, 56}, [this] { Advance(page); });
    UiKit::Button(card, "Обновить", {0, -417}, {310, 56}, [this] { Request("refresh"); });
    UiKit::Button(card, "Закрыть", {330, -417}, {310, 56}, [this] { Close(); });
}

void WorkBoardPanel::BuildOffers()
{
    UiKit::Label(View(), "ЗАКАЗЫ ИГРОКОВ · ОПЛАТА ЗАРЕЗЕРВИРОВАНА", {0, 2}, {990, 38}, 21).color =
        UiTheme::Muted;
    UiKit::Inset(View(), "Offers", {0, -105}, {1010, 172});
    for (size_t row = 0; row < rows.size(); ++row) {
        const float y = -62 - 85 * float(row);
        rows[row] = {UiKit::LeftLabel(View(), {}, {-145, y}, {695, 72}, 20),
                     UiKit::Button(
                         View(), "Принять", {375, y}, {230, 58}, [this, row] { ChooseOffer(row); },
                         Anchor::Center, 20)};
    }
}

void WorkBoardPanel::BuildHiring()
{
    constexpr Vec2 Size{310, 60};
    kindButton = UiKit::Button(
        View(), "Курьер", {-330, -253}, Size, [this] { Advance(kindChoice); }, Anchor::Center, 20);
    payButton = UiKit::Button(
        View(), "Оплата", {0, -253}, Size, [this] { Advance(payChoice); }, Anchor::Center, 20);
    post = UiKit::Button(View(), "Нанять", {330, -253}, Size, [this] {
        Request("post", {}, HireKinds[kindChoice], HirePay[payChoice]);
    });
    footer = UiKit::Label(View(), {}, {0, -334}, {990, 88}, 20);
    footer->color = UiTheme::Muted;
}

// Raises the counter past its end if need be and leaves the wrap to Refresh: kindChoice goes from
// 2 to 3 here and RefreshHiring turns it into 0. The refresh must follow at once, as the post
// button indexes its arrays without a check.
void WorkBoardPanel::Advance(size_t& choice)
{
    ++choice;
    Refresh();
}

void WorkBoardPanel::Refresh()
{
    const auto& credits = Business().Board().credits;
    int64_t payouts = 0;
    int portions = 0;
    for (const WorkCredit& credit : credits) {
        payouts += credit.amount;
        portions += credit.stock;
    }
    summary->text = fmt::format(
        "БАЛАНС {} ₽ · К ВЫДАЧЕ {}\nПоставки: {} порций · история контракта — в журнале",
        Coins(Own<NetworkWallet>()->BalanceKopeks()), Coins(payouts), portions);
    active->text = ActiveText();
    // The route needs only a contract. Cancelling and claiming lead to requests, so they also wait
    // until the exchange is free.
    route->interactable = Business().ContractActive();
    cancel->interactable = ExchangeFree() && Business().ContractActive();
    claim->interactable = ExchangeFree() && !credits.empty();
    UiKit::Select(*claim, !credits.empty());
    RefreshOffers();
    RefreshHiring();
}

// Picks one of three texts: the active contract, a line saying that the exchange is still
// connecting, or the latest notice with the wait for the next contract. An empty wait means there
// is nothing to wait for, so the general rules are shown instead.
std::string WorkBoardPanel::ActiveText() const
{
    if (const WorkContract* contract = Business().ActiveWork()) {
        const bool byCar = WorkRoutes::Kind(contract->job) == WorkRoutes::Cargo;
        return fmt::format("{} · {} монет · осталось {}\n{}. {}\n{}", WorkRoutes::Name(contract),
                           Coins(contract->reward), TimeLeft(contract->expires),
                           WorkRoutes::Step(contract),
                           byCar ? "Остановите автомобиль у метки." : "Останьтесь пешком у метки.",
                           Business().WorkNotice());
    }
    if (!Business().WorkReady())
        return "Подключаемся к бирже…";
    const std::string wait = WaitForNextContract();
    return Business().WorkNotice() + "\n" +
           (wait.empty() ? "Один активный контракт. Налёт требует роли бандита и даёт розыск."
                         : "Следующая подработка через " + wait);
}

// Maps a visible row to the whole list: row 1 of page 1 is index 1 * 2 + 1 = 3. Gives null past
// the end, which callers treat as an empty row.
const WorkContract* WorkBoardPanel::OfferInRow(size_t row) const
{
    const auto& offers = Business().Board().offers;
    const size_t index = page * rows.size() + row;
    return index < offers.size() ? &offers[index] : nullptr;
}

void WorkBoardPanel::RefreshOffers()
{
    // Rounds up, so three offers in two rows make (3 + 1) / 2 = 2 pages.
    const size_t pages = (Business().Board().offers.size() + rows.size() - 1) / rows.size();
    // Wraps a page raised by Advance or left too high by a shrinking list, and avoids a modulo by
    // zero when there are no offers. This has to come before OfferInRow, which reads page.
    page = pages > 0 ? page % pages : 0;
    more->interactable = pages > 1;

    for (size_t row = 0; row < rows.size(); ++row) {
        const auto& [label, button] = rows[row];
        const WorkContract* offer = OfferInRow(row);
        UiKit::SetActive(button, offer != nullptr);
        if (!offer) {
            // With page in range, row 0 is empty only when there are no offers at all.
            label->text =
                row == 0 ? "Свободных заказов пока нет. Владельцы могут нанять ниже." : "";
            continue;
        }
        const bool own = offer->employer == Business().WorkIdentity();
        label->text =
            fmt::format("{} · {} · {} монет\n{}", own ? "Ваш заказ" : "Бизнес игрока",
                        WorkRoutes::Title(offer->job), Coins(offer->reward),
                        offer->IsOpen() ? fmt::format("Поставка {} порций · ищет исполнителя",
                                                      BusinessEconomy::Pack)
                                        : "Выполняется · отмена владельцем недоступна");
        button->SetCaption(own ? "Отменить" : "Принять");
        // An own offer can be withdrawn during an active contract, but another player's can be
        // accepted only without one. Once an offer is being carried out, neither is possible.
        button->interactable =
            ExchangeFree() && offer->IsOpen() && (own || !Business().ContractActive());
    }
}

void WorkBoardPanel::ChooseOffer(size_t row)
{
    // The offer is looked up at the press, so the request carries the id now in that row, and a
    // row emptied meanwhile does nothing.
    if (const WorkContract* offer = OfferInRow(row))
        Request(offer->employer == Business().WorkIdentity() ? "cancel" : "accept", offer->id);
}

void WorkBoardPanel::RefreshHiring()
{
    kindChoice %= HireKinds.size();
    payChoice %= HirePay.size();
    // The balance must cover the pay and the supplies together. The footer takes the same sum from
    // the batch revenue to show what is left for the owner.
    const int64_t cost = HirePay[payChoice] + WorkRoutes::SupplyCost;

    kindButton->SetCaption(WorkRoutes::Title(HireKinds[kindChoice]));
    payButton->SetCaption(fmt::format("Оплата {} монет", Money::Rubles(HirePay[payChoice])));
    post->interactable = ExchangeFree() && Business().State().owned > 0 &&
                         Own<NetworkWallet>()->BalanceKopeks() >= cost;
    footer->text = fmt::format("Сырьё {} + оплата; выручка партии {}, остаток владельцу {} монет.\n"
                               "После доставки заберите {} порций в «Получить выплаты».\n"
                               "Без доставки резерв возвращается. Заказы сохраняются после выхода.",
                               Money::Rubles(WorkRoutes::SupplyCost), Money::Rubles(BatchRevenue),
                               Money::Rubles(BatchRevenue - cost), BusinessEconomy::Pack);
}

} // namespace Zolvan
