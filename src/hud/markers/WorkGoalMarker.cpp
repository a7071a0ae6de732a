#include "hud/markers/WorkGoalMarker.h"

#include "engine/render/WorldText.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {
namespace {

constexpr float RingRadius = 1.5f;

} // namespace

void WorkGoalMarker::Initialize(NetworkPlayer& owner)
{
    // Below a counter's top, so that it covers no face and no board behind it.
    constexpr float LabelHeight = 0.7f;
    CreateVisual(owner, "ContractBeacon").SetLayer(Layers::IgnoreRaycast);
    AddSignal(AddRing({0.35f, 0.91f, 0.79f, 1}, RingRadius, 0.08f, 0.075f), 0.44f, 0.05f);
    AddLabel("ContractLabel", LabelHeight, 0.038f).color = {0.72f, 1, 0.91f, 1};
    AddLabelPlate();
}

std::optional<Vec3> WorkGoalMarker::Goal(const NetworkPlayer& owner, std::string& caption) const
{
    const NetworkBusiness& business = owner.Require<NetworkBusiness>();
    if (!business.ContractActive() || owner.ModalOpen() ||
        Engaged(owner.Object(), {Engagement::Unconscious}))
        return std::nullopt;

    const Vec3 goal = business.WorkDestination();
    // Within the ring the label would cut through the player.
    if (const float metres = Distance(owner.Position(), goal); metres > RingRadius)
        fmt::format_to(std::back_inserter(caption), "{}\n{} м",
                       WorkRoutes::Step(business.ActiveWork()), Math::CeilToInt(metres));
    return goal;
}

} // namespace Zolvan
