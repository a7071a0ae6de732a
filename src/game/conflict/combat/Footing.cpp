/*
 * Starts a stumble on the server and derives its whole pose from the replicated end time and yaw.
 * The time left gives the elapsed time, the recovery and the blend, so no per-frame state is kept.
 */
#include "game/conflict/combat/Footing.h"

#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/player/Engagements.h"

namespace Zolvan {
namespace {

constexpr float StumbleSeconds = 2.8f;
constexpr float GetUpSeconds = 1.1f;
constexpr float EaseInSeconds = 0.3f;
constexpr float EaseOutSeconds = 0.8f;
constexpr float SecondsBetweenStumbles = 6;

} // namespace

Footing::Footing(NetworkCombat& combat) : combat(combat), balanceUntil(combat), balanceYaw(combat)
{
}

// Negative once the stumble is over, so callers must check or clamp it.
float Footing::SecondsLeft() const
{
    return float(balanceUntil.Value() - NpcSimulation::Now());
}

bool Footing::Stumbling() const
{
    if (!combat.IsSpawned() || SecondsLeft() <= 0)
        return false;
    // A knock-out ends the stumble at once, even with time left.
    const Ref<NetworkHealth> health = combat.Get<NetworkHealth>();
    return health && health->IsAlive();
}

float Footing::Elapsed() const
{
    return Stumbling() ? Math::Clamp(StumbleSeconds - SecondsLeft(), 0, StumbleSeconds) : 0;
}

float Footing::Recovery() const
{
    // Stays 0 until the last 1.1 seconds; with 0.55 s left it is 0.5.
    return Stumbling() ? Math::Clamp01(1 - SecondsLeft() / GetUpSeconds) : 0;
}

float Footing::Blend() const
{
    // The smaller ramp wins: 0.5 both at 0.15 s in and at 0.4 s before the end. While steady,
    // `Elapsed` is 0 and so is the result.
    return Math::Clamp01(std::min(Elapsed() / EaseInSeconds, SecondsLeft() / EaseOutSeconds));
}

bool Footing::Stumble(Vec3 impulse)
{
    using enum Engagement;
    const double now = NpcSimulation::Now();
    if (!combat.IsServer() || Stumbling() || now < nextBalance || combat.InPeaceZone() ||
        Engaged(combat.Object(), {Unconscious, Transport, Swimming}))
        return false;

    const Vec3 push = impulse.Flat();
    // A push with almost no level part has no side to face, so the current yaw is kept.
    balanceYaw.Set(push.LengthSquared() > 0.01f ? Math::Repeat((-push).Yaw(), 360)
                                                : combat.Object().Yaw());
    balanceUntil.Set(now + StumbleSeconds);
    nextBalance = now + SecondsBetweenStumbles;
    return true;
}

void Footing::Reset()
{
    balanceUntil.Set(0);
    balanceYaw.Set(0);
    // Also lifts the wait, so the player can stumble again straight away.
    nextBalance = 0;
}

} // namespace Zolvan
