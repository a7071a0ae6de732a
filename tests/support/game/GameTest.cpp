/*
 * Starts the game against the in-process backend and gives tests helpers that wait for hosting,
 * leaving and saving to finish. The constructor points the environment at the backend, loads the
 * scenes and looks up network and screen. Host then presses the real panel's button and fills
 * player, which Place needs. The waits run frames, and those same frames let the backend answer.
 */
#include "support/game/GameTest.h"

#include "content/Content.h"
#include "content/session/SessionContent.h"
#include "engine/core/CommandLine.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/UiButton.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"

#include <arpa/inet.h>
#include <unistd.h>

namespace Zolvan {
namespace {

/// Tests run side by side, so none may take the game's own port.
uint16_t FreePort()
{
    // The port in the zeroed address is 0, which makes bind choose an unused one, and getsockname
    // reads it back. A failure in either yields 0.
    const int probe = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    const bool found = bind(probe, generic, size) == 0 && getsockname(probe, generic, &size) == 0;
    close(probe);
    return found ? ntohs(address.sin_port) : 0;
}

} // namespace

GameTest::GameTest()
{
    // The member backend is already listening when this body runs, so its URL holds the actual
    // port.
    setenv("ZOLVAN_BACKEND_URL", backend.Url().c_str(), 1);
    setenv("GAME_SERVER_CREDENTIAL", StandInBackend::Credential, 1);
    setenv("ZOLVAN_TEST_LOGIN", StandInBackend::Login, 1);
    setenv("ZOLVAN_TEST_PASSWORD", StandInBackend::Password, 1);
    CommandLine::Set({"-zolvan-room-map"});

    RegisterContent();
    Scenes::SetActive(Scenes::LoadNow(StartSceneName));
    // Now, since a load in the background would race the test's clock.
    Scenes::LoadNow(WorldSession::RoomMap);
    network = NetworkManager::Active();
    screen = Objects::FindOnly<NetworkConnectionUI>();
    Step();
}

GameTest::~GameTest()
{
    // Members outlive this body, so backend still exists while the frame loop is cleared.
    FrameLoop::Clear();
    CommandLine::Set({});
    for (const char* name : {"ZOLVAN_BACKEND_URL", "GAME_SERVER_CREDENTIAL", "ZOLVAN_TEST_LOGIN",
                             "ZOLVAN_TEST_PASSWORD"})
        unsetenv(name);
}

void GameTest::Host()
{
    screen->port = FreePort();
    screen->hostButton->Click();
    Await([this] { return static_cast<bool>(player = NetworkPlayer::Local()); });
    RunFor(0.2);
}

void GameTest::Leave()
{
    screen->CancelAccountConnection();
    Await([this] { return screen->IsIdle(); });
    Saved();
}

const CharacterSnapshot& GameTest::Saved()
{
    // The result refers to the live record, which later saves change, so a test that compares
    // before and after needs a copy.
    Await([this] { return network->Require<CharacterPersistence>().PendingCount() == 0; });
    return backend.character;
}

void GameTest::Place(Vec3 position, float yaw)
{
    player->Object().SetPose(position, Quat::FromYaw(yaw));
    player->cameraController->ResetView();
    RunFor(0.35);
}

NetworkPlayer& GameTest::SpawnBystander(Vec3 position)
{
    SceneObject& object =
        Resources::Require<ObjectTemplate>(PlayerTemplateName)->Instantiate({position, {}});
    network->Server().Spawn(object);
    RunFor(0.1);
    return object.Require<NetworkPlayer>();
}

void GameTest::Await(const std::function<bool()>& condition, double seconds, int line)
{
    // The default line is that of the call to Await, so a timeout inside Host names a line in this
    // file, not in the test.
    if (!RunUntil(condition, seconds))
        throw std::runtime_error(fmt::format("the wait on line {} ran out", line));
}

} // namespace Zolvan
