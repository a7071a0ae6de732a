/*
 * Draws solids of known volume through MeshBuilder and measures the finished meshes. Each table
 * entry pairs a drawing function with the volume it must enclose, and one test runs the table
 * under a plain and a mirrored frame. A second test checks that frame, tint and slot go back to
 * what they were when the scope that set them ends.
 */
#include "content/kit/MeshBuilder.h"

#include <gtest/gtest.h>

#include <functional>

namespace Zolvan {
namespace {

struct Solid {
    const char* name;
    std::function<void(MeshBuilder&)> draw;
    float volume;
};

/// An L of area 3, listed clockwise.
const Outline Ell{{0, 0}, {0, 2}, {1, 2}, {1, 1}, {2, 1}, {2, 0}};

const Solid Solids[]{
    {"box",
     [](MeshBuilder& m) {
         m.Box({5, 1, 2}, {1, 2, 3});
     },
     6},
    {"bevelled box",
     [](MeshBuilder& m) {
         m.BevelBox({1, 1, 1}, {2, 2, 2}, 0.05f);
     },
     8},
    {"beam",
     [](MeshBuilder& m) {
         m.Beam({1, 0, 0}, {1, 4, 0}, {0.5, 1});
     },
     2},
    {"rod",
     [](MeshBuilder& m) {
         // The ends lie 3 and 4 apart on two axes, so the rod is 5 long.
         m.Rod({1, 1, 1}, {4, 1, 5}, 1, 48);
     },
     5 * Math::Pi},
    {"cone",
     [](MeshBuilder& m) {
         m.Cone({0, 1, 0}, 1, 3, 48);
     },
     Math::Pi},
    {"ellipsoid",
     [](MeshBuilder& m) {
         m.Ellipsoid({1, 2, 3}, {1, 1, 3}, 48);
     },
     4 * Math::Pi},
    {"capsule",
     [](MeshBuilder& m) {
         // A cylinder of length 2 holds 2 pi and the two round ends make one sphere of 4/3 pi,
         // 10/3 pi together.
         m.Capsule({}, {0, -2, 0}, 1, 1, 48);
     },
     10 * Math::Pi / 3},
    {"lathe",
     [](MeshBuilder& m) {
         m.Lathe({}, {{0, 1}, {1, 1}, {1, 3}, {0, 3}}, 48);
     },
     Math::Tau},
    {"tube",
     [](MeshBuilder& m) {
         m.Tube({{1, 0, 0}, {1, 0, 1}, {1, 0, 2}}, {1}, 48);
     },
     Math::Tau},
    {"prism", [](MeshBuilder& m) { m.Prism(Ell, 1, 3); }, 6},
    {"extrusion", [](MeshBuilder& m) { m.Extrude(Ell, 3, 1); }, 6},
    {"side view", [](MeshBuilder& m) { m.ExtrudeAcross(Ell, 1, 3); }, 6},
};

/// A solid with a missing or inward face, or a normal against its face, has the wrong volume.
TEST(MeshBuilder, SolidsAreClosedAndFaceOutwardInAnyFrame)
{
    for (const Solid& solid : Solids) {
        // The second scale multiplies to -1, so the volume keeps its size, but the mirroring turns
        // the triangles inside out unless the builder reverses their corners.
        for (const Vec3 scale : {Vec3{1, 1, 1}, Vec3{-2, 1, 0.5}}) {
            SCOPED_TRACE(solid.name);
            MeshBuilder builder;
            {
                const auto frame = builder.At({3, 4, 5}, Quat::Euler(20, 50, 10), scale);
                solid.draw(builder);
            }
            const MeshData mesh = builder.Finish();
            const std::vector<uint32_t>& corners = mesh.submeshes.at(0);
            float volume = 0;
            for (size_t i = 0; i < corners.size(); i += 3) {
                const Vec3 a = mesh.positions[corners[i]];
                const Vec3 area =
                    Cross(mesh.positions[corners[i + 1]] - a, mesh.positions[corners[i + 2]] - a);
                // The signed volume of the tetrahedron between the origin and this face. For a
                // closed surface the sum does not depend on where the solid stands, so the frame's
                // offset makes a missing face show.
                volume += Dot(a, area) / 6;
                ASSERT_GT(Dot(area, mesh.normals[corners[i]]), -1e-6f);
            }
            EXPECT_NEAR(volume, solid.volume, 0.02f * solid.volume);
        }
    }
}

TEST(MeshBuilder, AScopeGivesBackItsFrameTintAndSlot)
{
    MeshBuilder builder;
    {
        const auto frame = builder.At({10, 0, 0}, 90);
        builder.Slot(2).Tint(Color::Hex(0xff0000)).Triangle({0, 0, 1}, {1, 0, 0}, {0, 0, 0});
    }
    const MeshData mesh = builder.Triangle({0, 0, 1}, {1, 0, 0}, {0, 0, 0}).Finish();

    EXPECT_LT(Distance(mesh.positions[0], {11, 0, 0}), 1e-5f);
    EXPECT_EQ(mesh.positions[3], Vec3(0, 0, 1));
    EXPECT_EQ(mesh.colors[0], Color32(255, 0, 0));
    EXPECT_EQ(mesh.colors[3], Color32());
    // Submeshes go by slot and not by order of drawing: the later triangle, back in slot 0, comes
    // first, and the unused slot 1 stays as an empty list.
    EXPECT_EQ(mesh.submeshes, (std::vector<std::vector<uint32_t>>{{3, 4, 5}, {}, {0, 1, 2}}));
}

} // namespace
} // namespace Zolvan
