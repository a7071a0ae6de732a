/*
 * Plays army service and then robbery, arrest, defence and release as a scripted client, checking
 * each outcome under a label. Script connects, enters the world and branches on mode: the partner
 * runs Partner, other clients run FaceJustice, with ServeInArmy before it unless the mode is
 * justice. Suspect and partner exchange no messages here; each polls the other's role state and
 * position to know when to go on. The steps rely on the role, place and orders left by the ones
 * before, so they can't be reordered freely.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapAtlas.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/conflict/ConflictSmokeTest.h"

namespace Zolvan {
namespace {

using namespace CivicLocations;
using enum CityRole;
using enum NetworkCityRole::ArmyRequest;

constexpr int ArmyTab = 0;
constexpr int CaseTab = 1;
// WalkPatrol wants the balance to grow by exactly this over the whole patrol, so a second payment
// would fail as surely as a missing one.
constexpr int64_t PatrolPay = 60'000;
constexpr int64_t LawyerFee = 20'000;
/// A quarter of the sentence for a robbery.
constexpr int64_t ReductionSeconds = 30;
/// In which the runner restarts the server.
constexpr double RestartSeconds = 18;

// HoldFireInKremlin first checks that this point lies within the peace zone, so it can't be moved
// outside it.
constexpr Vec3 InsideKremlin{2, 0.2, 12};
// Keeps a visitor beside the target and not on top of it. Its length of 1.8 is also under the 3
// within which BeDefended accepts a lawyer as arrived.
constexpr Vec3 Alongside{1.8, 0, 0};
constexpr int StickPointer = 984;

/// Army service, and then a robbery, an arrest, a defence and a sentence that outlasts the server.
/// The partner is the police officer and the lawyer; a phone gives itself up and has the duty
/// lawyer.
class CivicSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        // Defaults for the journeys below, which pass no options of their own, so they are set
        // before the first one.
        travel = {.readyLabel = "GROUND_READY",
                  .seconds = 35,
                  .settleSeconds = 0.8,
                  .offset = Vec3::Up * 0.15f};
        // The braces take the name given to Shot, so the truck picture goes to
        // Logs/Civic/truck.png.
        shot = {.path = "Logs/Civic/{}.png",
                .phoneFile = "civic-{}.png",
                .leadSeconds = 0.4,
                .settleSeconds = 0.8};
        co_await Connect("ClientButton", "civic-fixture.json", "LOGIN_FIXTURE", 45);
        co_await EnterWorld("WORLD_READY", 70);
        hud->Close();
        Daylight();

        if (mode == "partner") {
            co_await Partner();
        } else {
            // FaceJustice picks its own role first and needs nothing from the army steps, so it
            // can also run alone.
            if (mode != "justice")
                co_await ServeInArmy();
            co_await FaceJustice();
        }
        co_await Leave(1);
    }

    // The army

    Routine ServeInArmy()
    {
        // Enlist has to come before the later steps: it finds the truck they use and leaves the
        // player with the Army role and a firearm.
        co_await LookFromAfar();
        co_await Enlist();
        co_await DriveTruck();
        co_await AbandonDelivery();
        co_await WalkPatrol();
        co_await HoldFireInKremlin();
    }

    // Asks for roles away from the places that grant them. The player must still be a citizen
    // after each refusal, which is also the state Enlist starts from.
    Routine LookFromAfar()
    {
        hud->OpenCivic(ArmyTab);
        Check(hud->CivicOpen() && player->ModalOpen(), "CIVIC_MENU_MODAL");
        co_await Shot("army-menu");
        hud->Close();

        co_await TryRole(Army, 0.6);
        Check(Role().Role() == Citizen, "REMOTE_ENLISTMENT_REJECTED");
        co_await TryRole(Lawyer, 0.6);
        Check(Role().Role() == Citizen, "REMOTE_LAWYER_REGISTRATION_REJECTED");

        // Matches by the displayed title. The count is exact, so a fourth place with either phrase
        // in its title would fail the check, as would a renamed one.
        const auto civic = [](const CityMapPlace& place) {
            return Text::Contains(place.title, "армейская база") ||
                   Text::Contains(place.title, "Изолятор 407");
        };
        Check(std::ranges::count_if(Own<CityNavigation>().atlas->places, civic) == 3,
              "THREE_MAP_DESTINATIONS");
    }

    // Tries the truck as a civilian before enlisting, since the same seat has to accept the player
    // afterwards in DriveTruck.
    Routine Enlist()
    {
        co_await Travel(Recruit);
        // The wait ends only on exactly three vehicles near the north base; a fourth would hold it
        // up just as a missing one would.
        co_await Until([] { return NorthVehicles().size() == 3; }, "THREE_NORTH_VEHICLES", 15);
        const auto isTruck = [](const ArmyVehicle& each) {
            return each.kind == ArmyVehicleKind::Truck;
        };
        // GoToTruck and DriveTruck read this field, so it is set before either runs.
        truck = Single(Where(NorthVehicles(), isTruck), "truck")->Require<NetworkVehicle>();

        co_await GoToTruck();
        co_await RefusedRequest(truck->Seat(), 0.6);
        Check(!truck->Seat()->Driver(), "CIVILIAN_ARMY_VEHICLE_REJECTED");

        co_await Travel(Recruit);
        co_await Select(Army);
        co_await Soon([&] { return Combat().HasFirearm(); }, "ARMY_SERVICE_WEAPON");
    }

    Routine DriveTruck()
    {
        co_await GoToTruck();
        co_await EnterVehicle(truck,
                              {.by = EntryBy::RawRequest, .seatedLabel = "ARMY_TRUCK_ENTRY"});
        Check(truck->Physics()->wheels.size() == 6, "TRUCK_SIX_WHEELS");

        // Progress is the straight distance from this spot, so the truck has to get more than 3
        // units away; turning its wheels in place isn't enough.
        const Vec3 parked = truck->Position();
        HoldControls({.Throttle = 0.65f});
        co_await Until([&] { return Distance(truck->Position(), parked) > 3; },
                       "TRUCK_DRIVES_ON_SERVER", 15);
        co_await StopVehicle(truck, "TRUCK_STOPS", 15);
        co_await Seconds(0.5);
        co_await Shot("truck");
        co_await ExitVehicle(truck, "TRUCK_EXIT", 10);
    }

    // Goes to the supply point without the truck. The hand-in must be refused and the order must
    // survive the refusal, after which it is cancelled, leaving no delivery open when the patrol
    // is requested.
    Routine AbandonDelivery()
    {
        co_await Travel(Recruit);
        co_await Order(Delivery, "SUPPLY_ACCEPTED");
        co_await Travel(Supply);
        co_await TryArmyOrder(HandIn, 0.7);
        Check(Role().ArmyOrder() == Delivery, "SUPPLY_TELEPORT_WITHOUT_TRUCK_REJECTED");
        co_await Order(CancelOrder, "SUPPLY_CANCELLED");
        co_await Shot("south-base");
    }

    Routine WalkPatrol()
    {
        co_await Travel(Recruit);
        // Read before the order is accepted, so that the comparison at the end covers every
        // payment made during the patrol.
        const int64_t before = Balance();
        co_await Order(Patrol, "PATROL_ACCEPTED");
        Own<QuestJournal>().Toggle();
        Check(Text::Contains(Own<QuestJournal>().Listing(), "Армия • Наряды"), "ARMY_IN_JOURNAL");
        Own<QuestJournal>().Close();

        for (int checkpoint = 0; checkpoint < 3; ++checkpoint) {
            // The target is read again on each pass, because it changes as the patrol advances.
            co_await Travel(Role().ArmyTarget());
            // Checkpoint 0 is passed once the step reads 1 or more. An order that has dropped to 0
            // also counts, so the last wait still ends when finishing the patrol clears the order.
            co_await Until(
                [&] { return Role().ArmyStep() > checkpoint || Role().ArmyOrder() == 0; },
                fmt::format("PATROL_CHECKPOINT_{}", checkpoint), 12);
        }
        Check(Balance() == before + PatrolPay, "PATROL_ONE_REWARD");

        // Returns to the place where the first patrol was accepted, so that distance can't be the
        // reason for the second refusal.
        co_await Travel(Recruit);
        co_await TryArmyOrder(Patrol, 0.6);
        Check(Role().ArmyOrder() == 0, "PATROL_COOLDOWN");
    }

    // The position is checked before the shot; otherwise unchanged ammunition would say nothing
    // about the peace zone.
    Routine HoldFireInKremlin()
    {
        co_await Travel(InsideKremlin);
        Check(KremlinPeaceZone::Contains(player->Position()), "KREMLIN_VISIT");
        const int ammo = Combat().Ammo();
        co_await TryAttack(CombatAction::Shoot, 0.6);
        Check(Combat().Ammo() == ammo, "ARMY_PEACE_ZONE_BLOCKS_FIRE");
    }

    // Justice

    Routine FaceJustice()
    {
        co_await Select(Bandit);
        co_await Rob();
        co_await BeArrested();
        // Taken after the arrest and before any defence, as BeDefended measures the reduction
        // against it.
        const int64_t fullTerm = Role().State().detainedUntil;
        co_await PaceTheYard();
        co_await BeDefended(fullTerm);
        if (!PhoneMode())
            co_await OutlastTheServer();
        co_await BeReleased();
    }

    Routine Rob()
    {
        const Ref<CityIncident> victim = Incident(IncidentKind::Civilian, 0);
        CheckQuietly(victim->Available(), "VICTIM_AVAILABLE");
        // The victim walks on while the first journey loads.
        constexpr Vec3 InFront{0, 0, 1.6};
        co_await Travel(victim->Position() + InFront);
        co_await CatchUp(victim, InFront);
        // Logged before the attempt, so that a robbery that never starts can be traced to
        // distance, role or eligibility.
        Mark(fmt::format("TARGET distance={} canAct={} eligible={} role={} victim={} player={}",
                         Distance(player->Position(), victim->Position()),
                         Text::Flag(Role().CanAct()),
                         Text::Flag(Role().Eligible(victim->NetObject())), ToString(Role().Role()),
                         victim->Position(), player->Position()));

        co_await StartAction(victim, "ROBBERY_STARTED", 10);
        // The end of the busy state alone would not show success, so the victim must have become
        // unavailable too.
        co_await Until([&] { return !Role().Busy() && !victim->Available(); }, "ROBBERY_FINISHED",
                       15);
        Check(Role().State().charges == int(GameOffence::Robbery) && Role().WantedSeconds() > 0,
              "SERVER_RECORDED_ROBBERY");
    }

    Routine BeArrested()
    {
        // Stops 3 units from Release, inside the 8 within which the partner looks for a wanted
        // player. On a phone nobody else makes the arrest, so the player surrenders.
        co_await Travel(Release + Vec3::Forward * 3);
        if (PhoneMode())
            Role().RequestSurrender();
        co_await Until([&] { return Role().Detained(); }, "ARRESTED_WITH_EVIDENCE", 35);
        // Detention and the move to the yard are awaited separately, since the flag may be set
        // before the player has arrived.
        co_await UntilInYard("PRISON_TRANSFER", 35);
        co_await Seconds(1);

        Check(!player->CanUseActions() && !player->interactor->CanAct(), "PRISON_ACTIONS_BLOCKED");
        Check(!Combat().HasFirearm(), "PRISON_WEAPON_DISABLED");
        const JusticeState& record = Role().State();
        // The booking time may lie up to 30 seconds in the past, which leaves room for the
        // transfer and the waits above.
        Check(record.bookingUntil > JusticeState::Now() - 30 && JusticeState::Valid(record),
              "UTC_SENTENCE_VALID");
    }

    Routine PaceTheYard()
    {
        const Vec3 cell = player->Position();
        co_await DriveJoystick({85, 0}, 1, StickPointer);
        Check(Distance(player->Position(), cell) > 1, "PRISONER_CAN_WALK");
        // Asks to travel straight to the release point outside. The check passes only if the
        // player ends up settled in the yard again.
        co_await Travel(Release);
        co_await UntilInYard("PRISON_ESCAPE_CONTAINED", 20);
    }

    Routine BeDefended(int64_t fullTerm)
    {
        // The partner first stops at Cell + Alongside, 1.8 from the cell, so a limit of 3 still
        // finds it when the prisoner stands up to about 1.2 from the cell.
        const auto visiting = [this](const NetworkCityRole& other) {
            return other.Role() == Lawyer && Distance(other.Position(), player->Position()) < 3;
        };
        if (!PhoneMode())
            co_await AwaitOther(visiting, "LAWYER_ARRIVED", 30);
        Role().RequestDefense();
        co_await Soon([&] { return Role().DefensePending(); }, "DEFENSE_CONSENT_RECORDED");
        co_await PanelShot("case", [this] { hud->OpenCivic(CaseTab); });

        // Compares exactly: a term ending at 1000 must now end at 970. A second cut would give 940
        // and fail, so the same test serves after the repeated request.
        const auto cutOnce = [&] {
            return Role().State().detainedUntil == fullTerm - ReductionSeconds;
        };
        co_await Until([&] { return Role().State().defenseUsed; }, "DEFENSE_REVIEWED", 25);
        Check(cutOnce(), "ONE_QUARTER_REDUCTION");
        Role().RequestDefense();
        co_await Seconds(0.6);
        Check(!Role().DefensePending() && cutOnce(), "DUPLICATE_DEFENSE_REJECTED");
    }

    Routine OutlastTheServer()
    {
        // Kept as a plain value, to be compared with the role state read after the new login. It
        // is an end time and not a countdown, so the restart must leave it unchanged.
        const int64_t term = Role().State().detainedUntil;
        // The lawyer has a second review to try first.
        co_await AwaitPlayers(1);
        co_await Leave(3);
        // Marked only after leaving, so that the server isn't restarted while this client is still
        // connected.
        Mark("RESTART_READY");
        co_await Seconds(RestartSeconds);

        ui->RequestAccountConnection(false);
        co_await EnterWorld("REAUTH_AFTER_SERVER_RESTART", 65);
        hud->Close();
        co_await UntilInYard("RECONNECT_RESTORES_PRISON", 25);
        Check(Role().State().detainedUntil == term && Role().State().defenseUsed,
              "SENTENCE_NOT_RESET_BY_RESTART");
    }

    Routine BeReleased()
    {
        // The charges must be cleared as well as the detention. The move out of the prison is
        // awaited separately afterwards.
        co_await Until([&] { return !Role().Detained() && Role().State().charges == 0; },
                       "TERM_EXPIRES", 155);
        co_await Until([&] { return Settled() && Distance(player->Position(), Release) < 4; },
                       "RELEASE_OUTSIDE_PRISON", 30);
        Check(player->CanUseActions() && Role().Role() == Citizen,
              "RELEASE_RESTORES_CITIZEN_CONTROLS");
        co_await Shot("released");
    }

    // The partner

    Routine Partner()
    {
        // Waits near the release point as police, arrests the suspect, then changes to lawyer on
        // foot and follows it into prison.
        co_await Select(Police);
        co_await Travel(Release + Vec3::Right * 2);
        const auto arrived = [](const NetworkCityRole& other) {
            return other.WantedSeconds() > 0 && Distance(other.Position(), Release) < 8;
        };
        // The limit is long because the suspect may play its whole army part before it robs
        // anyone.
        const Ref<NetworkCityRole> suspect = co_await AwaitOther(arrived, "SUSPECT_ARRIVES", 220);
        co_await Travel(suspect->Position() + Alongside);
        co_await StartAction(suspect, "POLICE_ARREST_STARTED", 10);
        co_await Until([&] { return suspect->Detained(); }, "POLICE_ARREST_COMPLETED", 8);

        // From the street, where the suspect was arrested, to the desk, and in by the gate.
        co_await Walk(LegalDesk);
        co_await Select(Lawyer);
        constexpr Vec3 Forecourt = Prison + Vec3{0, 0, -47};
        constexpr Vec3 Gate = Prison + Vec3{0, 0, -18};
        // The points are taken in order: 47 and then 18 units from Prison on its negative z side,
        // and last the spot beside the cell.
        co_await Walk({Forecourt, Gate, Cell + Alongside}, walk);
        co_await Defend(suspect);
    }

    Routine Defend(Ref<NetworkCityRole> prisoner)
    {
        co_await Until([&] { return prisoner->DefensePending(); }, "CLIENT_REQUESTS_COUNSEL", 45);
        co_await Until([&] { return InYard(prisoner->Position()); },
                       "OBSERVER_SEES_PRISONER_IN_YARD", 6);
        // Aims at the prisoner's present position, since the walk above ended by the cell and the
        // prisoner may be elsewhere in the yard.
        co_await Walk(prisoner->Position() + Alongside);

        // Fixed before the review starts, and used twice: the first review must bring the balance
        // to exactly this sum, and the repeated one must leave it there.
        const int64_t paid = Balance() + LawyerFee;
        co_await StartAction(prisoner, "LAWYER_REVIEW_STARTED", 10);
        co_await Until([&] { return prisoner->State().defenseUsed && !Role().Busy(); },
                       "LAWYER_REVIEW_COMPLETED", 15);
        Check(Balance() == paid, "LAWYER_ONE_PAYMENT");
        co_await Seconds(0.6);
        co_await TryAction(prisoner, 0.6);
        Check(!Role().Busy() && Balance() == paid, "LAWYER_DUPLICATE_REJECTED");
    }

    Routine Select(CityRole role)
    {
        // This pause and the one after the grant make each change of role take at least 3.7
        // seconds of the test's deadline.
        co_await Seconds(3.2);
        co_await TakeRole(role, fmt::format("ROLE_{}", ToString(role)), 10);
        co_await Seconds(0.5);
    }

    // The request goes out as soon as this is called; only the wait is left to the returned
    // routine. Cancelling works the same way and is done when the order reads CancelOrder.
    Routine Order(int order, std::string label)
    {
        Role().RequestArmy(order);
        return Soon([this, order] { return Role().ArmyOrder() == order; }, std::move(label));
    }

    // The seat's position is read on each call, so this still finds the truck after it has been
    // driven. Enlist must have set truck.
    Routine GoToTruck() { return Travel(truck->Seat()->InteractionPosition() + Vec3::Left * 0.8f); }

    Routine UntilInYard(std::string label, double seconds)
    {
        return Until([this] { return Settled() && InYard(player->Position()); }, std::move(label),
                     seconds);
    }

    // Searches anew on each call, so a wait on its size notices vehicles that appear later.
    static std::vector<Ref<ArmyVehicle>> NorthVehicles()
    {
        return Where(Objects::FindAll<ArmyVehicle>(), [](const ArmyVehicle& vehicle) {
            return Distance(vehicle.Position(), NorthBase) < 100;
        });
    }

    // Set in Enlist, and so left empty in the partner and justice modes, which never use it.
    Ref<NetworkVehicle> truck;
};

// Initialising this constant registers the test at program start. The deadline has to leave room
// for the partner's wait of up to 220 seconds and all that follows it.
const bool registered = SmokeRegistry::Add<CivicSmokeTest>(
    {.flag = "-zolvan-civic-smoke", .objectName = "CivicSmoke", .word = "CIVIC", .deadline = 420});

} // namespace
} // namespace Zolvan
