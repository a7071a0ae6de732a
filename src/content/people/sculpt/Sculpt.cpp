/*
 * Collects surfaces into one mesh. Wrap, Patch, Tube and Blob describe a surface as a function of
 * two shares from 0 to 1, and Grid samples it, paints and weights its points, turns its triangles
 * outwards and has its normals smoothed. Slot, paint and bones are settings that hold for the
 * surfaces made after them. The detail level scales the number of steps, while the shapes stay the
 * same.
 */
#include "content/people/sculpt/Sculpt.h"

#include "content/people/sculpt/Contour.h"
#include "content/people/sculpt/Curve.h"

#include <map>

namespace Zolvan {
namespace {

// The share of the finest steps, looked up by level, so levels run from 0 to 2.
constexpr float StepShares[] = {1, 0.52f, 0.3f};
/// Vertices of one surface that are nearer than this share their normal: seams and poles.
constexpr float WeldDistance = 0.00002f;

} // namespace

BoneWeights Bone(int bone)
{
    return {.bones = {static_cast<uint8_t>(bone)}};
}

// Adds up weights per bone first, so a bone found on both sides takes one place. `share` runs from
// 0, all `from`, to 1, all `to`.
BoneWeights Blend(const BoneWeights& from, const BoneWeights& to, float share)
{
    std::array<float, MeshData::MaximumBones> all{};
    for (size_t place = 0; place < from.bones.size(); ++place) {
        all[from.bones[place]] += from.weights[place] * (1 - share);
        all[to.bones[place]] += to.weights[place] * share;
    }

    BoneWeights blended;
    float total = 0;
    for (size_t place = 0; place < blended.bones.size(); ++place) {
        // Takes the heaviest bone and clears it, so that the next round finds the next heaviest.
        const auto heaviest = std::ranges::max_element(all);
        blended.bones[place] = static_cast<uint8_t>(heaviest - all.begin());
        total += blended.weights[place] = std::exchange(*heaviest, 0.0f);
    }
    // Bones that found no place took weight with them, so the rest is scaled to add up to 1 again.
    for (float& weight : blended.weights)
        weight /= total;
    return blended;
}

Sculpt::Sculpt(int detailLevel, size_t slots) : level(detailLevel)
{
    mesh.submeshes.resize(slots);
    // Makes sure there is a paint before the first surface, as Grid calls it for each point.
    Use(0);
}

Sculpt& Sculpt::Use(size_t materialSlot, Color color)
{
    return Use(materialSlot, [color](Vec3) { return color; });
}

Sculpt& Sculpt::Use(size_t materialSlot, std::function<Color(Vec3)> colors)
{
    slot = materialSlot;
    paint = std::move(colors);
    return *this;
}

Sculpt& Sculpt::Bind(const BoneWeights& weights)
{
    bones = [weights](Vec3) { return weights; };
    return *this;
}

void Sculpt::Wrap(int around, int along, const Shape& shape)
{
    // At least four sides keep a body round it, even at the coarsest level. No facing tells Grid
    // that the surface closes on itself.
    Grid(Steps(around, 4), Steps(along, std::min(along, 3)), shape, nullptr);
}

void Sculpt::Patch(int across, int along, Vec3 facing, const Shape& shape)
{
    Grid(Steps(across, std::min(across, 2)), Steps(along, std::min(along, 2)), shape, &facing);
}

void Sculpt::Tube(const std::vector<Ring>& rings, const TubeStyle& style)
{
    // Keyed by distance over the skin, so that rings may lie as unevenly as the shape needs.
    std::vector<Curve<5>::Key> keys;
    float distance = 0;
    for (size_t index = 0; index < rings.size(); ++index) {
        const auto& [center, radii] = rings[index];
        // Counts the change of radii too, so rings with one centre but different sizes still get
        // rising keys. Neighbouring rings must differ in one or the other, or the slope between
        // them would divide by zero.
        if (index > 0)
            distance += std::hypot(Distance(center, rings[index - 1].center),
                                   Distance(radii, rings[index - 1].radii));
        keys.push_back({distance, center.x, center.y, center.z, radii.x, radii.y});
    }
    const Curve<5> curve(keys);
    const auto centerAt = [&](float at) {
        const auto values = curve.At(at);
        return Vec3{values[0], values[1], values[2]};
    };

    const int gaps = static_cast<int>(rings.size()) - 1;
    const Shape shape = [&](float around, float along) {
        // Each gap between rings gets an equal share of `along`. With four rings 0.5 * 3 is 1.5,
        // the middle of the second gap; at 1 the limit keeps to the last gap.
        const int gap = std::min(static_cast<int>(along * gaps), gaps - 1);
        const float at = Math::Lerp(keys[gap][0], keys[gap + 1][0], along * gaps - gap);
        const float reach = 0.08f * distance;
        // The direction from a little before to a little after. The curve is flat beyond its ends,
        // so there it rests on one side alone. `style.across` must not run along it, or nothing is
        // left to project.
        const Vec3 heading = (centerAt(at + reach) - centerAt(at - reach)).Normalized();
        const Vec3 across = ProjectOnPlane(style.across, heading).Normalized();
        const auto values = curve.At(at);
        const Vec3 rim =
            Contour{0, values[3], values[4], -values[4], style.squareness}.Around(360 * around);
        return centerAt(at) + across * rim.x + Cross(heading, across) * rim.z;
    };
    Grid(Steps(style.sides, 4), gaps * Steps(style.stepsBetweenRings, 1), shape, nullptr);
}

void Sculpt::Blob(Vec3 center, Vec3 radii, int sides, Quat rotation)
{
    Wrap(sides, sides * 2 / 3, [&](float around, float along) {
        // The pitch runs from pole to pole. The unit sphere is stretched by the radii before it is
        // turned, so these belong to the blob's own axes.
        return center +
               rotation * (Quat::Euler(180 * along - 90, 360 * around, 0) * Vec3::Forward * radii);
    });
}

int Sculpt::Steps(int finest, int fewest) const
{
    // For example, 20 steps become 10 at level 1 and 6 at level 2.
    return std::max(fewest, Math::RoundToInt(finest * StepShares[level]));
}

void Sculpt::Grid(int columns, int rows, const Shape& shape, const Vec3* facing)
{
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    // Measured once, halfway along, from the width of one column, so u keeps one scale over the
    // surface.
    const float girth = columns * Distance(shape(0, 0.5f), shape(1.0f / columns, 0.5f));
    Vec3 middle;
    float length = 0;
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            const float across = static_cast<float>(column) / columns;
            // The last column of a closed surface repeats the first exactly, so the seam has no
            // gap, yet has its own vertices for a different u.
            const Vec3 point =
                shape(!facing && column == columns ? 0 : across, static_cast<float>(row) / rows);
            // Must come before the point is added, as it counts back one row from the end of the
            // list.
            if (column == 0 && row > 0)
                length += Distance(point, mesh.positions[mesh.positions.size() - columns - 1]);
            mesh.positions.push_back(point);
            mesh.uvs.push_back(mapping ? mapping(point) : Vec2{across * girth, length});
            mesh.colors.push_back(paint(point));
            // Set bones before the first surface or not at all, else weights and positions fall
            // out of step.
            if (bones)
                mesh.boneWeights.push_back(bones(point));
            middle += point / ((rows + 1) * (columns + 1));
        }
    }

    std::vector<uint32_t>& indices = mesh.submeshes.at(slot);
    const size_t firstIndex = indices.size();
    float outwardness = 0;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const uint32_t a = first + row * (columns + 1) + column;
            const uint32_t c = a + columns + 2;
            indices.insert(indices.end(), {a, a + 1, c, a, c, c - 1});
            const auto& at = mesh.positions;
            // The cross product of the diagonals is the quad's normal, weighted by area. The sum
            // decides for the surface as a whole, so a few hollow parts do not matter.
            outwardness +=
                Dot(Cross(at[c] - at[a], at[c - 1] - at[a + 1]), facing ? *facing : at[a] - middle);
        }
    }
    // Reversing the whole run swaps the winding of its triangles, and they remain whole as it is a
    // multiple of three.
    if (outwardness < 0)
        std::reverse(indices.begin() + static_cast<ptrdiff_t>(firstIndex), indices.end());
    SmoothNormals(first, firstIndex);
}

void Sculpt::SmoothNormals(uint32_t firstVertex, size_t firstIndex)
{
    // Made afresh for each surface, so surfaces that touch keep a crisp edge between them.
    std::map<std::array<int, 3>, Vec3> sums;
    const auto sumAt = [&](uint32_t vertex) -> Vec3& {
        const Vec3 cell = mesh.positions[vertex] / WeldDistance;
        return sums[{Math::RoundToInt(cell.x), Math::RoundToInt(cell.y), Math::RoundToInt(cell.z)}];
    };

    const std::vector<uint32_t>& indices = mesh.submeshes[slot];
    for (size_t corner = firstIndex; corner < indices.size(); corner += 3) {
        const Vec3 origin = mesh.positions[indices[corner]];
        // In square millimetres, as those of an eyelid would else be too small to have a direction.
        const Vec3 area = Cross(mesh.positions[indices[corner + 1]] - origin,
                                mesh.positions[indices[corner + 2]] - origin) *
                          1e6f;
        // The area is not normalized here, so large triangles count for more than slivers.
        for (size_t offset = 0; offset < 3; ++offset)
            sumAt(indices[corner + offset]) += area;
    }
    // Adds one normal for each new vertex, in order. A vertex whose triangles have no area gets
    // Forward, so no normal is zero.
    for (uint32_t vertex = firstVertex; vertex < mesh.positions.size(); ++vertex) {
        const Vec3 normal = sumAt(vertex).Normalized();
        mesh.normals.push_back(normal == Vec3::Zero ? Vec3::Forward : normal);
    }
}

} // namespace Zolvan
