/*
 * Builds the parts of a beacon under one child object and, late in each frame, moves them to the
 * goal that the derived class names. A derived class calls CreateVisual first, as the ring, signal
 * and label hang on its result, and adds the label before the plate. The label is needed even for
 * a beacon without words, since each update clears its text.
 */
#include "hud/markers/GoalBeacon.h"

#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Primitives.h"
#include "engine/render/WorldText.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/UiTheme.h"
#include "game/world/props/WorldSign.h"

namespace Zolvan {

SceneObject& GoalBeacon::CreateVisual(NetworkPlayer& owner, std::string name)
{
    player = owner;
    visual = Object().CreateChild(std::move(name));
    visual->SetActive(false);
    return *visual;
}

// The points lie in the beacon's own space, so the ring follows when the object moves. With 40
// corners they are 9 degrees apart, and the closed line joins the last to the first.
LineRenderer& GoalBeacon::AddRing(Color color, float radius, float height, float width)
{
    constexpr int Corners = 40;
    LineRenderer& ring = visual->Add<LineRenderer>();
    ring.SetMainMaterial(Material::Create(visual->Name(), Shaders::Unlit, color));
    ring.worldSpace = false;
    ring.closed = true;
    ring.castShadows = false;
    ring.startWidth = ring.endWidth = width;
    for (int corner = 0; corner < Corners; ++corner)
        ring.points.push_back(Quat::FromYaw(360.0f * corner / Corners) * Vec3{0, height, radius});
    return ring;
}

// Starts at the height of the ring's points: a ring at 0.2 and a height of 2.2 give a line two
// metres long.
void GoalBeacon::AddSignal(const LineRenderer& ring, float height, float width)
{
    LineRenderer& signal = visual->CreateChild("Signal").Add<LineRenderer>();
    signal.materials = ring.materials;
    signal.worldSpace = false;
    signal.castShadows = false;
    signal.startWidth = signal.endWidth = width;
    signal.points = {Vec3::Up * ring.points.front().y, Vec3::Up * height};
}

WorldText& GoalBeacon::AddLabel(std::string name, float height, float characterSize)
{
    SceneObject& object = visual->CreateChild(std::move(name), Vec3::Up * height);
    label = object.Add<WorldText>();
    label->characterSize = characterSize;
    label->SetMainMaterial(Material::Create(object.Name(), Shaders::WorldSign));
    object.Add<WorldSign>();
    return *label;
}

void GoalBeacon::AddLabelPlate()
{
    const auto material = Material::Create("LabelPlate", Shaders::Unlit, UiTheme::Overlay);
    material->SetFloat("_Mode", 2);
    material->SetFloat("_TwoSided", 1);
    plate = label->Object().CreateChild("Plate", Vec3::Forward * 0.03f);
    MeshRenderer::AddTo(*plate, Primitives::Quad(), {material});
}

void GoalBeacon::OnLate()
{
    if (!visual)
        return;
    // Goal appends to this text, so without clearing it the captions would pile up frame after
    // frame.
    label->text.clear();
    const std::optional<Vec3> goal =
        player && player->IsOwner() ? Goal(*player, label->text) : std::nullopt;
    // Hides the child and not the beacon's own object, which carries this component and has to go
    // on asking for a goal.
    visual->SetActive(goal.has_value());
    if (!goal)
        return;

    Object().SetPosition(*goal);
    if (player->localCamera)
        label->Object().SetRotation(player->localCamera->Rotation());
    if (plate) {
        // The margin is one em in width and half an em in height, both sides together: a text of 4
        // by 1 with an em of 0.4 gets a board of 4.4 by 1.2.
        const Vec2 size = label->Size() + Vec2{1, 0.5} * label->EmSize();
        plate->SetActive(!label->text.empty());
        plate->SetLocalScale({size.x, size.y, 1});
    }
}

} // namespace Zolvan
