#pragma once

#include "content/city/parts/Terrace.h"
#include "engine/scene/SceneObject.h"

#include <array>

/// What Profsoyuznaya and Baumana, which run side by side, have in common.
namespace Zolvan::OldStreets {

/// From the centre line to the house fronts.
constexpr float HalfWidth = 12;

/// The lanes from Baumana's crossings to Profsoyuznaya, then those to the bus stops behind its
/// houses.
constexpr std::array<std::array<Vec2, 2>, 6> Links{{{{{323.84, -578.99}, {378, -508}}},
                                                    {{{586.35, -797.63}, {649, -716}}},
                                                    {{{720.57, -916.75}, {793, -833}}},
                                                    {{{960.49, -1130.75}, {1036, -1044}}},
                                                    {{{657.6, -860.9}, {577.9, -977.9}}},
                                                    {{{333.6, -587.1}, {288.3, -688.3}}}}};
constexpr float LinkWidth = 8;

/// For each section of Profsoyuznaya, the road from it north to a crossing of the grid.
constexpr std::array<std::array<Vec2, 2>, 3> SideStreets{{{{{350, -487.3}, {350, -425}}},
                                                          {{{725, -774.3}, {725, -675}}},
                                                          {{{975, -991.5}, {975, -925}}}}};
constexpr float SideStreetWidth = 14;

/// The houses on both sides of a street, less those on a slope, across a link or within `gap`.
std::vector<Lot> Lots(std::span<const Vec2> centreLine, const Outline& gap = {});

/// Whether something may stand there without being in a link's or anybody's way.
bool HasRoom(const Spot& spot);

/// Opens shops in most of the lots, and puts tables before some of them.
void OpenShops(Site& site, std::vector<Lot>& lots);

/// Spots along the centre line that have a house on both sides, to tie a string to.
std::vector<Spot> SpotsBetween(const std::vector<Lot>& lots, std::span<const Vec2> centreLine,
                               float spacing);

/// Points on the ground along a path, its corners among them, at most `spacing` apart.
std::vector<Vec3> RoutePoints(std::span<const Vec2> path, float spacing);

template <class Route>
void AddRoute(Site& site, std::string name, std::vector<Vec3> points)
{
    site.Then([name = std::move(name), points = std::move(points)](SceneObject& root) {
        root.CreateChild(name, points.front()).template Add<Route>().points = points;
    });
}

} // namespace Zolvan::OldStreets
