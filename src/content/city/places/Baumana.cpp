/*
 * Lays out a pedestrian street in three sections and the square at its far end. A call for one
 * section paves its line, fills the free lots with houses, hangs garlands, sets furniture, and
 * adds walking routes and the side links listed for it. The square's function runs the last
 * section itself and then adds the bell tower, the street clock and the planting. The tower's
 * position and forecourt are shared, because the street's houses and birches have to keep clear of
 * them.
 */
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/OldStreets.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"
#include "game/population/places/WalkRoutes.h"
#include "game/world/props/CityClockHands.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

using namespace Ornaments;
using OldStreets::HalfWidth;

struct Section {
    std::vector<Vec2> line;
    /// Which of the links start in it.
    std::vector<int> links;
};

// Points are x and z. Neighbouring sections repeat the point where they meet, such as {550,
// -767.35}, so moving one end means moving the other too. Every link from 0 to 5 is listed once; a
// link listed twice would be laid twice.
const std::array<Section, 3> Sections{{
    {{{250, -517.5}, {550, -767.35}}, {0, 5}},
    {{{550, -767.35}, {586.35, -797.63}, {720.57, -916.75}, {850, -1032.2}}, {1, 2, 4}},
    {{{850, -1032.2}, {960.49, -1130.75}, {1004, -1168.3}}, {3}},
}};

constexpr Spot BellTower{{893.96, -14, -1092.95}, 41.7f};
/// No house stands this near the tower along the street, and no tree hides it from there.
constexpr float TowerForecourt = 34;
// Flower beds this near the tower go without their birch.
constexpr float TowerView = 55;
constexpr Spot ClockPost{{1025, -14, -1182}};
constexpr float ClockFaceY = 5.4f;
// Half the edge of the cubic clock case, which spans heights 4.78 to 6.02 around ClockFaceY. The
// case, the dials and the hands are all placed from it.
constexpr float ClockHalfSize = 0.62f;

/// A string of bulbs that sags from one side of the street to the other.
void DrawGarland(MeshBuilder& mesh, Detail detail)
{
    constexpr int Bulbs = 22;
    std::vector<Vec3> wire;
    // Runs to Bulbs inclusive, so 22 gaps give 23 bulbs and both ends of the wire have one.
    for (int i = 0; i <= Bulbs; ++i) {
        const float across = 2.0f * i / Bulbs - 1;
        // A parabola in across, which goes from -1 to 1: the wire is 7.5 high at the sides and 6.2
        // in the middle, where i is 11.
        wire.push_back({across * HalfWidth, 6.2f + 1.3f * across * across, 0});
        mesh.Use(Surface::Lantern, Color::Hex(0xfff0c8))
            .Sphere(wire.back() - Vec3{0, 0.1, 0}, 0.11f, 3);
    }
    if (detail == Detail::Fine)
        mesh.Use(Surface::Matte, Colors::Iron).Tube(wire, {0.015f}, 3);
}

void Furnish(Site& site, std::span<const Vec2> line)
{
    for (const float side : {-1.0f, 1.0f}) {
        const std::vector<Spot> spots = SpotsAlong(line, 9, side * 7.2f);
        // The index also counts spots without room, so a gap does not shift the pattern after it.
        for (size_t i = 0; i < spots.size(); ++i) {
            if (!OldStreets::HasRoom(spots[i]))
                continue;
            // The left side repeats lamp, bench, flower bed, bench. The right side starts two
            // steps later, so index 0 is a lamp on the left and a flower bed on the right.
            switch ((i + (side > 0 ? 2 : 0)) % 4) {
            case 0:
                Furniture::Lamp(site, spots[i]);
                break;
            case 2:
                Furniture::FlowerBed(site, spots[i], 1);
                if (Distance(spots[i].position, BellTower.position) > TowerView)
                    Trees::Plant(site, spots[i].position, Tree::Birch);
                break;
            default:
                Furniture::Bench(site, spots[i].Moved({}, side * -90));
            }
        }
    }
}

// Reads the second point of the arch as half its width to the right of the middle, so the outline
// has to keep that point order. The plate, the iron strip and the straps lie at 0.04, 0.05 and
// 0.06 so that none shares a plane with another.
void DrawGate(MeshBuilder& mesh, const Outline& arch)
{
    const float width = 2 * arch[1].x;
    const float height = std::ranges::max(arch, {}, &Vec2::y).y;
    mesh.Use(Surface::Timber, Colors::OldWood).Plate(arch, {0, 0, 0.04});
    mesh.Use(Surface::Matte, Colors::Iron).Panel({0, height / 2, 0.05}, {0.06, height});
    for (const float side : {-1.0f, 1.0f}) {
        // Centred at 0.29 of the width and 0.42 wide, a strap runs from 0.08 to 0.50 of the width:
        // clear of the middle strip and out to the edge of the gate.
        for (const float y : {0.7f, 3.2f})
            mesh.Panel({side * width * 0.29f, y, 0.06}, {width * 0.42f, 0.14});
        mesh.Box({side * 0.3f, 1.3, 0.12}, {0.06, 0.5, 0.08});
    }
}

// Stacks five tiers, four-sided up to 33 and eight-sided above. The floor variable carries the top
// of one tier to the next, and inside the loop heights count from that floor, so a tier's height
// is its top less the one below: 12, 11, 10, 12 and 8.
void DrawBellTower(MeshBuilder& mesh, Detail detail)
{
    constexpr Color Red = Color::Hex(0xb5513a);
    constexpr Color Light = Color::Hex(0xdc9672);
    struct Tier {
        int sides;
        float apothem, top;
        /// Of the openings on each side.
        int arches;
    };
    float floor = 0;
    for (const Tier tier : {Tier{4, 6, 12, 1}, Tier{4, 5.5f, 23, 3}, Tier{4, 4.8f, 33, 2},
                            Tier{8, 4.2f, 45, 1}, Tier{8, 2.7f, 53, 1}}) {
        const float height = tier.top - floor;
        const auto storey = mesh.At({0, floor, 0});
        // Starts one below the floor, so the walls sink into the tier or the ground beneath and
        // leave no gap.
        mesh.Use(Surface::FloodlitBrick, Red)
            .Prism(RegularPlan(tier.sides, tier.apothem), -1, height);
        mesh.Tint(Light).Prism(RegularPlan(tier.sides, tier.apothem + 0.5f), height - 0.7f, height);
        mesh.Prism(RegularPlan(tier.sides, tier.apothem + 0.2f), height - 1.8f, height - 1.4f);
        OnWalls(mesh, RegularPlan(tier.sides, tier.apothem), [&](float width, int) {
            // One column at a single end of each wall is enough, since the next wall supplies the
            // other corner.
            Column(mesh.Use(Surface::FloodlitBrick, Light), {width / 2, 0, 0}, tier.apothem * 0.09f,
                   height, detail);
            OnBays(mesh, width, width / (tier.sides == 4 ? 3 : 1), [&](float bay, int) {
                const Outline gable = Outlines::PointedArch(bay * 0.8f, bay * 0.75f, 3);
                mesh.Use(Surface::FloodlitBrick, Red);
                const auto crown = mesh.At({0, height, 0});
                // Tint affects what is drawn after it: the gable keeps the red set above, and its
                // archivolt comes out light.
                mesh.Extrude(gable, -0.4f, 0.1f).Tint(Light);
                Archivolt(mesh, gable, {}, 0.2f, 0.25f);
            });
            // The run is one shorter than the wall, which leaves half a unit at either end for the
            // corner columns.
            OnBays(mesh, width - 1, width / tier.arches, [&](float bay, int) {
                const Outline arch =
                    Outlines::RoundArch(bay * 0.5f, height * 0.55f, Sides(detail, 8));
                // Gates stand on the ground, while upper openings start at 0.24 of the storey:
                // 2.64 above the floor in the second tier, which is 11 high.
                const Vec3 foot{0, floor == 0 ? 0 : height * 0.24f, 0};
                if (floor == 0)
                    DrawGate(mesh, arch);
                else
                    mesh.Use(Surface::Matte, Color::Hex(0x3a2c28))
                        .Plate(arch, foot + Vec3{0, 0, 0.04});
                Archivolt(mesh.Use(Surface::FloodlitBrick, Light), arch, foot, bay * 0.1f, 0.3f);
            });
        });
        floor = tier.top;
    }
    // The loop has left floor at 53, so the neck rises to 57, where the onion starts.
    mesh.Use(Surface::FloodlitBrick, Red).Lathe({0, floor, 0}, {{2.4, 0}, {1.5, 2}, {1.5, 4}}, 8);
    Onion(mesh, {0, floor + 4, 0}, 2.2f, Colors::Gold, detail);
}

void DrawClock(MeshBuilder& mesh, Detail detail)
{
    mesh.Use(Surface::FloodlitGlaze, Color::Hex(0x5a4a30));
    mesh.Lathe({}, {{0.9, 0}, {0.8, 0.5}, {0.35, 1.1}, {0.22, 4}, {0.7, 4.7}}, Sides(detail, 12));
    mesh.Box({0, ClockFaceY, 0}, Vec3::One * (2 * ClockHalfSize));
    mesh.Tint(Colors::Gold)
        .Lathe({0, ClockFaceY + ClockHalfSize, 0}, {{0.8, 0}, {0.2, 0.5}, {0, 1.3}}, 8);
    OnWalls(mesh, RegularPlan(4, ClockHalfSize), [&](float, int) {
        mesh.Use(Surface::Glowing, Color::Hex(0xf5edd8))
            .Plate(Outlines::Ellipse({0.54, 0.54}, 20), {0, ClockFaceY, 0.01});
        // A twelve-sided ellipse serves as a list of hour positions, 30 degrees apart.
        for (const Vec2 hour : Outlines::Ellipse({0.46, 0.46}, 12))
            mesh.Tint(Colors::Iron).Panel({hour.x, ClockFaceY + hour.y, 0.02}, {0.05, 0.05});
    });
}

// The hands are objects of their own, not part of the clock's mesh, because CityClockHands needs
// something to turn. Each hand's origin is its pivot, with a short tail below it and the length
// above, so an unturned hand points at twelve.
void AddClockHands(SceneObject& root)
{
    const auto hand = [](SceneObject& face, const char* name, float length) {
        return &Kit::AddModel(face, name, [length](MeshBuilder& mesh) {
                    mesh.Tint(Colors::Iron).Block({-0.022, -0.07, -0.01}, {0.022, length, 0});
                }).Object();
    };
    for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
        // A dial is read from its own -z side.
        const Vec3 middle = ClockPost.Moved({}, yaw)({0, ClockFaceY, -ClockHalfSize - 0.03f});
        // The position goes through ClockPost's own turn but this rotation does not. They agree
        // because ClockPost is given no yaw.
        SceneObject& face = root.CreateChild("ClockFace", middle, Quat::FromYaw(yaw));
        auto& hands = face.Add<CityClockHands>();
        hands.hour = hand(face, "HourHand", 0.28f);
        hands.minute = hand(face, "MinuteHand", 0.43f);
    }
}

} // namespace

// The section has to be 0, 1 or 2, as the index goes unchecked into the array.
void Places::Baumana(Site& site, int section)
{
    const auto& [line, links] = Sections[section];
    Works::Walkway(site, line, 2 * HalfWidth, Pavements::Clinker.Tinted(Color::Hex(0xc79a84)));
    for (const auto& [left, right] : {std::pair{-2.5f, 2.5f}, {-8.3f, -6.1f}, {6.1f, 8.3f}}) {
        const std::vector<Outline> bands = Convex::Ribbon(line, left, right);
        // Pairs a band with the stretch from point i to i + 1, whose direction turns the paving
        // pattern. This relies on Ribbon returning no more bands than the line has stretches.
        for (size_t i = 0; i < bands.size(); ++i)
            site.Inlay(bands[i], Pavements::Square.At(0.01f),
                       Vec3::FromXZ(line[i + 1] - line[i]).Yaw());
    }

    // The plan passed here is the ground around the tower that lots must leave free, with the
    // forecourt reaching 34 along one axis.
    std::vector<Lot> lots = OldStreets::Lots(line, BellTower.Plan(-12, TowerForecourt, -8, 8));
    OldStreets::OpenShops(site, lots);
    for (const auto& [house, spot] : lots)
        house.Build(site, spot);
    for (const Spot& spot : OldStreets::SpotsBetween(lots, line, 19))
        site.Draw(spot, {HalfWidth, 8}, DrawGarland);
    Furnish(site, line);

    for (const float side : {-1.0f, 1.0f}) {
        // Section and side make the name unique, as in BaumanaLane2Left. The lanes run 3.5 from
        // the middle, inside the furniture at 7.2.
        OldStreets::AddRoute<BaumanaRoute>(
            site, fmt::format("BaumanaLane{}{}", section, side < 0 ? "Left" : "Right"),
            OldStreets::RoutePoints(Convex::Offset(line, side * 3.5f), 20));
    }
    for (const int index : links) {
        const auto& link = OldStreets::Links[index];
        Works::Walkway(site, link, OldStreets::LinkWidth, Pavements::Square);
        Furniture::Lamps(site, link, 34, OldStreets::LinkWidth / 2 - 0.4f);
        OldStreets::AddRoute<BaumanaRoute>(site, fmt::format("Link_{}", index),
                                           OldStreets::RoutePoints(link, 20));
    }
}

// Builds section 2 as its first step, so a caller that also asks Baumana for that section would
// get it twice.
void Places::TukaySquare(Site& site)
{
    Baumana(site, 2);
    site.Pave(BellTower.Plan(-28, TowerForecourt + 16, -16, 6), Pavements::Square);
    site.Add({"EpiphanyBellTower", BellTower, {9.5f, 65}, DrawBellTower});
    // The box matches the 12 by 12 base and stops at 33, where the four-sided tiers end.
    site.Building("BellTowerCollision", BellTower, {-6, 0, -6}, {6, 33, 6});

    site.Pave(Convex::Span(995, 1108, -1242, -1158), Pavements::Square);
    // The two discs overlap, so the inner one is lifted higher, 0.012 against 0.004, to show on
    // top.
    site.Inlay(Convex::Disc({1035, -1195}, 20, 32), Pavements::Clinker.At(0.004f));
    site.Inlay(Convex::Disc({1035, -1195}, 7, 8), Pavements::Square.At(0.012f));
    site.Draw(ClockPost, {1, 7.5f}, DrawClock);
    site.Column("Posts", ClockPost.position, 0.8f, 5, 6);
    site.Then(AddClockHands);
    Furniture::Signboard(site, OnGround({1003, -1186}, 131), "ФОНАРНАЯ", 5, 3, Color::Hex(0x2f6b57),
                         "BaumanaLabel");
    for (const Vec2 at : {Vec2{1018, -1228}, Vec2{1056, -1226}})
        Furniture::Fountain(site, OnGround(at), 4.5f);
    for (const Vec2 at : {Vec2{1006, -1203}, Vec2{1062, -1196}, Vec2{1074, -1196},
                          Vec2{1086, -1196}, Vec2{1098, -1196}, Vec2{1072, -1226},
                          Vec2{1084, -1226}, Vec2{1096, -1226}, Vec2{1098, -1178}}) {
        Furniture::FlowerBed(site, OnGround(at), 1.7f);
        Trees::Plant(site, OnGround(at).position, Tree::Linden);
    }
    Furniture::Statue(site, OnGround({1050, -1166}, 180));
    for (const Vec2 at : {Vec2{1000, -1200}, Vec2{1000, -1238}, Vec2{1047, -1208},
                          Vec2{1037, -1170}, Vec2{1095, -1164}, Vec2{1080, -1236}})
        Furniture::Lamp(site, OnGround(at));
    Furniture::Benches(site, std::array<Vec2, 2>{{{1045, -1236}, {1100, -1236}}}, 14, 4);
    // Both terraces follow edges of the square paved above, z -1158 and x 995, and have to move
    // with it.
    Terrace::Build(site, {1024, -1158}, {1100, -1158}, 1);
    Terrace::Build(site, {995, -1240}, {995, -1186}, 1);
}

} // namespace Zolvan
