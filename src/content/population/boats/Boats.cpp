/*
 * Models the river boats and places them in the scene. Hull::Rim supplies the outlines from which
 * hulls, decks and railings are made, and the drawing functions add cabins and fittings on top.
 * AddPleasureBoats registers its boats with one shared RiverBoatTraffic, while AddVessels walks
 * the Fleets table and lets each entry's build function fill a RiverVessel. Parts that move are
 * separate objects listed in movingParts, each modelled around its own turning point.
 */
#include "content/population/boats/Boats.h"

#include "content/kit/Kit.h"
#include "content/people/Humanoid.h"
#include "content/people/sculpt/Curve.h"
#include "engine/render/MeshRenderer.h"
#include "game/population/boats/RiverBoatTraffic.h"
#include "game/population/boats/RiverVessel.h"

namespace Zolvan {
namespace {

constexpr Color White = Color::Hex(0xf5f3ec);
constexpr Color Planks = Color::Hex(0xc49a66);
constexpr Color Windows = Color::Hex(0x3f6478);

/// The origin is at the waterline, and the bow is towards +z.
struct Hull {
    float length;
    float beam;
    // Rim height above the waterline from the stern to the middle; Rim raises the bow end to 1.3
    // times this.
    float freeboard;

    /// Along the deck's edge, grown or shrunk, at a height that rises towards the bow.
    MeshBuilder::Ring Rim(float scale, float height) const
    {
        // Share of the half beam at each position from the stern at -1 to the bow at 1. The bow
        // keeps 0.02 instead of zero, so its two mirrored points stay apart.
        static const Curve<1> fullness{
            {-1, 0.72f}, {-0.4f, 1}, {0.25f, 0.95f}, {0.75f, 0.5f}, {1, 0.02f}};
        MeshBuilder::Ring rim;
        for (int step = 0; step <= 8; ++step) {
            const float along = step / 4.0f - 1;
            // Width shrinks with scale but length only with its square root, so inner rings stay
            // close to the ends: a scale of 0.72 still keeps 0.85 of the length.
            const Vec3 point{scale * beam / 2 * fullness(along),
                             height * (1 + 0.3f * Math::Square(std::max(along, 0.0f))),
                             along * length / 2 * std::sqrt(scale)};
            // Inserting each mirrored pair in the middle of the list keeps the ring in order:
            // after two steps it reads right 0, right 1, left 1, left 0. The result runs up one
            // side to the bow and back down the other, 18 points in all.
            rim.insert(rim.begin() + step, {point, point * Vec3{-1, 1, 1}});
        }
        return rim;
    }

    void Draw(MeshBuilder& mesh, Color paint, Color strake) const
    {
        // The lowest ring lies below the waterline, so the open bottom of the shell is under
        // water.
        mesh.Use(Surface::Glossy, paint)
            .Loft({Rim(0.72f, -0.25f), Rim(0.96f, 0.7f * freeboard)}, Shading::Smooth, false);
        // Starts on the last ring of the shell, so the two meet without a gap, then goes out to
        // the full beam, inwards over the top and down the inside to 0.6 of the freeboard.
        mesh.Tint(strake).Loft({Rim(0.96f, 0.7f * freeboard), Rim(1, freeboard),
                                Rim(0.92f, freeboard), Rim(0.9f, 0.6f * freeboard)},
                               Shading::Flat, false);
        Outline deck;
        // Only x and z are used, so the height passed to Rim doesn't matter.
        for (const Vec3& point : Rim(0.92f, 0))
            deck.push_back(point.XZ());
        // Callers stand cabins by this height: with a freeboard of 1.4 the deck is at 0.868, and
        // the steamer's lower cabin starts at 0.85, slightly sunk into it.
        mesh.Use(Surface::Timber, Planks).Floor(deck, 0.62f * freeboard);
    }
};

/// A deckhouse with a row of windows down each side, under a roof of that colour.
void DrawCabin(MeshBuilder& mesh, Vec3 base, Vec3 size, Color roof)
{
    // Kept in a local so that the shift to base lasts for the whole function; the boxes below are
    // placed relative to the cabin's floor.
    const auto frame = mesh.At(base);
    mesh.Use(Surface::Glossy, White).Box({0, size.y / 2, 0}, size);
    mesh.Tint(roof).BevelBox({0, size.y, 0}, {size.x + 0.7f, 0.18, size.z + 0.9f}, 0.07f);
    // Longer than the cabin by 0.04, so it shows 0.02 beyond the wall at either end as a front and
    // a rear window.
    mesh.Use(Surface::Lantern, Windows)
        .Box({0, size.y * 0.64f, 0}, {size.x * 0.8f, size.y * 0.36f, size.z + 0.04f});
    // One window per 1.3 of length, rounded down, and at least one for a short cabin. A length of
    // 9 gives 6 windows, 1.5 apart; each box passes through the cabin and shows on both sides.
    const int count = std::max(1, static_cast<int>(size.z / 1.3f));
    for (int window = 0; window < count; ++window)
        mesh.Box({0, size.y * 0.64f, size.z * ((window + 0.5f) / count - 0.5f)},
                 {size.x + 0.04f, size.y * 0.36f, 0.9});
}

// Takes the ring by value because it lifts the points in place. The ring must not be empty, and
// its height should equal the hull's freeboard so that the posts stand on the rim.
void DrawRailing(MeshBuilder& mesh, MeshBuilder::Ring rim)
{
    mesh.Use(Surface::Glossy, White);
    for (Vec3& point : rim) {
        mesh.Rod(point, point + Vec3::Up * 0.8f, 0.03f, 4);
        point.y += 0.8f;
    }
    // Repeats the first point so that the handrail closes around the stern.
    rim.push_back(rim.front());
    mesh.Tube(rim, {0.035f}, 4);
}

void DrawPleasureBoat(MeshBuilder& mesh, Color accent)
{
    constexpr Hull Shape{17, 4.4f, 1};
    Shape.Draw(mesh, White, accent);
    DrawRailing(mesh, Shape.Rim(0.96f, 1));
    DrawCabin(mesh, {0, 0.6, -1.4}, {3.1, 2.1, 9}, accent);
    // The lower cabin ends at 0.6 + 2.1 = 2.7 and its roof reaches 2.79, so a base of 2.75 leaves
    // no gap.
    DrawCabin(mesh, {0, 2.75, 1.4}, {2.1, 1.5, 2.2}, White);
    mesh.Use(Surface::Matte, White)
        .Cylinder({0, 1, -8}, 0.03f, 2.6f, 4)
        .Tint(accent)
        .Box({0, 3.25, -8.45}, {0.02, 0.55, 0.9});
}

void BuildRowboat(RiverVessel& vessel, int variant)
{
    SceneObject& visual = *vessel.visual;
    Kit::AddModel(visual, "Hull", [variant](MeshBuilder& mesh) {
        Hull{4.2f, 1.5f, 0.42f}.Draw(mesh, Color::Hex(variant == 0 ? 0x3f8a72 : 0xc9553d), White);
        for (const float z : {-1.4f, 0.2f})
            mesh.Use(Surface::Timber, Planks.Shaded(0.8f)).Box({0, 0.42, z}, {1.25, 0.05, 0.32});
    });
    // Each oar is modelled around its own origin, which sits near the rim at x = 0.74, so turning
    // the object swings the oar about that point. The blade's end is at 0.5 - 0.6 = -0.1, below
    // the waterline. The oar on the negative x side comes first in movingParts.
    for (const float side : {-1.0f, 1.0f}) {
        vessel.movingParts.emplace_back(
            Kit::AddModel(
                visual, "Oar",
                [side](MeshBuilder& mesh) {
                    mesh.Use(Surface::Timber, Planks)
                        .Rod({-0.55f * side, 0.22, 0}, {1.3f * side, -0.45, 0}, 0.025f, 5);
                    mesh.Beam({1.2f * side, -0.41, 0}, {1.7f * side, -0.6, 0}, {0.025, 0.17});
                },
                {0.74f * side, 0.5, -0.2})
                .Object());
    }
    AddSeatedFigure(visual, {0, -0.4, 0.2}, 180, variant, 6);
}

void BuildMotorboat(RiverVessel& vessel, int variant)
{
    SceneObject& visual = *vessel.visual;
    Kit::AddModel(visual, "Hull", [variant](MeshBuilder& mesh) {
        Hull{6.4f, 2.3f, 0.7f}.Draw(mesh, White, Color::Hex(variant == 0 ? 0x2d62b0 : 0xe0832e));
        mesh.Use(Surface::Glossy, White).Ellipsoid({0, 0.66, 1.35}, {0.85, 0.3, 1.4});
        // The motor is centred at z = -3.35, behind the hull's end at -3.2, and the narrow box
        // after it reaches down to -0.25, below the propeller's centre.
        mesh.Tint(Color::Hex(0x8a5a3a))
            .BevelBox({0, 0.7, -1.1}, {1.7, 0.7, 0.25}, 0.08f)
            .Tint(Color::Hex(0x26282d))
            .BevelBox({0, 0.8, -3.35}, {0.45, 0.55, 0.6}, 0.12f);
        mesh.Box({0, 0.2, -3.35}, {0.12, 0.9, 0.2});
        mesh.Use(Surface::Glass, Windows).Beam({0, 0.85, 0.5}, {0, 1.4, 0.15}, {1.7, 0.02});
    });
    // Centred on its own origin, so that turning it about z spins it in place.
    vessel.movingParts.emplace_back(Kit::AddModel(visual, "Propeller",
                                                  [](MeshBuilder& mesh) {
                                                      mesh.Use(Surface::Metal, Color::Hex(0xc9a85c))
                                                          .Box({}, {0.06, 0.36, 0.08})
                                                          .Box({}, {0.06, 0.08, 0.36});
                                                  },
                                                  {0, -0.08, -3.55})
                                        .Object());
    // Passes the opposite variant from the hull's, unlike the rowboat.
    AddSeatedFigure(visual, {0.4, -0.23, -0.8}, 0, 1 - variant, 4);
}

void DrawPaddleWheel(MeshBuilder& mesh)
{
    // Each pass draws two opposite paddles, so five steps of 36 degrees cover half a turn and give
    // ten paddles around the wheel.
    for (int paddle = 0; paddle < 5; ++paddle) {
        const auto turned = mesh.At({}, Quat::Euler(36.0f * paddle, 0, 0));
        mesh.Use(Surface::Matte, Color::Hex(0xc23a32))
            .Box({0, 1.75, 0}, {1.3, 0.6, 0.08})
            .Box({0, -1.75, 0}, {1.3, 0.6, 0.08});
        mesh.Box({-0.6, 0, 0}, {0.08, 3.8, 0.1}).Box({0.6, 0, 0}, {0.08, 3.8, 0.1});
    }
}

void BuildSteamer(RiverVessel& vessel, int variant)
{
    Kit::AddModel(*vessel.visual, "Hull", [variant](MeshBuilder& mesh) {
        constexpr Hull Shape{26, 6, 1.4f};
        const Color accent = Color::Hex(variant == 0 ? 0xc23a32 : 0x2f6b57);
        Shape.Draw(mesh, Color::Hex(0x2b3440), White);
        DrawRailing(mesh, Shape.Rim(0.96f, 1.4f));
        DrawCabin(mesh, {0, 0.85, -2}, {4.4, 2.6, 16}, White);
        DrawCabin(mesh, {0, 3.5, -3}, {3.4, 2.2, 10}, accent);
        DrawCabin(mesh, {0, 3.5, 4.4}, {2.4, 2.5, 2.2}, accent);
        // The funnel stands on the upper cabin's top at 3.5 + 2.2 = 5.7, and its dark cap starts
        // where it ends, at 5.7 + 2.8 = 8.5.
        mesh.Use(Surface::Glossy, Color::Hex(0xe9c56a))
            .Cylinder({0, 5.7, -1}, 0.65f, 2.8f)
            .Tint(Color::Hex(0x222428))
            .Cylinder({0, 8.5, -1}, 0.7f, 0.7f);
        // Covers for the paddle wheels, spanning x from 2.7 to 4.5 on either side. They peak at
        // 3.75, above the wheel's top at 1.4 + 2.05 = 3.45.
        for (const float side : {-1.0f, 1.0f})
            mesh.Tint(White).ExtrudeAcross(
                {{-2.3, 2.1}, {2.3, 2.1}, {1.6, 3.3}, {0, 3.75}, {-1.6, 3.3}}, 3.6f * side - 0.9f,
                3.6f * side + 0.9f);
    });
    // The wheel is 1.3 wide, so at x = 3.7 its inner edge is at 3.05, just clear of the hull's
    // half beam of 3. Its paddles reach down to 1.4 - 2.05 = -0.65.
    for (const float side : {-1.0f, 1.0f})
        vessel.movingParts.emplace_back(
            Kit::AddModel(*vessel.visual, "PaddleWheel", DrawPaddleWheel, {3.7f * side, 1.4, 0})
                .Object());
}

struct Fleet {
    RiverVesselKind kind;
    const char* name;
    // Centre of the kind's course. The entries are 120 apart and the courses reach 40 to either
    // side, which leaves 40 between neighbouring kinds.
    float x;
    float angularSpeed;
    void (*build)(RiverVessel&, int variant);
};

constexpr Fleet Fleets[] = {{RiverVesselKind::Rowboat, "Rowboat", 480, 0.028f, BuildRowboat},
                            {RiverVesselKind::Motorboat, "Motorboat", 600, 0.11f, BuildMotorboat},
                            {RiverVesselKind::Steamer, "Steamer", 720, 0.04f, BuildSteamer}};

} // namespace

void AddPleasureBoats(SceneObject& map)
{
    auto& traffic = map.CreateChild("RiverBoats").Add<RiverBoatTraffic>();
    for (const Color accent :
         {Color::Hex(0x2d62b0), Color::Hex(0xd3483a), Color::Hex(0x2f9c8f), Color::Hex(0xe6a82e)}) {
        // The name uses the count before this boat is added, so numbering starts at 0.
        SceneObject& boat =
            traffic.Object().CreateChild(fmt::format("PleasureBoat{}", traffic.boats.size()));
        traffic.boats.emplace_back(boat);
        // Added in step with boats, so the same index in both lists means the same boat.
        traffic.visuals.emplace_back(Kit::AddModel(boat, "Visual", [accent](MeshBuilder& mesh) {
                                         DrawPleasureBoat(mesh, accent);
                                     }).Object());
    }
}

void AddVessels(SceneObject& chunk)
{
    for (const Fleet& fleet : Fleets) {
        for (const int variant : {0, 1}) {
            auto& vessel =
                chunk.CreateChild(fmt::format("{}{}", fleet.name, variant)).Add<RiverVessel>();
            vessel.kind = fleet.kind;
            vessel.center = {fleet.x, RiverBoatTraffic::WaterHeight, 760};
            vessel.radii = {40, 25};
            vessel.angularSpeed = fleet.angularSpeed;
            // The two variants share centre, radii and speed; a phase of half a turn puts them on
            // opposite sides of the course.
            vessel.phase = Math::Pi * variant;
            // Must be set before build is called, because the build functions dereference it.
            vessel.visual = vessel.Object().CreateChild("Visual");
            fleet.build(vessel, variant);
        }
    }
}

} // namespace Zolvan
