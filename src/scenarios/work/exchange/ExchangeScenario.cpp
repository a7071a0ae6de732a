/*
 * Turns single requests to the work exchange into steps that wait for an answer. Ask builds a
 * request without sending it, and Granted or Refused sends it again until the effect or the notice
 * appears. Both end with the exchange idle, so that the next step can start at once.
 */
#include "scenarios/work/exchange/ExchangeScenario.h"

#include "engine/core/Text.h"

namespace Zolvan {
namespace {

/// Kopeks. Only "post" reads it.
constexpr int64_t Reward = 50'000;
// The x coordinate of the street leg in WalkDelivery.
constexpr float PavementX = -7;

} // namespace

ExchangeScenario::Request ExchangeScenario::Ask(std::string action, std::string id, int job) const
{
    return [=, this] { Business().RequestWork(action, id, job, Reward); };
}

Routine ExchangeScenario::Granted(Request request, Condition effect, std::string label)
{
    // Nothing is sent once the effect shows, so a repeat cannot ask for the same thing twice. The
    // effect must therefore not hold yet when the step begins.
    const auto askUnlessGranted = [&] {
        if (Business().WorkReady() && !effect())
            request();
    };
    co_await RequestUntil(
        askUnlessGranted, [&] { return effect() && ExchangeIdle(); }, label, AnswerSeconds);
}

Routine ExchangeScenario::Refused(Request request, std::string reason, double seconds)
{
    const auto answered = [&] { return Text::Contains(Business().WorkNotice(), reason); };
    // A notice left over from an earlier refusal with the same words would end the loop before any
    // request was sent.
    CheckQuietly(!answered(), "STALE_NOTICE " + reason);
    const double end = Clock::Real() + AnswerSeconds;
    while (!answered()) {
        CheckQuietly(Clock::Real() < end,
                     fmt::format("NOT_REFUSED {} / {}", reason, Business().WorkNotice()));
        co_await WhenWorkIsFree(request);
        co_await Seconds(seconds);
    }
    co_await Until([this] { return ExchangeIdle(); });
}

Routine ExchangeScenario::Claim(int64_t balance, std::string label)
{
    // The condition copies the balance, because it is still in use after this function has
    // returned its routine.
    return Granted(
        Ask("claim"), [this, balance] { return Balance() == balance; }, std::move(label));
}

Routine ExchangeScenario::PickUp(int job, std::string label)
{
    co_await Travel(WorkRoutes::Pickup(job));
    co_await Until([this] { return Contract().IsPicked(); }, label);
}

Routine ExchangeScenario::WalkDelivery()
{
    const Vec3 shop = WorkRoutes::Destination(0);
    // Goes out to the pavement level with the warehouse, along it to the shop's z, and then across
    // to the shop, instead of straight through what lies between.
    co_await WalkTo({PavementX, shop.y, WorkRoutes::Pickup(0).z});
    co_await WalkTo({PavementX, shop.y, shop.z});
    co_await WalkTo(shop);
}

Routine ExchangeScenario::UntilDelivered(std::string label, double seconds)
{
    // The credit is what tells a delivery from a contract that merely ended.
    return Until([this] { return !HasContract() && !Board().credits.empty() && ExchangeIdle(); },
                 std::move(label), seconds);
}

Routine ExchangeScenario::BoardShot(std::string name)
{
    hud->OpenWork();
    co_await Seconds(0.8);
    CheckCaptionsFit(hud->WorkView(), "BUTTON_FITS");
    co_await Picture(name, 0, 1);
    hud->CloseWork();
}

} // namespace Zolvan
