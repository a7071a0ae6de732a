/*
 * Gathers what the places of a chunk ask for and turns it into steps of a scene plan. Claims on
 * the ground are only recorded, while looks go to the scenery, and collision is kept as named
 * triangle shells and as boxes. Landmarks and signs become steps at once. `MoveInto` then appends
 * steps for the shells, the boxes and the scenery, and hands all of them over. It moves the
 * contents out, so it is called once, after the last request.
 */
#include "content/city/site/Site.h"

#include "content/city/land/Terrain.h"
#include "content/kit/Kit.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/ScenePlan.h"
#include "game/world/graphics/CityGraphics.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan {
namespace {

// Limits how many boxes one step creates: 130 boxes make steps of 64, 64 and 2.
constexpr size_t BoxesPerStep = 64;
/// A sign is drawn from up to this many times the size of its letters away.
constexpr float LegibleEms = 180;
/// Nobody fits into a square column of this radius.
constexpr float SlimColumn = 0.42f;

/// Cutting leaves hairs, some as long as the canal. Their normals are noise, and they stop a walker
/// in mid-air.
bool IsSliver(Vec3 a, Vec3 b, Vec3 c)
{
    constexpr float Thickness = 0.001f;
    const float longest =
        std::max({DistanceSquared(a, b), DistanceSquared(b, c), DistanceSquared(c, a)});
    // The cross product's length is the longest side times the height above it, so this asks
    // whether that height is at most a millimetre, without a square root. A side of 100 metres
    // with a height of 0.0005 gives 0.0025 against 0.01 and is dropped. Corners that coincide give
    // 0 on both sides and are dropped too.
    return Cross(b - a, c - a).LengthSquared() <= Thickness * Thickness * longest;
}

} // namespace

void Site::Claim(LandUse use, Outline plan)
{
    // Measured first, because the plan is moved away in the next statement.
    const Rect bounds = Convex::BoundsOf(plan);
    footprints.push_back({use, std::move(plan), bounds});
}

// Claims the ground, draws it and makes it solid, whereas `Inlay` only draws. A covering on ground
// that is already claimed and solid therefore takes `Inlay`.
void Site::Pave(const Outline& plan, const Pavement& pavement, float heading)
{
    Claim(pavement.use, plan);
    Lay(PavedCollider, Terrain::Drape(plan), pavement, heading);
}

void Site::Inlay(const Outline& plan, const Pavement& pavement, float heading)
{
    scenery.Cover(Terrain::Drape(plan), pavement, heading);
}

void Site::Inlay(const std::vector<Facet>& facets, const Pavement& pavement, float heading)
{
    scenery.Cover(facets, pavement, heading);
}

void Site::Mark(const Outline& plan, Color color)
{
    scenery.Mark(Terrain::Drape(plan), color);
}

void Site::Lay(const std::string& collider, const std::vector<Facet>& facets,
               const Pavement& pavement, float heading)
{
    // The pavement's lift affects only what is drawn; the collider keeps the height of the facets.
    scenery.Cover(facets, pavement, heading);
    Shell(collider, facets);
}

void Site::Draw(const Spot& spot, Reach reach, Figure figure)
{
    scenery.Add(spot, reach, std::move(figure));
}

void Site::Adorn(Decor level, const Spot& spot, Reach reach, Figure figure)
{
    if (!CityGraphics::Headless())
        scenery.Adorn(level, spot, reach, std::move(figure));
}

void Site::Add(Landmark landmark)
{
    Then([landmark = std::move(landmark)](SceneObject& root) { MakeLandmark(root, landmark); });
}

void Site::Sign(const Spot& spot, std::string text, float emSize, Color color, std::string name)
{
    // Everything is captured by value, as the step runs after this call has returned.
    Then([=](SceneObject& root) {
        WorldText& sign = Kit::AddSign(root, name, text, spot.position, spot.yaw, emSize, color);
        // Letters of 2 metres, for example, are hidden beyond 360.
        Kit::HideBeyond(sign.Object(), emSize * LegibleEms);
    });
}

float Site::EmToFit(std::string_view text, float width, float height)
{
    constexpr float LetterWidth = 0.74f;
    // Counts letters, not bytes, by skipping the bytes that continue a UTF-8 character: "КАССА"
    // has 10 bytes and 5 letters.
    const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; });
    // The extra letter leaves a margin and keeps an empty text from dividing by zero. Seven
    // letters on a board of 12 by 5 get the lesser of 3.6 and 12 / 5.92, about 2.03.
    return std::min(height * 0.72f, width / (LetterWidth * (letters + 1)));
}

void Site::Solid(std::string name, const Spot& spot, Vec3 center, Vec3 size)
{
    boxes.push_back({std::move(name), spot.Moved(center), size});
}

void Site::Building(std::string name, const Spot& spot, Vec3 from, Vec3 to)
{
    // The corners -5, 0, -3 and 5, 8, 3 become a box of 10 by 8 by 6 around 0, 4, 0. `Abs` keeps
    // the size positive if a pair is given the other way round.
    Solid(std::move(name), spot, (from + to) / 2, Abs(to - from));
    Claim(LandUse::Building, spot.Plan(from.x, to.x, from.z, to.z));
}

void Site::Shell(const std::string& name, const std::vector<Facet>& facets)
{
    for (const Facet& facet : facets) {
        // Facets with the same name end up in one collider. Looking it up inside the loop means
        // that an empty list leaves no empty shell behind.
        Triangles& shell = shells[name];
        const auto first = static_cast<uint32_t>(shell.corners.size());
        shell.corners.insert(shell.corners.end(), facet.begin(), facet.end());
        // Fans out from the first corner, so the facet has to be convex: four corners give the
        // triangles 0, 1, 2 and 0, 2, 3. Fewer than three give none.
        for (uint32_t i = 2; i < facet.size(); ++i) {
            if (!IsSliver(facet[0], facet[i - 1], facet[i]))
                shell.indices.insert(shell.indices.end(), {first, first + i - 1, first + i});
        }
    }
}

void Site::ShellOf(const std::string& name, const MeshData& shape)
{
    const std::vector<Vec3>& at = shape.positions;
    for (const std::vector<uint32_t>& corners : shape.submeshes) {
        // Each submesh is a list of triangles, so its length has to be a multiple of three.
        for (size_t i = 0; i < corners.size(); i += 3)
            Shell(name, {Facet{at[corners[i]], at[corners[i + 1]], at[corners[i + 2]]}});
    }
}

void Site::ShellOf(const std::string& name, const Spot& spot, const Figure& figure)
{
    MeshBuilder shape;
    {
        // The inner block ends this frame before `Finish` is called. The figure runs right here,
        // unlike one given to `Draw`, and at the level with the fewest sides.
        const auto placed = shape.At(spot.position, spot.yaw);
        figure(shape, Detail::Distant);
    }
    ShellOf(name, shape.Finish());
}

void Site::Column(const std::string& name, Vec3 base, float radius, float height, int sides)
{
    // The foot is sunk a metre below the base, so that sloping ground leaves no gap under the
    // walls.
    const Facet foot = Convex::Raised(Convex::Disc(base.XZ(), radius, sides), base.y - 1);
    const float top = base.y + height;
    std::vector<Facet> facets;
    for (size_t i = 0; i < foot.size(); ++i) {
        const Vec3 next = foot[(i + 1) % foot.size()];
        facets.push_back({foot[i], next, next.WithY(top), foot[i].WithY(top)});
    }
    // A column that is wide or has more than four sides gets a lid, as one could otherwise drop
    // into it from above. The top is left off only for slim square ones.
    if (sides > 4 || radius > SlimColumn)
        facets.push_back(Convex::Raised(Convex::Disc(base.XZ(), radius, sides), top));
    Shell(name, facets);
}

void Site::Then(BuildStep step)
{
    steps.push_back(std::move(step));
}

void Site::MoveInto(ScenePlan& plan, const std::string& rootName)
{
    for (auto& [name, triangles] : shells) {
        // The collision mesh is made now and not in the step, which then only has to attach it.
        Then([name = name, shape = std::make_shared<const CollisionMesh>(
                               std::move(triangles.corners), std::move(triangles.indices))](
                 SceneObject& root) { Kit::AddSolid(root, name, shape); });
    }
    for (size_t first = 0; first < boxes.size(); first += BoxesPerStep) {
        const size_t end = std::min(first + BoxesPerStep, boxes.size());
        // The end is reached through `data()` because the last batch ends one past the last box,
        // where indexing is not allowed.
        Then([batch = std::vector(&boxes[first], boxes.data() + end)](SceneObject& root) {
            for (const auto& [name, spot, size] : batch)
                Kit::AddSolid(root, name, spot.position, size, spot.yaw);
        });
    }
    scenery.MoveInto(steps, markingsName);

    // The root does not exist yet, so the steps find it by name when they run. This one has to run
    // before them, and the name has to be unique among the scene's roots.
    plan.Add([rootName](Scene& scene) { scene.CreateObject(rootName); });
    for (BuildStep& step : steps) {
        plan.Add(
            [rootName, step = std::move(step)](Scene& scene) { step(*scene.FindRoot(rootName)); });
    }
}

SceneObject& MakeLandmark(SceneObject& parent, const Landmark& landmark)
{
    const auto [radius, height, depth] = landmark.reach;
    const Bounds bounds{{-radius, -depth, -radius}, {radius, height, radius}};
    const float size = std::max(2 * radius, height);
    const std::string& meshName = landmark.meshName.empty() ? landmark.name : landmark.meshName;

    std::vector<Kit::Level> levels;
    for (int level = 0; level < landmark.levels; ++level) {
        // The recipe owns a copy of the figure, as it may run when the landmark is gone.
        const auto recipe = [figure = landmark.figure, level] {
            return Realize(figure, static_cast<Detail>(level));
        };
        // The last level has a share of 0, so that the landmark never disappears, and needs no
        // entry in `distances`. The others count from the edge of the reach: a radius of 50 and a
        // distance of 200 switch at 250 from the middle.
        const bool last = level + 1 == landmark.levels;
        levels.push_back(
            {Mesh::FromRecipe(fmt::format("{}_LOD{}", meshName, level), bounds, recipe),
             last ? 0 : Kit::ScreenShare(size, radius + landmark.distances[level])});
    }
    SceneObject& object = parent.CreateChild(landmark.name);
    object.SetPose(landmark.spot.position, Quat::FromYaw(landmark.spot.yaw));
    // The size has to be the one given to `ScreenShare` above, or the levels would change at other
    // distances.
    Kit::SetLevels(object, levels).SetExtent({0, height / 2, 0}, size);
    return object;
}

} // namespace Zolvan
