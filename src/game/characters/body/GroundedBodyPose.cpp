/*
 * Tilts a lying figure to the slope beneath it and moves it vertically until its lowest vertex is
 * just clear of the ground. Place hands over to Fit, which casts a ray, tilts the visual and then
 * reuses or renews the measured extent. That extent is relative to the visual's position, so it
 * outlives a move but not a turn. Joint changes do not make it stale, so after posing limbs, with
 * Relax for instance, a caller needs resample to see them at once.
 */
#include "game/characters/body/GroundedBodyPose.h"

#include "engine/physics/Physics.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/body/HumanJoints.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float Clearance = 0.015f;
// The normal of ground about 49 degrees steep. Anything steeper is not fitted.
constexpr float SteepestNormalY = 0.65f;
constexpr float BodyMiddle = 0.85f;

/// Skinning every vertex on the CPU is the costly step, so a still body is measured rarely.
constexpr double SampleInterval = 0.15;
constexpr float StaleDegrees = 2;
constexpr float StaleBlend = 0.025f;

constexpr std::pair<std::string_view, Vec3> LimpPose[] = {
    {"HeadRig", {-28, 0, 0}},      {"leftArm", {18, 0, -18}},      {"rightArm", {16, 0, 24}},
    {"leftArm/Elbow", {-7, 0, 0}}, {"rightArm/Elbow", {-8, 0, 0}}, {"leftLeg", {8, 0, -6}},
    {"rightLeg", {6, 0, 8}},       {"leftLeg/Knee", {1, 0, 0}},    {"rightLeg/Knee", {3, 0, 0}},
};

/// Holds until the next call: a falling body is measured in every frame.
const MeshData& Posed(const SkinRenderer& skin)
{
    static MeshData scratch;
    skin.BakeInto(scratch);
    return scratch;
}

// Projects each vertex on the normal. The translation is the same for all of them, so it is left
// out of the loop and added once. An empty mesh gives infinity.
float LowestAlong(Vec3 normal, const Mat4& toWorld, Vec3 origin, const MeshData& mesh)
{
    float lowest = Math::Infinity;
    for (const Vec3& vertex : mesh.positions)
        lowest = std::min(lowest, Dot(toWorld.TransformVector(vertex), normal));
    return lowest + Dot(toWorld.Translation() - origin, normal);
}

} // namespace

void GroundedBodyPose::Place(SceneObject& visual, float blend, bool resample)
{
    // At a blend of 0, or on a hidden visual, nothing moves and no component is added.
    if (blend > 0 && visual.ActiveInHierarchy())
        visual.GetOrAdd<GroundedBodyPose>().Fit(blend, resample);
}

void GroundedBodyPose::Relax(SceneObject& visual, float blend)
{
    for (const auto& [path, angles] : LimpPose)
        SetJoint(visual.Find(path), angles * blend);
}

void GroundedBodyPose::Fit(float blend, bool resample)
{
    SceneObject& visual = Object();
    // The parent's height is used because Fit itself moves the visual up and down.
    const float standingHeight = (visual.Parent() ? *visual.Parent() : visual).Position().y;
    // The ray starts over the middle of the body, which lies well away from the origin once the
    // figure is down. From 2 m above the parent's height it reaches 2 m below it.
    const Vec3 above = visual.PointToWorld(Vec3::Up * BodyMiddle).WithY(standingHeight + 2);
    const auto ground = Physics::Raycast(above, Vec3::Down, 4, Layers::Mask(Layers::Environment));
    if (!ground || ground->normal.y < SteepestNormalY)
        return;

    const Vec3 normal = ground->normal;
    // The tilt has to come before the sampling, because the lowest vertex depends on the rotation.
    visual.SetRotation(Quat::FromTo(Vec3::Up, normal) * visual.Rotation());
    if (resample || SampleIsStale(normal, blend))
        Sample(normal, blend);
    // No visible surface was measured, so there is no height to correct. The tilt stays.
    if (std::isinf(lowerExtent))
        return;

    const auto clearance = [&] {
        return lowerExtent + Dot(visual.Position() - ground->point, normal);
    };
    // A vertical move of h changes the distance along the normal by h * normal.y. With a clearance
    // of -0.065 and a normal.y of 0.8, the lift is 0.08 / 0.8 = 0.1 m. The steepness limit keeps
    // the divisor well away from 0.
    const float lift = (Clearance - clearance()) / normal.y;
    visual.SetPosition(visual.Position() + Vec3::Up * (lift * Math::Ease(blend)));
    lastClearance = clearance();
}

bool GroundedBodyPose::SampleIsStale(Vec3 normal, float blend) const
{
    // The sampled blend starts at -1, so the first fit always measures.
    return nextSample.Ready() || Angle(Rotation(), sampledRotation) > StaleDegrees ||
           Angle(normal, sampledNormal) > StaleDegrees ||
           std::abs(blend - sampledBlend) > StaleBlend;
}

void GroundedBodyPose::Sample(Vec3 normal, float blend)
{
    // Starts afresh, so that a surface hidden since the last sample no longer counts.
    lowerExtent = Math::Infinity;
    for (const Ref<Renderer>& surface : Surfaces()) {
        if (!surface || !surface->Object().ActiveInHierarchy())
            continue;
        const auto include = [&](const MeshData& mesh) {
            lowerExtent =
                std::min(lowerExtent,
                         LowestAlong(normal, surface->Object().LocalToWorld(), Position(), mesh));
        };
        // A skinned mesh has to be baked in its present pose, while a rigid one can be read as it
        // is.
        if (const auto skin = surface.As<SkinRenderer>(); skin && skin->mesh)
            include(Posed(*skin));
        else if (const auto rigid = surface.As<MeshRenderer>(); rigid && rigid->mesh)
            include(rigid->mesh->Data());
    }
    sampledRotation = Rotation();
    sampledNormal = normal;
    sampledBlend = blend;
    nextSample.Start(SampleInterval);
}

std::vector<Ref<Renderer>> GroundedBodyPose::Surfaces() const
{
    // Only the first level is measured, since the others would add work for the same body.
    if (const auto group = Get<DetailGroup>(); group && group->LevelCount() > 0)
        return group->Levels().front().renderers;

    // Without a group, the coarser levels are told by their names. Inactive surfaces are kept
    // here, and Sample skips those that are hidden at the time.
    auto surfaces = Object().GetAllInChildren<Renderer>(Inactive::Include);
    std::erase_if(surfaces, [](const Ref<Renderer>& surface) {
        const std::string& name = surface->Name();
        return name.find("LOD1") != name.npos || name.find("LOD2") != name.npos;
    });
    return surfaces;
}

} // namespace Zolvan
