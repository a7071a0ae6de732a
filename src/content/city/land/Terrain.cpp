/*
 * Turns a few outlines in plan into flat facets for a hill, its slopes, the water beds, banks and
 * quay walls, and answers questions about them. The pieces are built together by the constructor
 * of Land, on the first call that reaches TheLand, and stay constant afterwards. Queries reject
 * distant pieces by their bounds first, then test the convex plan or clip the facet exactly. The
 * direction of an outline matters, because slopes fall to its right: the hill runs
 * counter-clockwise and falls outwards, the shores run clockwise and fall into the water.
 */
#include "content/city/land/Terrain.h"

#include <algorithm>

namespace Zolvan::Terrain {
namespace {

/// Metres of plan over which the hill falls to the plain, and a bank to the bed.
constexpr float HillRun = 60;
constexpr float BankRun = 18;

// A facet with its plan seen from above and a slightly grown box round that plan. Quay walls leave
// the plan empty, so they may be clipped but not tested for overlap or subtracted.
struct Piece {
    Facet facet;
    Outline plan;
    Rect bounds;
};

/// A corner of a shore line, and whether a wall runs from it to the next.
struct ShorePoint {
    Vec2 at;
    bool walled = false;
};

/// Shores run with the water on their right.
using Shore = std::vector<ShorePoint>;

// The flag belongs to the corner where a leg starts, so the wall here runs from {630, 549} to
// {-80, 549}.
const Shore River{{{-2400, 549}}, {{-2400, 1200}}, {{-700, 1200}},     {{-200, 1540}},
                  {{700, 1540}},  {{1400, 1200}},  {{5200, 1200}},     {{5200, 760}},
                  {{980, 760}},   {{695, 549}},    {{630, 549}, true}, {{-80, 549}}};
const Shore Lake{{{1030, -1290}}, {{1110, -1400}}, {{1150, -1750}}, {{1280, -2300}},
                 {{1420, -2900}}, {{1440, -3120}}, {{1300, -3150}}, {{1200, -2900}},
                 {{1000, -2300}}, {{880, -1800}},  {{850, -1600}},  {{842, -1522}},
                 {{890, -1440}},  {{965, -1350}}};
/// Its two ends slope, so that a swimmer can walk out.
const Shore Canal{{{84.34f, -755.66f}},
                  {{95.66f, -744.34f}, true},
                  {{735.66f, -1384.34f}},
                  {{724.34f, -1395.66f}, true}};

Piece MakePiece(Facet facet)
{
    Outline plan;
    for (const Vec3 corner : facet)
        plan.push_back(corner.XZ());
    // Gives each piece the same winding, whichever way round the caller listed the corners, so
    // that slopes and fans need not care about their order.
    if (Outlines::Area(plan) > 0)
        std::ranges::reverse(facet);
    // Has to come before the return, which moves the plan away.
    const Rect bounds = Convex::BoundsOf(plan).Grown(0.01f);
    return {std::move(facet), Convex::From(std::move(plan)), bounds};
}

std::vector<Outline> Triangles(const Outline& outline)
{
    const std::vector<uint32_t> corners = Outlines::Triangulate(outline);
    std::vector<Outline> triangles;
    for (size_t i = 0; i < corners.size(); i += 3) {
        triangles.push_back(
            Convex::From({outline[corners[i]], outline[corners[i + 1]], outline[corners[i + 2]]}));
    }
    return triangles;
}

/// Adds the slope that falls to the right of a closed line, rounded where the line turns away.
void AddSlopes(std::vector<Piece>& pieces, const Shore& line, float top, float foot, float run)
{
    constexpr int FanSteps = 5;
    const auto at = [&](size_t i) { return line[i % line.size()]; };
    // The unit vector to the right of leg i: a leg heading east, {1, 0}, gives {0, -1}, south.
    const auto fall = [&](size_t i) {
        const Vec2 along = (at(i + 1).at - at(i).at).Normalized();
        return Vec2{along.y, -along.x};
    };
    // Normalizing keeps the foot a full run away from the corner. Halfway between two
    // perpendicular unit vectors Lerp yields a length of about 0.71, which would pull the foot
    // inwards.
    const auto low = [&](Vec2 from, Vec2 direction) {
        return Vec3::FromXZ(from + direction.Normalized() * run, foot);
    };
    const auto fan = [&](Vec2 corner, Vec2 from, Vec2 to) {
        for (int step = 0; step < FanSteps; ++step) {
            pieces.push_back(MakePiece({Vec3::FromXZ(corner, top),
                                        low(corner, Lerp(from, to, float(step) / FanSteps)),
                                        low(corner, Lerp(from, to, float(step + 1) / FanSteps))}));
        }
    };

    for (size_t i = 0; i < line.size(); ++i) {
        if (at(i).walled)
            continue;
        const Vec2 a = at(i).at;
        const Vec2 b = at(i + 1).at;
        const Vec2 along = (b - a).Normalized();
        pieces.push_back(MakePiece(
            {Vec3::FromXZ(a, top), Vec3::FromXZ(b, top), low(b, fall(i)), low(a, fall(i))}));
        // Beside a wall the slope would end in an open side, so a quarter turn closes it. At {-80,
        // 549} in the river the foot swings from {-62, 549}, against the wall, round to {-80,
        // 567}.
        if (at(i + line.size() - 1).walled)
            fan(a, -along, fall(i));
        // The same closing turn where a wall begins. Between two sloping legs a left turn parts
        // the slopes and needs a fan, while at a right turn they overlap and nothing is added.
        if (at(i + 1).walled)
            fan(b, fall(i), along);
        else if (Cross(fall(i), fall(i + 1)) > 0)
            fan(b, fall(i), fall(i + 1));
    }
}

struct Land {
    std::vector<Piece> hillTop;
    std::vector<Piece> hillSides;
    std::vector<Piece> beds;
    std::vector<Piece> banks;
    std::vector<Piece> quays;
    std::vector<Water> waters;

    Land()
    {
        for (const Outline& triangle : Triangles(HillOutline()))
            hillTop.push_back(MakePiece(Convex::Raised(triangle, HillTop)));
        Shore edge;
        for (const Vec2 corner : HillOutline())
            edge.push_back({corner});
        AddSlopes(hillSides, edge, HillTop, Plain, HillRun);

        AddWater("KazankaWater", River);
        AddWater("KabanWater", Lake);
        AddWater("BulakWater", Canal);
    }

    void AddWater(const char* name, const Shore& shore)
    {
        Outline outline;
        for (const ShorePoint& point : shore)
            outline.push_back(point.at);
        waters.push_back({name, outline, Triangles(outline)});
        for (const Outline& piece : waters.back().pieces)
            beds.push_back(MakePiece(Convex::Raised(piece, Bed)));
        AddSlopes(banks, shore, Plain, Bed, BankRun);

        for (size_t i = 0; i < shore.size(); ++i) {
            const Vec2 a = outline[i];
            const Vec2 b = outline[(i + 1) % outline.size()];
            // An upright facet has no area in plan, so it bypasses MakePiece and its corner order
            // must be right as written: bed, plain, plain, bed from a to b turns its face to the
            // water.
            if (shore[i].walled) {
                quays.push_back({{Vec3::FromXZ(a, Bed), Vec3::FromXZ(a, Plain),
                                  Vec3::FromXZ(b, Plain), Vec3::FromXZ(b, Bed)},
                                 {},
                                 Convex::BoundsOf({a, b}).Grown(0.01f)});
            }
        }
    }
};

// A function-local static is built once, even when several threads make the first call.
const Land& TheLand()
{
    static const Land land;
    return land;
}

bool Touches(const std::vector<Piece>& pieces, const Outline& figure)
{
    const Rect bounds = Convex::BoundsOf(figure);
    return std::ranges::any_of(pieces, [&](const Piece& piece) {
        return piece.bounds.Overlaps(bounds) && Convex::Overlap(piece.plan, figure);
    });
}

void AddClipped(std::vector<Facet>& facets, const std::vector<Piece>& pieces, const Outline& figure)
{
    const Rect bounds = Convex::BoundsOf(figure);
    for (const Piece& piece : pieces) {
        if (!piece.bounds.Overlaps(bounds))
            continue;
        if (Facet part = Convex::Clip(piece.facet, figure); !part.empty())
            facets.push_back(std::move(part));
    }
}

void SubtractAll(std::vector<Facet>& facets, const std::vector<Piece>& pieces, const Rect& bounds)
{
    for (const Piece& piece : pieces) {
        if (piece.bounds.Overlaps(bounds))
            Convex::Subtract(facets, piece.plan);
    }
}

} // namespace

const std::vector<Water>& Waters()
{
    return TheLand().waters;
}

Outline LakeOutline()
{
    Outline outline;
    for (const ShorePoint& point : Lake)
        outline.push_back(point.at);
    return outline;
}

const Outline& KremlinOutline()
{
    static const Outline outline{{252.504, -137.128}, {184.405, 182.505}, {174.581, 228.591},
                                 {136.079, 383.37},   {127.65, 404.777},  {110.199, 409.82},
                                 {51.298, 420.852},   {42.982, 417.88},   {3.191, 400.692},
                                 {-46.843, 375.957},  {-67.767, 362.008}, {-89.061, 317.937},
                                 {-113.784, 227.567}, {-112, -108}};
    return outline;
}

// The four added corners follow the last corner of the Kremlin's outline, {-112, -108}, so the
// ring stays closed and counter-clockwise if that outline keeps its first and last corners in
// place.
const Outline& HillOutline()
{
    static const Outline outline = [] {
        Outline hill = KremlinOutline();
        hill.insert(hill.end(), {{-150, -108}, {-150, -490}, {110, -490}, {110, -250}});
        return hill;
    }();
    return outline;
}

// Takes the highest hill piece over the point, since slopes overlap at inward corners. Water plays
// no part: a point over the river gets the height of the plain.
Vec3 Ground(Vec2 point)
{
    float height = Plain;
    for (const std::vector<Piece>* pieces : {&TheLand().hillTop, &TheLand().hillSides}) {
        for (const Piece& piece : *pieces) {
            if (!piece.bounds.Contains(point) ||
                !Convex::Overlap(piece.plan, Convex::Of(Rect::Around(point, {0.05, 0.05}))))
                continue;
            const Facet& f = piece.facet;
            const Vec3 normal = Cross(f[1] - f[0], f[2] - f[0]);
            // Solves the facet's plane for y. Halfway down a slope, 30 m out from the edge, this
            // gives -7.
            height = std::max(height, f[0].y - Dot(normal.XZ(), point - f[0].XZ()) / normal.y);
        }
    }
    // The tiny square can touch a slope just beyond its upper edge, where its plane rises above
    // the hill top, hence the limit.
    return Vec3::FromXZ(point, std::min(height, HillTop));
}

bool TouchesWater(const Outline& figure)
{
    return Touches(TheLand().beds, figure);
}

bool TouchesSlope(const Outline& figure)
{
    return Touches(TheLand().hillSides, figure);
}

bool OnPlain(const Outline& figure)
{
    return !TouchesWater(figure) && !TouchesSlope(figure) && !Touches(TheLand().hillTop, figure);
}

// Starts from a level sheet, cuts out the waters and the hill's top, then lays slopes and top over
// it. The slopes are not cut out, so the level sheet continues beneath them.
std::vector<Facet> Drape(const Outline& figure)
{
    const Land& land = TheLand();
    const Rect bounds = Convex::BoundsOf(figure);
    std::vector<Facet> facets{Convex::Raised(figure, Plain)};
    SubtractAll(facets, land.beds, bounds);
    SubtractAll(facets, land.hillTop, bounds);
    AddClipped(facets, land.hillSides, figure);
    AddClipped(facets, land.hillTop, figure);
    return facets;
}

// The beds span the whole water outline, so the level bed also continues beneath the banks.
std::vector<Facet> Banks(const Outline& figure)
{
    std::vector<Facet> facets;
    AddClipped(facets, TheLand().banks, figure);
    AddClipped(facets, TheLand().beds, figure);
    return facets;
}

std::vector<Facet> Quays(const Outline& figure)
{
    std::vector<Facet> facets;
    AddClipped(facets, TheLand().quays, figure);
    return facets;
}

} // namespace Zolvan::Terrain
