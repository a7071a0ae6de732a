/*
 * Holds the local player still until the chunks around a goal are loaded, and completes teleports
 * once there is ground to stand on. Connection events attach the streamer to the pump and detach
 * it. BindOwner and TransferOwnerTo block the owner and ask for an evaluation; RefreshSafety then
 * moves, frees or rescues them according to what is loaded. SetReady changes the ready flag and
 * the owner's block together and needs an owner, so code that drops the owner clears the flag
 * directly.
 */
#include "game/world/streaming/WorldChunkStreamer.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/scene/Objects.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/session/player/Bystanders.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/WaterSurface.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/LoadingCurtain.h"

namespace Zolvan {
namespace {

constexpr double CurtainRefreshSeconds = 0.25;
// For this long after a teleport, RefreshSafety keeps making room for the owner at the arrival
// point.
constexpr double ArrivalSeconds = 1;
constexpr LayerMask Ground = Layers::Mask(Layers::Environment);

/// A point less than this above deep water is meant to be in it.
constexpr float WaterReach = 0.6f;
/// Ground is looked for this far above and below a point.
constexpr float GroundReach = 2;
// Added to the ground found, so a hit at height 10 puts the feet at 10.12.
constexpr float LandingHeight = 0.12f;
/// Whoever is below this has fallen out of the city. Its deepest home is at -484.
constexpr float LowestHeight = -520;

Ref<WorldChunkStreamer> active;

bool RoomToStand(Vec3 feet)
{
    // The capsule's lower point is 0.4 above the feet, more than the radius, so level floor
    // beneath them is not taken for an obstacle.
    constexpr float Radius = 0.34f;
    return !Physics::AnyInCapsule(feet + Vec3::Up * 0.4f, feet + Vec3::Up * 1.5f, Radius, Ground);
}

void LeaveGame()
{
    if (const auto screen = Objects::FindFirst<NetworkConnectionUI>())
        screen->CancelAccountConnection();
}

} // namespace

Ref<WorldChunkStreamer> WorldChunkStreamer::Active()
{
    return active;
}

Ref<NetworkPlayer> WorldChunkStreamer::ActiveOwner()
{
    return active ? active->owner : nullptr;
}

bool WorldChunkStreamer::ServerReady() const
{
    return serverRole && pump && pump->AllServerLoaded();
}

Vec3 WorldChunkStreamer::Goal() const
{
    // While a teleport is pending its destination comes first, so the chunks there are wanted
    // before the owner is moved.
    if (teleportPending)
        return destination;
    if (!owner)
        return FirstSpawn();
    return owner->VehicleSeat() ? owner->VehicleSeat()->Position() : owner->Position();
}

Vec3 WorldChunkStreamer::ViewGoal() const
{
    const Ref<AccountDebugFlight> flight = owner ? owner->Get<AccountDebugFlight>() : nullptr;
    return flight && flight->Active() ? flight->Focus() : Goal();
}

Vec3 WorldChunkStreamer::FirstSpawn() const
{
    // The map needs at least one spawn point, already when the streamer is created.
    return Require<WorldMap>().spawnPoints.at(0)->Position();
}

// Needs the pump, which OnCreated sets. The place of binding serves as lastSafe until a better one
// is confirmed.
void WorldChunkStreamer::BindOwner(NetworkPlayer& player)
{
    owner = player;
    lastSafe = player.Position();
    SetReady(false);
    pump->RequestEvaluation();
}

void WorldChunkStreamer::ForgetOwner(const NetworkPlayer& player)
{
    // A call for a player who is no longer the owner must not clear the state of the present one.
    if (owner != &player)
        return;
    owner = nullptr;
    ready = false;
    teleportPending = false;
}

bool WorldChunkStreamer::TransferOwnerTo(Vec3 point)
{
    if (!owner || disconnected || owner->InTransport())
        return false;

    notice = {};
    destination = point;
    teleportPending = true;
    // A new destination gets a fallback of its own, even if the last trouble has used one.
    failedFallback = false;
    SetReady(false);
    pump->RequestEvaluation();
    return true;
}

bool WorldChunkStreamer::DevelopmentTeleport(int index)
{
    return index >= 0 && index < int(manifest->chunks.size()) &&
           TransferOwnerTo(manifest->chunks[index].safePoint);
}

// The order matters: a rescue from a fall may set a teleport, a loaded teleport is then carried
// out, and only after that is the owner freed or a failure handled.
void WorldChunkStreamer::RefreshSafety()
{
    if (disconnected || !owner)
        return;
    // Not repeated while a teleport is pending, or each evaluation would start the rescue again.
    if (owner->Position().y < LowestHeight && !teleportPending)
        TransferOwnerTo(FirstSpawn());

    // Goal is read after the rescue above, so it may already be the first spawn.
    const bool loaded = pump->NeighborhoodLoaded(Goal(), true);
    if (loaded && teleportPending) {
        // Tried only once the surroundings are loaded; before that, ground could be missing merely
        // because its chunk is.
        const std::optional<Vec3> stand = TryStand(destination);
        if (!stand) {
            ReturnToSafety("No safe ground at teleport destination");
            // ReturnToSafety has settled whether the owner is blocked, and SetReady(loaded) below
            // would overrule it.
            return;
        }
        MoveOwner(*stand);
        arriving.Start(ArrivalSeconds);
        notice = {};
        teleportPending = false;
    } else if (!arriving.Ready() && MustMakeRoom(arrival, *owner)) {
        MoveOwner(arrival);
    }

    SetReady(loaded);
    if (ready) {
        // A place without ground in reach, as high in a jump, is not remembered, and the earlier
        // lastSafe stays.
        if (TryStand(owner->Position()))
            lastSafe = owner->Position();
        // The owner is well again, so a later failure may use the fallback.
        failedFallback = false;
    } else if (pump->BlockingFailure(Goal())) {
        ReturnToSafety("Required chunk failed after bounded retries");
    }
}

std::optional<Vec3> WorldChunkStreamer::TryStand(Vec3 point)
{
    Vec3 stand;
    // With deep water at level 5, a point at 5.5 is below 5.6 and becomes a swimmer's place; one
    // at 5.7 needs ground. For a point at height 10 the ray runs from 12 down to 8.
    const std::optional<float> level = WaterSurface::Deep(point);
    if (level && point.y < *level + WaterReach)
        stand = point.WithY(*level - WaterSurface::SwimmerDepth);
    else if (const auto hit = Physics::Raycast(point + Vec3::Up * GroundReach, Vec3::Down,
                                               2 * GroundReach, Ground))
        stand = hit->point + Vec3::Up * LandingHeight;
    else
        return std::nullopt;
    return RoomToStand(stand) ? std::optional(stand) : std::nullopt;
}

std::string WorldChunkStreamer::Diagnostics() const
{
    constexpr double MiB = 1 << 20;
    if (!pump)
        return "Chunks: preparing";

    std::string text = fmt::format("Chunk: {} | operations {}/1\n", pump->CurrentId(Goal()),
                                   pump->ActiveOperations());
    for (const ChunkScenePump::State& state : pump->States()) {
        // The city has hundreds of chunks, and nearly all of them are far away.
        if (state.Status == WorldChunkState::Unloaded && !state.Wanted)
            continue;
        std::string_view name = state.Definition.id;
        // Shortens the line: Chunk_A1 is shown as A1.
        if (name.starts_with(WorldChunkManifest::ScenePrefix))
            name.remove_prefix(WorldChunkManifest::ScenePrefix.size());
        text +=
            fmt::format("{}: {}{}  ", name, ToString(state.Status), state.Visible ? " [V]" : "");
    }
    text += fmt::format("\nLast load {:.1f} ms | unload alloc {:.1f} → {:.1f} MiB",
                        pump->LastLoadMs(), pump->BeforeUnload() / MiB, pump->AfterUnload() / MiB);
    if (!notice.empty())
        text += fmt::format("\n{}", notice);
    return text;
}

void WorldChunkStreamer::OnCreated()
{
    active = this;
    lastSafe = FirstSpawn();
    if (const Ref<NetworkManager> network = NetworkManager::Active()) {
        // Read before Attach, because the pump asks for the role when it adopts the streamer.
        serverRole = network->Server().Started();
        network->Client().StateChanged.Subscribe(*this, &WorldChunkStreamer::OnClientState);
        network->Server().StateChanged.Subscribe(*this, &WorldChunkStreamer::OnServerState);
    }
    pump = ChunkScenePump::Get();
    pump->Attach(*this);
    if (!Application::IsBatchMode())
        curtain = LoadingCurtain::Build(Object(), LeaveGame);
}

void WorldChunkStreamer::OnFrame()
{
    if (!curtain || !nextUI.TryStart(CurtainRefreshSeconds))
        return;
    const Ref<NetworkManager> network = NetworkManager::Active();
    // A process that runs only a server has no started client, so its curtain stays hidden.
    if (!disconnected && !ready && network && network->Client().Started())
        curtain->Show(notice, pump->ShortStatus());
    else
        curtain->Hide();
}

void WorldChunkStreamer::OnDestroyed()
{
    if (pump)
        pump->Detach(*this);
}

void WorldChunkStreamer::OnClientState(ConnectionState state)
{
    // In a server role, OnServerState alone decides when to attach and detach.
    if (serverRole)
        return;
    // Started matters only after a Detach, since OnCreated has attached the streamer already.
    if (state == ConnectionState::Started && disconnected)
        Resume();
    else if (state == ConnectionState::Stopped)
        Detach();
}

void WorldChunkStreamer::OnServerState(ConnectionState state)
{
    if (state == ConnectionState::Started && disconnected) {
        // Set before Resume, so that the pump adopts the streamer in its server role.
        serverRole = true;
        Resume();
    } else if (state == ConnectionState::Stopped) {
        Detach();
        // This process may join someone else's server next.
        serverRole = false;
    }
}

// Repeated stops do nothing, since the first sets disconnected; until Resume clears it, teleports
// are refused too.
void WorldChunkStreamer::Detach()
{
    if (std::exchange(disconnected, true))
        return;
    owner = nullptr;
    ready = false;
    pump->Detach(*this);
    if (curtain)
        curtain->Hide();
}

void WorldChunkStreamer::Resume()
{
    notice = {};
    disconnected = false;
    failedFallback = false;
    // Set directly, since Detach has dropped the owner that SetReady would need.
    ready = false;
    teleportPending = false;
    pump->Attach(*this);
}

void WorldChunkStreamer::SetReady(bool value)
{
    ready = value;
    owner->SetStreamingBlocked(!ready);
}

void WorldChunkStreamer::MoveOwner(Vec3 point)
{
    // Keeps the place actually used, which may lie beside the one asked for; RefreshSafety
    // compares and repeats the move from there.
    arrival = BesideBystanders(point, *owner);
    owner->Require<Walker>().Teleport(arrival);
    // Follows the walker's move, so that the replicated transform jumps from the new position.
    if (const auto replicated = owner->Get<NetworkTransform>())
        replicated->TeleportNow();
    if (owner->cameraController)
        owner->cameraController->ResetView();
}

// Acts once per trouble; further calls return at once until the owner is ready again or a new
// transfer begins. It waits for no loading and uses only places whose surroundings are in now.
void WorldChunkStreamer::ReturnToSafety(std::string_view reason)
{
    if (std::exchange(failedFallback, true))
        return;
    if (notice.empty())
        Log::Error("ZOLVAN_STREAM_FALLBACK {}", reason);
    // The notice is a view, so it must point at text that lasts, as a literal does.
    notice = "Не удалось загрузить участок. Возврат в безопасную точку.";
    // Goal goes back to the owner's own position, so the failed destination no longer counts.
    teleportPending = false;
    pump->RequestEvaluation();

    // The first spawn is preferred; lastSafe is the second choice and must pass the same test of
    // loaded surroundings.
    const Vec3 refuge = pump->NeighborhoodLoaded(FirstSpawn(), true) ? FirstSpawn() : lastSafe;
    const std::optional<Vec3> stand =
        pump->NeighborhoodLoaded(refuge, true) ? TryStand(refuge) : std::nullopt;
    // Without a place to stand the owner stays blocked and the connection is given up.
    SetReady(stand.has_value());
    if (stand)
        MoveOwner(*stand);
    else
        LeaveGame();
}

} // namespace Zolvan
