/*
 * Builds the bare humanoid rig that other code dresses and poses. BuildSkeleton creates the named
 * joints, BuildHumanoid adds disabled torso and hand renderers and a detail group with no meshes
 * yet, and AddHumanoid does so on a new child. Other code finds the joints by paths such as
 * "leftArm/Elbow", so their names are part of the contract. AddSeatedFigure goes further and also
 * dresses and poses its figure.
 */
#include "content/people/Humanoid.h"

#include "content/kit/Kit.h"
#include "content/people/Cloths.h"
#include "content/people/RigLayout.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/population/citizens/CitizenPoses.h"

namespace Zolvan {
namespace {

/// Shares of the screen's height: about 10 m, 35 m and 270 m away in the city view.
constexpr float LevelHeights[] = {0.17f, 0.046f, 0.019f};
// Vertical scale of a lid at rest: an open eye has its lid squashed to a fortieth.
constexpr float OpenEyelid = 0.025f;

// Both hands have the same shape, so the mesh's name is all that tells a man's from a woman's. It
// is drawn in the elbow's frame, hence the offset by the forearm.
std::shared_ptr<Mesh> PlainHand(std::string name)
{
    return Kit::MakeMesh(std::move(name), [](MeshBuilder& mesh) {
        mesh.Ellipsoid(Vec3::Down * (HumanMeasures::Forearm + 0.07f), {0.02, 0.08, 0.04}, 6);
    });
}

void AddLimbs(SceneObject& root, const std::string& name, float side)
{
    using namespace RigLayout;
    // RigLayout gives positions in the root's frame while a child takes one relative to its
    // parent, so the parent's is subtracted. The elbow ends up at {0, -0.285, 0} below the
    // shoulder.
    root.CreateChild(name + "Arm", Shoulder(side))
        .CreateChild("Elbow", Elbow(side) - Shoulder(side));
    root.CreateChild(name + "Leg", Hip(side)).CreateChild("Knee", Knee(side) - Hip(side));
}

} // namespace

void BuildSkeleton(SceneObject& root)
{
    SceneObject& head = root.CreateChild("HeadRig", RigLayout::Head);
    for (const char* name : {"LeftEyelid", "RightEyelid"})
        head.CreateChild(name).SetLocalScale({1, OpenEyelid, 1});
    AddLimbs(root, "left", -1);
    AddLimbs(root, "right", 1);
}

const std::shared_ptr<Mesh>& PlainTorso()
{
    static const auto torso = Kit::MakeMesh("Torso", [](MeshBuilder& mesh) {
        mesh.Ellipsoid({0, 1.18, 0}, {0.16, 0.32, 0.1}, 8);
    });
    return torso;
}

void BuildHumanoid(SceneObject& root, const Attire& attire)
{
    static const std::shared_ptr<Mesh> hands[] = {PlainHand("Male_Hand"), PlainHand("Female_Hand")};
    BuildSkeleton(root);
    // Without a jacket in the attire the shared base jacket is used, so the torso always has a
    // material to read.
    Kit::AddMesh(root, "RenderTorso", PlainTorso(),
                 {attire.jacket ? attire.jacket : Cloths::BaseJacket()})
        .SetEnabled(false);
    // `female` serves as the index: false is 0, the man's hand.
    Kit::AddMesh(*root.Find("leftArm/Elbow"), "RenderHand", hands[attire.female],
                 {Materials::Named("Skin", Color::Hex(0xf0c5a4))})
        .SetEnabled(false);

    auto& detail = root.Add<DetailGroup>();
    detail.SetLevels({{LevelHeights[0], {}}, {LevelHeights[1], {}}, {LevelHeights[2], {}}});
    // Centred at 0.9 with a size of 1.8, which spans from the ground to 1.8 above it.
    detail.SetExtent({0, 0.9, 0}, 1.8f);
    detail.coarserShadows = true;
}

SceneObject& AddHumanoid(SceneObject& parent, std::string name, const Attire& attire)
{
    SceneObject& root = parent.CreateChild(std::move(name));
    BuildHumanoid(root, attire);
    return root;
}

void AddSeatedFigure(SceneObject& parent, Vec3 position, float yaw, int gender, int look)
{
    SceneObject& figure = AddHumanoid(parent, "SeatedFigure");
    figure.SetLocalPose(position, Quat::FromYaw(yaw));
    // Comes before the Require below, which expects the garment component to be on the figure
    // already. The face wraps round three while the garments get the full look: look 7 has face 1.
    GarmentPresentation::Identity(figure, gender, look % 3);
    auto& garments = figure.Require<GarmentPresentation>();
    garments.dressesForWeather = true;
    garments.SetLook(look, gender);
    HumanJoints joints;
    joints.FindJoints(figure);
    // Poses the figure once; nothing here updates it afterwards.
    CitizenPoses::Activity(AmbientActivity::Lounge, figure, joints, 0);
}

} // namespace Zolvan
