#pragma once

#include "engine/core/Vec3.h"
#include "game/economy/Deal.h"
#include "game/economy/business/BusinessAction.h"
#include "game/economy/business/BusinessLedger.h"

#include <string_view>

/// The rules of the coffee point. Money in kopeks, times in Unix seconds.
namespace Zolvan::BusinessEconomy {

constexpr int64_t Price = 800'000;
constexpr int64_t SupplyPrice = 30'000;
constexpr int64_t SalePrice = 6'000;
constexpr int64_t MaximumTill = 6'000'000;
constexpr int Pack = 10; ///< Portions in a batch of goods.
constexpr int Capacity = 30;
constexpr int SaleSeconds = 60;
constexpr int TopLevel = 3;

constexpr Vec3 Shop{-47.5, 0.12, -255};
constexpr Vec3 Warehouse{-47.5, 0.12, -365};

std::string_view Title(int level);
int StockCapacity(int level);
/// Seconds between two sales.
int Interval(int level);
/// Of the expansion to the next level; 0 where there is none.
int64_t UpgradePrice(int level);

/// Whether the carried batch is for the building site.
bool CarriesMaterials(const BusinessLedger& ledger);
/// What to do with the carried batch.
std::string DeliveryStep(const BusinessLedger& ledger);

bool Valid(const BusinessLedger& ledger);

/// Portions that still fit on the counter once the carried batch is on it.
int FreeRoom(const BusinessLedger& ledger);
/// Puts portions on the counter, which starts the sales of an empty one.
BusinessLedger Restocked(BusinessLedger ledger, int portions, int64_t now);

/// Books every sale that is due, however long ago. Sales pause while the till is full.
BusinessLedger Advance(BusinessLedger ledger, int64_t now);

struct Owner {
    int64_t balance = 0;
    int communicationLevel = 1;
};

/// The outcome of a request made at the right place, on a ledger that has been advanced to `now`.
Deal<BusinessLedger> Apply(const BusinessLedger& ledger, BusinessAction action, Owner owner,
                           int64_t now);

} // namespace Zolvan::BusinessEconomy
