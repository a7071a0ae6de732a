/*
 * Builds the canal with its ring road and terraces, then the two lake shores from north to south.
 * The shore is split over three entry points whose alleys share end points at z -1800 and -2500,
 * so these must be moved in pairs. Landmarks are drawn round their own origin by a mesh function
 * and placed with a Spot, and that same Spot also positions their solid shapes or signs. The
 * helpers for quays and reeds walk along a line and place things at even steps.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Adornments.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Terrace.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Noise.h"

#include <array>
#include <cmath>

namespace Zolvan {
namespace {

using namespace Ornaments;
using Path = std::vector<Vec2>;

constexpr float ShoreBelt = 70;
// Sets both the width of the steps and the gap left in the railing, so the two stay equal.
constexpr float WaterStepsWidth = 2;

/// White walls under a blue roof that sweeps up towards the lake.
void DrawOldTheatre(MeshBuilder& mesh, Detail detail)
{
    // The first coordinate of these profiles runs along the building's depth and the second is
    // height, as they are extruded across its width.
    const Outline sweep = Outlines::Smoothed(Outline{{-24, 9}, {-6, 11}, {10, 16}, {24, 25}},
                                             detail == Detail::Fine ? 4 : 1);
    Outline body{{20, 0}, {-24, 0}};
    Outline roof = sweep;
    // The roof runs on to 24 but the walls stop at 20, so points past 20 are pulled back and
    // lowered. The last one, (24, 25), becomes (20, 22.2), just under the 22.4 that a straight
    // line from (10, 16) to (24, 25) has at 20.
    for (const Vec2 point : sweep)
        body.push_back({std::min(point.x, 20.0f), point.y - (point.x > 20 ? 2.8f : 0)});
    // Going back along the same curve, 1.1 higher, closes the outline into a thin slab. It is
    // extruded 2 wider than the walls on both sides to give eaves.
    for (auto point = sweep.rbegin(); point != sweep.rend(); ++point)
        roof.push_back(*point + Vec2{0, 1.1});
    mesh.Use(Surface::FloodlitStone, Colors::Whitewash).ExtrudeAcross(body, -21, 21);
    mesh.Use(Surface::Roof, Color::Hex(0x3f8fd0)).ExtrudeAcross(roof, -23, 23);

    OnWalls(mesh, Convex::Span(-21, 21, -24, 20), [&](float width, int side) {
        constexpr int Front = 2;
        // The pilasters end 2 above this: 8.5 on the lower sides, under the roof's lowest edge at
        // 9, and 20 at the front, under the wall's 22.2.
        const float height = side == Front ? 18 : 6.5f;
        OnBays(mesh, width - 2, 5, [&](float bay, int i) {
            Glaze(mesh, Surface::Glazing, {0, height / 2 + 0.3f, 0.06}, {bay - 1.2f, height},
                  {2, Math::RoundToInt(height / 3)}, i);
            mesh.Use(Surface::FloodlitStone, Colors::Trim)
                .Block({bay / 2 - 0.3f, 0, 0},
                       {bay / 2 + 0.3f, height + 2, side == Front ? 1.6f : 0.4f});
        });
    });
}

/// A crown of leaning glass shards round a white core.
void DrawNewTheatre(MeshBuilder& mesh, Detail)
{
    mesh.Use(Surface::FloodlitStone, Colors::Whitewash).Prism(RegularPlan(8, 18), 0, 17);
    // The outer ring is the lower one, so the taller inner shards rise behind it.
    for (const auto& [apothem, height, shards] :
         {std::tuple{28.0f, 15.0f, 18}, {20.0f, 26.0f, 12}}) {
        OnWalls(mesh, RegularPlan(shards, apothem), [&](float width, int i) {
            // The height varies with the shard's index, which makes the crown uneven. The tip lies
            // 3 outside the wall line, so the shard leans outwards.
            const Vec3 tip{0, height * (0.8f + 0.45f * Noise::White(i)), 3};
            // The foot is a tenth wider than its wall, so neighbours overlap and leave no slit.
            // Its last corner reaches 10 inwards to give the shard depth.
            const std::array<Vec3, 4> foot{
                {{-width * 0.55f, 0, -1}, {0, 0, 2}, {width * 0.55f, 0, -1}, {0, 0, -10}}};
            for (size_t side = 0; side < foot.size(); ++side) {
                const Vec3 a = foot[side];
                // The index wraps round, so the fourth face closes on the first corner. With one
                // rod per corner, no edge gets two.
                const Vec3 b = foot[(side + 1) % foot.size()];
                mesh.Use(side == 0 ? Surface::Glazing : Surface::FloodlitGlaze,
                         Color::Hex(0xc9ecfa))
                    .Face(std::array{a, b, tip},
                          std::array<Vec2, 3>{{{i * 3, 0}, {i * 3 + 2, 0}, {i * 3 + 1, 7}}});
                mesh.Use(Surface::FloodlitStone, Colors::Trim).Rod(a, tip, 0.22f, 4);
            }
        });
    }
}

// Drawing, collision, bounds and sign all use this one object, so a change of size reaches them
// together.
constexpr Hall Koltso{56, 68, 17, Color::Hex(0xd9d2c4), Color::Hex(0x7a3b52)};

void DrawKoltso(MeshBuilder& mesh, Detail detail)
{
    Koltso.Draw(mesh, detail);
    const auto upright = mesh.At({-17, 21, 1.5}, Quat::Euler(90, 0, 0));
    mesh.Use(Surface::FloodlitGlaze, Colors::Gold).Torus({}, 8, 2, Sides(detail, 40));
}

/// Stone steps from the edge of a quay, which the spot faces, down into the water.
void WaterSteps(Site& site, const Spot& edge)
{
    constexpr float Rise = 3.5f;
    constexpr float Run = 4.2f;
    // The stairs are placed by their foot and climb forwards. Moving the spot down by the rise and
    // back by the run makes the top step land on the quay edge. With 14 steps, each rises 0.25 and
    // runs 0.3.
    Works::Stairs(site, edge.Moved({0, -Rise, -Run}), WaterStepsWidth, Rise, Run, 14,
                  Color::Hex(0xcfc8bd));
}

/// The railing on one side of the canal. Steps interrupt it, so that whoever falls in has a way out
/// near by; those of the two sides take turns.
void Quay(Site& site, std::span<const Vec2> canal, float side)
{
    constexpr float HalfCanal = 8;
    constexpr float Inset = 0.2f;
    constexpr float Spacing = 65;
    // The railing is kept as pairs of points, start and end of each stretch. This needs a canal of
    // two points: a bend would add points and shift the pairing.
    Path railing = Convex::Offset(canal, side * (HalfCanal + Inset));
    const std::vector<Spot> edge = SpotsAlong(canal, Spacing, side * HalfCanal);
    // One side takes the even spots and the other the odd ones, so steps on the same side are 130
    // apart and those opposite lie halfway between.
    for (size_t i = side < 0 ? 0 : 1; i < edge.size(); i += 2) {
        WaterSteps(site, edge[i].Moved({}, side * 90));
        Furniture::Bollard(site, edge[i].Moved({side * 1.5f, 0, 0}));
        // Both ends of a gap go in before the final point, lower end first, so start, end becomes
        // start, a, b, end. The pairs are then start to a and b to end, and the stretch from a to
        // b stays open.
        for (const float end : {-WaterStepsWidth / 2, WaterStepsWidth / 2})
            railing.insert(railing.end() - 1, edge[i]({side * Inset, 0, end}).XZ());
    }
    for (size_t i = 0; i < railing.size(); i += 2)
        Works::Fence(site, Vec3::FromXZ(railing[i], Terrain::Plain),
                     Vec3::FromXZ(railing[i + 1], Terrain::Plain), Works::Railing);
}

/// In the shallows of the lake, between two values of z.
void PlantReeds(Site& site, float north, float south)
{
    constexpr float Shallows = 5.6f;
    constexpr float Share = 0.6f;
    Path shore = Terrain::LakeOutline();
    // Repeating the first point closes the outline, so the last side gets reeds too.
    shore.push_back(shore.front());
    for (const Spot& spot : SpotsAlong(shore, 4, Shallows)) {
        const Vec3 at = spot.position.WithY(Terrain::WaterLevel);
        // The northern limit is included and the southern is not, so a plant on a shared limit
        // belongs to one stretch. The noise is taken per cell of about 9 units, which makes
        // clumps: z -1201 and -1205 both give cell -133.
        if (at.z <= north && at.z > south && Noise::White(int(at.x) / 9, int(at.z) / 9) < Share)
            Adornments::Reeds(site, at);
    }
}

} // namespace

void Places::Bulak(Site& site)
{
    // The buses keep to the right-hand lane of a road round the canal.
    constexpr float LaneOffset = 2.2f;
    // The loop starts and ends in the middle of a short side, not at a corner, so the two ends
    // still meet after the sideways offset.
    const Path route{{112.5, -667.5}, {35, -745},  {750, -1460},
                     {905, -1305},    {190, -590}, {112.5, -667.5}};
    const Path road = Convex::Offset(route, -LaneOffset);
    Works::Road(site, road, 9, 6.5f);
    // With the lane's own offset this makes 7.6 from the middle of the route, just outside the 7
    // that is claimed for the road.
    Furniture::Lamps(site, road, 38, -5.4f);
    for (Outline& leg : Convex::Ribbon(route, 0, 14))
        site.Claim(LandUse::Open, std::move(leg));

    // Terraces face the two long legs.
    constexpr int Terraces = 7;
    for (const std::array<Vec2, 2> front :
         {std::array<Vec2, 2>{{{719, -1450}, {75, -806}}}, {{{815, -1234}, {201, -620}}}}) {
        for (int i = 0; i < Terraces; ++i) {
            // Each terrace fills the middle four fifths of its share. On the first leg a share is
            // about 130 long, so the terraces are 104 long with gaps of 26.
            const Vec2 from = Lerp(front[0], front[1], (i + 0.1f) / Terraces);
            const Vec2 to = Lerp(front[0], front[1], (i + 0.9f) / Terraces);
            site.Pave(Convex::Ribbon(std::array{from, to}, -13, 7)[0], Pavements::Square.At(-0.02f),
                      45);
            Terrace::Build(site, from, to, 0.4f);
        }
    }

    const std::array<Vec2, 2> canal{{{90, -750}, {730, -1390}}};
    site.Claim(LandUse::Park, Convex::Strip(canal[0], canal[1], 76));
    for (const float side : {-1.0f, 1.0f}) {
        Quay(site, canal, side);
        // A walk 8 wide about an offset of 12 starts right at the canal's edge, at 8. The lamps at
        // 9 stand just behind the railing at 8.2.
        Works::Walkway(site, Convex::Offset(canal, side * 12), 8, Pavements::Square);
        Furniture::Lamps(site, canal, 45, side * 9);
    }
    // Where the dog is walked.
    site.Pave(Convex::Disc({559, -1181}, 14), Pavements::Footway);
}

void Places::KabanNorth(Site& site)
{
    Parks::Alley(site,
                 Path{{1035, -1238},
                      {998, -1270},
                      {945, -1338},
                      {869, -1430},
                      {820, -1518},
                      {827, -1565},
                      {820, -1690},
                      {855, -1800}},
                 8, 50);
    Parks::Alley(site, Path{{1075, -1290}, {1132, -1395}, {1172, -1750}, {1184, -1800}}, 6, 50);
    PlantReeds(site, -1200, -1800);

    // The turn by 90 degrees makes the front, at local z 20, face east at x 779, which is where
    // the forecourt begins.
    const Spot theatre{{759, -14, -1700}, 90};
    Parks::Forecourt(site, Rect::Between({779, -1728}, {814, -1672}));
    // The pair gives the radius and height the drawing needs: the roof's far corner is 33.2 from
    // the origin and its top is at 26.1. Enlarging the roof means raising these too.
    site.Add({"OldKamalBlueSail", theatre, {34, 27}, DrawOldTheatre});
    site.Building("TheatreCollision", theatre, {-21, 0, -24}, {21, 10, 20});
    // The front pilasters end at 21.6, so the letters stand 0.1 before them.
    site.Sign(theatre.Moved({0, 19, 21.7}), "ТЕАТР", 2.2f, Color::Hex(0x2d527d));

    // This building's origin lies on its front edge, so the forecourt ends at its x.
    const Spot mall{{1130.2, -14, -1250}, -90};
    Parks::Forecourt(site, Rect::Between({1108, -1282}, {mall.position.x, -1218}));
    site.Add({"KoltsoGoldenRing", mall, {Koltso.Extent().radius, 31}, DrawKoltso});
    Koltso.MakeSolid(site, mall);
    Koltso.Name(site, mall, "ТЦ Кольцо");
}

void Places::KabanMiddle(Site& site)
{
    Parks::Alley(site, Path{{855, -1800}, {977, -2306}, {1042, -2500}}, 8, ShoreBelt);
    Parks::Alley(site, Path{{1184, -1800}, {1302, -2295}, {1350, -2500}}, 6, ShoreBelt);
    PlantReeds(site, -1800, -2500);
    Parks::Rondel(site, {900, -2100}, 14);
    Works::Walkway(site, Path{{912, -2100}, {926, -2100}}, 4);
}

void Places::KabanSouth(Site& site)
{
    Parks::Alley(site, Path{{1042, -2500}, {1177, -2908}, {1284, -3174}, {1462, -3140}}, 8,
                 ShoreBelt);
    Parks::Alley(site, Path{{1350, -2500}, {1442, -2897}, {1462, -3140}}, 6, ShoreBelt);
    PlantReeds(site, -2500, -3200);

    const Spot theatre{{1516, -14, -3036}, -90};
    // The paving runs under the whole theatre, whose solid column spans x 1487 to 1545, and on to
    // the alley's end near 1462.
    Parks::Forecourt(site, Rect::Between({1460, -3078}, {1558, -2994}));
    site.Add({"NewKamalIceFlowers", theatre, {34, 34}, DrawNewTheatre});
    // A plain column stands in for the shards, with as many sides as the outer ring has shards.
    site.Column("TheatreCollision", theatre.position, 29, 14, 18);
    site.Claim(LandUse::Building, Convex::Disc(theatre.position.XZ(), 29));
}

} // namespace Zolvan
