/*
 * Presses the login button and follows one of two outcomes. In mode "lost" the attempt must end
 * back on the login panel with a message; in the other modes the player must spawn, gain control,
 * walk by joystick and leave.
 */
#include "engine/physics/Walker.h"
#include "engine/scene/Scene.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/connection/WorldSession.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr double WaitSeconds = 60;

/// The less usual ways into the game: a server known by name, and the prototype map.
class JoiningSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        Press("LoginButton");
        return mode == "lost" ? FindNoServer() : Stroll();
    }

    Routine FindNoServer()
    {
        // Without this check, an attempt that never began would satisfy the wait below at once.
        Check(!ui->IsIdle(), "TRIES_TO_JOIN");
        co_await Until([this] { return ui->IsIdle(); }, "GIVES_UP", WaitSeconds);
        Check(ui->PanelVisible() && !ui->Login()->Busy() &&
                  ui->Login()->Message() == "Сервер пока недоступен. Попробуйте войти позже.",
              "TOLD_ON_LOGIN_PANEL");
    }

    Routine Stroll()
    {
        co_await AwaitPlayers(1, "JOINED", WaitSeconds);
        // The scene is read from the player's object, so this comes after the join.
        if (mode == "legacy")
            Check(player->Object().GetScene().Name() == WorldSession::LegacyMap, "ON_LEGACY_MAP");
        co_await Until([this] { return player->CanUseActions(); }, "IN_CONTROL", WaitSeconds);

        const Vec3 start = player->Position();
        // The stick stays pushed until the player is more than 3 away from the start, measured
        // flat.
        HoldJoystick({0, 100});
        co_await Until([&] { return FlatDistance(start, player->Position()) > 3; }, "WALKED",
                       WaitSeconds);
        ReleaseJoystick();
        Check(player->characterController->Grounded(), "ON_THE_GROUND");
        co_await Leave();
    }
};

const bool registered = SmokeRegistry::Add<JoiningSmokeTest>(
    {.flag = "-zolvan-joining-smoke", .objectName = "JoiningSmokeTest", .word = "JOINING"});

} // namespace
} // namespace Zolvan
