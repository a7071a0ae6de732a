/*
 * Plays a robbery from first threat to payout, with the mode deciding whether this process is the
 * robber, the rival who later turns police, or a bare server. Robber runs its steps in a fixed
 * order, each leaving the role, weapon, bank and money as the next one needs them, and Gain
 * measures the payouts against one balance taken before the first robbery. Steps that call the
 * server directly run only on a host. Host and partner keep in step through the game's own state:
 * who is working the bank, where the robber stands, whether he is detained, and how many players
 * remain.
 */
#include "engine/core/Text.h"
#include "engine/physics/Physics.h"
#include "engine/ui/UiText.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/roles/BankLoot.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/shared/Layers.h"
#include "game/world/environment/WorldClimate.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/conflict/ConflictSmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

using enum CityRole;

constexpr int64_t PedestrianLoot = 20'000;
constexpr int64_t BankTakings = 500'000;

// In the frame of the cash desk.
constexpr Vec3 AtTheCounter{0, 0, 2};
// Close enough to the desk for the partner to try the bank, but beside the robber's spot instead
// of on it.
constexpr Vec3 NextInLine{0.7, 0, 1.7};
constexpr Vec3 InTheHall{0, 0, 6};
constexpr Vec3 AtTheEntrance{0, 0, 11};
constexpr Vec3 HallCamera{5, 2.8, 5};
constexpr Vec3 StreetCamera{-11, 6, 18};

// In world coordinates, unlike the points above. Its z of -310 must stay below the -300 by which
// the partner recognises the getaway.
constexpr Vec3 Hideout{0, 0, -310};
constexpr Vec3 Alongside{1.5, 0, 0};

/// A bandit robs a passer-by and the bank. A host also loses the bag in every way there is, and is
/// arrested by a partner. Mode "seed" is a server that arms whoever joins.
class RobberySmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        // Runs beside the rest of the script, since PrepareServer loops without end and awaiting
        // it would stop everything after it.
        if (mode == "seed" || Hosting())
            Run(PrepareServer());
        if (mode == "seed") {
            StayUp();
            co_return;
        }

        soonSeconds = 6;
        travel = {.readyLabel = "GROUND_READY", .seconds = 20, .offset = Vec3::Up * 0.15f};
        shot = {.phoneFile = "robbery-{}.png", .settleSeconds = 0.8};
        PressConnect();
        co_await EnterWorld("WORLD_READY", 70);
        // Both parts, and InBank with them, use this bank, so it has to be found before either
        // starts.
        bank = Single(Incidents(IncidentKind::Bank), "bank");
        co_await Seconds(1);
        co_await (mode == "partner" ? Partner() : Robber());
    }

    /// Hands every guest a pistol, and holds back the service calls: one of them locks the bank.
    Routine PrepareServer()
    {
        while (true) {
            // Repeated every frame, so a dispatch that appears later is paused as well.
            for (CityDispatch& call : Objects::Each<CityDispatch>())
                call.PauseScheduleForTest();
            for (const Ref<NetworkPlayer>& guest : ServerPlayers()) {
                // A host's own player must stay unarmed for UNARMED_BANK_REJECTED. Until player is
                // known nobody is armed, because the host could not yet be told from a guest. On a
                // "seed" server everyone is due.
                const bool due = !Hosting() || (player && guest != player);
                if (due && !guest->Require<NetworkCombat>().OwnsPersonalWeapon())
                    Arm(*guest);
            }
            // Gives the frame back; without it this loop would hang the process.
            co_await NextFrame();
        }
    }

    Routine Robber()
    {
        const auto spawned = [](const CityIncident& incident) { return incident.IsSpawned(); };
        Check(Where(Incidents(IncidentKind::Civilian), spawned).size() == 6,
              "SIX_NETWORKED_PEDESTRIANS");
        Daylight(13);
        victim = Incidents(IncidentKind::Civilian).front();

        co_await BecomeBandit();
        if (Hosting())
            co_await TryUnarmedAndThroughWall();
        // A guest waits here for the pistol that PrepareServer hands out, while a host got one in
        // the step before.
        co_await Soon([&] { return Combat().HasFirearm(); }, "PERSONAL_WEAPON_READY");
        co_await CaseTheBank();
        co_await RobPedestrian();
        if (Hosting())
            co_await LoseThreeBags();
        co_await GetAwayWithBag();
        if (Hosting())
            co_await BeArrested();

        WorldClimate::Active()->ClearPreview();
        co_await Leave(1);
    }

    Routine BecomeBandit()
    {
        co_await Travel(InBank(AtTheCounter));
        // Tried at the counter before taking the role, so that distance cannot be the reason for
        // the refusal.
        co_await TryAction(bank, 0.5);
        Check(!Role().Busy(), "WRONG_ROLE_REJECTED");
        co_await TakeRole(Bandit, "BANDIT_ROLE", 6);
        co_await Seconds(0.4);
    }

    Routine TryUnarmedAndThroughWall()
    {
        // Still at the counter and now a bandit, so only the weapon is lacking. The refusal must
        // not make the player wanted either.
        co_await TryAction(bank, 0.5);
        Check(!Role().Busy() && Role().WantedSeconds() == 0, "UNARMED_BANK_REJECTED");
        Check(Arm(*player), "FIXTURE_PERSONAL_WEAPON");
        {
            // Local z = 1 lies halfway between the desk and the player at z = 2. The wall lasts
            // only for this block, so it cannot hinder the robberies that follow.
            const OnExit wall = BuildWall("FixtureOccluder", {InBank({0, 1, 1})}, {0.4, 3, 5});
            Check(!Role().BeginOnServer(bank->NetObject()), "BANK_THROUGH_WALL_REJECTED");
        }
        co_await NextFrame();
    }

    Routine CaseTheBank()
    {
        co_await Travel(InBank(AtTheEntrance));
        // Walks the line from the entrance to the desk in 41 steps. A step of 0.25 is shorter than
        // the capsule's radius of 0.3, so neighbouring capsules overlap and leave no gap. The
        // capsule starts above the feet to keep the floor out of the test.
        for (float z = 10; z >= 0; z -= 0.25f) {
            const Vec3 feet = InBank({0, 0, z});
            Check(!Physics::AnyInCapsule(feet + Vec3::Up * 0.6f, feet + Vec3::Up * 1.6f, 0.3f,
                                         Layers::Mask(Layers::Environment, Layers::Vehicle)),
                  "BANK_LOADED_WORLD_ENTRANCE_CLEAR");
        }
        // Role and weapon are in order by now, which leaves the 11 units to the desk as the reason
        // to refuse.
        co_await TryAction(bank, 0.5);
        Check(!Role().Busy(), "REMOTE_BANK_REJECTED");
        co_await Capture("exterior", InBank(StreetCamera), InBank({0, 2, 3}));
        if (PhoneMode())
            co_await ReadJournal();
    }

    Routine ReadJournal()
    {
        const Ref<QuestJournal> journal = Own<QuestJournal>();
        // Chosen before the journal opens, so that its detail text is the bank's.
        TestAccess::SelectedEntry(*journal) = bank->Name();
        journal->Toggle();
        co_await Seconds(0.6);
        Check(Text::Contains(journal->detail->text, "Вынесите сумку"), "BANK_IN_JOURNAL");
        co_await Capture("journal", InBank(StreetCamera), bank->Position() + Vec3::Up);
        journal->Close();
    }

    Routine RobPedestrian()
    {
        co_await CheckPatrols(victim, "PEDESTRIAN_PATROL_REPLICATES");
        co_await CatchUp(victim, Alongside);
        // Taken just before the first robbery: from here on Gain is 0, then 20,000 after the
        // pedestrian and 520,000 after the bank.
        before = Balance();
        co_await StartAction(victim, "PEDESTRIAN_ROBBERY_START", 6);
        // The player is wanted from the threat on, not only once the money is taken.
        Check(Role().WantedSeconds() > 0, "WANTED_AT_THREAT_START");

        const Vec3 spot = victim->Position();
        co_await Seconds(0.6);
        Check(Distance(victim->Position(), spot) < 0.2f, "VICTIM_STOPS_WHEN_THREATENED");
        co_await Capture("pedestrian", spot + Vec3{4, 2.5, 4}, spot + Vec3::Up);

        // An end to Busy alone could also mean a cancelled action; the victim being unavailable
        // shows that the robbery went through.
        co_await Soon([&] { return !Role().Busy() && !victim->Available(); },
                      "PEDESTRIAN_ROBBERY_COMPLETES");
        co_await Soon([&] { return Gain() == PedestrianLoot; }, "PEDESTRIAN_REWARD_ONCE");
        co_await TryAction(victim, 0.5);
        Check(!Role().Busy() && Gain() == PedestrianLoot, "PEDESTRIAN_COOLDOWN_REJECTS_REPEAT");
        // Depends on the robbery above having left the player wanted.
        co_await TryRole(Police, 0.5);
        Check(Role().Role() == Bandit, "WANTED_BLOCKS_ROLE_CHANGE");
    }

    Routine LoseThreeBags()
    {
        co_await StartBank();
        // Walking from z = 2 to z = 6 during the action cancels it. The bank still closes for a
        // while, so each round here ends with ReopenBank or the next StartBank would be refused.
        co_await Travel(InBank(InTheHall));
        co_await Soon([&] { return !Role().Busy(); }, "LEAVING_COUNTER_CANCELS");
        Check(!bank->Available() && bank->CooldownSeconds() >= 51 && !Role().CarryingLoot(),
              "ABORT_CLOSES_BANK_WITHOUT_MONEY");
        co_await ReopenBank();

        co_await TakeBag();
        // Puts the escape deadline one second into the past instead of waiting it out.
        TestAccess::EscapeUntil(Role()) = Clock::Unscaled() - 1;
        co_await UntilBagIsGone("EXPIRED_ESCAPE_DROPS_BAG");
        Check(Gain() == PedestrianLoot, "EXPIRED_ESCAPE_NO_PAYOUT");
        co_await ReopenBank();

        co_await TakeBag();
        Health().ApplyDamageOnServer(100);
        co_await UntilBagIsGone("UNCONSCIOUS_DROPS_BAG");
        Check(Gain() == PedestrianLoot, "UNCONSCIOUS_NO_PAYOUT");
        // The player has to be conscious and healed again before the next robbery can start.
        Health().ReviveOnServer();
        Health().HealOnServer(100);
        co_await ReopenBank();
    }

    Routine GetAwayWithBag()
    {
        co_await TakeBag();
        // The bag is worth 500,000 but is not money yet, so Gain still shows the pedestrian's
        // 20,000 alone.
        Check(Gain() == PedestrianLoot && Role().RobberyLoot() == BankTakings,
              "BANK_BAG_NOT_YET_CREDITED");
        co_await TryAction(victim, 0.4);
        Check(!Role().Busy(), "BAG_BLOCKS_SECOND_ROBBERY");
        co_await Capture("bag", InBank(HallCamera), player->Position() + Vec3::Up);

        const auto paidOnce = [this] { return Gain() == PedestrianLoot + BankTakings; };
        co_await Travel(Hideout);
        co_await UntilBagIsGone("ESCAPED_BANK_RADIUS");
        co_await Soon(paidOnce, "BANK_ESCAPE_SINGLE_PAYOUT");
        // A second payout would arrive a little later, so the exact sum of 520,000 is checked
        // again after a pause.
        co_await Seconds(0.6);
        Check(paidOnce(), "ESCAPE_CANNOT_DOUBLE_PAY");
        // A finished robbery closes the bank for far longer than the abort above, whose check asks
        // for 51 seconds. Being wanted must go on too, as the partner looks for it.
        Check(bank->CooldownSeconds() >= 501 && !bank->Available() && Role().WantedSeconds() > 0,
              "BANK_COOLDOWN_AND_PURSUIT_CONTINUE");
    }

    Routine BeArrested()
    {
        co_await Until([&] { return Role().Detained(); }, "OTHER_PLAYER_ARRESTS_ROBBER", 35);
        // The arrest takes back everything since the first robbery, the pedestrian's 20,000
        // included.
        co_await Soon([&] { return Gain() == 0; }, "STOLEN_MONEY_CONFISCATED");
        Check(!player->CanUseActions(), "DETAINED_CONTROLS_BLOCKED");
        co_await Seconds(2);
        // The officer leaves on seeing the arrest.
        co_await AwaitPlayers(1);
    }

    Routine Partner()
    {
        co_await TakeRole(Bandit, "PARTNER_BANDIT", 6);
        const auto beingRobbed = [this] { return bool(bank->Worker()); };
        co_await Until(beingRobbed, "OTHER_ROBBER_CLAIM", 50);
        co_await Travel(InBank(NextInLine));
        // Waits a second time because a host's first robbery is broken off on purpose, and may be
        // over by the time the partner arrives. A later one lasts long enough for the rival
        // attempt.
        co_await Until(beingRobbed, "ACTIVE_BANK_CLAIM", 30);
        // Remembered to show that the attempt neither succeeds nor pushes the first robber out.
        const Ref<NetworkObject> worker = bank->Worker();
        co_await TryAction(bank, 0.5);
        Check(!Role().Busy() && bank->Worker() == worker, "SIMULTANEOUS_CLAIM_REJECTED");

        co_await Seconds(3.1);
        co_await TakeRole(Police, "PARTNER_POLICE", 6);
        // The host also loses bags before the getaway, so being wanted without one is not enough:
        // the position near the hideout marks the real escape. The long limit below leaves time
        // for those rounds.
        const auto escaped = [](const NetworkCityRole& other) {
            return other.WantedSeconds() > 0 && other.Position().z < -300 &&
                   !other.CarryingLoot() && !other.Busy();
        };
        const Ref<NetworkCityRole> robber =
            co_await AwaitOther(escaped, "ROBBER_ESCAPED_WITH_MONEY", 130);
        co_await Travel(robber->Position() + Alongside);
        co_await StartAction(robber, "POLICE_ARREST_STARTED", 6);
        co_await Soon([&] { return robber->Detained(); }, "ARREST_REPLICATES");
        Check(robber->RobberyLoot() == 0 && robber->WantedSeconds() == 0,
              "ARREST_CLEARS_LOOT_AND_WANTED");
        // The host's BeArrested waits for this departure, which keeps the server up until the
        // arrest has been checked here.
        co_await Leave(0.5);
    }

    Routine StartBank()
    {
        co_await Travel(InBank(AtTheCounter));
        co_await StartAction(bank, "BANK_ROBBERY_STARTED", 6);
        Check(bank->AlarmActive() && Role().WantedSeconds() > 280, "BANK_ALARM_AND_WANTED");
    }

    Routine TakeBag()
    {
        co_await StartBank();
        co_await Capture("counter", InBank(HallCamera), bank->Position() + Vec3::Up);
        // The limit is five seconds more than the action's 18. The player must stay at the counter
        // meanwhile, as leaving it cancels the robbery.
        co_await Until([&] { return Role().CarryingLoot() && !Role().Busy(); },
                       "BANK_18_SECOND_ACTION_COMPLETES", 23);
    }

    Routine ReopenBank()
    {
        // Not a coroutine itself: the check and the change of time run at the call, and only the
        // returned wait is left to the caller. Needs the server's side, so only host steps use it.
        Check(!bank->Available() && bank->CooldownSeconds() > 0, "BANK_COOLDOWN_ACTIVE");
        TestAccess::RespawnAt(*bank) = Clock::Unscaled() - 1;
        return Soon([this] { return bank->Available(); }, "FIXTURE_ADVANCES_BANK_COOLDOWN");
    }

    Routine UntilBagIsGone(std::string label)
    {
        return Soon([this] { return !Role().CarryingLoot(); }, std::move(label));
    }

    Routine Capture(std::string name, Vec3 eye, Vec3 target)
    {
        // Outside phone mode this finishes without a picture, so callers need not ask first.
        if (PhoneMode())
            co_await FramedShot(name, eye, target);
    }

    static bool Arm(NetworkPlayer& robber)
    {
        const bool added =
            robber.Require<NetworkInventory>().TryAddOnServer(NetworkCombat::PistolItemId, 1);
        // Runs after the item is added, so that the weapon in hand follows the inventory.
        // PrepareServer ignores the result, because it tries again next frame for as long as the
        // guest has no weapon.
        robber.Require<NetworkCombat>().RefreshWeaponOnServer();
        return added;
    }

    bool Hosting() const { return mode == "host"; }
    Vec3 InBank(Vec3 local) const { return bank->Object().PointToWorld(local); }
    /// Since just before the first robbery.
    int64_t Gain() const { return Balance() - before; }

    Ref<CityIncident> bank;
    Ref<CityIncident> victim;
    int64_t before = 0;
};

const bool registered = SmokeRegistry::Add<RobberySmokeTest>({.flag = "-zolvan-robbery-smoke",
                                                              .objectName = "RobberySmoke",
                                                              .word = "ROBBERY",
                                                              .deadline = 240,
                                                              .deadlineFormat = "ROBBERY_TIMEOUT"});

} // namespace
} // namespace Zolvan
