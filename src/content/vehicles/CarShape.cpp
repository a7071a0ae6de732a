/*
 * Turns a car's few measurements into points on its skin. Side is the core: it takes its height
 * limits from the sill and DeckAt, then pulls the point inwards near the edges and the ends. Lamp
 * builds on both, while HemAt gives the lower edge separately.
 */
#include "content/vehicles/CarShape.h"

#include <algorithm>

namespace Zolvan {

namespace {

constexpr float CornerLength = 0.5f;
constexpr float CornerDepth = 0.2f;
/// The share of its height at which the side is widest.
constexpr float Waist = 0.55f;

/// 0 along the straight of the side, 1 at the nose and the tail.
float IntoCorner(const CarShape& shape, float z)
{
    return 1 - Math::Clamp01(std::min(shape.Nose() - z, z - shape.Tail()) / CornerLength);
}

} // namespace

float CarShape::DeckAt(float z) const
{
    // The first and last points are left out of the search, so `next` has a predecessor and is
    // valid even beyond the ends. The deck needs two points or more.
    const auto next = std::ranges::lower_bound(deck.begin() + 1, deck.end() - 1, z, {}, &Vec2::x);
    const Vec2 before = next[-1];
    return Math::Lerp(before.y, next->y, Math::InverseLerp(before.x, next->x, z));
}

float CarShape::HemAt(float z) const
{
    for (const float axle : axles) {
        if (std::abs(z - axle) < ArchRadius())
            return wheelRadius + std::sqrt(Math::Square(ArchRadius()) - Math::Square(z - axle));
    }
    return sill + 0.06f * Math::Square(IntoCorner(*this, z));
}

Vec3 CarShape::Side(float z, float y, float proud) const
{
    const float height = Math::InverseLerp(sill, DeckAt(z), y);
    // Zero at the waist; before roundness, 5 cm at the sill and 8.5 cm at the deck.
    const float tuck = height < Waist ? 0.05f * Math::Square(1 - height / Waist)
                                      : 0.085f * std::pow((height - Waist) / (1 - Waist), 3.0f);
    const float corner = CornerDepth * std::pow(IntoCorner(*this, z), 3.0f);
    return {halfWidth - (tuck + corner) * roundness + proud, y, z};
}

Vec3 CarShape::Lamp(int end) const
{
    const float z = end > 0 ? Nose() : Tail();
    return Side(z, DeckAt(z) - 0.1f, roundLamps ? -0.15f : -0.14f);
}

Vec3 CarShape::DriverHips() const
{
    constexpr float HipsToRoof = 0.94f;
    return {-0.42f * halfWidth, cabin.height - HipsToRoof, cabin.roofFront - 0.42f};
}

} // namespace Zolvan
