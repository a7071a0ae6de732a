/*
 * Takes cost figures from a signed-in client and reports them by name through Probe. The script
 * joins once, waits for streaming to finish, and then takes one of three paths by mode. Live costs
 * come from processor time divided by frames passed, while preparation time, triangles and draws
 * are read from the last captured frame, so a capture has to come before each such reading. A
 * camera framing lasts as long as the object that Frame returns, which is why the methods keep it
 * in a local until their samples are done. Test objects are built for one figure and destroyed
 * after it.
 */
#include "content/economy/Catalogs.h"
#include "content/kit/Materials.h"
#include "content/people/Citizens.h"
#include "content/people/Cloths.h"
#include "engine/core/Environment.h"
#include "engine/core/RecordJson.h"
#include "engine/physics/Walker.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Primitives.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/world/environment/WorldCalendar.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"
#include "scenarios/bench/Probe.h"
#include "scenarios/harness/FrameMetrics.h"

namespace Zolvan {
namespace {

// One entry of the JSON list. Both eye and at hold x, y and z in that order.
struct Viewpoint {
    std::string name;
    std::vector<float> eye;
    std::vector<float> at;
    float hour = 0;
};
// Boost.Describe makes the member names available at compile time. A new field that is left out of
// this list stays invisible to code that goes by the description.
BOOST_DESCRIBE_STRUCT(Viewpoint, (), (name, eye, at, hour))

Vec3 ToPoint(const std::vector<float>& xyz)
{
    // The checked at() makes a list of fewer than three numbers throw instead of reading past its
    // end. Numbers after the third are ignored.
    return {xyz.at(0), xyz.at(1), xyz.at(2)};
}

/// A client with a graphics device. In mode "frame" it measures what its frames cost the processor;
/// in mode "views", what is drawn from the viewpoints listed in ZOLVAN_BENCH_VIEWPOINTS; and in
/// mode "drawing", what a whole frame costs where there is no GPU.
class FrameProbe final : public Probe {
    Routine Script() override
    {
        // Chosen before joining, so that loading and the default measurements run under one
        // preset. Only MeasureView changes it later.
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        const double joinSeconds = co_await Join();
        SetHour(14);
        co_await AwaitStreaming();
        // Each special mode ends the script with its own measurement. Any other mode goes on to
        // the live frame figures below.
        if (mode == "views")
            co_return co_await MeasureViews();
        if (mode == "drawing")
            co_return co_await MeasureDrawing();

        Report("join", joinSeconds);
        co_await MeasurePlaza();
        Report("hud_frame",
               co_await ExtraFrameMs([this](bool on) { player->localUI->SetActive(on); }));
        co_await MeasureCitizens();
        co_await MeasureRenderers();
    }

    /// The live frames only cull, so the preparation of a drawn frame is added to them.
    Routine MeasurePlaza()
    {
        // Taken before the live sample, and followed by a second's wait, so that the nine captures
        // stay out of the five seconds that are averaged.
        const double prepareMs = co_await PrepareMs();
        co_await RealSeconds(1);
        Report("client_frame", co_await MeanFrameMs(5) + prepareMs);
        Report("client_frame_allocation",
               double((co_await FrameMetrics::Sample(5)).mostAllocated) / 1000);
    }

    Routine MeasureCitizens()
    {
        constexpr int Side = 10;
        constexpr float Spacing = 2;
        SceneObject& crowd = SceneObject::Create("BenchmarkCrowd");
        auto& district = crowd.Add<AmbientDistrict>();
        const Pose viewer = player->Object().WorldPose();
        // A grid of ten by ten in the viewer's own axes. Number 37 is column 7, row 3, so its cell
        // is {2, 0, 8} and its place {4, 0, 16} after spacing. Adding Side / 2 to the row keeps
        // the nearest row 10 along the viewer's z axis.
        for (int i = 0; i < Side * Side; ++i) {
            const Vec3 cell{float(i % Side - Side / 2), 0, float(i / Side + Side / 2)};
            const Vec3 from = viewer.ToWorld(cell * Spacing);
            // The route runs 6 along the world's forward axis, whichever way the viewer faces.
            // With no pause at its ends the citizens are measured walking.
            district.citizens.emplace_back(
                AddCitizen(crowd, "Citizen", from, 0,
                           {.number = i,
                            .attire = {i % 2 == 0, Cloths::StreetJacket()},
                            .route = {from, from + Vec3::Forward * 6},
                            .pause = 0}));
        }
        // What the new crowd does in this second and in this drawn frame falls outside the samples
        // that follow.
        co_await RealSeconds(1);
        Graphics::Capture();
        // The switch acts on the whole crowd object, so the figure includes the district component
        // as well as its citizens. The lambda refers to crowd, which must therefore live until the
        // wait is over.
        Report("citizens_100", co_await ExtraFrameMs([&](bool on) { crowd.SetActive(on); }));
        crowd.Destroy();
    }

    /// A wall of cubes high above the city, where nothing else is in range.
    Routine MeasureRenderers()
    {
        // 50 times 40 gives the 2000 in the figure's name; change them together.
        constexpr int Columns = 50;
        constexpr int Rows = 40;
        constexpr Vec3 Centre{0, 2000, 0};
        const MaterialList& materials = Materials::Palette();
        SceneObject& wall = SceneObject::Create("BenchmarkWall");
        for (int i = 0; i < Columns * Rows; ++i) {
            // Centres the wall: x runs from -25 to 24 and y from -20 to 19. Cube 1234 is column
            // 34, row 24, and so gets the cell {9, 4, 0}.
            const Vec3 cell{float(i % Columns - Columns / 2), float(i / Columns - Rows / 2), 0};
            // The cubes take the palette's materials in turn, which needs a palette that is not
            // empty.
            MeshRenderer::AddTo(wall.CreateChild("Cube", Centre + cell), Primitives::Cube(),
                                {materials[i % materials.size()]});
        }
        // Looks from 50 units back, and holds that view until the method returns, so that all
        // captures of PrepareMs see the wall.
        const OnExit framed = Frame(Centre + Vec3::Back * Columns, Centre);
        Report("prepare_2000", co_await PrepareMs());
        // LastFrame is still the ninth capture of PrepareMs. If part of the wall had been culled,
        // the figure would stand for fewer than 2000 renderers. Others may be in view too, hence
        // no test for equality.
        Check(Graphics::LastFrame().visibleRenderers >= Columns * Rows, "WALL_IN_VIEW");
        wall.Destroy();
    }

    /// Of frames that are really drawn.
    static Task<double> PrepareMs()
    {
        // An odd number, so the median is a real sample, the fifth of nine in order.
        constexpr int Frames = 9;
        std::vector<double> times;
        for (int i = 0; i < Frames; ++i) {
            // Gives each capture a frame of its own. Its time is read at once, before another
            // frame can replace it.
            co_await NextFrame();
            Graphics::Capture();
            times.push_back(Graphics::LastFrame().prepareMs);
        }
        co_return Median(times);
    }

    Routine MeasureViews()
    {
        // An unset variable is read as an empty text. The result has to be checked before the loop
        // dereferences it.
        const auto viewpoints = RecordJson::Read<std::vector<Viewpoint>>(
            Environment::Get("ZOLVAN_BENCH_VIEWPOINTS").value_or(""));
        Check(viewpoints, "VIEWPOINTS_GIVEN");
        player->characterController->SetEnabled(false);
        // The day with the most people about.
        WorldClimate::Active()->SetPreviewDay(WorldCalendar::Saturday);
        for (const Viewpoint& view : *viewpoints) {
            // The player is moved along with the camera, to 2 below the eye: an eye at height 50
            // puts the player at 48.
            player->Object().SetPosition(ToPoint(view.eye) + Vec3::Down * 2);
            SetHour(view.hour);
            co_await MeasureView(view, CityGraphicsMode::Beautiful, "beautiful");
            co_await MeasureView(view, CityGraphicsMode::Performance, "performance");
        }
    }

    // The view and the name are taken by value, so the coroutine owns them across its waits. A
    // view named "plaza" reports "plaza_beautiful_triangles" and "plaza_beautiful_draws".
    Routine MeasureView(Viewpoint view, CityGraphicsMode preset, std::string presetName)
    {
        CityGraphics::Select(preset, false);
        const OnExit framed = Frame(ToPoint(view.eye), ToPoint(view.at));
        co_await AwaitStreaming();
        Graphics::Capture();
        Report(fmt::format("{}_{}_triangles", view.name, presetName),
               double(Graphics::LastFrame().triangles));
        Report(fmt::format("{}_{}_draws", view.name, presetName), Graphics::LastFrame().drawCalls);
    }

    Routine MeasureDrawing()
    {
        player->characterController->SetEnabled(false);
        co_await MeasureDrawing("plaza_drawing", {-9, 1.8, -62}, {0, 17, 20});
        // Needs at least one venue. The view is from head height at the exit towards the counter.
        const CityVenue& club = CityVenues()->venues.front();
        co_await MeasureDrawing("club_drawing", club.Exit() + Vec3::Up * 1.6f, club.Counter());
    }

    /// The live frames must be drawn. A crowd that is still settling, or a burst of other work on
    /// the machine, spoils only some of the samples.
    Routine MeasureDrawing(std::string_view figure, Vec3 eye, Vec3 target)
    {
        // The median is the eighth of fifteen in order, so up to seven spoiled samples cannot push
        // it beyond the range of the good ones.
        constexpr int Samples = 15;
        constexpr double SampleSeconds = 1;

        player->Object().SetPosition(eye + Vec3::Down * 2);
        const OnExit framed = Frame(eye, target);
        co_await AwaitStreaming();
        std::vector<double> times;
        for (int i = 0; i < Samples; ++i) {
            const double startMs = ProcessMs();
            const int64_t startFrame = Clock::FrameCount();
            co_await RealSeconds(SampleSeconds);
            // Process time adds up all threads and can exceed the second that passed: 2400 ms over
            // 4 frames is 600 ms a frame.
            times.push_back((ProcessMs() - startMs) / double(Clock::FrameCount() - startFrame));
        }
        Report(figure, Median(times));
    }

    static void SetHour(float hour) { Daylight(hour); }
};

// The initialiser does the registering, before main runs; the value itself is not read here.
const bool registered = SmokeRegistry::Add<FrameProbe>(Probe::Setup("frame"));

} // namespace
} // namespace Zolvan
