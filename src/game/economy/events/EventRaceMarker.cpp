/*
 * Shows the local player the next checkpoint of the sprint. Initialize builds a hidden ring and
 * label, and OnLate then follows the replicated run each frame, moving this object and turning the
 * label to the camera.
 */
#include "game/economy/events/EventRaceMarker.h"

#include "engine/render/WorldText.h"
#include "game/economy/GoalBeacon.h"
#include "game/economy/events/CityEventPresentation.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {

void EventRaceMarker::Initialize(NetworkPlayer& owner)
{
    player = owner;
    visual = Object().CreateChild("RaceGate");
    GoalBeacon::AddRing(*visual, {0.3f, 0.95f, 0.76f, 1}, 7, 0.12f, 0.14f);
    label = GoalBeacon::AddLabel(*visual, "RaceLabel", 5, 0.09f);
    visual->SetActive(false);
}

void EventRaceMarker::OnLate()
{
    if (!visual)
        return;
    // A player who is not the owner gets an empty run in place of real progress.
    const CityEventRun run = player && player->IsOwner()
                                 ? player->Require<NetworkProgression>().EventRun()
                                 : CityEventRun{};
    visual->SetActive(CityEventPresentation::RaceTarget(run));
    // The step is used as an index only for a visible target, since `at` throws when it is out of
    // range.
    if (!Visible())
        return;

    Object().SetPosition(NetworkProgression::EventRaceRoute.at(run.step));
    // Refilling the same string reuses its memory from frame to frame.
    label->text.clear();
    fmt::format_to(std::back_inserter(label->text), "Отметка {} / 4", run.step);
    GoalBeacon::FaceCamera(*label, *player);
}

} // namespace Zolvan
