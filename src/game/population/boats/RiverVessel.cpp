/*
 * Moves one vessel along its own ellipse each frame, then rocks its visual and turns its moving
 * parts while it is near enough to the viewer. The position comes from the clock alone, so nothing
 * accumulates between frames.
 */
#include "game/population/boats/RiverVessel.h"

#include "game/population/Audience.h"
#include "game/population/boats/SailingLoop.h"

namespace Zolvan {
namespace {

constexpr float ShownWithin = 650;
constexpr float SteamerShownWithin = 1300;
constexpr float PaddleDegreesPerSecond = 65;
constexpr float OarSweep = 28;

} // namespace

Pose RiverVessel::Sample(double time) const
{
    return SailingLoop{center, radii}.At(angularSpeed * time + phase);
}

void RiverVessel::OnFrame()
{
    const double time = Audience::Time();
    Object().SetPose(Sample(time));
    const float range = kind == RiverVesselKind::Steamer ? SteamerShownWithin : ShownWithin;
    const bool visible = Audience::Within(Audience::ViewGoal(), Position(), range);
    // Only the visual is switched off; the object itself goes on following the loop.
    visual->SetActive(visible);
    if (!visible)
        return;

    const float clock = SailingLoop::RockingClock(time);
    // Rocking changes the visual's local pose and leaves the sailing pose untouched.
    SailingLoop::Rock(*visual, std::sin(1.5f * clock + phase), 0.7f * std::sin(clock),
                      1.2f * std::sin(1.2f * clock + phase));
    const float stroke = OarSweep * std::sin(2.4f * clock);
    // The first oar mirrors the others, whereas propellers and wheels all turn the same way.
    for (size_t part = 0; part < movingParts.size(); ++part) {
        movingParts[part]->SetLocalRotation(
            kind == RiverVesselKind::Rowboat
                ? Quat::FromYaw(part == 0 ? stroke : -stroke)
                : Quat::AngleAxis(clock * PaddleDegreesPerSecond, Vec3::Right));
    }
}

} // namespace Zolvan
