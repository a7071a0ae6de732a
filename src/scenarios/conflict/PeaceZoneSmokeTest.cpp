/*
 * Tests the peace zone first as plain geometry, without a connection, and then in play, going in
 * and out of it. Shots and reloads outside serve as the control: they must work there before their
 * refusal inside means anything. Client and host share this path, while the host adds steps that
 * call the server's methods directly and bring a fire, a victim, a vendor and a car into the zone.
 * The order matters, because role, ammunition and health left by one step are the starting point
 * of the next.
 */
#include "engine/physics/RigidBody.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/justice/CriminalCase.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/views/CombatHud.h"
#include "scenarios/conflict/ConflictSmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

using enum CombatAction;
using KremlinPeaceZone::Contains;
using KremlinPeaceZone::Crosses;

constexpr Vec3 Mosque{0, 1.8, 18.5};
// Outside the zone, but a shot along +z from here flies into it.
constexpr Vec3 BeforeTheGate{0, 0, -125};
/// The Kremlin lies between these two.
constexpr Vec3 West{-200, 30, 200};
constexpr Vec3 East{300, 30, 200};

constexpr double PauseSeconds = 0.65;
// Just over the three seconds that the server asks for between two changes of role.
constexpr double RoleChangeSeconds = 3.1;

/// Puts the object there for as long as the result lives.
OnExit Borrow(SceneObject& object, Vec3 position)
{
    // Copied into the result, which also holds a reference to the object. The result has to be
    // kept in a variable, or the object goes straight back.
    const Vec3 home = object.Position();
    object.SetPosition(position);
    return OnExit([object = Ref(object), home] { object->SetPosition(home); });
}

/// The shape of the peace zone, what a client may not do in it and, on a host, what the server
/// refuses there.
class PeaceZoneSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        soonSeconds = 12;
        travel = {.requestLabel = "{}_REQUEST",
                  .readyLabel = "{}",
                  .seconds = 40,
                  .settleSeconds = PauseSeconds,
                  .arrivalLabel = "{}_ARRIVED",
                  .closesHud = true};
        shot = {.path = "peace-{}.png",
                .phoneFile = "peace-{}.png",
                .leadSeconds = 0,
                .settleSeconds = PauseSeconds};
        // Needs no world or player, so a wrong shape is reported before the long sign-in.
        CheckGeometry();

        co_await Connect(Hosting() ? "HostButton" : "ClientButton", "peace-fixture.json");
        co_await EnterWorld("AUTH", 110);
        hud->Close();
        Daylight();
        // This role brings the firearm that the shooting and reloading below depend on.
        Role().RequestRole(CityRole::Police);
        co_await Soon([&] { return Combat().HasFirearm(); }, "POLICE_WEAPON");

        co_await ShootDummy();
        co_await TryToFightInside();
        if (Hosting())
            co_await AuthoritativeChecks();
        co_await ShootIntoZone();
        co_await EnterWhileReloading();
        co_await VisitMosque();
        co_await ReloadOutside();
        if (Hosting())
            co_await CancelOngoingRobbery();
    }

    void CheckGeometry()
    {
        Check(Contains(Mosque), "MOSQUE_INTERIOR");
        Check(Contains({0, 0, -90}) && Contains({-105, 0, -95}), "COURTYARD");
        Check(Contains({75, 0, 350}), "NORTH_KREMLIN");
        // Height does not matter: 500 m up and 30 m down both count as inside.
        Check(Contains({0, 500, 20}) && Contains({0, -30, 20}), "VERTICAL_PROTECTION");
        Check(!Contains({-20, 0, -208}) && !Contains({575, -14, 482}), "OUTSIDE_DISTRICTS");
        // Neither end is inside, so testing the ends alone would miss the crossing; the whole
        // segment has to be tested.
        Check(Crosses(West, East), "BOTH_ENDPOINTS_OUTSIDE_SWEEP");
        Check(!Crosses({-20, 0, -208}, {-20, 0, -230}), "OUTSIDE_SEGMENT");
        Check(!Crosses(West.WithY(0), West.WithY(0)), "ZERO_LENGTH_OUTSIDE");
        // A position that is not a number counts as inside, so fighting is refused and not allowed
        // by accident.
        Check(Contains({std::nanf(""), 0, 0}), "INVALID_COORDINATES_FAIL_CLOSED");

        constexpr float CarRadius = 5;
        for (int i = 0; i < 16; ++i) {
            // Sixteen points on an ellipse around z = 150, reaching 80 along x and 100 along z.
            // For i = 0 the point is (0, 0, 250).
            const Vec3 point{80 * std::sin(float(i)), 0, 100 * std::cos(float(i)) + 150};
            // The car's radius goes into both calls: the whole body has to be clear of the zone
            // and not just its centre.
            Check(!Contains(KremlinPeaceZone::Outside(point, CarRadius), CarRadius),
                  fmt::format("VEHICLE_EJECTION_{}", i));
        }
    }

    Routine ShootDummy()
    {
        co_await Travel(FiringLine, "OUTSIDE");
        Check(Combat().CanActLocally(), "OUTSIDE_COMBAT_AVAILABLE");
        // Both targets are worked out before the request, so the shot cannot already be counted in
        // them. With 12 rounds, 11 is awaited.
        const int ammo = Combat().Ammo() - 1;
        const int health = Dummy().CurrentHealth() - PistolDamage;
        Combat().DevelopmentRequest(Shoot, Vec3::Back);
        co_await Soon([&] { return Combat().Ammo() == ammo && Dummy().CurrentHealth() == health; },
                      "OUTSIDE_SHOT_DAMAGE");
        // That was an assault, and a wanted player is given no new role.
        if (Hosting())
            TestAccess::WantedUntil(Role()) = 0;
        co_await Seconds(PauseSeconds);
    }

    Routine TryToFightInside()
    {
        co_await Travel(Courtyard, "COURTYARD");
        Check(Combat().InPeaceZone() && !Combat().CanActLocally() && !Role().CanFight(),
              "PEACE_LOCAL_GATES");

        const Tally before = Count();
        // The attempts skip the client's own tests, so it is the server's refusal that keeps the
        // tally unchanged.
        for (const CombatAction action : {Punch, Kick, Shoot})
            co_await TryAttack(action, PauseSeconds);
        Check(Count() == before, "DIRECT_RPCS_NO_DAMAGE_AMMO_EFFECTS");
        Combat().RequestReload();
        co_await Seconds(PauseSeconds);
        Check(!Combat().Reloading() && Combat().Ammo() == before.ammo, "RELOAD_BLOCKED");

        const CombatHud& controls = Own<CombatHud>();
        const std::array buttons{controls.punch, controls.kick, controls.shoot, hud->FightButton()};
        Check(std::ranges::none_of(
                  buttons, [](const Ref<UiButton>& each) { return each->Object().ActiveSelf(); }),
              "COMBAT_BUTTONS_HIDDEN");
        const auto saysPeace = [](const UiText& label) {
            return label.text == "Кремль · мирная зона";
        };
        Check(!Where(AllBelow<UiText>(hud), saysPeace).empty(), "PEACE_NOTICE");
        co_await Shot("courtyard");
    }

    Routine ShootIntoZone()
    {
        co_await Travel(BeforeTheGate, "OUTSIDE_AIM");
        const Tally before = Count();
        // Shows that the shooter is not in the zone, so the refusal below must come from where the
        // shot goes.
        Check(!Combat().InPeaceZone(), "EXTERNAL_SHOOTER_CONFIRMED_OUTSIDE");
        co_await TryAttack(Shoot, PauseSeconds);
        Check(Count() == before, "OUTSIDE_TO_KREMLIN_SHOT_REJECTED");
    }

    Routine EnterWhileReloading()
    {
        co_await Travel(FiringLine, "OUTSIDE_RETURN");
        // One round has to be missing, or the reload would have nothing to fill.
        const int ammo = Combat().Ammo() - 1;
        Combat().DevelopmentRequest(Shoot, Vec3::Up);
        co_await Soon([&] { return Combat().Ammo() == ammo; }, "BEFORE_RELOAD_SHOT");
        co_await Seconds(PauseSeconds);

        Combat().RequestReload();
        co_await Soon([&] { return Combat().Reloading(); }, "OUTSIDE_RELOAD");
        // The journey has to end before the reload does, or there is nothing left to cancel.
        co_await Travel(Courtyard, {.requestLabel = "RELOAD_ENTER_REQUEST",
                                    .readyLabel = "RELOAD_ENTER",
                                    .seconds = 12,
                                    .settleSeconds = PauseSeconds});
        // The magazine stays one or more rounds short, which gives `ReloadOutside` something to
        // complete.
        Check(!Combat().Reloading() && Combat().Ammo() == ammo, "RELOAD_CANCELLED_ON_ENTRY");
    }

    Routine VisitMosque()
    {
        co_await Travel(Mosque, "MOSQUE");
        Check(Combat().InPeaceZone() && !Combat().CanActLocally(), "INTERIOR_RULE_ACTIVE");
        co_await Shot("mosque");
    }

    Routine ReloadOutside()
    {
        co_await Travel(FiringLine, "COMBAT_RESTORED");
        Check(Combat().CanActLocally(), "LEAVING_RESTORES_COMBAT");
        Combat().RequestReload();
        co_await Until([&] { return Combat().Ammo() == FullMagazine; }, "OUTSIDE_RELOAD_COMPLETES",
                       5);
    }

    // On the host

    Routine AuthoritativeChecks()
    {
        // The baseline for the whole routine. The 5 points lost outside and the 5 healed inside
        // have to lead back to it.
        const int health = Health().CurrentHealth();
        Check(!Health().ApplyDamageOnServer(100) && Health().CurrentHealth() == health,
              "CENTRAL_DAMAGE_IMMUNITY");
        Check(!Combat().BeginReloadOnServer(), "DIRECT_SERVER_RELOAD_BLOCKED");
        co_await BringFireIn(health);
        co_await BringVictimIn();

        // The victim's step has just changed the role to bandit, so the server's interval has to
        // pass first.
        co_await Seconds(RoleChangeSeconds);
        Check(Role().SelectOnServer(CityRole::Medic) && Role().PeaceAllows(player->Position()),
              "MEDICAL_HELP_ALLOWED");
        co_await Travel(FiringLine, "DAMAGE_OUTSIDE");
        Check(Health().ApplyDamageOnServer(5), "DAMAGE_WORKS_OUTSIDE");
        co_await Travel(Courtyard, "HEAL_INSIDE");
        Check(Health().HealOnServer(5) && Health().CurrentHealth() == health, "HEAL_WORKS_INSIDE");

        BringVendorIn();
        BringCarIn();
        // The change to medic was the last one. The shots that follow this routine need the police
        // weapon again.
        co_await Seconds(RoleChangeSeconds);
        Check(Role().SelectOnServer(CityRole::Police), "RESTORE_POLICE");
    }

    Routine BringFireIn(int health)
    {
        const Ref<CityIncident> fire = Incidents(IncidentKind::Fire).at(0);
        // Right on top of the player, so a fire that still burned would have hurt them during the
        // pause.
        const OnExit moved = Borrow(fire->Object(), player->Position());
        co_await Seconds(PauseSeconds);
        Check(!fire->Available() && fire->PeaceSuppressed() && !fire->visual->ActiveSelf(),
              "FIRE_SUPPRESSED");
        Check(Health().CurrentHealth() == health, "FIRE_DAMAGE_BLOCKED");
    }

    Routine BringVictimIn()
    {
        const Ref<CityIncident> victim = Incidents(IncidentKind::Civilian).at(0);
        const OnExit moved = Borrow(victim->Object(), Ahead(1));
        co_await Seconds(RoleChangeSeconds);
        Check(Role().SelectOnServer(CityRole::Bandit), "BANDIT_ROLE");
        // Starting, claiming and completing are tried one by one, so each has to refuse without
        // leaning on the one before.
        Check(!Role().BeginOnServer(victim->NetObject()) && !victim->ClaimOnServer(Role()) &&
                  !victim->CompleteOnServer(Role()),
              "ROBBERY_SERVER_GATES");
    }

    void BringVendorIn()
    {
        const Ref<WeaponVendor> vendor = Objects::FindFirst<WeaponVendor>();
        const OnExit moved = Borrow(vendor->Object(), Ahead(1));
        Check(!vendor->IsAvailable() && !vendor->TryInteractOnServer(*player->interactor),
              "WEAPON_SALE_BLOCKED");
    }

    void BringCarIn()
    {
        // The car must have no driver, because the test moves its body by hand.
        const auto parkedCar = [](const NetworkVehicle& each) {
            return !each.Physics()->watercraft && !each.Physics()->twoWheeler &&
                   !each.Seat()->Driver();
        };
        VehiclePhysics& car = *Objects::FindFirst<NetworkVehicle>(parkedCar)->Physics();
        RigidBody& body = *car.Body();
        const Pose parked{body.Position(), body.Rotation()};
        car.SetSimulation(false);
        car.SetSimulation(true);

        body.SetPosition(West);
        body.SetVelocity({});
        // Run at West first, so that the next call has a crossing to find. Both spots lie outside,
        // and the jump from x = -200 to x = 300 leads across the zone.
        car.EnforcePeaceBoundary();
        body.SetPosition(East);
        body.SetVelocity(Vec3::Right * 100);
        // A negative x means that the car was kept on the western side, and its 100 m/s must be
        // gone too.
        Check(car.EnforcePeaceBoundary() && body.Position().x < 0 &&
                  body.Velocity().LengthSquared() < 1e-10f,
              "VEHICLE_HIGH_SPEED_CROSSING_BLOCKED");

        body.SetPosition({});
        Check(car.EnforcePeaceBoundary() && !Contains(body.Position(), car.PeaceRadius()),
              "VEHICLE_INSIDE_EJECTED");

        // Simulation is off while the body is put back, so nothing moves it between setting its
        // position and its rotation.
        car.SetSimulation(false);
        body.SetPosition(parked.position);
        body.SetRotation(parked.rotation);
        car.SetSimulation(true);
    }

    Routine CancelOngoingRobbery()
    {
        co_await Seconds(RoleChangeSeconds);
        Check(Role().SelectOnServer(CityRole::Bandit), "OUTSIDE_BANDIT");
        const Ref<CityIncident> victim =
            Where(Incidents(IncidentKind::Civilian), std::mem_fn(&CityIncident::Available)).at(0);
        victim->SetEnabled(false);
        // Locals are destroyed in reverse order, so the victim is first moved home and then
        // enabled again.
        const OnExit resumed([victim] { victim->SetEnabled(true); });
        const OnExit moved = Borrow(victim->Object(), Ahead(1.8f));

        const int64_t before = Balance();
        Check(Role().BeginOnServer(victim->NetObject()) && Role().Busy(), "OUTSIDE_ROBBERY_STARTS");
        Place(Courtyard, 0);
        // The victim is brought along at the same 1.8 m, so distance cannot be what ends the
        // robbery. Entering the zone has to be.
        victim->Object().SetPosition(Ahead(1.8f));
        co_await Seconds(PauseSeconds);
        Check(!Role().Busy() && !victim->Worker() && Balance() == before,
              "ONGOING_ROBBERY_CANCELLED_WITHOUT_REWARD");
        // The robbery earns nothing, yet fleeing into the zone must not wipe out being wanted.
        Check(Role().WantedSeconds() > 0, "PEACE_ENTRY_DOES_NOT_CLEAR_WANTED");
    }

    /// What an attack that got through would change.
    struct Tally {
        int ammo;
        int attacks;
        int bloodHits;
        // Compares all three counts, so a change in one of them is enough to fail a check.
        bool operator==(const Tally&) const = default;
    };
    Tally Count() const
    {
        // Read from the player's own combat component, so two tallies are comparable only within
        // one connection.
        return {Combat().Ammo(), Combat().ReceivedAttacks(), Combat().BloodHits()};
    }

    bool Hosting() const { return mode == "host"; }
    // Measured along the world's +z, whichever way the player is facing.
    Vec3 Ahead(float metres) const { return player->Position() + Vec3::Forward * metres; }
};

const bool registered = SmokeRegistry::Add<PeaceZoneSmokeTest>({.flag = "-zolvan-peace-smoke",
                                                                .objectName = "PeaceZoneSmoke",
                                                                .word = "PEACE",
                                                                .deadline = 240});

} // namespace
} // namespace Zolvan
