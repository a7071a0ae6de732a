/*
 * Draws a wheel around its own centre, as a tyre with a full rim when near and a plain disc when
 * far.
 */
#include "content/vehicles/WheelModel.h"

#include "content/vehicles/VehiclePaint.h"

namespace Zolvan {

void WheelModel::Draw(MeshBuilder& mesh, bool fine) const
{
    const auto onItsSide = mesh.At({}, Quat::Euler(0, 0, 90));
    const int sides = fine ? 22 : 10;
    const float half = width / 2;
    const float inner = radius * rim;
    // Limited by both the width and the tyre's height, so the bevels never meet. The default wheel
    // gives min(0.11 * 0.4, 0.112 * 0.4) = 0.044.
    const float shoulder = std::min(half * 0.4f, (radius - inner) * 0.4f);
    Use(mesh, Finish::Trim, VehicleTints::Rubber)
        .Lathe({},
               {{inner, -half * 0.9f},
                {radius - shoulder, -half},
                {radius, shoulder - half},
                {radius, half - shoulder},
                {radius - shoulder, half},
                {inner, half * 0.9f}},
               sides);
    if (!fine) {
        Use(mesh, Finish::Trim, rimColor.Shaded(0.7f))
            .Cylinder({0, -half * 0.9f, 0}, inner, width * 0.9f, sides);
        return;
    }

    // This dark drum is narrower than the spokes, 0.55 of the width against 0.82, so they stand
    // out from it on both sides.
    Use(mesh, Finish::Trim, VehicleTints::Shadow)
        .Cylinder({0, -half * 0.55f, 0}, inner, width * 0.55f, sides);
    Use(mesh, Finish::Chrome, rimColor)
        .Cylinder({0, -half * 0.92f, 0}, inner * 0.26f, width * 0.92f, 10);
    for (const float face : {-half * 0.85f, half * 0.85f})
        mesh.Torus({0, face, 0}, inner, inner * 0.065f, sides);
    for (int spoke = 0; spoke < spokes; ++spoke) {
        const auto turned = mesh.At({}, 360.0f * spoke / spokes);
        mesh.Box({0, 0, inner / 2}, {inner * 1.5f / spokes, width * 0.82f, inner});
    }
}

} // namespace Zolvan
