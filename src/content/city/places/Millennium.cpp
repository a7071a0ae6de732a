/*
 * Builds the bridge and the riverside places that run past and beneath it. The constants for
 * levels and z limits define the bridge's profile, and OnBridge turns them into points that the
 * deck, road strips, lamps and walking route share, so they follow one surface. The pylon and
 * stays are drawn relative to one Pylon spot at deck level. The quay, Uram and Gorky Park each lay
 * a stretch of the promenade at z 745, meeting at x 2330 and 2600.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Playground.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "engine/scene/SceneObject.h"
#include "game/population/places/WalkRoutes.h"

#include <algorithm>

namespace Zolvan {
namespace {

using Path = std::vector<Vec2>;

constexpr float BridgeX = 2460;
constexpr float DeckLevel = 1;
constexpr float DeckWidth = 40;
constexpr float DeckThickness = 2;
constexpr float RoadWidth = 26;
/// Values of z: the feet of the two ramps, and the ends of the level deck between them.
constexpr float SouthFoot = 300;
constexpr float DeckSouth = 600;
constexpr float DeckNorth = 1380;
constexpr float NorthFoot = 1680;

constexpr Spot Pylon{{BridgeX, DeckLevel, 938}};
constexpr Vec3 PylonPeak{17, 47, 0};

// Takes the lowest of the south ramp's slope, the level deck and the north ramp's slope. At z 450
// these are 0.5, 1 and 4.1, so the point lies halfway up the south ramp. Keep z between the two
// feet: beyond them the fraction turns negative and the point sinks below the plain.
Vec3 OnBridge(float z, float across = 0)
{
    const float risen = std::min({(z - SouthFoot) / (DeckSouth - SouthFoot), 1.0f,
                                  (NorthFoot - z) / (NorthFoot - DeckNorth)});
    return {BridgeX + across, std::lerp(Terrain::Plain, DeckLevel, risen), z};
}

// Makes one flat quad from its four corners, so a strip must not cross z 600 or 1380, where the
// slope changes.
std::vector<Facet> BridgeStrip(float south, float north, float west, float east)
{
    return {{OnBridge(south, west), OnBridge(north, west), OnBridge(north, east),
             OnBridge(south, east)}};
}

void DrawPylon(MeshBuilder& mesh, Detail)
{
    // One half is drawn and then mirrored in x. The halves join at x 0 between heights 17.5 and
    // 24, and the legs pass outside the 40-wide deck.
    for (const float side : {-1.0f, 1.0f}) {
        const auto half = mesh.At({}, Quat{}, {side, 1, 1});
        mesh.Use(Surface::FloodlitGlaze, Color::Hex(0xf4c430));
        mesh.Extrude(
            {{26, -18}, {31, -18}, {18.6, 49}, {15.4, 49}, {0, 24}, {0, 17.5}, {15.9, 41.5}}, -2,
            2);
        mesh.Use(Surface::Stone, Colors::Concrete).Block({23, -21, -5}, {34, -14.5, 5});
    }
}

// The rectangle's corners serve as signs that pick a side of the bridge and a direction along it,
// giving four fans of ten stays. Each anchor is 1.1 lower and 0.17 further out than the last,
// following the lean of the leg, while its foot moves 12 closer: the first stay lands 130 from the
// pylon and the last 22. All feet share one height because this whole stretch of deck is level.
void DrawStays(MeshBuilder& mesh, Detail detail)
{
    mesh.Use(Surface::FloodlitGlaze, Color::Hex(0xffd866));
    for (const Vec2 quarter : Outlines::Rectangle({2, 2})) {
        for (int stay = 0; stay < 10; ++stay) {
            mesh.Rod({quarter.x * (PylonPeak.x + stay * 0.17f), PylonPeak.y - stay * 1.1f, 0},
                     {quarter.x * 20.2f, 1, quarter.y * (130 - stay * 12)}, 0.15f,
                     Sides(detail, 6));
        }
    }
}

void Carriageway(Site& site)
{
    // The length must divide both the ramps and the deck: five pieces per ramp and thirteen on the
    // deck, so no flat strip spans a change of slope.
    constexpr float Piece = 60;
    const Pavement paint{Surface::Matte, Colors::Trim, 0.024f};
    for (float z = SouthFoot; z < NorthFoot; z += Piece) {
        const auto lengthwise = [&](float half, const Pavement& pavement) {
            site.Inlay(BridgeStrip(z, z + Piece, -half, half), pavement);
        };
        lengthwise(RoadWidth / 2 + 0.4f, Pavements::Kerb);
        lengthwise(RoadWidth / 2, Pavements::Asphalt);
        lengthwise(0.2f, paint);
        for (float dash = z; dash < z + Piece; dash += 10) {
            for (const float lane : {-9.0f, -4.7f, 4.7f, 9.0f})
                site.Inlay(BridgeStrip(dash, dash + 4, lane - 0.08f, lane + 0.08f), paint);
        }
        for (const float side : {-1.0f, 1.0f}) {
            // Lamps at 15 and 45 in each 60-long piece stay 30 apart across the joins.
            for (const float along : {15.0f, 45.0f})
                Furniture::Lamp(site, {OnBridge(z + along, side * 19.4f)});
        }
    }
    site.Claim(LandUse::Road, Convex::Span(BridgeX - RoadWidth / 2, BridgeX + RoadWidth / 2,
                                           SouthFoot, NorthFoot));
}

void Piers(Site& site)
{
    // Measured from the bed up to the underside of the deck, so the crosshead's top touches it.
    // The solids repeat the sizes of the drawn columns and must change with them.
    constexpr float Height = DeckLevel - DeckThickness - Terrain::Bed;
    for (float z = DeckSouth + 30; z < DeckNorth; z += 80) {
        const Spot foot{{BridgeX, Terrain::Bed, z}};
        for (const float x : {-12.0f, 12.0f})
            site.Solid("PierCollision", foot, {x, Height / 2, 0}, {5, Height, 2.6});
        site.Draw(foot, {20, Height}, [](MeshBuilder& mesh, Detail) {
            mesh.Use(Surface::Plaster, Colors::Concrete).Box({0, Height - 0.8f, 0}, {38, 1.6, 3});
            for (const float x : {-12.0f, 12.0f})
                mesh.BevelBox({x, Height / 2, 0}, {5, Height, 2.6}, 0.7f, Shading::Flat);
        });
    }
}

/// Quarter pipes back to back with a box between them.
void DrawSkateRamps(MeshBuilder& mesh, Detail detail)
{
    Outline pipe =
        Outlines::Smoothed(Outline{{8, 0}, {10.5, 0.5}, {12.2, 1.7}, {13, 3.2}}, Sides(detail, 4));
    // Added after smoothing so that the platform's edge and the back wall stay sharp.
    pipe.insert(pipe.end(), {{15, 3.2}, {15, 0}});
    for (const float yaw : {90.0f, -90.0f}) {
        const auto end = mesh.At({}, yaw);
        mesh.Use(Surface::Plaster, yaw > 0 ? Color::Hex(0xe8794a) : Color::Hex(0x3fa7c4))
            .ExtrudeAcross(pipe, -7, 7);
    }
    mesh.Tint(Colors::Concrete);
    Ornaments::HipRoof(mesh, {}, {9, 8}, 0.9f, 2.6f);
}

} // namespace

void Places::MillenniumBridge(Site& site)
{
    const auto span = [&](float south, float north, float foot) {
        Works::Causeway(site, {OnBridge(south), OnBridge(north)}, DeckWidth, foot,
                        Pavements::Footway, 1.15f);
    };
    span(SouthFoot, DeckSouth, Terrain::Plain - 1);
    span(DeckSouth, DeckNorth, DeckLevel - DeckThickness);
    span(DeckNorth, NorthFoot, Terrain::Plain - 1);
    // Six slabs of 130 fill the 780 of level deck exactly. Each is placed by its middle, hence the
    // offset of 65.
    for (float z = DeckSouth; z < DeckNorth; z += 130) {
        site.Draw({OnBridge(z + 65)}, {70, 0, 3}, [](MeshBuilder& mesh, Detail) {
            mesh.Use(Surface::Plaster, Colors::Concrete).Block({-20.4, -2.2, -65}, {20.4, -1, 65});
        });
    }
    Carriageway(site);
    Piers(site);
    site.Add({"MillenniumMPylon", Pylon, {35, 50, 22}, DrawPylon, 1});
    // Collision comes from the same drawing function as the visible pylon, so reshaping one
    // reshapes both.
    site.ShellOf("PylonCollision", Pylon, DrawPylon);
    site.Add({"MillenniumGoldenStays", Pylon, {132, 48}, DrawStays, 1});
    Works::Road(site, Path{{BridgeX, 200}, {BridgeX, SouthFoot}}, RoadWidth, 7);
    Works::Road(site, Path{{BridgeX, NorthFoot}, {BridgeX, 1704}}, RoadWidth, 7);

    site.Then([](SceneObject& root) {
        auto& route = root.CreateChild("MillenniumMainRoadRoute").Add<KabanWalkRoute>();
        // Steps of 15 land on both feet and on both ends of the deck, so the route bends exactly
        // where the ramps do.
        for (float z = SouthFoot; z <= NorthFoot; z += 15)
            route.points.push_back(OnBridge(z));
    });
}

void Places::MillenniumQuay(Site& site)
{
    Parks::Alley(site, Path{{750, 570.54}, {986, 745}, {2330, 745}}, 10, 44);
    site.Claim(LandUse::Park, Convex::Span(1490, 1840, 380, 745));
    // The three paths below stop 18 from this centre, at the rondel's rim. The northern one ends
    // at z 740, the near edge of the 10-wide promenade.
    Parks::Rondel(site, {1650, 430}, 18);
    Parks::Alley(site, Path{{1650, 448}, {1650, 740}}, 7, 40);
    Parks::Alley(site, Path{{1490, 430}, {1632, 430}}, 6, 40);
    Parks::Alley(site, Path{{1668, 430}, {1840, 430}}, 6, 40);
    Furniture::Statue(site, OnGround({1650, 416}));
}

void Places::Uram(Site& site)
{
    // This ground lies partly under the bridge, whose piers here stand at z 630 and 710. The
    // middle mat, z 650 to 690, and the ramps on it fit between them, so moving either the piers
    // or the mat needs a check against the other.
    site.Claim(LandUse::Park, Convex::Span(2330, 2600, 520, 760));
    site.Pave(Convex::Span(2372, 2540, 626, 722), Pavements::Footway);
    for (const float z : {652.0f, 700.0f}) {
        const Path border{{2376, z}, {2404, z}};
        site.Inlay(Convex::Strip(border[0], border[1], 7), {Surface::Lawn, Color::Grey(1), 0});
        Trees::Row(site, border, 7, 0, Tree::Birch);
    }
    Parks::Alley(site, Path{{2330, 745}, {2600, 745}}, 10, 30);
    Works::Walkway(site, Path{{2420, 722}, {2420, 740}}, 8);
    Works::Walkway(site, Path{{2380, 570}, {2380, 626}}, 6);
    const Pavement rubber{Surface::Asphalt, {}, 0};
    site.Inlay(Convex::Disc({2420, 670}, 13, 24), rubber.Tinted(Color::Hex(0xe8a23f)));
    site.Inlay(Convex::Span(2437, 2483, 650, 690), rubber.Tinted(Color::Hex(0x5f9fb5)));
    site.Inlay(Convex::Span(2492, 2532, 640, 700), rubber.Tinted(Color::Hex(0xc76b5a)));
    Playground::Build(site, OnGround({2360, 700}));
    for (const float x : {2384.0f, 2430.0f, 2488.0f, 2534.0f}) {
        Furniture::Lamp(site, OnGround({x, 716}));
        Furniture::Bench(site, OnGround({x - 4, 719}, 180));
    }

    const Spot ramps = OnGround({2460, 670});
    site.Add({"MillenniumUramSports", ramps, {17, 4}, DrawSkateRamps, 2});
    site.ShellOf("SkateRampCollision", ramps, DrawSkateRamps);
    const Spot moreRamps = OnGround({2512, 670}, 90);
    site.Draw(moreRamps, {17, 4}, DrawSkateRamps);
    site.ShellOf("SkateRampCollision", moreRamps, DrawSkateRamps);
}

void Places::GorkyPark(Site& site)
{
    site.Claim(LandUse::Park, Convex::Span(2610, 2950, 335, 760));
    // With a radius of 24 the rondel meets paths ending at z 502 and 550 and at x 2726 and 2774.
    Parks::Rondel(site, {2750, 526}, 24);
    Furniture::Fountain(site, OnGround({2750, 532}), 6);
    Parks::Alley(site, Path{{2750, 335}, {2750, 502}}, 7, 30);
    Parks::Alley(site, Path{{2750, 550}, {2750, 740}}, 7, 30);
    Parks::Alley(site, Path{{2610, 526}, {2726, 526}}, 6, 30);
    Parks::Alley(site, Path{{2774, 526}, {2950, 526}}, 6, 30);
    Parks::Alley(site, Path{{2600, 745}, {2950, 745}}, 10, 30);
    Playground::Build(site, OnGround({2790, 560}));
}

} // namespace Zolvan
