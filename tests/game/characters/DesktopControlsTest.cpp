/*
 * Drives a hosted player with scripted keys and posted mouse events, then checks the body, car,
 * camera and HUD. Each test first places the player relative to Field, then sends input and lets
 * the game run until its effect can be seen. The HUD decides where input goes: with a chat or
 * panel open, keys and mouse no longer steer. The last test uses a separate character that listens
 * to the same keys.
 */
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/characters/cameras/CityTopDownView.h"
#include "game/characters/motor/TopDownCharacterController.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "hud/CompactCityHud.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

/// Keys take their whole way here: from the window's events to the body, the wheels and the camera.
class DesktopControlsTest : public DrivingTest {
protected:
    DesktopControlsTest()
    {
        Ui::Install();
        // An open HUD keeps the right button from capturing the pointer, so the tests start with
        // it closed.
        Own<CompactCityHud>().Close();
        Park(VehicleTemplates::Sedan);
    }

    // Returns only when the script has run out, so the key has already been released. Zero seconds
    // makes it a tap.
    void Hold(std::string_view key, double seconds = 0)
    {
        InputScript::Shared().Queue(fmt::format("key {} {}", key, seconds));
        Await([] { return InputScript::Shared().Idle(); });
    }

    // The offset is in world axes and does not turn with the target.
    Vec3 CameraFrom(const Component& target) const
    {
        return player->localCamera->Position() - target.Position();
    }
};

TEST_F(DesktopControlsTest, KeysWalkAndTurnTheViewUnlessThePlayerTypes)
{
    const Vec3 start = Field + Vec3::Right * 20;
    // Yaw 90 faces along +x, so a second of W shows up as about 4 m in x.
    Place(start, 90);
    Hold("W", 1);
    EXPECT_NEAR(player->Position().x - start.x, 4, 0.2);
    Hold("Right", 0.5);
    EXPECT_NEAR(player->localCamera->Object().Yaw(), 90 + 58, 5);

    // T opens the chat, after which W is text and the body must not move at all.
    Hold("T");
    const Vec3 typing = player->Position();
    Hold("W", 0.5);
    EXPECT_EQ(player->Position(), typing);
}

TEST_F(DesktopControlsTest, TheFireKeyDoesNotOpenTheChatOverAFight)
{
    Place(Field + Vec3::Right * 20);
    const UiText& talk = Own<CompactCityHud>().TalkButton()->Caption();
    // The caption names the key only while T means talking. As police the same key fires, so the
    // hint goes and a press costs one round.
    EXPECT_EQ(talk.text, "Поговорить · T");
    ASSERT_TRUE(Own<NetworkCityRole>().SelectOnServer(CityRole::Police));
    RunFor(2);
    EXPECT_EQ(talk.text, "Поговорить");
    const int loaded = Own<NetworkCombat>().Ammo();
    Hold("T");
    RunFor(0.3);
    EXPECT_EQ(Own<NetworkCombat>().Ammo(), loaded - 1);
    EXPECT_FALSE(player->ModalOpen());
}

TEST_F(DesktopControlsTest, NobodyIsKickedAroundACourt)
{
    const Vec3 centre = Field + Vec3::Right * 100;
    SceneObject& court = SceneObject::Create("Court");
    court.SetPosition(centre);
    court.Add<NetworkObject>();
    const float line = court.Add<NetworkSportCourt>().halfSize.x;
    network->Server().Spawn(court);

    // Places the player at a distance from the court's side line, negative being inside, and tells
    // from the Accepted count whether the key led to a strike.
    const auto strikes = [&](std::string_view key, float metresOutside) {
        Place(centre + Vec3::Right * (line + metresOutside));
        RunFor(1);
        const int before = Own<NetworkCombat>().Accepted();
        Hold(key);
        RunFor(0.3);
        return Own<NetworkCombat>().Accepted() > before;
    };
    // The first pass is made by an innocent player, and the offence recorded at its end makes the
    // second one wanted. G is refused somewhere between 5.5 and 4.5 m from the line, wanted or
    // not. F at 4.5 m works only for the wanted, and inside the court for nobody.
    for (const bool wanted : {false, true}) {
        SCOPED_TRACE(wanted);
        EXPECT_TRUE(strikes("G", 5.5f));
        EXPECT_FALSE(strikes("G", 4.5f));
        EXPECT_FALSE(strikes("G", -1));
        EXPECT_EQ(strikes("F", 4.5f), wanted) << "who may not play may have to fight";
        EXPECT_FALSE(strikes("F", -1));
        Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
    }
}

TEST_F(DesktopControlsTest, ThePointerIsCapturedOnlyWhileTheRightButtonTurnsTheView)
{
    // Only presses the button. ReleaseAll has to let it go, at the end as well, because Input is
    // reached through static calls and not through the fixture.
    const auto press = [&] {
        Input::Post(MouseButtonEvent{MouseButton::Right, true, {900, 400}});
        Step(2);
    };
    press();
    EXPECT_TRUE(Input::PointerCaptured());
    Input::ReleaseAll();
    Step(2);
    EXPECT_FALSE(Input::PointerCaptured());

    Own<CompactCityHud>().Open();
    press();
    EXPECT_FALSE(Input::PointerCaptured());
    Input::ReleaseAll();
    Step();
}

TEST_F(DesktopControlsTest, TheFigureGivesWayToACameraPressedAgainstIt)
{
    const Vec3 start = Field + Vec3::Right * 20;
    const auto figure = player->Object().Find("Visual")->GetInChildren<Renderer>();
    // The wall fills z from -1.5 to -0.5 behind the player, leaving the camera no room. A second's
    // walk away from it must bring the figure back.
    AddBox(start + Vec3{0, 2, -1}, {6, 4, 1});
    Place(start);
    EXPECT_TRUE(figure->forceOff);
    Hold("W", 1);
    EXPECT_FALSE(figure->forceOff);
}

TEST_F(DesktopControlsTest, KeysEnterReverseDriveAndLeaveACar)
{
    Place(Field + Vec3{-1.8, 0, 0.1}, 90);
    Hold("E");
    RunFor(2);
    ASSERT_TRUE(seat->LocalDriver()) << "the press that got in must not also get out";

    Hold("S", 1);
    EXPECT_LT(physics->SignedSpeed(), -1) << "reversing wakes a parked car";
    // Three seconds are enough to cancel the backward speed and still exceed 3 forward.
    Hold("W", 3);
    EXPECT_GT(physics->SignedSpeed(), 3);
    // The car points along +z, so a camera behind it has a negative z offset.
    EXPECT_LT(CameraFrom(*vehicle).z, -6);

    Hold("Space", 3);
    Hold("E");
    RunFor(1);
    EXPECT_FALSE(seat->Driver());
    EXPECT_TRUE(player->CanUseActions());
}

TEST_F(DesktopControlsTest, TheTopDownViewWalksAlongTheWorldAndRisesWithACarsSpeed)
{
    const Vec3 start = Field + Vec3::Right * 20;
    Place(start, 90);
    player->topDownView = player->localCamera->Object().Add<CityTopDownView>();
    player->topDownView->Bind(player);
    // The player faces +x, yet Up moves it along +z: in this view keys follow the world and not
    // the body.
    Hold("Up", 1);
    EXPECT_NEAR(player->Position().z - start.z, 4, 0.2);
    RunFor(1);
    EXPECT_LT(Distance(CameraFrom(*player), {0, 10.3, -6.5}), 0.05f);

    ASSERT_TRUE(TryEnter());
    // On foot the camera stays 10.3 m up, so more than 12 must come from the car's speed.
    Hold("W", 6);
    EXPECT_GT(CameraFrom(*vehicle).y, 12);
}

TEST_F(DesktopControlsTest, ATopDownCharacterFallsWalksAndFacesItsWay)
{
    SceneObject& body = SceneObject::Create("Character");
    body.SetPosition(Field + Vec3{-30, 2, 0});
    body.Add<Walker>();
    body.Add<TopDownCharacterController>();
    Hold("D", 1);
    // From x = -30 to -25 is 5 m in one second, during which the body also drops from 2 m to the
    // ground.
    EXPECT_NEAR(body.Position().x - Field.x, -25, 0.2);
    EXPECT_TRUE(body.Require<Walker>().Grounded());
    EXPECT_NEAR(body.Yaw(), 90, 0.1);
}

} // namespace
} // namespace Zolvan
