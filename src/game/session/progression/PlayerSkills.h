#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// Experience points, and when each kind of training may next start (Unix seconds).
struct PlayerSkills {
    /// The cap of endurance, strength, communication and reputation.
    static constexpr int32_t MaximumXp = 2025;
    /// The cap of boxing and shooting.
    static constexpr int32_t MaximumTechniqueXp = 1000;

    int32_t endurance = 0;
    int32_t strength = 0;
    int32_t communication = 0;
    int32_t reputation = 0;
    int64_t practiceAvailableAt = 0;
    int32_t shooting = 0;
    int64_t shootingAvailableAt = 0;
    int32_t boxing = 0;
    int64_t boxingAvailableAt = 0;

    /// These skills with the points of `gain` added, each up to its cap.
    [[nodiscard]] PlayerSkills Plus(const PlayerSkills& gain) const;

    bool operator==(const PlayerSkills&) const = default;
};
BOOST_DESCRIBE_STRUCT(PlayerSkills, (),
                      (endurance, strength, communication, reputation, practiceAvailableAt,
                       shooting, shootingAvailableAt, boxing, boxingAvailableAt))

} // namespace Zolvan
