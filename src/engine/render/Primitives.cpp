/*
 * Builds a few simple shapes and shares one mesh of each. Sphere, capsule and cylinder are stacks
 * of rings that Turned joins with triangles, while the cube is made of six copies of the quad's
 * square. Each mesh is created on the first call and handed out again afterwards, so editing it
 * changes it for all its users.
 */
#include "engine/render/Primitives.h"

namespace Zolvan::Primitives {
namespace {

constexpr uint32_t Sides = 20;
constexpr int QuarterRings = 6;

/// A circle of a shape that is turned about the y axis.
struct Ring {
    float radius;
    float height;
    /// Degrees of its normals above the horizontal.
    float tilt;
};

// Rings must run from bottom to top, or the faces point inwards. There must be at least two, since
// v is divided by their number less one.
MeshData Turned(const std::vector<Ring>& rings)
{
    MeshData mesh;
    auto& indices = mesh.submeshes.emplace_back();
    for (uint32_t row = 0; row < rings.size(); ++row) {
        const Ring& ring = rings[row];
        const float tilt = Math::Radians(ring.tilt);
        // The first column is repeated at the end, so that u can be 0 and 1 at the same seam.
        for (uint32_t side = 0; side <= Sides; ++side) {
            const float turn = Math::Tau * side / Sides;
            const Vec3 outward{std::cos(turn), 0, std::sin(turn)};
            mesh.positions.push_back(outward * ring.radius + Vec3::Up * ring.height);
            mesh.normals.push_back(outward * std::cos(tilt) + Vec3::Up * std::sin(tilt));
            mesh.uvs.emplace_back(float(side) / Sides, float(row) / (rings.size() - 1));
            if (row == 0 || side == 0)
                continue;
            // Row 1, side 1 gives top 22 and bottom 1, so the two triangles join vertices 0, 21,
            // 22 and 1.
            const uint32_t top = row * (Sides + 1) + side;
            const uint32_t bottom = top - Sides - 1;
            indices.insert(indices.end(), {bottom - 1, top - 1, top, bottom - 1, top, bottom});
        }
    }
    return mesh;
}

/// Two half spheres, each `offset` away from the middle.
MeshData Rounded(float offset)
{
    std::vector<Ring> rings;
    for (const int half : {-1, 1}) {
        for (int step = 0; step <= QuarterRings; ++step) {
            // The lower half runs from -90 to 0 degrees and the upper from 0 to 90, in steps of
            // 15. Both include the level ring; with an offset, the gap between those two becomes
            // the capsule's straight wall.
            const float tilt = 90.0f * step / QuarterRings - (half < 0 ? 90 : 0);
            rings.push_back({0.5f * std::cos(Math::Radians(tilt)),
                             0.5f * std::sin(Math::Radians(tilt)) + offset * half, tilt});
        }
    }
    return Turned(rings);
}

MeshData Square()
{
    MeshData mesh;
    mesh.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (const Vec2 uv : mesh.uvs)
        mesh.positions.emplace_back(uv.x - 0.5f, uv.y - 0.5f, 0);
    mesh.normals.assign(4, Vec3::Back);
    mesh.submeshes = {{0, 1, 2, 0, 2, 3}};
    return mesh;
}

MeshData Box()
{
    MeshData mesh;
    for (const Vec3 angles : {Vec3(0, 0, 0), Vec3(0, 90, 0), Vec3(0, 180, 0), Vec3(0, 270, 0),
                              Vec3(90, 0, 0), Vec3(270, 0, 0)}) {
        const Quat turn = Quat::Euler(angles);
        // The square moves half a unit towards the side it faces, so the six enclose a box from
        // -0.5 to 0.5.
        mesh.Append(Square(), Mat4::Compose(turn * Vec3::Back / 2, turn));
    }
    return mesh;
}

} // namespace

std::shared_ptr<Mesh> Cube()
{
    static const auto mesh = Mesh::Create("Cube", Box());
    return mesh;
}

std::shared_ptr<Mesh> Sphere()
{
    static const auto mesh = Mesh::Create("Sphere", Rounded(0));
    return mesh;
}

std::shared_ptr<Mesh> Cylinder()
{
    // Rings repeat at the same place with another tilt, which keeps the edges between caps and
    // wall sharp. The rings of radius 0 close the caps.
    static const auto mesh = Mesh::Create("Cylinder", Turned({{0, -1, -90},
                                                              {0.5f, -1, -90},
                                                              {0.5f, -1, 0},
                                                              {0.5f, 1, 0},
                                                              {0.5f, 1, 90},
                                                              {0, 1, 90}}));
    return mesh;
}

std::shared_ptr<Mesh> Capsule()
{
    static const auto mesh = Mesh::Create("Capsule", Rounded(0.5f));
    return mesh;
}

std::shared_ptr<Mesh> Quad()
{
    static const auto mesh = Mesh::Create("Quad", Square());
    return mesh;
}

} // namespace Zolvan::Primitives
