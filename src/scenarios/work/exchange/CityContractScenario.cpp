/*
 * Plays one repair contract from the finder to its pay, across three processes. The host watches
 * the players come and go. The first worker browses the contracts, is refused two, accepts the
 * repair and picks up its kit, then leaves. A returning worker must find that same contract at the
 * same stage, finishes it and claims the wage once. The host's waits therefore have to follow the
 * order in which the workers join and leave.
 */
#include "engine/core/Environment.h"
#include "engine/core/Text.h"
#include "game/economy/work/CityContracts.h"
#include "hud/journal/QuestJournal.h"
#include "hud/markers/WorkGoalMarker.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/exchange/ExchangeScenario.h"

namespace Zolvan {
namespace {

// This job and the bandit's are requested to be refused, as the worker has neither a car nor the
// role. The repair is the one that gets accepted.
constexpr int DriverJob = 5;
constexpr int RepairJob = 6;
constexpr int BanditJob = 7;
// In kopeks, so 650 rubles. The wallet was empty before, which lets Repair compare the whole
// balance with it.
constexpr int64_t RepairWage = 65'000;

/// A client picks a named contract in the finder and fetches its kit, then finishes the repair in
/// another process.
class CityContractScenario final : public ExchangeScenario {
    Routine Scenario() override
    {
        if (Hosts()) {
            co_await Watch();
        } else if (role == Role::Returning) {
            co_await Repair();
        } else {
            co_await BrowseFinder();
            co_await Accept();
            co_await FetchKit();
        }
        co_await Leave(2);
    }

    Routine Watch()
    {
        Announce("WORK_HOST_READY");
        // The counts include the host, so two means that a worker is present and one that it has
        // left.
        co_await AwaitPlayers(2, "CONTENT_WORKER_JOIN", 150);
        const auto accepted = [this] {
            const WorkContract* work = RemotePlayer()->Require<NetworkBusiness>().ActiveWork();
            // The pointer is null while the worker has no contract, hence the test before the job
            // is read.
            return work && work->job == RepairJob;
        };
        co_await Until(accepted, "SERVER_VALIDATED_NAMED_CONTRACT", 100);
        co_await AwaitPlayers(1, "CONTENT_WORKER_DISCONNECT", 150);
        co_await AwaitPlayers(2, "CONTENT_WORKER_RECONNECT", 150);
        co_await AwaitPlayers(1, "CONTENT_FINISHED_DISCONNECT", 180);
    }

    Routine BrowseFinder()
    {
        Check(CityContracts::Count == 12, "TWELVE_AUTHORED_CONTRACTS");
        // The finder starts by hiding what needs a car or a role.
        hud->OpenContracts(0);
        WorkButton("ContractSuitable").Click();

        for (int kind = 0; kind < WorkRoutes::KindCount; ++kind) {
            hud->OpenContracts(kind);
            co_await Seconds(0.9);
            CheckTexts(
                hud->WorkView(), [](const UiText& text) { return TextFits(text, 0); },
                [kind](const UiText&) { return fmt::format("CONTRACT_TEXT_FITS_{}", kind); });
            const auto choices = Where(ShownButtons(hud->WorkView()), [](const UiButton& button) {
                return button.Caption().text == "Подробнее";
            });
            // Counted by caption among the shown buttons, so a choice that the finder hides would
            // be missed here and fail the check.
            Check(choices.size() == 3, fmt::format("THREE_CHOICES_{}", kind));
            co_await Picture(fmt::format("contracts-{}", kind), 0, 0.7);
        }
        hud->CloseWork();
    }

    Routine Accept()
    {
        // Each refusal is followed by a look at the contract itself, because a notice alone would
        // not prove that nothing was granted.
        co_await Refused(AskForCityContract(BanditJob), NeedsRole);
        Check(!HasContract(), "NEW_BANDIT_CONTRACT_NEEDS_ROLE");
        co_await Refused(AskForCityContract(DriverJob), NeedsCar);
        Check(!HasContract(), "NEW_DRIVER_CONTRACT_NEEDS_CAR");

        // Granted may run this more than once, so it opens the finder anew and looks for the row
        // again each time.
        const auto acceptInFinder = [this] {
            hud->OpenContracts(WorkRoutes::Technician);
            int row = 0;
            // A negative id marks the end of the list and keeps the search from running on. If the
            // repair is in the third row, the loop stops at 2 and the button is
            // "ContractDetails2".
            while (hud->ShownContractId(row) != RepairJob && hud->ShownContractId(row) >= 0)
                ++row;
            WorkButton(fmt::format("ContractDetails{}", row)).Click();
            WorkButton("Принять контракт").Click();
        };
        co_await Granted(
            acceptInFinder, [this] { return Holds(RepairJob); }, "NAMED_CONTRACT_ACCEPTED");
        hud->CloseWork();

        QuestJournal& journal = Own<QuestJournal>();
        journal.Toggle();
        co_await Seconds(0.8);
        Check(Text::Contains(journal.detail->text, "Тихая частота") &&
                  Text::Contains(journal.detail->text, "Лада"),
              "JOURNAL_HAS_CLIENT_AND_STORY");
        journal.Close();
    }

    Routine FetchKit()
    {
        // Stops seven metres from the pickup point, to look at the beacon before PickUp goes to
        // the point itself.
        co_await Travel(WorkRoutes::Pickup(RepairJob) + Vec3::Back * 7);
        co_await Seconds(0.6);
        Check(BeaconVisible(), "LOCAL_GOAL_BEACON_VISIBLE");
        co_await Picture("contract-beacon", 0, 0.7);
        co_await PickUp(RepairJob, "CONTENT_PICKUP_CONFIRMED");
        // Picking up the kit must pay nothing. The wage comes after the repair, and then through a
        // claim.
        Check(Balance() == 0, "NO_EARLY_CONTRACT_REWARD");
    }

    Routine Repair()
    {
        // The id comes from the environment, since this process shares no memory with the one that
        // accepted the contract.
        Check(Holds(RepairJob) && Contract().IsPicked() &&
                  Contract().id == Environment::Get("ZOLVAN_EXPECTED_WORK"),
              "CONTRACT_ID_AND_STAGE_SURVIVE_RECONNECT");
        Check(WorkRoutes::Step(&Contract()) == "Настроить узел связи",
              "RESTORED_CONTRACT_HAS_CORRECT_GOAL");

        co_await Travel(WorkRoutes::Pickup(RepairJob));
        // This leg is walked and not travelled, so that the player covers the way from the pickup
        // to the destination.
        co_await WalkTo(WorkRoutes::Destination(RepairJob));
        // Three seconds at the destination must not be enough, as the repair has to be held for
        // longer. The wait below then gives it up to 35 seconds.
        co_await Seconds(3);
        Check(HasContract(), "TECHNICIAN_CANNOT_SKIP_REPAIR_HOLD");
        co_await UntilDelivered("NAMED_REPAIR_COMPLETE", 35);

        co_await Claim(RepairWage, "NAMED_REWARD_SAVED");
        co_await Seconds(0.8);
        // A second claim must be refused and leave the balance at exactly one wage.
        co_await Refused(Ask("claim"), NothingToClaim);
        Check(Balance() == RepairWage, "NAMED_REWARD_CANNOT_REPEAT");
        Check(!BeaconVisible(), "FINISHED_BEACON_REMOVED");
        co_await Seconds(2);
    }

    static bool BeaconVisible()
    {
        // One visible marker is enough, so a false result means that no beacon is shown at all.
        return Some(Objects::FindAll<WorkGoalMarker>(),
                    [](const WorkGoalMarker& beacon) { return beacon.Visible(); });
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddCityContract(SceneObject& object)
{
    return object.Add<CityContractScenario>();
}

} // namespace Zolvan
