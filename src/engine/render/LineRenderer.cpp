/*
 * Builds a camera-facing ribbon, one quad for each segment between points, anew for each view.
 * Neighbouring quads compute their shared joint alike, so they meet without a gap.
 */
#include "engine/render/LineRenderer.h"

#include "engine/render/CameraView.h"
#include "engine/render/QuadWriter.h"

namespace Zolvan {

Bounds LineRenderer::WorldBounds() const
{
    Bounds bounds = Bounds::Empty();
    if (points.size() < 2)
        return bounds;
    for (size_t i = 0; i < points.size(); ++i)
        bounds.Include(WorldPoint(i));
    // The edges stand out from the points by half the width.
    return bounds.Grown(std::max(startWidth, endWidth) / 2);
}

Vec3 LineRenderer::WorldPoint(size_t index) const
{
    return worldSpace ? points[index] : Object().PointToWorld(points[index]);
}

const std::shared_ptr<Mesh>& LineRenderer::MeshFor(const CameraView& view)
{
    struct Joint {
        Vec3 middle;
        Vec3 toEdge;
        Color32 color;
    };

    const int count = int(points.size());
    // A closed line has one more segment, from the last point back to the first.
    const int segments = closed ? count : count - 1;
    const auto pointAt = [&](int index) {
        // Past the end of an open line the end point repeats, so the direction there comes from
        // its one segment.
        return WorldPoint(closed ? Math::Wrap(index, count) : Math::Clamp(index, 0, count - 1));
    };
    const auto jointAt = [&](int index) {
        const float along = float(index) / segments;
        const Vec3 middle = pointAt(index) - view.position;
        // Perpendicular to both the line of sight and the line itself, which turns the flat side
        // to the camera.
        const Vec3 side = Cross(middle, pointAt(index + 1) - pointAt(index - 1)).Normalized();
        return Joint{middle, side * (Math::Lerp(startWidth, endWidth, along) / 2),
                     Lerp(startColor, endColor, along)};
    };

    QuadWriter quads(ribbon);
    for (int i = 0; i < segments; ++i) {
        const Joint from = jointAt(i);
        const Joint to = jointAt(i + 1);
        quads.Corner(from.middle - from.toEdge, {0.5f, 0}, from.color);
        quads.Corner(from.middle + from.toEdge, {0.5f, 1}, from.color);
        quads.Corner(to.middle + to.toEdge, {0.5f, 1}, to.color);
        quads.Corner(to.middle - to.toEdge, {0.5f, 0}, to.color);
    }
    return ribbon;
}

} // namespace Zolvan
