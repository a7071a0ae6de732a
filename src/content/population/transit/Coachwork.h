#pragma once

#include "content/kit/Kit.h"
#include "engine/core/Ref.h"

#include <optional>

namespace Zolvan {

/// The body of a bus or a metro car: a glazed cabin with rounded ends. Heights are above its
/// origin.
struct Coachwork {
    float halfWidth = 0;
    float halfLength = 0;
    float skirt = 0;
    float floor = 0;
    float sill = 0;
    float lintel = 0;
    float roof = 0;
    float leafWidth = 0;
    std::array<float, 2> doorways{}; ///< Their middles along z, the rear one first.
    bool doorsOnBothSides = false;
    Color paint;
    Color trim;

    /// Walls, pillars, glass and roof.
    void DrawShell(MeshBuilder& mesh) const;
    /// Floor, ceiling, lamps and handrails.
    void DrawCabin(MeshBuilder& mesh) const;

    /// Adds all doors. The leaves of the one at `entry`, in the order that opens them, and their
    /// closed positions go to the two lists: the others stay shut, as they let nobody in.
    void AddDoors(SceneObject& body, std::optional<Vec3> entry,
                  std::vector<Ref<SceneObject>>& leaves, std::vector<Vec3>& closed) const;

private:
    void DrawSide(MeshBuilder& mesh, bool withDoors) const;
    void DrawEnd(MeshBuilder& mesh) const;
};

/// A seat that faces +z, for a rider whose root is at the origin.
void DrawPassengerSeat(MeshBuilder& mesh, float width, Color cloth);

/// A mesh that lamps light the same by day and by night: its shading is in its colours.
/// Matte and glossy surfaces are treated so; glass stays glass.
std::shared_ptr<Mesh> MakeLamplitMesh(std::string name, const Bounds& bounds, Kit::Drawing drawing);

} // namespace Zolvan
