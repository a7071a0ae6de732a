/*
 * Builds the beacon that marks the next point of a work contract, and works out where it belongs
 * and what its label says. `Initialize` creates the ring, the upright signal and the label once;
 * `Goal` then gives the place and caption, or nothing when no marker is wanted.
 */
#include "game/economy/work/WorkGoalMarker.h"

#include "engine/render/LineRenderer.h"
#include "engine/render/WorldText.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {

void WorkGoalMarker::Initialize(NetworkPlayer& owner)
{
    constexpr float RingHeight = 0.08f;
    SceneObject& beacon = CreateVisual(owner, "ContractBeacon");
    beacon.SetLayer(Layers::IgnoreRaycast);
    const LineRenderer& ring = AddRing({0.35f, 0.91f, 0.79f, 1}, 1.5f, RingHeight, 0.075f);

    LineRenderer& signal = beacon.CreateChild("Signal").Add<LineRenderer>();
    signal.materials = ring.materials;
    // Points are relative to the beacon, so the line moves along with it.
    signal.worldSpace = false;
    signal.castShadows = false;
    signal.startWidth = signal.endWidth = 0.05f;
    signal.points = {{0, RingHeight, 0}, {0, 1.6, 0}};

    AddLabel("ContractLabel", 2, 0.038f).color = {0.72f, 1, 0.91f, 1};
}

std::optional<Vec3> WorkGoalMarker::Goal(const NetworkPlayer& owner, std::string& caption) const
{
    const NetworkBusiness& business = owner.Require<NetworkBusiness>();
    // Leaves before `caption` is touched, so text is added only together with a goal.
    if (!business.ContractActive() || owner.ModalOpen() ||
        Engaged(owner.Object(), {Engagement::Unconscious}))
        return std::nullopt;

    const Vec3 goal = business.WorkDestination();
    // Appends to the caption and rounds up: 12.1 metres reads as 13.
    fmt::format_to(std::back_inserter(caption), "{}\n{} м", WorkRoutes::Step(business.ActiveWork()),
                   Math::CeilToInt(Distance(owner.Position(), goal)));
    return goal;
}

} // namespace Zolvan
