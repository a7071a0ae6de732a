/*
 * Lays out the houses of the old streets and what depends on them: shops, café tables, places to
 * hang strings and points for walking routes. Lots comes first, and OpenShops then changes those
 * lots in place, so it must run before they are drawn. SpotsBetween needs the same lots to know
 * where a string finds a house on both sides. OnLink keeps both houses and tables off the lanes
 * listed in the header.
 */
#include "content/city/places/OldStreets.h"

#include "content/city/Clearings.h"
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"

#include <algorithm>
#include <cmath>

namespace Zolvan::OldStreets {
namespace {

struct Venue {
    Vec2 entrance;
    const char* title;
};

/// Each takes the name of the house nearest to its entrance.
constexpr std::array<Venue, 3> Venues{{{{506, -594}, "Галерея «Окно»"},
                                       {{656.6, -846.6}, "Кафе «Чайный двор»"},
                                       {{605.5, -671.2}, "БАНК"}}};

constexpr std::array Parasols{Color::Hex(0xc4483f), Color::Hex(0xf0e0bb), Color::Hex(0x3f8068)};

bool OnLink(const Outline& plan)
{
    const auto onAny = [&](const auto& ways, float width) {
        return std::ranges::any_of(ways, [&](const auto& way) {
            return Convex::Overlap(Convex::Strip(way[0], way[1], width), plan);
        });
    };
    return onAny(Links, LinkWidth) || onAny(SideStreets, SideStreetWidth);
}

// Returns a pointer into the constant table, or null if no venue's entrance lies within 5 m before
// the house front.
const Venue* VenueIn(const Lot& lot)
{
    const auto found = std::ranges::find_if(Venues, [&](const Venue& venue) {
        const float half = lot.house.width / 2;
        // A tiny disc stands in for the entrance point, so that the overlap test for outlines can
        // serve as a test for a point.
        return Convex::Overlap(lot.spot.Plan(-half, half, 0, 5),
                               Convex::Disc(venue.entrance, 0.05f, 4));
    });
    return found == Venues.end() ? nullptr : &*found;
}

} // namespace

// A lot's position is the middle of its front, with the house behind it at negative z. A centre
// line with fewer than two points gives no lots.
std::vector<Lot> Lots(std::span<const Vec2> centreLine, const Outline& gap)
{
    const std::vector<Vec2> left = Convex::Offset(centreLine, -HalfWidth);
    const std::vector<Vec2> right = Convex::Offset(centreLine, HalfWidth);
    std::vector<Lot> lots;
    const auto line = [&](Vec2 from, Vec2 to) {
        for (const Lot& lot : Terrace::Divide(from, to)) {
            const float half = lot.house.width / 2;
            const Outline plan = lot.spot.Plan(-half, half, -lot.house.depth, 0);
            if (Terrain::OnPlain(plan) && !OnLink(plan) &&
                (gap.empty() || !Convex::Overlap(gap, plan)))
                lots.push_back(lot);
        }
    };
    for (size_t i = 0; i + 1 < centreLine.size(); ++i) {
        line(left[i], left[i + 1]);
        // The right side is walked backwards. The houses face to one side of their line, so the
        // same direction on both sides would turn one row's back to the street.
        line(right[i + 1], right[i]);
    }
    return lots;
}

bool HasRoom(const Spot& spot)
{
    const Outline plan = spot.Plan(-1.5f, 1.5f, -1.5f, 1.5f);
    return !OnLink(plan) && !Clearings::Touch(plan);
}

void OpenShops(Site& site, std::vector<Lot>& lots)
{
    for (Lot& lot : lots) {
        // With seed 9 a house opens as a café, has tables, and takes parasol 9 % 3 = 0. With seed
        // 5 it would have tables too, but 5 % 5 = 0 means that no shop is opened for it here.
        const bool hasTables = lot.house.seed % 4 == 1;
        if (const Venue* venue = VenueIn(lot)) {
            // Turning the offset back by the house's yaw gives it in the house's own space, where
            // x is the entrance's place along the front.
            const Vec3 way = Vec3::FromXZ(venue->entrance) - lot.spot.position;
            lot.house.entrance = (Quat::FromYaw(-lot.spot.yaw) * way).x;
            lot.house.shop = true;
            lot.house.Name(site, lot.spot, venue->title);
        } else if (lot.house.seed % 5 != 0) {
            (hasTables ? Terrace::OpenCafe : Terrace::OpenShop)(site, lot);
        }
        if (!lot.house.shop || !hasTables)
            continue;
        for (const float x : {-5.0f, 5.0f}) {
            if (const Spot table = lot.spot.Moved({x, 0, 2.4}); HasRoom(table))
                Furniture::CafeTable(site, table, Parasols[lot.house.seed % Parasols.size()]);
        }
    }
}

std::vector<Spot> SpotsBetween(const std::vector<Lot>& lots, std::span<const Vec2> centreLine,
                               float spacing)
{
    // A knot hangs on a house if it is within half the house's width of the middle of its front.
    // Gaps left by Lots therefore lose their strings.
    const auto tied = [&](const Spot& spot, float side) {
        const Vec3 knot = spot({side * HalfWidth, 0, 0});
        return std::ranges::any_of(lots, [&](const Lot& lot) {
            return Distance(lot.spot.position, knot) < lot.house.width / 2;
        });
    };
    std::vector<Spot> spots = SpotsAlong(centreLine, spacing);
    std::erase_if(spots, [&](const Spot& spot) { return !tied(spot, -1) || !tied(spot, 1); });
    return spots;
}

// The path must have at least one point and `spacing` must be above zero. A 45 m leg at spacing 20
// takes 3 steps of 15 m.
std::vector<Vec3> RoutePoints(std::span<const Vec2> path, float spacing)
{
    std::vector<Vec3> points{Terrain::Ground(path.front())};
    for (size_t i = 1; i < path.size(); ++i) {
        const int steps = static_cast<int>(std::ceil(Distance(path[i - 1], path[i]) / spacing));
        // Counting from 1 skips the start, which the leg before has already added. The last step
        // lands on the corner itself.
        for (int step = 1; step <= steps; ++step)
            points.push_back(Terrain::Ground(Lerp(path[i - 1], path[i], float(step) / steps)));
    }
    return points;
}

} // namespace Zolvan::OldStreets
