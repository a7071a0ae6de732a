#include "engine/physics/Walker.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "support/EngineTest.h"
#include "support/Obstacles.h"

namespace Zolvan {
namespace {

/// Frames a second, and the distance from the origin in metres.
class WalkerTest : public EngineTest, public testing::WithParamInterface<std::tuple<int, int>> {
protected:
    static constexpr float Tolerance = 0.02f;

    WalkerTest()
    {
        walker.SetCenter({0, 0.9f, 0});
        Place({});
    }

    Vec3 At() const { return walker.Position() - origin; }
    void Place(Vec3 point) { walker.Object().SetPosition(origin + point); }
    void Block(Vec3 center, Vec3 size, Quat rotation = {})
    {
        AddBox(origin + center, size, rotation);
    }

    /// Walks while pressing down, as the motor does, and looks after every frame.
    void Walk(
        Vec3 velocity, float seconds, const std::function<void()>& look = [] {})
    {
        for (int frame = 0; frame < Math::RoundToInt(seconds * rate); ++frame) {
            walker.Move((velocity + Vec3::Down * 2) / float(rate));
            look();
        }
    }

    const int rate = std::get<0>(GetParam());
    const Vec3 origin = Vec3(0.6f, 0, 0.8f) * float(std::get<1>(GetParam()));
    Walker& walker = SceneObject::Create("Walker").Add<Walker>();
};

TEST_P(WalkerTest, TakesStairsBothWaysAtFullSpeedWithoutLeavingThem)
{
    AddGround(origin);
    for (int step = 1; step <= 8; ++step)
        Block({0, 0.2f * step - 0.5f, 6 + 0.3f * step}, {4, 1, 10});

    float height = 0;
    Walk({0, 0, 4}, 1.4f, [&] {
        EXPECT_TRUE(walker.Grounded());
        EXPECT_GE(At().y, height - 0.002f);
        height = At().y;
    });
    EXPECT_NEAR(At().z, 5.6f, Tolerance);
    EXPECT_NEAR(At().y, 1.6f, Tolerance);

    Walk({0, 0, -4}, 1.4f, [&] { EXPECT_TRUE(walker.Grounded()); });
    EXPECT_LT(At().Length(), Tolerance);
}

TEST_P(WalkerTest, IsStoppedByALedgeAboveItsStep)
{
    AddGround(origin);
    Block({0, 0.17f, 3}, {4, 0.34f, 2});
    Walk({0, 0, 4}, 1);
    EXPECT_NEAR(At().z, 1.7f, Tolerance);
    EXPECT_NEAR(At().y, 0, Tolerance);
}

TEST_P(WalkerTest, ClimbsARampAndStandsOnIt)
{
    AddGround(origin);
    AddTiles(origin + Vec3(0, 0, 2), 20, Quat::Euler(-30, 0, 0));
    Walk({0, 0, 4}, 1.4f);
    EXPECT_NEAR(At().z, 5.6f, 0.05f);
    EXPECT_GT(At().y, 2);

    const Vec3 stood = At();
    Walk({}, 1);
    EXPECT_LT(Distance(At(), stood), 0.003f);
}

TEST_P(WalkerTest, StandsStillAgainstASteepSlope)
{
    AddGround(origin);
    AddTiles(origin + Vec3(0, 0, 2), 20, Quat::Euler(-60, 0, 0));
    Walk({0, 0, 4}, 1);
    const Vec3 stood = At();
    EXPECT_LT(stood.y, Tolerance);
    Walk({0, 0, 4}, 1, [&] { EXPECT_LT(Distance(At(), stood), 0.003f); });
}

TEST_P(WalkerTest, SlidesOverTheSeamsOfFloorAndWallIntoACorner)
{
    AddTiles(origin, 40);
    for (int panel = 0; panel < 10; ++panel)
        Block({1, 1, panel}, {1, 2, 1});
    Block({0, 1, 9}, {8, 2, 1}, Quat::FromYaw(20));

    Walk({2, 0, 3}, 2);
    EXPECT_NEAR(At().x, 0.2f, Tolerance);
    EXPECT_NEAR(At().z, 6, 0.05f);

    Walk({2, 0, 3}, 1);
    const Vec3 cornered = At();
    Walk({2, 0, 3}, 1, [&] { EXPECT_LT(Distance(At(), cornered), 0.003f); });
}

TEST_P(WalkerTest, KeepsASlowWalkThatAFloatWouldLose)
{
    AddGround(origin);
    Walk({0.05f, 0, 0}, 2);
    EXPECT_NEAR(At().x, 0.1f, 0.003f);
}

TEST_P(WalkerTest, StopsAtCeilingsThinWallsAndCapsulesButNotIgnoredOnes)
{
    AddGround(origin);
    Block({0, 2.3f, 0}, {2, 0.2f, 2});
    EXPECT_TRUE(walker.Move({0, 1.2f, 0}).above);
    EXPECT_NEAR(At().y, 0.4f, Tolerance);
    EXPECT_TRUE(walker.Move({0, -1.2f, 0}).below);

    AddTiles(origin + Vec3(0, 0, -0.8f), 4, Quat::Euler(90, 0, 0));
    EXPECT_TRUE(walker.Move({0, 0, -1.2f}).sides);
    EXPECT_NEAR(At().z, -0.5f, Tolerance);

    auto& person = SceneObject::Create("Person").Add<CapsuleCollider>();
    person.Object().SetPosition(origin + Vec3(0, 1, 1));
    walker.Move({0, 0, 1.2f});
    EXPECT_NEAR(At().z, 0.2f, Tolerance);
    Physics::SetPairIgnored(walker, person, true);
    walker.Move({0, 0, 1.2f});
    EXPECT_NEAR(At().z, 1.4f, Tolerance);
}

TEST_P(WalkerTest, GetsOutOfAnOverlap)
{
    AddTiles(origin, 10);
    Block({1, 1, 0}, {1, 2, 4});
    Place({0.55f, -0.1f, 0});
    walker.Move({});
    EXPECT_NEAR(At().x, 0.2f, Tolerance);
    EXPECT_NEAR(At().y, 0, Tolerance);
}

TEST_P(WalkerTest, IsPushedAsideAndNotThroughTheGroundByWhatDrivesIntoIt)
{
    AddTiles(origin, 10);
    Walk({}, 0.2f);
    Block({0.1f, 2.1f, 0}, {3, 3, 10});
    Walk({}, 0.2f);
    EXPECT_LT(At().x, -1.4f);
    EXPECT_NEAR(At().y, 0, Tolerance);
}

TEST_P(WalkerTest, IsNotPressedThroughAThinWall)
{
    AddTiles(origin, 10);
    AddTiles(origin + Vec3(-0.4f, 0, 0), 10, Quat::Euler(0, 0, 90));
    Walk({}, 0.2f);
    Block({0.9f, 1.1f, 0}, {2, 2, 10});
    Walk({}, 0.5f, [&] {
        EXPECT_GT(At().x, -0.4f);
        EXPECT_GT(At().y, -Tolerance);
    });
}

/// Two players in two processes. Each sees the other's body where it was a tenth of a second ago.
class PlayersApartTest : public WalkerTest {
protected:
    struct Player {
        Walker& walker = SceneObject::Create("Player").Add<Walker>();
        CapsuleCollider& seen = SceneObject::Create("Seen").Add<CapsuleCollider>();
        std::vector<Vec3> path{};
    };

    PlayersApartTest()
    {
        AddGround(origin);
        walker.SetEnabled(false);
        Physics::SetPairIgnored(first.walker, second.walker, true);
        for (const Player* player : {&first, &second}) {
            Physics::SetPairIgnored(player->walker, player->seen, true);
            player->seen.SetRadius(player->walker.Radius());
            player->seen.SetHeight(player->walker.Height());
            player->seen.SetCenter({0, 0.9f, 0});
            player->walker.SetCenter({0, 0.9f, 0});
        }
    }

    void Arrive(Player& player, float x)
    {
        player.path = {origin + Vec3(x, 0, 0)};
        player.walker.Teleport(player.path.back());
    }

    void WalkBoth(float firstSpeed, float secondSpeed, float seconds)
    {
        for (int frame = 0; frame < Math::RoundToInt(seconds * rate); ++frame) {
            for (const Player* player : {&first, &second}) {
                const int now = int(player->path.size()) - 1;
                player->seen.Object().SetPosition(player->path[std::max(0, now - rate / 10)]);
            }
            Walk(first, firstSpeed);
            Walk(second, secondSpeed);
        }
    }

    void Walk(Player& player, float speed) const
    {
        player.walker.Move(Vec3(speed, -2, 0) / float(rate));
        player.path.push_back(player.walker.Position());
    }

    float X(const Player& player) const { return player.walker.Position().x - origin.x; }

    Player first;
    Player second;
};

TEST_P(PlayersApartTest, StayOnTheSpotWhereTheyMeetAndPartFreely)
{
    Arrive(first, 0);
    Arrive(second, 0);
    WalkBoth(0, 0, 2);
    EXPECT_NEAR(X(first), 0, Tolerance);
    EXPECT_NEAR(X(second), 0, Tolerance);

    WalkBoth(2, 0, 1);
    EXPECT_NEAR(X(first), 2, Tolerance);
    EXPECT_NEAR(X(second), 0, Tolerance);

    WalkBoth(-2, 0, 1);
    EXPECT_NEAR(X(first), 0.6f, Tolerance) << "solid again";
    EXPECT_NEAR(X(second), 0, Tolerance);
}

TEST_P(PlayersApartTest, StopEachOtherHeadOn)
{
    Arrive(first, -2);
    Arrive(second, 2);
    WalkBoth(7, -7, 2);
    EXPECT_NEAR(X(second) - X(first), 0.65f, 0.3f);
}

const auto RatesAndPlaces = testing::Combine(testing::Values(15, 240), testing::Values(0, 18'000));
INSTANTIATE_TEST_SUITE_P(RatesAndPlaces, WalkerTest, RatesAndPlaces);
INSTANTIATE_TEST_SUITE_P(RatesAndPlaces, PlayersApartTest, RatesAndPlaces);

} // namespace
} // namespace Zolvan
