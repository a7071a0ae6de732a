/*
 * Plays on a spawned court with a real player, covering who may kick, what the HUD shows, scoring,
 * the Sunday event and the lamps. The fixture builds one court far from the starter room, and
 * LineUp() places ball and player before each try. Most kicks call the server rule directly, while
 * the event test sends the player's own request. Court state changes over time, so the tests let
 * the game run before reading scores, notices or lights.
 */
#include "engine/core/DateTime.h"
#include "engine/render/Light.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/CourtLighting.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/environment/ClimateGlobals.h"
#include "hud/CompactCityHud.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

class SportCourtTest : public GameTest {
protected:
    static constexpr Vec3 Centre{3000, 0, 3000};

    SportCourtTest()
    {
        AddGround(Centre);
        Host();
    }

    void Build(int sport)
    {
        SceneObject& object = SceneObject::Create("Court");
        object.SetPosition(Centre);
        object.Add<NetworkObject>();
        court = object.Add<NetworkSportCourt>();
        // Sport and size are set before Spawn(), so the court enters the network already
        // configured.
        court->sport = sport;
        court->halfSize = {7, 12};
        lamp = object.CreateChild("Lamp").Add<Light>();
        object.Add<CourtLighting>();
        network->Server().Spawn(object);
    }

    /// With the ball at rest on the long axis, and the player that far from it.
    void LineUp(float ballZ, Vec3 fromBall, float yaw = 0)
    {
        const Vec3 spot = Centre + Vec3::Forward * ballZ;
        court->DevelopmentPlaceBall(spot + Vec3::Up * court->Radius());
        // The player's offset is measured from the ball. The short run afterwards lets the court
        // and its lamps take in the new positions.
        Place(spot + fromBall, yaw);
        RunFor(0.4);
    }

    bool Kick() { return court->KickOnServer(Own<NetworkLifestyle>(), false); }

    Ref<NetworkSportCourt> court;
    Ref<Light> lamp;
};

TEST_F(SportCourtTest, AFootballMustBeNearAndAheadAndIsNotKickedTwiceAtOnce)
{
    Build(Sport::Football);
    // Three refusals for different reasons: 2.4 metres is too far, a player turned by 180 degrees
    // has the ball behind them, and one at 12.9 stands beyond the end line at 12.
    LineUp(0, {0, 0, -2.4});
    EXPECT_FALSE(Kick());
    LineUp(0, {0, 0, -1}, 180);
    EXPECT_FALSE(Kick());
    LineUp(11.9f, {0, 0, 1}, 180);
    EXPECT_FALSE(Kick()) << "from behind the end line";

    LineUp(0, {0, 0, -1});
    EXPECT_TRUE(Kick());
    // The ball is put down where it is right after the kick, so it is still within reach when the
    // second try is refused. Fitness rises by 1 for the one kick accepted.
    court->DevelopmentPlaceBall(court->Ball());
    EXPECT_FALSE(Kick());
    EXPECT_EQ(Saved().body.fitness, 1);
}

TEST_F(SportCourtTest, TheButtonsAreBrightJustWhereTheServerTakesAKick)
{
    Build(Sport::Football);
    Own<CompactCityHud>().Close();
    const auto isBright = [&](std::string_view caption) {
        // Captions are searched among all texts, and the button is the text's parent. A caption
        // that is not shown counts as not bright.
        for (const auto& text : Own<CompactCityHud>().Object().GetAllInChildren<UiText>())
            if (text->text == caption)
                return text->Object().GetInParents<UiButton>()->interactable;
        return false;
    };
    for (const float ballZ : {0.0f, 11.8f}) {
        for (const Vec3 fromBall : {Vec3{0, 0, -1}, {0, 0, 1}, {1, 0, 0.3f}, {0, 0, 0.3f}}) {
            LineUp(ballZ, fromBall);
            RunFor(1);
            // Read before Kick(), which moves the ball. No fixed answer is expected for the eight
            // positions, only that the buttons and the server agree.
            const bool bright = isBright("Пнуть · G");
            EXPECT_EQ(isBright("Пас · V"), bright);
            EXPECT_EQ(Kick(), bright) << ballZ << ' ' << fromBall.x << ' ' << fromBall.z;
        }
    }
}

TEST_F(SportCourtTest, ThreeGoalsOnASundayWinTheEventAndTheBallReturnsAfterEach)
{
    Build(Sport::Football);
    NetworkProgression& progression = Own<NetworkProgression>();
    // Four days after the fixture's start is a Sunday, when the football event can be started.
    progression.DevelopmentEventClock(static_cast<int64_t>(StartUtc) + 4 * DateTime::SecondsPerDay);
    LineUp(0, {0, 0, -1});
    ASSERT_TRUE(progression.TryStartEventOnServer(CityEventCalendar::Football));

    for (int goal = 1; goal <= 3; ++goal) {
        LineUp(8, {0, 0, -1});
        Own<NetworkLifestyle>().KickSport(court->courtId, false);
        Await([&] { return court->Home() == goal; });
        EXPECT_EQ(court->LastGoal(), "Гол!");
        // The player stands right behind the ball, so the refusal comes from the goal just scored
        // and not from distance.
        Place(court->Ball().WithY(0) + Vec3::Back);
        EXPECT_FALSE(Kick());

        RunFor(2);
        EXPECT_EQ(court->LastGoal(), "");
        // The ball's centre rests 0.24 above the ground, so a limit of 0.25 leaves only about 0.07
        // metres sideways.
        EXPECT_LT(Distance(court->Ball(), Centre), 0.25f);
    }
    EXPECT_EQ(Saved().balance, 60'000);
}

TEST_F(SportCourtTest, ABasketCountsTwoForTheSideThatThrewIt)
{
    Build(Sport::Hoops);
    // 2.4 metres is too far for a football but near enough here. The throw goes towards negative
    // z, so the two points belong to the away side.
    LineUp(-3, {0, 0, 2.4}, 180);
    ASSERT_TRUE(Kick());
    RunFor(2);
    EXPECT_EQ(court->Away(), 2);
    EXPECT_EQ(court->Home(), 0);
}

TEST_F(SportCourtTest, TheLampsBurnOnlyAtNightWithThePlayerNear)
{
    Build(Sport::Football);
    const auto litWith = [&](float night, float metresAway) {
        ShaderGlobals().SetFloat(ClimateGlobals::Night, night);
        // The ball lies at the centre, so the offset is the player's distance from the court. The
        // lamps' limit falls between 21 and 23 metres, and by day even 2 metres leaves them off.
        LineUp(0, Vec3::Right * metresAway);
        return lamp->Enabled();
    };
    EXPECT_TRUE(litWith(1, 21));
    EXPECT_FALSE(litWith(1, 23));
    EXPECT_FALSE(litWith(0, 2));
}

} // namespace
} // namespace Zolvan
