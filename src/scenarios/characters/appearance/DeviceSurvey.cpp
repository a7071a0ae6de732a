/*
 * Measures frame times and memory while the camera circles the player, in three places under two
 * graphics modes. For each pair Survey teleports, waits for the place to stream in, warms up,
 * awaits one row from SampleOrbit and takes a picture. The report is written again after each row,
 * so a run cut short keeps the rows already finished. A guard taken at the start puts the graphics
 * settings back when Survey ends.
 */
#include "engine/core/Files.h"
#include "engine/core/Memory.h"
#include "engine/core/RecordJson.h"
#include "engine/os/Device.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"
#include "scenarios/characters/appearance/VehicleAppearanceSmokeTest.h"

namespace Zolvan {
namespace {

struct Area {
    const char* name;
    Vec3 position;
};

struct Profile {
    const char* name;
    CityGraphicsMode mode;
};

constexpr Area Areas[] = {{"south-parking", {4, 0.12, -122}},
                          {"river-promenade", {400, -13.88, 532}},
                          {"millennium", {1650, -13.88, 430}}};
constexpr Profile Profiles[] = {{"Performance", CityGraphicsMode::Performance},
                                {"Beautiful", CityGraphicsMode::Beautiful}};

// Keeps the cost of arriving and of changing the graphics mode out of the sample.
constexpr double WarmUpSeconds = 8;
/// The camera circles the player once in this time.
constexpr double SampleSeconds = 60;
constexpr Vec3 OrbitOffset{0, 2.2, -5};
constexpr Vec3 LookOffset{0, 1.1, 0};
// Room for about 133 frames a second over 60 seconds; above that the vector grows during the
// measurement.
constexpr size_t ExpectedFrames = 8000;
// A float, so the byte counts divide into fractions of a megabyte.
constexpr float Megabyte = 1 << 20;

struct SurveyRow {
    std::string area;
    std::string profile;
    int32_t frames = 0;
    int32_t targetFps = 0;
    int32_t width = 0;
    int32_t height = 0;
    float seconds = 0;
    float averageFps = 0;
    float p95FrameMs = 0;
    float p99FrameMs = 0;
    float maxFrameMs = 0;
    float engineAllocatedMB = 0;
    float engineReservedMB = 0;
};
// A new field has to be listed here too, or Boost.Describe does not see it.
BOOST_DESCRIBE_STRUCT(SurveyRow, (),
                      (area, profile, frames, targetFps, width, height, seconds, averageFps,
                       p95FrameMs, p99FrameMs, maxFrameMs, engineAllocatedMB, engineReservedMB))

struct SurveyReport {
    std::string device = Device::Model();
    std::string gpu = Graphics::DeviceName();
    std::string graphicsApi = Graphics::InterfaceName();
    int32_t reportedRamMB = Device::MemoryMegabytes();
    bool physicalDevice = false;
    std::vector<SurveyRow> samples;
};
BOOST_DESCRIBE_STRUCT(SurveyReport, (),
                      (device, gpu, graphicsApi, reportedRamMB, physicalDevice, samples))

float Percentile(const std::vector<float>& sorted, float share)
{
    // `sorted` must be in ascending order and hold at least one value. For 1000 frames a share of
    // 0.95 picks index 950; the minimum keeps a share of 1 on the last element.
    return sorted[std::min(sorted.size() - 1, size_t(float(sorted.size()) * share))];
}

Task<SurveyRow> SampleOrbit(Ref<NetworkPlayer> player, Area area, Profile profile)
{
    std::vector<float> frameMs;
    frameMs.reserve(ExpectedFrames);
    SceneObject& camera = player->localCamera->Object();
    const double start = Clock::Real();
    double elapsed = 0;
    // Time is read from the real clock, not summed from frames, so the angle stays true at any
    // frame rate: 15 seconds in, the camera has turned 90 degrees.
    for (; elapsed < SampleSeconds; elapsed = Clock::Real() - start) {
        const Quat turn = Quat::FromYaw(float(360 * elapsed / SampleSeconds));
        camera.SetPosition(player->Position() + turn * OrbitOffset);
        camera.LookAt(player->Position() + LookOffset);
        co_await NextFrame();
        // Read after the wait, so the delta belongs to the frame that has just passed.
        frameMs.push_back(Clock::UnscaledDelta() * 1000);
    }

    // Both Percentile and the maximum taken from `back()` rely on this order.
    std::ranges::sort(frameMs);
    co_return SurveyRow{.area = area.name,
                        .profile = profile.name,
                        .frames = int32_t(frameMs.size()),
                        .targetFps = CityGraphics::TargetFps(),
                        .width = int32_t(Window::Size().x),
                        .height = int32_t(Window::Size().y),
                        .seconds = float(elapsed),
                        .averageFps = float(double(frameMs.size()) / elapsed),
                        .p95FrameMs = Percentile(frameMs, 0.95f),
                        .p99FrameMs = Percentile(frameMs, 0.99f),
                        .maxFrameMs = frameMs.back(),
                        .engineAllocatedMB = float(Memory::AllocatedBytes()) / Megabyte,
                        .engineReservedMB = float(Memory::ReservedBytes()) / Megabyte};
}

void Write(const SurveyReport& report)
{
    // Replaces the whole file with all rows so far; a failed write ends the survey with an
    // exception.
    const std::string path = Files::DataPath("emulator-survey.json");
    if (!Files::Replace(path, RecordJson::ToJson(report).ToString(true)))
        throw std::runtime_error("cannot write " + path);
}

OnExit RestoringGraphics()
{
    // Mode and settings are captured when the guard is made, so it must exist before the first
    // Select. A custom mode has to be restored from its settings, the others by mode alone.
    return OnExit([mode = CityGraphics::Mode(), settings = CityGraphics::Current()] {
        if (mode == CityGraphicsMode::Custom)
            CityGraphics::ApplyCustom(settings, false);
        else
            CityGraphics::Select(mode, false);
    });
}

} // namespace

Routine VehicleAppearanceSmokeTest::Survey()
{
    shot = {.path = "survey-{}.png",
            .phoneFile = "survey-{}.png",
            .leadSeconds = 0,
            .settleSeconds = 1,
            .line = CaptureLine::None};
    const OnExit graphics = RestoringGraphics();
    Daylight();

    SurveyReport report;
    for (const Profile& profile : Profiles) {
        CityGraphics::Select(profile.mode, false);
        for (const Area& area : Areas) {
            Check(Stream().DevelopmentTeleportTo(area.position), "SURVEY_TELEPORT");
            // Where the area cannot be loaded, the player is soon ready too, but back at the spawn.
            const auto arrived = [&] {
                return Settled() && Distance(player->Position(), area.position) < 2;
            };
            co_await Until(arrived, "SURVEY_STREAMED", 60);
            co_await Seconds(WarmUpSeconds);
            // Held until the end of this pass, so it covers both the sample and the picture.
            const OnExit orbiting =
                Frame(player->Position() + OrbitOffset, player->Position() + LookOffset);
            report.samples.push_back(co_await SampleOrbit(player, area, profile));
            Log::Info("ZOLVAN_EMULATOR_SAMPLE {}", RecordJson::Write(report.samples.back()));
            co_await Shot(fmt::format("{}-{}", profile.name, area.name));
            // Written inside the loop, so an area that fails later does not cost the earlier rows.
            Write(report);
        }
    }
    WorldClimate::Active()->ClearPreview();
    // Two profiles times three areas; adding to either list changes this number.
    Check(report.samples.size() == 6, "EMULATOR_SURVEY_COMPLETE");
}

} // namespace Zolvan
