/*
 * Keeps damage in six zones and works out from it how far a point of the body moves. ZoneAt gives
 * a point its zone number, Get and Add reach the field of that number, and DisplacementAt sums the
 * pushes of the zones. The numbers, the rows of Zones and the fields share one order, so a change
 * to one needs the same change in the others.
 */
#include "game/characters/vehicles/VehicleDents.h"

#include <array>

namespace Zolvan {

namespace {

struct Zone {
    float VehicleDents::*damage;
    Vec3 center;
    Vec3 push;
};

constexpr std::array<Zone, VehicleDents::ZoneCount> Zones{{
    {&VehicleDents::frontLeft, {-0.65f, 0.85f, 2.05f}, {0.1625f, 0, -1}},
    {&VehicleDents::frontRight, {0.65f, 0.85f, 2.05f}, {-0.1625f, 0, -1}},
    {&VehicleDents::rearLeft, {-0.65f, 0.85f, -2.05f}, {0.1625f, 0, 1}},
    {&VehicleDents::rearRight, {0.65f, 0.85f, -2.05f}, {-0.1625f, 0, 1}},
    {&VehicleDents::left, {-1, 0.85f, 0}, {1, 0, 0}},
    {&VehicleDents::right, {1, 0.85f, 0}, {-1, 0, 0}},
}};

/// Farther forward or back than this, a hit is on a corner.
constexpr float SideHalfLength = 1.15f;
constexpr float FullDepth = 0.42f;
constexpr float CreaseHeight = 0.07f;
constexpr float DeepestDent = 0.5f;

const Zone& ZoneOf(int zone)
{
    return zone >= 0 && zone < VehicleDents::ZoneCount ? Zones[zone] : Zones.back();
}

} // namespace

int VehicleDents::ZoneAt(Vec3 local)
{
    // Front is pair 0, rear 1 and the sides 2, and the right half adds one: x 0.6 at z 2 gives 2 *
    // 0 + 1, front right.
    const int pair = std::abs(local.z) <= SideHalfLength ? 2 : local.z > 0 ? 0 : 1;
    return 2 * pair + (local.x >= 0);
}

float VehicleDents::Get(int zone) const
{
    return this->*ZoneOf(zone).damage;
}

void VehicleDents::Add(int zone, float amount)
{
    this->*ZoneOf(zone).damage = Math::Clamp01(Get(zone) + amount);
}

Vec3 VehicleDents::DisplacementAt(Vec3 local) const
{
    const Vec3 crease = Vec3::Up * (CreaseHeight * std::sin(8 * local.z + 6 * local.x));
    Vec3 displacement;
    for (const Zone& zone : Zones) {
        const Vec3 offset = local - zone.center;
        const float spread = Math::Square(offset.x) / 1.1f + Math::Square(offset.y) / 0.9f +
                             Math::Square(offset.z) / 1.3f;
        // At a zone's centre the falloff is 1, so full damage on the left pushes 0.42 inwards
        // there, before the crease.
        displacement +=
            (zone.push * FullDepth + crease) * (this->*zone.damage * std::exp(-2 * spread));
    }
    // Nearby zones add up, and this limits their sum.
    return ClampLength(displacement, DeepestDent);
}

} // namespace Zolvan
