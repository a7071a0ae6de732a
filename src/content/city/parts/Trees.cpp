/*
 * Makes trees out of simple solids and puts them on a site or into a scene. Grow builds one kind
 * at a given grain, and Grown keeps a fine and a coarse mesh of each kind for reuse. Plant and Row
 * have the site draw these, with size, turn and tone taken from the position by Chance.
 * AddSpecimenRow instead splits a row of lindens into groups, for which AddSpecimens sets up
 * separate finer trees for near views and merged meshes of the kept ones for far views.
 */
#include "content/city/parts/Trees.h"

#include "content/kit/Kit.h"
#include "content/kit/Noise.h"
#include "engine/core/Random.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <array>
#include <cmath>

namespace Zolvan::Trees {
namespace {

struct Species {
    /// The ellipsoid that the crown fills.
    Vec3 crownCenter;
    Vec3 crownRadii;
    // At 0 the kind has no trunk, and Grow leaves out the boughs too.
    float trunkRadius;
    Color bark;
    Color leaves;
};

/// In the order of `Tree`.
constexpr std::array<Species, 5> AllSpecies{{
    {{0, 5.4, 0}, {3.1, 2.8, 3.1}, 0.24f, Color::Hex(0x6b5442), Color::Hex(0xf2ffe8)},
    {{0, 6.4, 0}, {2.2, 3.4, 2.2}, 0.16f, Color::Hex(0xe9e6dc), Color::Hex(0xffffd0)},
    {{0, 7.4, 0}, {1.7, 5.2, 1.7}, 0.26f, Color::Hex(0x7a6a58), Color::Hex(0xdcf2e4)},
    {{0, 5.6, 0}, {2.5, 4.6, 2.5}, 0.2f, Color::Hex(0x5c4636), Color::Hex(0x3f7058)},
    {{0, 0.1, 0}, {1.2, 1, 1.2}, 0, {}, Color::Hex(0xe8ffe0)},
}};

/// How finely a crown is made.
struct Grain {
    // Also seeds the crown's randomness, limits tiers and boughs, and tells the coarse grain from
    // the others, so the coarse count must stay the lowest.
    int lumps;
    int sides;
    /// A lump's share of the crown's size.
    float size;
};

constexpr Grain SpecimenGrain{28, 10, 0.36f};
constexpr Grain FineGrain{8, 7, 0.56f};
constexpr Grain CoarseGrain{3, 6, 0.8f};
constexpr float TallestTree = 16;

/// The i-th of `count` directions spread evenly from straight up to a little below level.
Vec3 SpreadDirection(int i, int count)
{
    // Equal steps in height cut a sphere into bands of equal area, and the golden angle keeps
    // neighbours from lining up. For 8 directions y runs from 0.94 down to -0.51. It stays between
    // -1 and 1, as the root needs.
    constexpr float GoldenAngle = 2.39996f;
    const float y = 1 - 1.65f * (i + 0.3f) / count;
    const float across = std::sqrt(1 - y * y);
    return {across * std::cos(i * GoldenAngle), y, across * std::sin(i * GoldenAngle)};
}

MeshData LeafyCrown(const Species& species, Grain grain)
{
    MeshBuilder mesh;
    Random random(grain.lumps);
    const Vec3 radii = species.crownRadii;
    for (int i = 0; i < grain.lumps; ++i) {
        // Smaller lumps are set farther out, so that crowns of every grain have nearly the same
        // outline: 0.68 + 0.36 and 0.24 + 0.8 both come to 1.04.
        const Vec3 out = SpreadDirection(i, grain.lumps) * (1.04f - grain.size);
        const auto lump = mesh.At(species.crownCenter + out * radii, random.Range(0, 360));
        mesh.Use(Surface::Foliage, species.leaves.Shaded(random.Range(0.9f, 1)))
            .Ellipsoid({}, radii * (grain.size * random.Range(0.88f, 1.14f)), grain.sides);
    }
    // Small lumps leave the middle of the crown open, and this core fills it. Of the three grains
    // only SpecimenGrain, at 0.36, is below the limit.
    if (grain.size < 0.5f)
        mesh.Use(Surface::Foliage, species.leaves)
            .Ellipsoid(species.crownCenter, radii * 0.7f, grain.sides);

    // Lit partly as one ball and darker within, so that the lumps read as a single crown.
    MeshData crown = mesh.Finish();
    for (size_t i = 0; i < crown.positions.size(); ++i) {
        const Vec3 away = crown.positions[i] - species.crownCenter;
        const Vec3 out{away.x / radii.x, away.y / radii.y, away.z / radii.z};
        // Gives 0.5 at the centre, 0.86 at the side of the ellipsoid and 0.66 at its bottom. The
        // top would get 1.06 and is clamped to 1.
        const float light = 0.5f + 0.36f * out.Length() + 0.2f * out.y;
        crown.colors[i] = crown.colors[i].ToColor().Shaded(Math::Clamp01(light));
        crown.normals[i] = (crown.normals[i] + out + Vec3{0, 0.3, 0}).Normalized();
    }
    return crown;
}

/// Each lies on one side of the trunk.
void DrawBirchMarks(MeshBuilder& mesh, const Species& birch, int sides)
{
    constexpr int Marks = 24;
    constexpr float Highest = 4;
    Random random(Marks);
    const auto dark = mesh.At({});
    mesh.Tint(Color::Hex(0x38332f));
    for (int mark = 0; mark < Marks; ++mark) {
        const float y = Highest * (mark + random.Range(0.2f, 0.8f)) / Marks;
        const float radius = birch.trunkRadius * (1.04f - 0.08f * y);
        // Moves on by two faces for each mark. The fine birch trunk has 5 sides, so the marks take
        // faces 0, 2, 4, 1 and 3 and then start again.
        const auto side = mesh.At({0, y, 0}, mark * 2 * 360.0f / sides);
        // The radius times the cosine is how far a flat face lies from the axis, which is less
        // than the corners do. The 0.006 keeps the mark in front of the bark.
        mesh.Plate(Outlines::Ellipse({radius * 0.58f, random.Range(0.01f, 0.045f)}, 4),
                   {0, 0, radius * std::cos(Math::Pi / sides) + 0.006f});
    }
}

// Builds trunk, boughs and crown in turn, all placed by the species' ellipsoid. A spruce returns
// early, with tiers of cones in place of boughs and leafy crown.
MeshData Grow(Tree kind, Grain grain)
{
    const Species& species = AllSpecies[static_cast<size_t>(kind)];
    const Vec3 center = species.crownCenter;
    const Vec3 radii = species.crownRadii;
    const float trunk = species.trunkRadius;
    MeshBuilder mesh;
    if (trunk > 0) {
        // From afar a dark trunk passes for foliage, which saves the tree a draw.
        if (grain.lumps == CoarseGrain.lumps && kind == Tree::Linden)
            mesh.Use(Surface::Foliage, Color::Hex(0xa0685c));
        else
            mesh.Use(Surface::Matte, species.bark);
        // Starts 0.5 below the ground, so that the foot stays covered where the ground is uneven,
        // and tapers up to the crown's centre.
        mesh.Lathe({}, {{trunk * 1.6f, -0.5}, {trunk, 0.5}, {trunk * 0.55f, center.y}},
                   grain.sides - 2);
    }
    if (kind == Tree::Birch && grain.lumps > CoarseGrain.lumps)
        DrawBirchMarks(mesh, species, grain.sides - 2);
    if (kind == Tree::Spruce) {
        constexpr int FineTiers = 6;
        const int tiers = std::min(grain.lumps, FineTiers);
        for (int tier = 0; tier < tiers; ++tier) {
            const float share = static_cast<float>(tier) / tiers;
            const auto turned = mesh.At({0, center.y + radii.y * (1.8f * share - 1), 0}, tier * 25);
            mesh.Use(Surface::Evergreen, species.leaves.Shaded(0.85f + 0.3f * share))
                .Cone({}, radii.x * (1 - 0.88f * share), radii.y * 3.4f / tiers, grain.sides + 1);
        }
        // Fewer tiers are steeper, but hold as much snow and light.
        MeshData spruce = mesh.Finish();
        // With 3 tiers each cone is twice as tall as with 6, so y is doubled. With 6 the factor is
        // 1.
        for (Vec3& normal : spruce.normals)
            normal = Vec3{normal.x, normal.y * FineTiers / tiers, normal.z}.Normalized();
        return spruce;
    }
    // One bough at the coarse grain, two at the fine and four for a specimen.
    for (int bough = 0; trunk > 0 && bough < std::min(grain.lumps / 3, 4); ++bough) {
        const auto turned = mesh.At({}, bough * 150);
        mesh.Rod({0, center.y - radii.y - 0.4f + bough * 0.2f, 0},
                 center + Vec3{radii.x * 0.5f, -radii.y * 0.3f, 0}, trunk * 0.4f, 4);
    }
    // The tint goes back to white first, so that the bark does not colour the crown.
    return mesh.Tint(Color::Grey(1)).Append(LeafyCrown(species, grain)).Finish();
}

// Grows all the meshes at the first call and keeps them until the program ends, so the reference
// stays valid. Any detail but Fine gets the coarse mesh.
const MeshData& Grown(Tree kind, Detail detail)
{
    static const auto grown = [] {
        std::array<std::array<MeshData, 2>, AllSpecies.size()> all;
        for (size_t i = 0; i < all.size(); ++i)
            all[i] = {Grow(Tree(i), FineGrain), Grow(Tree(i), CoarseGrain)};
        return all;
    }();
    return grown[static_cast<size_t>(kind)][detail == Detail::Fine ? 0 : 1];
}

// Gives a place the same value every time, while the seed keeps size, tone and turn apart.
// Positions are cut to quarter units, so trees closer than that can share a value, and height
// plays no part.
float Chance(Vec3 position, int seed)
{
    return Noise::White(static_cast<int>(position.x * 4), static_cast<int>(position.z * 4), seed);
}

// Sets up one group with three levels of detail. There must be at least one position, as the
// middle is taken from the first and the last.
void AddSpecimens(SceneObject& parent, const std::vector<Vec3>& positions, float scale)
{
    constexpr Bounds Extent{{-3.6, -0.5, -3.6}, {3.6, 8.8, 3.6}};
    constexpr float GroupSize = 20;
    static const auto specimen = Mesh::FromRecipe("PF_Tree_Linden_LOD0", Extent,
                                                  [] { return Grow(Tree::Linden, SpecimenGrain); });

    const Vec3 middle = (positions.front() + positions.back()) / 2;
    std::vector<DetailLevel> levels{{Kit::ScreenShare(GroupSize, 27), {}}};
    std::vector<Spot> spots;
    Bounds bounds = Bounds::Empty();
    for (const Vec3 position : positions) {
        // Relative to the middle, because the merged meshes hang under the group that stands
        // there, while the separate trees are placed in the parent. All levels use the same yaw,
        // so a tree does not turn when the level changes.
        const Spot spot{position - middle, 360 * Chance(position, 2)};
        MeshRenderer& tree = Kit::AddMesh(parent, specimen->Name(), specimen, Materials::Palette(),
                                          position, spot.yaw);
        tree.Object().SetLocalScale(Vec3::One * scale);
        levels.front().renderers.emplace_back(tree);
        spots.push_back(spot);
        bounds.Include(
            Bounds{spot.position + Extent.min * scale, spot.position + Extent.max * scale});
    }

    SceneObject& group = parent.CreateChild("Lindens", middle);
    for (const Detail detail : {Detail::Fine, Detail::Coarse}) {
        const bool fine = detail == Detail::Fine;
        const std::string name = fine ? "Lindens_LOD1" : "Lindens_LOD2";
        auto merged = Kit::MakeMesh(name, bounds, [=](MeshBuilder& mesh) {
            for (const Spot& spot : spots) {
                const auto placed = mesh.At(spot.position, spot.yaw, scale);
                mesh.Append(Grown(Tree::Linden, detail));
            }
        });
        // Levels are added from near to far. The threshold of 0 leaves the coarse mesh for
        // everything smaller on screen.
        levels.push_back({fine ? Kit::ScreenShare(GroupSize, 70) : 0,
                          {Kit::AddMesh(group, name, std::move(merged))}});
    }
    auto& choice = group.Add<DetailGroup>();
    choice.SetLevels(std::move(levels));
    choice.SetExtent({}, GroupSize);
}

} // namespace

void Plant(Site& site, Vec3 position, Tree kind)
{
    const float scale = 0.85f + 0.4f * Chance(position, 0);
    const float tone = Chance(position, 1);
    site.Draw({position, 360 * Chance(position, 2)}, {4.5f, TallestTree},
              [kind, scale, tone](MeshBuilder& mesh, Detail detail) {
                  const auto sized = mesh.At({}, 0, scale);
                  mesh.Tint(Lerp(Color::Hex(0xd2e6dc), Color::Hex(0xffffff), tone))
                      .Append(Grown(kind, detail));
              });
    if (kind != Tree::Bush)
        site.Column("TreeTrunks", position, 0.3f, 3, 3);
}

void Row(Site& site, std::span<const Vec2> path, float spacing, float offset, Tree kind)
{
    for (const Spot& spot : SpotsAlong(path, spacing, offset)) {
        Plant(site, spot.position, kind);
        site.Claim(LandUse::Open, Convex::Disc(spot.position.XZ(), 2, 4));
    }
}

void AddSpecimenRow(SceneObject& parent, const std::vector<Vec3>& positions, float scale)
{
    constexpr float LongestGroup = 25;
    std::vector<Vec3> group;
    for (size_t i = 0; i < positions.size(); ++i) {
        group.push_back(positions[i]);
        // Closes a group when the next tree would stand more than 25 from the group's first: on a
        // straight line, trees 10 apart go in threes. The exchange hands the group over and leaves
        // an empty one to fill. Without positions the loop never runs, so AddSpecimens gets no
        // empty list.
        if (i + 1 == positions.size() || Distance(group.front(), positions[i + 1]) > LongestGroup)
            AddSpecimens(parent, std::exchange(group, {}), scale);
    }
}

} // namespace Zolvan::Trees
