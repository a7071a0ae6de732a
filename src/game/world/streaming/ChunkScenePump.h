#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/world/streaming/ChunkGrid.h"
#include "game/world/streaming/WorldChunkManifest.h"
#include "game/world/streaming/WorldChunkState.h"

#include <memory>
#include <span>

namespace Zolvan {

class Renderer;
class WorldChunkStreamer;

/// The process's one queue of chunk loads and unloads. It serves the streamer that is attached,
/// one scene operation at a time, and outlives the map so that it can always finish unloading.
class ChunkScenePump final : public Component {
public:
    /// How one chunk of the manifest stands.
    struct State {
        WorldChunkDefinition Definition;
        WorldChunkState Status = WorldChunkState::Unloaded;
        bool Wanted = false;
        /// There is a local player, and the chunk is `VisualWanted`.
        bool Visible = false;
        /// Required, or within sight of the goal.
        bool VisualWanted = false;
        /// Of the present series of loads.
        int Attempts = 0;
        int Loads = 0;
        int Unloads = 0;
        /// Unscaled seconds.
        double RetryAt = 0;
        float LoadMs = 0;
        float UnloadMs = 0;
        /// The longest frame of the last load, and the most bytes that one of its frames allocated.
        float SpikeMs = 0;
        int64_t LoadGCMax = 0;
        std::string Error;
        /// Indices into the manifest; -1 for an unknown id.
        std::vector<int> Dependencies;
        std::vector<Ref<Renderer>> Renderers;
        std::vector<bool> OriginalForceOff;
        bool VisualApplied = false;
        /// The pump loaded the scene, so it may unload it.
        bool Owned = false;
    };

    /// Creates the pump when there is none.
    static ChunkScenePump& Get();

    /// Whatever is loaded is unloaded first, even for the same streamer.
    void Attach(WorldChunkStreamer& streamer);
    void Detach(const WorldChunkStreamer& streamer);
    void RequestEvaluation() { nextPoll.Reset(); }

    /// In manifest order; empty while no streamer is served.
    std::vector<State>& States() { return states; }
    const std::vector<State>& States() const { return states; }
    int Generation() const { return generation; }
    /// 1 during a load, an unload or the release of memory, else 0.
    int ActiveOperations() const { return activeOperations; }
    const std::string& ShortStatus() const { return shortStatus; }
    float LastLoadMs() const { return lastLoadMs; }
    /// Bytes held around the last unload.
    int64_t BeforeUnload() const { return beforeUnload; }
    int64_t AfterUnload() const { return afterUnload; }
    /// The most bytes that one poll allocated while nothing was going on.
    int64_t SteadyEvaluationMaxGC() const { return steadyEvaluationMaxGC; }

    /// Whether a server keeps the chunk loaded, or loads it around players.
    bool Permanent(const WorldChunkDefinition& chunk) const;
    bool Streamed(const WorldChunkDefinition& chunk) const;
    bool DependenciesLoaded(const State& state) const;

    /// The required chunks are in, and those within the safety distance or their own load distance.
    bool NeighborhoodLoaded(Vec3 point, bool safetyOnly) const;
    /// A chunk that a player there needs has used up its attempts.
    bool BlockingFailure(Vec3 point) const;
    /// On a server: a vehicle there has its ground.
    bool ServerRoadLoaded(Vec3 point) const;
    bool AllServerLoaded() const;
    /// The id of the chunk that names the place.
    std::string_view CurrentId(Vec3 point) const;

    static bool Near(const WorldChunkDefinition& chunk, Vec3 point, float distance);
    /// Within this a viewer wants the chunk; it reaches farther for one that is wanted already.
    static float VisualDistance(const WorldChunkDefinition& chunk, bool retaining, float farClip);
    static void SetVisibility(const std::vector<Ref<Renderer>>& renderers,
                              const std::vector<bool>& originalForceOff, bool visible);

private:
    void OnCreated() override;
    void OnFrame() override;

    bool Switching() const;
    /// A streamer with chunks is being served.
    bool Serving() const { return !Switching() && !states.empty(); }
    bool Usable(const State& state) const;
    bool GivenUp(const State& state) const;

    void Evaluate();
    void CollectServerGoals(Vec3 goal);
    bool WantedByServer(const State& state) const;
    void WantDependencies();

    void Adopt();
    State* NextToLoad();
    State* NextToUnload();
    bool LoadsPending() const;

    Routine Schedule();
    Routine Load(State* state);
    Routine Unload(State* state);
    Routine ReleaseMemory();
    Routine Drain();

    Ref<WorldChunkStreamer> desired;
    Ref<WorldChunkStreamer> current;
    std::shared_ptr<const WorldChunkManifest> manifest;
    std::vector<State> states;
    ChunkGrid grid;
    std::vector<Vec3> serverGoals;
    bool server = false;
    bool streamServerDistricts = false;
    bool unusedAssetsPending = false;
    int generation = 0;
    int currentGeneration = 0;
    /// Unscaled seconds.
    Cooldown nextPoll;

    int activeOperations = 0;
    std::string shortStatus;
    float lastLoadMs = 0;
    int64_t beforeUnload = 0;
    int64_t afterUnload = 0;
    int64_t steadyEvaluationMaxGC = 0;
};

} // namespace Zolvan
