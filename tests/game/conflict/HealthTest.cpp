/*
 * Follows a hosted player's health from the server calls down to what is stored and drawn. Damage
 * passes through mitigation before it can injure a limb, the limb is chosen by the impact point,
 * and a lost limb knocks the player out whatever health remains. The later tests check that this
 * state survives a new session, that the garment mesh follows it, and that a damage zone hurts a
 * body and not its separate colliders.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Objects.h"
#include "game/conflict/health/DetachedLimb.h"
#include "game/conflict/health/InjuryPresentation.h"
#include "game/conflict/health/NetworkDamageZone.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/session/player/NetworkPlayer.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

using HealthTest = GameTest;

constexpr Vec3 LeftLeg{-0.18, 0.5, 0};

TEST_F(HealthTest, DamageSaturatesAndOnlyRevivalEndsUnconsciousness)
{
    Host();
    NetworkHealth& health = Own<NetworkHealth>();
    int transitions = 0;
    health.LifeStateChanged.Subscribe(*this, [&] { ++transitions; });

    EXPECT_FALSE(health.ApplyDamageOnServer(0));
    EXPECT_FALSE(health.ReviveOnServer());
    EXPECT_EQ(health.MitigatedDamage(INT32_MAX), INT32_MAX);
    EXPECT_TRUE(health.ApplyDamageOnServer(INT32_MAX));
    EXPECT_FALSE(health.HealOnServer(50));
    EXPECT_TRUE(health.ReviveOnServer());
    EXPECT_EQ(health.CurrentHealth(), 30);
    EXPECT_TRUE(health.HealOnServer(INT32_MAX));
    EXPECT_EQ(health.CurrentHealth(), 100);
    // One change for the knockout and one for the revival; refused calls and healing add none.
    EXPECT_EQ(transitions, 2);
}

TEST_F(HealthTest, InjuriesGoByTheDamageThatGetsThrough)
{
    backend.character.cyberware = {.dermis = 3, .activeMask = 1 << 2};
    Host();
    NetworkHealth& health = Own<NetworkHealth>();
    const Vec3 leg = player->Object().PointToWorld(LeftLeg);
    int blow = LimbInjury::FractureDamage;
    // Finds the strongest blow that mitigation still keeps below the fracture threshold, so that
    // one more point of damage breaks the leg.
    while (health.MitigatedDamage(blow + 1) < LimbInjury::FractureDamage)
        ++blow;
    // Fails if the cyberware softened nothing, since the test would then prove nothing about
    // mitigation.
    ASSERT_GT(blow, LimbInjury::FractureDamage);

    health.ApplyImpactOnServer(blow, leg, InjuryCause::Blunt);
    EXPECT_FALSE(health.Injuries().Any());
    health.ApplyImpactOnServer(blow + 1, leg, InjuryCause::Blunt);
    EXPECT_TRUE(health.Injuries().Legs());
    EXPECT_TRUE(health.TreatInjuriesOnServer());
    EXPECT_EQ(health.RecoveryWalkMultiplier(), 0.9f);
}

TEST_F(HealthTest, ALostLimbKnocksOutAndOutlastsAReconnect)
{
    Host();
    // 75 damage alone would leave 25 health; it is the lost leg that knocks the player out.
    Own<NetworkHealth>().ApplyImpactOnServer(75, player->Object().PointToWorld(LeftLeg),
                                             InjuryCause::Vehicle);
    EXPECT_FALSE(Own<NetworkHealth>().IsAlive());
    Leave();
    Host();
    EXPECT_FALSE(Own<NetworkHealth>().IsAlive());
    // The first number marks broken limbs and the second lost ones; 4 is the left leg.
    EXPECT_EQ(Own<NetworkHealth>().Injuries(), (LimbInjury{0, 4}));
}

TEST_F(HealthTest, ASeveredArmFliesOffAndLeavesTheGarment)
{
    Host();
    Place({0, 0.05, -2});
    SceneObject& model = *player->Object().Find("Visual");
    model.GetOrAdd<InjuryPresentation>();
    const auto& garment = model.Find("GarmentLOD0")->Require<SkinRenderer>();
    // Kept to check later that treatment brings back this very mesh object and not an equal copy.
    const std::shared_ptr<Mesh> whole = garment.mesh;
    Step();

    NetworkHealth& health = *player->health;
    health.ApplyImpactOnServer(75, player->Position() + Vec3{0.3, 1.2, 0}, InjuryCause::Vehicle);
    RunFor(0.3);
    EXPECT_LT(garment.mesh->VertexCount(), whole->VertexCount());
    const Vec3 flown = Objects::FindOnly<DetachedLimb>().Position() - player->Position();
    EXPECT_GT(flown.Flat().Length(), 0.5f);

    health.TreatInjuriesOnServer();
    RunFor(8);
    EXPECT_EQ(garment.mesh, whole);
    EXPECT_TRUE(Objects::FindAll<DetachedLimb>().empty());
}

TEST_F(HealthTest, TheZoneCountsABodyOnceAndForgetsOneThatTeleports)
{
    Host();
    const NetworkDamageZone& zone = Objects::FindOnly<NetworkDamageZone>();
    const Bounds hot = zone.Require<BoxCollider>().WorldBounds();
    Place({hot.Center().x, 0.05, hot.max.z + 0.7f});
    EXPECT_EQ(zone.TrackedPlayers(), 0) << "standing beside it is safe";
    Place(zone.Position() + Vec3::Up * 0.05f);
    Await([&] { return Own<NetworkHealth>().CurrentHealth() < 100; });
    // One dose is 25. Counting each collider of the body would have taken more at once.
    EXPECT_EQ(Own<NetworkHealth>().CurrentHealth(), 75);
    EXPECT_GT(zone.TrackedColliders(), zone.TrackedPlayers());

    Place({0, 0.05, 0});
    // Long enough for a zone that still remembered the player to strike again.
    RunFor(2);
    EXPECT_EQ(Own<NetworkHealth>().CurrentHealth(), 75);
    EXPECT_EQ(zone.TrackedPlayers(), 0);
}

} // namespace
} // namespace Zolvan
