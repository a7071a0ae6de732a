/*
 * Lays out pieces of public ground as plain calls on a Site, with claims and paving before the
 * inlays and furniture that go on them.
 */
#include "content/city/parts/Parks.h"

#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Works.h"

namespace Zolvan::Parks {

void Alley(Site& site, std::span<const Vec2> path, float width, float belt)
{
    for (Outline& leg : Convex::Ribbon(path, -belt / 2, belt / 2))
        site.Claim(LandUse::Park, std::move(leg));
    Works::Walkway(site, path, width);
    Furniture::Lamps(site, path, 34, -width / 2 - 0.4f);
    Furniture::Benches(site, path, 51, width / 2 + 0.4f);
}

void Rondel(Site& site, Vec2 center, float radius)
{
    // The paving goes on under the ends of the ways, which are straight.
    constexpr float Overlap = 0.7f;
    site.Claim(Pavements::Square.use, Convex::Disc(center, radius, 24));
    site.Lay(PavedCollider, Terrain::Drape(Convex::Disc(center, radius + Overlap, 24)),
             Pavements::Square);
    site.Inlay(Convex::Disc(center, radius * 0.45f, 24), Pavements::Clinker);
    // The four diagonals leave the axes free for the ways. A bench stands 12 degrees to one side
    // of its diagonal and a lamp 12 to the other, each moved back along its own heading: with a
    // radius of 10 that is by 8.5, so both stand 1.5 inside the edge, turned to the centre.
    for (const float yaw : {45.0f, 135.0f, 225.0f, 315.0f}) {
        Furniture::Bench(site, OnGround(center, yaw - 12).Moved({0, 0, 1.5f - radius}));
        Furniture::Lamp(site, OnGround(center, yaw + 12).Moved({0, 0, 1.5f - radius}));
    }
}

void Forecourt(Site& site, const Rect& area)
{
    constexpr float BandSpacing = 15;
    const Pavement band = Pavements::Square.Tinted(Color::Hex(0xb9a48f)).Lifted(0.004f);
    const Vec2 first = area.Min() + Vec2::One * (BandSpacing / 2);
    site.Pave(Convex::Of(area), Pavements::Square);
    // Bands start half a spacing in, and one is left out if its width of 1 would not end inside
    // the area: across 0 to 40 they start at 7.5, 22.5 and 37.5.
    for (float x = first.x; x + 1 < area.Max().x; x += BandSpacing)
        site.Inlay(Convex::Span(x, x + 1, area.y, area.Max().y), band);
    for (float z = first.y; z + 1 < area.Max().y; z += BandSpacing)
        site.Inlay(Convex::Span(area.x, area.Max().x, z, z + 1), band);
    for (const Vec2 corner : Convex::Of(area.Grown(-3))) {
        Furniture::FlowerBed(site, OnGround(corner), 1.8f);
        Furniture::Lamp(site, OnGround(corner + Vec2{corner.x < area.Center().x ? 5 : -5, 0}));
    }
}

} // namespace Zolvan::Parks
