/*
 * Disturbs citizens on a hosted server by blows, provocation, collisions and cars, and follows
 * their moods until they are calm again. Tests place citizens relative to Field, where the player
 * also stands, and read the outcome from the actor's state. Moods has to be called right after the
 * disturbance, because it records from the present mood onwards. Near the end, one test feeds
 * frames to a client by hand to check its smoothing, and the last two deal with vehicles.
 */
#include "content/people/CitizenProps.h"
#include "content/people/Citizens.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Walker.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/population/simulation/VehicleImpacts.h"
#include "support/Obstacles.h"
#include "support/game/DrivingTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using enum NpcMood;
using testing::ElementsAre;

// Lies 300 away from the origin, which is inside the peace zone, where no citizen may go on
// fighting.
constexpr Vec3 Field{0, 0, -300};

class Disturbances : public GameTest {
protected:
    // The ground is centred 1 below Field and is 2 high, so its top is level with Field, and it
    // reaches 100 in each direction. `combat` belongs to the player and can be fetched only after
    // Host.
    Disturbances()
    {
        AddBox(Field + Vec3::Down, {200, 2, 200});
        Host();
        Place(Field);
        combat = Own<NetworkCombat>();
    }

    // The starting spot becomes the first point of the route, so without `onward` the citizen has
    // nowhere to walk and stays put. Numbers are counted from 1 through the district's list, which
    // keeps the ids distinct.
    NpcActor& Citizen(Vec3 offset, bool bold = false, std::vector<Vec3> onward = {})
    {
        onward.insert(onward.begin(), Field + offset);
        const CitizenPlan plan{.number = int(district.citizens.size()) + 1,
                               .route = onward,
                               .disturbable = true,
                               .bold = bold};
        district.citizens.emplace_back(
            AddCitizen(district.Object(), "Citizen", Field + offset, 180, plan));
        return district.citizens.back()->Require<NpcActor>();
    }

    /// Every mood from now until it is calm again.
    std::vector<NpcMood> Moods(const NpcActor& citizen)
    {
        // Starts with the current mood and adds one whenever it differs from the last. The mood is
        // noted before the check for activity, so the closing Calm is included.
        std::vector<NpcMood> moods{citizen.State().mood};
        Await(
            [&] {
                if (citizen.State().mood != moods.back())
                    moods.push_back(citizen.State().mood);
                return !citizen.Active();
            },
            60);
        return moods;
    }

    /// For two seconds, or until the citizen is disturbed.
    void WalkInto(const NpcActor& citizen, float speed)
    {
        // At speed 2 the 120 frames cover 4, and at speed 4 they cover 8, so either way the player
        // reaches a citizen 3 ahead.
        for (int frame = 0; frame < 120 && !citizen.Active(); ++frame) {
            player->characterController->Move(Vec3::Forward * (speed * frameSeconds));
            Step();
        }
    }

    // Made by the fixture and not by the session, so its citizens are still there after Leave and
    // Host.
    AmbientDistrict& district = SceneObject::Create("District").Add<AmbientDistrict>();
    Ref<NetworkCombat> combat;
};

TEST_F(Disturbances, OneWhoIsKnockedOutGetsUpFleesAndWalksHome)
{
    NpcActor& citizen = Citizen({0, 0, 2});
    // A blow of 100 knocks the citizen out, and while it is down even a blow of 1 is refused.
    ASSERT_TRUE(NpcSimulation::Hit(citizen, *combat, 100, Vec3::Forward, false));
    EXPECT_FALSE(NpcSimulation::Hit(citizen, *combat, 1, {}, false));
    EXPECT_THAT(Moods(citizen), ElementsAre(Down, Recovering, Fleeing, Returning, Calm));
    EXPECT_LT(Distance(citizen.State().position, Field + Vec3{0, 0, 2}), 0.35f);
    // Being calm is decided by the simulation, and the figure gets two more frames to follow and
    // stand upright.
    Step(2);
    EXPECT_GT(citizen.Rig()->visual->Up().y, 0.99f);
}

TEST_F(Disturbances, AMusicianPlaysOnOnlyWhenCalmAgain)
{
    NpcActor& citizen = Citizen({0, 0, 2});
    CitizenProps::AddGuitar(*citizen.Rig()->visual);
    Audience::SetSpectator(Field);
    const Ref<AudioSource> music = citizen.Rig()->visual->Get<AudioSource>();
    // A frame is run before the volume is read, as the music reacts to the mood only when it is
    // updated.
    const auto plays = [&] {
        Step();
        return music->volume > 0;
    };
    EXPECT_TRUE(plays());
    ASSERT_TRUE(NpcSimulation::Provoke(*combat, citizen.stableId));
    EXPECT_FALSE(plays());
    Moods(citizen);
    EXPECT_TRUE(plays());
    // The spectator is set through a static call and is not tied to this scene, so it is put back
    // for the tests that follow.
    Audience::SetSpectator({});
}

TEST_F(Disturbances, ABoldOneFightsBackUntilItsTimeIsUp)
{
    // At 3.4 the citizen is just near enough to be provoked; the test below shows 3.6 to be too
    // far. In 2.9 seconds its blows take the player from 100 to 86.
    NpcActor& citizen = Citizen({0, 0, 3.4}, true);
    ASSERT_TRUE(NpcSimulation::Provoke(*combat, citizen.stableId));
    RunFor(2.9);
    EXPECT_EQ(player->health->CurrentHealth(), 86);
    // Moves the player 40 away, so the anger has to run out and the citizen has to walk home
    // without having caught anyone.
    Place(Field + Vec3::Back * 40);
    EXPECT_THAT(Moods(citizen), ElementsAre(Angry, Returning, Calm));

    Place(Field);
    ASSERT_TRUE(NpcSimulation::Provoke(*combat, citizen.stableId));
    KremlinPeaceZone::LiftWhileAlive(Tracked()); // Only the starter room had it lifted.
    Place({});
    EXPECT_NE(citizen.State().mood, Angry) << "It chased into the peace zone";
}

TEST_F(Disturbances, ProvocationNeedsAKnownCitizenNearbyAndInSight)
{
    // This wall stands between the player and the citizen at x 2. That one is well within reach,
    // so only the blocked view can be the reason for its refusal.
    AddBox(Field + Vec3{1, 1, 0}, {0.2, 2, 1});
    EXPECT_FALSE(NpcSimulation::Provoke(*combat, 999));
    EXPECT_FALSE(NpcSimulation::Provoke(*combat, Citizen({0, 0, 3.6}).stableId));
    EXPECT_FALSE(NpcSimulation::Provoke(*combat, Citizen({2, 0, 0}).stableId));
}

TEST_F(Disturbances, OnlySoManyAreSimulatedAtOnce)
{
    // Runs one past the limit on purpose: the blows count up to the maximum, and the last one, on
    // a fresh citizen, must be refused.
    for (size_t count = 0; count <= NpcSimulation::MaximumDisturbed; ++count)
        EXPECT_EQ(NpcSimulation::Hit(Citizen({count, 0, 5}), *combat, 1, {}, false),
                  count < NpcSimulation::MaximumDisturbed);
}

TEST_F(Disturbances, ARunnerKnocksACitizenOverAndAWalkerDoesNot)
{
    NpcActor& citizen = Citizen({0, 0, 3});
    WalkInto(citizen, 2);
    EXPECT_FALSE(citizen.Active());

    // Back to the start, so the second approach covers the same 3 and differs only in speed. Being
    // run over leads from Recovering straight to Returning, without the flight that follows a
    // knockout blow.
    Place(Field);
    WalkInto(citizen, 4);
    EXPECT_TRUE(combat->Stumbling());
    EXPECT_THAT(Moods(citizen), ElementsAre(Down, Recovering, Returning, Calm));
}

TEST_F(Disturbances, ACitizenWaitsForAPlayerInItsWay)
{
    // The route leads from 4 ahead to 4 behind, straight through the player's place. The citizen
    // must still be yielding two seconds after it stopped, and go on once the way is free.
    NpcActor& citizen = Citizen({0, 0, 4}, false, {Field + Vec3::Back * 4});
    Await([&] { return citizen.Active(); }, 30);
    RunFor(2);
    EXPECT_EQ(citizen.State().mood, Yielding);
    Place(Field + Vec3::Right * 5);
    EXPECT_THAT(Moods(citizen), ElementsAre(Returning, Calm));
}

TEST_F(Disturbances, AThrownCitizenThatNeverLandsIsPutBack)
{
    // Stands 1 short of the edge of the ground, so the throw carries it over. After 2 seconds it
    // is more than 5 below, and by 3.5 it must be back where it began.
    NpcActor& citizen = Citizen({0, 0, 99});
    ASSERT_TRUE(NpcSimulation::Hit(citizen, *combat, 10, Vec3::Forward * 20, true));
    RunFor(2);
    EXPECT_LT(citizen.State().position.y, -5);
    RunFor(1.5);
    EXPECT_LT(Distance(citizen.State().position, Field + Vec3{0, 0, 99}), 0.1f);
}

TEST_F(Disturbances, ARunnerAndThePlayerInTheWayBothStumble)
{
    const NetworkCombat& other = SpawnBystander(Field + Vec3::Forward * 3).Require<NetworkCombat>();
    Await([&] {
        // The step is part of the condition, so the player runs on at 4 with each check until the
        // collision.
        player->characterController->Move(Vec3::Forward * (4 * frameSeconds));
        return combat->Stumbling();
    });
    EXPECT_TRUE(other.Stumbling());
}

TEST_F(Disturbances, AFleeingCitizenKeepsItsPaceAfterSixtyDaysAndBesideTwoPlayers)
{
    // Sixty days are 5,184,000 seconds, a size at which a float can tell apart only half seconds,
    // so movement timed that way would jerk or stall. Fleeing for 2 seconds must still cover about
    // 5, and the second player nearby must not change that.
    Clock::Advance(60 * 86'400);
    SpawnBystander(Field + Vec3::Right * 20);
    NpcActor& citizen = Citizen({0, 0, 2});
    ASSERT_TRUE(NpcSimulation::Hit(citizen, *combat, 1, {}, false));
    RunFor(2);
    EXPECT_NEAR(Distance(citizen.State().position, Field + Vec3{0, 0, 2}), 5, 0.3);
}

TEST_F(Disturbances, NoFightOutlastsItsServer)
{
    NpcActor& citizen = Citizen({0, 0, 2});
    ASSERT_TRUE(NpcSimulation::Hit(citizen, *combat, 100, {}, false));
    // The citizen is left in the middle of its disturbance when the session ends. It survives in
    // the scene, and the next server must find it undisturbed.
    Leave();
    Host();
    EXPECT_FALSE(citizen.Active());
}

/// A client gets five frames a second, some of them a little late.
TEST_F(GameTest, ACitizenWhoseFramesArriveWalksEvenlyAndGlidesNowhere)
{
    constexpr float Speed = 2.5f;
    const auto& citizen = AddCitizen(SceneObject::Create("Street"), "Citizen", {}, 0,
                                     {.number = 1, .disturbable = true})
                              .Require<NpcActor>();
    const auto report = [&](Vec3 position) {
        const NpcFrame frame{
            .id = 1, .mood = Fleeing, .position = position, .velocity = Vec3::Forward * Speed};
        NpcSimulation::Receive({&frame, 1});
    };

    const Vec3 farOff = Vec3::Right * 50;
    // The first report lies 50 away from where the citizen was built. It must appear there within
    // one frame, as gliding across the gap would show a walk that never took place.
    report(farOff);
    Step();
    EXPECT_LT(Distance(citizen.Position(), farOff), 0.5f);

    for (int count = 1; count < 12; ++count) {
        report(farOff + Vec3::Forward * (Speed * 0.2f * float(count)));
        // Reports are 0.2 seconds of walking apart, which is 12 frames, but arrive after 11 and 13
        // in turn. Each moves the target by 2.5 × 0.2 = 0.5, and the pace shown must stay between
        // 2 and 3 despite the uneven gaps.
        for (int frame = count % 2 ? 11 : 13; frame > 0; --frame) {
            const Vec3 before = citizen.Position();
            Step();
            // The first four reports are left for the smoothing to settle.
            if (count > 4)
                EXPECT_NEAR(Distance(citizen.Position(), before) / frameSeconds, Speed, 0.5f);
        }
    }
}

using VehicleImpact = DrivingTest;

TEST_F(VehicleImpact, ACarThrowsACitizenAndHurtsAPlayerOnce)
{
    // The citizen stands 8 ahead and the bystander 12, slightly to the side, so the accelerating
    // car meets them one after the other.
    Park(VehicleTemplates::Sedan);
    const auto& citizen = AddCitizen(SceneObject::Create("Street"), "Citizen",
                                     Field + Vec3{0, 0, 8}, 0, {.number = 1, .disturbable = true})
                              .Require<NpcActor>();
    const NetworkPlayer& bystander = SpawnBystander(Field + Vec3{0.3, 0, 12});
    ASSERT_TRUE(TryEnter());
    Drive({.Throttle = 1});

    Await([&] { return citizen.Down(); });
    // The simulation may already have stepped in the frame of the blow, and gravity with it.
    EXPECT_GT(citizen.State().impulse.y, 1);
    EXPECT_GT(citizen.State().impulse.z, 1);

    Await([&] { return bystander.health->CurrentHealth() < 100; });
    const int hurt = bystander.health->CurrentHealth();
    // The car is still among them during these 0.8 seconds, and the same bystander may not be hurt
    // again. The driver keeps full health throughout.
    RunFor(0.8);
    EXPECT_EQ(bystander.health->CurrentHealth(), hurt);
    EXPECT_EQ(player->health->CurrentHealth(), 100);
    // The upward impulse drops to zero on landing. By then the citizen must be more than 1 beyond
    // the spot where it was hit.
    EXPECT_TRUE(RunUntil([&] { return citizen.State().impulse.y == 0; }, 2));
    EXPECT_GT(citizen.Position().z, Field.z + 9);
}

TEST(VehicleImpacts, DamageGrowsWithSpeed)
{
    // The first three pairs fit 8 × (speed - 1): 8, 32 and 72. At 30 that would be 232, so the
    // damage is capped at 100, a full health.
    for (const auto& [speed, damage] : {Vec2{2, 8}, {5, 32}, {10, 72}, {30, 100}})
        EXPECT_EQ(VehicleImpacts::Damage(speed), damage);
}

} // namespace

} // namespace Zolvan
