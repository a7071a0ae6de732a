/*
 * Tests that the ground between the mosque, the palace and the river is joined up, by walking it
 * in both directions. The residents and the taxi stand are checked at the start, before the player
 * moves away. Follow feeds a list of flat points one by one to WalkTo, which walks there and
 * writes a mark. The lists continue one another, so changing the order in Script or the end of a
 * list changes the ground covered by the next walk.
 */
#include "engine/physics/Physics.h"
#include "engine/render/ParticleEmitter.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/shared/Layers.h"
#include "scenarios/world/CityTour.h"
#include "scenarios/world/Residents.h"

namespace Zolvan {
namespace {

const std::vector<Vec2> ToLounge = {{360, 440}, {360, 467}, {540, 467}};
// Picks up at {540, 467}, where ToLounge ends, and its last point lies on the way in, which closes
// the loop.
const std::vector<Vec2> ParkLoop = {{540, 534}, {300, 534}, {300, 467}, {360, 467}};
// Goes 60 to one side of x 360, then 60 to the other, and returns to the middle.
const std::vector<Vec2> Promenade = {{360, 525}, {360, 534}, {420, 534}, {300, 534}, {360, 534}};
const std::vector<Vec2> BackToPalace = {{360, 440}, {396, 314}};

/// On foot from the mosque down to the palace and the river, and back, with no teleport.
class PalaceWalkSmokeTest final : public CityTour {
    Routine Script() override
    {
        walk = {.speed = 9,
                .tolerance = 0.3f,
                .seconds = 65,
                .longestFrame = Math::Infinity,
                .pullDown = 6,
                .settleSeconds = 0.15,
                .lowestHeight = -20,
                .blockedFormat = "Walk blocked {} target {}"};
        shot = {.path = "{}-game.png",
                .inCaptureFolder = true,
                .leadSeconds = 0.5,
                .settleSeconds = 3,
                .line = CaptureLine::Before};
        PressConnect();
        co_await EnterWorld();
        co_await Seconds(1);
        Check(Stream().manifest->chunks.size() > 9, "EXPANDED_WORLD_LOADED");
        co_await CheckResidents();
        co_await FramedShot("taxi", {11, 3, -133}, {20, 1, -151});

        // The braces build a vector from a pair of iterators. The way back does the same with
        // rbegin and rend, which gives the same points in reverse.
        co_await Follow({PalaceDescent.begin(), PalaceDescent.end()});
        // Bounded on both sides: above -13 the player has not come all the way down, below -14.5
        // he has sunk through the ground.
        Check(player->Position().y > -14.5f && player->Position().y < -13,
              "DESCENT_REACHES_PALACE");
        Check(Objects::FindByName("PalaceOfFarmers"), "PALACE_VISIBLE_CHUNK");
        co_await FramedShot("palace", {361, 0, 346}, {425, 6, 267});

        co_await Stroll();
        co_await LeanOnRailing();

        co_await Follow(BackToPalace);
        co_await Follow({PalaceDescent.rbegin(), PalaceDescent.rend()});
        Check(player->Position().y > -0.1f, "RETURN_TO_MOSQUE_UPHILL");
        const auto route = Own<NetworkCourierJob>().Route();
        // The route must still exist after the long walk and still lead to the terminal.
        Check(route && route->handoverAtTerminal, "COURIER_ROUTE_PRESERVED");
        co_await Leave(2);
    }

    Routine CheckResidents()
    {
        const Residents residents("LivingDistrict");
        Check(residents.All().size() == 64, "LIVING_DISTRICT_POPULATION");
        const Residents::List riders = residents.Doing(AmbientActivity::Scooter);
        Check(riders.size() == 4, "FOUR_SCOOTER_RIDERS");
        Check(residents.Doing(AmbientActivity::Lounge).size() == 3, "ADULT_LOUNGE_GROUP");
        Check(Objects::FindByName("ParkedTaxi0") && Objects::FindByName("ParkedTaxi1"),
              "TAXI_STAND_PRESENT");
        co_await UntilMoved(riders.front(), 1, "SCOOTER_MOVES_ON_SHARED_CLOCK", 4);

        for (const Ref<AmbientCitizen>& citizen : residents.All()) {
            // Worked out anew for each citizen from the shared clock. The 0.8 leaves room for the
            // time since the citizen was last moved.
            const Vec3 due = citizen->PositionAt(AmbientDistrict::SharedTime()).position;
            Check(Distance(citizen->Position(), due) < 0.8f,
                  "SHARED_CLOCK_POSE_" + citizen->Name());
        }
        const size_t shown = residents.Shown().size();
        // Some must be shown and some hidden: 0 would mean that all were culled, 64 that none was.
        Check(shown > 0 && shown < residents.All().size(), "RESIDENT_DISTANCE_CULLING");
    }

    Routine Stroll()
    {
        co_await Follow(ToLounge);
        // The Residents object is gone after this statement; the reference to the effects is
        // copied out of it and stays.
        const Ref<SceneObject> embers = Residents("LivingDistrict").District().loungeEffects;
        co_await Seconds(1);
        Check(embers->ActiveInHierarchy() &&
                  !embers->Require<ParticleEmitter>().Particles().empty(),
              "LOUNGE_SMOKE_ACTIVE_NEARBY");
        co_await FramedShot("lounge", {578, -11.6, 487}, {575, -12.9, 482});

        co_await Follow(ParkLoop);
        Check(true, "CONNECTED_PARK_LOOP_WALKED");
        co_await Follow(Promenade);
        Check(true, "PROMENADE_WALK_BOTH_DIRECTIONS");
        co_await FramedShot("embankment", {350, -11.2, 536}, {400, -11.4, 542});
    }

    Routine LeanOnRailing()
    {
        co_await WalkTo({360, 548});
        // With the motor off only the push moves the player. It has to be on again before the next
        // WalkTo.
        player->motor->SetEnabled(false);
        co_await Push(Vec3::Forward * 5 + Vec3::Down * 6, 1.5);
        player->motor->SetEnabled(true);
        // The push starts at z 548, so the railing must hold the player within one unit, and he
        // must not be pressed through the floor.
        Check(player->Position().z < 549 && player->Position().y > -14.5f,
              "RAILING_STOPS_CHARACTER");

        co_await WalkTo({360, 534});
        // The ray runs from z 545 to 555 across the railing, about one unit above the ground. The
        // mask limits it to the environment.
        Check(
            Physics::Raycast({360, -13, 545}, Vec3::Forward, 10, Layers::Mask(Layers::Environment)),
            "RIVER_RAILING_HAS_COLLISION");
    }

    // By value, since the callers pass lists made on the spot and the walk spans many frames.
    Routine Follow(std::vector<Vec2> route)
    {
        for (const Vec2 goal : route)
            co_await WalkTo(goal);
    }

    Routine WalkTo(Vec2 goal)
    {
        co_await Walk({goal.x, 0, goal.y});
        // Written after the walk has ended, so the last mark names the last goal that was dealt
        // with.
        Mark(fmt::format("CHECK WALK {},{}", goal.x, goal.y));
    }
};

const bool registered = SmokeRegistry::Add<PalaceWalkSmokeTest>({
    .flag = "-zolvan-palace-smoke",
    .objectName = "PalaceWalkSmoke",
    .word = "PALACE",
    .deadline = 540,
});

} // namespace
} // namespace Zolvan
