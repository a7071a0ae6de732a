/*
 * Plays a whole career on one client while a second client, in partner mode, arrests and heals the
 * first. The career goes through the three services before the robbery, because being wanted
 * blocks a change of role. The two clients exchange no messages: each watches the other's
 * replicated state, such as wanted time, health, position and detention, and acts when it fits.
 * Requests that should be refused are sent, given a short time and followed by a look at the
 * state, since a refusal brings no change to wait for.
 */
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/world/environment/WorldClimate.h"
#include "hud/views/CityRoleHud.h"
#include "scenarios/conflict/ConflictSmokeTest.h"

namespace Zolvan {
namespace {

using enum CityRole;
using enum IncidentKind;

/// Fourteen that stand in the city, and one for each service call.
constexpr size_t AuthoredIncidents = 18;
constexpr int64_t PedestrianLoot = 20'000;
/// The booking and the sentence for a robbery.
constexpr double CustodySeconds = 150;

// In the vehicle's own axes, so it is 1.8 to the left however the vehicle is parked.
constexpr Vec3 DriversDoor{-1.8, 0.1, 0.1};
// From an incident.
constexpr Vec3 InFront{0, 0, 2};
// The three distances from a fire have different effects: at 0.8 the player burns, at 2.5 the work
// can start, and at 7 work under way is cancelled.
constexpr Vec3 InTheFlames{0.8, 0, 0};
constexpr Vec3 AtTheFire{2.5, 0, 0};
constexpr Vec3 AwayFromTheFire{7, 0, 0};
/// From the bandit.
constexpr Vec3 Alongside{1.8, 0, 0};

/// One player serves as firefighter, medic and police officer, and then robs a passer-by. A partner
/// arrests them, and heals them once they have served their time.
class CityRolesSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        travel = {.readyLabel = "GROUND_READY", .seconds = 20, .offset = Vec3::Up * 0.15f};
        shot = {.phoneFile = "roles-{}.png", .leadSeconds = 0.2, .settleSeconds = 0.8};
        if (!PhoneMode())
            Press("ClientButton");
        co_await EnterWorld("WORLD_READY", 50);
        co_await Seconds(1);
        const auto spawned = [](const CityIncident& incident) { return incident.IsSpawned(); };
        // Only incidents that are spawned on the network count, so one that merely exists in the
        // scene does not make up the number.
        Check(Where(CityIncident::All(), spawned).size() == AuthoredIncidents,
              "FIFTEEN_NETWORKED_INCIDENTS");
        Check(ServiceVehicles().size() == 3, "THREE_SERVICE_VEHICLES");
        co_await (mode == "partner" ? Partner() : Career());
    }

    Routine Career()
    {
        Daylight(13);
        Own<CityRoleHud>().menuButton->Click();
        co_await PhoneShot("roles");
        Own<CityRoleHud>().closeButton->Click();

        co_await BeCitizen();
        co_await FightFire();
        co_await TreatPatient();
        co_await CatchCriminal();
        co_await RobPasserBy();
        if (!PhoneMode()) {
            // Taken after the robbery and before the arrest, so that it still contains the loot
            // that BeArrested expects to lose.
            const int64_t withLoot = Balance();
            co_await ReturnWanted();
            co_await BeArrested(withLoot);
            co_await BeHealed();
        }

        WorldClimate::Active()->ClearPreview();
        co_await Leave(1);
    }

    // Tries a role number that does not exist, then shows that a citizen may drive a service
    // vehicle but may not do the work that belongs to a service.
    Routine BeCitizen()
    {
        co_await TryRole(static_cast<CityRole>(255), 0.4);
        Check(Role().Role() == Citizen, "INVALID_ROLE_REJECTED");

        const Ref<NetworkVehicle> ambulance = VehicleOf(Medic);
        co_await Board(ambulance, "CITIZEN_CAN_DRIVE_SERVICE_VEHICLE");
        co_await ExitVehicle(ambulance, "CITIZEN_EXITS_SERVICE_VEHICLE", 6);

        co_await TryAction(Assigned(Fire), 0.4);
        Check(!Role().Busy(), "WRONG_ROLE_REJECTED");
    }

    // Tries the fire from too far off, starts and abandons it, gets burnt, and only then puts it
    // out. The burn has to come before the end, while there is still a fire to stand in.
    Routine FightFire()
    {
        co_await Select(Firefighter);
        co_await DriveVehicleOf(Firefighter);
        const Ref<CityIncident> fire = Assigned(Fire);
        co_await TryAction(fire, 0.4);
        Check(!Role().Busy(), "REMOTE_FIRE_ACTION_REJECTED");

        co_await Travel(fire->Position() + AtTheFire);
        co_await StartAction(fire, "FIRE_STARTED", 6);
        co_await Travel(fire->Position() + AwayFromTheFire);
        co_await Until([&] { return !Role().Busy(); }, "LEAVING_CANCELS_ACTION", 6);
        Check(fire->Available(), "CANCELLED_FIRE_NOT_COMPLETED");

        co_await GetBurnt(fire, "FIRE_HAZARD_DAMAGE");
        co_await Travel(fire->Position() + AtTheFire);
        co_await Complete(fire, "fire");
    }

    Routine TreatPatient()
    {
        co_await Select(Medic);
        co_await DriveVehicleOf(Medic);
        co_await Travel(Assigned(Patient)->Position() + InFront);
        co_await Complete(Assigned(Patient), "medical");
    }

    Routine CatchCriminal()
    {
        co_await Select(Police);
        co_await DriveVehicleOf(Police);
        co_await CheckPatrols(Assigned(Criminal), "CRIMINAL_PATROLS_ON_SERVER");
        // The criminal patrols, so the player has to catch up with them instead of travelling to a
        // spot they may have left.
        co_await CatchUp(Assigned(Criminal), {0, 0, 0.8});
        co_await Complete(Assigned(Criminal), "police");
    }

    Routine RobPasserBy()
    {
        co_await Select(Bandit);
        co_await CatchUp(Assigned(Civilian), InFront);
        co_await Complete(Assigned(Civilian), "bandit");
        co_await Until([&] { return Role().WantedSeconds() > 0; }, "ROBBERY_CREATES_WANTED", 6);
        // The wait above makes sure that the wanted time has arrived, as without it this request
        // could be granted.
        co_await TryRole(Police, 0.5);
        Check(Role().Role() == Bandit, "WANTED_BLOCKS_ROLE_SWITCH");
    }

    // Reconnecting gives the player a new character, which the partner relies on to tell this
    // visit from the first one.
    Routine ReturnWanted()
    {
        co_await Reconnect(2);
        co_await EnterWorld("RECONNECT", 30);
        // The role is not saved, but the case is.
        Check(Role().WantedSeconds() >= 1, "WANTED_SURVIVES_RECONNECT");
    }

    Routine BeArrested(int64_t withLoot)
    {
        co_await Travel(MeetingPoint());
        // The burn serves twice: health below 100 tells the partner that the bandit is ready, and
        // later gives the medic something to heal. Fire 2 is used because FightFire has put out
        // fire 0, and fire 1 belongs to a phone.
        co_await GetBurnt(Incident(Fire, 2), "PVP_PATIENT_DAMAGED");
        co_await Travel(MeetingPoint());
        co_await Until([&] { return Role().Detained(); }, "OTHER_PLAYER_ARRESTS_BANDIT", 40);
        Check(!player->CanUseActions() && !player->interactor->CanAct(),
              "DETAINEE_CONTROLS_BLOCKED");
        // Only the loot is taken. With 50'000 after the robbery, 30'000 must remain, so pay from
        // the earlier jobs is kept.
        Check(Balance() == withLoot - PedestrianLoot, "STOLEN_MONEY_CONFISCATED");

        const int ammo = Combat().Ammo();
        co_await TryAttack(CombatAction::Shoot, 0.5);
        // The shot is sent to the server even though the controls are blocked, and unchanged
        // ammunition shows that the server refused it as well.
        Check(Combat().Ammo() == ammo, "DETAINED_SERVER_COMBAT_REJECTED");
        co_await Until([&] { return !Role().Detained(); }, "CUSTODY_EXPIRES", 25 + CustodySeconds);
    }

    Routine BeHealed()
    {
        co_await Until([&] { return Health().CurrentHealth() == 100; }, "OTHER_PLAYER_MEDIC_HEALS",
                       60);
        Check(player->CanUseActions(), "CONTROLS_RESTORED");
        // The medic leaves on seeing the result.
        co_await AwaitPlayers(1);
    }

    // Follows the bandit through the disconnection: waits for a wanted player, then for a new
    // character that is wanted too, and arrests it. After the release the same character is
    // healed.
    Routine Partner()
    {
        co_await Select(Police);
        const auto wanted = [](const NetworkCityRole& other) { return other.WantedSeconds() > 0; };
        const Ref<NetworkCityRole> firstSeen = co_await AwaitOther(wanted, "BANDIT_WANTED", 180);
        co_await Seconds(17);

        // The bandit passes the meeting point twice before staying there, burnt.
        const auto waiting = [&](const NetworkCityRole& other) {
            // All four conditions are needed. The first skips the character from before the
            // reconnection, and the health test skips the first pass through the meeting point,
            // when the bandit still has to go and get burnt.
            return firstSeen != &other && wanted(other) && HealthOf(other) < 100 &&
                   Distance(other.Position(), MeetingPoint()) < 3;
        };
        const Ref<NetworkCityRole> bandit =
            co_await AwaitOther(waiting, "RECONNECTED_BANDIT_READY", 40);
        co_await Travel(bandit->Position() + Alongside);
        co_await StartAction(bandit, "PVP_ARREST_STARTED", 6);
        co_await Until([&] { return bandit->Detained(); }, "PVP_ARREST_REPLICATED", 6);
        co_await Until([&] { return !bandit->Detained(); }, "DETAINEE_RELEASED",
                       25 + CustodySeconds);

        co_await Select(Medic);
        // A released player appears at the release point, so the bandit's position is read only
        // once they are there. Read earlier, it could send the medic to the place of custody.
        co_await Until([&] { return Distance(bandit->Position(), CivicLocations::Release) < 1; });
        co_await Travel(bandit->Position() + Alongside);
        co_await StartAction(bandit, "PVP_MEDIC_STARTED", 6);
        co_await Until([&] { return HealthOf(*bandit) == 100; }, "PVP_HEAL_REPLICATED", 8);
        co_await Leave(0.5);
    }

    // The wait comes before the change, so two roles taken through here are at least 3.1 seconds
    // apart.
    Routine Select(CityRole role)
    {
        co_await Seconds(3.1);
        co_await TakeRole(role, fmt::format("ROLE_{}", ToString(role)), 6);
        co_await Seconds(0.35);
    }

    Routine Board(Ref<NetworkVehicle> vehicle, std::string label)
    {
        co_await Travel(vehicle->Object().PointToWorld(DriversDoor));
        co_await EnterVehicle(vehicle,
                              {.by = EntryBy::RawRequest, .seatedLabel = label, .seconds = 6});
    }

    // Boards the role's vehicle, drives it until it is more than 2 metres from where it stood,
    // stops it and gets out. The distance shows that the server accepted the driver's controls and
    // not just the seat.
    Routine DriveVehicleOf(CityRole role)
    {
        const Ref<NetworkVehicle> vehicle = VehicleOf(role);
        const std::string name(ToString(role));
        co_await Board(vehicle, "ENTER_" + name);

        const Vec3 parked = vehicle->Position();
        HoldControls({.Throttle = 0.5f});
        co_await Until([&] { return Distance(vehicle->Position(), parked) > 2; }, "DRIVE_" + name,
                       10);
        co_await StopVehicle(vehicle, "STOP_" + name, 10);
        co_await Seconds(0.5);

        if (PhoneMode() && role == Medic)
            co_await FramedShot("ambulance", vehicle->Object().PointToWorld({-4, 2.8, -4.5}),
                                vehicle->Position() + Vec3::Up);
        co_await ExitVehicle(vehicle, "EXIT_" + name, 6);
    }

    /// Works the incident to its end, asking for it again meanwhile and afterwards.
    Routine Complete(Ref<CityIncident> incident, std::string name)
    {
        // The balance expected at the end is fixed before the work starts, so the extra requests
        // during and after it must add nothing. With 1'000 in hand and a reward of 300 it is
        // 1'300; a second payment would make 1'600 and fail.
        const int64_t paid = Balance() + incident->Reward();
        co_await StartAction(incident, "START_" + name, 6);
        Role().RequestAction(incident->NetObject());
        co_await Seconds(0.5);
        Check(!Combat().CanActLocally(), "BUSY_BLOCKS_COMBAT");

        const OnExit framed =
            Frame(incident->Position() + Vec3{5, 3, 5}, incident->Position() + Vec3::Up);
        co_await PhoneShot(name);
        // Both must hold: the incident is closed and the player is free again. The request that
        // follows would otherwise be refused just for being busy.
        co_await Until([&] { return !incident->Available() && !Role().Busy(); }, "COMPLETE_" + name,
                       12);
        Check(Balance() == paid, "SINGLE_REWARD_" + name);

        co_await Seconds(0.4);
        co_await TryAction(incident, 0.4);
        Check(!Role().Busy() && Balance() == paid, "COOLDOWN_NO_DUPLICATE_REWARD_" + name);
    }

    // Health below 100 is the sign of a burn, so a player who is already hurt passes the wait at
    // once.
    Routine GetBurnt(Ref<CityIncident> fire, std::string label)
    {
        co_await Travel(fire->Position() + InTheFlames);
        co_await Until([&] { return Health().CurrentHealth() < 100; }, label, 4);
    }

    /// A phone has incidents of its own.
    Ref<CityIncident> Assigned(IncidentKind kind) const { return Incident(kind, PhoneMode()); }
    // Both clients work this out from the same incident, so they meet without telling each other
    // where.
    static Vec3 MeetingPoint() { return Incident(Civilian, 0)->Position() + InFront; }
    static int HealthOf(const NetworkCityRole& other)
    {
        return other.Require<NetworkHealth>().CurrentHealth();
    }

    // Army vehicles carry the same component and are left out, as they belong to none of the three
    // services.
    static std::vector<Ref<ServiceVehicle>> ServiceVehicles()
    {
        return Where(Objects::FindAll<ServiceVehicle>(),
                     [](const ServiceVehicle& vehicle) { return !vehicle.Get<ArmyVehicle>(); });
    }

    static Ref<NetworkVehicle> VehicleOf(CityRole role)
    {
        const auto serves = [role](const ServiceVehicle& each) {
            return each.requiredRole == role;
        };
        // Expects exactly one vehicle for the role, so a second ambulance in the city would break
        // this lookup.
        return Single(Where(ServiceVehicles(), serves), ToString(role))->Require<NetworkVehicle>();
    }
};

// The sentence is waited out in full, so its 150 seconds are added to the 310 for the rest, 460 in
// all.
const bool registered =
    SmokeRegistry::Add<CityRolesSmokeTest>({.flag = "-zolvan-roles-smoke",
                                            .objectName = "CityRolesSmoke",
                                            .word = "ROLES",
                                            .deadline = 310 + CustodySeconds,
                                            .deadlineFormat = "CITY_ROLES_TIMEOUT"});

} // namespace
} // namespace Zolvan
