/*
 * Runs as two processes, a host and a client, that take turns at one door and use its state as
 * their signal. The host opens it, the client joins late and closes it, the host opens it again,
 * and the client reconnects and closes it once more. Both sides wait for player counts and door
 * states, so a step changed on one side needs its counterpart changed on the other. Before the
 * client arrives, the host checks refused requests and touch input alone.
 */
#include "engine/core/CommandLine.h"
#include "engine/os/Window.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/NetworkDoor.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr const char* PreviewFlag = "-zolvan-door-preview";
constexpr Vec3 DoorSpot{0, 0.05, -6.4};
constexpr Vec3 FarSpot{0, 0.05, -4};
/// Within reach of the door, but behind the porch wall.
constexpr Vec3 WallSpot{2.4, 0.05, -8.4};

/// The starter room's door between a host and a client, and the requests that a server refuses.
class NetworkDoorSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The preview flag is tested first, so a preview ignores the mode. Without it, any mode
        // other than "host" runs the client.
        if (CommandLine::Has(PreviewFlag))
            return Preview();
        return mode == "host" ? Host() : Client();
    }

    Routine Host()
    {
        co_await Join(*ui->hostButton, 1);
        co_await Seconds(0.3);
        Check(!door->IsOpen(), "INIT_CLOSED");
        Check(!ui->PanelVisible(), "MENU_COLLAPSED");
        Press("NetworkMenuButton");
        Check(ui->PanelVisible(), "MENU_EXPANDED");
        Press("NetworkMenuButton");

        co_await CheckRefusals();

        co_await Warp(DoorSpot, 180);
        Check(View().IsShown() && View().Caption() == "Открыть", "OPEN_HINT");
        CheckUiPointers();
        View().ActionButton()->Click();
        co_await UntilDoorIs(true);

        const int rejected = Rejected();
        // The burst follows right after the door was opened. With 3 earlier refusals the counter
        // has to reach at least 23, and the door has to stay open.
        co_await RefusedRequest(door, 0.6, 20);
        Check(door->IsOpen() && Rejected() >= rejected + 20, "SERVER_RATE_LIMIT");
        Check(View().Caption() == "Закрыть", "CLOSE_HINT");
        // The client checks for an open door as soon as it has joined, so it should start only
        // after this mark.
        Mark("HOST_READY_OPEN");

        co_await AwaitPlayers(2);
        co_await UntilDoorIs(false);
        Mark("HOST_SEES_CLIENT_CLOSE");
        co_await Seconds(0.5);
        interactor->RequestInteraction();
        co_await UntilDoorIs(true);

        // Waiting for one player first proves that the client has left. Without it, the wait for
        // two would pass at once on the old connection.
        co_await AwaitPlayers(1);
        co_await AwaitPlayers(2);
        co_await UntilDoorIs(false);
        Mark("RECONNECTED_CLIENT_CLOSED");
        co_await AwaitPlayers(1);
        co_await PressDisconnect();
    }

    // Tests the hint and the server apart: where the hint is hidden the request is sent anyway,
    // and the server's own counter has to rise while the door stays closed.
    Routine CheckRefusals()
    {
        co_await Warp(FarSpot, 180);
        Check(!View().IsShown(), "FAR_HINT_HIDDEN");
        int rejected = Rejected();
        co_await RefusedRequest(door, 0.4);
        Check(!door->IsOpen() && Rejected() > rejected, "SERVER_REJECT_FAR");
        // The target is the player itself, which is no door. The baseline still dates from before
        // the far request, so the two refusals together must add at least 2.
        co_await RefusedRequest(player, 0.4);
        Check(!door->IsOpen() && Rejected() >= rejected + 2, "SERVER_REJECT_NON_INTERACTABLE");

        // The motor is off only while the player stands at the wall. It has to come back on, since
        // the later steps use the same player.
        player->motor->SetEnabled(false);
        co_await Warp(WallSpot, 90);
        Check(!View().IsShown(), "WALL_HINT_HIDDEN");
        rejected = Rejected();
        co_await RefusedRequest(door, 0.4);
        Check(!door->IsOpen() && Rejected() > rejected, "SERVER_REJECT_WALL");
        player->motor->SetEnabled(true);
    }

    /// Three fingers at once: on the joystick, on the look area and on the button.
    void CheckUiPointers()
    {
        // Nothing is awaited in this method, so the stick is pressed and released within one step
        // of the script, before a later frame could walk the player away from the door. Pointer
        // ids keep the fingers apart: 1 holds the stick, 2 looks and 3 taps.
        UiButton& button = *View().ActionButton();
        const PointerEvent tap{.pointerId = 3, .position = button.Frame().ToScreen({})};
        const auto hits = Ui::HitsAt(tap.position);
        Check(!hits.empty() && hits.front() == &button.Object(), "BUTTON_BLOCKS_LOOK_RAYCAST");

        TouchLookArea& look = *player->lookArea;
        PointerEvent finger{.pointerId = 2, .position = Window::Size() * Vec2{0.7f, 0.6f}};
        // Drags the look finger and tells whether stick and look both still give input. At 1920 by
        // 1080 the finger starts at x 1344, then moves to 1374 and 1394.
        const auto bothSteer = [&](float pixels) {
            finger.delta = {pixels, 0};
            finger.position += finger.delta;
            look.OnDrag(finger);
            return player->joystick->Value().x > 0.5f && look.ConsumeDelta().x > 0;
        };
        HoldJoystick({100, 0}, 1);
        look.OnPointerDown(finger);
        Check(bothSteer(30), "INDEPENDENT_POINTERS");
        button.OnPointerClick(tap);
        Check(bothSteer(20), "BUTTON_WITH_OTHER_POINTERS");
        ReleaseJoystick(1);
        look.OnPointerUp(finger);
    }

    Routine Client()
    {
        co_await Join(*ui->clientButton, 2);
        // The hinge is checked along with the flag: a late client must find the door already swung
        // to 90 degrees, give or take 1, and not merely marked as open.
        const Quat swing = door->Object().Find("Hinge")->LocalRotation();
        Check(door->IsOpen() && Angle(swing, Quat::FromYaw(90)) < 1, "LATE_JOIN_OPEN");
        co_await Warp(DoorSpot, 180);
        Check(View().Caption() == "Закрыть", "CLIENT_CLOSE_HINT");
        View().ActionButton()->Click();
        co_await UntilDoorIs(false);
        Mark("CLIENT_CLOSED");

        co_await UntilDoorIs(true);
        Mark("CLIENT_SEES_HOST_OPEN");
        co_await PressDisconnect(1);

        co_await Join(*ui->clientButton, 2);
        Check(door->IsOpen(), "RECONNECT_STATE");
        co_await Warp(DoorSpot, 180);
        interactor->RequestInteraction();
        co_await UntilDoorIs(false);
        Mark("CLIENT_RECONNECT_INTERACTION");
        co_await Seconds(0.5);
        co_await PressDisconnect();
    }

    Routine Preview()
    {
        co_await Join(*ui->hostButton, 1);
        co_await Warp(DoorSpot, 180);
        Mark("PREVIEW_READY");
        StayUp();
    }

    // The client calls this again after its reconnect, so the interactor and the door are looked
    // up on each call and not kept from the old connection.
    Routine Join(Ref<UiButton> button, size_t players)
    {
        button->Click();
        co_await AwaitPlayers(players);
        interactor = player->interactor;
        door = Single(network->Client().Objects().With<NetworkDoor>());
        for (const Ref<NetworkPlayer>& each : Players())
            Check(each->interactor->ActiveAndEnabled() == each->IsOwner(), "OWNER_INPUT");
    }

    Wait UntilDoorIs(bool open)
    {
        // The wanted state is captured by value because the wait outlives this call.
        return Until([this, open] { return door->IsOpen() == open; });
    }

    InteractionView& View() const { return *interactor->View(); }
    int Rejected() const { return interactor->ServerRejectedRequests(); }

    Ref<PlayerInteractor> interactor;
    Ref<NetworkDoor> door;
};

const bool registered =
    SmokeRegistry::Add<NetworkDoorSmokeTest>({.flag = "-zolvan-door-smoke",
                                              .otherFlags = {PreviewFlag},
                                              .word = "DOOR",
                                              .deadline = 90,
                                              .deadlineFormat = "ZOLVAN_DOOR_TIMEOUT",
                                              .failureFormat = "ZOLVAN_DOOR_FAILED {}"});

} // namespace
} // namespace Zolvan
