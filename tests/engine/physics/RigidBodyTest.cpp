#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Wheel.h"
#include "support/EngineTest.h"
#include "support/Obstacles.h"

namespace Zolvan {
namespace {

class RigidBodyTest : public EngineTest {
protected:
    static RigidBody& AddBall(Vec3 position)
    {
        SceneObject& object = SceneObject::Create("Ball");
        object.SetPosition(position);
        object.Add<SphereCollider>().SetRadius(0.1f);
        return object.Add<RigidBody>();
    }

    RigidBody& AddCar(const Pose& pose)
    {
        SceneObject& object = SceneObject::Create("Car");
        object.SetPose(pose);
        auto& body = object.Add<RigidBody>();
        body.SetMass(1200);
        body.SetCenterOfMass({0, 0.45f, 0});
        auto& hull = object.Add<BoxCollider>();
        hull.SetCenter({0, 0.85f, 0});
        hull.SetSize({1.8f, 1.1f, 4.2f});
        for (const float z : {1.3f, -1.3f}) {
            for (const float x : {-0.78f, 0.78f})
                wheels.push_back(&object.CreateChild("Wheel", {x, 0.45f, z}).Add<Wheel>());
        }
        return body;
    }

    void Drive(float motor, float brake, float steer)
    {
        for (size_t index = 0; index < wheels.size(); ++index) {
            wheels[index]->motorTorque = index < 2 ? motor : 0;
            wheels[index]->steerAngle = index < 2 ? steer : 0;
            wheels[index]->brakeTorque = brake;
        }
    }

    std::vector<Wheel*> wheels;
};

TEST_F(RigidBodyTest, ReportsALandingOnceAndFallsAsleep)
{
    const Collider& ground = AddGround();
    RigidBody& ball = AddBall({0, 1.35f, 0});
    ball.SetMass(2);
    std::vector<Collision> collisions;
    ball.Collided.Subscribe(*this, [&](const Collision& hit) { collisions.push_back(hit); });

    ASSERT_TRUE(RunUntil([&] { return ball.IsSleeping(); }));
    ASSERT_EQ(collisions.size(), 1u);
    EXPECT_EQ(collisions[0].other, &ground);
    EXPECT_NEAR(collisions[0].normal.y, 1, 1e-3);
    EXPECT_NEAR(collisions[0].relativeVelocity.y, 5, 0.4);
    EXPECT_NEAR(collisions[0].impulse, 10, 2);
    EXPECT_NEAR(ball.Object().Position().y, 0.1, 0.02);
}

TEST_F(RigidBodyTest, MeetsAnObstacleAgainAfterItHasLeftOrMovedButNotAfterItIsGone)
{
    SceneObject& shelf = SceneObject::Create("Shelf");
    shelf.Add<BoxCollider>().SetSize({2, 1, 2});
    RigidBody& ball = AddBall({});
    const auto restsAfterDropAt = [&](float x) {
        ball.Stop();
        ball.SetPosition({x, 1, 0});
        RunFor(1);
        return ball.Position().y > 0.5f;
    };

    EXPECT_TRUE(restsAfterDropAt(0));
    EXPECT_FALSE(restsAfterDropAt(50));
    EXPECT_TRUE(restsAfterDropAt(0));
    shelf.SetPosition({50, 0, 0});
    EXPECT_TRUE(restsAfterDropAt(50));
    EXPECT_FALSE(restsAfterDropAt(0));
    EXPECT_TRUE(restsAfterDropAt(50));
    shelf.DestroyNow();
    EXPECT_FALSE(restsAfterDropAt(50));
}

TEST_F(RigidBodyTest, PassesThroughExcludedLayersButNeverThroughThinWalls)
{
    AddTiles({}, 10);
    RigidBody& bullet = AddBall({0, 3.3f, 0});
    bullet.continuousCollision = true;
    bullet.SetVelocity({0, -60, 0});
    RigidBody& ghost = AddBall({2, 0.3f, 0});
    ghost.excludedLayers = LayerBit(ObstacleLayer);
    RunFor(1);
    EXPECT_GT(bullet.Position().y, 0);
    EXPECT_LT(ghost.Position().y, -3);
}

TEST_F(RigidBodyTest, FollowsItsObjectWhenKinematicOrPlaced)
{
    RigidBody& ball = AddBall({});
    ball.interpolate = true;
    RunFor(0.5);
    ball.Object().SetPosition({7, 0, 0});
    EXPECT_EQ(ball.Position(), Vec3(7, 0, 0));

    ball.SetKinematic(true);
    ball.SetPosition({0, 4, 0});
    RunFor(0.5);
    EXPECT_EQ(ball.Object().Position(), Vec3(0, 4, 0));
    EXPECT_EQ(ball.Velocity(), Vec3::Zero);

    ball.SetKinematic(false);
    RunFor(0.5);
    EXPECT_LT(ball.Position().y, 3);
}

TEST_F(RigidBodyTest, AnInterpolatedObjectMovesEvenlyBetweenSteps)
{
    RigidBody& ball = AddBall({});
    ball.interpolate = true;
    ball.useGravity = false;
    ball.SetVelocity({6, 0, 0});
    Step(5);
    for (int frame = 0; frame < 20; ++frame) {
        const float before = ball.Object().Position().x;
        Step();
        EXPECT_NEAR(ball.Object().Position().x - before, 0.1, 1e-3);
    }
}

TEST_F(RigidBodyTest, ACarHoldsItsLaneTurnsWithoutRollingAndBrakes)
{
    const Vec3 start(10'000, 0, 15'000);
    AddGround(start);
    RigidBody& car = AddCar({start, {}});
    Drive(950, 0, 0);
    ASSERT_TRUE(RunUntil([&] { return car.Velocity().z > 25; }));
    Drive(0, 0, 0);
    ASSERT_TRUE(RunUntil([&] { return car.Position().z > start.z + 300; }, 20));
    EXPECT_NEAR(car.Position().x, start.x, 0.05);
    EXPECT_NEAR(wheels[0]->Rpm(), car.Velocity().z / (Math::Tau * 0.33f) * 60, 1);

    Drive(0, 0, 20);
    EXPECT_FALSE(RunUntil([&] { return car.Object().Up().y < 0.97f; }, 3));
    EXPECT_GT(car.Position().x, start.x + 10);

    Drive(0, 2400, 0);
    EXPECT_TRUE(RunUntil([&] { return car.Velocity().Length() < 0.05f; }, 4));
}

TEST_F(RigidBodyTest, ABrakedCarStandsOnASlopeWhicheverWayItFaces)
{
    const Quat tilt = Quat::Euler(-15, 0, 0);
    AddGround({}, tilt);
    for (const float yaw : {0.0f, 50.0f, 90.0f}) {
        wheels.clear();
        RigidBody& car = AddCar({{yaw, 0, 0}, tilt * Quat::FromYaw(yaw)});
        Drive(0, 2400, 0);
        RunFor(1.5);
        const Vec3 parked = car.Position();
        RunFor(20);
        EXPECT_LT(Distance(car.Position(), parked), 0.01f) << yaw;
        EXPECT_TRUE(car.IsSleeping());
    }
}

} // namespace
} // namespace Zolvan
