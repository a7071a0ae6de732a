#pragma once

#include "game/conflict/health/RecoveryState.h"
#include "game/conflict/justice/JusticeState.h"
#include "game/economy/business/BusinessLedger.h"
#include "game/economy/lifestyle/BodyState.h"
#include "game/economy/living/CityLivingState.h"
#include "game/economy/work/WorkMutation.h"
#include "game/session/persistence/StoredItem.h"
#include "game/session/player/CharacterProfile.h"
#include "game/session/progression/CyberwareState.h"

#include <optional>
#include <string>
#include <vector>

namespace Zolvan {

/// A character as the backend stores it. Money in kopeks, times in Unix seconds.
struct CharacterSnapshot {
    /// Older states are refused, not migrated.
    static constexpr int32_t OldestSchema = 10;

    std::string characterId;
    std::string name;
    int32_t stateSchema = 0;
    int64_t balance = 0;
    /// The backend's count of saves. A save that carries another is refused.
    int64_t version = 0;
    std::optional<std::vector<StoredItem>> items;
    int32_t ownedCar = 0;
    int32_t ownedOutfits = 0; ///< 1 when the jacket is owned.
    int32_t equippedOutfit = 0;
    int32_t ownedHome = 0;
    int32_t enduranceXp = 0;
    int32_t strengthXp = 0;
    int32_t communicationXp = 0;
    int32_t reputationXp = 0;
    int32_t shootingXp = 0;
    int64_t shootingAvailableAt = 0;
    int32_t boxingXp = 0;
    int64_t boxingAvailableAt = 0;
    int64_t practiceAvailableAt = 0;
    int32_t personalClaims = 0;
    int32_t eventQuizDay = 0;
    int32_t eventRaceDay = 0;
    int32_t eventBoxingDay = 0;
    int32_t eventFootballDay = 0;
    BusinessLedger business;
    BodyState body;
    std::optional<CharacterProfile> profile;
    CityLivingState living;
    JusticeState justice;
    CyberwareState cyberware;
    RecoveryState recovery;
    /// A work-exchange operation that the backend commits together with the rest.
    std::optional<WorkMutation> work;

    /// Whether a game server may load it. It says nothing about whose it is.
    bool Valid() const;
};
BOOST_DESCRIBE_STRUCT(CharacterSnapshot, (),
                      (characterId, name, stateSchema, balance, version, items, ownedCar,
                       ownedOutfits, equippedOutfit, ownedHome, enduranceXp, strengthXp,
                       communicationXp, reputationXp, shootingXp, shootingAvailableAt, boxingXp,
                       boxingAvailableAt, practiceAvailableAt, personalClaims, eventQuizDay,
                       eventRaceDay, eventBoxingDay, eventFootballDay, business, body, profile,
                       living, justice, cyberware, recovery, work))

} // namespace Zolvan
