/*
 * Builds the sport courts from one table. Each row becomes two objects at the same position: a
 * networked one that holds the game, and a plain one beside it with the drawn ground, the sign and
 * the board colliders. Football courts also get masts and lamps. Drawing works in the court's own
 * space, x across and z along, and one half is drawn twice, turned round. Boards and masts are
 * laid out by shared functions, so what is seen and what is solid stay together, and the city map
 * reads the same table.
 */
#include "content/economy/places/Courts.h"

#include "content/kit/Kit.h"
#include "engine/net/NetworkObject.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/economy/sport/CourtLighting.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "hud/map/CityMapAtlas.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

// Flat layers are kept apart in height: paving at 0.012, pitch at 0.025, lines at 0.04. Bringing
// two of them level would make them flicker.
constexpr float PitchHeight = 0.025f;
constexpr float LineHeight = 0.04f;
constexpr float BoardHeight = 0.95f;
constexpr float BoardOffset = 0.15f;
constexpr float GateHalfWidth = 2;
constexpr float MastHeight = 9;
constexpr Color Paint = Color::Hex(0xf5f5ee);

// Sizes are halves, measured from the centre at `position`. The `boards` colour also paints the
// basketball pole and the area under the hoop.
struct Court {
    int sport;
    const char* title;
    Vec3 position;
    Vec2 halfSize;
    Color ground;
    Color boards;
};

// A row's index becomes the court's id and part of its objects' names, so inserting or reordering
// rows renumbers the courts.
constexpr std::array<Court, 4> Courts{{
    {Sport::Football,
     "Футбол · Южный квартал",
     {-122, 0, -200},
     {12, 20},
     Color::Hex(0x3f8f4c),
     Color::Hex(0x2d6a8f)},
    {Sport::Puck,
     "Хоккейная коробка",
     {-122, 0, -260},
     {10, 18},
     Color::Hex(0xd3e6ee),
     Color::Hex(0xe9e6dc)},
    {Sport::Hoops,
     "Баскетбол",
     {-122, 0, -315},
     {7.5, 14},
     Color::Hex(0xbf6a45),
     Color::Hex(0x35707a)},
    {Sport::Football,
     "Футбол · Жилой двор",
     {-122, 0, -385},
     {12, 20},
     Color::Hex(0x3f8f4c),
     Color::Hex(0xb5562f)},
}};

/// A stretch of boards, in x and z.
struct Boards {
    // `from` is the end at an opening, `to` the corner of the court.
    Vec2 from;
    Vec2 to;
};

/// Round the pitch, open at the goals and in the middle of both sides.
std::vector<Boards> BoardsOf(const Court& court)
{
    const Vec2 edge = court.halfSize + Vec2::One * BoardOffset;
    // GoalMouth gives half a width in x. The extra 0.2 starts the boards just past the goal post,
    // whose outer side is at 0.18. With 0, as for basketball, the two end boards meet in the
    // middle and close the end.
    const float mouth =
        court.sport == Sport::Hoops ? 0 : CourtBall::GoalMouth(court.sport).x + 0.2f;
    std::vector<Boards> boards;
    for (const Vec2 quarter : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{-1, -1}}) {
        // One corner is described and mirrored by the signs of `quarter`, for eight stretches in
        // all. With a half size of 12 by 20, the side board of {-1, 1} runs from {-12.15, 2} to
        // {-12.15, 20.15}.
        boards.push_back({Vec2{edge.x, GateHalfWidth} * quarter, edge * quarter});
        boards.push_back({Vec2{mouth, edge.y} * quarter, edge * quarter});
    }
    return boards;
}

// Joins neighbouring points and leaves the path open; fewer than two points draw nothing.
void Line(MeshBuilder& mesh, const Outline& path)
{
    for (size_t i = 1; i < path.size(); ++i)
        mesh.Beam(Vec3::FromXZ(path[i - 1], LineHeight), Vec3::FromXZ(path[i], LineHeight),
                  {0.11, 0.004});
}

// Yaw 0 points to +z, 90 to +x and 180 back to the centre of the court. The curve is 24 straight
// pieces, and a span of 360 closes on its own start.
void Arc(MeshBuilder& mesh, Vec2 center, float radius, float fromYaw, float toYaw)
{
    constexpr int Steps = 24;
    Outline path;
    for (int step = 0; step <= Steps; ++step)
        path.push_back(
            center +
            (Quat::FromYaw(Math::Lerp(fromYaw, toYaw, float(step) / Steps)) * Vec3::Forward).XZ() *
                radius);
    Line(mesh, path);
}

void DrawGoal(MeshBuilder& mesh, const Court& court)
{
    // The frame is 0.12 larger than the scoring mouth, so that posts of radius 0.06 stay wholly
    // outside it.
    const Vec2 mouth = CourtBall::GoalMouth(court.sport) + Vec2::One * 0.12f;
    const float depth = mouth.y * 0.6f;
    // Puts the goal line at z 0, with the net running back to +z, away from the pitch.
    const auto onLine = mesh.At({0, 0, court.halfSize.y});
    mesh.Use(Surface::Glossy, court.sport == Sport::Puck ? Color::Hex(0xd23c30) : Paint);
    mesh.Rod({-mouth.x, mouth.y, 0}, {mouth.x, mouth.y, 0}, 0.06f);
    for (const float x : {-mouth.x, mouth.x})
        mesh.Rod({x, 0, 0}, {x, mouth.y, 0}, 0.06f).Rod({x, mouth.y, 0}, {x, 0, depth}, 0.03f);

    constexpr Vec2 Cord{0.014, 0.014};
    mesh.Use(Surface::Matte, Paint);
    for (float x = -mouth.x; x <= mouth.x; x += 0.22f)
        mesh.Beam({x, mouth.y, 0}, {x, 0, depth}, Cord);
    for (float share = 0.1f; share <= 1; share += 0.1f) {
        // A point on the net's slope: at a share of 0.5 it is half as high as the crossbar and
        // half the depth behind it. The side cords below run from the post back to that point.
        const float y = mouth.y * (1 - share);
        const float z = depth * share;
        mesh.Beam({-mouth.x, y, z}, {mouth.x, y, z}, Cord);
        mesh.Beam({-mouth.x, y, 0}, {-mouth.x, y, z}, Cord)
            .Beam({mouth.x, y, 0}, {mouth.x, y, z}, Cord);
    }
}

void DrawHoop(MeshBuilder& mesh, const Court& court)
{
    constexpr float Radius = 0.45f;
    const auto underHoop = mesh.At({0, 0, court.halfSize.y - CourtBall::HoopInset});
    // The ring and net follow HoopHeight, while the pole and backboard have heights of their own
    // and must be changed with it.
    const Vec3 ring = Vec3::Up * CourtBall::HoopHeight;
    mesh.Use(Surface::Metal, court.boards)
        .Tube({{0, 0, 2.1}, {0, 2.7, 2.1}, {0, 3.4, 1.5}, {0, 3.5, 0.6}}, {0.09f});
    mesh.Use(Surface::Glossy, Paint).Box({0, 3.55, 0.58}, {2, 1.25, 0.05});
    // The court lies towards -z here, so the orange square at 0.55 and the white one at 0.54 are
    // stacked in front of the backboard.
    mesh.Tint(Color::Hex(0xe2572b))
        .Torus(ring, Radius, 0.025f, 18)
        .Box({0, 3.35, 0.55}, {0.76, 0.56, 0.01});
    mesh.Tint(Paint).Box({0, 3.35, 0.54}, {0.64, 0.44, 0.01});
    for (int cord = 0; cord < 12; ++cord) {
        // Each of the 12 points on the ring sends two cords down, turned 40 degrees either way, so
        // that they cross into a net that narrows from 0.45 to 0.25.
        for (const float twist : {-40.0f, 40.0f}) {
            mesh.Beam(ring + Quat::FromYaw(30.0f * cord) * Vec3{0, 0, Radius},
                      ring + Quat::FromYaw(30.0f * cord + twist) * Vec3{0, -0.55, 0.25},
                      {0.012, 0.012});
        }
    }
}

/// The half towards +z; the other is the same, turned round.
void DrawHalf(MeshBuilder& mesh, const Court& court)
{
    const float side = court.halfSize.x - 0.3f;
    const float end = court.halfSize.y - 0.05f;
    mesh.Use(Surface::Matte, court.sport == Sport::Puck ? Color::Hex(0xc8463c) : Paint);
    // Starts at the centre and leaves out the stretch from {-side, 0} back to it: the turned half
    // draws that, so the halfway line is painted once.
    Line(mesh, {{0, 0}, {side, 0}, {side, end}, {-side, end}, {-side, 0}});
    Arc(mesh, {}, side / 4, -90, 90);

    if (court.sport == Sport::Football) {
        Line(mesh, {{-7, end}, {-7, end - 6}, {7, end - 6}, {7, end}});
        // Shows just the part of the circle outside the box. The box's line is 1.6 from the centre
        // of a circle of 2.6, which cuts it 52 degrees either side of 180, at 128 and 232.
        Arc(mesh, {0, end - 4.4}, 2.6f, 128, 232);
    } else if (court.sport == Sport::Puck) {
        Arc(mesh, {-side / 2, end - 5}, 2.4f, 0, 360);
        Arc(mesh, {side / 2, end - 5}, 2.4f, 0, 360);
        // The blue stays set for both the line and the crease, so the red circles have to come
        // before it.
        mesh.Tint(Color::Hex(0x3567b5));
        Line(mesh, {{-side, end / 3}, {side, end / 3}});
        Arc(mesh, {0, end}, 2, 90, 270);
    } else {
        Line(mesh, {{-2.4, end}, {-2.4, end - 5.8}, {2.4, end - 5.8}, {2.4, end}});
        Arc(mesh, {0, end - 5.8}, 1.8f, 90, 270);
        Arc(mesh, {0, end - CourtBall::HoopInset}, 6.6f, 77, 283);
        // Its top, at 0.031, lies above the pitch and under the lines.
        mesh.Tint(court.boards).Block({-2.4, 0, end - 5.8}, {2.4, PitchHeight + 0.006, end});
    }
    (court.sport == Sport::Hoops ? DrawHoop : DrawGoal)(mesh, court);
}

// `side` is 1 or -1 and flips both x and z, so the masts stand diagonally opposite: {12.9, 0, 10}
// and {-12.9, 0, -10} on a football court. The drawing, the collider and the lamp all start from
// here.
Vec3 MastFoot(const Court& court, float side)
{
    return {side * (court.halfSize.x + 0.9f), 0, side * court.halfSize.y / 2};
}

void DrawCourt(MeshBuilder& mesh, const Court& court)
{
    const Vec3 half = Vec3::FromXZ(court.halfSize);
    mesh.Use(Surface::Paving, Color::Hex(0xb9b2a4))
        .Floor(Outlines::Rectangle((court.halfSize + Vec2::One * 2.2f) * 2), 0.012f);
    constexpr int Stripes = 14;
    for (int stripe = 0; stripe < Stripes; ++stripe) {
        const float contrast = court.sport == Sport::Football ? 0.9f : 0.98f;
        mesh.Use(Surface::Plaster, court.ground.Shaded(stripe % 2 ? 1 : contrast));
        // Maps the stripe's number to -1..1 along the pitch. On a half length of 20 the first runs
        // from -20 to about -17.1.
        mesh.Block({-half.x, 0, half.z * (2.0f * stripe / Stripes - 1)},
                   {half.x, PitchHeight, half.z * (2.0f * (stripe + 1) / Stripes - 1)});
    }
    for (const float yaw : {0.0f, 180.0f}) {
        const auto turned = mesh.At({}, yaw);
        DrawHalf(mesh, court);
    }

    for (const auto& [from, to] : BoardsOf(court)) {
        const auto rail = [&, from = from, to = to](float y, Vec2 section) {
            mesh.Beam(Vec3::FromXZ(from, y), Vec3::FromXZ(to, y), section);
        };
        mesh.Use(Surface::Glossy, court.boards);
        rail(BoardHeight / 2, {0.08, BoardHeight});
        mesh.Tint(Color::Hex(0xe7bf4a));
        rail(BoardHeight, {0.14, 0.06});
        // Rounds up so that posts are at most 2.5 apart: a stretch of 18.15 gets 8 gaps and 9
        // posts. A stretch must have some length, or the share below divides by zero.
        const int posts = Math::CeilToInt(Distance(from, to) / 2.5f);
        mesh.Use(Surface::Metal, Color::Grey(0.35f));
        for (int post = 0; post <= posts; ++post)
            mesh.Box(Vec3::FromXZ(Lerp(from, to, float(post) / posts), 0.52f), {0.12, 1.04, 0.12});
    }
    // Only the gate on the +x side has an arch; the opening opposite is plain.
    const float x = half.x + BoardOffset;
    mesh.Rod({x, 0, -GateHalfWidth}, {x, 3.5, -GateHalfWidth}, 0.06f)
        .Rod({x, 0, GateHalfWidth}, {x, 3.5, GateHalfWidth}, 0.06f);
    mesh.Use(Surface::Matte, Color::Hex(0x1f3a48))
        .Box({x, 3.25, 0}, {0.14, 0.6, 2 * GateHalfWidth + 0.4});
}

void DrawMasts(MeshBuilder& mesh, const Court& court)
{
    for (const float side : {-1.0f, 1.0f}) {
        // Turns the lamp towards the pitch from either side, and the head below tips it down by 35
        // degrees.
        const auto mast = mesh.At(MastFoot(court, side), -90 * side);
        mesh.Use(Surface::Metal, Color::Grey(0.45f)).Cone({}, 0.14f, MastHeight, 8, 0.07f);
        const auto head = mesh.At({0, MastHeight, 0.1}, Quat::Euler(35, 0, 0));
        mesh.Box({}, {1.5, 0.5, 0.2})
            .Use(Surface::Lantern, Paint)
            .Panel({0, 0, 0.11}, {1.36, 0.38});
    }
}

/// White, with a dark pentagon round each corner of an icosahedron.
void DrawFootball(MeshBuilder& mesh)
{
    constexpr float Golden = 1.618f;
    mesh.Use(Surface::Glossy, Paint).Sphere({}, 0.5f, 20).Tint(Color::Grey(0.1f));
    for (const Vec2 pair :
         {Vec2{1, Golden}, Vec2{-1, Golden}, Vec2{1, -Golden}, Vec2{-1, -Golden}}) {
        // The four sign pairs in three cyclic orders give the 12 corners of an icosahedron.
        for (const Vec3 corner :
             {Vec3{0, pair.x, pair.y}, Vec3{pair.x, pair.y, 0}, Vec3{pair.y, 0, pair.x}}) {
            const auto outward = mesh.At({}, Quat::FromTo(Vec3::Up, corner));
            // A five-sided cap along the corner's direction, from 0.472 to 0.506, so its flat top
            // stands 0.006 proud of the ball's radius of 0.5.
            mesh.Cone({0, 0.472, 0}, 0.175f, 0.034f, 5, 0.06f);
        }
    }
}

void AddFloodlights(SceneObject& root, const Court& court)
{
    // Capturing by reference holds because the court is an element of the constant table, which
    // outlives any drawing.
    Kit::AddModel(root, "Masts", [&court](MeshBuilder& mesh) { DrawMasts(mesh, court); });
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 head = MastFoot(court, side).WithY(MastHeight);
        Kit::AddSolid(root, "MastCollision", head.WithY(MastHeight / 2), {0.28, MastHeight, 0.28});
        // Aims at the middle line of its own half: with the mast at z 10 the target is {0, 0, 8},
        // so the two lamps share the pitch.
        Light& lamp = root.CreateChild("CourtLamp", head,
                                       Quat::LookRotation(Vec3{0, 0, head.z * 0.8f} - head))
                          .Add<Light>();
        lamp.kind = LightKind::Spot;
        lamp.color = Color::Hex(0xfff3dc);
        lamp.range = 45;
        lamp.spotAngle = 125;
    }
    root.Add<CourtLighting>();
}

} // namespace

void AddSportCourts(SceneObject& map)
{
    // One template, made on the first call and handed to every court whatever its sport.
    static const auto football = std::make_shared<ObjectTemplate>(
        "Football", [](SceneObject& root) { Kit::AddModel(root, "FootballModel", DrawFootball); });

    for (int id = 0; id < std::ssize(Courts); ++id) {
        const Court& court = Courts[id];
        SceneObject& root = map.CreateChild(fmt::format("SportCourt{}", id), court.position);
        root.Add<NetworkObject>();
        NetworkSportCourt& game = root.Add<NetworkSportCourt>();
        game.courtId = id;
        game.title = court.title;
        game.sport = court.sport;
        game.halfSize = court.halfSize;
        game.footballTemplate = football;
        game.ballMaterial = court.sport == Sport::Puck
                                ? Materials::Named("Puck", Color::Grey(0.08f))
                                : Materials::Named("Basketball", Color::Hex(0xe0762c));

        // Beside the networked object, where snow and rain can reach it.
        SceneObject& ground = map.CreateChild(fmt::format("SportGround{}", id), court.position);
        Kit::AddModel(ground, "Court", [&court](MeshBuilder& mesh) { DrawCourt(mesh, court); });
        Kit::AddSign(ground, "CourtSign", court.title,
                     {court.halfSize.x + BoardOffset + 0.09, 3.25, 0}, 90, 0.32f);
        for (const auto& [from, to] : BoardsOf(court)) {
            // Abs is needed because mirrored stretches run in negative directions, and a box wants
            // a positive size. This works for boards parallel to an axis: the one from {12.15, 2}
            // to {12.15, 20.15} gives a box 0.1 by 0.95 by 18.25.
            Kit::AddSolid(ground, "CourtBoards", Vec3::FromXZ((from + to) / 2, BoardHeight / 2),
                          Abs(Vec3::FromXZ(to - from)) + Vec3{0.1, BoardHeight, 0.1});
        }
        if (court.sport == Sport::Football)
            AddFloodlights(root, court);
    }
}

std::vector<CityMapPlace> SportCourtPlaces()
{
    std::vector<CityMapPlace> places;
    for (const Court& court : Courts)
        places.push_back(
            {court.title, (court.position + NetworkSportCourt::GateOffset(court.halfSize)).XZ()});
    return places;
}

} // namespace Zolvan
