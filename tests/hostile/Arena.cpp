/*
 * Brings up a whole game server in the process and moves it frame by frame on a manual clock. The
 * constructor loads the scene, waits for the world, and joins one character so that the callable
 * kinds can be listed. Afterwards callers use Join() to bring characters in, Step() to let time
 * pass and Empty() to clear the server for the next input. Each wait goes through StepUntil(),
 * which turns a server that stops responding into a fault.
 */
#include "hostile/Arena.h"

#include "content/Content.h"
#include "content/session/SessionContent.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/net/WireFingerprint.h"
#include "engine/net/internal/Protocol.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "hostile/CharacterStore.h"
#include "hostile/Landmarks.h"
#include "hostile/Means.h"
#include "hostile/Verdict.h"

#include <thread>

namespace Zolvan::Hostile {
namespace {

/// Wednesday 15 July 2026, noon in Moscow.
constexpr double StartUtc = 1'784'106'000;
constexpr float LongestPhysicsFrame = 0.06f;
// At the usual 30 frames a second this is 20 seconds of game time.
constexpr int MostFramesToWait = 600;

} // namespace

Arena::Arena()
{
    setenv("GAME_SERVER_CREDENTIAL", StandInBackend::Credential, 1);
    setenv("ZOLVAN_FORECAST_URL", "http://127.0.0.1:9", 1);
    SetDay(0);
    // Subscribed before any content is registered, so an exception logged while loading is a fault
    // too.
    Log::Written().Subscribe(*this, [](Log::Level, std::string_view line) {
        if (line.starts_with("Unhandled exception:"))
            Fault(line);
    });

    RegisterContent();
    Scenes::SetActive(Scenes::LoadNow(StartSceneName));
    network = NetworkManager::Active();
    Step();
    if (!Server().Start(0))
        Fault("the server does not start");
    while (!network->Require<WorldSession>().Ready() ||
           Server().Objects().With<NetworkVehicle>().empty()) {
        // Scenes are built on other threads, in real time.
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // Tiny steps keep the game clock almost still while the loading threads get their real
        // time.
        Step(0.001);
    }

    landmarks = FindLandmarks();
    // This store lasts as long as the constructor, so Empty() below must see the character saved
    // before it goes.
    CharacterStore store;
    // A player's calls can be listed only while one is spawned.
    Join(store.Add(CharacterWith(0)));
    calls.emplace();
    Empty();
}

Arena::~Arena()
{
    FrameLoop::Clear();
}

void Arena::SetDay(int day)
{
    // The time is absolute: day 2 is StartUtc + 172,800 seconds, however far earlier inputs moved
    // the clock.
    constexpr int DaySeconds = 86'400;
    Clock::UseManualTime(StartUtc + day * DaySeconds);
}

// A usual frame of 0.033 s runs at scale 1. For one above 0.06 s the scale is chosen so that a
// delta of MaximumDelta comes to 0.06 s of scaled time. It is set anew on each call, so a long
// wait does not slow the frames after it.
void Arena::Step(double seconds)
{
    // Cooldowns run on unscaled time, and catching the physics up would cost most of a run.
    Clock::SetScale(seconds > LongestPhysicsFrame ? LongestPhysicsFrame / Clock::MaximumDelta : 1);
    Clock::Advance(seconds);
    FrameLoop::Step();
}

// The order is that of a real client: fingerprint and ticket first, then the loaded scene once
// authenticated. It returns after the object exists, so callers may use FirstObject() at once.
ConnectionPtr Arena::Join(const std::string& ticket)
{
    const ConnectionPtr connection = Server().AcceptDetached();
    WireWriter packet;
    WriteMessage(packet, Message::Broadcast, {}, WireMessage.id, WireFingerprint::Ours());
    WriteMessage(packet, Message::Broadcast, {}, TicketMessage.id,
                 std::string(GameTicketAuthenticator::WirePrefix) + ticket);
    Server().Receive(connection, packet.Bytes());
    StepUntil([&] { return connection->IsAuthenticated(); }, "a stored character is not admitted");

    packet.Clear();
    WriteMessage(packet, Message::SceneLoaded, {}, std::string(WorldSession::MainMap));
    Server().Receive(connection, packet.Bytes());
    StepUntil([&] { return bool(connection->FirstObject()); }, "a stored character is not spawned");
    return connection;
}

void Arena::Empty()
{
    for (const ConnectionPtr& connection : Server().Connections())
        connection->Disconnect();
    StepUntil(
        [this] {
            // Connections vanish before their saves are finished, so both are awaited; the store
            // that answers the saves may be destroyed right afterwards.
            return Server().Connections().empty() &&
                   network->Require<CharacterPersistence>().PendingCount() == 0;
        },
        "a character that left is not saved");
}

// The condition is tested before the first step, so one that already holds costs no frame.
void Arena::StepUntil(const std::function<bool()>& condition, std::string_view what)
{
    for (int frames = 0; !condition(); ++frames) {
        if (frames == MostFramesToWait)
            Fault(what);
        Step();
    }
}

} // namespace Zolvan::Hostile
