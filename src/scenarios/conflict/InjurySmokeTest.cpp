/*
 * Injures limbs through server-side hits and checks that restrictions, meshes and debris follow.
 * The host first hurts its own player, mending between the steps so that no injury carries over
 * into the next, and then turns to a citizen pinned nearby. In mode "local" it also inspects that
 * citizen's model. Otherwise host and phone move in step: the host strikes, the phone checks its
 * replicated copy and prints a mark, and the host waits for a file to appear in a shared folder
 * before it goes on.
 */
#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinRenderer.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/health/DetachedLimb.h"
#include "game/conflict/health/InjuryPresentation.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/shared/Layers.h"
#include "scenarios/conflict/ConflictSmokeTest.h"
#include "scenarios/world/npc/PinnedCitizen.h"

namespace Zolvan {
namespace {

using enum InjuryCause;

// Compared with the whole mask by equality, so a check fails if a second limb is lost as well.
constexpr uint8_t LeftLegBit = LimbInjury::Bit(LimbInjury::LeftLeg);
constexpr int RunOverDamage = 90;
/// For the observer's first picture, drawn in software on a busy machine.
constexpr double PictureSeconds = 45;
// Three metres along +z from `EmptyLot`, where the player stands by then: z is -197 against -200.
constexpr Vec3 CitizenSpot{-35, 0.06, -197};

/// The limbs that the model shows as lost; none before it has been hurt.
int ShownLost(const Ref<SceneObject>& model)
{
    const Ref<InjuryPresentation> presentation = model->Get<InjuryPresentation>();
    return presentation ? presentation->PresentedMask() : 0;
}

/// Broken and lost limbs, of the host's player and of a citizen. In mode "local" the host looks at
/// the citizen itself; otherwise a phone does, and the runner passes on what it has seen.
class InjurySmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        travel = {.requestLabel = "TRAVEL_REQUEST",
                  .readyLabel = "TRAVEL_READY",
                  .seconds = 40,
                  .settleSeconds = 1};
        shot = {.path = "injury-{}.png",
                .phoneFile = "injury-{}.png",
                .leadSeconds = 0,
                .settleSeconds = 0.8};
        co_await Connect("HostButton", "injury-fixture.json");
        co_await EnterWorld("WORLD_READY", 90);
        hud->Close();
        Daylight();
        // Has to come before the journey below, because it relies on the player still standing
        // inside the peace zone. A phone skips it, since the strike is made on the server.
        if (!PhoneMode())
            BeSafeInKremlin();

        co_await Travel(EmptyLot.WithY(0.1f));
        // Host and phone look the citizen up by the same name, so that both watch the same one.
        npc = Objects::FindFirst<NpcActor>(
            [](const NpcActor& actor) { return actor.Name() == "TaxiDriver0"; });
        model = npc->Rig()->visual;
        co_await (PhoneMode() ? Observe() : Host());
    }

    Routine Host()
    {
        BreakLeg();
        BreakArm();
        co_await NextFrame();
        co_await LoseLeg();

        // A local of the coroutine, so the citizen stays pinned until the routine awaited below
        // has finished.
        const PinnedCitizen pinned(*npc, CitizenSpot);
        npc->bold = false;
        co_await (mode == "local" ? RunCitizenOver() : HurtCitizenForObserver());
    }

    void BeSafeInKremlin()
    {
        Check(KremlinPeaceZone::Contains(player->Position()), "START_IN_PEACE_ZONE");
        // The injuries are read after the strike has been refused, so this catches a hit that
        // reports failure and still breaks something.
        Check(!Strike(Health(), RunOverDamage, LeftLeg, Vehicle) && !Injuries().Any(),
              "KREMLIN_BLOCKS_INJURIES");
    }

    void BreakLeg()
    {
        Check(Strike(Health(), 20, LeftLeg, Blunt), "PLAYER_LEG_HIT");
        // The multiplier is compared exactly, so it has to be the very float 0.45f and not a
        // product that comes close to it.
        Check(Injuries().Legs() && Injuries().WalkMultiplier() == 0.45f &&
                  !Injuries().Allows(CombatAction::Kick),
              "LEG_FRACTURE_RESTRICTS_MOVEMENT");
        // Healing comes before treatment on purpose: it gives back the 20 points of the hit and
        // must leave the fracture, which only then is treated. In the other order there would be
        // no fracture left to keep.
        Check(Health().HealOnServer(100) && Injuries().Any(), "MEDKIT_DOES_NOT_REMOVE_FRACTURE");
        Check(Health().TreatInjuriesOnServer() && !Injuries().Any(), "MEDICAL_TREATMENT");
    }

    void BreakArm()
    {
        Check(Strike(Health(), PistolDamage, RightArm, Ballistic) && Injuries().Arms(),
              "PLAYER_ARM_HIT");
        Check(!Combat().TryAttackOnServer(CombatAction::Punch, player->Object().Forward()) &&
                  !Combat().BeginReloadOnServer(),
              "BROKEN_ARM_SERVER_GATES");
        // `LoseLeg` expects the left leg to be the only severed limb and the player to start
        // whole.
        Mend();
    }

    Routine LoseLeg()
    {
        const Ref<SceneObject> body = player->Object().Find("Visual");
        // Taken before the strike, because the counter is judged by its growth and may already be
        // above zero.
        const int pieces = DetachedLimb::Spawned();
        Check(Strike(Health(), RunOverDamage, LeftLeg, Vehicle), "PLAYER_SEVERE_IMPACT");
        Check(!Health().IsAlive() && Injuries().severed == LeftLegBit,
              "SEVERE_IMPACT_INCAPACITATES");
        // The server's state is checked at once, but the model is given up to 4 seconds to follow
        // it.
        co_await Until([&] { return ShownLost(body) == LeftLegBit; }, "PLAYER_MESH_CHANGED", 4);
        Check(DetachedLimb::Spawned() > pieces, "LOCAL_DETACHED_EFFECT");

        // Revival brings the player back with the injury, so the model is whole again only after
        // `Mend`.
        Check(Health().ReviveOnServer() && Injuries().Any(), "REVIVE_PRESERVES_INJURY");
        Mend();
        co_await Until([&] { return ShownLost(body) == 0; }, "PLAYER_MODEL_RESTORED", 4);
    }

    Routine RunCitizenOver()
    {
        int pieces = DetachedLimb::Spawned();
        Check(RunOver(12), "NPC_LOCAL_SEVERE_IMPACT");
        co_await Until(
            [&] { return ShownLost(model) == LeftLegBit && DetachedLimb::Spawned() > pieces; },
            "NPC_LOCAL_MESH_AND_DEBRIS", 4);
        Check(AllDetailLevelsCut(), "LOCAL_ALL_LODS");
        // Has to follow at once, while the pieces still fly: it reads their present speed and
        // spin.
        CheckDebris();

        // A new baseline, now that the debris is there. Later pieces would mean that the same loss
        // was played twice.
        pieces = DetachedLimb::Spawned();
        co_await Seconds(0.35);
        co_await Photograph();
        co_await Seconds(1);
        Check(DetachedLimb::Spawned() == pieces, "NO_REPEATED_DETACHMENT");
        // With the waits above, at least 9.35 seconds have passed since the second count, and no
        // piece may be left.
        co_await Seconds(8);
        Check(!Objects::FindFirst<DetachedLimb>(), "DEBRIS_EXPIRES");
        co_await UntilCitizenIsWhole("LOCAL_NPC_RECOVERY");
    }

    void CheckDebris()
    {
        const auto debris = Objects::FindAll<DetachedLimb>();
        const auto flies = [](const Ref<DetachedLimb>& piece) {
            const RigidBody& body = piece->Require<RigidBody>();
            // The car drives along +z at 12 m/s, so a piece thrown forward has a positive z speed;
            // more than 4 is asked for.
            return body.Velocity().z > 4 && body.AngularVelocity().Length() > 3;
        };
        const auto passesThroughPeople = [](const Ref<DetachedLimb>& piece) {
            // Everything but the environment is excluded, so a piece cannot push a person or a
            // car.
            return piece->Require<RigidBody>().excludedLayers == ~Layers::Mask(Layers::Environment);
        };
        // `any_of` is false for an empty list, which keeps the `all_of` below from passing with no
        // debris at all.
        Check(std::ranges::any_of(debris, flies), "FORWARD_FLIGHT_AND_SPIN");
        Check(std::ranges::all_of(debris, passesThroughPeople), "DEBRIS_ONLY_HITS_ENVIRONMENT");
    }

    Routine HurtCitizenForObserver()
    {
        Mark("OBSERVER_WAIT");
        co_await UntilObserverHas("ready", "OBSERVER_CONNECTED", 90);
        Check(NpcSimulation::Hit(*npc, Combat(), PistolDamage, {}, false,
                                 npc->Object().PointToWorld(RightArm), Ballistic),
              "NPC_FRACTURE");
        // The next hit has to wait for this. Sent earlier, it could replace the fracture before
        // the phone had seen it alone.
        co_await UntilObserverHas("fracture", "OBSERVER_SAW_FRACTURE", 25);
        Check(RunOver(3), "NPC_SEVERE_IMPACT");
        // The phone prints its mark after taking the picture, so the wait is 25 + 45 = 70 seconds.
        co_await UntilObserverHas("severed", "OBSERVER_SAW_LOST_LIMB", 25 + PictureSeconds);
        co_await Until([&] { return !CitizenInjuries().Any(); }, "NPC_RECOVERY_CLEARS_INJURY", 40);
        co_await UntilObserverHas("recovered", "OBSERVER_SAW_RECOVERY", 20);
    }

    Routine Observe()
    {
        Mark("ANDROID_READY");
        co_await Until([&] { return CitizenInjuries().Arms(); }, "REMOTE_FRACTURE_STATE", 35);
        Check(!CitizenInjuries().Allows(CombatAction::Punch), "REMOTE_ARM_RESTRICTION");
        Mark("ANDROID_FRACTURE");

        co_await Until([&] { return CitizenInjuries().severed == LeftLegBit && npc->Down(); },
                       "REMOTE_SEVERED_STATE", 35);
        // The replicated state and the model are awaited apart, so a failure tells which of the
        // two fell behind.
        co_await Until([&] { return ShownLost(model) == LeftLegBit; }, "REMOTE_MESH_CHANGED", 8);
        Check(AllDetailLevelsCut(), "ALL_LODS_REPLACED");
        co_await Photograph();
        Mark("ANDROID_SEVERED");

        co_await UntilCitizenIsWhole("REMOTE_RECOVERY");
        Mark("ANDROID_RECOVERED");
    }

    Routine UntilObserverHas(std::string_view file, std::string label, double seconds)
    {
        const std::filesystem::path folder = Environment::Get("ZOLVAN_TEST_INJURY_COORD").value();
        // The path is captured by value, because the condition is still polled after this function
        // has returned.
        return Until([path = folder / file] { return Files::Exists(path); }, std::move(label),
                     seconds);
    }

    Routine UntilCitizenIsWhole(std::string label)
    {
        // Both are needed: the state may be cleared while the model still shows the lost leg.
        return Until([this] { return !CitizenInjuries().Any() && ShownLost(model) == 0; },
                     std::move(label), 40);
    }

    Routine Photograph()
    {
        return FramedShot("npc", npc->Position() + Vec3{3, 2.8, 4},
                          npc->Position() + Vec3::Up * 0.7f);
    }

    /// As a car going north at that many metres a second would.
    bool RunOver(float speed)
    {
        return NpcSimulation::Hit(*npc, Combat(), RunOverDamage, Vec3::Forward * speed, true,
                                  npc->Object().PointToWorld(LeftLeg), Blunt);
    }

    void Mend()
    {
        // Neither call replaces the other, since healing leaves injuries in place. The results are
        // ignored, as there may be nothing to mend.
        Health().TreatInjuriesOnServer();
        Health().HealOnServer(100);
    }

    bool AllDetailLevelsCut() const
    {
        const auto levels = Where(model->GetAllInChildren<SkinRenderer>(), [](const auto& skin) {
            return skin.Name().starts_with("GarmentLOD");
        });
        // Without the test for emptiness, a model with no matching renderer would pass.
        return !levels.empty() && std::ranges::all_of(levels, [](const auto& skin) {
            return skin->mesh->Name().ends_with("_Injured");
        });
    }

    // A copy of the state at the moment of the call, so the conditions that wait call it afresh.
    LimbInjury Injuries() const { return Health().Injuries(); }
    LimbInjury CitizenInjuries() const { return npc->State().injuries; }

    Ref<NpcActor> npc;
    Ref<SceneObject> model; ///< The citizen's.
};

// Registration happens as a side effect of initialising this constant when the program starts.
const bool registered = SmokeRegistry::Add<InjurySmokeTest>({.flag = "-zolvan-injury-smoke",
                                                             .objectName = "InjurySmoke",
                                                             .word = "INJURY",
                                                             .deadline = 230,
                                                             .timeoutFormat = "{}"});

} // namespace
} // namespace Zolvan
