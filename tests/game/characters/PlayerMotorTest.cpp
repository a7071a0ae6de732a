/*
 * Walks, jumps and swims a hosted player on a flat box and checks where it ends up. The fixture
 * starts the game and turns on DevelopmentOverride, so a test writes DevelopmentMovement, lets
 * frames pass and reads At(), the place relative to Field. The length of a frame is the shared
 * frameSeconds, which two tests change to show that strides and jumps do not hang on it.
 */
#include "game/characters/motor/PlayerMotor.h"
#include "engine/render/Camera.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/world/WaterSurface.h"
#include "game/world/sound/CitySoundscape.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

/// Open ground, well away from the starter room.
class PlayerMotorTest : public GameTest {
protected:
    static constexpr Vec3 Field{300, 0, 0};

    PlayerMotorTest()
    {
        // The box is 2 m thick and centred 1 m down, so its top is at height 0. It reaches 20 m
        // from Field to each side.
        AddBox(Field + Vec3::Down, {40, 2, 40});
        // Without a profile the character creator holds the controls.
        backend.character.profile =
            CharacterProfile{.name = "Азат", .strength = 3, .reputation = 3};
        Host();
        Place(Field, 90);
        player->motor->DevelopmentOverride = true;
    }

    Vec3 At() const { return player->Position() - Field; }
};

TEST_F(PlayerMotorTest, WalksAtOnceWhereTheCameraLooksAndNoFasterDiagonally)
{
    player->motor->DevelopmentMovement = {0, 1};
    Step();
    EXPECT_NEAR(At().x, 4 * frameSeconds, 1e-3);

    Place(Field, 90);
    const Vec3 start = At();
    player->motor->DevelopmentMovement = {1, 1};
    Step(60);
    // Sixty frames at 4 m/s make one second and 4 m. An unscaled {1, 1} would give 5.66 m.
    EXPECT_NEAR(Distance(At(), start), 4, 0.01);
    EXPECT_NEAR(player->Object().Yaw(), 135, 0.5);
}

TEST_F(PlayerMotorTest, StepsAreHeardAtEachStrideOnUnevenFramesToo)
{
    constexpr float Stride = 1.12f;
    player->motor->DevelopmentMovement = {0, 1};
    // Half a stride of slack: a long frame covers 0.4 m, so the last one may overshoot 18.48 m but
    // stays short of stride 17 at 19.04 m.
    while (At().x < 16.5f * Stride) {
        frameSeconds = frameSeconds < 0.05 ? 0.1 : 0.02;
        Step();
    }
    EXPECT_EQ(Own<CitySoundscape>().FootstepsPlayed(), 16);
}

TEST_F(PlayerMotorTest, JumpsEquallyHighAtAnyFrameRateUnlessACeilingIsInTheWay)
{
    const auto apex = [&] {
        float height = 0;
        EXPECT_TRUE(player->motor->RequestJump());
        EXPECT_TRUE(RunUntil([&] {
            height = std::max(height, At().y);
            // The height check keeps the wait from ending on the ground before take-off.
            return height > 0.1f && player->motor->Grounded();
        }));
        RunFor(0.3);
        return height;
    };
    for (const int rate : {20, 240}) {
        frameSeconds = 1.0 / rate;
        EXPECT_NEAR(apex(), 0.9, 0.02) << rate;
    }
    // The underside is at 2.1 m, so a rise of 0.3 m leaves 1.8 m for the body.
    AddBox(Field + Vec3::Up * 2.2f, {4, 0.2, 4});
    EXPECT_NEAR(apex(), 0.3, 0.02);
}

TEST_F(PlayerMotorTest, LandsBehindAPanelThatIsOpenedInMidJump)
{
    ASSERT_TRUE(player->motor->RequestJump());
    RunFor(0.15);
    const float height = At().y;
    player->SetInventoryOpen(true);
    player->motor->DevelopmentMovement = {0, 1};
    Step(2);
    EXPECT_GT(At().y, height) << "it was still rising";
    RunFor(1);
    EXPECT_NEAR(At().Length(), 0, 0.02);
    EXPECT_FALSE(player->motor->Enabled());
}

TEST_F(PlayerMotorTest, FloatsAndSwimsInDeepWaterWhereItCannotJump)
{
    {
        const ActivationHold hold;
        SceneObject::Create("Lake").Add<WaterSurface>().triangles = {
            {320, -1, -60}, {320, -1, 60}, {400, -1, 0}};
    }
    // This is x = 325, past the box's edge at 320, so nothing but water holds the player.
    Place(Field + Vec3{25, 0, 0}, 90);
    RunFor(2);
    EXPECT_TRUE(PlayerSwimming::InWater(player->Object()));
    EXPECT_NEAR(At().y, -2.02, 0.01);
    EXPECT_FALSE(player->motor->RequestJump());
    player->SetInventoryOpen(true);
    EXPECT_FALSE(player->motor->Enabled()) << "there is no fall to finish";
    player->SetInventoryOpen(false);
    const SceneObject& figure = *player->Object().Find("Visual");
    EXPECT_GT(figure.Up().y, 0.99f) << "treads water upright";

    player->motor->DevelopmentMovement = {0, 1};
    Step(60);
    EXPECT_NEAR(At().x, 27.05, 0.02);
    EXPECT_GT(figure.Up().x, 0.9f) << "crawls head first";
}

TEST_F(PlayerMotorTest, TheCameraJumpsInFrontOfAWallAndEasesBackOut)
{
    const auto reach = [&] {
        return Distance(player->localCamera->Position(), player->Position() + Vec3::Up * 1.5f);
    };
    Collider& wall = AddBox(Field + Vec3{-1.5, 2, 0}, {1, 6, 6});
    Step();
    const float close = reach();
    EXPECT_LT(close, 0.8f);

    wall.Object().DestroyNow();
    // Twelve frames are 0.2 s, so easing out by 1 m means 5 m/s.
    Step(12);
    EXPECT_NEAR(reach(), close + 1, 0.01);
    RunFor(1);
    EXPECT_NEAR(reach(), 4, 0.01);
}

} // namespace
} // namespace Zolvan
