/*
 * Carries a work scenario from process start to a loaded work board, then hands over to the
 * derived class's Scenario. The styles for travel, walking and pictures are set first and shared
 * by the later steps. The remaining methods are building blocks for scenarios: waits on the
 * server, walks, pictures and text checks.
 */
#include "scenarios/work/WorkSmokeTest.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {

Routine WorkSmokeTest::Script()
{
    travel = {.readyLabel = "CHUNKS_READY", .seconds = 50, .settleSeconds = 0.8, .closesHud = true};
    walk = {.speed = 4,
            .tolerance = 1,
            .seconds = 70,
            .lowestHeight = -0.1f,
            .blockedFormat = "WALK_BLOCKED {} target {}",
            .fallFormat = "WALK_LEFT_GROUND {}"};
    shot = {.inCaptureFolder = true, .line = CaptureLine::None};

    Check(Silent(), "SILENT_PROCESS");
    // A returning player joins as a client too; only the host role differs here.
    Press(Hosts() ? "HostButton" : "ClientButton");
    co_await EnterWorld("AUTHENTICATED", 120);
    co_await Seconds(0.7);
    co_await CloseOnboarding();
    // Business reads the player, so this wait can come only after the world is entered.
    co_await Until([this] { return Business().WorkReady(); }, "BOARD_LOADED");
    co_await Scenario();
}

std::string WorkSmokeTest::TimeoutDetail() const
{
    // The timeout may strike before there is a player, and then the detail after the slash is
    // empty.
    return " / " + (player ? Business().WorkNotice() : "");
}

NetworkBusiness& WorkSmokeTest::Business() const
{
    return player->Require<NetworkBusiness>();
}

NetworkProgression& WorkSmokeTest::Progress() const
{
    return player->Require<NetworkProgression>();
}

void WorkSmokeTest::Announce(std::string_view marker)
{
    Log::Info("ZOLVAN_{}", marker);
}

Routine WorkSmokeTest::UntilSaved(std::string label, double seconds)
{
    return Until([this] { return network->Require<CharacterPersistence>().PendingCount() == 0; },
                 std::move(label), seconds);
}

Routine WorkSmokeTest::LetServerAct()
{
    // The fixed pause comes first, because a request just sent might not yet show as busy.
    co_await AwaitSilentRefusal(0.5);
    co_await Until([this] { return !Business().WorkBusy(); });
}

Routine WorkSmokeTest::WalkTo(Vec3 goal)
{
    co_await Walk(goal);
    // Reached once the walk has finished, so it records the arrival as a passed check.
    Check(true, "PHYSICAL_ROUTE_WALKED");
}

Routine WorkSmokeTest::Picture(std::string name, double leadSeconds, double settleSeconds)
{
    // A copy is changed, which leaves the shared style as it was for later shots.
    ShotStyle style = shot;
    style.leadSeconds = leadSeconds;
    style.settleSeconds = settleSeconds;
    return Shot(std::move(name), style);
}

Routine WorkSmokeTest::PresentationShot(std::string name, Vec3 eye, Vec3 target)
{
    // Held in a variable until the routine ends, so the framing lasts through the picture and both
    // waits.
    const OnExit framed = Frame(eye, target);
    co_await Picture(name, 0.25, 0.4);
}

void WorkSmokeTest::CheckTexts(UiKit::Node view, const std::function<bool(const UiText&)>& fits,
                               const std::function<std::string(const UiText&)>& label)
{
    const auto texts = ShownTexts(view);
    // Without this an empty view would pass, as the loop would check nothing.
    CheckQuietly(!texts.empty(), "NO_TEXT_SHOWN");
    for (const Ref<UiText>& text : texts)
        Check(fits(*text), label(*text));
}

void WorkSmokeTest::CheckCaptionsFit(UiKit::Node view, std::string_view label)
{
    constexpr float Tolerance = 0.1f;
    for (const Ref<UiButton>& button : ShownButtons(view))
        if (const auto caption = button->Object().GetInChildren<UiText>())
            Check(FitsBothWays(*caption, Tolerance), label);
}

} // namespace Zolvan
