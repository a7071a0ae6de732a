/*
 * Fills the city centre with residents, service staff and a clothing stand. AddLivingDistrict and
 * AddServiceStaff each create a Crowd, adjust its floor and disturbable settings, and then add
 * citizens, who take the settings in force at that moment; the order of those lines therefore
 * matters. The lounge combines seated citizens with a fire pit mesh and an ember emitter.
 * AddClothingStand works without a Crowd and gives its single seller a district of its own.
 */
#include "content/kit/Kit.h"
#include "content/people/Cloths.h"
#include "content/population/citizens/Crowd.h"
#include "content/population/citizens/Crowds.h"
#include "engine/net/NetworkObject.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEmitter.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/shared/Layers.h"

namespace Zolvan::Crowds {
namespace {

using enum AmbientActivity;

constexpr float PlazaFloor = 0.06f;
constexpr Vec2 LoungeMiddle{575, 482};
constexpr float LoungeRadius = 1.7f;
// Shared by the chairs in DrawFirePit and the citizens in AddLounge, so a change moves both
// together.
constexpr float LoungerYaws[] = {20, 140, 260};

void AddRiders(Crowd& crowd)
{
    for (int rider = 0; rider < 4; ++rider) {
        // Gives each rider a lane of their own, from 539.2 to 541.75, so a faster one can pass
        // without riding through another.
        const float lane = 539.2f + 0.85f * rider;
        CitizenPlan plan = crowd.Next(Scooter, std::array<Vec2, 2>{{{370, lane}, {620, lane}}});
        // Replaces the walking pace that Next picked; the four riders get 3.4, 3.85, 4.3 and 4.75.
        plan.speed = 3.4f + 0.45f * rider;
        crowd.Add(plan);
    }
}

void DrawFirePit(MeshBuilder& mesh)
{
    mesh.Use(Surface::Metal, Color::Hex(0x3b3633))
        .Lathe({}, {{0.25, 0}, {0.12, 0.2}, {0.5, 0.42}, {0.44, 0.42}}, 14);
    // The glowing disc ends at 0.40, just below the bowl's rim at 0.42, and its radius stays
    // inside the rim's inner edge of 0.44.
    mesh.Use(Surface::Glowing, Color::Hex(0xff8a3c)).Cylinder({0, 0.36, 0}, 0.42f, 0.04f);
    for (const float yaw : LoungerYaws) {
        // The turn comes first and the step back second, so the step follows the turned direction
        // and the chair faces the fire. AddLounge finds the same spot by subtracting the turned
        // forward vector.
        const auto facing = mesh.At({}, yaw);
        const auto chair = mesh.At({0, 0, -LoungeRadius});
        mesh.Use(Surface::Matte, Color::Hex(0x5f8f94))
            .BevelBox({0, 0.24, 0.02}, {0.7, 0.46, 0.62}, 0.08f);
        mesh.BevelBox({0, 0.55, -0.28}, {0.7, 0.9, 0.22}, 0.08f);
    }
}

void AddLounge(Crowd& crowd)
{
    for (const float yaw : LoungerYaws)
        crowd.Standing(
            Lounge, LoungeMiddle - (Quat::FromYaw(yaw) * Vec3::Forward).XZ() * LoungeRadius, yaw);

    SceneObject& district = crowd.District().Object();
    // Uses the crowd's current floor, as the loungers' positions do, so the pit and the people
    // stand at the same height.
    const Vec3 middle = crowd.Ground(LoungeMiddle);
    Kit::AddMesh(district, "FirePit",
                 Kit::MakeMesh("FirePit", Bounds::Around({}, {5, 2, 5}), DrawFirePit),
                 Materials::Palette(), middle);
    // Placed level with the bowl's rim and pitched by -90 degrees, which points the object's
    // forward axis straight up.
    SceneObject& effects =
        district.CreateChild("LoungeEmbers", middle + Vec3::Up * 0.42f, Quat::Euler(-90, 0, 0));
    auto& embers = effects.Add<ParticleEmitter>();
    // The material has to be in place before MainMaterial is used on the next line.
    embers.materials = {Material::Create("Embers", Shaders::Effects)};
    embers.MainMaterial()->SetFloat("_Mode", 4);
    embers.rate = 26;
    embers.radius = 0.25f;
    embers.lifetime = {0.5f, 1};
    embers.speed = {0.4f, 0.8f};
    embers.size = {0.16f, 0.3f};
    embers.growth = 0.2f;
    embers.color = Color::Hex(0xffa040);
    embers.endColor = Color::Hex(0xff4010, 0);
    crowd.District().loungeEffects = effects;
}

void DrawClothesRail(MeshBuilder& mesh)
{
    mesh.Use(Surface::Metal, Color::Hex(0xc9ccd2)).Rod({-0.8, 1.6, 0}, {0.8, 1.6, 0}, 0.018f);
    for (const float x : {-0.8f, 0.8f})
        mesh.Rod({x, 0, 0}, {x, 1.6, 0}, 0.018f).Rod({x, 0.03, -0.25}, {x, 0.03, 0.25}, 0.025f);
    for (int jacket = 0; jacket < 5; ++jacket) {
        // Hangs the jackets 0.3 apart from x = -0.6 to 0.6, inside the posts at 0.8, all turned by
        // the same angle.
        const auto hanger = mesh.At({0.3f * (jacket - 2), 0, 0}, 62);
        mesh.Use(Surface::Metal, Color::Hex(0xc9ccd2)).Rod({0, 1.52, 0}, {0, 1.62, 0}, 0.005f, 4);
        mesh.Use(Surface::Matte,
                 (jacket % 2 == 0 ? Cloths::BurgundyJacket() : Cloths::BaseJacket())->MainColor());
        // The jacket's top is at 1.21 + 0.32 = 1.53, so the hook, which starts at 1.52, leaves no
        // gap.
        mesh.BevelBox({0, 1.21, 0}, {0.38, 0.64, 0.1}, 0.045f);
        for (const float side : {-1.0f, 1.0f})
            mesh.Capsule({0.19f * side, 1.46, 0}, {0.25f * side, 0.98, 0}, 0.05f, 0.04f, 6);
    }
}

} // namespace

void AddLivingDistrict(SceneObject& map)
{
    Crowd crowd(map, "LivingDistrict", 1);
    crowd.floor = PlazaFloor;
    crowd.Walkers(10, Rect::Between({-36, -76}, {-24, -10}));
    crowd.Walkers(10, Rect::Between({24, -78}, {50, -16}));
    crowd.Company({29, -8}, {Talk, Talk});
    crowd.Company({33, -8}, {Talk, Talk});

    // Back to bare terrain height for the areas away from the plaza; it stays so until the
    // stroller below.
    crowd.floor = 0;
    crowd.Walkers(4, Rect::Between({33, -176}, {37, -142}));
    crowd.Walkers(2, Rect::Between({-18, -335}, {-16, -275}));
    // Applies only to the strip from x = -16 to -14; the neighbouring strip over the same length
    // stays disturbable.
    crowd.disturbable = false;
    crowd.Walkers(2, Rect::Between({-16, -335}, {-14, -275}));
    crowd.disturbable = true;
    crowd.Walkers(12, Rect::Between({370, 526}, {530, 529}));
    crowd.Walkers(10, Rect::Between({375, 478}, {525, 515}));

    crowd.disturbable = false;
    AddRiders(crowd);
    crowd.disturbable = true;
    crowd.Standing(Talk, {18, -143}, 90, "TaxiDriver0");
    crowd.Standing(Phone, {29.5, -144}, 90, "TaxiDriver1");
    crowd.disturbable = false;
    AddLounge(crowd);

    crowd.floor = PlazaFloor;
    // Still takes the disturbable = false set before the lounge. Speed is changed between Next and
    // Add, since Add builds the citizen from the finished plan.
    CitizenPlan stroller = crowd.Next(Walk, std::array<Vec2, 2>{{{-5, -34}, {-5, -22}}});
    stroller.speed = 0.4f;
    crowd.Add(stroller);
}

void AddServiceStaff(SceneObject& map)
{
    struct Post {
        const char* name;
        Cloths::Service service;
        Vec2 point;
    };
    constexpr Post Posts[] = {{"StaffFirefighter", Cloths::Service::Rescue, {30, -272}},
                              {"StaffMedic", Cloths::Service::Medic, {30, -280}},
                              {"StaffPolice", Cloths::Service::Police, {30, -288}}};

    Crowd crowd(map, "ServiceStaff", 10);
    crowd.disturbable = false;
    for (const Post& post : Posts) {
        // The route has a single point, which Add uses as the starting position.
        CitizenPlan plan = crowd.Next(Walk, {&post.point, 1});
        // Replaces the whole attire, including the random choice of female made by Next; the other
        // values drawn there remain.
        plan.attire = {post.service == Cloths::Service::Medic, Cloths::Uniform(post.service)};
        crowd.Add(plan, 90, post.name);
    }
}

void AddClothingStand(SceneObject& map)
{
    SceneObject& stand = map.CreateChild("ClothingStand", ClothingStandPoint, Quat::FromYaw(180));
    stand.Add<NetworkObject>();
    stand.Add<ClothingStand>();
    Kit::AddModel(stand, "ClothesRail", DrawClothesRail);
    // Positions here are relative to the stand, which is turned by 180 degrees. The number is
    // given by hand because no Crowd counts it.
    stand.Add<AmbientDistrict>().citizens = {
        AddCitizen(stand, "Seller", {1.4, 0, 0}, -15, {.number = 7, .attire = {.female = true}})};

    SceneObject& pick = stand.CreateChild("PickTrigger", {0, 1, 0});
    pick.SetLayer(Layers::Interactable);
    auto& trigger = pick.Add<BoxCollider>();
    trigger.SetTrigger(true);
    // Centred at height 1, the box spans 0 to 2 and reaches 0.1 beyond the rail's posts on either
    // side.
    trigger.SetSize({1.8, 2, 0.8});
}

} // namespace Zolvan::Crowds
