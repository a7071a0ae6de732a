/*
 * Decides what each request does to a coffee point's ledger and keeps its sales up to date,
 * without touching a wallet or a clock itself. Apply picks a rule by action and ledger, and the
 * rule returns a changed copy with the money to move. Advance books the sales that fell due up to
 * a given time and must run before Apply, or stock and till are out of date. Valid states the
 * invariants that these functions keep between them.
 */
#include "game/economy/business/BusinessEconomy.h"

#include "game/shared/Money.h"
#include "game/shared/StoredTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace Zolvan::BusinessEconomy {
namespace {

using BusinessDeal = Deal<BusinessLedger>;

// Must differ from Pack, since the amount in cargo is all that tells materials from goods.
constexpr int MaterialBatch = 1;

// The upgrade fields describe the expansion out of this level and stay zero where there is none.
struct Level {
    std::string_view title;
    int capacity;
    int interval;
    int64_t upgradePrice = 0;
    int upgradeBatches = 0;
    int upgradeCommunication = 0;
};

// Indexed by level. Entry 0 repeats the title, capacity and interval of level 1, so a player who
// owns nothing still sees what is on offer.
constexpr std::array<Level, TopLevel + 1> Levels{{
    {"Кофейная точка", Capacity, SaleSeconds},
    {"Кофейная точка", Capacity, SaleSeconds, 1'500'000, 3, 2},
    {"Кофейный павильон", 60, 30, 3'500'000, 5, 3},
    {"Городское кафе", 120, 20},
}};

const Level& LevelOf(int level)
{
    return Levels[std::clamp(level, 0, TopLevel)];
}

// Like the other rules here, works on its own copy of the ledger and refuses before changing it.
BusinessDeal Buy(BusinessLedger ledger, Owner owner)
{
    if (ledger.owned > 0)
        return {ledger, "Кофейная точка уже ваша."};
    if (!Money::CanSpend(owner.balance, Price))
        return {ledger, fmt::format("Для открытия нужно {} ₽.", Money::Spelled(Price))};

    ledger.owned = 1;
    return {ledger, "Точка открыта. Заберите партию товара на складе.", -Price};
}

BusinessDeal TakeMaterials(BusinessLedger ledger)
{
    if (ledger.cargo > 0)
        return {ledger, "Сначала доставьте материалы."};

    ledger.cargo = MaterialBatch;
    return {ledger, "Материалы получены. Везите на свою стройку."};
}

BusinessDeal BuyGoods(BusinessLedger ledger, Owner owner)
{
    // At level 1 with 20 portions in stock there is room for exactly one pack of 10; with 21 the
    // purchase is refused.
    if (ledger.cargo > 0 || FreeRoom(ledger) < Pack)
        return {ledger, "Сначала доставьте текущую партию или освободите место на прилавке."};
    if (!Money::CanSpend(owner.balance, SupplyPrice))
        return {ledger, fmt::format("На партию из {} порций нужно {} ₽.", Pack,
                                    Money::Spelled(SupplyPrice))};

    ledger.cargo = Pack;
    return {ledger, "Партия оплачена. Доставьте её к своей кофейной точке.", -SupplyPrice};
}

// Apply calls this only while materials are carried. Of three batches, the first delivery leaves 2
// and the second 1; the third reaches 0 and raises the level.
BusinessDeal DeliverMaterials(BusinessLedger ledger)
{
    ledger.cargo = 0;
    if (--ledger.building > 0)
        return {ledger, fmt::format("Материалы доставлены. Осталось партий: {}", ledger.building),
                0, 1};

    ++ledger.owned;
    return {ledger, fmt::format("Стройка завершена: {}", Title(ledger.owned)), 0, 1};
}

BusinessDeal DeliverGoods(BusinessLedger ledger, int64_t now)
{
    // FreeRoom already sets the carried pack aside, so 0 means that it just fits: 30 of capacity
    // less 10 carried and 20 in stock.
    if (ledger.cargo != Pack || FreeRoom(ledger) < 0)
        return {ledger, "Нет партии для разгрузки."};

    ledger.cargo = 0;
    const int interval = Interval(ledger.owned);
    return {Restocked(ledger, Pack, now),
            fmt::format("Товар доставлен. Продажа каждые {} с, пока есть запас.", interval), 0, 1};
}

BusinessDeal Collect(BusinessLedger ledger, Owner owner)
{
    const int64_t takings = ledger.till;
    if (takings == 0)
        return {ledger, "Касса пока пуста. Привезите товар и дождитесь продаж."};
    // The till is paid out whole or not at all.
    if (!Money::CanCredit(owner.balance, takings))
        return {ledger, "На счёте достигнут лимит. Выручка осталась в кассе."};

    ledger.till = 0;
    return {ledger, fmt::format("Выручка получена: +{} ₽.", Money::Rubles(takings)), takings};
}

BusinessDeal Upgrade(BusinessLedger ledger, Owner owner)
{
    const Level& level = LevelOf(ledger.owned);
    // Goods still in hand would break the ledger, because Valid accepts only materials as cargo
    // while building is above zero.
    if (ledger.owned >= TopLevel || ledger.building > 0 || ledger.cargo > 0)
        return {ledger, "Завершите текущую стройку и доставку."};
    if (owner.communicationLevel < level.upgradeCommunication) {
        return {ledger,
                fmt::format("Для расширения нужен уровень общения {}. Выполняйте городские работы.",
                            level.upgradeCommunication)};
    }
    if (!Money::CanSpend(owner.balance, level.upgradePrice))
        return {ledger, "Недостаточно денег для расширения."};

    ledger.building = level.upgradeBatches;
    return {
        ledger,
        fmt::format("Строительство оплачено. Заберите на складе и привезите материалы, партий: {}.",
                    ledger.building),
        -level.upgradePrice};
}

} // namespace

std::string_view Title(int level)
{
    return LevelOf(level).title;
}

int StockCapacity(int level)
{
    return LevelOf(level).capacity;
}

int Interval(int level)
{
    return LevelOf(level).interval;
}

int64_t UpgradePrice(int level)
{
    return LevelOf(level).upgradePrice;
}

bool CarriesMaterials(const BusinessLedger& ledger)
{
    return ledger.cargo == MaterialBatch;
}

std::string DeliveryStep(const BusinessLedger& ledger)
{
    return CarriesMaterials(ledger) ? "Доставить материалы на стройку"
                                    : "Доставить товар в кофейную точку";
}

// Without a business every field must be at its default. Otherwise the limits follow the level,
// and a sale time is set exactly when there is stock. The till holds whole sales only, so it
// reaches MaximumTill exactly, after 1,000 of them.
bool Valid(const BusinessLedger& ledger)
{
    if (ledger.owned < 1 || ledger.owned > TopLevel)
        return ledger == BusinessLedger{};

    const int carriable = ledger.building > 0 ? MaterialBatch : Pack;
    return ledger.stock >= 0 && FreeRoom(ledger) >= 0 &&
           (ledger.cargo == 0 || ledger.cargo == carriable) && ledger.building >= 0 &&
           ledger.building <= LevelOf(ledger.owned).upgradeBatches && ledger.till >= 0 &&
           ledger.till <= MaximumTill && ledger.till % SalePrice == 0 &&
           ValidStoredTime(ledger.nextSaleAt) && (ledger.nextSaleAt == 0) == (ledger.stock == 0);
}

int FreeRoom(const BusinessLedger& ledger)
{
    // With capacity 30, 12 in stock and a pack on the way, 8 places are left. Materials take up
    // none.
    return StockCapacity(ledger.owned) - (ledger.cargo == Pack ? Pack : 0) - ledger.stock;
}

BusinessLedger Restocked(BusinessLedger ledger, int portions, int64_t now)
{
    // A counter that still has stock keeps its sale time, so a delivery does not put off the next
    // sale.
    if (ledger.stock == 0 && portions > 0)
        ledger.nextSaleAt = now + Interval(ledger.owned);
    ledger.stock += portions;
    return ledger;
}

BusinessLedger Advance(BusinessLedger ledger, int64_t now)
{
    LimitWait(ledger.nextSaleAt, now, SaleSeconds);
    if (!Valid(ledger) || ledger.stock == 0 || now < ledger.nextSaleAt)
        return ledger;

    const int interval = Interval(ledger.owned);
    // The added 1 is the sale due at nextSaleAt itself. With an interval of 60, a sale due at 1000
    // and now at 1130, it gives 130 / 60 + 1 = 3 sales, and the next is due at 1180. Stock and the
    // room left in the till cap the number.
    const int64_t sold = std::min({int64_t{ledger.stock}, (now - ledger.nextSaleAt) / interval + 1,
                                   (MaximumTill - ledger.till) / SalePrice});
    ledger.stock -= static_cast<int>(sold);
    ledger.till += sold * SalePrice;

    if (ledger.stock == 0)
        ledger.nextSaleAt = 0;
    else if (ledger.till == MaximumTill)
        ledger.nextSaleAt = now + interval;
    else
        ledger.nextSaleAt += sold * interval;
    return ledger;
}

Deal<BusinessLedger> Apply(const BusinessLedger& ledger, BusinessAction action, Owner owner,
                           int64_t now)
{
    if (ledger.owned == 0 && action != BusinessAction::Buy)
        return {ledger, "Сначала купите кофейную точку."};

    switch (action) {
    case BusinessAction::Buy:
        return Buy(ledger, owner);
    case BusinessAction::Supply:
        // The same request means materials during an expansion and goods otherwise; Deliver goes
        // by what is carried.
        return ledger.building > 0 ? TakeMaterials(ledger) : BuyGoods(ledger, owner);
    case BusinessAction::Deliver:
        return CarriesMaterials(ledger) ? DeliverMaterials(ledger) : DeliverGoods(ledger, now);
    case BusinessAction::Collect:
        return Collect(ledger, owner);
    case BusinessAction::Upgrade:
        return Upgrade(ledger, owner);
    }
    return {ledger};
}

} // namespace Zolvan::BusinessEconomy
