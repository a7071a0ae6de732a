/*
 * Builds the fortress wall from one table of tower positions. The entry point walks along the
 * runs, cuts each stretch between towers into pieces and builds those whose start lies in the
 * requested area, so separate districts can each ask for their part. A piece becomes a curtain,
 * and every third one also gets a tower at its start. Curtains and towers register a drawing and a
 * simpler solid shape from the same spot.
 */
#include "content/city/parts/Ornaments.h"
#include "content/city/places/Places.h"

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr float WallHeight = 6.5f;
constexpr float WallThickness = 2.4f;
constexpr float TowerRadius = 4.6f;
constexpr float TowerHeight = 11.5f;
// Stretches beyond this length get extra towers between their ends.
constexpr float LongestCurtain = 105;
constexpr Color Loophole = Color::Hex(0x4a4640);

/// The towers that the wall runs between, in three runs with a gate after each.
const std::vector<std::vector<Vec2>>& Runs()
{
    // Order matters: neighbours in a run are joined by wall, while nothing joins one run to the
    // next. The very last point is where the gate tower goes.
    static const std::vector<std::vector<Vec2>> runs{
        {{17, -114.3}, {150, -125}},
        {{170, -126.5}, {247.4, -132.7}, {240.5, -100}},
        {{236.2, -80},
         {180.5, 181.7},
         {170.7, 227.6},
         {124.8, 401.3},
         {51.6, 416.7},
         {-64.7, 359.2},
         {-109.8, 227},
         {-108, -104.3},
         {-18, -111.5}}};
    return runs;
}

void DrawCurtain(MeshBuilder& mesh, float length, Detail detail)
{
    const float half = WallThickness / 2;
    {
        // This frame moves nothing. Its block limits the darkening near the ground to the wall's
        // body.
        const auto shaded = mesh.At({});
        mesh.GroundShade(0.92f, WallHeight).Use(Surface::FloodlitStone, Colors::Whitewash);
        // The profile is 0.3 wider at the foot on both sides and starts 1 below the ground, so no
        // gap shows under it.
        mesh.ExtrudeAcross(
            {{-half - 0.3f, -1}, {half + 0.3f, -1}, {half, WallHeight}, {-half, WallHeight}},
            -length / 2, length / 2);
    }
    mesh.Use(Surface::FloodlitStone, Colors::Whitewash)
        .Box({0, WallHeight - 0.5f, 0}, {length, 0.25, WallThickness + 0.3f});
    OnBays(mesh, length, 2.7f, [&](float bay, int i) {
        // Battlements fill 62 percent of a bay, about 1.7 of 2.7, and leave the rest open. They
        // rise from 6.5 to 8, flush with the outer face.
        mesh.Use(Surface::FloodlitStone, Colors::Whitewash)
            .Box({0, WallHeight + 0.75f, half - 0.3f}, {bay * 0.62f, 1.5, 0.6});
        if (detail != Detail::Fine || i % 2)
            return;
        // The face slopes, and at the lower end of the slit it stands 0.094 outside the upper
        // edge, so 0.1 just clears it. The arch on the inner side uses 0.27 because the wall is
        // wider at its foot.
        mesh.Use(Surface::Matte, Loophole).Panel({0, 4.6, half + 0.1f}, {0.25, 0.9});
        const auto inside = mesh.At({0, 0, -half - 0.27f}, 180);
        mesh.Use(Surface::FloodlitStone, Color::Hex(0xd5d0c3))
            .Plate(Outlines::RoundArch(3.2f, 4.4f, 6));
    });
}

void DrawRoundTower(MeshBuilder& mesh, Detail detail)
{
    constexpr float R = TowerRadius;
    constexpr float H = TowerHeight;
    {
        const auto shaded = mesh.At({});
        mesh.GroundShade(0.92f, 8).Use(Surface::FloodlitStone, Colors::Whitewash);
        // Points are radius and height. The shaft narrows upwards, then widens again to carry the
        // top storey, and its foot goes down to -3.
        mesh.Lathe({}, {{R + 0.3f, -3}, {R - 0.2f, H - 3.2f}, {R + 0.3f, H - 2.6f}, {R + 0.3f, H}},
                   Sides(detail, 24));
    }
    mesh.Use(Surface::Timber, Colors::OldWood)
        .Lathe({},
               {{R, H},
                {R + 1.2f, H - 0.2f},
                {R - 0.8f, H + 1.5f},
                {1.2, H + 8},
                {1.2, H + 9.4f},
                {1.8, H + 9.3f},
                {0, H + 12.5f}},
               12, Shading::Flat);
    mesh.Use(Surface::FloodlitGlaze, Colors::Gold).Cone({0, H + 12.2f, 0}, 0.1f, 2, 4);
    OnWalls(mesh, RegularPlan(12, R + 0.3f), [&](float, int side) {
        mesh.Use(Surface::Matte, Loophole).Panel({0, H - 1.1f, 0.02}, {0.8, 1.2});
        // The lower openings are set back by 0.28 because the shaft is narrower there than the
        // storey the frame is built for. They keep the dark surface of the panel above.
        if (side % 2)
            mesh.Plate(Outlines::RoundArch(0.5f, 1.2f, 3), {0, 5, -0.28});
    });
}

/// The gate tower: white tiers that narrow to a spire with a star.
void DrawGateTower(MeshBuilder& mesh, Detail detail)
{
    struct Tier {
        int sides;
        float apothem, top;
    };
    // Each tier starts at the top of the one before, so changing one height moves what follows, up
    // to the spire and the star.
    float floor = -1;
    for (const Tier tier :
         {Tier{4, 5.4f, 12}, Tier{4, 4.4f, 18}, Tier{8, 3.6f, 24}, Tier{8, 2.6f, 29}}) {
        mesh.Use(Surface::FloodlitStone, Colors::Whitewash)
            .Prism(RegularPlan(tier.sides, tier.apothem), floor, tier.top)
            .Prism(RegularPlan(tier.sides, tier.apothem + 0.4f), tier.top - 0.5f, tier.top + 0.3f);
        OnWalls(mesh, RegularPlan(tier.sides, tier.apothem), [&](float width, int) {
            OnBays(mesh, width, 3.4f, [&](float, int) {
                const Outline arch = Outlines::RoundArch(1.1f, 2.6f, Sides(detail, 6));
                // The arches end 1.4 below the tier's top, under the ledge that starts at 0.5
                // below it.
                mesh.Use(Surface::Matte, Loophole).Plate(arch, {0, tier.top - 4, 0.03});
                Archivolt(mesh.Use(Surface::FloodlitStone), arch, {0, tier.top - 4, 0}, 0.25f,
                          0.2f);
            });
        });
        floor = tier.top;
    }
    mesh.Use(Surface::FloodlitStone).Lathe({}, {{2.7, floor}, {0.2, floor + 11}}, 8, Shading::Flat);
    // Ten points starting straight up, with every second one pulled in to 0.42, give five tips,
    // the first pointing upwards.
    Outline star = Outlines::Ellipse({1.3, 1.3}, 10, 90);
    for (size_t i = 0; i < star.size(); ++i)
        star[i] = star[i] * (i % 2 ? 0.42f : 1) + Vec2{0, floor + 11.8f};
    mesh.Use(Surface::FloodlitGlaze, Colors::Gold).Extrude(star, -0.1f, 0.1f);
}

void Tower(Site& site, Vec2 at)
{
    const Spot spot{Vec3::FromXZ(at)};
    // Exact comparison works because the end of a run is passed straight from the table, with no
    // arithmetic on it.
    if (at == Runs().back().back()) {
        site.Draw(spot, {8, 43}, DrawGateTower);
        site.Building("KremlinTowerCollision", spot, {-5.4, 0, -5.4}, {5.4, 18, 5.4});
        return;
    }
    // The three numbers are radius, height and depth below the origin: the eaves reach 5.8, the
    // tip 25.7 and the foot 3 down.
    site.Draw(spot, {6, 26, 3}, DrawRoundTower);
    site.Column("KremlinTowers", spot.position, TowerRadius + 0.1f, TowerHeight, 12);
    site.Claim(LandUse::Building, Convex::Disc(at, TowerRadius, 8));
}

void Curtain(Site& site, Vec2 from, Vec2 to)
{
    const float length = Distance(from, to);
    // Yaw follows the direction of the wall, and the extra 90 degrees lays the local x axis along
    // it.
    const Spot spot{Vec3::FromXZ((from + to) / 2), Vec3::FromXZ(to - from).Yaw() + 90};
    site.Draw(spot, {length / 2 + 1, WallHeight + 2},
              [length](MeshBuilder& mesh, Detail detail) { DrawCurtain(mesh, length, detail); });
    // The mesh function keeps its own copy of the length, but the solid box has straight sides and
    // leaves out the battlements.
    site.Building("KremlinWallCollision", spot, {-length / 2, -1, -1.4},
                  {length / 2, WallHeight, 1.4});
}

} // namespace

void Places::KremlinWall(Site& site, const Rect& area)
{
    constexpr int PiecesPerCurtain = 3;
    for (const std::vector<Vec2>& run : Runs()) {
        for (size_t i = 0; i + 1 < run.size(); ++i) {
            // The count is a multiple of three, so each added tower falls on a piece boundary. The
            // first stretch is 133 long: 133 / 105 gives 1, so there are 6 pieces of about 22,
            // with towers at pieces 0 and 3. A stretch of 47 gets 3 pieces and one tower.
            const int pieces =
                PiecesPerCurtain *
                (1 + static_cast<int>(Distance(run[i], run[i + 1]) / LongestCurtain));
            const auto at = [&](int piece) {
                return Lerp(run[i], run[i + 1], float(piece) / pieces);
            };
            for (int piece = 0; piece < pieces; ++piece) {
                // Testing the start alone gives a piece to a single area as long as the areas do
                // not overlap.
                if (!area.Contains(at(piece)))
                    continue;
                Curtain(site, at(piece), at(piece + 1));
                if (piece % PiecesPerCurtain == 0)
                    Tower(site, at(piece));
            }
        }
        // The loop puts towers at the start of stretches, so the end of the run needs its own.
        if (area.Contains(run.back()))
            Tower(site, run.back());
    }
}

} // namespace Zolvan
