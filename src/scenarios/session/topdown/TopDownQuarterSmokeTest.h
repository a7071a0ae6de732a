#pragma once

#include "game/world/environment/ClimateState.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class NetworkVehicle;
class TopDownFollowCamera;
enum class CityGraphicsMode : uint8_t;

/// The game under the close, elevated view. One opening is followed by one scenario, which further
/// flags choose; each group of scenarios has a file of its own.
class TopDownQuarterSmokeTest final : public SmokeTest {
public:
    struct Sample {
        std::string profile;
        float fps = 0;
        float p95Ms = 0;
        float p99Ms = 0;
        float maxMs = 0;
        float allocatedMB = 0;
        int32_t frames = 0;
        int32_t targetFps = 0;
        int32_t width = 0;
        int32_t height = 0;

        BOOST_DESCRIBE_CLASS(Sample, (),
                             (profile, fps, p95Ms, p99Ms, maxMs, allocatedMB, frames, targetFps,
                              width, height),
                             (), ())
    };

private:
    static constexpr Vec3 Quarter{4, 0.12, -122};

    // The opening, and what the scenarios share

    Routine Script() override;
    std::string OnVerdict(bool passed) override;
    Routine SignInOnPhone();
    void CheckCatalogs();
    void BindTopDownView();
    void CheckCameraProfile();
    Routine ChooseScenario();

    static void Preview(WorldSeason season, WorldWeather weather, float hour);
    static std::string NameOf(CityGraphicsMode graphics);
    bool OutlineEffectOn() const;
    void CheckTextsFit(UiKit::Node view, std::string_view label);
    Routine TakeSample(std::string profile, double seconds);
    void WriteReport();

    // TopDownControls.cpp

    Routine Controls();
    void CheckView();
    Routine CheckFacing();
    Task<Vec3> WalkHalfSecond(Vec2 input);
    Routine CheckWalking();
    Routine CheckBlockedWalking();
    Routine AcceptContract();
    Routine CancelContract();
    void CheckVehicleLooks(const NetworkVehicle& car);
    Routine Drive(Ref<NetworkVehicle> car);

    // TopDownGraphics.cpp

    Routine RenderSettings();
    Routine SwitchOutlineInPanel();
    Routine ReadOldSettings();
    Routine WeatherAndProfiles();
    Routine RenderAudit();
    Routine LandscapeReview();

    // TopDownPanels.cpp

    Routine PersonalReview();
    Routine CheckGoalGroup(std::string group);
    Routine QuizReview();
    void CheckQuizTextsFit(UiText& question, const std::vector<Ref<UiButton>>& answers);
    /// Gives the explanation of the question that it answered.
    Task<std::string> AnswerQuestion(int index, Ref<UiText> question,
                                     std::vector<Ref<UiButton>> answers);

    Ref<Camera> camera;
    Ref<TopDownFollowCamera> follow;
    std::vector<Sample> samples;
};

} // namespace Zolvan
