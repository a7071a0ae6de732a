/*
 * Drives the pump through a streamer whose goal is a bare scene object, and reads the result as an
 * ordered list of scene loads and unloads. Stream subscribes to those events, adds the map and the
 * streamer, and lets time run; MoveTo clears the list before it moves the goal, so the list then
 * holds that move's operations alone. The pump is a shared instance, and malloc_trim is replaced
 * for the whole program to record the calling thread.
 */
#include "game/world/streaming/ChunkScenePump.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Log.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "support/EngineTest.h"
#include "support/game/TestChunks.h"

#include <gmock/gmock.h>

#include <malloc.h>
#include <thread>

namespace {

std::vector<std::thread::id> trimmingThreads;

} // namespace

/// In place of the C library's.
int malloc_trim(size_t) noexcept
{
    trimmingThreads.push_back(std::this_thread::get_id());
    return 0;
}

namespace Zolvan {
namespace {

using testing::ElementsAre;
using enum WorldChunkState;

/// A client without a player, which streams around its map's first spawn point. It loads within
/// 184 m of a chunk and keeps it to 224 m.
class ChunkScenePumpTest : public EngineTest {
protected:
    void Stream(std::vector<WorldChunkDefinition> chunks)
    {
        // Subscribed before the streamer exists, so that the first load is noted too.
        Scenes::Loaded().Subscribe(*this, [this](Scene& scene) { Note("+", scene); });
        Scenes::Unloaded().Subscribe(*this, [this](Scene& scene) { Note("-", scene); });
        {
            const ActivationHold hold;
            goal.Add<WorldMap>().spawnPoints = {goal};
            streamer = goal.Add<WorldChunkStreamer>();
            streamer->manifest =
                std::make_shared<WorldChunkManifest>(WorldChunkManifest{std::move(chunks)});
        }
        RunFor(2);
    }

    void MoveTo(float x)
    {
        operations.clear();
        // Being 500 up must make no difference: the distance to a chunk is taken over the ground.
        goal.SetPosition({x, 500, 0});
        RunFor(1);
    }

    /// "+A" or "-A", by the one letter that names a chunk here.
    void Note(const std::string& sign, const Scene& scene)
    {
        // Needs a scene name longer than the prefix, for at() throws on a shorter one.
        operations.push_back(sign + scene.Name().at(std::string_view("Chunk_Test_").size()));
    }

    SceneObject& goal = SceneObject::Create("Map");
    ChunkScenePump& pump = ChunkScenePump::Get();
    Ref<WorldChunkStreamer> streamer;
    std::vector<std::string> operations;
};

TEST_F(ChunkScenePumpTest, RequiredChunksComeFirstThenNearOnes)
{
    WorldChunkDefinition required = TestChunk("R", 5000);
    required.required = true;
    Stream({TestChunk("F", 220), TestChunk("N", 100), TestChunk("X", 1000), required});

    // R is required, so being 5000 away does not matter. Chunks reach 50 to either side: N is 50
    // off, F is 170 off, and X at 950 stays out.
    EXPECT_THAT(operations, ElementsAre("+R", "+N", "+F"));
    EXPECT_TRUE(pump.NeighborhoodLoaded({}, false));
    EXPECT_FALSE(pump.NeighborhoodLoaded({930, 0, 0}, true));
    // This point lies between two chunks, 5 past the edge of N and 15 short of F, and the nearer
    // one is named.
    EXPECT_EQ(pump.CurrentId({155, 0, 0}), "Chunk_Test_N");
    EXPECT_FALSE(pump.AllServerLoaded());
    EXPECT_EQ(Logged("ZOLVAN_CHUNK_LOADED id=Chunk_Test_"), 3);
}

TEST_F(ChunkScenePumpTest, DependenciesArePulledInAndAnUnknownOneBlocks)
{
    std::vector chunks = {TestChunk("A", 0), TestChunk("B", 2000), TestChunk("C", 3000),
                          TestChunk("D", 0)};
    chunks[0].dependencies = {chunks[1].id};
    chunks[1].dependencies = {chunks[2].id};
    chunks[3].dependencies = {"Chunk_Nowhere"};
    Stream(chunks);

    // B and C are far out of range and come only because A needs them, the deepest first. D never
    // appears, as its dependency is not in the manifest.
    EXPECT_THAT(operations, ElementsAre("+C", "+B", "+A"));
    EXPECT_FALSE(pump.NeighborhoodLoaded({}, true));
}

TEST_F(ChunkScenePumpTest, AChunkIsKeptFartherThanItIsLoadedAndGoesBeforeTheNextComes)
{
    // A ends at x 50. At 190 past that it is kept but would not be loaded; at 230 it goes, and B,
    // which begins at x 430, is then 150 away. On the way back A returns only at 180.
    Stream({TestChunk("B", 480), TestChunk("A", 0)});
    MoveTo(50 + 190);
    EXPECT_THAT(operations, ElementsAre());
    MoveTo(50 + 230);
    EXPECT_THAT(operations, ElementsAre("-A", "+B"));
    EXPECT_EQ(Logged("ZOLVAN_CHUNK_RESOURCES_RELEASED"), 1);
    MoveTo(50 + 190);
    EXPECT_THAT(operations, ElementsAre());
    MoveTo(50 + 180);
    EXPECT_THAT(operations, ElementsAre("+A"));
}

TEST_F(ChunkScenePumpTest, FailedLoadsAreRetriedThreeTimesWithPauses)
{
    std::vector chunks = {TestChunk("M", 0), TestChunk("T", 0), TestChunk("O", 0),
                          TestChunk("G", 100)};
    chunks[0].scenePath = "Chunk_Missing";
    chunks[1].scenePath = "Chunk_Throwing";
    // The registration outlives the test, so a repeated run in one process must not make it twice.
    if (!Scenes::IsRegistered("Chunk_Throwing"))
        Scenes::Register("Chunk_Throwing",
                         [](ScenePlan&) { throw std::runtime_error("no bricks"); });
    // Loaded outside the pump, which must refuse to own this scene and still leave it loaded at
    // the end.
    const Ref<Scene> foreign = Scenes::LoadNow(chunks[2].scenePath);
    std::vector<double> failedAt;
    Log::Written().Subscribe(*this, [&](Log::Level, std::string_view line) {
        if (line.starts_with("ZOLVAN_CHUNK_FAILED Chunk_Missing"))
            failedAt.push_back(Clock::Unscaled());
    });
    Stream(chunks);
    RunFor(3);

    // Three counts the first attempt as well, so there are two retries.
    ASSERT_EQ(failedAt.size(), 3u);
    EXPECT_GE(failedAt[2] - failedAt[1], 0.5);
    EXPECT_EQ(Logged("attempt=3 reason=Scene not in Build Settings"), 1);
    EXPECT_THAT(pump.States()[1].Error, testing::HasSubstr("no bricks"));
    EXPECT_THAT(pump.States()[2].Error, testing::HasSubstr("refusing duplicate ownership"));
    EXPECT_EQ(pump.States()[3].Status, Loaded);
    EXPECT_TRUE(pump.BlockingFailure({}));
    // G has loaded here, so the failures around x 0 do not block.
    EXPECT_FALSE(pump.BlockingFailure({100, 0, 0}));

    goal.Destroy();
    RunFor(1);
    EXPECT_TRUE(pump.States().empty());
    EXPECT_EQ(Scenes::All(), std::vector{foreign});
}

TEST_F(ChunkScenePumpTest, AttachingTheSameStreamerAgainStartsAfresh)
{
    Stream({TestChunk("A", 0), TestChunk("B", 100)});
    operations.clear();
    // After attaching, nothing counts as loaded, and both old scenes go before either comes back.
    pump.Attach(*streamer);
    EXPECT_FALSE(pump.NeighborhoodLoaded({}, true));
    RunFor(1);

    EXPECT_THAT(operations, ElementsAre("-A", "-B", "+A", "+B"));
    EXPECT_TRUE(pump.NeighborhoodLoaded({}, true));
}

TEST_F(ChunkScenePumpTest, AServerHandsMemoryBackAfterALoadButNotOnTheMainThread)
{
    CommandLine::Set({"-zolvan-server"});
    trimmingThreads.clear();
    Stream({TestChunk("A", 0), TestChunk("B", 100)});
    CommandLine::Set({});
    // One entry for two chunks: memory is handed back once after the loading, not once per chunk.
    EXPECT_THAT(trimmingThreads, ElementsAre(testing::Ne(std::this_thread::get_id())));
}

TEST_F(ChunkScenePumpTest, AnEmptyManifestIsNeverReady)
{
    Stream({});
    EXPECT_FALSE(pump.NeighborhoodLoaded({}, true));
    EXPECT_EQ(pump.CurrentId({}), "Transit");
}

} // namespace

} // namespace Zolvan
