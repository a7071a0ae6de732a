/*
 * Turns each chunk's Wanted flag into scene loads and unloads inside one endless coroutine.
 * Schedule picks a step, awaits it to the end and only then looks again, so operations cannot
 * overlap. When the streamer changes it drains the scenes that the pump owns before Adopt builds
 * states for the new manifest. Load and Unload move Status and keep the State they were given
 * across awaits, so the vector must not be resized while one runs. An unload leaves a release of
 * memory owed, and the loop settles that before it starts a load.
 */
#include "engine/core/Environment.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Memory.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "game/shared/DedicatedServer.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <future>

/// The half of the pump that carries out, one operation at a time, what its evaluation wants.
namespace Zolvan {
namespace {

constexpr double IdleSeconds = 0.05;
constexpr double RetrySeconds = 0.5;

/// Watches the frames of one scene operation.
class OperationMeter {
public:
    // Keeps the worst single frame, not a sum: frames of 4, 30 and 6 ms leave spikeMs at 30.
    void NoteFrame()
    {
        spikeMs = std::max(spikeMs, Clock::UnscaledDelta() * 1000);
        mostAllocated = std::max(mostAllocated, allocations.Lap());
    }

    float ElapsedMs() const { return float((Clock::Real() - start) * 1000); }

    void Store(ChunkScenePump::State& state) const
    {
        state.LoadMs = ElapsedMs();
        state.SpikeMs = spikeMs;
        state.LoadGCMax = mostAllocated;
    }

private:
    double start = Clock::Real();
    float spikeMs = 0;
    int64_t mostAllocated = 0;
    AllocationMeter allocations;
};

/// Empty when the chunk may be loaded.
std::string_view Refusal(const WorldChunkDefinition& chunk)
{
    if (!Scenes::IsRegistered(chunk.scenePath))
        return "Scene not in Build Settings";
    if (Environment::Get("ZOLVAN_FAIL_CHUNK") == chunk.id)
        return "Explicit smoke fault injection";
    // Taking over a scene that is already present would mark it Owned, and a later Unload would
    // then remove what someone else loaded.
    if (Scenes::Find(chunk.scenePath))
        return "Scene already loaded outside streaming queue; refusing duplicate ownership";
    return {};
}

/// Off the main thread, where it could hold a frame up for milliseconds.
Routine ReturnFreePages()
{
    // Under a manual clock the loop is skipped, and the destructor of a std::async future waits
    // for its task, so the call then finishes without passing a frame.
    const std::future<void> trimming = std::async(std::launch::async, Memory::ReturnFreePages);
    while (!Clock::IsManual() &&
           trimming.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        co_await NextFrame();
}

} // namespace

// Appends to states, so Drain must have emptied them first.
void ChunkScenePump::Adopt()
{
    // Taken even when no streamer is desired; an empty current then sends Schedule to its idle
    // branch.
    current = desired;
    currentGeneration = generation;
    if (!current)
        return;

    manifest = current->manifest ? current->manifest : std::make_shared<WorldChunkManifest>();
    grid = ChunkGrid(*manifest);
    server = current->ServerRole();
    streamServerDistricts = server && Environment::Get("ZOLVAN_STREAM_SERVER_DISTRICTS") == "1";
    // States are added in manifest order, so what IndexOf returns is an index into states as well.
    for (const WorldChunkDefinition& chunk : manifest->chunks) {
        State& state = states.emplace_back();
        state.Definition = chunk;
        for (const std::string& id : chunk.dependencies)
            state.Dependencies.push_back(manifest->IndexOf(id));
    }
    // New states start with Wanted false, so without this the loop would find nothing to load
    // until the next evaluation.
    Evaluate();
}

// The lowest number wins: required is 0, near the viewer 1, the rest 2. The comparison is strict,
// so ties go to manifest order: priorities 2, 1, 1 pick the second chunk.
ChunkScenePump::State* ChunkScenePump::NextToLoad()
{
    const Vec3 viewGoal = current->ViewGoal();
    State* best = nullptr;
    int bestPriority = 0;
    for (State& state : states) {
        const bool loadable = state.Status == WorldChunkState::Unloaded ||
                              (state.Status == WorldChunkState::Failed && !GivenUp(state));
        if (!state.Wanted || !loadable || !DependenciesLoaded(state) ||
            Clock::Unscaled() < state.RetryAt)
            continue;
        const WorldChunkDefinition& chunk = state.Definition;
        const int priority =
            chunk.required ? 0 : (Near(chunk, viewGoal, chunk.loadDistance) ? 1 : 2);
        if (!best || priority < bestPriority) {
            best = &state;
            bestPriority = priority;
        }
    }
    return best;
}

// First match in manifest order. A failed chunk is passed over, having no scene to remove.
ChunkScenePump::State* ChunkScenePump::NextToUnload()
{
    for (State& state : states) {
        if (state.Status == WorldChunkState::Loaded && !state.Wanted)
            return &state;
    }
    return nullptr;
}

// Unlike NextToLoad, this also counts chunks that wait for a dependency or for RetryAt. Those
// given up are left out, or they would hold back a server's unloads for good.
bool ChunkScenePump::LoadsPending() const
{
    return std::ranges::any_of(states, [this](const State& state) {
        return state.Wanted && state.Status != WorldChunkState::Loaded && !GivenUp(state);
    });
}

Routine ChunkScenePump::Schedule()
{
    for (;;) {
        // Checked once per pass, so an operation under way completes before the switch.
        if (Switching()) {
            co_await Drain();
            Guarded([this] { Adopt(); });
        }
        if (!current) {
            co_await RealSeconds(IdleSeconds);
            continue;
        }

        // A client makes room first. A server that keeps its districts has players waiting for
        // ground, so it loads first.
        const bool unloadFirst = !server || streamServerDistricts || unusedAssetsPending;
        // With a release owed, unloading stays first, so several unloads share one release: three
        // unwanted chunks take three passes, and the fourth releases.
        State* unwanted = NextToUnload();
        if (unwanted && (unloadFirst || !LoadsPending())) {
            co_await Unload(unwanted);
        } else if (unusedAssetsPending) {
            co_await ReleaseMemory();
            RequestEvaluation();
        } else if (State* wanted = NextToLoad()) {
            co_await Load(wanted);
            // Planning a chunk takes far more memory than a server keeps of it.
            if (IsDedicatedServer() && !LoadsPending())
                co_await ReturnFreePages();
            RequestEvaluation();
        } else {
            co_await RealSeconds(IdleSeconds);
        }
    }
}

// Works for a first try and for a retry, and ends in Loaded or Failed. A refused chunk takes the
// same path without Scenes::Load being called.
Routine ChunkScenePump::Load(State* state)
{
    const WorldChunkDefinition& chunk = state->Definition;
    // Must read Status before it becomes Loading. A chunk from Unloaded starts a series at 1; one
    // from Failed goes on from 1 to 2 and so forth.
    state->Attempts = state->Status == WorldChunkState::Unloaded ? 1 : state->Attempts + 1;
    state->Status = WorldChunkState::Loading;
    activeOperations = 1;
    shortStatus = chunk.id + " · Loading";

    OperationMeter meter;
    std::string error(Refusal(chunk));
    const SceneOperation loading = error.empty() ? Scenes::Load(chunk.scenePath) : SceneOperation();
    // One frame past the end, since the frame that completes a scene has work enough.
    for (bool done = false; !done; meter.NoteFrame()) {
        done = loading.Done();
        co_await NextFrame();
    }
    // Stored here for the failed case too; a successful load overwrites these figures after one
    // more frame.
    meter.Store(*state);

    const Ref<Scene> scene = loading.LoadedScene();
    // A refusal's reason is kept; otherwise the operation's own error comes before the general
    // text.
    if (error.empty() && !scene)
        error = loading.Error().empty() ? "Scene did not activate" : loading.Error();

    if (scene) {
        state->Status = WorldChunkState::Loaded;
        state->Owned = true;
        ++state->Loads;
        state->Renderers = scene->FindAll<Renderer>(Inactive::Include);
        // Runs parallel to Renderers by index, and must be filled before SetVisibility is called
        // on them. Unload empties both lists, so a reload starts afresh.
        for (const Ref<Renderer>& renderer : state->Renderers)
            state->OriginalForceOff.push_back(renderer->forceOff);
        if (server)
            SetVisibility(state->Renderers, state->OriginalForceOff, state->Visible);
        state->VisualApplied = state->Visible;

        // The frame in which the new components start belongs to the load.
        co_await NextFrame();
        meter.NoteFrame();
        meter.Store(*state);
        lastLoadMs = state->LoadMs;
        Log::Info("ZOLVAN_CHUNK_LOADED id={} ms={:.1f} spikeMs={:.1f} gcMax={} allocated={} "
                  "generation={}",
                  chunk.id, state->LoadMs, state->SpikeMs, state->LoadGCMax,
                  Memory::AllocatedBytes(), generation);
    } else {
        state->Status = WorldChunkState::Failed;
        state->Error = error;
        // A failure at 10.0 s keeps NextToLoad from choosing the chunk before 10.5 s, while other
        // chunks may load meanwhile.
        state->RetryAt = Clock::Unscaled() + RetrySeconds;
        Log::Error("ZOLVAN_CHUNK_FAILED {} attempt={} reason={}", chunk.scenePath, state->Attempts,
                   error);
    }
    activeOperations = 0;
    shortStatus = fmt::format("{} · {}", chunk.id, ToString(state->Status));
}

Routine ChunkScenePump::Unload(State* state)
{
    if (!state->Owned) {
        state->Status = WorldChunkState::Unloaded;
        co_return;
    }

    state->Status = WorldChunkState::Unloading;
    activeOperations = 1;
    shortStatus = state->Definition.id + " · Unloading";
    beforeUnload = Memory::AllocatedBytes();
    const OperationMeter meter;
    // The scene may be gone already; the bookkeeping below is done either way.
    if (const Ref<Scene> scene = Scenes::Find(state->Definition.scenePath))
        co_await Scenes::Unload(*scene);

    // Drops the references to renderers that went with the scene.
    state->Renderers = std::vector<Ref<Renderer>>();
    state->OriginalForceOff.clear();
    state->Owned = false;
    // Besides freeing the chunk for NextToLoad, this makes its next Load count attempts from 1
    // again.
    state->Status = WorldChunkState::Unloaded;
    ++state->Unloads;
    state->UnloadMs = meter.ElapsedMs();
    unusedAssetsPending = true;
    // A first figure, which ReleaseMemory replaces once the pages have been returned.
    afterUnload = Memory::AllocatedBytes();
    activeOperations = 0;
    Log::Info("ZOLVAN_CHUNK_UNLOADED id={} ms={:.1f} before={} after={}", state->Definition.id,
              state->UnloadMs, beforeUnload, afterUnload);
}

Routine ChunkScenePump::ReleaseMemory()
{
    // Cleared so that the next pass can go on to loading; the next unload sets it again.
    unusedAssetsPending = false;
    activeOperations = 1;
    // A scene's meshes go with its objects, by the end of the frame; only their pages are left.
    co_await NextFrame();
    co_await ReturnFreePages();

    afterUnload = Memory::AllocatedBytes();
    activeOperations = 0;
    Log::Info("ZOLVAN_CHUNK_RESOURCES_RELEASED allocated={}", afterUnload);
}

// Goes by Owned, not Status, so chunks without a scene of the pump's own are skipped. The states
// are cleared only after the last unload, since Unload holds a pointer into them.
Routine ChunkScenePump::Drain()
{
    for (State& state : states) {
        if (state.Owned)
            co_await Unload(&state);
    }
    states.clear();
    manifest = nullptr;
    shortStatus.clear();
}

} // namespace Zolvan
