/*
 * Runs a practice dummy: the server times its recovery and clients show its state. Each health
 * change calls `Refresh`, which sets the tilt and the label.
 */
#include "game/conflict/combat/CombatTrainingTarget.h"

#include "engine/render/WorldText.h"
#include "game/conflict/Staging.h"
#include "game/conflict/health/NetworkHealth.h"

namespace Zolvan {
namespace {

constexpr double WakeSeconds = 8;
constexpr int WakeHealing = 100;
constexpr float FallenDegrees = 75;

} // namespace

void CombatTrainingTarget::OnCreated()
{
    // Each tilt is applied to this stored pose, so repeated health changes do not add up.
    upright = visual->LocalRotation();
    health = Require<NetworkHealth>();
    health->Changed.Subscribe(*this, &CombatTrainingTarget::Refresh);
}

void CombatTrainingTarget::OnFrame()
{
    if (IsServer())
        WakeWhenDue();
    if (IsClient())
        FaceScreen(label->Object());
}

// The first frame that finds the dummy down sets the time, and later frames wait for it. If
// something else revives the dummy sooner, the time is cleared, and the next knock-out gets its
// full 8 seconds.
void CombatTrainingTarget::WakeWhenDue()
{
    if (health->IsAlive()) {
        wakeAt.reset();
    } else if (!wakeAt) {
        wakeAt = Clock::Unscaled() + WakeSeconds;
    } else if (Clock::Unscaled() >= *wakeAt) {
        health->ReviveOnServer();
        health->HealOnServer(WakeHealing);
        health->TreatInjuriesOnServer();
    }
}

void CombatTrainingTarget::Refresh()
{
    // Until there is a maximum, a health of 0 would look like a knock-out.
    if (health->MaximumHealth() <= 0)
        return;
    const bool alive = health->IsAlive();
    visual->SetLocalRotation(upright * Quat::Euler(0, 0, alive ? 0 : FallenDegrees));
    label->text =
        alive ? fmt::format("ТРЕНИРОВКА\n{} / {}", health->CurrentHealth(), health->MaximumHealth())
              : "БЕЗ СОЗНАНИЯ\nВосстановление…";
}

} // namespace Zolvan
