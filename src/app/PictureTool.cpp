/*
 * Turns command-line options into picture files. RunPictureTool hands the arguments to one Studio
 * as overlapping pairs, and the Studio's fields keep the scene, exhibits, viewpoint, hour and
 * weather chosen so far. A "--picture" pair then brings in the surroundings, sets the camera,
 * plays the climate for some frames and captures the result. Choices last until another option
 * replaces them, so a second picture needs just the options that differ. The clock is manual,
 * which makes a frame last the same game time however slowly it is drawn.
 */
#include "app/PictureTool.h"

#include "content/kit/Materials.h"
#include "content/world/Climate.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Primitives.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/population/Audience.h"
#include "game/session/connection/WorldSession.h"
#include "game/world/WorldMap.h"
#include "game/world/environment/StreetLighting.h"
#include "game/world/environment/WorldCalendar.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/ranges.h>

#include <cstdio>

namespace Zolvan {
namespace {

constexpr double FrameSeconds = 0.1;
/// Long enough for snow to reach the ground and for walkers to find their stride.
constexpr int SnowFrames = 90;
// At a tenth of a second a frame, these 18 frames are 1.8 s of game time and the 90 for snow are 9
// s.
constexpr int SettleFrames = 18;

// The position of the word becomes the enum value, so each list must follow the order of its enum:
// "autumn" is at index 2 and gives Choice(2). That is why the graphics words stand in another
// order here than in the usage text.
template <class Choice>
Choice Choose(const std::string& word, std::initializer_list<std::string_view> words)
{
    const auto found = std::ranges::find(words, word);
    if (found == words.end())
        throw std::runtime_error(fmt::format("{} is none of: {}", word, fmt::join(words, ", ")));
    return Choice(found - words.begin());
}

Vec3 ParsePoint(const std::string& text)
{
    Vec3 point;
    if (std::sscanf(text.c_str(), "%f,%f,%f", &point.x, &point.y, &point.z) != 3)
        throw std::runtime_error(fmt::format("{} is not a point such as 0,1.7,-40", text));
    return point;
}

/// Takes the options in order; each "--picture" shows what they add up to so far.
class Studio {
public:
    // A pair that matches no option is passed over without an error, which the overlapping pairs
    // need: "--eye 0,2,5 --picture a.png" also yields the pair "0,2,5" and "--picture".
    void Take(const std::string& option, const std::string& value)
    {
        if (option == "--scene")
            Scenes::LoadNow(value);
        else if (option == "--template")
            Exhibit(value);
        else if (option == "--eye")
            eye = ParsePoint(value);
        else if (option == "--at")
            target = ParsePoint(value);
        else if (option == "--fov")
            fieldOfView = std::stof(value);
        else if (option == "--hour")
            hour = std::stof(value);
        else if (option == "--season")
            season = Choose<WorldSeason>(value, {"spring", "summer", "autumn", "winter"});
        else if (option == "--weather")
            weather = Choose<WorldWeather>(value, {"sun", "rain", "snow"});
        else if (option == "--graphics")
            CityGraphics::Select(
                Choose<CityGraphicsMode>(value, {"performance", "beautiful", "balanced"}), false);
        else if (option == "--picture")
            Shoot(value);
    }

private:
    /// Stands the template on a plain floor, to the east of those before it.
    void Exhibit(const std::string& name)
    {
        constexpr float Gap = 0.6f;
        SceneObject& model = Resources::Require<ObjectTemplate>(name)->Instantiate();
        Bounds bounds;
        for (const Ref<Renderer>& renderer : model.GetAllInChildren<Renderer>())
            bounds.Include(renderer->WorldBounds());

        // Puts the left edge of the new model one gap beyond the right edge of the last. If the
        // row ends at x = 2 and the model reaches from -1, it moves by 2 + 0.6 + 1 = 3.6 and
        // starts at 2.6.
        const Vec3 place =
            exhibits.IsEmpty() ? Vec3::Zero : Vec3::Right * (exhibits.max.x + Gap - bounds.min.x);
        // The first model's lowest point sets the height of the floor. This must come before the
        // Include below, after which the row is no longer empty.
        if (exhibits.IsEmpty()) {
            SceneObject& floor = SceneObject::Create("Floor");
            floor.SetLocalPose({0, bounds.min.y, 0}, Quat::Euler(90, 0, 0));
            floor.SetLocalScale(Vec3::One * 600);
            MeshRenderer::AddTo(floor, Primitives::Quad(),
                                {Materials::Named("Studio", Color::Grey(0.6f))});
        }
        model.SetPosition(place);
        // The bounds were measured before the move, so they are shifted by the same amount to stay
        // in world space.
        exhibits.Include(Bounds{bounds.min + place, bounds.max + place});
    }

    // The steps build on each other: the target gives the eye, and the eye gives the place to
    // stream, the camera's pose and the centre of the weather. The capture comes last.
    void Shoot(const std::string& file)
    {
        if (!target)
            target = exhibits.IsEmpty() ? Vec3::Zero : exhibits.Center();
        // The offset below has a length of almost exactly 1, so this is the real distance to the
        // target. A row with a diagonal of 10 is seen from 11 away.
        const float distance = exhibits.IsEmpty() ? 20 : exhibits.Size().Length() * 1.1f;
        const Vec3 from = eye.value_or(*target + Vec3(-0.6f, 0.3f, 0.74f) * distance);
        // The city is the fallback. A template, a loaded scene or a running streamer each keep it
        // from loading.
        if (!WorldChunkStreamer::Active() && exhibits.IsEmpty() && Scenes::All().empty())
            Scenes::LoadNow(WorldSession::MainMap);
        StreamAround(from);
        Aim(from);
        Audience::SetSpectator(from);
        PlayWeather(from);

        const Bitmap picture = Graphics::Capture();
        // The comparison is exact, so a name ending in ".JPG" gives a PNG.
        const auto encode = file.ends_with(".jpg") ? PictureFile::Jpeg : PictureFile::Png;
        if (!Files::Replace(std::filesystem::absolute(file), encode(picture)))
            throw std::runtime_error("Cannot write " + file);
        const Graphics::FrameStatistics& cost = Graphics::LastFrame();
        Log::Info("{}: {} renderers, {} draws, {} triangles", file, cost.visibleRenderers,
                  cost.drawCalls, cost.triangles);
    }

    /// Without a player the streamer follows the map's first spawn point.
    static void StreamAround(Vec3 point)
    {
        const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active();
        if (!streamer)
            return;
        streamer->Require<WorldMap>().spawnPoints.at(0)->SetPosition(point);
        // A chunk is unsettled while it is wanted but not loaded, or loaded but not wanted. A
        // failed one counts as settled, or the wait below would never end.
        const auto unsettled = [](const ChunkScenePump::State& state) {
            return state.Status != WorldChunkState::Failed &&
                   state.Wanted != (state.Status == WorldChunkState::Loaded);
        };
        // Right after the move the states could still describe the old place and look settled, so
        // a few frames pass before they are read.
        Step(5);
        while (streamer->Pump()->ActiveOperations() > 0 ||
               std::ranges::any_of(streamer->Pump()->States(), unsettled))
            Step(1);
    }

    void Aim(Vec3 from)
    {
        // Later pictures reuse the camera, but its settings are written again each time because
        // "--graphics" or "--fov" may have come in between.
        if (!camera)
            camera = SceneObject::Create("Camera").Add<Camera>();
        camera->priority = 100;
        camera->fieldOfView = fieldOfView;
        camera->farClip = CityGraphics::TopDownDrawDistance();
        camera->occlusionCulling = true;
        camera->depthAndNormals = CityGraphics::Outlines();
        camera->postEffect = Material::Create("Outline", Shaders::ComicOutline);
        camera->Object().SetPosition(from);
        // Shoot has filled the target by now. The position must be set first, since the direction
        // depends on it.
        camera->Object().LookAt(*target);
    }

    /// The climate and the lamps wait for a player, so the camera takes that part.
    void PlayWeather(Vec3 from)
    {
        // A loaded scene may have brought its own climate. The hold ends with this block, once the
        // environment is put together and before the next frame.
        if (!WorldClimate::Active()) {
            const ActivationHold hold;
            AddWorldEnvironment(SceneObject::Create("Environment"));
        }
        Step(1);
        WorldClimate& climate = *WorldClimate::Active();
        StreetLighting& lamps = climate.Require<StreetLighting>();
        climate.SetEnabled(false);
        lamps.SetEnabled(false);
        climate.SetPreview(season, weather, hour);
        climate.SetPreviewDay(WorldCalendar::Saturday);

        // A point at most 9 units along the line of sight, then 2 lower. From 0,1.7,0 towards
        // 0,1.7,-40 it is 0,-0.3,-9.
        const Vec3 viewer = from + ClampLength(*target - from, 9) + Vec3::Down * 2;
        lamps.LightAround(viewer);
        for (int frame = 0; frame < (weather == WorldWeather::Snow ? SnowFrames : SettleFrames);
             ++frame) {
            // Repeated for each frame because the climate is disabled and driven from here. The
            // height is taken from the eye instead of the sloping line of sight.
            climate.Surround(viewer.WithY(from.y - 1.5f));
            Step(1);
        }
    }

    // The clock moves before each frame; with manual time nothing else here would advance it.
    static void Step(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            Clock::Advance(FrameSeconds);
            FrameLoop::Step();
        }
    }

    Ref<Camera> camera;
    // World bounds of the whole row. While empty, they also tell Exhibit to lay the floor and
    // Shoot to use its defaults.
    Bounds exhibits = Bounds::Empty();
    // Unset until "--eye" is given; Shoot then derives a viewpoint for each picture and does not
    // store it.
    std::optional<Vec3> eye;
    std::optional<Vec3> target;
    float fieldOfView = 55;
    float hour = 14;
    WorldSeason season = WorldSeason::Summer;
    WorldWeather weather = WorldWeather::Sun;
};

} // namespace

int RunPictureTool()
{
    Clock::UseManualTime(Clock::Utc());
    // The budget is in seconds. No one watches these frames, so a scene may take long ones to
    // attach.
    Scenes::SetFrameBudget(1);
    CityGraphics::Select(CityGraphicsMode::Beautiful, false);

    Studio studio;
    const std::vector<std::string>& arguments = CommandLine::Arguments();
    // The last argument can be a value but not an option, hence the bound of i + 1.
    for (size_t i = 0; i + 1 < arguments.size(); ++i)
        studio.Take(arguments[i], arguments[i + 1]);
    FrameLoop::Clear();
    // A picture that cannot be written throws past this line, and main then returns 1.
    return 0;
}

} // namespace Zolvan
