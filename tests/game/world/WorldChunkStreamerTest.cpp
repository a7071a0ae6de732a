/*
 * Runs a host whose player is bound to a world streamer, and checks where a transfer puts the
 * player and what the server keeps loaded. TransferOwnerTo sets the goal and switches the motor
 * off; the pump loads the chunks around it, and the player is then stood on the ground there or
 * sent back to a safe place. The end of a transfer therefore does not prove arrival, so tests look
 * at the position as well.
 */
#include "game/world/streaming/WorldChunkStreamer.h"
#include "content/world/Climate.h"
#include "engine/input/InputScript.h"
#include "engine/scene/Objects.h"
#include "engine/ui/Ui.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/world/WaterSurface.h"
#include "game/world/WorldMap.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "hud/CompactCityHud.h"
#include "scenarios/harness/Lookups.h"
#include "support/game/GameTest.h"
#include "support/game/TestChunks.h"

namespace Zolvan {
namespace {

constexpr Vec3 Island{1000, 0, 0};
constexpr Vec3 Ruin{2000, 0, 0};

/// A host in the starter room, which is given a streamer, an island far to the east and, beyond
/// it, a chunk that never loads.
class WorldChunkStreamerTest : public GameTest {
protected:
    void SetUp() override
    {
        backend.character.profile =
            CharacterProfile{.name = "Тимур", .endurance = 3, .strength = 2, .communication = 1};
        Host();
        WorldChunkManifest manifest{
            {TestChunk("Island", Island.x), TestChunk("Ruin", Ruin.x), TestChunk("Kept", 9000)}};
        manifest.chunks[1].scenePath = "Chunk_Missing";
        // The server loads Island and Ruin only near players. Kept stays with the defaults and is
        // there from the start.
        for (const int streamed : {0, 1}) {
            manifest.chunks[streamed].serverRequired = false;
            manifest.chunks[streamed].serverStreamed = true;
        }

        WorldMap& map = Objects::FindOnly<WorldMap>();
        spawn = map.spawnPoints.front();
        {
            // The manifest is in place before the streamer wakes.
            const ActivationHold hold;
            streamer = map.Object().Add<WorldChunkStreamer>();
            streamer->manifest = std::make_shared<WorldChunkManifest>(manifest);
        }
        streamer->BindOwner(*player);
        Await([this] { return streamer->Ready() && streamer->ServerReady(); });
    }

    void Teleport(Vec3 point)
    {
        ASSERT_TRUE(streamer->TransferOwnerTo(point));
        EXPECT_FALSE(player->motor->Enabled());
        EXPECT_EQ(streamer->Goal(), point);
        Await([this] { return !streamer->TeleportPending(); });
    }

    Ref<WorldChunkStreamer> streamer;
    Ref<SceneObject> spawn;
};

TEST_F(WorldChunkStreamerTest, ATeleportWaitsForGroundWhichAServerKeepsOnlyNearPlayers)
{
    const ChunkScenePump& pump = *streamer->Pump();
    EXPECT_FALSE(pump.ServerRoadLoaded(Island));
    Teleport(Island + Vec3::Up);
    EXPECT_LT(Distance(player->Position(), Island), 0.13f);
    EXPECT_TRUE(streamer->Ready() && player->motor->Enabled());

    // Once the owner has left, this second player alone holds the island on the server, while the
    // host's own view hides it.
    NetworkPlayer& bystander = SpawnBystander(Island);
    Teleport(spawn->Position());
    RunFor(1);
    EXPECT_TRUE(pump.ServerRoadLoaded(Island));
    EXPECT_FALSE(pump.States()[0].Visible);

    bystander.Object().SetPosition({});
    RunFor(1);
    EXPECT_FALSE(pump.ServerRoadLoaded(Island));
    EXPECT_FALSE(streamer->DevelopmentTeleport(3));
}

TEST_F(WorldChunkStreamerTest, WhoeverArrivesWhereSomebodyStandsIsPutAStepBesideThem)
{
    const auto apart = [this](const NetworkPlayer& other) {
        return FlatDistance(player->Position(), other.Position());
    };
    // The wall's face is 0.45 to the east, and the terrace, 0.3 high, begins 0.7 to the south, so
    // a step to a fixed side would go wrong for some of the turns below.
    AddBox(Island + Vec3(0.5f, 1, 0), {0.1, 2, 40});
    AddBox(Island + Vec3(0, -0.2f, -4.7f), {40, 1, 8});
    NetworkPlayer& bystander = SpawnBystander(Island);
    for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
        player->Object().SetRotation(Quat::FromYaw(yaw));
        Teleport(Island);
        EXPECT_GT(apart(bystander), 0.9f);
        EXPECT_LT(apart(bystander), 1.5f);
        EXPECT_LT(player->Position().x, Island.x + 0.5f) << "through the wall";
        EXPECT_LT(player->Position().y, 0.2f) << "up on the terrace";
        // Lets the short time in which newcomers are moved apart run out before the next round.
        RunFor(1.5);
    }

    const Vec3 spot = Island + Vec3::Forward * 8;
    Teleport(spot);
    bystander.Object().SetPosition(player->Position());
    RunFor(0.5);
    EXPECT_GT(apart(bystander), 0.9f) << "they came at the same moment";
    // 1.5 s have then passed since the arrival, and the same overlap no longer moves the player.
    RunFor(1);
    bystander.Object().SetPosition(player->Position());
    RunFor(0.5);
    EXPECT_LT(apart(bystander), 0.7f) << "whoever has stood there is left alone";
}

TEST_F(WorldChunkStreamerTest, AStoppedServerLetsGoOfEverythingAndTheNextMayStreamItsDistricts)
{
    const ChunkScenePump& pump = *streamer->Pump();
    const WorldChunkDefinition& kept = streamer->manifest->chunks[2];
    // The server stops with this transfer still under way. The next host must not carry it on: its
    // player starts within 100 of the origin.
    ASSERT_TRUE(streamer->TransferOwnerTo(Island));
    Leave();
    Await([&] { return pump.States().empty(); });
    EXPECT_FALSE(streamer->ServerRole() || streamer->Owner() || Scenes::Find(kept.scenePath));

    // While this is set, hosting makes Kept a streamed chunk too, which loads only once somebody
    // stands near it. It is removed right after so that other tests are not changed.
    setenv("ZOLVAN_STREAM_SERVER_DISTRICTS", "1", 1);
    Host();
    unsetenv("ZOLVAN_STREAM_SERVER_DISTRICTS");
    Await([this] { return streamer->Ready() && streamer->ServerReady(); });
    EXPECT_LT(player->Position().Length(), 100);
    EXPECT_FALSE(Scenes::Find(kept.scenePath));
    SpawnBystander(kept.safePoint);
    EXPECT_TRUE(RunUntil([&] { return pump.ServerRoadLoaded(kept.safePoint); }));
}

TEST_F(WorldChunkStreamerTest, DeepWaterTakesASwimmerButAFordIsLand)
{
    auto& lake = SceneObject::Create("Lake").Add<WaterSurface>();
    lake.SetEnabled(false);
    // The surface lies 0.5 above the island's ground, shallow enough to stand in. The island ends
    // at x 1050, so at x 1100 the same water has no ground under it.
    lake.triangles = {{900, 0.5, -500}, {900, 0.5, 500}, {1500, 0.5, 0}};
    EXPECT_FALSE(WaterSurface::Sample(Island));
    lake.SetEnabled(true);

    Teleport(Island);
    EXPECT_NEAR(player->Position().y, 0.12f, 0.02f);
    // A swimmer's position is 1.02 below the surface, here -0.52. A point 0.5 above the water is
    // accepted and one 0.7 above is not.
    EXPECT_EQ(WorldChunkStreamer::TryStand({1100, 1, 0}), Vec3(1100, 0.5f - 1.02f, 0));
    EXPECT_FALSE(WorldChunkStreamer::TryStand({1100, 1.2, 0}));
    EXPECT_FALSE(WaterSurface::Deep({1100, -12, 0}));
}

TEST_F(WorldChunkStreamerTest, NoGroundNoRoomOrAFailedChunkReturnsThePlayerToTheSpawn)
{
    // The near face of the box is at +8, which leaves a player at +7.9 no room.
    AddBox(Island + Vec3(10, 5, 0), {4, 10, 4});
    // Starting each round on the island shows that the player really was returned. The first two
    // traps lack a footing and the third lies in the chunk that fails, hence the counts below.
    for (const Vec3 trap : {Island + Vec3::Up * 3, Island + Vec3(7.9, 0, 0), Ruin}) {
        Teleport(Island);
        Teleport(trap);
        EXPECT_LT(Distance(player->Position(), spawn->Position()), 0.2f);
        EXPECT_TRUE(streamer->Ready());
        EXPECT_TRUE(streamer->Diagnostics().ends_with("Возврат в безопасную точку."));
    }
    EXPECT_EQ(Logged("ZOLVAN_STREAM_FALLBACK No safe ground at teleport destination"), 2);
    EXPECT_EQ(Logged("ZOLVAN_STREAM_FALLBACK Required chunk failed after bounded retries"), 1);
}

TEST_F(WorldChunkStreamerTest, WithoutTheSpawnTheLastSafePointServesAndWithoutThatTheGameIsLeft)
{
    // The first place becomes the last safe point; the second, 50 below, must not replace it.
    Place({3, 0, -3});
    Place({3, -50, -3});
    // The spawn now lies in the chunk that cannot load, and x 500 is in no chunk, which leaves the
    // last safe point.
    spawn->SetPosition(Ruin);
    Teleport({500, 0, 0});
    EXPECT_LT(Distance(player->Position(), {3, 0, -3}), 0.2f);

    Teleport(Island);
    ASSERT_TRUE(streamer->TransferOwnerTo(Ruin));
    // Arriving on the island made it the last safe point, so taking its ground away leaves nowhere
    // to return to.
    Scenes::Find(streamer->manifest->chunks[0].scenePath)->Roots().front()->SetActive(false);
    Await([this] { return screen->IsIdle(); });
}

TEST_F(WorldChunkStreamerTest, WhoeverFallsOutOfTheCityIsBroughtBackToTheSpawn)
{
    // No transfer is asked for here; the fall itself has to start the return.
    Place(Island + Vec3::Down * 500);
    EXPECT_TRUE(RunUntil([this] {
        return streamer->Ready() && Distance(player->Position(), spawn->Position()) < 0.2f;
    }));
}

TEST_F(WorldChunkStreamerTest, TheOwnerGetsTheClimateCaptionAndItsPreviewPanel)
{
    {
        const ActivationHold hold;
        AddWorldEnvironment(SceneObject::Create("Environment"));
    }
    Step(2);
    const WorldClimate& climate = *WorldClimate::Active();
    const Ref<SceneObject> caption = Objects::FindByName("ClimateHUD");
    EXPECT_TRUE(ShowsText(caption, "Казань · 15 07 2026 · 12:00"));

    const auto pressF8 = [&] {
        InputScript::Shared().Queue("key F8");
        // The panel is read only after the queued key has been played.
        Await([] { return InputScript::Shared().Idle(); });
        return caption->Find("ClimatePreview")->ActiveSelf();
    };
    Ui::Install();
    Own<CompactCityHud>().OpenChat();
    Step(2);
    EXPECT_FALSE(pressF8()) << "the player is typing";
    Own<CompactCityHud>().Close();
    EXPECT_TRUE(pressF8());

    // The clicks build on each other: winter, then Saturday, then 23:00, then one day on, so
    // Sunday is expected with the hour unchanged. Авто drops them all and returns to Wednesday.
    Click(caption, "Снег");
    Click(caption, "Суббота");
    Click(caption, "День / ночь");
    Click(caption, "След. день");
    EXPECT_EQ(climate.Current().season, WorldSeason::Winter);
    EXPECT_EQ(climate.Calendar().hour, 23);
    EXPECT_EQ(climate.Calendar().Name(), "Воскресенье");
    Click(caption, "Авто");
    EXPECT_EQ(climate.Calendar().Name(), "Среда");

    streamer->ForgetOwner(*player);
    Step();
    EXPECT_FALSE(caption->ActiveSelf());
}

} // namespace
} // namespace Zolvan
