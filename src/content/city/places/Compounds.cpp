/*
 * Builds three fenced or paved compounds: an army base, a prison and a technology park. The base
 * and the prison work from a centre point and give everything as offsets from it, while the park
 * uses world coordinates. In each, the ground is laid before the things that stand on it, since
 * roads, lawns and markings are inlaid over the paving. The helpers draw repeated pieces and
 * usually pair a model with a collision shape of the same size, so a change to one needs the same
 * change in the other.
 */
#include "content/city/parts/Adornments.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Slab.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "game/conflict/justice/CivicLocations.h"

namespace Zolvan {
namespace {

constexpr Color Khaki = Color::Hex(0x7d8762);
constexpr Pavement ParadeGround = Pavements::Sand.Tinted(Color::Hex(0xa5a6a0));

void DrawWatchtower(MeshBuilder& mesh, Detail)
{
    mesh.Use(Surface::Matte, Colors::Iron);
    // Legs lean inwards, from 1.5 times the corner at the ground to the corner itself at 6. The
    // thin posts go on from there to 8.5, where the roof begins.
    for (const Vec2 corner : Outlines::Rectangle({2, 2})) {
        mesh.Rod(Vec3::FromXZ(corner * 1.5f), Vec3::FromXZ(corner, 6), 0.1f, 4);
        mesh.Cylinder(Vec3::FromXZ(corner * 1.3f, 6), 0.06f, 2.5f, 4);
    }
    mesh.Use(Surface::Roof, Khaki).Box({0, 6.5, 0}, {2.9, 1.1, 2.9}).Cone({0, 8.5, 0}, 2.6f, 1, 4);
    // Hangs just under the roof, whose base is at 8.5.
    mesh.Use(Surface::Lantern).Sphere({0, 8.2, 0}, 0.25f, 6);
}

// Puts a tower on each corner of the area. Callers shift the area to choose the side of the fence:
// the base shrinks it by 3 to keep towers inside, the prison grows it by 3 to keep them out of the
// yard.
void Watchtowers(Site& site, const Rect& area)
{
    for (const Vec2 corner : Convex::Of(area)) {
        site.Draw(OnGround(corner), {3, 10}, DrawWatchtower);
        site.Column("Posts", OnGround(corner).position, 1.6f, 7);
    }
}

/// A hut with a window and a name.
void Booth(Site& site, const Spot& spot, const std::string& title, Color accent)
{
    Hall{8, 5, 5, Colors::Concrete, accent}.Build(site, spot, title);
}

/// Asphalt from the gate to the vehicles and the hangar, the drill square, and lawns by the fence.
void BaseGrounds(Site& site, Vec2 base)
{
    constexpr Pavement Lawn{Surface::Lawn, Color::White, 0.02f};
    // Takes both x limits first and then both z limits, all relative to the base.
    const auto span = [base](float x0, float x1, float z0, float z1) {
        return Convex::Span(base.x + x0, base.x + x1, base.y + z0, base.y + z1);
    };
    // The first strip is the gate lane. Its middle is x 18, the same as the gate in ArmyBase, and
    // its width of 12 fits the opening of 14.
    for (const Outline& way :
         {span(12, 24, -40, 2), span(-35, 12, -36, -4), span(-46, -14, -4, 28)})
        site.Inlay(way, Pavements::Asphalt);
    Works::Dashes(site, base + Vec2{18, -40}, base + Vec2{18, 0});

    site.Inlay(span(-8, 36, 2, 26), Pavements::Footway);
    // Three lines across the drill square, at z 6, 14 and 22.
    for (float z = 6; z <= 22; z += 8)
        site.Mark(span(-4, 32, z - 0.08f, z + 0.08f), Colors::RoadPaint);

    for (const Outline& lawn : {span(-53, -38, -38, -17), span(-53, -48, -8, 53),
                                span(38, 53, -38, -14), span(5, 39, 33, 53), span(-11, -5, 30, 53)})
        site.Inlay(lawn, Lawn);
    // These trees have to stay on the lawns above: the spruces at z 46 are on the one from 33 to
    // 53, and the birches are on the two beside the front fence.
    for (const float x : {9.0f, 15.5f, 22.0f, 28.5f, 35.0f})
        Trees::Plant(site, OnGround(base + Vec2{x, 46}).position, Tree::Spruce);
    for (const Vec2 birch : {Vec2{-46, -29}, Vec2{-42, -22}, Vec2{44, -29}, Vec2{47, -20}})
        Trees::Plant(site, OnGround(base + birch).position, Tree::Birch);
}

/// A sentry box, and a ring painted before it where a patrol has to stand.
void Checkpoint(Site& site, const Spot& mark, int number)
{
    constexpr float RingRadius = 2.2f;
    constexpr int Dashes = 12;
    // Twelve straight pieces, 30 degrees apart, stand in for a circle. Each is 0.8 long against a
    // spacing of about 1.15, so the ring looks dashed.
    for (int dash = 0; dash < Dashes; ++dash)
        site.Mark(mark.Moved({}, dash * 360.0f / Dashes)
                      .Plan(-0.4f, 0.4f, RingRadius - 0.1f, RingRadius + 0.1f),
                  Color::Hex(0xf2c230));

    // The box stands 4.5 behind the mark, and its door and name board are on local +z, facing the
    // patrol.
    const Spot box = mark.Moved({0, 0, -4.5});
    site.Draw(box, {1.5f, 3.6f}, [](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Timber, Khaki).Box({0, 1.35, 0}, {1.6, 2.7, 1.6});
        mesh.Use(Surface::Matte, Colors::Iron).Box({0, 1, 0.8}, {0.9, 2, 0.04});
        mesh.Use(Surface::Matte, Colors::Trim).Box({0, 2.35, 0.8}, {1.3, 0.42, 0.04});
        // The turn lasts to the end of the lambda, so anything drawn after the roof would be
        // turned as well.
        const auto turned = mesh.At({}, 45.0f);
        mesh.Use(Surface::Roof, Colors::RoofGreen).Cone({0, 2.7, 0}, 1.45f, 0.7f, 4);
    });
    site.Solid("SentryBoxCollision", box, {0, 1.35, 0}, {1.6, 2.7, 1.6});
    // The name board's front is at 0.82, so the lettering at 0.84 floats just before it.
    site.Sign(box.Moved({0, 2.35, 0.84}), fmt::format("КПП {}", number), 0.3f, Colors::Iron);
}

/// The supplies that trucks carry between the bases.
void Crates(Site& site, const Spot& spot)
{
    site.Draw(spot, {4, 2.5f}, [](MeshBuilder& mesh, Detail) {
        for (int tier = 0; tier < 3; ++tier) {
            for (int crate = 0; crate < 4 - tier; ++crate) {
                // Shifts each tier by half a crate to keep the pile centred: x is -2.25 to 2.25
                // for the four at the bottom, -1.5 to 1.5 for three, and -0.75 and 0.75 for the
                // top two.
                const Vec3 middle{1.5f * crate + 0.75f * tier - 2.25f, 0.4f + 0.8f * tier, 0};
                mesh.Use(Surface::Timber, (crate + tier) % 2 ? Khaki : Colors::Wood)
                    .BevelBox(middle, {1.42, 0.8, 1.6}, 0.04f, Shading::Flat);
            }
        }
    });
    // One box per tier replaces the separate crates, with widths 6, 4.5 and 3 to follow the pile's
    // steps.
    for (int tier = 0; tier < 3; ++tier)
        site.Solid("CrateCollision", spot, {0, 0.4f + 0.8f * tier, 0}, {6 - 1.5f * tier, 0.8, 1.6});
}

/// What a prisoner sees from the cell's mark: a walking track, benches and a shelter.
void ExerciseYard(Site& site, Vec2 prison)
{
    const Rect track = Rect::Between(prison + Vec2{-15, 0}, prison + Vec2{15, 24});
    site.Inlay(Convex::Of(track.Grown(2.5f)), Pavements::CycleLane);
    // Covers the middle of the larger rectangle, so what remains in view is a track 2.5 wide
    // around it. It has to lie higher than the track's surface to do so.
    site.Inlay(Convex::Of(track), Pavements::Square.At(0.026f));
    for (const float x : {-12.0f, -4.0f, 4.0f, 12.0f})
        Furniture::Bench(site, OnGround(prison + Vec2{x, 31}, 180));

    const Spot shelter = OnGround(prison + Vec2{0, 31}, 180);
    site.Draw(shelter, {17, 4}, [](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Roof, Colors::RoofGrey).Box({0, 3.3, 0}, {32, 0.2, 4});
        mesh.Use(Surface::Plaster, Colors::Concrete).Box({0, 1.6, -1.8}, {31, 3.2, 0.3});
    });
    // The wall and the roof are separate solids. A single box around the shelter would shut people
    // out of it.
    site.Solid("ShelterCollision", shelter, {0, 1.6, -1.8}, {31, 3.2, 0.3});
    site.Solid("ShelterCollision", shelter, {0, 3.3, 0}, {32, 0.2, 4});
    site.Sign(shelter.Moved({0, 2.2, -1.62}), "ПРОГУЛОЧНЫЙ ДВОР", 0.9f);
}

/// A paved way from the gate to the yard, with a branch to the lawyers, between lawns.
void PrisonForecourt(Site& site, Vec2 prison)
{
    const auto span = [prison](float x0, float x1, float z0, float z1) {
        return Rect::Between(prison + Vec2{x0, z0}, prison + Vec2{x1, z1});
    };
    // The first way ends at z -18, the yard's front fence. The branches reach the lawyers' booth
    // at x 25 and the hall on the other side.
    for (const Rect& way : {span(-4, 4, -72, -18), span(4, 25, -50, -44), span(-39, -4, -47, -42)})
        site.Inlay(Convex::Of(way), Pavements::Square);
    for (const Rect& lawn : {span(-46, -11, -69, -51), span(11, 46, -69, -55),
                             span(6, 23, -38, -24), span(33, 46, -51, -24)})
        Adornments::Parterre(site, lawn);
}

} // namespace

// The centre comes from the caller, so the same layout can be built in several places. The area is
// not symmetric around it: 40 towards the gate and 55 away from it.
void Places::ArmyBase(Site& site, Vec2 center)
{
    const Rect area = Rect::Between(center + Vec2{-55, -40}, center + Vec2{55, 55});
    const auto at = [&](float x, float z, float yaw = 0) {
        return OnGround(center + Vec2{x, z}, yaw);
    };
    // Enclosure gets the gate as a world x, not as an offset like the other positions here.
    const float gateX = center.x + 18;
    site.Claim(LandUse::Park, Convex::Of(area.Grown(14)));
    site.Pave(Convex::Of(area), ParadeGround);
    BaseGrounds(site, center);
    Works::Enclosure(site, area, Works::Stockade, gateX, 14);
    Watchtowers(site, area.Grown(-3));
    Furniture::Signboard(site, at(18, -41, 180), "ВОИНСКАЯ ЧАСТЬ", 13, 6, Color::Hex(0x4d5a3c));

    Booth(site, at(27, -33, -90), "КПП", Khaki);
    Slab{52, 12, 3, Color::Hex(0xe4dcc4), Khaki, 3}.Build(site, at(43, 16, -90));
    Hall{32, 20, 9, Khaki, Color::Hex(0x4d5a3c), true}.Build(site, at(-30, 28, 180), "АНГАР");
    Furniture::Flagpole(site, at(10, 30), Color::Hex(0xc4483f));
    int number = 0;
    // Checkpoints are offsets from the centre of a base, and their height is ignored. The order of
    // the list gives the numbers, from 1.
    for (const Vec3 mark : CivicLocations::Checkpoints)
        Checkpoint(site, at(mark.x, mark.z, 180), ++number);
    Crates(site, at(30, -22, -90));
    // Four lines, at x -32, -20, -8 and 4, divide the asphalt into three bays of 12.
    for (float x = -32; x <= 4; x += 12)
        site.Mark(at(x, -29).Plan(-0.1f, 0.1f, -6, 6), Colors::RoadPaint);
    for (const Vec2 lamp : {Vec2{9, -37}, Vec2{-48, -4}, Vec2{32, -14}, Vec2{32, 34}, Vec2{-8, 26}})
        Furniture::Lamp(site, at(lamp.x, lamp.y));
}

void Places::Prison(Site& site)
{
    // The whole layout follows this shared location, so moving it moves the prison with it.
    const Vec2 center = CivicLocations::Prison.XZ();
    const auto at = [&](float x, float z, float yaw = 0) {
        return OnGround(center + Vec2{x, z}, yaw);
    };
    const Rect grounds = Rect::Between(center + Vec2{-50, -72}, center + Vec2{50, 52});
    const Rect yard = Rect::Between(center + Vec2{-24, -18}, center + Vec2{24, 39});
    site.Pave(Convex::Of(grounds), ParadeGround);
    site.Inlay(Convex::Of(yard), Pavements::Asphalt);
    // Lawyers come in by the gate, and cars do not. Prisoners who leave by it are brought back.
    constexpr float GateWidth = 2;
    Works::Enclosure(site, yard,
                     {"YardFenceCollision", 4, 4, 0.35f, Colors::Concrete, Colors::Iron}, center.x,
                     GateWidth);
    // Stands 1.5 before the middle of the gate, which leaves room to walk round it but not to
    // drive through.
    Furniture::Bollard(site, at(0, -19.5f));
    Watchtowers(site, yard.Grown(3));
    // The blocks flank the yard from outside. They are turned opposite ways and centred 39 from
    // the middle, while the yard's fence is at 24.
    for (const float side : {-1.0f, 1.0f})
        Slab{44, 13, 4, Color::Hex(0xc9b9a8), Colors::RoofGrey, 9}.Build(
            site, at(side * 39, 10, side * -90));

    Booth(site, at(25, -47, -90), "ЮРИДИЧЕСКОЕ БЮРО", Color::Hex(0x2d527d));
    Hall{30, 14, 7, Colors::Concrete, Colors::RoofGrey}.Build(site, at(-24, -42, 180), "");
    Furniture::Signboard(site, at(0, -67, 180), "ИЗОЛЯТОР 407", 12, 5, Color::Hex(0x3d4750));
    for (const Vec2 lamp : {Vec2{-9, -58}, Vec2{14, -40}, Vec2{-21, 10}, Vec2{21, 20}})
        Furniture::Lamp(site, at(lamp.x, lamp.y));
    PrisonForecourt(site, center);
    ExerciseYard(site, center);
}

void Places::Technopark(Site& site)
{
    site.Claim(LandUse::Park, Convex::Span(5110, 5345, 2415, 2645));
    Parks::Forecourt(site, Rect::Between({5112, 2426}, {5256, 2494}));
    site.Pave(Convex::Span(5112, 5340, 2494, 2634), Pavements::Footway);
    for (const Spot& spot : SpotsAlong(std::array<Vec2, 2>{{{5120, 2470}, {5220, 2470}}}, 12)) {
        Furniture::FlowerBed(site, spot, 1.7f);
        Trees::Plant(site, spot.position, Tree::Birch);
    }
    // The first point is repeated at the end to close the loop. It lies in the middle of a side,
    // so the ends meet on a straight stretch and not at a corner.
    const std::vector<Vec2> loop{{5260, 2500}, {5320, 2500}, {5320, 2620},
                                 {5200, 2620}, {5200, 2500}, {5260, 2500}};
    Works::Road(site, loop, 6);
    Furniture::Lamps(site, loop, 40, 8);

    Hall{62, 44, 13, Colors::Trim, Color::Hex(0x2a8fb0)}.Build(site, OnGround({5152, 2498}, 180),
                                                               "ТЕХНОПАРК");
    Hall{76, 70, 18, Color::Hex(0xcfd8de), Color::Hex(0x6a55b8)}.Build(
        site, OnGround({5262, 2526}, 180), "ЛАБОРАТОРИЯ РОБОТОВ");
}

} // namespace Zolvan
