/*
 * Assembles solids from a few primitives: boxes from flat faces, round and extruded shapes from
 * rings that go to Skin or Loft. A profile holds (radius, y) points, each of which becomes one
 * level ring, and listing them upwards on the outside is what turns the skin outwards. Slanted
 * shapes are built upright or along z inside a frame from At. The Scope it returns has to stay in
 * a named local until the vertices are added, because its end brings the outer frame back.
 */
#include "content/kit/MeshBuilder.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {
namespace {

using Math::Pi;
/// A lathe's profile keeps a crease where it bends by over 50 degrees.
constexpr float CreaseCosine = 0.64f;

/// A rotation that takes +y along `direction`.
Quat UpAlong(Vec3 direction)
{
    // The right-hand turn applies first: it tips +y onto +z, which LookRotation then points along
    // `direction`.
    return Quat::LookRotation(direction) * Quat::Euler(90, 0, 0);
}

/// Part of a circle's right half as a profile, between latitudes given in quarter turns.
void AddArc(Outline& profile, float centerY, float radius, float from, float to, int steps)
{
    for (int step = 0; step <= steps; ++step) {
        const float latitude = std::lerp(from, to, static_cast<float>(step) / steps);
        // In floats cos(Pi / 2) is not quite 0, so the poles are set by hand and all points of a
        // pole's ring coincide. The comparison is exact because std::lerp returns its end values
        // unchanged.
        const float across = std::abs(latitude) == 1 ? 0 : std::cos(latitude * Pi / 2);
        profile.push_back({radius * across, centerY + radius * std::sin(latitude * Pi / 2)});
    }
}

/// Runs so that a skin over rising rings faces outwards.
MeshBuilder::Ring Circle(Vec3 center, float radius, int sides)
{
    MeshBuilder::Ring ring;
    for (int i = 0; i < sides; ++i) {
        // Angle 0 is +z, and the half step puts the middle of a side there instead of a corner.
        // Four sides give corners at 45, 135, 225 and 315 degrees, a square along the axes. The
        // radius reaches the corners, so with radius 1 that square is 1.41 wide.
        const float angle = 2 * Pi * (static_cast<float>(i) + 0.5f) / static_cast<float>(sides);
        ring.push_back(center + Vec3{std::sin(angle), 0, std::cos(angle)} * radius);
    }
    return ring;
}

std::vector<MeshBuilder::Ring> Circles(Vec3 base, std::span<const Vec2> profile, int sides)
{
    std::vector<MeshBuilder::Ring> rings;
    for (const Vec2 point : profile)
        rings.push_back(Circle(base + Vec3{0, point.y, 0}, point.x, sides));
    return rings;
}

// Two rings with the same corners in the same order, so that corner i of one joins corner i of the
// other. `place` decides which axes the figure and the level go to.
template <class Place>
std::vector<MeshBuilder::Ring> Ends(const Outline& figure, float from, float to, Place place)
{
    std::vector<MeshBuilder::Ring> rings(2);
    for (const Vec2 corner : figure) {
        rings[0].push_back(place(corner, from));
        rings[1].push_back(place(corner, to));
    }
    return rings;
}

} // namespace

MeshBuilder& MeshBuilder::Box(Vec3 center, Vec3 size)
{
    return Block(center - size * 0.5f, center + size * 0.5f);
}

MeshBuilder& MeshBuilder::Block(Vec3 from, Vec3 to)
{
    // Sorting lets the corners come in any order; a swapped axis would otherwise turn faces
    // inwards. The pairs hold references to the parameters, so these calls must not be given
    // temporaries.
    const auto [x0, x1] = std::minmax(from.x, to.x);
    const auto [y0, y1] = std::minmax(from.y, to.y);
    const auto [z0, z1] = std::minmax(from.z, to.z);
    Quad({x0, y1, z0}, {x0, y1, z1}, {x1, y1, z1}, {x1, y1, z0});
    Quad({x0, y0, z0}, {x1, y0, z0}, {x1, y0, z1}, {x0, y0, z1});
    Quad({x0, y0, z1}, {x1, y0, z1}, {x1, y1, z1}, {x0, y1, z1});
    Quad({x0, y0, z0}, {x0, y1, z0}, {x1, y1, z0}, {x1, y0, z0});
    Quad({x1, y0, z0}, {x1, y1, z0}, {x1, y1, z1}, {x1, y0, z1});
    return Quad({x0, y0, z0}, {x0, y0, z1}, {x0, y1, z1}, {x0, y1, z0});
}

MeshBuilder& MeshBuilder::BevelBox(Vec3 center, Vec3 size, float bevel, Shading shading)
{
    // Keeps the core from turning inside out: a 1 x 0.1 x 1 box with bevel 0.2 gets 0.049, which
    // leaves the core a half height of 0.001.
    bevel = std::min(bevel, 0.49f * std::min({size.x, size.y, size.z}));
    const Vec3 core = size * 0.5f - Vec3{bevel, bevel, bevel};

    // Every vertex is a corner of the core, pushed out along one axis, which is also its normal.
    struct Corner {
        Vec3 sign;
        int axis;
    };
    const auto face = [&](std::initializer_list<Corner> corners) {
        std::vector<Vec3> points;
        std::vector<Vec3> normals;
        for (const auto& [sign, axis] : corners) {
            normals.push_back(
                {axis == 0 ? sign.x : 0, axis == 1 ? sign.y : 0, axis == 2 ? sign.z : 0});
            points.push_back(center + Vec3{core.x * sign.x, core.y * sign.y, core.z * sign.z} +
                             normals.back() * bevel);
        }
        // The callers list corners without minding the direction. The first triangle is compared
        // with an outward normal, and both lists are reversed together so that each normal stays
        // with its point.
        if (Dot(Cross(points[1] - points[0], points[2] - points[0]), normals[0]) < 0) {
            std::ranges::reverse(points);
            std::ranges::reverse(normals);
        }
        const size_t first = VertexCount();
        Face(points);
        // Replaces the normals Face has stored with the axis normals, which lets the shading run
        // on across the bevel. Stored normals are in the mesh's frame, hence `normalAxes`.
        // Indexing by i - first relies on Face adding one vertex per corner, in the order given.
        for (size_t i = first; shading == Shading::Smooth && i < VertexCount(); ++i) {
            const Vec3 n = normals[i - first];
            const auto& axes = state.normalAxes;
            data.normals[i] = (axes[0] * n.x + axes[1] * n.y + axes[2] * n.z).Normalized();
        }
    };

    for (int axis = 0; axis < 3; ++axis) {
        const int next = (axis + 1) % 3;
        // Takes signs relative to `axis` and returns them as x, y, z: `own` belongs to `axis`,
        // `second` to the next axis in the cycle and `third` to the one after. For axis 1, at(a,
        // b, c) gives {c, a, b}.
        const auto at = [axis](float own, float second, float third) {
            const std::array signs{own, second, third};
            return Vec3{signs[(3 - axis) % 3], signs[(4 - axis) % 3], signs[(5 - axis) % 3]};
        };
        for (const float a : {-1.0f, 1.0f}) {
            face({{at(a, -1, -1), axis},
                  {at(a, 1, -1), axis},
                  {at(a, 1, 1), axis},
                  {at(a, -1, 1), axis}});
            // The strip between the side on `axis` and the one on `next`, two corners pushed out
            // along each. Pairing an axis only with its successor yields each of the 12 edges
            // once.
            for (const float b : {-1.0f, 1.0f}) {
                face({{at(a, b, -1), axis},
                      {at(a, b, 1), axis},
                      {at(a, b, 1), next},
                      {at(a, b, -1), next}});
            }
        }
    }
    // The three bits choose the signs of x, y and z: corner 5, binary 101, is (1, -1, 1). These
    // triangles close the gaps where three strips meet.
    for (int corner = 0; corner < 8; ++corner) {
        const Vec3 sign{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f,
                        corner & 4 ? 1.0f : -1.0f};
        face({{sign, 0}, {sign, 1}, {sign, 2}});
    }
    return *this;
}

MeshBuilder& MeshBuilder::Beam(Vec3 from, Vec3 to, Vec2 section)
{
    // Puts z along the bar and the origin at its middle, so a centred box of the bar's length
    // fits.
    const auto frame = At((from + to) * 0.5f, Quat::LookRotation(to - from));
    return Box({}, {section.x, section.y, (to - from).Length()});
}

MeshBuilder& MeshBuilder::Cylinder(Vec3 base, float radius, float height, int sides)
{
    return Cone(base, radius, height, sides, radius);
}

MeshBuilder& MeshBuilder::Cone(Vec3 base, float radius, float height, int sides, float topRadius)
{
    // A tip just short of a point keeps each side's own normal.
    const std::array<Vec2, 2> side{{{radius, 0}, {std::max(topRadius, radius / 200), height}}};
    std::vector<Ring> rings = Circles(base, side, sides);
    // With three or four sides the shape is a pyramid or a square post, whose edges should stay
    // hard.
    Skin(rings, sides > 4 ? Shading::Smooth : Shading::Flat, true);
    if (topRadius > 0)
        Face(rings[1]);
    // As built, the ring faces up, which suits the top; the bottom needs it reversed. This has to
    // follow Skin, which needs both rings running the same way.
    std::ranges::reverse(rings[0]);
    return Face(rings[0]);
}

MeshBuilder& MeshBuilder::Rod(Vec3 from, Vec3 to, float radius, int sides)
{
    const auto frame = At(from, UpAlong(to - from));
    return Cylinder({}, radius, (to - from).Length(), sides);
}

MeshBuilder& MeshBuilder::Sphere(Vec3 center, float radius, int sides)
{
    Outline profile;
    // Half as many steps from pole to pole as sides around, so the facets stay roughly square: 12
    // sides give 6 steps and 7 rings.
    AddArc(profile, 0, radius, -1, 1, std::max(3, (sides + 1) / 2));
    Skin(Circles(center, profile, sides), Shading::Smooth, true);
    return *this;
}

MeshBuilder& MeshBuilder::Ellipsoid(Vec3 center, Vec3 radii, int sides)
{
    // The frame's scale stretches a unit sphere, and `normalAxes` corrects the normals for uneven
    // radii.
    const auto frame = At(center, Quat{}, radii);
    return Sphere({}, 1, sides);
}

MeshBuilder& MeshBuilder::Capsule(Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides)
{
    const int steps = std::max(2, sides / 4);
    Outline profile;
    // Each half ends in its own equator, and the skin between the two equators forms the shaft,
    // tapered if the radii differ. Points 2 apart with radii 0.5 give a profile from y -0.5 to
    // 2.5.
    AddArc(profile, 0, fromRadius, -1, 0, steps);
    AddArc(profile, (to - from).Length(), toRadius, 0, 1, steps);
    const auto frame = At(from, UpAlong(to - from));
    Skin(Circles({}, profile, sides), Shading::Smooth, true);
    return *this;
}

MeshBuilder& MeshBuilder::Torus(Vec3 center, float radius, float thickness, int sides)
{
    // Starting at 180 degrees, on the side of the hole, the section runs down, up the outside and
    // back over the top, which faces the skin outwards. Repeating the first point closes it.
    // `thickness` is the full width of the ring's body: radius 1 and thickness 0.4 reach from 0.8
    // to 1.2.
    Outline profile = Outlines::Ellipse({thickness / 2, thickness / 2}, 6, 180);
    profile.push_back(profile.front());
    for (Vec2& point : profile)
        point.x += radius;
    Skin(Circles(center, profile, sides), Shading::Smooth, true);
    return *this;
}

MeshBuilder& MeshBuilder::Lathe(Vec3 base, const Outline& profile, int sides, Shading shading)
{
    size_t start = 0;
    for (size_t i = 1; i < profile.size(); ++i) {
        // A run ends at the last point or at a crease. The crease point also starts the next run,
        // so its ring is built twice and the two skins share no normals. The profile (1, 0), (1,
        // 2), (0, 2) turns by 90 degrees, cosine 0, and becomes a wall and a lid.
        const bool ends = i + 1 == profile.size() ||
                          Dot((profile[i] - profile[i - 1]).Normalized(),
                              (profile[i + 1] - profile[i]).Normalized()) < CreaseCosine;
        if (ends) {
            Skin(Circles(base, std::span(profile).subspan(start, i - start + 1), sides), shading,
                 true);
            start = i;
        }
    }
    return *this;
}

// Needs at least two points in `path` and one radius. Inner rings stand across the line between
// their two neighbours, the end rings across their only segment.
MeshBuilder& MeshBuilder::Tube(const std::vector<Vec3>& path, const std::vector<float>& radii,
                               int sides)
{
    std::vector<Ring> rings;
    Vec3 side = Quat::LookRotation(path[1] - path[0]) * Vec3{1, 0, 0};
    for (size_t i = 0; i < path.size(); ++i) {
        // Each ring inherits the last one's side, so that the pipe does not twist.
        const Vec3 along =
            (path[std::min(i + 1, path.size() - 1)] - path[i == 0 ? 0 : i - 1]).Normalized();
        side = (side - along * Dot(side, along)).Normalized();
        // The last radius serves all further points, which is how a single one covers the whole
        // path.
        Ring ring = Circle({}, radii[std::min(i, radii.size() - 1)], sides);
        for (Vec3& point : ring)
            point = path[i] + side * point.x + Cross(side, along) * point.z;
        rings.push_back(std::move(ring));
    }
    return Loft(rings);
}

MeshBuilder& MeshBuilder::Prism(const Outline& footprint, float bottom, float top)
{
    // Loft takes rings either way round, so the footprint's direction does not matter here or in
    // the two functions below.
    return Loft(Ends(footprint, bottom, top,
                     [](Vec2 p, float y) {
                         return Vec3{p.x, y, p.y};
                     }),
                Shading::Flat);
}

MeshBuilder& MeshBuilder::Extrude(const Outline& figure, float back, float front)
{
    return Loft(Ends(figure, back, front,
                     [](Vec2 p, float z) {
                         return Vec3{p.x, p.y, z};
                     }),
                Shading::Flat);
}

MeshBuilder& MeshBuilder::ExtrudeAcross(const Outline& sideView, float left, float right)
{
    return Loft(Ends(sideView, left, right,
                     [](Vec2 p, float x) {
                         // The side view's first coordinate becomes z and its second stays y.
                         return Vec3{x, p.y, p.x};
                     }),
                Shading::Flat);
}

} // namespace Zolvan
