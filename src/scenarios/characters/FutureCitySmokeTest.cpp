/*
 * Tries out a hover car and a blaster between two processes, one that hosts and one that joins.
 * Script brings both into the world, spawns a car on the host and lets both pick theirs by the
 * same rule, then runs Host in one and Client in the other. The client acts, by flying, shooting,
 * overheating and reloading, while the host mostly waits for the results to arrive. Replicated
 * game state is what keeps them in step, so the order of waits in Host has to match the order of
 * acts in Client.
 */
#include "game/conflict/army/ServiceVehicle.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/harness/HoverCarFixture.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr Vec3 HostStand{-10, 0.12, -190};
constexpr Vec3 ShooterStand{-10, 0.12, -185};
constexpr Vec3 InsideKremlin{0, 0.12, -20};

// Both sides wait for exactly this number, so one hit must land and no second: 100 less the 24
// that the host's label names.
constexpr int HealthAfterHit = 76;
constexpr int Magazine = 12;
/// After the first shot, this many more overheat the weapon.
constexpr int PulsesToOverheat = 4;
constexpr double AnswerSeconds = 20;

std::vector<Ref<NetworkVehicle>> Cars()
{
    return Vehicles([](const NetworkVehicle& each) {
        return each.IsClient() && each.Physics()->hovercraft && !each.Get<ServiceVehicle>();
    });
}

/// A client flies a hover car that only the host simulates, lands, and then shoots the host with a
/// blaster until it overheats.
class FutureCitySmokeTest final : public SmokeTest {
    Routine Script() override
    {
        travel = {.requestLabel = "TRAVEL_REQUEST",
                  .readyLabel = "TRAVEL_READY",
                  .seconds = 20,
                  .settleSeconds = 0.6};
        const bool hosts = mode == "host";
        Press(hosts ? "HostButton" : "ClientButton");
        if (hosts) {
            co_await Until(WorldReady);
            SpawnHoverCar();
        }
        co_await Until([] { return WorldReady() && !Cars().empty(); }, "AUTHENTICATED_WORLD", 100);
        Bind(OwnedPlayer());
        co_await Seconds(0.5);
        co_await CloseOnboarding();
        Check(!player->ModalOpen(), "ONBOARDING_CLOSED");

        car = Nearest(Cars(), SouthRoadStart);
        CheckHoverRules();
        co_await (hosts ? Host() : Client());
    }

    void CheckHoverRules()
    {
        const auto solvesWheels = [](const NetworkVehicle& each) {
            return !each.NetObject()->HasOwner() && HasEnabledWheel(each);
        };
        Check(Where(Cars(), solvesWheels).empty(), "SERVER_OWNED_HOVER_NO_WHEEL_SOLVER");

        // Numbers that aren't finite become 0 and finite ones are cut to the range: NaN gives 0,
        // infinite lift gives 0 rather than 1, and a steering of -90 gives -1.
        const VehicleInputState hostile{.Throttle = NAN, .Steering = -90, .Lift = Math::Infinity};
        const VehicleInputState tamed = hostile.Clamped();
        Check(tamed.Throttle == 0 && tamed.Steering == -1 && tamed.Lift == 0,
              "FINITE_BOUNDED_INPUT");
    }

    Routine Host()
    {
        co_await Travel(HostStand);
        Mark("HOST_READY");
        co_await Until([this] { return Players().size() == 2 && HasDriver(*car); },
                       "REMOTE_CLIENT_SEATED", 100);
        // The host's own player isn't the driver, so full throttle sent in its name has to be
        // turned down even on the process that simulates the car.
        Check(!car->AcceptInput(player->Owner(), {.Throttle = 1, .Lift = 1}, 1),
              "NON_DRIVER_COMMAND_REJECTED");
        co_await Expect([this] { return car->Physics()->HoverClearance() > 3; },
                        "SERVER_SIMULATES_REMOTE_LIFT");
        co_await Until([this] { return !HasDriver(*car); }, "CLIENT_LANDED_AND_EXITED", 45);
        Check(car->Physics()->HoverLanded(), "SERVER_SAFE_LANDING");

        co_await Until([this] { return player->health->CurrentHealth() == HealthAfterHit; },
                       "REMOTE_BLASTER_PVP_DAMAGE_24", 40);
        const auto shooter = RemotePlayer()->Get<NetworkCombat>();
        co_await Expect([&] { return shooter->Overheated(); }, "SERVER_OVERHEAT_REPLICATED");
        // More than four attacks means at least five: the shot that hit the host and the four
        // pulses after it.
        co_await Until([&] { return shooter->ReceivedAttacks() > PulsesToOverheat; },
                       "OBSERVER_RECEIVES_PULSES", 3);

        co_await AwaitPlayers(1, "CLIENT_DISCONNECTED", 55);
        // The client left the seat long before; this makes sure that its departure brings back
        // neither a driver nor throttle.
        Check(!HasDriver(*car) && car->AcceptedInput().Throttle == 0,
              "NO_STALE_DRIVER_OR_THROTTLE");
        co_await Leave(1);
    }

    Routine Client()
    {
        Check(Where(Cars(), IsSimulated).empty(), "CLIENT_INTERPOLATES_WITHOUT_PHYSICS");
        co_await Travel(DriverSide(*car).WithY(0.12f));
        FaceSeat(*car);
        co_await Seconds(0.5);
        co_await EnterVehicle(car, {.by = EntryBy::RawRequest,
                                    .seatedLabel = "CLIENT_ENTERED_AUTHORITATIVE_SEAT",
                                    .seconds = AnswerSeconds});
        co_await Fly();

        co_await Travel(ShooterStand);
        // ShootHost, Overheat, Reload and the helpers they call read this member, so it has to be
        // set before them.
        combat = Own<NetworkCombat>();
        co_await ShootHost();
        co_await Overheat();
        co_await Reload();

        // Comes after Reload, so that the magazine is full and an unchanged count can't be put
        // down to an empty weapon.
        co_await Travel(InsideKremlin);
        Check(combat->InPeaceZone(), "PEACE_ZONE");
        co_await ShootInVain(0.5, "PEACE_ZONE_SERVER_REJECTS_BLASTER");
        co_await Leave(2);
    }

    Routine Fly()
    {
        // Captures the parked height by value as the routine starts, so the limits below are rises
        // above the spot where the car stood.
        const auto height = [this, parked = car->Position().y] {
            return car->Position().y - parked;
        };
        HoldControls({.Lift = 1});
        co_await Expect([&] { return height() > 3.5f; }, "CLIENT_OBSERVES_LIFT");
        // Lift is still held during these two seconds, so the limit of 5.4 tests the ceiling and
        // not a car that was told to stop climbing.
        co_await Seconds(2);
        Check(height() < 5.4f, "ALTITUDE_CEILING");
        // Neutral controls differ from Stop: with these the car has to stay above 3.5, with Stop
        // further down it has to sink below 0.3.
        HoldControls({});
        co_await Seconds(1);
        Check(height() > 3.5f, "IDLE_HEARTBEAT_HOLDS_ALTITUDE");
        co_await RefusedExit(car, 0.5, "AIRBORNE_EXIT_REJECTED");

        const Vec3 start = car->Position();
        HoldControls({.Throttle = 0.6f});
        co_await CheckAfter(
            3, [&] { return Distance(car->Position(), start) > 4; },
            "CLIENT_INPUT_MOVES_SERVER_VEHICLE");

        HoldControls(VehicleInputState::Stop);
        co_await Expect([&] { return SpeedOf(*car) < 0.5f && height() < 0.3f; }, "LANDING_CONTROL");
        co_await Seconds(1);
        co_await ExitVehicle(car, "EXIT_AFTER_LANDING", AnswerSeconds);
    }

    Routine ShootHost()
    {
        Own<NetworkCityRole>().RequestRole(CityRole::Police);
        co_await Expect([this] { return combat->HasFirearm(); }, "BLASTER_GRANTED_BY_SERVER");

        const Ref<NetworkPlayer> target = RemotePlayer();
        Shoot((target->Position() - player->Position()).Normalized());
        // Ammunition and health may arrive at different times, so both are awaited together: 11
        // rounds left and the host at 76.
        co_await Expect(
            [&] {
                return combat->Ammo() == Magazine - 1 &&
                       target->health->CurrentHealth() == HealthAfterHit;
            },
            "PVP_HIT_REPLICATED");
    }

    // ShootHost leaves 11 rounds, and four pulses bring them to 7. Any extra pulses end at 1 at
    // the latest, because the shot after cooling waits for the count to drop by one and would time
    // out with an empty magazine.
    Routine Overheat()
    {
        // A slow machine draws the pauses out, so that it cools and takes more. One round is kept.
        for (int pulse = 0;
             pulse < PulsesToOverheat || (!combat->Overheated() && combat->Ammo() > 1); ++pulse) {
            co_await Seconds(0.32);
            co_await ShootUp("PULSE_ACCEPTED");
        }
        co_await Expect([this] { return combat->Overheated(); }, "CLIENT_RECEIVES_HEAT_LOCK");
        co_await Seconds(0.35);
        co_await ShootInVain(0.3, "OVERHEATED_SERVER_REJECTS_SHOT");
        const int ammo = combat->Ammo();
        co_await Until([this] { return !combat->Overheated(); }, "COOLDOWN_UNLOCKS", 8);
        // A refused shot that was only late would have shown by now.
        CheckQuietly(combat->Ammo() == ammo, "OVERHEATED_SERVER_REJECTS_SHOT");
        co_await ShootUp("FIRE_AFTER_COOLING");
    }

    Routine Reload()
    {
        co_await Seconds(0.4);
        combat->RequestReload();
        co_await Expect([this] { return combat->Reloading(); }, "ENERGY_CELL_SWAP");
        co_await Expect([this] { return combat->Ammo() == Magazine && !combat->Reloading(); },
                        "RECHARGED");
    }

    // Firing upwards keeps the host at 76 health, and waiting for the count means that the next
    // pulse starts from a settled number.
    Routine ShootUp(std::string label)
    {
        const int ammo = combat->Ammo();
        Shoot(Vec3::Up);
        co_await Expect([&] { return combat->Ammo() == ammo - 1; }, label);
    }

    Routine ShootInVain(double seconds, std::string label)
    {
        const int ammo = combat->Ammo();
        Shoot(Vec3::Up);
        co_await Seconds(seconds);
        Check(combat->Ammo() == ammo, label);
    }

    void Shoot(Vec3 aim) { combat->DevelopmentRequest(CombatAction::Shoot, aim); }

    // Not a coroutine itself: it moves both arguments into Until and returns that routine for the
    // caller to await.
    Routine Expect(Condition condition, std::string label)
    {
        return Until(std::move(condition), std::move(label), AnswerSeconds);
    }

    // Set in Script by both processes. The combat member below is set only in Client; Host uses
    // its own reference to the shooter.
    Ref<NetworkVehicle> car;
    Ref<NetworkCombat> combat;
};

const bool registered =
    SmokeRegistry::Add<FutureCitySmokeTest>({.flag = "-zolvan-future-smoke",
                                             .objectName = "FutureCitySmoke",
                                             .word = "FUTURE",
                                             .deadline = 240,
                                             .deadlineFormat = "ZOLVAN_FUTURE_TIMEOUT",
                                             .failureFormat = "ZOLVAN_FUTURE_FAIL {}",
                                             .timeoutFormat = "TIMEOUT {}",
                                             .takesPort = true});

} // namespace
} // namespace Zolvan
