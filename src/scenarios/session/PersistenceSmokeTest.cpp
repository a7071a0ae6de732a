/*
 * Plays one part of a sign-in and saving scenario per process, chosen by the mode word. The modes
 * "cancel", "reject" and "replay" test the way into the game; the others expect a player to join
 * and then look at its character. What "earn" leaves behind is what "restore" looks for, so "earn"
 * has to run first on the same character, while "fresh" needs a different one. PresentTicket and
 * AtLoginPanel are shared by the ticket modes, and HoldsTheEarnings by "earn" and "restore".
 */
#include "engine/core/Environment.h"
#include "engine/core/Log.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// Counted in hundredths: 50'000 is the 500 that the check labels speak of.
constexpr int64_t CourierPay = 50'000;
constexpr int MedkitId = 1;
constexpr double SettleSeconds = 0.7;

/// Sign-in, tickets, and a character that outlives its process. Each mode is one process.
class PersistenceSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        if (mode.empty()) {
            Log::Error("ZOLVAN_PERSISTENCE_MISSING_MODE");
            Finish(false);
        } else if (mode == "cancel") {
            co_await Cancel();
        } else if (mode == "reject") {
            co_await ExpectRefusal();
        } else if (mode == "replay") {
            co_await Replay();
        } else {
            co_await PlayCharacter();
        }
    }

    Routine Cancel()
    {
        // Two requests in a row with no wait between them, so the second arrives while the first
        // is still under way.
        ui->RequestAccountConnection(false);
        ui->RequestAccountConnection(false);
        Check(ui->Login()->Busy(), "PARALLEL_LOGIN_BLOCKED");
        ui->CancelAccountConnection();
        // Leaves time for a late answer to the cancelled login; if one still started a connection,
        // AtLoginPanel would fail.
        co_await Seconds(1);
        Check(!ui->Login()->Busy() && AtLoginPanel(), "CANCEL_NO_LATE_CONNECT");
    }

    Routine ExpectRefusal()
    {
        PresentTicket();
        co_await CheckAfter(
            2, [&] { return AtLoginPanel(); }, "INVALID_REPLAY_OR_UNAVAILABLE_NO_SPAWN");
    }

    // Uses the same ticket twice. The first use has to bring in one player; the client then stops
    // and waits until that player is gone, so that ExpectRefusal sees only the effect of the
    // second use.
    Routine Replay()
    {
        PresentTicket();
        co_await AwaitPlayers(1);
        Check(Single(Players())->IsOwner(), "VALID_TICKET_ONE_PLAYER");
        network->Client().Stop();
        co_await Until([&] { return Players().empty(); });
        co_await Seconds(1);
        co_await ExpectRefusal();
    }

    Routine PlayCharacter()
    {
        co_await AwaitPlayers(1);
        Check(Single(Players())->IsOwner() && !ui->PanelVisible(), "AUTHENTICATED_ONE_OWNER");
        // Holds for all modes that get here, including "restore": health starts at 100 and no job
        // is running, whatever was saved.
        Check(Own<NetworkHealth>().CurrentHealth() == 100 && !Own<NetworkCourierJob>().Active(),
              "HEALTH_JOB_RESET");

        if (mode == "earn")
            co_await Earn();
        else if (mode == "restore")
            Check(HoldsTheEarnings(), "RESTORED_500_AND_MEDKIT");
        else if (mode == "fresh")
            Check(Balance() == 0 && Total() == 0, "SECOND_ACCOUNT_INDEPENDENT");
        else
            throw std::runtime_error("Unknown persistence test mode");

        co_await Leave(1.5);
    }

    Routine Earn()
    {
        // Demands an empty character, so this mode passes only once per character.
        Check(Balance() == 0 && Total() == 0, "FRESH_CHARACTER");
        const Ref<NetworkCourierJob> job = Own<NetworkCourierJob>();
        co_await Use(job->Route()->terminal);
        co_await Until([&] { return job->State() == CourierState::GoToPickup; });
        co_await Use(job->Route()->pickup);
        co_await Until([&] { return job->State() == CourierState::Delivering; });
        // The destination is read only after the job has reached the Delivering state.
        co_await Use(job->Route()->FindDelivery(job->DestinationId()));
        // Waits for the pay and the end of the job together, since either one may show up first.
        co_await Until([&] { return Balance() == CourierPay && !job->Active(); });

        co_await Warp({-3, 0.05, -4.6}, 180, SettleSeconds);
        player->interactor->RequestInteraction();
        co_await Until([&] { return Total() == 1; });
        Check(HoldsTheEarnings(), "EARNED_500_AND_PICKED_MEDKIT");
    }

    Routine Use(Ref<CourierPoint> point)
    {
        // Picks the side to stand on. For a point at {10, 0, 20}, the terminal, the pickup and
        // delivery 2 put the player at {10, 0.05, 21.7} with yaw 180; other deliveries use {10,
        // 0.05, 18.3} with yaw 0. The request names no target, so place and facing have to be
        // right.
        const bool fromNorth = point->kind != CourierPointKind::Delivery || point->pointId == 2;
        co_await Warp(point->Position() + Vec3{0, 0.05, fromNorth ? 1.7 : -1.7},
                      fromNorth ? 180 : 0, SettleSeconds);
        player->interactor->RequestInteraction();
    }

    /// Straight to the server, past the login panel.
    void PresentTicket()
    {
        // The ticket is set before the client starts, so that it is there when the connection is
        // made.
        network->Require<GameTicketAuthenticator>().SetClientTicket(
            Environment::Get("ZOLVAN_TEST_TICKET").value_or(std::string(64, '0')));
        network->Client().Start("127.0.0.1", ui->port);
    }

    bool AtLoginPanel() const
    {
        // A visible panel is not enough: there must also be no player and no started client, which
        // rules out a connection still in progress.
        return ui->PanelVisible() && Players().empty() && !network->Client().Started();
    }

    int Total() const
    {
        int total = 0;
        for (int index = 0; index < NetworkInventory::Capacity; ++index) {
            const InventorySlot slot = Own<NetworkInventory>().GetSlot(index);
            // Quantities are added, not slots: two medkits in one slot give 2, and
            // HoldsTheEarnings would fail. Empty slots add nothing, whatever quantity they hold.
            total += slot.IsEmpty() ? 0 : slot.Quantity;
        }
        return total;
    }

    bool HoldsTheEarnings() const
    {
        // A total of 1 together with a medkit in slot 0 means that the other slots hold nothing.
        return Balance() == CourierPay && Total() == 1 &&
               Own<NetworkInventory>().GetSlot(0).ItemId == MedkitId;
    }
};

// The mode word is optional here, and Script itself reports an empty one as a failed run.
const bool registered =
    SmokeRegistry::Add<PersistenceSmokeTest>({.flag = "-zolvan-persistence-smoke",
                                              .modeWord = ModeWord::Optional,
                                              .objectName = "PersistenceSmokeTest",
                                              .word = "PERSISTENCE",
                                              .deadline = 75,
                                              .deadlineFormat = "ZOLVAN_PERSISTENCE_TIMEOUT"});

} // namespace
} // namespace Zolvan
