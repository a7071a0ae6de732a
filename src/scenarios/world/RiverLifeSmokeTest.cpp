/*
 * Watches the boats and trees from the embankment, first as the game moves them and then in a pose
 * set by hand. Script looks up the traffic and the trees before anything else uses them. The
 * traffic is switched off for the posed pictures and on again afterwards, and the boats must then
 * be back at the place that the shared clock gives. The session ends with a check that no boat
 * stays visible after leaving.
 */
#include "engine/render/Renderer.h"
#include "game/population/boats/RiverBoatTraffic.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr Vec3 Embankment{360, -14, 534};
/// The moment of the shared clock at which the boats are posed by hand.
constexpr double PosedTime = 240;

bool FollowsSeasons(const Renderer& renderer)
{
    // One material with this shader is enough; empty material slots are passed over.
    return std::ranges::any_of(renderer.materials, [](const auto& material) {
        return material && material->ShaderName() == "Zolvan/SeasonSurface";
    });
}

/// The most degrees by which the object turns away from where it is now, over that many seconds.
Task<float> WidestTurn(Ref<SceneObject> object, double seconds)
{
    const Quat start = object->LocalRotation();
    float widest = 0;
    for (const double end = Clock::Game() + seconds; Clock::Game() < end;) {
        co_await NextFrame();
        // Keeps the largest turn and not the last, because a rocking object may be back where it
        // began when the time is up. Turns of 2, 5 and 1 degrees give 5.
        widest = std::max(widest, Angle(start, object->LocalRotation()));
    }
    co_return widest;
}

/// From the embankment: four boats on the shared clock, and trees that change with the seasons.
class RiverLifeSmokeTest final : public CityTour {
    Routine Script() override
    {
        shot = {.phoneFile = "river-{}.png", .leadSeconds = 0, .settleSeconds = 0.6};
        ConnectAsClient();
        co_await EnterWorld();
        traffic = Objects::FindFirst<RiverBoatTraffic>();
        Check(traffic && traffic->boats.size() == 4, "FOUR_BOATS_LOADED");
        trees = Objects::FindByName("AdditionalCityTrees");
        Check(trees->ChildCount() > 59, fmt::format("ADDITIONAL_TREES_{}", trees->ChildCount()));

        co_await Travel(
            Embankment,
            {.requestLabel = "VISIT_EMBANKMENT", .readyLabel = "", .settleSeconds = 0.6});
        Daylight(12);
        co_await Seconds(0.3);
        co_await WatchBoats();

        traffic->SetEnabled(false);
        co_await PoseByHand();
        traffic->SetEnabled(true);
        Climate().ClearPreview();
        // Two frames for the traffic to run again and move the boats from the posed time to the
        // shared one.
        co_await NextFrame();
        co_await NextFrame();
        Check(OnTime(0), "RESUME_WITHOUT_CLOCK_RESET");

        co_await Leave(1);
        // The traffic may have been destroyed with the world, which counts as hidden.
        Check(!traffic || AllHidden(), "BOATS_HIDDEN_ON_DISCONNECT");
    }

    Routine WatchBoats()
    {
        Check(!AllHidden(), "BOATS_VISIBLE_FROM_SHORE");
        // Noted before the rocking is measured, so that those 1.2 seconds also serve as the time
        // in which the boat must cover 0.7.
        const Vec3 start = traffic->boats[0]->Position();
        const float rocked = co_await WidestTurn(traffic->visuals.at(0), 1.2);
        Check(Distance(traffic->boats[0]->Position(), start) > 0.7f, "BOATS_ACTUALLY_MOVE");
        Check(rocked > 0.1f, "BOAT_ROCKS_ON_WATER");
        for (int index = 0; index < std::ssize(traffic->boats); ++index)
            Check(OnTime(index), fmt::format("SHARED_CLOCK_{}", index));
        Check(Every(AllBelow<Renderer>(traffic), MaterialsSupported), "BOAT_MATERIALS_SUPPORTED");
    }

    Routine PoseByHand()
    {
        traffic->Present(PosedTime, player->Position());
        const Vec3 boat = traffic->boats[0]->Position();
        co_await Capture("boat", boat + Vec3{11, 7, 15}, boat + Vec3::Up * 0.4f);
        co_await TreeShot("trees");
        // The second tree picture has the same camera as the first, so the two differ by season,
        // weather and hour.
        Climate().SetPreview(WorldSeason::Autumn, WorldWeather::Sun, 15);
        co_await Seconds(0.3);
        co_await TreeShot("autumn");
        Check(!Where(trees->GetAllInChildren<Renderer>(), FollowsSeasons).empty(),
              "TREES_BOUND_TO_SEASONS");

        // The same moment as above with a viewer far away, so the boats can be hidden only because
        // of the distance.
        traffic->Present(PosedTime, Vec3{0, 0, -2000});
        Check(AllHidden(), "DISTANT_BOATS_CULLED");
    }

    Routine TreeShot(std::string name)
    {
        return Capture(std::move(name), {415, 14, 545}, {420, -12, 415});
    }

    Routine Capture(std::string name, Vec3 eye, Vec3 target)
    {
        // Held until the routine ends, so the camera stays put through both waits and the picture
        // between them.
        const OnExit framed = Frame(eye, target);
        co_await Seconds(0.2);
        // Outside phone mode no picture is taken, but the view is still held for the same waits.
        if (PhoneMode())
            co_await Shot(name);
        co_await Seconds(0.6);
    }

    // The index must be that of an existing boat. Up to 0.8 of lag behind the clock is accepted.
    bool OnTime(int index) const
    {
        const Vec3 due = RiverBoatTraffic::Position(RiverBoatTraffic::SharedTime(), index);
        return Distance(traffic->boats[index]->Position(), due) < 0.8f;
    }

    bool AllHidden() const
    {
        return Every(traffic->boats, [](const SceneObject& boat) { return !boat.ActiveSelf(); });
    }

    Ref<RiverBoatTraffic> traffic;
    Ref<SceneObject> trees;
};

const bool registered = SmokeRegistry::Add<RiverLifeSmokeTest>({
    .flag = "-zolvan-river-smoke",
    .objectName = "RiverLifeSmoke",
    .word = "RIVER",
    .deadline = 180,
});

} // namespace
} // namespace Zolvan
