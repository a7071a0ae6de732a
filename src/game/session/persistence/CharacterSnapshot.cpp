/*
 * Decides whether a stored character may be loaded. The rules that span several fields or need a
 * catalogue are gathered here, and each subsystem judges its own part. One failed check refuses
 * the whole snapshot, since nothing is clamped or repaired.
 */
#include "game/session/persistence/CharacterSnapshot.h"

#include "game/conflict/combat/WeaponCatalog.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Money.h"

#include <set>

namespace Zolvan {
namespace {

constexpr int MedkitId = 1;
constexpr int MedkitStack = 5;

bool UpTo(int64_t value, int64_t maximum)
{
    return value >= 0 && value <= maximum;
}

/// Each slot once, and each weapon once.
bool ValidItems(const std::vector<StoredItem>& items)
{
    std::set<int> slots;
    std::set<int> weapons;
    return std::ranges::all_of(items, [&](const StoredItem& item) {
        // `insert` reports false for a slot seen before, so two items in slot 3 fail.
        if (!UpTo(item.slot, NetworkInventory::Capacity - 1) || !slots.insert(item.slot).second)
            return false;
        // Medkits never enter `weapons`, so several slots may each hold a stack of 1 to 5.
        if (item.itemId == MedkitId)
            return item.quantity >= 1 && item.quantity <= MedkitStack;
        return WeaponCatalog::Valid(item.itemId) && item.quantity == 1 &&
               weapons.insert(item.itemId).second;
    });
}

} // namespace

bool CharacterSnapshot::Valid() const
{
    // `items` is tested before it is read. The equipped outfit is bounded by the owned one: with 0
    // owned only 0 passes.
    const bool ownFields = stateSchema >= OldestSchema && version >= 0 &&
                           UpTo(balance, Money::MaximumBalance) && items && ValidItems(*items) &&
                           UpTo(ownedOutfits, 1) && UpTo(equippedOutfit, ownedOutfits) &&
                           UpTo(ownedHome, NetworkHousing::TopTier);
    // A blank profile would fail `Valid` for its empty name, so it is let through separately.
    return ownFields && (NetworkIdentity::Empty(profile) || NetworkIdentity::Valid(profile)) &&
           NetworkProgression::Valid(*this) && CyberwareState::Valid(cyberware) &&
           RecoveryState::Valid(recovery) && JusticeState::Valid(justice) &&
           NetworkCityLiving::Valid(living) && NetworkLifestyle::Valid(body) &&
           BusinessEconomy::Valid(business);
}

} // namespace Zolvan
