/*
 * Sails all boats round one ellipse as a pure function of time, so equal clocks give equal poses.
 * Present places each boat, hides the distant ones and rocks the models of the rest.
 */
#include "game/population/boats/RiverBoatTraffic.h"

#include "engine/net/NetworkClock.h"
#include "game/population/boats/SailingLoop.h"

namespace Zolvan {
namespace {

constexpr SailingLoop Loop{{295, RiverBoatTraffic::WaterHeight, 635}, {325, 45}};
constexpr float ShownWithin = 500;

Pose Sailing(double time, int index)
{
    // Four boats fill the lap; a fifth would lie on the first. One lap takes about 349 seconds.
    return Loop.At(time * RiverBoatTraffic::AngularSpeed + index * (Math::Pi / 2.0));
}

} // namespace

double RiverBoatTraffic::SharedTime()
{
    return NetworkClock::Now();
}

Vec3 RiverBoatTraffic::Position(double time, int index)
{
    return Sailing(time, index).position;
}

Quat RiverBoatTraffic::Heading(double time, int index)
{
    return Sailing(time, index).rotation;
}

void RiverBoatTraffic::Present(double time, const Audience::Viewer& viewer) const
{
    for (int index = 0; index < std::ssize(boats); ++index) {
        const Pose pose = Sailing(time, index);
        const bool visible = Audience::Within(viewer, pose.position, ShownWithin);
        // Hidden boats are moved too, so they reappear in the right place.
        boats[index]->SetPose(pose);
        boats[index]->SetActive(visible);
        if (!visible)
            continue;

        // The index shifts the swell, so the boats do not rock in step.
        const float swell = 1.3f * SailingLoop::RockingClock(time) + static_cast<float>(index);
        SailingLoop::Rock(*visuals.at(index), std::sin(swell), 0.65f * std::sin(0.7f * swell),
                          1.2f * std::sin(swell));
    }
}

void RiverBoatTraffic::OnFrame()
{
    Present(Audience::Time(), Audience::ViewGoal());
}

} // namespace Zolvan
