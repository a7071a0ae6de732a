/*
 * Shows the state of the player's coffee business and sends its actions to NetworkBusiness.
 * Refresh derives captions and button states from the ledger, while presses only send requests, so
 * the ledger is never edited here. The supply loop runs from warehouse to shop: cargo is picked up
 * at one, unloaded at the other, and the takings are collected at the shop. Update runs apart from
 * the window's contents, driving the proximity prompt and pointing the journal at the shop while
 * cargo is carried.
 */
#include "hud/panels/work/BusinessPanel.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"
#include "hud/journal/QuestJournal.h"

namespace Zolvan {
namespace {

// Already ends in the ruble sign, so texts that insert it must not add another.
const std::string Price = Money::Spelled(BusinessEconomy::Price) + " ₽";
const std::string SupplyCaption =
    fmt::format("Закупить · {} ₽", Money::Spelled(BusinessEconomy::SupplyPrice));

} // namespace

BusinessPanel::BusinessPanel(CompactCityHud& hud)
    : HudPanel(hud), business(Own<NetworkBusiness>()),
      prompt(hud, "Кофейная точка", 65, {330, 64}, [this] { Open(); }),
      shopMarker(CreateWorldObject("MyCoffeeShop")),
      warehouseMarker(CreateWorldObject("MyCoffeeWarehouse"))
{
    AddMenuShortcut("Бизнес", [this] { Open(); });
    shopMarker->SetPosition(NetworkBusiness::Shop);
    warehouseMarker->SetPosition(NetworkBusiness::Warehouse);

    SceneObject& card = BuildWindow("Business", {1000, 800});
    UiKit::Title(card, "Моя кофейная точка", {0, 340}, {900, 55}, 30);
    UiKit::Inset(card, "State", {0, 168}, {940, 256});
    text = UiKit::LeftLabel(card, {}, {0, 168}, {900, 250}, 23);

    constexpr Vec2 Size{440, 60};
    // Returns a handler holding its own copy of the action, so it remains valid after the
    // constructor ends.
    const auto request = [this](BusinessAction action) {
        return [this, action] { business->Request(action); };
    };
    buy = UiKit::Button(card, "Основать · " + Price, {-230, -7}, Size,
                        [this] { RequestIfConfirmed(confirmingFounding, BusinessAction::Buy); });
    collect =
        UiKit::Button(card, "Забрать выручку", {230, -7}, Size, request(BusinessAction::Collect));
    supply = UiKit::Button(card, SupplyCaption, {-230, -90}, Size, request(BusinessAction::Supply));
    deliver = UiKit::Button(card, "Разгрузить партию", {230, -90}, Size,
                            request(BusinessAction::Deliver));
    UiKit::Button(card, "Точка на карте", {-230, -173}, Size,
                  [this] { ShowOnMap(*shopMarker, "Моя кофейная точка"); });
    UiKit::Button(card, "Склад на карте", {230, -173}, Size,
                  [this] { ShowOnMap(*warehouseMarker, "Склад кофе · закупка"); });
    upgrade = UiKit::Button(card, "Расширить бизнес", {0, -263}, {900, 62}, [this] {
        RequestIfConfirmed(confirmingUpgrade, BusinessAction::Upgrade);
    });
    UiKit::Button(card, "Закрыть", {0, -349}, {420, 56}, [this] { Close(); });
}

// The first press turns the flag from false to true and sends nothing; the second turns it back to
// false and sends the action. Refresh follows in both cases, so the caption shows at once whether
// a confirmation is awaited.
void BusinessPanel::RequestIfConfirmed(bool& confirming, BusinessAction action)
{
    if (std::exchange(confirming, !confirming))
        business->Request(action);
    Refresh();
}

void BusinessPanel::Refresh()
{
    const BusinessLedger& ledger = business->State();
    const bool owned = ledger.owned > 0;
    const bool atShop = business->AtShop();
    // A batch must fit whole. With a pack of 20 and a capacity of 50, for example, a stock of 30
    // would still fit and 31 would not.
    const bool batchFits =
        ledger.stock + BusinessEconomy::Pack <= BusinessEconomy::StockCapacity(ledger.owned);

    text->text = StateText();
    buy->SetCaption((confirmingFounding ? "Подтвердить · " : "Основать · ") + Price);
    buy->interactable = !owned && atShop;
    // One button serves two errands: during construction it fetches building materials, otherwise
    // it buys coffee.
    supply->SetCaption(ledger.building > 0 ? "Забрать стройматериалы" : SupplyCaption);
    // Only one load can be carried at a time. Materials do not go into stock, so the capacity
    // check is skipped while building.
    supply->interactable =
        owned && ledger.cargo == 0 && business->AtWarehouse() && (ledger.building > 0 || batchFits);
    deliver->interactable = owned && ledger.cargo > 0 && atShop;
    collect->interactable = owned && ledger.till > 0 && atShop;
    upgrade->SetCaption(UpgradeCaption());
    // Expansion waits until the previous construction is finished and any load is delivered.
    upgrade->interactable = owned && ledger.owned < BusinessEconomy::TopLevel &&
                            ledger.building == 0 && ledger.cargo == 0 && atShop;
    // Applied last, so that it can only switch buttons off: while a request is pending, none of
    // these five can send another. The map buttons stay usable.
    for (const auto& button : {buy, supply, deliver, collect, upgrade})
        button->interactable &= business->requests.Ready();
}

std::string BusinessPanel::StateText() const
{
    const BusinessLedger& ledger = business->State();
    std::string state =
        ledger.owned > 0
            ? fmt::format("{} · продажа каждые {} с.\n", BusinessEconomy::Title(ledger.owned),
                          BusinessEconomy::Interval(ledger.owned))
            : fmt::format("Свой бизнес: кофейная точка → павильон → кафе.\nОткрытие: {}. "
                          "Подойдите к участку на карте.\n",
                          Price);
    // The cargo count alone does not tell coffee from materials, so the ledger is asked before it
    // is worded as portions.
    const std::string cargo = BusinessEconomy::CarriesMaterials(ledger)
                                  ? "партия материалов"
                                  : fmt::format("{} порций", ledger.cargo);
    state += fmt::format("Запас: {} / {} · В пути: {}\nКасса: {} ₽\n", ledger.stock,
                         BusinessEconomy::StockCapacity(ledger.owned), cargo,
                         Money::Rubles(ledger.till));
    // Empty stock is reported ahead of a full till, so if both hold, the player reads about the
    // missing goods first.
    if (ledger.stock == 0)
        state += "Нет товара — продажи приостановлены.\n";
    else if (ledger.till == BusinessEconomy::MaximumTill)
        state += "Касса заполнена — заберите выручку.\n";
    else
        state += "Продажи идут автоматически по серверному времени.\n";
    // An awaited founding confirmation takes the place of the server notice, so the cost is
    // visible before the second press.
    state += confirmingFounding ? fmt::format("Подтвердите открытие: спишется {}.", Price)
                                : business->Notice();
    // The hint to visit the warehouse is left out while something is already being carried.
    if (ledger.building > 0)
        state += fmt::format("\nСтройка · осталось партий материалов: {}.{}", ledger.building,
                             ledger.cargo == 0 ? " Заберите их на складе." : "");
    return state;
}

// The two ends of the scale return first, so a price is asked only for a level that can be raised.
// From level 1 the caption offers the pavilion with the number 2, and from higher levels the café.
std::string BusinessPanel::UpgradeCaption() const
{
    const int level = business->State().owned;
    if (level == 0)
        return "Сначала основать кофейную точку";
    if (level == BusinessEconomy::TopLevel)
        return "Максимальный уровень кафе";
    const int64_t price = Money::Rubles(BusinessEconomy::UpgradePrice(level));
    if (confirmingUpgrade)
        return fmt::format("Подтвердить стройку · {} ₽", price);
    return fmt::format("Построить {} (общение {}) · {} ₽", level == 1 ? "павильон" : "кафе",
                       level + 1, price);
}

void BusinessPanel::Update(bool free)
{
    const bool offered = free && !Player().InTransport();
    if (offered && business->AtWarehouse())
        prompt.Show("Склад кофе");
    else if (offered && business->AtShop())
        prompt.Show("Кофейная точка");
    else
        prompt.Hide();
    // Runs even when the prompt is hidden, so riding in transport does not delay the switch of the
    // journal target.
    FollowCargo();
}

/// Once for each batch, so that the player can point the journal elsewhere on the way.
void BusinessPanel::FollowCargo()
{
    const bool carrying = business->State().cargo > 0;
    // Acts on changes only. Going from 0 to 10 portions starts tracking, later calls with cargo
    // aboard return here, and dropping to 0 stops it. As the flag starts false, cargo already
    // present at the first call is tracked too.
    if (std::exchange(carriedCargo, carrying) == carrying || !hud.Journal())
        return;
    if (carrying)
        hud.Journal()->TrackTarget(shopMarker, BusinessEconomy::DeliveryStep(business->State()));
    else
        hud.Journal()->StopTracking(shopMarker);
}

} // namespace Zolvan
