/*
 * Turns a byte of flags into the character that a player starts with. Each flag is tested by
 * itself, so they combine freely, and where two of them set the same field the later test wins.
 * All deadlines count from one reading of the clock.
 */
#include "hostile/Means.h"

#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/shared/Money.h"

namespace Zolvan::Hostile {

CharacterSnapshot CharacterWith(uint8_t means)
{
    const int64_t now = Clock::UnixSeconds();
    CharacterSnapshot character{.stateSchema = CharacterSnapshot::OldestSchema};
    // A list with nothing in it, which differs from having no list.
    character.items.emplace();

    // This bit takes the profile away, so zero means a created character.
    if (!(means & Uncreated)) {
        character.profile = CharacterProfile{
            .name = "Тимур", .endurance = 2, .strength = 2, .communication = 1, .reputation = 1};
    }
    if (means & Rich)
        character.balance = character.living.bank = 1'000'000'000;
    // Tested after Rich: with both bits the wallet is one below its limit while the bank keeps its
    // 1'000'000'000.
    if (means & BrimfulWallet)
        character.balance = Money::MaximumBalance - 1;
    if (means & Armed) {
        character.items = {{0, 1, 5},
                           {1, WeaponCatalog::PersonalPistol, 1},
                           {2, WeaponCatalog::Automatic, 1},
                           {3, WeaponCatalog::Gloves, 1}};
    }
    if (means & Propertied) {
        character.ownedCar = character.ownedHome = character.ownedOutfits = 1;
        character.business = {.owned = 1, .stock = 5, .nextSaleAt = now + 1};
    }
    if (means & Implanted)
        character.cyberware = {.legs = 1, .arms = 3, .dermis = 2, .activeMask = 0b111};
    if (means & Injured)
        character.recovery = {.fractured = 2, .injuryUntil = now + RecoveryState::Day};
    if (means & Wanted) {
        // A fresh id on each call, so two wanted characters do not share a case.
        character.justice = {.caseId = Guid::New().ToCompactString(),
                             .charges = static_cast<int32_t>(GameOffence::Robbery),
                             .wantedUntil = now + 300,
                             .stolen = 50'000};
    }
    return character;
}

} // namespace Zolvan::Hostile
