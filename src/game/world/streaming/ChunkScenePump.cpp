/*
 * Decides which chunks the attached streamer wants and which of them are shown, and answers
 * whether the chunks around a point are loaded. Each poll gathers a server's goals, marks the
 * chunks, and then marks what the wanted ones depend on. Attaching and detaching record the
 * desired streamer and raise the generation; polling pauses until the current streamer and its
 * generation match them.
 */
#include "game/world/streaming/ChunkScenePump.h"

#include "engine/core/Memory.h"
#include "engine/render/Renderer.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr std::string_view BackgroundChunk = "Chunk_Background";
/// Metres by which loading runs ahead of the far clip.
constexpr float SightMargin = 24;
constexpr float SmallestKeepMargin = 40;

} // namespace

ChunkScenePump& ChunkScenePump::Get()
{
    static Ref<ChunkScenePump> instance;
    if (!instance) {
        SceneObject& holder = SceneObject::Create("ChunkSceneOperations");
        holder.OutliveScenes();
        instance = holder.Add<ChunkScenePump>();
    }
    return *instance;
}

void ChunkScenePump::Attach(WorldChunkStreamer& streamer)
{
    desired = streamer;
    // A new generation counts as a switch even when the same streamer attaches again.
    ++generation;
    RequestEvaluation();
}

void ChunkScenePump::Detach(const WorldChunkStreamer& streamer)
{
    // A streamer that has been replaced must not detach its successor.
    if (desired != &streamer)
        return;
    desired = nullptr;
    ++generation;
}

bool ChunkScenePump::Near(const WorldChunkDefinition& chunk, Vec3 point, float distance)
{
    return chunk.DistanceSquaredTo(point) <= distance * distance;
}

float ChunkScenePump::VisualDistance(const WorldChunkDefinition& chunk, bool retaining,
                                     float farClip)
{
    const float keepMargin =
        std::max(chunk.unloadDistance - chunk.loadDistance, SmallestKeepMargin);
    // With load distance 100, unload distance 120 and far clip 150, a chunk is taken in at 174
    // metres and kept to 214, since the margin is at least 40.
    return std::max(chunk.loadDistance, farClip + SightMargin) + (retaining ? keepMargin : 0);
}

// A renderer that was forced off to begin with stays off even when its chunk is shown.
void ChunkScenePump::SetVisibility(const std::vector<Ref<Renderer>>& renderers,
                                   const std::vector<bool>& originalForceOff, bool visible)
{
    for (size_t i = 0; i < renderers.size(); ++i) {
        if (renderers[i])
            renderers[i]->forceOff = originalForceOff.at(i) || !visible;
    }
}

bool ChunkScenePump::Permanent(const WorldChunkDefinition& chunk) const
{
    return chunk.serverRequired && (!streamServerDistricts || chunk.required);
}

// Streaming server districts moves server-required chunks from permanent to streamed, unless they
// are also required.
bool ChunkScenePump::Streamed(const WorldChunkDefinition& chunk) const
{
    return chunk.serverStreamed ||
           (streamServerDistricts && chunk.serverRequired && !chunk.required);
}

// Looks at direct dependencies only; a negative index counts as not loaded.
bool ChunkScenePump::DependenciesLoaded(const State& state) const
{
    return std::ranges::all_of(state.Dependencies, [this](int index) {
        return index >= 0 && states[index].Status == WorldChunkState::Loaded;
    });
}

bool ChunkScenePump::Switching() const
{
    return desired != current || generation != currentGeneration;
}

bool ChunkScenePump::Usable(const State& state) const
{
    return state.Status == WorldChunkState::Loaded && DependenciesLoaded(state);
}

// A failure with attempts left does not count yet.
bool ChunkScenePump::GivenUp(const State& state) const
{
    return state.Status == WorldChunkState::Failed && state.Attempts >= manifest->maxAttempts;
}

// Required chunks count at any distance. For safety alone the manifest's one radius holds;
// otherwise each chunk brings its own.
bool ChunkScenePump::NeighborhoodLoaded(Vec3 point, bool safetyOnly) const
{
    return Serving() && std::ranges::all_of(states, [&](const State& state) {
               const WorldChunkDefinition& chunk = state.Definition;
               const float radius = safetyOnly ? manifest->safetyDistance : chunk.loadDistance;
               return !(chunk.required || Near(chunk, point, radius)) || Usable(state);
           });
}

bool ChunkScenePump::BlockingFailure(Vec3 point) const
{
    return std::ranges::any_of(states, [&](const State& state) {
        return GivenUp(state) && (state.Definition.required ||
                                  Near(state.Definition, point, manifest->safetyDistance));
    });
}

bool ChunkScenePump::ServerRoadLoaded(Vec3 point) const
{
    // The grid's cells allow for the safety distance, so one lookup is enough here, and `Near`
    // drops the chunks that are farther off.
    return server && Serving() && std::ranges::all_of(grid.Around(point), [&](int index) {
               const State& state = states[index];
               const WorldChunkDefinition& chunk = state.Definition;
               return !Near(chunk, point, manifest->safetyDistance) ||
                      !(Permanent(chunk) || Streamed(chunk)) || Usable(state);
           });
}

bool ChunkScenePump::AllServerLoaded() const
{
    const auto missing = [this](const State& state) {
        return Permanent(state.Definition) && state.Status != WorldChunkState::Loaded;
    };
    if (!server || !Serving() || std::ranges::any_of(states, missing))
        return false;
    // Streamed districts are not all expected, just those around the current goal.
    return !streamServerDistricts || ServerRoadLoaded(current->Goal());
}

std::string_view ChunkScenePump::CurrentId(Vec3 point) const
{
    // The bounds decide; among those that hold the point, the nearest safe point does.
    constexpr double BoundsWeight = 100'000;
    std::string_view best = "Transit";
    double bestScore = Math::Infinity;
    for (const State& state : states) {
        const WorldChunkDefinition& chunk = state.Definition;
        // One metre outside the bounds costs 100,000, as much as a safe point about 316 metres
        // away.
        const double score = chunk.DistanceSquaredTo(point) * BoundsWeight +
                             (chunk.safePoint - point).Flat().LengthSquared();
        if (score < bestScore && chunk.id != BackgroundChunk) {
            best = chunk.id;
            bestScore = score;
        }
    }
    return best;
}

void ChunkScenePump::OnCreated()
{
    Run(Schedule());
}

void ChunkScenePump::OnFrame()
{
    // Each chunk takes a few frames, and a server is of no use until its own are in.
    if (server && activeOperations > 0 && Serving() && !AllServerLoaded())
        FrameLoop::Hurry();

    // The cooldown is tested last, so that a switch does not use up a poll.
    if (!current || Switching() || !nextPoll.TryStart(manifest->pollSeconds))
        return;
    // Read beforehand, so the peak covers only polls that began with nothing in progress.
    const bool steady = activeOperations == 0 && current->Ready() && !current->TeleportPending();
    AllocationMeter allocations;
    Evaluate();
    current->RefreshSafety();
    if (steady)
        steadyEvaluationMaxGC = std::max(steadyEvaluationMaxGC, allocations.Lap());
}

void ChunkScenePump::Evaluate()
{
    const Vec3 goal = current->Goal();
    const Vec3 viewGoal = current->ViewGoal();
    const bool hasViewer = bool(current->Owner());
    const float farClip = CityGraphics::TopDownDrawDistance();
    CollectServerGoals(goal);

    for (State& state : states) {
        const WorldChunkDefinition& chunk = state.Definition;
        // `VisualWanted` still holds the last poll's answer here, which widens the distance for a
        // chunk already wanted and stops it flickering at the edge.
        const float sight = VisualDistance(chunk, state.VisualWanted, farClip);
        state.VisualWanted =
            chunk.required || Near(chunk, goal, sight) || Near(chunk, viewGoal, sight);
        state.Visible = hasViewer && state.VisualWanted;
        // `WantedByServer` reads `Visible` and the old `Wanted`, so `Visible` must be set before
        // this line.
        state.Wanted = server ? WantedByServer(state) : state.VisualWanted;

        // A server may hold a chunk that its viewer should not see, so renderers are switched
        // apart from loading, and only on a change.
        if (server && state.Status == WorldChunkState::Loaded &&
            state.VisualApplied != state.Visible) {
            SetVisibility(state.Renderers, state.OriginalForceOff, state.Visible);
            state.VisualApplied = state.Visible;
        }
    }
    WantDependencies();
}

void ChunkScenePump::CollectServerGoals(Vec3 goal)
{
    serverGoals.clear();
    if (!server)
        return;
    if (streamServerDistricts)
        serverGoals.push_back(goal);

    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>()) {
        if (!player.IsSpawned())
            continue;
        const Ref<VehicleSeat>& seat = player.VehicleSeat();
        // A seated player counts by the seat, and adds a point ahead on the road so that chunks
        // there are wanted early.
        serverGoals.push_back(seat ? seat->Position() : player.Position());
        if (seat)
            serverGoals.push_back(seat->Vehicle()->Physics()->RoadLookAhead());
    }
}

bool ChunkScenePump::WantedByServer(const State& state) const
{
    const WorldChunkDefinition& chunk = state.Definition;
    // Streamed is tested first, so distance decides for a chunk that is permanent as well.
    if (!Streamed(chunk))
        return Permanent(chunk);
    const float radius = state.Wanted ? chunk.unloadDistance : chunk.loadDistance;
    return state.Visible ||
           std::ranges::any_of(serverGoals, [&](Vec3 goal) { return Near(chunk, goal, radius); });
}

void ChunkScenePump::WantDependencies()
{
    // Passes repeat until one marks nothing: if A needs B and B needs C, C may be reached a pass
    // later. Marks only go from false to true, so cycles end too.
    for (bool changed = true; std::exchange(changed, false);) {
        for (const State& state : states) {
            for (const int index : state.Dependencies) {
                if (state.Wanted && index >= 0 && !std::exchange(states[index].Wanted, true))
                    changed = true;
            }
        }
    }
}

} // namespace Zolvan
