#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/exchange/ExchangeScenario.h"

namespace Zolvan {
namespace {

/// Kopeks left of a million when the reward and the supplies are reserved.
constexpr int64_t FundsAfterPosting = 920'000;

/// A client posts an order and leaves before it is saved. The server must finish the save alone.
class SaveInFlightScenario final : public ExchangeScenario {
    Routine Scenario() override { return Hosts() ? FinishTheSave() : PostAndVanish(); }

    Routine FinishTheSave()
    {
        Announce("WORK_HOST_READY");
        co_await AwaitPlayers(2, "PUBLISHER_JOIN", 120);
        co_await AwaitPlayers(1, "PUBLISHER_LEFT_DURING_SAVE", 50);
        co_await UntilSaved("DETACHED_SAVE_FLUSHED", 50);
        co_await Leave(1);
    }

    Routine PostAndVanish()
    {
        co_await RequestUntil(
            Ask("post"), [this] { return Balance() == FundsAfterPosting; },
            "PUBLISH_RESERVE_ACKNOWLEDGED", AnswerSeconds);
        Check(Business().WorkBusy(), "DISCONNECT_WITH_PENDING_OUTBOX");
        co_await Leave(2);
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddSaveInFlight(SceneObject& object)
{
    return object.Add<SaveInFlightScenario>();
}

} // namespace Zolvan
