/*
 * Collects figures, ground patches and markings in grids of square cells and turns each cell into
 * one build step. Gathering only stores items and widens the cell's bounds; nothing is drawn until
 * the steps from `MoveInto` run. A step places its object at a rounded origin near the cell's
 * middle and draws the items relative to it. `MoveInto` empties the cells into the steps, so it
 * comes last and is called once.
 */
#include "content/city/site/Scenery.h"

#include "content/city/land/Terrain.h"
#include "content/kit/Kit.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/shared/DedicatedServer.h"
#include "game/world/graphics/CityDecoration.h"

#include <fmt/format.h>

#include <cmath>

namespace Zolvan {
namespace {

constexpr float ThingCellSize = 62.5f;
constexpr float GroundCellSize = 125;

/// How far from a cell's middle its two levels are drawn.
struct Ranges {
    float fine;
    float coarse;
};

// Things keep their coarse level at any distance, whereas the adornments below vanish after 115 or
// 75 metres.
constexpr Ranges ThingRanges{105, Math::Infinity};
/// In the order of `Decor`; the highest setting goes with the widest stretch of these distances.
constexpr Ranges AdornmentRanges[]{{50, 115}, {42, 75}};

// Higher than the cycle lane's 0.019, the greatest lift among the `Pavements`, so that markings
// show on top of them.
constexpr float MarkingLift = 0.024f;
/// Metres after which the picture of every paving has repeated.
constexpr float PavingPeriod = 20;

std::pair<int, int> CellOf(Vec2 point, float size)
{
    // Counted from the corner of the terrain: 130 metres along x at a size of 62.5 gives 2.08 and
    // so cell 2. Rounding down, not towards zero, keeps points just outside the extent in cell -1
    // and out of cell 0.
    const Vec2 cells = (point - Terrain::Extent.Min()) / size;
    return {static_cast<int>(std::floor(cells.x)), static_cast<int>(std::floor(cells.y))};
}

Bounds Relative(const Bounds& bounds, Vec3 origin)
{
    return {bounds.min - origin, bounds.max - origin};
}

/// Whole metres, so that moving a vertex into the mesh's frame and back loses nothing.
Vec3 OriginOf(const Bounds& bounds)
{
    return {std::round(bounds.Center().x), 0, std::round(bounds.Center().z)};
}

// The name tested here is the one that `ThingsStep` gives to its finest level, so the two have to
// change together or the shadows are lost. Cells of level `Full` cast none at all.
void MakeOptional(SceneObject& cell, Decor level)
{
    // Only nearby shrubs and baskets have a shadow that is worth drawing them again.
    for (const Ref<MeshRenderer>& renderer : cell.GetAllInChildren<MeshRenderer>())
        renderer->castShadows = level == Decor::Extended && renderer->Name() == "Fine";
    const ActivationHold hold;
    cell.Add<CityDecoration>().minimumQuality = static_cast<int>(level);
}

} // namespace

void Scenery::Add(const Spot& spot, Reach reach, Figure figure)
{
    Spread(things, {spot, std::move(figure)}, reach);
}

void Scenery::Adorn(Decor level, const Spot& spot, Reach reach, Figure figure)
{
    Spread(adornments[level], {spot, std::move(figure)}, reach);
}

void Scenery::Spread(Grid<Thing>& grid, Thing thing, Reach reach)
{
    const Spot spot = thing.spot;
    // The position alone picks the cell, so a thing that reaches across the edge is still drawn
    // once, by one cell. The bounds grow to hold it, which makes cells overlap. They rely on
    // `reach`, as the figure itself is not measured.
    Cell<Thing>& cell = grid[CellOf(spot.position.XZ(), ThingCellSize)];
    cell.bounds.Include(Bounds{spot.position - Vec3{reach.radius, reach.depth, reach.radius},
                               spot.position + Vec3{reach.radius, reach.height, reach.radius}});
    cell.items.push_back(std::move(thing));
}

void Scenery::Cover(const std::vector<Facet>& facets, const Pavement& pavement, float heading)
{
    for (const Facet& facet : facets)
        Spread(ground, {facet, pavement, heading});
}

void Scenery::Mark(const std::vector<Facet>& facets, Color color)
{
    // `Surface{}` is slot 0, which fits the list of one material that `PatchesStep` uses for
    // markings.
    for (const Facet& facet : facets)
        Spread(markings, {facet, {Surface{}, color, MarkingLift}, 0});
}

void Scenery::Spread(Grid<Patch>& grid, const Patch& patch)
{
    Bounds bounds = Bounds::Empty();
    for (const Vec3 corner : patch.facet)
        bounds.Include(corner);
    Cell<Patch>& cell = grid[CellOf(bounds.Center().XZ(), GroundCellSize)];
    // The margin gives flat patches some height and covers the pavement's lift, which is added
    // only in `Draw`.
    cell.bounds.Include(bounds.Grown(0.2f));
    cell.items.push_back(patch);
}

void Scenery::Draw(MeshBuilder& mesh, const Patch& patch, Vec3 origin)
{
    // Joints are laid out from the world's origin, so that they run on from cell to cell.
    const Quat turn = Quat::FromYaw(-patch.heading);
    // Only the remainder of the origin is added, which keeps the coordinates small without
    // shifting the picture. With heading 0 and an origin at x 250 the phase is 10, so a corner at
    // x 262 gets 12 + 10 = 22, a whole period from the 2 that 262 itself leaves.
    const Vec3 turnedOrigin = turn * origin;
    const Vec2 phase{std::fmod(turnedOrigin.x, PavingPeriod),
                     std::fmod(turnedOrigin.z, PavingPeriod)};
    Facet corners;
    std::vector<Vec2> uvs;
    for (const Vec3 corner : patch.facet) {
        corners.push_back(corner - origin + Vec3{0, patch.pavement.lift, 0});
        uvs.push_back((turn * corners.back()).XZ() + phase);
    }
    // Seen from above, an upright face shrinks to a line, so coordinates taken from x and z would
    // smear its picture and are dropped. The first three corners stand for the whole facet. If
    // they lie in one line there is no normal to judge by, and the coordinates stay.
    const Vec3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    if (normal != Vec3{} && std::abs(normal.y) < 0.1f)
        uvs.clear();
    mesh.Use(patch.pavement.surface, patch.pavement.tint).Face(corners, uvs);
}

BuildStep Scenery::ThingsStep(std::string name, Cell<Thing> cell, std::optional<Decor> decor)
{
    // The step and the recipes of both levels share one cell. A recipe may run long after the step
    // has returned, so it has to own a part of what it draws.
    const auto shared = std::make_shared<const Cell<Thing>>(std::move(cell));
    return [name = std::move(name), shared, decor](SceneObject& root) {
        const Vec3 origin = OriginOf(shared->bounds);
        const Bounds bounds = Relative(shared->bounds, origin);
        const auto drawAll = [shared, origin](MeshBuilder& mesh, Detail detail) {
            for (const auto& [spot, figure] : shared->items) {
                // Holds the thing's frame until the end of this pass, so it needs a name although
                // nothing reads it.
                const auto frame = mesh.At(spot.position - origin, spot.yaw);
                figure(mesh, detail);
            }
        };
        const auto level = [&](const char* levelName, Detail detail) {
            return Mesh::FromRecipe(levelName, bounds, [=] { return Realize(drawAll, detail); });
        };
        // `Decor` starts at 1, so it cannot serve as the index itself: `Extended` takes entry 0
        // and `Full` entry 1.
        const Ranges ranges = decor ? AdornmentRanges[*decor == Decor::Full] : ThingRanges;
        SceneObject& object = root.CreateChild(name, origin);
        // The cell size stands in for the real extent, both here and in `SetExtent`. With the same
        // size on both sides, every cell changes level at the distances in `Ranges`, however full
        // it is.
        Kit::SetLevels(
            object,
            {{level("Fine", Detail::Fine), Kit::ScreenShare(ThingCellSize, ranges.fine)},
             {level("Coarse", Detail::Coarse), Kit::ScreenShare(ThingCellSize, ranges.coarse)}})
            .SetExtent(bounds.Center().WithY(bounds.min.y), ThingCellSize);
        if (decor)
            MakeOptional(object, *decor);
    };
}

BuildStep Scenery::PatchesStep(std::string name, Cell<Patch> cell, bool markings)
{
    const auto shared = std::make_shared<const Cell<Patch>>(std::move(cell));
    return [name = std::move(name), shared, markings](SceneObject& root) {
        const Vec3 origin = OriginOf(shared->bounds);
        auto patches =
            Kit::MakeMesh(name, Relative(shared->bounds, origin), [=](MeshBuilder& mesh) {
                for (const Patch& patch : shared->items)
                    Draw(mesh, patch, origin);
            });
        const MaterialList materials =
            markings ? MaterialList{Materials::Decal()} : Materials::Palette();
        Kit::AddMesh(root, name, std::move(patches), materials, origin).castShadows = false;
    };
}

void Scenery::MoveInto(std::vector<BuildStep>& steps, const std::string& markingsName)
{
    if (IsDedicatedServer())
        return;

    const auto name = [](std::string_view kind, std::pair<int, int> cell) {
        return fmt::format("{}_{}_{}", kind, cell.first, cell.second);
    };
    // The map is ordered by cell, so the same content gives the same order of steps each time.
    for (auto& [at, cell] : ground)
        steps.push_back(PatchesStep(name("Terrain", at), std::move(cell), false));
    for (auto& [at, cell] : markings)
        steps.push_back(PatchesStep(name(markingsName, at), std::move(cell), true));
    for (auto& [at, cell] : things)
        steps.push_back(ThingsStep(name("Scenery", at), std::move(cell)));
    for (auto& [level, grid] : adornments) {
        // Both levels may have a cell at the same place, and their objects then bear the same
        // name.
        for (auto& [at, cell] : grid)
            steps.push_back(ThingsStep(name("Adornments", at), std::move(cell), level));
    }
}

} // namespace Zolvan
