#pragma once

#include "game/conflict/health/LimbInjury.h"

namespace Zolvan {

/// A player's injuries and the days that they and new implants take to heal. It is saved with the
/// character. Times are Unix seconds; 0 is no timer.
struct RecoveryState {
    static constexpr int64_t Day = 86'400;
    static constexpr int64_t CareReduction = 21'600;
    /// Of a lost limb or a new implant.
    static constexpr int64_t LongestRecovery = 3 * Day;
    static constexpr int ImplantSlots = 4;

    int32_t fractured = 0; ///< Bits as in `LimbInjury`.
    int32_t severed = 0;   ///< Shares no bit with `fractured`.
    int64_t injuryUntil = 0;
    int64_t legsUntil = 0;
    int64_t armsUntil = 0;
    int64_t dermisUntil = 0;
    int64_t reactorUntil = 0;
    int64_t careAvailableAt = 0;

    /// Whether a stored record may be loaded.
    static bool Valid(const RecoveryState& stored);
    /// "2 мин", "1 ч 0 мин" or "1 д 1 ч". A started minute counts whole.
    static std::string Remaining(int64_t until, int64_t now);

    LimbInjury Injuries() const
    {
        return {static_cast<uint8_t>(fractured), static_cast<uint8_t>(severed)};
    }
    /// Slots are legs, arms, dermis and reactor. Any other reads as 0 and cannot be set.
    int64_t ImplantUntil(int slot) const;
    void SetImplantUntil(int slot, int64_t until);
    /// Some timer runs.
    bool Pending(int64_t now) const;
    bool CanCare(int64_t now) const { return Pending(now) && now >= careAvailableAt; }

    /// Without the timers that have run out. The limbs heal with theirs.
    [[nodiscard]] RecoveryState Normalize(int64_t now) const;
    /// After the day's visit to the clinic; unchanged unless `CanCare`.
    [[nodiscard]] RecoveryState Care(int64_t now) const;
    /// After a hit. One that injures keeps the timer at two days or more, three with a lost limb.
    [[nodiscard]] RecoveryState Hit(uint8_t limb, int damage, InjuryCause cause, int64_t now) const;

    bool operator==(const RecoveryState&) const = default;
};
BOOST_DESCRIBE_STRUCT(RecoveryState, (),
                      (fractured, severed, injuryUntil, legsUntil, armsUntil, dermisUntil,
                       reactorUntil, careAvailableAt))

} // namespace Zolvan
