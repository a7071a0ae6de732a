/*
 * Drives the server side of combat: a plain check of the rule tables, then a hosted player who
 * buys, equips, reloads, shoots, punches and stumbles. HostWith must come first, because it sets
 * the stored balance before hosting and fetches the combat component afterwards. Attacks go
 * straight to the server methods, and their effect is read back from ammo, heat, health, wallet
 * and role. Simulated time passes only when a test asks for it, so the waits between calls are
 * part of each scenario.
 */
#include "content/conflict/CityConflict.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/Objects.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

using enum CombatAction;

class CombatTest : public GameTest {
protected:
    void HostWith(int64_t kopeks)
    {
        // Set before hosting, so that the player starts the session with this balance.
        backend.character.balance = kopeks;
        Host();
        Place({0, 0.05, -2});
        combat = Own<NetworkCombat>();
    }

    void BecomePolice() { ASSERT_TRUE(Own<NetworkCityRole>().SelectOnServer(CityRole::Police)); }

    /// Into the sky, and then waits out the interval.
    bool Fire()
    {
        const bool fired = combat->TryAttackOnServer(Shoot, Vec3::Up);
        // Waiting slightly longer than the interval means that a refusal of the next shot has some
        // other cause, such as heat or a reload.
        RunFor(combat->AttackInterval(Shoot) + 0.03);
        return fired;
    }

    void OpenShop()
    {
        SceneObject& shop = SceneObject::Create("Shop");
        shop.SetPosition(player->Position() + Vec3::Right * 2);
        shop.Add<NetworkObject>();
        shop.Add<WeaponVendor>();
        network->Server().Spawn(shop);
    }

    Ref<NetworkCombat> combat;
};

TEST(CombatRules, WeaponsAndSkillsShapeAMove)
{
    const WeaponSpec& katana = WeaponCatalog::Get(7);
    const WeaponSpec& carbine = WeaponCatalog::Get(6);
    const CombatRules::Prowess strong{
        .strength = 1.125f, .boxingPower = 2, .shootingInterval = 0.5f};

    EXPECT_EQ(CombatRules::With(Punch, katana, {}).damage, 28);
    // A plain punch takes 12 health in the tests below, and 12 * 1.125 * 2 = 27. The carbine adds
    // nothing to it, while the katana above raises the punch to 28.
    EXPECT_EQ(CombatRules::With(Punch, carbine, strong).damage, 27);
    EXPECT_EQ(CombatRules::With(Kick, katana, strong).damage, 22); // 22.5 goes to the even side.
    EXPECT_EQ(CombatRules::With(Shoot, carbine, strong).damage, 32);
    // Shooting skill scales the time between shots, here by 0.5; strength leaves the 32 damage of
    // a bullet alone.
    EXPECT_EQ(CombatRules::With(Shoot, carbine, strong).interval, 0.225f);
    EXPECT_TRUE(CombatRules::Knows(Hook, carbine, 2));
    EXPECT_FALSE(CombatRules::Knows(Uppercut, carbine, 3));
    // A katana in hand rules out the jab even at 10, and a value outside the enum is refused
    // instead of being looked up.
    EXPECT_FALSE(CombatRules::Knows(Jab, katana, 10));
    EXPECT_FALSE(CombatRules::Knows(static_cast<CombatAction>(6), carbine, 10));
}

TEST_F(CombatTest, ThePistolOverheatsOnTheFifthQuickShotAndCools)
{
    HostWith(0);
    // There is nothing to shoot with until the police role brings the pistol.
    EXPECT_FALSE(Fire());
    BecomePolice();
    for (int shot = 0; shot < 5; ++shot)
        EXPECT_TRUE(Fire()) << shot;
    EXPECT_TRUE(combat->Overheated());
    EXPECT_FALSE(Fire());
    // Five shots out of 12 leave 7, so the refused sixth one cost no round.
    EXPECT_EQ(combat->Ammo(), 7);

    Await([&] { return !combat->Overheated(); }, 4);
    // Overheating ends at a heat of about 0.3, not at zero, and firing is possible again from
    // there.
    EXPECT_NEAR(combat->Heat(), 0.3f, 0.01f);
    EXPECT_TRUE(Fire());
}

TEST_F(CombatTest, ASlowServerLosesNoShotOfAHeldAutomaticAndGrantsNoFasterOnes)
{
    frameSeconds = 1.0 / 30;
    HostWith(10'000'000);
    OpenShop();
    ASSERT_TRUE(combat->BuyWeaponOnServer(WeaponCatalog::Automatic));
    RunFor(0.5);
    ASSERT_TRUE(combat->EquipOnServer(WeaponCatalog::Automatic));
    const double interval = combat->AttackInterval(Shoot);

    // Each request is handled in the first frame after it was sent.
    const auto burst = [&](int requests, double spacing) {
        RunFor(1);
        // The extra millisecond keeps due times off the frame boundaries, where rounding would
        // decide which frame handles a request.
        const double start = Clock::Unscaled() + 0.001;
        int made = 0;
        for (int request = 0; request < requests; ++request) {
            // Due times are counted from the start and not from the last handled request, so frame
            // delays do not add up.
            Await([&] { return Clock::Unscaled() >= start + request * spacing; });
            made += combat->TryAttackOnServer(Shoot, Vec3::Up);
        }
        return made;
    };
    // At 30 frames per second 9.0 / 60 is 4.5 frames, so requests are handled 4 and 5 frames apart
    // in turn. The server has to accept the early ones too, or shots of a steady burst would be
    // lost.
    for (const double spacing : {interval, 9.0 / 60}) {
        EXPECT_EQ(burst(20, spacing), 20) << spacing;
        RunFor(1);
        ASSERT_TRUE(combat->BeginReloadOnServer());
        RunFor(combat->ReloadDuration());
    }
    // 91 requests, one a frame, span 90 frames or 3 s. The limit is one shot at once plus one for
    // each whole interval in that time, with a frame of slack.
    EXPECT_LE(burst(91, frameSeconds), 1 + int((3 + frameSeconds) / interval));
}

TEST_F(CombatTest, MagazinesAreRememberedAndAnInterruptedReloadFillsNothing)
{
    HostWith(0);
    BecomePolice();
    // Inventory items and weapons share their numbers: item 6 is equipped below as weapon 6.
    ASSERT_TRUE(Own<NetworkInventory>().TryAddOnServer(6, 1));
    // The pistol's magazine is still full, so there is nothing to reload.
    EXPECT_FALSE(combat->BeginReloadOnServer());
    Fire();

    ASSERT_TRUE(combat->EquipOnServer(6));
    EXPECT_EQ(combat->Ammo(), 16);
    RunFor(0.4);
    ASSERT_TRUE(combat->EquipOnServer(3));
    EXPECT_EQ(combat->Ammo(), 11);

    // The point lies on the right arm in the body's own frame, and 30 blunt damage is enough to
    // break it.
    Own<NetworkHealth>().ApplyImpactOnServer(30, player->Object().PointToWorld({0.22, 1.2, 0}),
                                             InjuryCause::Blunt);
    EXPECT_FALSE(combat->BeginReloadOnServer()) << "with a broken arm";
    Own<NetworkHealth>().TreatInjuriesOnServer();
    ASSERT_TRUE(combat->BeginReloadOnServer());
    EXPECT_FALSE(Fire());
    // Knocks the player out in the middle of the reload. The two seconds that follow would have
    // been enough to finish it, as the 1.9 s at the end show.
    Own<NetworkHealth>().ApplyDamageOnServer(100);
    RunFor(2);
    EXPECT_EQ(combat->Ammo(), 11);

    Own<NetworkHealth>().ReviveOnServer();
    ASSERT_TRUE(combat->BeginReloadOnServer());
    RunFor(1.9);
    EXPECT_EQ(combat->Ammo(), 12);
}

TEST_F(CombatTest, APurchaseThatDoesNotFitIsRefunded)
{
    HostWith(300'000);
    EXPECT_FALSE(combat->BuyWeaponOnServer(4));
    OpenShop();
    EXPECT_TRUE(combat->BuyWeaponOnServer(4));
    // Weapon 4 costs 120'000 of the 300'000. The earlier attempt without a shop nearby took
    // nothing.
    EXPECT_EQ(Own<NetworkWallet>().BalanceKopeks(), 180'000);
    EXPECT_EQ(combat->Equipped(), 0);

    constexpr int Medkit = 1;
    // Fills the inventory until it refuses one more item, which leaves no room for the next
    // weapon.
    while (Own<NetworkInventory>().TryAddOnServer(Medkit, 1)) {
    }
    RunFor(0.5);
    EXPECT_FALSE(combat->BuyWeaponOnServer(9));
    EXPECT_FALSE(combat->OwnsWeapon(9));
    EXPECT_EQ(Own<NetworkWallet>().BalanceKopeks(), 180'000);
}

TEST_F(CombatTest, AVendorSellsThePistolOnceOverTheCounter)
{
    // Without a hero the creator would hold the controls.
    backend.character.profile = {
        .name = "Алсу", .endurance = 3, .strength = 3, .customizationVersion = 1};
    // Enough for two pistols, so the second request cannot fail for lack of money.
    HostWith(WeaponVendor::Price * 2);
    AddWeaponVendors(SceneObject::Create("Map"));
    WeaponVendor& vendor = *Objects::FindFirst<WeaponVendor>();
    network->Server().Spawn(vendor.Object());
    AddGround(vendor.Position());
    Place(vendor.Position() + Vec3::Forward * 1.5f, 180);

    for (int request = 0; request < 2; ++request) {
        player->interactor->RequestInteraction();
        RunFor(0.5);
    }
    EXPECT_EQ(player->interactor->ServerRejectedRequests(), 1);
    EXPECT_TRUE(combat->ReadyToFire());
    EXPECT_EQ(Saved().balance, WeaponVendor::Price);
}

TEST_F(CombatTest, ABlowLandsInAClinchAndOnlyAhead)
{
    HostWith(0);
    // With the motor off it cannot shift the player away from the spot that the bystanders'
    // distances are measured from.
    player->motor->SetEnabled(false);
    const NetworkPlayer& behind = SpawnBystander(player->Position() + Vec3::Back * 0.5f);
    const NetworkPlayer& further = SpawnBystander(player->Position() + Vec3::Forward * 1.5f);
    const NetworkPlayer& ahead = SpawnBystander(player->Position() + Vec3::Forward * 0.5f);
    ASSERT_TRUE(combat->TryAttackOnServer(Punch, Vec3::Forward));
    EXPECT_EQ(ahead.health->CurrentHealth(), 88);
    EXPECT_EQ(behind.health->CurrentHealth(), 100);
    EXPECT_EQ(further.health->CurrentHealth(), 100);
}

TEST_F(CombatTest, ForceIsAssaultUnlessThePoliceUseItOnTheWanted)
{
    HostWith(0);
    BecomePolice();
    NetworkPlayer& outlaw = SpawnBystander(player->Position() + Vec3::Forward * 1.2f);
    const NetworkPlayer& passerBy = SpawnBystander(player->Position() + Vec3::Right * 1.2f);
    outlaw.Require<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Robbery);
    const auto punch = [&](Vec3 direction) {
        // Lets the previous punch's interval run out, so that a refusal is due to the direction
        // alone.
        RunFor(0.5);
        return combat->TryAttackOnServer(Punch, direction);
    };

    // The first direction is longer than a unit vector. The second has length 1, since 0.36 + 0.64
    // = 1, but points too far up for a punch; a shot straight up is allowed.
    EXPECT_FALSE(punch(Vec3::Forward * 1.1f));
    EXPECT_FALSE(punch({0, 0.6, 0.8}));
    // A blow that meets nobody still counts as made.
    EXPECT_TRUE(punch(Vec3::Back));
    EXPECT_TRUE(punch(Vec3::Forward));
    EXPECT_EQ(outlaw.health->CurrentHealth(), 88);
    EXPECT_EQ(Own<NetworkCityRole>().WantedSeconds(), 0);

    EXPECT_TRUE(punch(Vec3::Right));
    EXPECT_EQ(passerBy.health->CurrentHealth(), 88);
    EXPECT_TRUE(Own<NetworkCityRole>().State().Has(GameOffence::Assault));
}

TEST_F(CombatTest, AStumbleStopsFightingAndDoesNotRepeatAtOnce)
{
    HostWith(0);
    ASSERT_TRUE(combat->StumbleOnServer({3, 9, 0}));
    // The height of the push, 9, has no part in the yaw.
    EXPECT_EQ(combat->FallYaw(), 270);
    EXPECT_FALSE(combat->TryAttackOnServer(Punch, Vec3::Forward));
    RunFor(3);
    EXPECT_FALSE(combat->Stumbling());
    // The first stumble is over after 3 s, but another is refused until some time later; 6.1 s
    // after the first it is accepted.
    EXPECT_FALSE(combat->StumbleOnServer(Vec3::Right));
    RunFor(3.1);
    EXPECT_TRUE(combat->StumbleOnServer(Vec3::Right));
}

} // namespace
} // namespace Zolvan
