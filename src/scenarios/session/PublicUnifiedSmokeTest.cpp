#include "engine/scene/Scenes.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

/// The start scene, the three maps and the city's 630 chunks.
constexpr size_t AllScenes = 634;
constexpr double JoinSeconds = 180;

/// Presses nothing: a launcher's session must bring the player into the city by itself.
class PublicUnifiedSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        Expect(Silent(), "SILENT", "SILENCE");
        const double end = Clock::Real() + JoinSeconds;
        co_await Until([end] { return WorldReady() || Clock::Real() > end; });
        Expect(WorldReady(), "NATIVE_SESSION_JOINED_PUBLIC_WORLD", "AUTO_LOGIN_AND_CITY_LOAD");
        Expect(Scenes::RegisteredNames().size() == AllScenes, "SCENE_INDICES_615", "SCENE_INDICES");

        co_await RealSeconds(4);
        Bind(Stream().Owner());
        hud->Close();
        hud->Open();
        co_await Shot("world", {.path = "unified-{}.png",
                                .phoneFile = "unified-{}.png",
                                .leadSeconds = 0,
                                .line = CaptureLine::None});
        co_await RealSeconds(2);

        // The game's own way out ends the process.
        StayUp();
        Mark("PASSED");
        ui->LeaveGame(true);
    }

    void Expect(bool holds, const char* label, const char* reason)
    {
        CheckQuietly(holds, reason);
        Check(true, label);
    }

    std::string OnVerdict(bool) override { return " " + Failure(); }
};

const bool registered =
    SmokeRegistry::Add<PublicUnifiedSmokeTest>({.flag = "-zolvan-public-unified",
                                                .modeWord = ModeWord::None,
                                                .objectName = "PublicUnifiedSmoke",
                                                .word = "UNIFIED"});

} // namespace
} // namespace Zolvan
