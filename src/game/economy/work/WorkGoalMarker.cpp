#include "game/economy/work/WorkGoalMarker.h"

#include "engine/render/LineRenderer.h"
#include "engine/render/WorldText.h"
#include "game/economy/GoalBeacon.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Engagements.h"
#include "game/shared/Layers.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {

void WorkGoalMarker::Initialize(NetworkPlayer& owner)
{
    constexpr float RingHeight = 0.08f;
    player = owner;
    visual = Object().CreateChild("ContractBeacon");
    visual->SetLayer(Layers::IgnoreRaycast);
    const LineRenderer& ring =
        GoalBeacon::AddRing(*visual, {0.35f, 0.91f, 0.79f, 1}, 1.5f, RingHeight, 0.075f);

    LineRenderer& signal = visual->CreateChild("Signal").Add<LineRenderer>();
    signal.materials = ring.materials;
    signal.worldSpace = false;
    signal.castShadows = false;
    signal.startWidth = signal.endWidth = 0.05f;
    signal.points = {{0, RingHeight, 0}, {0, 1.6, 0}};

    label = GoalBeacon::AddLabel(*visual, "ContractLabel", 2, 0.038f);
    label->color = {0.72f, 1, 0.91f, 1};
    visual->SetActive(false);
}

void WorkGoalMarker::OnLate()
{
    if (!visual)
        return;
    const bool shown = player && player->IsOwner() && !player->ModalOpen() &&
                       player->Require<NetworkBusiness>().ContractActive() &&
                       !Engaged(player->Object(), {Engagement::Unconscious});
    visual->SetActive(shown);
    if (!shown)
        return;

    const NetworkBusiness& business = player->Require<NetworkBusiness>();
    Object().SetPosition(business.WorkDestination());
    label->text.clear();
    fmt::format_to(std::back_inserter(label->text), "{}\n{} м",
                   WorkRoutes::Step(business.ActiveWork()),
                   Math::CeilToInt(Distance(player->Position(), Position())));
    GoalBeacon::FaceCamera(*label, *player);
}

} // namespace Zolvan
