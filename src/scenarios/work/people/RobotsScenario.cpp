/*
 * A client examines robots and a driverless shuttle while the host judges how the guide reacts to
 * trouble. Both sides read the same JSON of ids, kinds and positions and go to the guide's place
 * first. The client inspects up to four robots and then provokes the guide; the host waits for
 * that, sees it flee and hits it, and the client waits for the lowered health to arrive. The
 * shuttle comes last, and the client's departure ends the host's wait.
 */
#include "engine/core/Environment.h"
#include "engine/core/RecordJson.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/population/transit/AutonomousShuttle.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "scenarios/work/WorkScenarios.h"

namespace Zolvan {
namespace {

// Stands in for Vec3 in the JSON, with its fields described below; the conversion lets a point be
// passed wherever a Vec3 is expected.
struct FixturePoint {
    float x = 0;
    float y = 0;
    float z = 0;

    operator Vec3() const { return {x, y, z}; }
};
// Boost.Describe knows only the members listed here, so a new field must be added to this list as
// well as to the struct before reflection can see it.
BOOST_DESCRIBE_STRUCT(FixturePoint, (), (x, y, z))

struct RobotFixture {
    int32_t id = 0;
    int32_t kind = 0;
    FixturePoint position;
};
BOOST_DESCRIBE_STRUCT(RobotFixture, (), (id, kind, position))

/// The content of ZOLVAN_ROBOTS.
struct RobotFixtures {
    std::vector<RobotFixture> robots; ///< The guide comes first.
    FixturePoint transport;
};
BOOST_DESCRIBE_STRUCT(RobotFixtures, (), (robots, transport))

constexpr size_t MostVisited = 4;
constexpr int GuideKind = 0;
// The one kind whose actor must be bold; for every other kind the identity check expects it not to
// be.
constexpr int SecurityKind = 3;
constexpr int Damage = 12;
// Host and client both wait for or check exactly this value, so a second hit or damage from
// elsewhere would fail the scenario.
constexpr int HealthAfterHit = NpcFrame::FullHealth - Damage;

/// A client inspects each robot and the driverless shuttle, and provokes the guide; the host sees
/// it flee and hurts it.
class RobotsScenario final : public WorkSmokeTest {
    Routine Scenario() override
    {
        auto [robots, transport] =
            RecordJson::Read<RobotFixtures>(Environment::Get("ZOLVAN_ROBOTS").value_or("")).value();
        // Copied before the list is cut; at() throws if there are no robots at all.
        const RobotFixture guide = robots.at(0);
        // The minimum keeps resize from growing the list: two robots stay two, where a plain
        // resize to 4 would add two default entries with id 0.
        robots.resize(std::min(robots.size(), MostVisited));
        co_await Approach(guide, "ROBOT_CHUNK_LOADED");

        if (Hosts()) {
            co_await Judge(NpcActor::Find(guide.id));
        } else {
            for (const RobotFixture& robot : robots)
                co_await Inspect(robot);
            co_await Provoke(guide);
            co_await InspectShuttle(transport);
        }
        co_await Leave(3);
    }

    Routine Judge(Ref<NpcActor> guide)
    {
        Announce("ROBOTS_HOST_READY");
        co_await AwaitPlayers(2, "ROBOT_CLIENT_JOINED", 140);
        // The client provokes the guide only after inspecting its robots, so this limit has to
        // cover all of those visits.
        co_await Until([&] { return guide->Active(); }, "SERVER_RECEIVES_ROBOT_PROVOCATION", 210);
        // Checked before the hit, so that the flight answers the provocation and not the damage.
        Check(guide->State().mood == NpcMood::Fleeing, "GUIDE_AVOIDS_CONFLICT");
        Check(NpcSimulation::Hit(*guide, Own<NetworkCombat>(), Damage, Vec3::Zero, false),
              "ROBOT_ACCEPTS_SERVER_DAMAGE");
        Check(guide->Health() == HealthAfterHit, "ROBOT_DAMAGE_STATE");
        co_await AwaitPlayers(1, "ROBOT_CLIENT_LEFT", 150);
    }

    // Takes the fixture by value, so the coroutine owns its copy across every suspension.
    Routine Inspect(RobotFixture fixture)
    {
        // Adds the kind to a label, as in ROBOT_PRESENT_0 for the guide, so that a failure tells
        // which robot it concerns.
        const auto ofKind = [&](const char* label) {
            return fmt::format("{}_{}", label, fixture.kind);
        };
        co_await Approach(fixture, ofKind("ROBOT_PRESENT"));
        const Ref<NpcActor> actor = NpcActor::Find(fixture.id);
        const Ref<RobotCitizen> robot = actor->Get<RobotCitizen>();
        Check(robot && robot->kind == fixture.kind && actor->bold == (fixture.kind == SecurityKind),
              ofKind("ROBOT_IDENTITY"));
        // The robot may have moved on from the fixture's position, so a second journey is made
        // when it is more than 20 m away.
        if (Distance(player->Position(), actor->Position()) > 20)
            co_await TravelEastOf(actor->Position(), 1.5f);

        const Ref<SceneObject> visual = actor->Rig()->visual;
        co_await Until([&] { return visual->ActiveInHierarchy(); }, ofKind("ROBOT_VISIBLE"));
        // The model is exactly 12 rigid meshes and no skinned one; adding or removing a part means
        // changing this number too.
        Check(visual->GetAllInChildren<SkinRenderer>().empty() &&
                  visual->GetAllInChildren<MeshRenderer>().size() == 12,
              ofKind("ORIGINAL_ROBOT_PARTS"));
        const Ref<CapsuleCollider> body = actor->Require<CitizenCollisionBody>().Body();
        Check(body && body->Enabled() && !body->IsTrigger(), ofKind("ROBOT_SOLID_BODY"));
        // Unlike the body, which must be solid, the hitbox is a trigger: it detects overlaps
        // without blocking anyone.
        Check(actor->Hitbox() && actor->Hitbox()->IsTrigger(), ofKind("ROBOT_DAMAGE_HITBOX"));

        const NpcDialogue& dialogue = actor->Require<NpcDialogue>();
        Check(dialogue.Greet() == robot->Greeting() && dialogue.Reply(0) == robot->Details(),
              ofKind("ROBOT_DIALOGUE"));
        // Asking twice for the same moment must give the same place, so the route may depend only
        // on the time. The limit is on the squared distance: 1e-10 allows a difference of 0.00001
        // m.
        const auto sample = [&] { return actor->Rig()->PositionAt(120).position; };
        Check(sample().IsFinite() && DistanceSquared(sample(), sample()) < 1e-10f,
              ofKind("DETERMINISTIC_ROBOT_ROUTE"));

        if (fixture.kind == GuideKind)
            co_await RobotShot("robot-live", actor->Object(), {1.8, 1.4, 2.5});
    }

    Routine Provoke(RobotFixture fixture)
    {
        co_await TravelEastOf(fixture.position, 1.5f);
        const Ref<NpcActor> guide = NpcActor::Find(fixture.id);
        // The first journey leads back to the fixture's area, this one to where the guide stands
        // now.
        co_await TravelEastOf(guide->Position(), 1.2f);
        Own<NetworkCombat>().RequestProvoke(fixture.id);
        co_await Until([&] { return guide->Active(); }, "CLIENT_SEES_ROBOT_RESPONSE");
        // The host strikes only after it has seen the guide active, so the damage is awaited after
        // the response.
        co_await Until([&] { return guide->Health() == HealthAfterHit; },
                       "CLIENT_SEES_ROBOT_DAMAGE");
    }

    Routine InspectShuttle(Vec3 near)
    {
        co_await TravelEastOf(near, 2);
        co_await Until([] { return bool(Objects::FindFirst<AutonomousShuttle>()); },
                       "AUTONOMOUS_TRAFFIC_LOADED");
        const Ref<CityBusVisual> bus =
            Objects::FindFirst<AutonomousShuttle>()->Require<CityBusVisual>();
        const Ref<CityBusTraffic> traffic = bus->Object().GetInParents<CityBusTraffic>();
        Check(traffic && bus->wheels.empty() && bus->doors.empty(), "DRIVERLESS_HOVER_MODEL");
        // Evaluate addresses a bus by its place in the list, so the reference is turned into an
        // index.
        CheckTimetable(*traffic,
                       int(std::ranges::find(traffic->buses, bus) - traffic->buses.begin()));

        co_await TravelEastOf(bus->Position(), 5);
        co_await RobotShot("shuttle-live", bus->Object(), {6, 3, 7});
    }

    void CheckTimetable(const CityBusTraffic& traffic, int index)
    {
        const auto at = [&](double time) { return traffic.Evaluate(time, index); };
        Check(Distance(at(123).position, at(123).position) < 0.001f, "SHARED_CLOCK_AUTOPILOT");

        std::vector<Vec3> places;
        // Samples the times 0, 5, 10 and so on to 95 and keeps each position not met before. A bus
        // standing still adds nothing, and at least six different places are needed.
        for (int time = 0; time < 100; time += 5)
            if (std::ranges::count(places, at(time).position) == 0)
                places.push_back(at(time).position);
        Check(places.size() > 5, "AUTOPILOT_MOVES_ON_ROUTE");

        bool stops = false;
        // Samples a whole cycle at steps of one hundredth, so a stop that lasts at least that long
        // cannot be missed; a shorter one might fall between two samples.
        for (int percent = 0; percent < 100; ++percent)
            stops |= at(traffic.CycleSeconds() * percent / 100.0).speed < 0.01f;
        Check(stops, "AUTOPILOT_STOPS_ON_TIMETABLE");
    }

    /// The camera keeps its offset from a target that moves.
    Routine RobotShot(std::string name, Ref<SceneObject> target, Vec3 offset)
    {
        for (const double end = Clock::Game() + 0.6; Clock::Game() < end;) {
            // The guard lives across the wait, so the framing holds for this frame and is released
            // before the next one is set from the target's new position.
            const OnExit framed = Frame(target->Position() + offset, target->Position() + Vec3::Up);
            co_await NextFrame();
        }
        // The loop's guards are gone by now, so one more framing is held while the picture is
        // taken.
        const OnExit framed = Frame(target->Position() + offset, target->Position() + Vec3::Up);
        co_await Picture(name, 0, 0.5);
    }

    Routine Approach(RobotFixture robot, std::string label)
    {
        // The journey precedes the wait, since the robot is expected to load once the player is
        // near.
        co_await TravelEastOf(robot.position, 1.5f);
        co_await Until([&] { return NpcActor::All().contains(robot.id); }, label);
    }

    Routine TravelEastOf(Vec3 point, float metres) { return Travel(point + Vec3::Right * metres); }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddRobots(SceneObject& object)
{
    return object.Add<RobotsScenario>();
}

} // namespace Zolvan
