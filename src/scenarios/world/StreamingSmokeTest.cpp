/*
 * Takes one session through chunk streaming and checks what stays loaded, what goes and what a
 * broken-off load leaves behind. The mode decides the course: a host waits for a second player and
 * watches it come and go, a client teleports and walks, and a failure run waits for the first
 * chunk to give up. Connected stores the pump, whose chunk states the later checks read. Most
 * moves are a request followed by two waits, Settled and then PumpSettled, so that the checks meet
 * a streamer at rest; two moves skip them on purpose to interrupt a load.
 */
#include "engine/core/Environment.h"
#include "engine/core/Memory.h"
#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/Scenes.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/connection/WorldSession.h"
#include "game/shared/Layers.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "scenarios/harness/FrameMetrics.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/world/Belongings.h"

#include <set>

namespace Zolvan {
namespace {

using ChunkState = ChunkScenePump::State;

/// 43 places, and the tiles of the land around them.
constexpr size_t AuthoredChunks = 630;
constexpr int ParkChunk = 3;
constexpr int FarRoadChunk = 6;
/// The plaza lies north of the first, the far road south of the second.
constexpr float PlazaEdgeZ = -100;
constexpr float FarRoadZ = -390;
// Teleports aim at a height of 0.12, so a player below this limit has dropped through the ground.
constexpr float LowestGround = -0.1f;

bool IsChunkScene(std::string_view name)
{
    return name.starts_with(WorldChunkManifest::ScenePrefix);
}

// Asks the engine's own scene list and not the pump, whose states are already empty after Drained;
// a scene the pump has forgotten would still show up here.
bool LoadedChunkScenes()
{
    return std::ranges::any_of(Scenes::All(),
                               [](const Ref<Scene>& scene) { return IsChunkScene(scene->Name()); });
}

bool InMapScene(const Ref<NetworkPlayer>& player)
{
    return player->Object().GetScene().Name() == WorldSession::MainMap;
}

/// Streaming seen from outside: what a host keeps, what a client lets go, and that teleports and
/// disconnects in the middle of a load leave nothing behind.
class StreamingSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        PressConnect();
        // This branch must come before Connected: a wanted chunk that has failed never becomes
        // Loaded, so PumpSettled would not be met.
        if (mode == "failure") {
            co_await FailRequiredChunk();
            co_return;
        }

        co_await Connected();
        Check(Stream().manifest->chunks.size() == AuthoredChunks, "SEVEN_MANIFEST_CHUNKS");
        Check(InMapScene(player), "PERSISTENT_PLAYER_SCENE");
        const auto suns = Where(Objects::FindAll<Light>(), [](const Light& light) {
            return light.kind == LightKind::Directional;
        });
        Check(Objects::FindAll<NetworkManager>().size() == 1 && suns.size() == 1,
              "SINGLE_MANAGER_SUN");
        Check(CountEnabled<Camera>() == 1, "SINGLE_OWNER_CAMERA");

        if (mode == "host")
            co_await Host();
        else
            co_await Client();
    }

    Routine Host()
    {
        // Permanent chunks have to be loaded; the others pass in whatever state they are.
        const auto kept = [this](const ChunkState& state) {
            return !pump->Permanent(state.Definition) || state.Status == WorldChunkState::Loaded;
        };
        Check(Stream().ServerReady() && std::ranges::all_of(pump->States(), kept),
              "SERVER_ALL_COLLISIONS_READY");
        // The ray runs from height 2 down to -1 at a point beyond FarRoadZ, while the host's own
        // player stays near the plaza. A hit therefore shows that the ground is there without the
        // host's player being close.
        Check(Physics::Raycast({0, 2, -425}, Vec3::Down, 3, Layers::Mask(Layers::Environment)),
              "SERVER_FAR_ROAD_COLLISION");
        const auto sedans =
            Where(Objects::FindAll<VehicleSpawnPoint>(),
                  [](const VehicleSpawnPoint& marker) { return !marker.templateOverride; });
        Check(sedans.size() == 4, "FOUR_VEHICLE_MARKERS");
        Mark("HOST_READY");

        // The waits follow the order of Client: it joins, reaches the far road, disconnects, joins
        // again and leaves, so the count goes 2, 1, 2, 1.
        co_await AwaitPlayers(2);
        co_await Until([this] { return RemotePlayer()->Position().z < FarRoadZ; });
        Check(player->Position().z > PlazaEdgeZ, "PLAYERS_IN_DIFFERENT_CHUNKS");
        Check(std::ranges::all_of(Players(), InMapScene), "VISUAL_UNLOAD_KEEPS_NETWORK_PLAYERS");
        co_await AwaitPlayers(1);
        co_await AwaitPlayers(2);
        Mark("HOST_RECONNECTED");
        co_await AwaitPlayers(1);
    }

    Routine Client()
    {
        const bool walks = mode != "capture";
        // Taken before anything moves, to be compared with what the player owns after the
        // reconnect.
        const Belongings belongings = Belongings::Of(*player);

        co_await Measure("plaza");
        if (walks) {
            co_await TeleportTo({0, 0.12, PlazaEdgeZ}, "ROAD_GATE_APPROACH");
            // At 4 units a second, 8 seconds lead from z -100 to about -132.
            co_await WalkSouth(8, "ROAD_GATE_WALK");
        }
        co_await Teleport(ParkChunk);
        co_await Measure("park");
        loadedAtPark = LoadedChunks();

        // Here the east walls are too far away to be loaded, but near enough to be kept.
        const Vec3 band{7, 0.12, EastWalls().Definition.bounds.min.z - 160};
        co_await TeleportTo(band, "HYSTERESIS_BAND_REQUEST");
        // The walls were loaded on arrival, so only the distance for keeping them counts. The same
        // point reached from the far road, with the walls unloaded, must give the opposite result
        // further down.
        Check(EastWalls().Status == WorldChunkState::Loaded, "HYSTERESIS_RETAINS_LOADED_IN_BAND");
        if (walks) {
            // Some 52 more units south put the player about 212 from the walls' edge, past the
            // distance at which they are kept. WalkSouth does not wait for the streamer, hence
            // PumpSettled after it.
            co_await WalkSouth(13, "WALK_ACROSS_UNLOAD_BOUNDARY");
            co_await PumpSettled();
            Check(EastWalls().Status == WorldChunkState::Unloaded, "WALK_UNLOADS_EAST");
        }

        co_await Teleport(FarRoadChunk);
        Check(player->Position().z < FarRoadZ, "ROAD_TELEPORT_SAFE");
        Check(LetGoOfThePark(), "CLIENT_UNLOADS_DISTANT_VISUALS");
        Check(OwnedPlayer(), "OWNER_SURVIVES_VISUAL_UNLOAD");
        co_await Measure("road");
        co_await Seconds(1);
        if (!walks)
            co_return co_await Leave();

        co_await TeleportTo(band, "HYSTERESIS_RETURN_BAND");
        Check(EastWalls().Status == WorldChunkState::Unloaded,
              "HYSTERESIS_DOES_NOT_RELOAD_IN_BAND");
        // The park has to be let go first, since StartLoadingThePark waits for an operation to
        // begin and would find none if all were loaded.
        co_await Teleport(FarRoadChunk);

        co_await StartLoadingThePark();
        // Sent while the park is still loading; only the set of chunks left at the end is judged.
        Stream().DevelopmentTeleport(FarRoadChunk);
        co_await Until(Settled);
        co_await PumpSettled();
        Check(LetGoOfThePark(), "RAPID_TELEPORT_FINAL_SET");
        AssertNoDuplicates();

        co_await StartLoadingThePark();
        ui->CancelAccountConnection();
        co_await Drained();
        Check(!LoadedChunkScenes(), "DISCONNECT_DRAINS_IN_FLIGHT_SCENES");

        ui->RequestAccountConnection(false);
        co_await Connected();
        Check(Belongings::Of(*player) == belongings, "RECONNECT_PROGRESS_PRESERVED");
        Check(player->Position().z > PlazaEdgeZ, "RECONNECT_SAFE_SPAWN");
        AssertNoDuplicates();
        ui->CancelAccountConnection();
        co_await Drained();
    }

    // Nothing here disconnects: the session has to end by itself once the chunk fails, and Drained
    // waits for that. Asking for the third attempt together with Failed keeps an earlier failed
    // attempt from ending the wait.
    Routine FailRequiredChunk()
    {
        co_await Until([] { return bool(WorldChunkStreamer::Active()); });
        pump = Stream().Pump();
        co_await Until([this] {
            const auto& states = pump->States();
            return !states.empty() && states[0].Attempts == 3 &&
                   states[0].Status == WorldChunkState::Failed;
        });
        co_await Drained();
        Check(!LoadedChunkScenes(), "FAILED_REQUIRED_CHUNK_SAFE_DISCONNECT");
    }

    Routine Connected()
    {
        co_await EnterWorld();
        pump = Stream().Pump();
        co_await PumpSettled();
    }

    // Both halves are needed: no operation may be running, and each chunk must be in the state
    // that its Wanted flag asks for. An empty list of states passes.
    Wait PumpSettled() const
    {
        return Until([this] {
            return pump->ActiveOperations() == 0 &&
                   std::ranges::all_of(pump->States(), [](const ChunkState& state) {
                       return state.Status ==
                              (state.Wanted ? WorldChunkState::Loaded : WorldChunkState::Unloaded);
                   });
        });
    }

    // Needs pump to be set, and keeps reading it after the players are gone.
    Wait Drained() const
    {
        return Until([this] {
            return Players().empty() && pump->ActiveOperations() == 0 && pump->States().empty();
        });
    }

    // Returns with the load still under way, so that the caller can interrupt it.
    Routine StartLoadingThePark()
    {
        Stream().DevelopmentTeleport(ParkChunk);
        co_await Until([this] { return pump->ActiveOperations() > 0; });
    }

    Routine TeleportTo(Vec3 point, std::string label)
    {
        Check(Stream().DevelopmentTeleportTo(point), label);
        co_await Until(Settled);
        co_await PumpSettled();
    }

    Routine Teleport(int chunk)
    {
        Check(Stream().DevelopmentTeleport(chunk), fmt::format("TELEPORT_REQUEST_{}", chunk));
        // Checked before the first wait, in the same frame as the request, because the motor is
        // enabled again once the ground is there.
        Check(!player->motor->Enabled(), "MOVEMENT_FROZEN_UNTIL_SURFACE");
        co_await Until(Settled);
        co_await PumpSettled();
        Check(player->motor->Enabled() && player->Position().y > LowestGround,
              "READY_ON_SOLID_SURFACE");
        AssertNoDuplicates();
    }

    /// Time behind the loading curtain does not count.
    Routine WalkSouth(float seconds, std::string label)
    {
        const float startZ = player->Position().z;
        // The frame wait sits in the loop's step so that continue passes through it too; otherwise
        // an unready stream would spin here without a new frame.
        for (float walked = 0; walked < seconds; co_await NextFrame()) {
            // Repeated each frame, so the motor stays off even if something enables it during the
            // walk, and the controller alone moves the player.
            player->motor->SetEnabled(false);
            if (!Stream().Ready() || !player->characterController->Enabled())
                continue;
            player->characterController->Move(Vec3(0, -2, -4) * Clock::Delta());
            walked += Clock::Delta();
        }
        player->motor->SetEnabled(true);
        // The walk makes 4 units a second and 3.8 are demanded: 8 seconds must bring at least 30.4
        // of the 32.
        Check(player->Position().z < startZ - 3.8f * seconds && player->Position().y > LowestGround,
              label);
    }

    Routine Measure(std::string point)
    {
        Mark("MEASURE " + point);
        co_await Seconds(2);
        const FrameMetrics cost = co_await FrameMetrics::Sample(6);
        Mark(fmt::format("METRICS point={} fps={:.1f} draws={} triangles={} gcMax={} "
                         "spikeMs={:.1f} allocated={} streamerSteadyGC={} chunks={}",
                         point, cost.framesPerSecond, cost.drawCalls, cost.triangles,
                         cost.mostAllocated, cost.longestFrameMs, Memory::AllocatedBytes(),
                         pump->SteadyEvaluationMaxGC(), LoadedChunks().size()));
        if (mode == "capture" && !Environment::Get("ZOLVAN_CAPTURE_DIR").value_or("").empty())
            co_await Shot(point, {.inCaptureFolder = true, .leadSeconds = 0, .settleSeconds = 0.5});
    }

    void AssertNoDuplicates()
    {
        std::set<std::string> seen;
        for (const Ref<Scene>& scene : Scenes::All())
            Check(seen.insert(scene->Name()).second, "NO_DUPLICATE_SCENE");
    }

    const ChunkState& EastWalls() const
    {
        // An index from the manifest is used on the pump's states, so both must keep the same
        // order.
        return pump->States().at(Stream().manifest->IndexOf("Chunk_East_Walls"));
    }

    std::set<std::string> LoadedChunks() const
    {
        std::set<std::string> ids;
        for (const ChunkState& state : pump->States()) {
            if (state.Status == WorldChunkState::Loaded)
                ids.insert(state.Definition.id);
        }
        return ids;
    }

    // True as soon as one chunk loaded at the park is gone, not only when all are: with a and b at
    // the park and b and c now, a is missing. It needs loadedAtPark to be filled, as an empty set
    // is included in any other and gives false.
    bool LetGoOfThePark() const { return !std::ranges::includes(LoadedChunks(), loadedAtPark); }

    Ref<ChunkScenePump> pump;
    std::set<std::string> loadedAtPark;
};

// Initialising this constant is what registers the test; its value is not read here.
const bool registered = SmokeRegistry::Add<StreamingSmokeTest>({
    .flag = "-zolvan-stream-smoke",
    .objectName = "StreamingSmokeTest",
    .word = "STREAM",
    .deadline = 300,
    .deadlineFormat = "ZOLVAN_STREAM_TIMEOUT",
    .failureFormat = "ZOLVAN_STREAM_FAIL {}",
});

} // namespace

} // namespace Zolvan
