#pragma once

#include "content/kit/Outlines.h"
#include "content/kit/Surface.h"
#include "engine/core/Color.h"
#include "engine/core/Quat.h"
#include "engine/render/MeshData.h"

#include <array>
#include <span>
#include <vector>

namespace Zolvan {

enum class Shading : uint8_t { Flat, Smooth };

/// Collects shapes into one mesh, each in the current frame, tint and material slot.
///
///     MeshBuilder mesh;
///     mesh.Use(Surface::Timber, Color::Hex(0x8a5a33)).Box({0, 0.4f, 0}, {1, 0.8f, 1});
///     {
///         const auto lid = mesh.At({0, 0.8f, 0}, Quat::Euler(-30, 0, 0));
///         mesh.Use(Surface::Metal).Cylinder({0, 0, 0}, 0.4f, 0.1f);
///     }
///     return mesh.Finish();
///
/// Flat faces are mapped in metres; smooth ones from 0 to 1 around (u) and along (v). Sizes are
/// full extents. A face looks towards Cross(b - a, c - a), from where its corners run clockwise.
class MeshBuilder {
public:
    /// A closed cross-section of a loft.
    using Ring = std::vector<Vec3>;

    /// Gives the frame, tint, slot and ground shade back when it ends.
    class [[nodiscard]] Scope {
    public:
        explicit Scope(MeshBuilder& builder);
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
        ~Scope();

    private:
        MeshBuilder& builder;
    };

    /// Enters a frame inside the current one. A negative scale mirrors, and faces stay outward.
    Scope At(Vec3 position, Quat rotation, Vec3 scale = {1, 1, 1});
    Scope At(Vec3 position, float yawDegrees = 0, float scale = 1);
    Scope MirroredInX();

    MeshBuilder& Tint(Color color);
    MeshBuilder& Slot(size_t slot);
    /// Slot and tint at once, for a mesh that is drawn with `Materials::Palette`.
    MeshBuilder& Use(Surface surface, Color tint = Color::Grey(1));
    /// Darkens what follows to `factor` at y 0 of its frame, fading out at `height`.
    MeshBuilder& GroundShade(float factor, float height);

    /// One flat, convex face, with a uv for every corner or none.
    MeshBuilder& Face(std::span<const Vec3> corners, std::span<const Vec2> uvs = {});
    MeshBuilder& Triangle(Vec3 a, Vec3 b, Vec3 c);
    MeshBuilder& Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d);
    /// An upright rectangle that faces +z and shows the picture from `uvMin` to `uvMax`.
    MeshBuilder& Panel(Vec3 center, Vec2 size, Vec2 uvMin = {0, 0}, Vec2 uvMax = {1, 1});
    /// A figure in x and y, moved to `origin`, that faces +z. It may be concave.
    MeshBuilder& Plate(const Outline& figure, Vec3 origin = {});
    /// A figure in x and z that faces up. It may be concave.
    MeshBuilder& Floor(const Outline& figure, float y);

    /// Exactly 24 vertices.
    MeshBuilder& Box(Vec3 center, Vec3 size);
    /// A box between two opposite corners.
    MeshBuilder& Block(Vec3 from, Vec3 to);
    /// A box with chamfered edges; smooth shading makes them look rounded.
    MeshBuilder& BevelBox(Vec3 center, Vec3 size, float bevel, Shading shading = Shading::Smooth);
    /// A bar of rectangular section (width, height) between two points.
    MeshBuilder& Beam(Vec3 from, Vec3 to, Vec2 section);

    /// Upright and closed, standing on `base`.
    MeshBuilder& Cylinder(Vec3 base, float radius, float height, int sides = 12);
    MeshBuilder& Cone(Vec3 base, float radius, float height, int sides = 12, float topRadius = 0);
    /// A closed cylinder between two points.
    MeshBuilder& Rod(Vec3 from, Vec3 to, float radius, int sides = 8);
    MeshBuilder& Sphere(Vec3 center, float radius, int sides = 12);
    MeshBuilder& Ellipsoid(Vec3 center, Vec3 radii, int sides = 12);
    /// A rod with round ends, centred on the two points.
    MeshBuilder& Capsule(Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides = 10);
    /// A ring that lies flat.
    MeshBuilder& Torus(Vec3 center, float radius, float thickness, int sides = 16);

    /// Turns a profile of (radius, y), listed upwards on the outside, round the y axis at `base`.
    /// Smooth shading keeps a crease where the profile bends sharply. A side faces +z squarely.
    MeshBuilder& Lathe(Vec3 base, const Outline& profile, int sides = 16,
                       Shading shading = Shading::Smooth);
    /// A skin over rings of equally many points, which may run either way round.
    MeshBuilder& Loft(const std::vector<Ring>& rings, Shading shading = Shading::Smooth,
                      bool capped = true);
    /// An open sheet over rows of equally many points. It faces +z where the rows follow each
    /// other up and their points run along +x.
    MeshBuilder& Sheet(const std::vector<Ring>& rows, Shading shading = Shading::Smooth);
    /// A capped pipe along a path, with a radius for every point or one for all.
    MeshBuilder& Tube(const std::vector<Vec3>& path, const std::vector<float>& radii,
                      int sides = 8);

    /// A solid from a figure in x and z, between two heights. It may be concave.
    MeshBuilder& Prism(const Outline& footprint, float bottom, float top);
    /// A solid from a figure in x and y, between two depths.
    MeshBuilder& Extrude(const Outline& figure, float back, float front);
    /// A solid from a side view in z and y, between two values of x.
    MeshBuilder& ExtrudeAcross(const Outline& sideView, float left, float right);

    /// A copy of a finished mesh, in its own slots, its colours multiplied by the tint.
    MeshBuilder& Append(const MeshData& part);

    /// Where the next shape's vertices will start, for those who weight or bend them afterwards.
    size_t VertexCount() const { return data.positions.size(); }

    /// Hands the mesh over, with at least `slots` submeshes, and starts an empty one.
    MeshData Finish(size_t slots = 1);

private:
    struct State {
        Vec3 origin;
        std::array<Vec3, 3> axes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
        /// Carry normals into the mesh's frame; they differ from `axes` under uneven scale.
        std::array<Vec3, 3> normalAxes = axes;
        bool mirrored = false;
        Color tint{1, 1, 1, 1};
        size_t slot = 0;
        float groundShade = 1;
        float groundShadeHeight = 1;
    };

    uint32_t Vertex(Vec3 position, Vec3 normal, Vec2 uv, Color color);
    void Connect(uint32_t a, uint32_t b, uint32_t c, size_t slot);
    /// A flat face that may be concave, turned to face `outward`.
    void Cap(const Ring& ring, Vec3 outward);
    void Skin(const std::vector<Ring>& rows, Shading shading, bool closed);

    MeshData data;
    State state;
    std::vector<State> outerStates;
};

} // namespace Zolvan
