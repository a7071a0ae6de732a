/*
 * Turns health changes into a fall or a standing pose. `Refresh` runs on each change and records
 * when the fall began; `OnLate` then poses the body from the time elapsed since. The standing pose
 * is captured at creation, before any fall can move the visual.
 */
#include "game/conflict/health/PlayerLifePresentation.h"

#include "game/characters/body/HumanFallMotion.h"
#include "game/conflict/Staging.h"
#include "game/conflict/health/NetworkHealth.h"

namespace Zolvan {

PlayerLifePresentation::PlayerLifePresentation() = default;

PlayerLifePresentation::~PlayerLifePresentation() = default;

void PlayerLifePresentation::OnCreated()
{
    standing = {visual->LocalPosition(), visual->LocalRotation()};
    fallMotion = std::make_unique<HumanFallMotion>(*visual);
}

void PlayerLifePresentation::OnEnabled()
{
    health->Changed.Subscribe(*this, &PlayerLifePresentation::Refresh);
    Refresh();
}

void PlayerLifePresentation::OnDisabled()
{
    if (health)
        health->Changed.Unsubscribe(*this);
}

void PlayerLifePresentation::Refresh()
{
    // A maximum of 0 means that no health has been set yet, which must not look like a fall.
    const bool down = health->MaximumHealth() > 0 && !health->IsAlive();
    worldLabel->SetActive(down);
    // Further changes while down must not restart the fall.
    if (down && !fallenAt) {
        fallenAt = Clock::Game();
        fallMotion->Begin(0);
    } else if (health->IsAlive()) {
        fallenAt.reset();
        visual->SetLocalPose(standing.position, standing.rotation);
    }
}

void PlayerLifePresentation::OnLate()
{
    if (!fallenAt || health->IsServerOnly())
        return;
    fallMotion->Apply(static_cast<float>(Clock::Game() - *fallenAt), 0, false, standing.position,
                      true);
    FaceScreen(*worldLabel);
}

} // namespace Zolvan
