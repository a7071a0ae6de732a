/*
 * Puts a ring and a caption on the checkpoint that the owner's event run leads to, and returns no
 * goal, which hides both, while the run has no race target.
 */
#include "hud/markers/EventRaceMarker.h"

#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/panels/city/CityEventPresentation.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {

void EventRaceMarker::Initialize(NetworkPlayer& owner)
{
    CreateVisual(owner, "RaceGate");
    AddRing({0.3f, 0.95f, 0.76f, 1}, 7, 0.12f, 0.14f);
    AddLabel("RaceLabel", 5, 0.09f);
}

std::optional<Vec3> EventRaceMarker::Goal(const NetworkPlayer& owner, std::string& caption) const
{
    const CityEventRun& run = owner.Require<NetworkProgression>().EventRun();
    if (!CityEventPresentation::RaceTarget(run))
        return std::nullopt;

    // One step serves as number and index: step 2 reads "2 / 4" and takes element 2, counted from
    // zero.
    fmt::format_to(std::back_inserter(caption), "Отметка {} / 4", run.step);
    return NetworkProgression::EventRaceRoute.at(run.step);
}

} // namespace Zolvan
