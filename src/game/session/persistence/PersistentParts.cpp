/*
 * Moves the saved state between a snapshot and the components of a player object. `HandOver` fills
 * the components before the spawn, `Watch` then reports their changes, and `ReadBack` collects the
 * current values for a save. A new persistent part has to be added to all three, or it will be
 * loaded without being saved, or change without anyone noticing. `ConfirmWork` closes the round
 * trip for a work-exchange operation.
 */
#include "game/session/persistence/PersistentParts.h"

#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/backend/AccountRecords.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan::PersistentParts {
namespace {

// Looks each part up once, at the time of the call, so a component added later is not watched.
// Every type listed must have a `Changed` event.
template <class... Parts>
void WatchEach(SceneObject& player, const Tracked& subscriber, const std::function<void()>& changed)
{
    const auto watch = [&](const auto& part) {
        if (part)
            part->Changed.Subscribe(subscriber, changed);
    };
    (watch(player.Get<Parts>()), ...);
}

} // namespace

// Components are filled one after another and nothing is rolled back. On false the others already
// hold their saved values, so the player object must not be used as if it were untouched.
bool HandOver(SceneObject& player, const IdentityReply& identity, const CharacterSnapshot& state)
{
    if (const auto flight = player.Get<AccountDebugFlight>())
        flight->InitializeAccount(identity.accountId);
    // These two components also need the account or character id, which comes from the identity
    // reply and not from the snapshot.
    if (const auto role = player.Get<NetworkCityRole>()) {
        role->InitializeIdentity(identity.characterId);
        role->InitializePersistent(state.justice);
    }
    if (const auto health = player.Get<NetworkHealth>())
        health->InitializePersistentRecovery(state.recovery);
    if (const auto living = player.Get<NetworkCityLiving>())
        living->InitializePersistent(state.living);
    if (const auto character = player.Get<NetworkIdentity>())
        character->InitializePersistent(state.profile);
    player.Require<NetworkWallet>().InitializePersistentBalance(state.balance);
    if (const auto lifestyle = player.Get<NetworkLifestyle>())
        lifestyle->InitializePersistent(state.body);
    if (const auto business = player.Get<NetworkBusiness>()) {
        business->InitializePersistent(state.business);
        business->InitializeWork(identity.characterId);
    }
    if (const auto housing = player.Get<NetworkHousing>())
        housing->InitializePersistent(state.ownedHome);
    if (const auto progression = player.Get<NetworkProgression>())
        progression->InitializePersistent(state);
    if (const auto wardrobe = player.Get<NetworkWardrobe>())
        wardrobe->InitializePersistent(state.ownedOutfits == 1, state.equippedOutfit);
    // `value()` throws when there are no items, so the snapshot must have passed
    // `CharacterSnapshot::Valid`, which demands them.
    return player.Require<NetworkInventory>().InitializePersistentItems(state.items.value());
}

// Changes are not merged: an action that alters both the wallet and the inventory can call
// `changed` twice.
void Watch(SceneObject& player, const Tracked& subscriber, const std::function<void()>& changed)
{
    WatchEach<NetworkWallet, NetworkInventory, NetworkWardrobe, NetworkHealth, NetworkCityRole,
              NetworkCityLiving, NetworkIdentity, NetworkProgression, NetworkHousing,
              NetworkBusiness, NetworkLifestyle>(player, subscriber, changed);
}

// Overwrites only what a present component keeps. The id, the name, the version and the parts of
// missing components stay as they were in `state`, so pass in the last known snapshot and not a
// blank one.
void ReadBack(const SceneObject& player, CharacterSnapshot& state)
{
    state.balance = player.Require<NetworkWallet>().BalanceKopeks();
    state.items = player.Require<NetworkInventory>().PersistentItems();
    if (const auto wardrobe = player.Get<NetworkWardrobe>()) {
        state.ownedOutfits = wardrobe->OwnsJacket() ? 1 : 0;
        state.equippedOutfit = wardrobe->Equipped();
    }
    if (const auto health = player.Get<NetworkHealth>())
        state.recovery = health->Recovery();
    if (const auto role = player.Get<NetworkCityRole>())
        state.justice = role->State();
    if (const auto living = player.Get<NetworkCityLiving>())
        state.living = living->State();
    if (const auto character = player.Get<NetworkIdentity>())
        state.profile = character->Profile();
    if (const auto progression = player.Get<NetworkProgression>())
        progression->Capture(state);
    if (const auto housing = player.Get<NetworkHousing>())
        state.ownedHome = housing->OwnedHome();
    if (const auto business = player.Get<NetworkBusiness>()) {
        state.business = business->State();
        // Read together with the business state, so that both go into the same save.
        state.work = business->PendingWork();
    }
    if (const auto lifestyle = player.Get<NetworkLifestyle>())
        state.body = lifestyle->Body();
}

// Takes the operation that was stored, because the business may have moved on while the save was
// under way.
void ConfirmWork(SceneObject& player, const WorkMutation& work)
{
    if (const auto business = player.Get<NetworkBusiness>())
        business->WorkSaved(work);
}

} // namespace Zolvan::PersistentParts
