/*
 * Plays a hosted character through homes, venues, drinks, meals, workouts and zoo shifts. The
 * fixture gives them a known balance, and the tests move them to a place, act through a request or
 * a direct server call, and then compare notices, spending and the saved character. Place matters
 * as much as the action, so the player is put in position before each step that should succeed.
 * Some tests also leave and host again, or move the clock, to see what outlives a session.
 */
#include "content/economy/Catalogs.h"
#include "content/kit/Kit.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/NetworkWallet.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

class CityLifeTest : public GameTest {
protected:
    CityLifeTest()
    {
        // Set before hosting, so that the session starts with the amount that Spent() subtracts
        // from.
        backend.character.balance = 3'000'000;
        Host();
    }

    /// The starter room has none of the city's ground, so this brings a slab of it.
    void StandAt(Vec3 point)
    {
        Kit::AddSolid(SceneObject::Create("Slab"), "Ground", point + Vec3::Down * 0.62f, {6, 1, 6});
        Place(point);
    }

    // Entering is checked at the entrance, so the player stands there first and moves to the
    // counter only afterwards. A failed assertion here returns from this helper alone, not from
    // the calling test.
    void Visit(int index)
    {
        const CityVenue& venue = CityVenues()->venues[index];
        StandAt(venue.entrance);
        ASSERT_TRUE(Life().ApplyOnServer(LifestyleAction::Enter, index));
        StandAt(venue.Counter());
    }

    /// Long enough for the answer, and for the next request to pass the gate.
    void Settle() { RunFor(0.8); }

    NetworkLifestyle& Life() const { return Own<NetworkLifestyle>(); }
    int64_t Spent() const { return 3'000'000 - Own<NetworkWallet>().BalanceKopeks(); }
};

TEST_F(CityLifeTest, AHomeIsBoughtAtItsEntranceOnceForEachTierSeen)
{
    NetworkHousing& home = Own<NetworkHousing>();
    // Tier 0 stands for the first purchase; a higher number names the tier the player saw when
    // asking for an upgrade. Sending the same number twice therefore imitates a repeated click.
    const auto request = [&](int seenTier) {
        seenTier == 0 ? home.RequestPurchase() : home.RequestUpgrade(seenTier);
        Settle();
    };
    // The player is still in the starter room, away from the entrance, so nothing may be charged.
    request(0);
    EXPECT_EQ(Spent(), 0);

    StandAt(NetworkHousing::Entrance);
    home.RequestEnter();
    Settle();
    EXPECT_FALSE(home.Inside());
    request(0);
    // The repeat must not charge again: 500'000 kopeks are gone after both requests.
    request(0);
    EXPECT_EQ(Spent(), 500'000);
    const Ref<SceneObject> studio = home.Interior();
    // This upgrade costs 2'000'000 kopeks, leaving 500'000 of the 3'000'000. The next one needs
    // 50'000 roubles, which is 5'000'000 kopeks, so it is refused and the home stays at tier 2.
    request(1);
    request(2);
    EXPECT_EQ(home.Notice(), "Для покупки нужно 50000 ₽.");
    // The reference to the studio turns empty because the upgrade destroys the old interior and
    // puts another in its place.
    EXPECT_TRUE(!studio && home.Interior());
    EXPECT_EQ(Saved().ownedHome, 2);
    EXPECT_EQ(Saved().balance, 500'000);

    home.RequestEnter();
    Settle();
    Place(home.RoomOrigin() + Vec3{0, 0.12, -3});
    EXPECT_TRUE(home.Inside());
    Place({0, 0.05, 0});
    EXPECT_FALSE(home.Inside());

    const Vec3 room = home.RoomOrigin();
    // The room's position is noted before leaving, since hosting again must hand out the same one;
    // a place still held by the last session would push the home elsewhere.
    Leave();
    Host();
    EXPECT_EQ(Own<NetworkHousing>().RoomOrigin(), room) << "Its place was not given back";
}

TEST_F(CityLifeTest, AnArrestOnTheWayInOrOutLeavesNobodyInsideAndNobodyInTheStreet)
{
    NetworkCityRole& role = Own<NetworkCityRole>();
    NetworkHousing& home = Own<NetworkHousing>();
    const auto arrest = [&] {
        role.RecordOffenceOnServer(GameOffence::Assault);
        ASSERT_TRUE(role.ArrestOnServer());
    };
    StandAt(CityVenues()->venues[0].entrance);
    ASSERT_TRUE(Life().ApplyOnServer(LifestyleAction::Enter, 0));
    arrest();
    // The arrest comes before the player has left the entrance for the room, and from then on the
    // venue's exit must not work for them.
    EXPECT_FALSE(Life().ApplyOnServer(LifestyleAction::Exit, -1));
    Step();
    EXPECT_EQ(Life().Inside(), 0);

    role.ReleaseFromPrison();
    StandAt(NetworkHousing::Entrance);
    home.RequestPurchase();
    home.RequestEnter(); // At once: who buys a home goes in.
    Settle();
    ASSERT_TRUE(home.Inside());
    arrest();
    home.RequestExit();
    Settle();
    EXPECT_FALSE(home.Inside());
    // The notice still carries the greeting from entering, which shows that the exit request was
    // not carried out after the arrest.
    EXPECT_TRUE(home.Notice().starts_with("Вы дома.")) << "The door let the prisoner out";
}

TEST_F(CityLifeTest, TheBartenderStopsAtThreeAndAReconnectIsNoCure)
{
    EXPECT_FALSE(Life().DrinkOnServer());
    Visit(0);
    // Each pass orders twice. The second order comes at once and is refused whatever the count,
    // while 8.1 seconds are enough for the next pass to be served. The fourth pass is refused for
    // the limit, so three drinks at 15'000 kopeks make 45'000.
    for (int order = 0; order < 4; ++order) {
        EXPECT_EQ(Life().DrinkOnServer(), order < 3);
        EXPECT_FALSE(Life().DrinkOnServer());
        RunFor(8.1);
    }
    EXPECT_EQ(Spent(), 45'000);

    Leave();
    Host();
    EXPECT_EQ(Life().Inside(), 0);
    EXPECT_EQ(Life().Intoxication(), 3);
    const auto putClockBack = [&] {
        Clock::UseManualTime(Clock::Utc() - 3'600);
        RunFor(1.1);
    };
    putClockBack();
    // Drinks add 90 seconds each, 270 in all, and about 32 have passed since the first, which
    // leaves roughly 238. Without an adjustment the clock's step back would have added another
    // 3'600.
    EXPECT_NEAR(Life().SoberSeconds(), 240, 10);
    Clock::Advance(250);
    EXPECT_EQ(Life().Intoxication(), 0);

    // Once sober, the player must stay so when the clock goes back, both in this session and after
    // hosting again.
    putClockBack();
    EXPECT_EQ(Life().Intoxication(), 0);
    Leave();
    Host();
    EXPECT_EQ(Life().Intoxication(), 0);
}

TEST_F(CityLifeTest, MealsAreServedAtTheCounter)
{
    const int canteen = 1;
    Visit(canteen);
    // Being inside the canteen is not enough: the same order is refused at the exit and taken at
    // the counter.
    StandAt(CityVenues()->venues[canteen].Exit());
    EXPECT_FALSE(Life().ApplyOnServer(LifestyleAction::Burger, -1));
    Place(CityVenues()->venues[canteen].Counter());
    EXPECT_TRUE(Life().ApplyOnServer(LifestyleAction::Burger, -1));
}

TEST_F(CityLifeTest, AWorkoutCountsOnlyWhenThePlayerStaysOnTheMat)
{
    Visit(2);
    EXPECT_FALSE(Life().ApplyOnServer(LifestyleAction::Burger, -1));
    EXPECT_TRUE(Life().ApplyOnServer(LifestyleAction::Workout, -1));
    // Moving 0.7 metres leaves the mat and breaks off the workout. Another start is refused
    // straight away and accepted after a minute.
    Place(player->Position() + Vec3::Right * 0.7f);
    EXPECT_EQ(Life().Notice(), "Тренировка прервана.");
    EXPECT_FALSE(Life().ApplyOnServer(LifestyleAction::Workout, -1));

    Clock::Advance(60);
    Step();
    EXPECT_TRUE(Life().ApplyOnServer(LifestyleAction::Workout, -1));
    // Slightly longer than the workout takes, so that its effect on weight and fitness has reached
    // the saved character.
    RunFor(20.1);
    EXPECT_EQ(Saved().body.grams, 74'900);
    EXPECT_EQ(Saved().body.fitness, 10);
}

TEST_F(CityLifeTest, AZooShiftPaysAfterItsStandsInOrder)
{
    NetworkCityLiving& living = Own<NetworkCityLiving>();
    const auto requestAt = [&](Vec3 point, LivingAction action) {
        StandAt(point);
        RunFor(3);
        living.Request(action);
        Settle();
    };
    const CityLivingCatalog& places = *living.catalog;
    requestAt(places.zooEntrance, LivingAction::StartZoo);
    // The third stand is tried first and must not advance the shift, so the stage remains 1.
    requestAt(places.care[2].point, LivingAction::CareZoo);
    EXPECT_EQ(living.ZooStage(), 1);

    for (const LivingPlace& stand : places.care)
        requestAt(stand.point, LivingAction::CareZoo);
    // Repeating a stand after the round must neither spoil the shift nor pay for it twice: the
    // balance rises by exactly 40'000 and one job is counted.
    requestAt(places.care[2].point, LivingAction::CareZoo);
    requestAt(places.zooEntrance, LivingAction::StartZoo);
    EXPECT_EQ(living.ZooStage(), 0);
    EXPECT_EQ(Saved().balance, 3'040'000);
    EXPECT_EQ(Saved().living.jobs, 1);
}

} // namespace
} // namespace Zolvan
