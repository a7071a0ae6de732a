/*
 * Provokes, punches and runs over citizens and checks how they react, then visits the Friday
 * gathering. Script does the setup common to all runs and hands over to the review, the phone
 * scenario or the host scenario. The host calls the simulation directly and can check results at
 * once, while the phone sends requests and waits for the replicated state. The helpers find a
 * fitting citizen or car, and a pin keeps the chosen citizen in place for as long as its scope
 * lasts. The player must have entered the world before combat is fetched.
 */
#include "scenarios/world/npc/NpcLifeSmokeTest.h"

#include "engine/core/CommandLine.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/CombatEffects.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/places/WalkRoutes.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/world/npc/PinnedCitizen.h"

#include <set>

namespace Zolvan {
namespace {

constexpr Vec3 Street{-35, 0, -200};
// Lies 1.5 m in front of Street along z, so a player who has travelled there can punch forwards at
// a citizen pinned here.
constexpr Vec3 TestSpot{-35, 0.06, -198.5};
// Days count from zero on Monday.
constexpr int Friday = 4;
constexpr int Saturday = 5;
constexpr int Sunday = 6;

bool PartyTime(int day, float hour)
{
    // The hours after midnight belong to the night before: Sunday at 1 still counts as a party,
    // Sunday at 20 no longer does.
    return CalendarState(day, hour).Allows(ResidentSchedule::FridaySaturdayNight);
}

const bool registered = SmokeRegistry::Add<NpcLifeSmokeTest>({
    .flag = "-zolvan-npc-smoke",
    .modeWord = ModeWord::Optional,
    .defaultMode = "host",
    .objectName = "NpcLifeSmoke",
    .word = "NPC",
    .deadline = 200,
});

} // namespace

Routine NpcLifeSmokeTest::Script()
{
    travel = {.requestLabel = "TRAVEL_REQUEST",
              .readyLabel = "TRAVEL_READY",
              .seconds = 40,
              .settleSeconds = 0.6,
              .closesHud = true};
    // The name of a picture fills the braces, so "friday" becomes npc-friday.png. Review puts its
    // own path here.
    shot = {
        .path = "npc-{}.png", .inCaptureFolder = true, .leadSeconds = 0, .line = CaptureLine::None};
    Check(PartyTime(Friday, 20), "FRIDAY_EVENING");
    Check(PartyTime(Saturday, 23), "SATURDAY_EVENING");
    Check(PartyTime(Sunday, 1), "SUNDAY_AFTER_MIDNIGHT");
    Check(!PartyTime(Sunday, 20) && !PartyTime(Friday, 12), "NO_SUNDAY_OR_DAYTIME_PARTY");

    // A phone joins with an account from the fixture, while any other mode hosts its own world.
    const bool onPhone = mode == "android";
    if (onPhone)
        SignIn(co_await TakeFixture("npc-fixture.json", "FIXTURE", 40));
    else
        Press("HostButton");
    co_await EnterWorld("AUTH", 110);
    // Taken from the own player, so it has to wait until the world has been entered.
    combat = Own<NetworkCombat>();
    co_await Seconds(2);

    // Asked first, so the review flag wins over the mode, even on a phone.
    if (CommandLine::Has("-zolvan-thirdperson-review"))
        co_await Review();
    else if (onPhone)
        co_await PhoneScenario();
    else
        co_await HostScenario();
}

Routine NpcLifeSmokeTest::HostScenario()
{
    // A set keeps each body type once, so its size is the number of different ones.
    std::set<int32_t> bodyTypes;
    for (const auto& [id, actor] : NpcActor::All())
        bodyTypes.insert(actor->bodyType);
    Check(NpcActor::All().size() > 100, "AUTHORITATIVE_ACTORS");
    Check(bodyTypes.size() == 5, "FIVE_BODY_TYPES");
    // Counts the registered guests whether or not they are shown. Later the same list is asked for
    // visible ones only, after the preview has been set.
    Check(EveningGuests(false).size() == 45, "45_EVENING_GUESTS");
    {
        const Ref<NpcActor> bold = Bystander(AmbientActivity::Walk);
        const PinnedCitizen first(*bold, TestSpot);
        co_await FightBoldCitizen(bold);

        co_await Travel(Street);
        // The first citizen is still pinned and so has no speed, which makes Bystander pass over
        // it and pick someone else.
        const Ref<NpcActor> timid = Bystander(AmbientActivity::Walk);
        const PinnedCitizen second(*timid, TestSpot);
        co_await KnockDown(timid);
        co_await RunOver();
    }

    // Must come before the visit, because whether guests are shown depends on the previewed day
    // and hour.
    PreviewFridayEvening();
    co_await VisitGathering();
    Check(EveningGuests(true).size() > 4, "FRIDAY_GATHERING_VISIBLE");
    co_await Shot("friday");
    co_await Seconds(2);
}

Routine NpcLifeSmokeTest::FightBoldCitizen(Ref<NpcActor> bold)
{
    // Forces the temperament, since the checks below expect a citizen who fights back whoever was
    // found.
    bold->bold = true;
    co_await Travel(Street);
    // The largest possible id stands for a citizen that does not exist, and must be refused.
    Check(!NpcSimulation::Provoke(*combat, std::numeric_limits<int32_t>::max()),
          "UNKNOWN_NPC_REJECTED");

    // The counter only tells a total, so it is read before the punch and any growth afterwards
    // counts as new blood.
    const int bursts = CombatEffects::BloodBursts();
    combat->DevelopmentRequest(CombatAction::Punch, Vec3::Forward);
    // Waits for exactly 88, that is one punch of 12 taken from 100. A second hit would miss this
    // value.
    co_await Until([&] { return bold->Health() == 88; }, "PUNCH_DAMAGE", 10);
    Check(bold->State().mood == NpcMood::Angry, "NPC_RETALIATES");
    co_await Until([&] { return CombatEffects::BloodBursts() > bursts; }, "CONFIRMED_BLOOD", 10);
    co_await Until([&] { return player->health->CurrentHealth() < 100; },
                   "NPC_SERVER_COUNTERATTACK", 5);

    co_await Travel(Kremlin);
    // Read only after arrival, so that blows received before the journey do not count against the
    // zone.
    const int health = player->health->CurrentHealth();
    co_await Seconds(1.3);
    Check(player->health->CurrentHealth() == health, "KREMLIN_STOPS_RETALIATION");
    // TestSpot is about 143 m away from Kremlin, so this provocation comes from far out of reach.
    Check(!NpcSimulation::Provoke(*combat, bold->stableId), "DISTANT_PROVOCATION_REJECTED");

    const Ref<NpcActor> calm = Bystander(AmbientActivity::Talk);
    // Placed one metre in front of the player, so that distance cannot be the reason for the
    // refusals below.
    const PinnedCitizen beside(*calm, player->Position() + Vec3::Forward);
    Check(!HitAsVehicle(*calm, 99, 1) && !NpcSimulation::Provoke(*combat, calm->stableId),
          "SAFE_NPC_IMMUNE");
}

Routine NpcLifeSmokeTest::KnockDown(Ref<NpcActor> victim)
{
    victim->bold = false;
    Check(NpcSimulation::Provoke(*combat, victim->stableId) &&
              victim->State().mood == NpcMood::Fleeing,
          "CAUTIOUS_NPC_FLEES");
    co_await Seconds(1);

    // The citizen has been fleeing for a second, so it is brought back before the blow.
    victim->Object().SetPosition(TestSpot);
    const int bursts = CombatEffects::BloodBursts();
    // The 64 points leave 36 of 100, which is the health checked a frame later. The speed is
    // passed on as a forward velocity.
    Check(HitAsVehicle(*victim, 64, 6), "VEHICLE_DAMAGE_ACCEPTED");
    co_await NextFrame();
    Check(victim->Down() && victim->Health() == 36, "IMPACT_KNOCKDOWN");
    // A second accepted hit of 64 would exceed the remaining 36, so the refusal also keeps the
    // citizen alive for the recovery below.
    Check(!HitAsVehicle(*victim, 64, 1), "NO_REPEAT_DAMAGE_WHILE_DOWN");
    co_await Until([&] { return CombatEffects::BloodBursts() > bursts; }, "VEHICLE_BLOOD", 10);

    const Vec3 fallen = victim->State().position;
    co_await Seconds(0.4);
    // The distances are squared, so the limit equals 0.00001 m: any real movement passes, and only
    // a body lying still fails.
    Check(DistanceSquared(victim->State().position, fallen) >= 1e-10f, "IMPACT_SLIDE");
    co_await Shot("knockdown");
    co_await Until([&] { return !victim->Down(); }, "NPC_RECOVERS", 12);
}

Routine NpcLifeSmokeTest::RunOver()
{
    // Throws when there is no free car, instead of reading past an empty list.
    const Ref<NetworkVehicle> car = FreeCars().at(0);
    co_await EnterCar(car);
    const Ref<NpcActor> victim = Bystander(AmbientActivity::Walk);
    const PinnedCitizen onRoad(*victim, car->Position() + car->Object().Forward() * 2);
    // The slow bump has to come first, because the fast one leaves the victim down and it could no
    // longer show that nothing happened.
    Bump(*car, 0.5f);
    Check(!victim->Active(), "PARKING_SPEED_NO_INJURY");
    Bump(*car, 9);
    Check(victim->Down() && victim->Health() < 100, "REAL_VEHICLE_COLLISION_QUERY");
    co_await Seconds(0.3);
    ExitCar(*car);
}

Routine NpcLifeSmokeTest::PhoneScenario()
{
    co_await Travel({17.4, 0, -145.5});
    const Ref<NpcActor> driver =
        FirstCitizen([](const NpcActor& actor) { return actor.Name() == "TaxiDriver0"; });
    Check(driver->Health() == 100 && !driver->Active(), "REMOTE_NPC_IDLE");
    // Only a request to the server, so the outcome is awaited and not read at once.
    combat->RequestProvoke(driver->stableId);
    co_await Until([&] { return driver->Active(); }, "REMOTE_PROVOCATION_REPLICATED", 10);
    // Nothing sets the temperament here. The replicated mood must fit the replicated bold value,
    // whichever it is.
    Check(driver->State().mood == (driver->bold ? NpcMood::Angry : NpcMood::Fleeing),
          "TEMPERAMENT_REPLICATED");

    co_await Travel(Kremlin);
    co_await Seconds(1);
    const int health = player->health->CurrentHealth();
    combat->RequestProvoke(driver->stableId);
    co_await Seconds(1);
    Check(player->health->CurrentHealth() == health, "REMOTE_PEACE_PROTECTED");

    PreviewFridayEvening();
    co_await Travel({80.858, 0, -254.66});
    co_await VisitGathering();
    const std::vector<Ref<NpcActor>> guests = EveningGuests(true);
    Check(!guests.empty(), "ANDROID_FRIDAY_COMPANIES");
    // Needs the check above, since an empty list has no front.
    const Vec3 centre = guests.front()->Position();
    shot.leadSeconds = 1;
    shot.settleSeconds = 2;
    shot.line = CaptureLine::After;
    co_await FramedShot("friday", centre + Vec3{4, 1.8, 5}, centre + Vec3::Up * 0.95f);
}

Ref<NpcActor> NpcLifeSmokeTest::FirstCitizen(const std::function<bool(const NpcActor&)>& fits) const
{
    const auto found = std::ranges::find_if(NpcActor::All(),
                                            [&](const auto& entry) { return fits(*entry.second); });
    // Has to stand before the return, because the end of the map has no entry to read.
    CheckQuietly(found != NpcActor::All().end(), "FITTING_CITIZEN");
    return found->second;
}

Ref<NpcActor> NpcLifeSmokeTest::Bystander(AmbientActivity activity) const
{
    // One who is pinned stands still, which tells it from the others.
    return FirstCitizen([&](const NpcActor& actor) {
        return !actor.Active() && actor.Rig()->activity == activity && actor.Rig()->speed > 0 &&
               !actor.Get<CityIncident>();
    });
}

std::vector<Ref<NpcActor>> NpcLifeSmokeTest::EveningGuests(bool shownOnly)
{
    std::vector<Ref<NpcActor>> guests;
    for (const auto& [id, actor] : NpcActor::All()) {
        // The name decides who is a guest. Visibility is looked at only when shownOnly is set, so
        // hidden guests are counted otherwise.
        if (actor->Name().starts_with("EveningGroup") &&
            (!shownOnly || actor->Rig()->visual->ActiveInHierarchy()))
            guests.push_back(actor);
    }
    return guests;
}

void NpcLifeSmokeTest::PreviewFridayEvening()
{
    // Hour 20 and Friday are needed together: they are the pair that PartyTime accepts at the
    // start of the script.
    WorldClimate::Active()->SetPreview(WorldSeason::Summer, WorldWeather::Sun, 20);
    WorldClimate::Active()->SetPreviewDay(Friday);
}

Routine NpcLifeSmokeTest::VisitGathering()
{
    const std::vector<Vec3> points = Objects::FindFirst<ProfsoyuznayaRoute>()->points;
    // Goes to the middle of the route: with 5 points that is index 2. A route without points
    // throws here.
    co_await Travel(points.at(points.size() / 2));
    co_await Seconds(2);
}

std::vector<Ref<NetworkVehicle>> NpcLifeSmokeTest::FreeCars()
{
    return Where(Objects::FindAll<NetworkVehicle>(), [](const NetworkVehicle& vehicle) {
        // The zone is tested with a margin of 7, so that a car near its edge is not taken and the
        // victim ahead of it stays outside too.
        return !vehicle.Physics()->twoWheeler && !vehicle.Physics()->watercraft &&
               !vehicle.Seat()->Driver() && !KremlinPeaceZone::Contains(vehicle.Position(), 7);
    });
}

Routine NpcLifeSmokeTest::EnterCar(Ref<NetworkVehicle> car)
{
    // The player must first stand at the seat, and the interaction is then run as the server, so
    // this serves the host only.
    co_await Travel(car->Seat()->InteractionPosition());
    Check(car->Seat()->TryInteractOnServer(Own<PlayerInteractor>()), "ENTER_CAR");
}

void NpcLifeSmokeTest::ExitCar(const NetworkVehicle& car)
{
    Check(car.Seat()->TryExitOnServer(player->Owner()), "EXIT_CAR");
}

void NpcLifeSmokeTest::Bump(NetworkVehicle& car, float speed)
{
    RigidBody& body = *car.Physics()->Body();
    // The velocity is set, tested and cleared without waiting for a frame, so the impact query
    // sees a moving car although the car never drives off.
    body.SetVelocity(car.Object().Forward() * speed);
    NpcSimulation::VehicleStep(car);
    body.SetVelocity(Vec3::Zero);
}

bool NpcLifeSmokeTest::HitAsVehicle(NpcActor& citizen, int damage, float speed) const
{
    return NpcSimulation::Hit(citizen, *combat, damage, Vec3::Forward * speed, true);
}

} // namespace Zolvan
