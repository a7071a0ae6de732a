/*
 * Shows the citizen's rig while a player is near and the hour is late, and then animates it
 * standing still with a slow tilt of the whole body.
 */
#include "game/population/citizens/UnsteadyVisitor.h"

#include "game/characters/body/HumanMotion.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/shared/DedicatedServer.h"
#include "game/world/environment/MoscowTime.h"

namespace Zolvan {
namespace {

constexpr float ShownWithin = 110;

bool NightOut()
{
    const int hour = MoscowTime::FromUnix(Clock::Utc()).hour;
    // The span crosses midnight, hence the "or": 23 and 3 pass, 4 and 17 do not.
    return hour >= 18 || hour < 4;
}

} // namespace

void UnsteadyVisitor::OnLate()
{
    AmbientCitizen& rig = Require<AmbientCitizen>();
    const bool shown = Audience::PlayerWithin(Position(), ShownWithin) && NightOut();
    rig.visual->SetActive(shown);
    if (IsDedicatedServer())
        SetEnabled(false);
    if (!shown)
        return;

    const float time = HumanMotion::Time(Clock::Game());
    rig.Animate(time, false);
    // The position shifts the sideways sway, so that neighbours do not swing together.
    SetJoint(rig.visual, {5 * std::sin(0.6f * time), 0, 7 * std::sin(0.9f * time + Position().x)});
}

} // namespace Zolvan
