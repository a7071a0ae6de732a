/*
 * Builds the scooter, the motorcycle and the jet ski under a given root object. Each builder keeps
 * its body mesh in a function-local static, hangs it under the root with a livery's materials,
 * then gives a `Chassis` the figures, the lamps, the rider's pose and any wheels. The bodies are
 * drawn in the root's frame, with y up and the front towards +z; the scooter's fork and handlebar
 * are separate meshes with origins of their own. Whatever is set on the seat or the physics comes
 * after `Chassis::AddTo`, because it is fetched from the root with `Require`.
 */
#include "content/vehicles/SmallCraft.h"

#include "content/kit/Kit.h"
#include "content/vehicles/Chassis.h"
#include "content/vehicles/VehiclePaint.h"
#include "content/vehicles/WheelModel.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/ScooterPresentation.h"
#include "game/characters/vehicles/ScooterWheelMotion.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"

namespace Zolvan {

namespace {

using namespace VehicleTints;

constexpr int Sides[] = {-1, 1};
// The hub is one wheel radius up, so the tyre's lowest point lies at y = 0. The same point places
// both the front wheel and the fork, which keeps them together when it is moved.
constexpr Vec3 ScooterFrontHub{0, ScooterWheelMotion::WheelRadius, 0.52f};
constexpr Vec3 ScooterRearHub{0, ScooterWheelMotion::WheelRadius, -0.55f};
// The stem of the body ends here and the handlebar object is placed here, so the two meet although
// they are different meshes.
constexpr Vec3 ScooterBar{0, 1.33f, 0.33f};
constexpr float MotorcycleWheelRadius = 0.32f;
constexpr Vec3 MotorcycleFrontHub{0, MotorcycleWheelRadius, 0.75f};
constexpr Vec3 MotorcycleRearHub{0, MotorcycleWheelRadius, -0.7f};

void DrawScooter(MeshBuilder& mesh)
{
    const Vec3 neck{0, 0.47f, 0.47f};
    // The painted sleeve stops 0.6 of the way up the stem, at y = 0.47 + 0.6 * 0.86 = 0.986. The
    // thinner chrome rod runs the whole way and shows above it.
    Use(mesh, Finish::Paint)
        .BevelBox({0, 0.225f, -0.06f}, {0.24f, 0.12f, 0.68f}, 0.035f)
        .Tube({{0, 0.22f, 0.24f}, {0, 0.3f, 0.34f}, neck}, {0.04f})
        .Rod(neck - Vec3::Up * 0.08f, Lerp(neck, ScooterBar, 0.6f), 0.032f);
    Use(mesh, Finish::Trim, Rubber).Box({0, 0.288f, -0.07f}, {0.2f, 0.012f, 0.58f});
    Use(mesh, Finish::Chrome, DarkSteel).Rod(neck, ScooterBar, 0.02f);
    // These rods name no finish, so they keep the dark chrome chosen for the stem. A `Use` put in
    // between would recolour them.
    for (const int side : Sides)
        mesh.Rod({side * 0.06f, 0.21f, -0.36f}, ScooterRearHub + Vec3::Right * (side * 0.06f),
                 0.016f, 6);
    // Both beams have an end at z = -0.5, so the strip bends there without a gap.
    Use(mesh, Finish::Accent)
        .Beam({0, 0.26f, -0.38f}, {0, 0.325f, -0.5f}, {0.1f, 0.015f})
        .Beam({0, 0.325f, -0.5f}, {0, 0.3f, -0.68f}, {0.1f, 0.015f});
}

// Drawn around the axle, not in the body's frame, because the object that shows it is placed at
// the front hub. The legs lean back as they rise, by 0.035 over 0.23.
void DrawScooterFork(MeshBuilder& mesh)
{
    for (const int side : Sides)
        Use(mesh, Finish::Chrome, DarkSteel)
            .Rod({side * 0.055f, 0, 0}, {side * 0.045f, 0.23f, -0.035f}, 0.014f, 6);
    Use(mesh, Finish::Accent)
        .BevelBox({0, 0.18f, -0.01f}, {0.1f, 0.025f, 0.24f}, 0.01f)
        .Box({0, 0.235f, -0.037f}, {0.12f, 0.04f, 0.06f});
}

void DrawScooterBar(MeshBuilder& mesh)
{
    Use(mesh, Finish::Chrome, DarkSteel).Rod({-0.3f, 0, -0.02f}, {0.3f, 0, -0.02f}, 0.014f);
    Use(mesh, Finish::Accent).BevelBox({0, 0.01f, 0}, {0.1f, 0.05f, 0.12f}, 0.015f);
    // Each grip is thicker than the bar and runs from 0.2 to 0.32, past the bar's end at 0.3, so
    // it covers the end.
    for (const int side : Sides)
        Use(mesh, Finish::Trim, Rubber)
            .Rod({side * 0.2f, 0, -0.02f}, {side * 0.32f, 0, -0.02f}, 0.02f);
}

void DrawMotorcycle(MeshBuilder& mesh)
{
    const Vec3 head{0, 0.98f, 0.44f};
    Use(mesh, Finish::Paint)
        .Ellipsoid({0, 0.85f, 0.14f}, {0.18f, 0.14f, 0.32f}, 14)
        .Capsule({0, 0.74f, -0.45f}, {0, 0.84f, -0.86f}, 0.13f, 0.06f)
        .Ellipsoid(head + Vec3{0, -0.06f, 0.1f}, {0.14f, 0.14f, 0.13f})
        .Ellipsoid(MotorcycleFrontHub + Vec3{0, 0.31f, -0.02f}, {0.08f, 0.06f, 0.26f});
    Use(mesh, Finish::Trim, Rubber).BevelBox({0, 0.8f, -0.36f}, {0.29f, 0.11f, 0.56f}, 0.05f);
    Use(mesh, Finish::Accent).BevelBox({0, 0.64f, -0.26f}, {0.27f, 0.22f, 0.3f}, 0.05f);
    Use(mesh, Finish::Chrome, DarkSteel).BevelBox({0, 0.38f, 0.02f}, {0.32f, 0.26f, 0.5f}, 0.07f);
    // Each fin is 0.04 higher and 0.008 further forward than the last: y goes from 0.53 to 0.69
    // and z from 0.12 to 0.152.
    for (int fin = 0; fin < 5; ++fin)
        Use(mesh, Finish::Chrome, Steel)
            .Box({0, 0.53f + 0.04f * fin, 0.12f + 0.008f * fin}, {0.3f, 0.018f, 0.24f});
    // The screen narrows from 0.24 at the foot to 0.18 at the top and leans back, from 0.14 in
    // front of the head to 0.03.
    Use(mesh, Finish::Glass)
        .Quad(head + Vec3{-0.12f, 0.03f, 0.14f}, head + Vec3{0.12f, 0.03f, 0.14f},
              head + Vec3{0.09f, 0.24f, 0.03f}, head + Vec3{-0.09f, 0.24f, 0.03f});
    for (const int side : Sides) {
        // Scaling x by -1 mirrors the pass, so the parts below are written for the +x side only.
        // The frame is kept in a local for as long as they are drawn.
        const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
        const Vec3 out = Vec3::Right * 0.095f;
        // The long tube gives one radius for each of its six points, which makes it swell from
        // 0.024 to 0.052 towards the back. The tubes with a single radius keep it all along.
        Use(mesh, Finish::Chrome, Steel)
            .Rod(head + out, MotorcycleFrontHub + out, 0.023f)
            .Tube({head, {0.14f, 1.05f, 0.38f}, {0.33f, 1.07f, 0.28f}}, {0.015f}, 6)
            .Tube({{0.1f, 0.6f, 0.26f},
                   {0.14f, 0.45f, 0.36f},
                   {0.17f, 0.26f, 0.24f},
                   {0.19f, 0.27f, -0.3f},
                   {0.2f, 0.36f, -0.5f},
                   {0.21f, 0.46f, -0.95f}},
                  {0.024f, 0.024f, 0.024f, 0.026f, 0.052f, 0.046f})
            .Rod({0.2f, 1.06f, 0.35f}, {0.27f, 1.22f, 0.36f}, 0.007f, 4);
        Use(mesh, Finish::Trim, Plastic)
            .Tube({head, {0.08f, 0.68f, 0.34f}, {0.09f, 0.3f, 0.3f}}, {0.024f}, 6)
            .Tube({head, {0.1f, 0.72f, -0.12f}, {0.12f, 0.34f, -0.22f}}, {0.028f}, 6)
            .Rod({0.12f, 0.36f, -0.15f}, MotorcycleRearHub + out, 0.028f, 6)
            .Rod({0.27f, 1.065f, 0.31f}, {0.37f, 1.075f, 0.26f}, 0.022f)
            .Rod({0.12f, 0.3f, -0.08f}, {0.3f, 0.3f, -0.08f}, 0.016f, 5)
            .Ellipsoid({0.28f, 1.24f, 0.36f}, {0.06f, 0.04f, 0.015f}, 8);
        Use(mesh, Finish::Trim, Amber)
            .Rod({0.12f, 0.38f, -0.62f}, {0.12f, 0.74f, -0.48f}, 0.028f, 6);
    }
}

void DrawJetSki(MeshBuilder& mesh)
{
    // Along z: the half width, the keel, the gunwale and the top of the deck.
    struct Station {
        float z, half, keel, gunwale, deck;
    };
    // The stations run from stern to bow in rising z, the order in which the rings are lofted. The
    // last is only 0.03 to each side, which all but closes the bow.
    constexpr Station Stations[] = {
        {-1.3f, 0.46f, -0.2f, 0.14f, 0.2f},  {-0.9f, 0.54f, -0.26f, 0.15f, 0.22f},
        {0.1f, 0.56f, -0.28f, 0.17f, 0.25f}, {0.5f, 0.52f, -0.25f, 0.21f, 0.62f},
        {0.9f, 0.42f, -0.15f, 0.26f, 0.56f}, {1.25f, 0.24f, 0.05f, 0.31f, 0.44f},
        {1.45f, 0.03f, 0.3f, 0.35f, 0.37f}};
    std::vector<MeshBuilder::Ring> hull;
    std::vector<MeshBuilder::Ring> deck;
    std::vector<Vec3> rail;
    // At z = 0.1 the chine is -0.28 + 0.4 * 0.45 = -0.1 and the shoulder 0.17 + 0.75 * 0.08 =
    // 0.23. The last field is bound as `top` because `deck` is already the list of rings.
    for (const auto& [z, half, keel, gunwale, top] : Stations) {
        const float chine = Math::Lerp(keel, gunwale, 0.4f);
        const float shoulder = Math::Lerp(gunwale, top, 0.75f);
        hull.push_back({{0, keel, z},
                        {half * 0.8f, chine, z},
                        {half, gunwale, z},
                        {-half, gunwale, z},
                        {-half * 0.8f, chine, z}});
        // The first and last points are the hull's gunwale points, so deck and hull meet without a
        // gap. Every ring has five points and goes round the same way as the hull's; keep the
        // count and order alike at all stations.
        deck.push_back({{half, gunwale, z},
                        {half * 0.6f, shoulder, z},
                        {0, top, z},
                        {-half * 0.6f, shoulder, z},
                        {-half, gunwale, z}});
        // Only the +x edge is collected; the loop at the end draws it twice, once mirrored.
        rail.push_back({half, gunwale, z});
    }
    Use(mesh, Finish::Accent).Loft(hull).BevelBox({0, 0.34f, -0.35f}, {0.4f, 0.36f, 1.45f}, 0.09f);
    Use(mesh, Finish::Paint).Loft(deck).Capsule({0, 0.5f, 0.58f}, {0, 0.84f, 0.3f}, 0.2f, 0.1f);
    Use(mesh, Finish::Trim, Rubber)
        .BevelBox({0, 0.55f, -0.2f}, {0.37f, 0.16f, 0.85f}, 0.07f)
        .BevelBox({0, 0.61f, -0.8f}, {0.37f, 0.2f, 0.48f}, 0.08f)
        .Rod({-0.36f, 0.9f, 0.27f}, {0.36f, 0.9f, 0.27f}, 0.022f);
    for (const int side : Sides) {
        const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
        mesh.Tube(rail, {0.028f}, 6);
    }
}

// Each lamp gets a mesh of its own, since the radii differ from lamp to lamp. The lens is drawn
// around the origin and the object carries the position. The radii are captured by value, so the
// drawing does not depend on the argument.
Renderer& AddLamp(SceneObject& parent, Vec3 place, Vec3 radii, std::shared_ptr<Material> glass)
{
    const auto lens =
        Kit::MakeMesh("Lens", [radii](MeshBuilder& mesh) { mesh.Ellipsoid({}, radii, 10); });
    return Kit::AddMesh(parent, "Lamp", lens, {std::move(glass)}, place);
}

// Gives the wheels back with the front one first. Both share one pair of meshes, drawn from the
// same model.
std::vector<Ref<SceneObject>> AddWheels(SceneObject& root, const WheelModel& model, Vec3 front,
                                        Vec3 rear)
{
    constexpr float FineScreenHeight = 0.04f;
    const auto shape = [&model](const char* name, bool fine) {
        // The model is copied into the drawing function, because the reference is to a temporary
        // of the caller.
        return Kit::MakeMesh(name, [model, fine](MeshBuilder& mesh) { model.Draw(mesh, fine); });
    };
    const std::vector<Kit::Level> levels{{shape("LOD0", true), FineScreenHeight},
                                         {shape("LOD1", false)}};
    std::vector<Ref<SceneObject>> wheels;
    for (const Vec3 hub : {front, rear}) {
        wheels.emplace_back(root.CreateChild("WheelVisual", hub));
        // `WheelModel::Draw` uses only the trim and chrome slots, so the livery's paints never
        // show and a default one will do. The full list is still needed to keep the slot numbers
        // right.
        Kit::SetLevels(*wheels.back(), levels, Livery{}.Materials());
    }
    return wheels;
}

// The seat must already be on the root, so the builders call this after the chassis has been
// added.
void SetCaptions(SceneObject& root, std::string enter, std::string exit)
{
    auto& seat = root.Require<VehicleSeat>();
    seat.enterAction = std::move(enter);
    seat.exitAction = std::move(exit);
}

} // namespace

void BuildScooter(SceneObject& root)
{
    // Made at the first call and shared by every later scooter.
    static const auto body = Kit::MakeMesh("ScooterBody_LOD0", DrawScooter);
    static const auto fork = Kit::MakeMesh("ScooterFork", DrawScooterFork);
    static const auto bar = Kit::MakeMesh("ScooterBar", DrawScooterBar);
    const MaterialList materials = Livery{Color::Hex(0x19b8a6), Color::Hex(0x24282e)}.Materials();
    Kit::AddMesh(root, "Body_LOD0", body, materials);
    // The third part of the rider's pose is measured from the first, the hips: 1.2 + 0.13 = 1.33
    // and -0.08 + 0.39 = 0.31, which is the height and depth of the grips. Move the bar and this
    // has to follow.
    Chassis{
        .vehicleName = "Электросамокат",
        .mass = 100,
        .acceleration = 2.6f,
        .braking = 3.5f,
        .maxSpeedKph = 25,
        .hull = {{-0.25f, 0.22f, -0.68f}, {0.25f, 1.35f, 0.66f}},
        .wheels = AddWheels(root, {ScooterWheelMotion::WheelRadius, 0.07f, 0.6f}, ScooterFrontHub,
                            ScooterRearHub),
        .wheelRadius = ScooterWheelMotion::WheelRadius,
        .headlamps = {AddLamp(root, {0, 1.15f, 0.39f}, {0.035f, 0.035f, 0.03f}, HeadlampGlass())},
        .tailLamps = {AddLamp(root, {0, 0.305f, -0.68f}, {0.04f, 0.018f, 0.02f}, TailLampGlass())},
        .rider = {{0, 1.2f, -0.08f}, 9, {0.265f, 0.13f, 0.39f}, {0.06f, -0.8f, 0}},
    }
        .AddTo(root);
    SetCaptions(root, "Встать на самокат", "Сойти с самоката");

    // The handlebar and the fork are objects of their own so that the presentation can hold each
    // one. This block also reads the seat, so it too must follow the chassis.
    auto& presentation = root.Add<ScooterPresentation>();
    presentation.handlebar = Kit::AddMesh(root, "Handlebar", bar, materials, ScooterBar).Object();
    presentation.frontFork =
        Kit::AddMesh(root, "FrontFork", fork, materials, ScooterFrontHub).Object();
    presentation.rider = root.Require<VehicleSeat>().occupiedVisual;
}

void BuildMotorcycle(SceneObject& root)
{
    static const auto body = Kit::MakeMesh("MotorcycleBody_LOD0", DrawMotorcycle);
    Kit::AddMesh(root, "Body_LOD0", body,
                 Livery{Color::Hex(0xc8261f), Color::Hex(0x24282e)}.Materials());
    // The hull is as long as the wheels reach: 0.75 + 0.32 = 1.07 in front and -0.7 - 0.32 = -1.02
    // behind. Changing a hub or the wheel radius means changing these ends as well. The wheel's
    // fourth value is its number of spokes.
    Chassis{
        .vehicleName = "Мотоцикл Zolvan",
        .mass = 260,
        .acceleration = 6,
        .braking = 6.5f,
        .maxSpeedKph = 95,
        .hull = {{-0.35f, 0.26f, -1.02f}, {0.35f, 1.15f, 1.07f}},
        .wheels = AddWheels(root, {MotorcycleWheelRadius, 0.13f, 0.72f, 9}, MotorcycleFrontHub,
                            MotorcycleRearHub),
        .wheelRadius = MotorcycleWheelRadius,
        .headlamps = {AddLamp(root, {0, 0.91f, 0.64f}, {0.09f, 0.09f, 0.05f}, HeadlampGlass())},
        .tailLamps = {AddLamp(root, {0, 0.85f, -0.91f}, {0.06f, 0.035f, 0.03f}, TailLampGlass())},
        .rider = {{0, 0.93f, -0.3f}, 27, {0.31f, 0.16f, 0.55f}, {0.24f, -0.53f, 0.18f}},
    }
        .AddTo(root);
    SetCaptions(root, "Сесть на мотоцикл", "Слезть с мотоцикла");
}

void BuildJetSki(SceneObject& root)
{
    static const auto body = Kit::MakeMesh("JetSkiBody_LOD0", DrawJetSki);
    Kit::AddMesh(root, "Body_LOD0", body,
                 Livery{Color::Hex(0xf5b91e), Color::Hex(0xf1f3f4)}.Materials());
    // No wheels, acceleration or braking are given, so those stay at the defaults of `Chassis`.
    // The hull's underside is at -0.15, above the drawn keel, which goes down to -0.28.
    Chassis{
        .vehicleName = "Гидроцикл",
        .mass = 350,
        .maxSpeedKph = 60,
        .hull = {{-0.55f, -0.15f, -1.3f}, {0.55f, 0.75f, 1.4f}},
        .headlamps = {AddLamp(root, {0, 0.51f, 1.02f}, {0.12f, 0.035f, 0.07f}, HeadlampGlass())},
        .tailLamps = {AddLamp(root, {0, 0.45f, -1.08f}, {0.1f, 0.03f, 0.02f}, TailLampGlass())},
        .rider = {{0, 0.71f, -0.3f}, 22, {0.3f, 0.21f, 0.53f}, {0.32f, -0.4f, 0.3f}},
    }
        .AddTo(root);
    SetCaptions(root, "Сесть на гидроцикл", "Сойти с гидроцикла");
    root.Require<VehiclePhysics>().watercraft = true;
    // Within reach of a swimmer, whose chest is at the waterline.
    root.Require<VehicleSeat>().interactionPoint->SetLocalPosition({-0.95f, 0.3f, 0});
}

} // namespace Zolvan
