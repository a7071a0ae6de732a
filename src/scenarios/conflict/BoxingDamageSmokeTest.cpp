/*
 * Checks boxing lessons and car damage in one script that branches by mode and platform. A new
 * student is refused everything, breaks off one lesson, completes the next and then, on a host,
 * crashes a car; other modes only read saved progress or try the advanced blows. A fixture server
 * takes none of these paths: it dents a car and stays up, so that a phone joining later can find
 * the damage. Both sides use the same crash, deformation and photograph steps, which work on the
 * car that the calling routine has chosen beforehand.
 */
#include "engine/core/CommandLine.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleDeformation.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "scenarios/conflict/GymSmokeTest.h"

namespace Zolvan {
namespace {

using enum CombatAction;

constexpr const char* FixtureFlag = "-zolvan-damage-fixture";
constexpr float CrashSpeed = 12;

// Leaves out two-wheelers, boats and cars in or near the peace zone. The zone matters because a
// dent at a protected place is refused, as DentCar checks with Courtyard, so a crash there could
// wait in vain.
bool Dentable(const NetworkVehicle& vehicle)
{
    return !vehicle.Physics()->twoWheeler && !vehicle.Physics()->watercraft &&
           !KremlinPeaceZone::Contains(vehicle.Position(), 8);
}

/// A boxing lesson, and a car that is driven into a wall. Mode "reload" reads a host's lesson back;
/// "advanced" needs a character at level 4. A phone looks at the car that a fixture server dented.
class BoxingDamageSmokeTest final : public GymSmokeTest {
    Routine Script() override
    {
        // The fixture routine is handed to Run and not awaited, so Script goes on to StayUp and
        // returns without waiting for the crash.
        if (CommandLine::Has(FixtureFlag) || mode == "serverfixture") {
            Object().SetName("DamageServerFixture");
            Run(ServeDentedCar());
            StayUp();
            co_return;
        }

        co_await Join("boxing");
        // Each pair is a number of points and the rank expected for it, so 300 points must give
        // rank 4. Ranks that are skipped here, such as 3, are not checked.
        constexpr std::pair<int, int> Ranks[] = {{0, 0}, {25, 1}, {100, 2}, {300, 4}, {1000, 10}};
        Check(std::ranges::all_of(Ranks,
                                  [](auto rank) {
                                      return NetworkProgression::BoxingRank(rank.first) ==
                                             rank.second;
                                  }),
              "SKILL_THRESHOLDS");

        if (mode == "reload") {
            CheckSaved();
        } else if (mode == "advanced") {
            co_await Boxer();
        } else {
            co_await Student();
            co_await (PhoneMode() ? FindDentedCar() : DentCar());
        }
    }

    void CheckSaved()
    {
        Check(HasHadOneLesson() && Combat().Knows(Jab) && !Combat().Knows(Hook),
              "BOXING_SAVED_RELOADED");
        Check(Progress().Skills().boxingAvailableAt > 0, "REST_SAVED");
    }

    // The same uppercut is accepted on the empty lot and refused in the courtyard. The second of
    // waiting before the last try keeps the refusal from being put down to a blow struck just
    // before.
    Routine Boxer()
    {
        Check(Progress().BoxingLevel() == 4 && Combat().Knows(Hook) && Combat().Knows(Uppercut),
              "ADVANCED_UNLOCKS");
        co_await Travel(EmptyLot);
        Check(Attack(Hook), "HOOK_ACCEPTED");
        co_await Seconds(1);
        Check(Attack(Uppercut), "UPPERCUT_ACCEPTED");
        co_await Travel(Courtyard);
        co_await Seconds(1);
        Check(!Attack(Uppercut), "ADVANCED_KREMLIN_REJECTED");
    }

    Routine Student()
    {
        Check(Progress().BoxingLevel() == 0 && !Combat().Knows(Jab), "BOXING_LOCKED");
        if (!PhoneMode()) {
            co_await Travel(EmptyLot);
            // The first blow exists but has not been learned, the second is a number outside the
            // known actions. The second is tried only if the first was refused.
            Check(!Attack(Jab) && !Attack(static_cast<CombatAction>(250)),
                  "LOCKED_AND_UNKNOWN_RPC_REJECTED");
            Check(!Progress().TryBoxingOnServer(), "OUTSIDE_TRAINING_REJECTED");
        }

        const Vec3 bag =
            NetworkProgression::BoxingSpot(co_await EnterVenue(VenueKind::Gym, "GYM_ENTER"));
        co_await Travel(bag);
        Check(Objects::FindByName("BoxingArea"), "BOXING_AREA_PRESENT");
        Check(Progress().AtBoxingBag(), "BAG_PROXIMITY");

        // This has to come before the full lesson. TakeLesson expects the points of exactly one
        // lesson, so the abandoned one must have left none, and its rest must be over.
        if (!PhoneMode())
            co_await WalkOut(bag);
        co_await TakeLesson();
        co_await ShowSkillsAndLeave();
    }

    // Starts a lesson, steps 2 metres aside to break it off, and then waits until another may
    // begin.
    Routine WalkOut(Vec3 bag)
    {
        co_await StartLesson("CANCEL_SESSION_STARTED");
        co_await Travel(bag + Vec3::Left * 2);
        co_await UntilLessonEnds("MOVEMENT_CANCELS", 10);
        Check(Progress().Skills().boxing == 0, "NO_PARTIAL_XP");

        co_await Travel(bag);
        // The player is back at the bag first, so that the refusal comes from the rest and not
        // from the distance.
        Check(!Progress().TryBoxingOnServer(), "REST_REJECTS_RETRY");
        co_await Until([&] { return Progress().BoxingWait() == 0; }, "REST_EXPIRES", 65);
    }

    Routine TakeLesson()
    {
        co_await StartLesson("BOXING_STARTED");
        if (!PhoneMode())
            Check(!Attack(Punch), "TRAINING_BLOCKS_ATTACK");
        co_await Shot("training");
        co_await UntilLessonEnds("BOXING_COMPLETED", 25);

        Check(HasHadOneLesson(), "FIRST_SESSION_UNLOCK");
        Check(Combat().Knows(Jab) && !Combat().Knows(Hook) && !Combat().Knows(Uppercut),
              "TECHNIQUE_GATES");
        // Compares the trained jab, with the player's skill counted in, against the plain damage
        // of a punch.
        Check(Combat().EffectiveDamage(Jab) > NetworkCombat::Damage(Punch), "BOXING_POWER");
    }

    Routine DentCar()
    {
        co_await Travel(EmptyLot);
        co_await Seconds(1);
        Check(Attack(Jab), "JAB_ACCEPTED");

        // An empty car is needed, since the crash sets its velocity directly and a driver would be
        // carried along.
        car = Objects::FindFirst<NetworkVehicle>(
            [](const NetworkVehicle& each) { return Dentable(each) && !each.Seat()->Driver(); });
        co_await Travel(car->Seat()->InteractionPosition());
        const Ref<MeshRenderer> body =
            car->Object().FindDescendant("Body_LOD0")->Require<MeshRenderer>();
        // Keeps hold of the mesh from before the crash, and the next line copies its positions.
        // Both are needed later: one to see whether the car was given another mesh, the other to
        // see whether the old one changed.
        const std::shared_ptr<Mesh> shared = body->mesh;
        const std::vector<Vec3> undamaged = shared->Data().positions;
        // Each call has one thing wrong: a strength that is not a number at the car's own
        // position, then an ordinary strength at a protected place.
        Check(!car->ApplyDentOnServer(car->Position(), std::nanf("")) &&
                  !car->ApplyDentOnServer(Courtyard, 1),
              "INVALID_PROTECTED_DENTS_REJECTED");

        co_await Crash("SmokeCollisionWall", "REAL_COLLISION_DEFORMS", 10);
        co_await UntilDeformed("ALL_LODS_DEFORMED");
        // Taken only after the deformation, because body->mesh points to another mesh by then. A
        // reference taken earlier would show the undamaged positions.
        const std::vector<Vec3>& dented = body->mesh->Data().positions;
        // Rounding alone moves a vertex a little, on its way to the car's frame and back.
        const auto stayed = [](Vec3 now, Vec3 before) { return Distance(now, before) < 0.01f; };
        // Other renderers may use the same mesh, so a dent written into it would show on them as
        // well. The old positions are compared exactly, since nothing should have touched them.
        Check(body->mesh != shared && shared->Data().positions == undamaged,
              "SHARED_MESH_UNTOUCHED");
        // Equality holds only if each vertex stayed within 0.01 of its old place, so a single
        // vertex moved by 0.01 or more is enough to pass.
        Check(!std::ranges::equal(dented, undamaged, stayed), "VISIBLE_VERTEX_DISPLACEMENT");
        Check(std::ranges::all_of(dented, &Vec3::IsFinite), "FINITE_VERTICES");

        co_await PhotographCar();
        co_await Seconds(3);
    }

    // The dents are looked for once, without waiting, so they must already have reached this
    // client when the step begins.
    Routine FindDentedCar()
    {
        car = Objects::FindFirst<NetworkVehicle>(
            [](const NetworkVehicle& each) { return each.Dents().Total() > 0; });
        Check(car, "DAMAGE_LATE_JOIN_STATE");
        co_await Travel(car->Seat()->InteractionPosition());
        co_await UntilDeformed("ANDROID_ALL_LODS_DEFORMED");
        co_await PhotographCar();
    }

    Routine ServeDentedCar()
    {
        const auto anySpawned = [] {
            return bool(Objects::FindFirst<NetworkVehicle>(std::mem_fn(&NetworkVehicle::IsServer)));
        };
        co_await Until(anySpawned, "SERVER_VEHICLES", 120);
        car = Objects::FindFirst<NetworkVehicle>(Dentable);
        co_await Crash("ServerFixtureWall", "SERVER_COLLISION", 15);
        // Logged after the crash, so a reader who waits for this line finds the car already
        // dented.
        Log::Info("ZOLVAN_DAMAGE_FIXTURE_READY");
    }

    // Puts a wall across the car's path and throws the car at it, so that the dent comes from the
    // physics and not from a direct call. The wall's centre is 4 metres ahead, which at 12 metres
    // a second takes about a third of a second; the rest of the limit is slack. The car is stopped
    // afterwards so that it stays put for the photograph.
    Routine Crash(std::string wallName, std::string label, double seconds)
    {
        const Vec3 ahead = car->Object().Forward();
        const OnExit wall = BuildWall(
            wallName, {car->Position() + ahead * 4 + Vec3::Up, car->Rotation()}, {6, 3, 0.4});
        car->Physics()->Body()->SetVelocity(ahead * CrashSpeed);
        co_await Until([&] { return car->Dents().Total() > 0; }, label, seconds);
        car->Physics()->Body()->Stop();
    }

    Routine UntilDeformed(std::string label)
    {
        // The component is looked up afresh on each try, as it may be missing at first. The lambda
        // holds only this, because UntilDeformed returns before the wait is over and its locals
        // are gone by then.
        const auto allLevels = [this] {
            const Ref<VehicleDeformation> deformation = car->Get<VehicleDeformation>();
            return deformation && deformation->MeshCount() == 3;
        };
        return Soon(allLevels, std::move(label));
    }

    Routine PhotographCar()
    {
        Daylight();
        const OnExit framed =
            Frame(car->Object().PointToWorld({4, 2, 5}), car->Position() + Vec3::Up * 0.7f);
        co_await Seconds(1);
        co_await Shot("damage");
    }

    Routine StartLesson(std::string label)
    {
        Progress().RequestBoxing();
        return Soon([this] { return Progress().BoxingTraining(); }, std::move(label));
    }

    // Points are compared exactly, so a lesson that was counted twice fails here.
    bool HasHadOneLesson() const
    {
        return Progress().Skills().boxing == LessonPoints && Progress().BoxingLevel() == 1;
    }

    // Set by DentCar, FindDentedCar or ServeDentedCar before they call the shared steps, which use
    // it without a null test.
    Ref<NetworkVehicle> car;
};

const bool registered =
    SmokeRegistry::Add<BoxingDamageSmokeTest>({.flag = "-zolvan-boxing-smoke",
                                               .otherFlags = {FixtureFlag},
                                               .modeWord = ModeWord::Optional,
                                               .defaultMode = "host",
                                               .objectName = "BoxingDamageSmoke",
                                               .word = "BOXING",
                                               .deadline = 330});

} // namespace
} // namespace Zolvan
