/*
 * Computes how injuries and implant timers change with time, clinic care and hits. The state is a
 * plain value: `Normalize`, `Care` and `Hit` return a changed copy that the caller has to store. A
 * shared table of timers lets the slot access, the checks and the updates treat them alike.
 */
#include "game/conflict/health/RecoveryState.h"

#include "game/shared/StoredTime.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

namespace Zolvan {
namespace {

/// The implants' by slot, then the injury's.
constexpr std::array Timers{&RecoveryState::legsUntil, &RecoveryState::armsUntil,
                            &RecoveryState::dermisUntil, &RecoveryState::reactorUntil,
                            &RecoveryState::injuryUntil};

bool IsSlot(int slot)
{
    return slot >= 0 && slot < RecoveryState::ImplantSlots;
}

} // namespace

bool RecoveryState::Valid(const RecoveryState& stored)
{
    // Both fields are signed 32-bit, so this also rejects negative values and bits above the four
    // limbs.
    const int32_t hurt = stored.fractured | stored.severed;
    if (hurt & ~(LimbInjury::ArmBits | LimbInjury::LegBits) || stored.fractured & stored.severed)
        return false;
    // Without a timer, `Normalize` would heal the limbs at once.
    if (hurt != 0 && stored.injuryUntil == 0)
        return false;
    return ValidStoredTime(stored.careAvailableAt) &&
           std::ranges::all_of(Timers, [&](auto timer) { return ValidStoredTime(stored.*timer); });
}

std::string RecoveryState::Remaining(int64_t until, int64_t now)
{
    // Rounds up: 3601 seconds give 61 minutes, shown as 1 hour and 1 minute.
    const int64_t minutes = std::max<int64_t>(0, (until - now + 59) / 60);
    const int64_t hours = minutes / 60;
    if (hours == 0)
        return fmt::format("{} мин", minutes);
    if (hours < 24)
        return fmt::format("{} ч {} мин", hours, minutes % 60);
    return fmt::format("{} д {} ч", hours / 24, hours % 24);
}

int64_t RecoveryState::ImplantUntil(int slot) const
{
    return IsSlot(slot) ? this->*Timers[slot] : 0;
}

void RecoveryState::SetImplantUntil(int slot, int64_t until)
{
    if (IsSlot(slot))
        this->*Timers[slot] = until;
}

bool RecoveryState::Pending(int64_t now) const
{
    return std::ranges::any_of(Timers, [&](auto timer) { return this->*timer > now; });
}

RecoveryState RecoveryState::Normalize(int64_t now) const
{
    RecoveryState next = *this;
    LimitWait(next.careAvailableAt, now, Day);
    for (const auto timer : Timers) {
        LimitWait(next.*timer, now, LongestRecovery);
        if (next.*timer <= now)
            next.*timer = 0;
    }
    // Runs after the loop, which may just have cleared the injury's timer.
    if (next.injuryUntil == 0)
        next.fractured = next.severed = 0;
    return next;
}

RecoveryState RecoveryState::Care(int64_t now) const
{
    RecoveryState next = *this;
    if (!CanCare(now))
        return next;
    next.careAvailableAt = now + Day;
    next.fractured = next.severed = 0;
    // Takes six hours off idle timers too; `Normalize` then brings those below `now` back to 0.
    for (const auto timer : Timers)
        next.*timer -= CareReduction;
    return next.Normalize(now);
}

RecoveryState RecoveryState::Hit(uint8_t limb, int damage, InjuryCause cause, int64_t now) const
{
    RecoveryState next = *this;
    // Tests the hit on an unhurt body first. Otherwise a harmless hit on someone already injured
    // would renew the timer.
    if (!LimbInjury().Hit(limb, damage, cause).Any())
        return next;
    const LimbInjury injuries = Injuries().Hit(limb, damage, cause);
    next.severed = injuries.severed;
    // A fractured limb that is then severed keeps only the severed bit, as `Valid` demands.
    next.fractured = injuries.fractured & ~injuries.severed;
    // An earlier lost limb counts too, so a new fracture then also brings three days. A longer
    // timer is never shortened.
    next.injuryUntil = std::max(injuryUntil, now + (injuries.severed ? LongestRecovery : 2 * Day));
    return next;
}

} // namespace Zolvan
