/*
 * Generates closed figures and smoothed curves as lists of points, and measures and triangulates
 * figures. The closed figures run counter-clockwise and do not repeat their first corner at the
 * end. Turn underlies both Area and Triangulate: its sign tells on which side of a line a point
 * lies.
 */
#include "content/kit/Outlines.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Zolvan::Outlines {
namespace {

using Math::Pi;

// Twice the signed area of the triangle, positive where a, b, c run counter-clockwise.
float Turn(Vec2 a, Vec2 b, Vec2 c)
{
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

float Share(int step, int steps)
{
    return static_cast<float>(step) / static_cast<float>(steps);
}

// A Catmull-Rom spline: between b and c the curve takes its direction from the neighbours a and d,
// and at the ends the end point stands in for the missing one. Each span leaves out its last
// point, which the next one starts with, so 4 points at 5 steps give 3 * 5 + 1 = 16.
template <class Point>
std::vector<Point> Spline(const std::vector<Point>& points, int steps)
{
    std::vector<Point> curve;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Point a = points[i == 0 ? 0 : i - 1];
        const Point b = points[i];
        const Point c = points[i + 1];
        const Point d = points[std::min(i + 2, points.size() - 1)];
        for (int step = 0; step < steps; ++step) {
            const float t = Share(step, steps);
            const Point cubic = (b - c) * 3.0f + d - a;
            const Point square = a * 2.0f - b * 5.0f + c * 4.0f - d;
            curve.push_back(b + ((cubic * t + square) * t + c - a) * (t / 2));
        }
    }
    if (!points.empty())
        curve.push_back(points.back());
    return curve;
}

} // namespace

Outline Ellipse(Vec2 radii, int corners, float firstDegrees)
{
    Outline outline;
    for (int i = 0; i < corners; ++i) {
        const float angle = 2 * Pi * (firstDegrees / 360 + Share(i, corners));
        outline.push_back({radii.x * std::cos(angle), radii.y * std::sin(angle)});
    }
    return outline;
}

Outline Rectangle(Vec2 size)
{
    const Vec2 half = size * 0.5f;
    return {{-half.x, -half.y}, {half.x, -half.y}, {half.x, half.y}, {-half.x, half.y}};
}

Outline RoundedRectangle(Vec2 size, float radius, int cornerSteps)
{
    Outline outline;
    // Rectangle starts at the lower left, whose arc covers the third quarter turn, from 180 to 270
    // degrees; each further corner goes on a quarter later. The radius may be at most half the
    // shorter side, or the inset rectangle turns inside out.
    float quarter = 2;
    for (const Vec2 center : Rectangle(size - Vec2{radius, radius} * 2.0f)) {
        for (int step = 0; step <= cornerSteps; ++step) {
            const float angle = (quarter + Share(step, cornerSteps)) * Pi / 2;
            outline.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * radius);
        }
        ++quarter;
    }
    return outline;
}

Outline RoundArch(float width, float height, int steps)
{
    // The head springs at height - radius, so `height` should be at least half of `width`. Width 2
    // and height 3 give an arc from (1, 2) over (0, 3) to (-1, 2).
    const float radius = width / 2;
    Outline outline{{-radius, 0}, {radius, 0}};
    for (int step = 0; step <= steps; ++step) {
        const float angle = Pi * Share(step, steps);
        outline.push_back({radius * std::cos(angle), height - radius + radius * std::sin(angle)});
    }
    return outline;
}

Outline PointedArch(float width, float height, int steps)
{
    const float half = width / 2;
    // Each arc has the full width as its radius and is centred on the opposite springing point, so
    // it meets the middle after 60 degrees, 0.866 widths up. Width 2 and height 3 spring at about
    // 1.27.
    const float spring = height - width * std::sin(Pi / 3);
    const auto onArc = [&](int step, float side) {
        const float angle = Pi / 3 * Share(step, steps);
        return Vec2{side * (width * std::cos(angle) - half), spring + width * std::sin(angle)};
    };
    Outline outline{{-half, 0}, {half, 0}};
    // The right arc stops one step short, because the left one begins with the shared tip.
    for (int step = 0; step < steps; ++step)
        outline.push_back(onArc(step, 1));
    for (int step = steps; step >= 0; --step)
        outline.push_back(onArc(step, -1));
    return outline;
}

Outline Smoothed(const Outline& points, int steps)
{
    return Spline(points, steps);
}

std::vector<Vec3> Smoothed(const std::vector<Vec3>& points, int steps)
{
    return Spline(points, steps);
}

float Area(const Outline& outline)
{
    // Sums a fan of triangles from the first corner. Their signs cancel whatever lies outside a
    // concave figure; fewer than three corners give 0.
    float doubled = 0;
    for (size_t i = 2; i < outline.size(); ++i)
        doubled += Turn(outline[0], outline[i - 1], outline[i]);
    return doubled / 2;
}

// Ear clipping: cuts off one corner at a time whose triangle holds no other remaining corner,
// until two are left. An L with 6 corners gives 4 triangles.
std::vector<uint32_t> Triangulate(const Outline& outline)
{
    // Multiplying each turn by this lets the same tests serve clockwise figures.
    const float sense = Area(outline) < 0 ? -1 : 1;
    std::vector<uint32_t> left(outline.size());
    std::iota(left.begin(), left.end(), 0);

    const auto before = [&](size_t i) { return left[(i + left.size() - 1) % left.size()]; };
    const auto after = [&](size_t i) { return left[(i + 1) % left.size()]; };
    const auto isEar = [&](size_t i) {
        const Vec2 a = outline[before(i)];
        const Vec2 b = outline[left[i]];
        const Vec2 c = outline[after(i)];
        // An ear is a convex corner with no other remaining corner inside its triangle or on its
        // border.
        return sense * Turn(a, b, c) > 0 && std::ranges::none_of(left, [&](uint32_t other) {
                   const Vec2 p = outline[other];
                   return other != before(i) && other != left[i] && other != after(i) &&
                          sense * Turn(a, b, p) >= 0 && sense * Turn(b, c, p) >= 0 &&
                          sense * Turn(c, a, p) >= 0;
               });
    };

    std::vector<uint32_t> triangles;
    while (left.size() >= 3) {
        // A degenerate figure has no ear; cutting its last corner still makes progress.
        size_t ear = 0;
        while (ear + 1 < left.size() && !isEar(ear))
            ++ear;
        triangles.insert(triangles.end(), {before(ear), left[ear], after(ear)});
        // Has to come last, as `before` and `after` look up neighbours in `left`.
        left.erase(left.begin() + static_cast<std::ptrdiff_t>(ear));
    }
    return triangles;
}

} // namespace Zolvan::Outlines
