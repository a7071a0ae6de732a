/*
 * Builds a goal marker from separate parts: rings and labels are attached to a beacon object, and
 * labels are turned towards the viewer on request.
 */
#include "game/economy/GoalBeacon.h"

#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/WorldText.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/props/WorldSign.h"

namespace Zolvan::GoalBeacon {

LineRenderer& AddRing(SceneObject& beacon, Color color, float radius, float height, float width)
{
    constexpr int Corners = 40;
    LineRenderer& ring = beacon.Add<LineRenderer>();
    ring.SetMainMaterial(Material::Create(beacon.Name(), Shaders::Unlit, color));
    // Points are relative to the beacon, so the ring follows when the beacon moves.
    ring.worldSpace = false;
    ring.closed = true;
    ring.castShadows = false;
    ring.startWidth = ring.endWidth = width;
    // Corners lie 9 degrees apart, from 0 to 351; closed joins the last to the first, so no point
    // is repeated.
    for (int corner = 0; corner < Corners; ++corner)
        ring.points.push_back(Quat::FromYaw(360.0f * corner / Corners) * Vec3{0, height, radius});
    return ring;
}

WorldText& AddLabel(SceneObject& beacon, std::string name, float height, float characterSize)
{
    SceneObject& object = beacon.CreateChild(std::move(name), Vec3::Up * height);
    WorldText& label = object.Add<WorldText>();
    label.characterSize = characterSize;
    label.SetMainMaterial(Material::Create(object.Name(), Shaders::WorldSign));
    object.Add<WorldSign>();
    return label;
}

void FaceCamera(WorldText& label, const NetworkPlayer& viewer)
{
    // Without a local camera the label keeps its rotation.
    if (viewer.localCamera)
        label.Object().SetRotation(viewer.localCamera->Rotation());
}

} // namespace Zolvan::GoalBeacon
