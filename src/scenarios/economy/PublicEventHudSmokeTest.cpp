/*
 * Follows the quiz from request to payment on the HUD's event card, after checking the card's
 * progress and time arithmetic offline. Each online step sends a request or a click and then waits
 * for the run, the balance or the card to show its effect. The first run is cancelled and the
 * second is won, so the retry is covered as well. A second join with the same fixture then shows
 * that the reward was kept and that the old result does not reappear.
 */
#include "engine/core/Text.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/panels/city/CityEventPresentation.h"
#include "scenarios/economy/PublicResidentSmokeTest.h"

namespace Zolvan {
namespace {

constexpr const char* Fixture = "event-hud-fixture.json";
constexpr int Quiz = CityEventCalendar::Quiz;
/// A run's kind is its event's plus 1.
constexpr int NoRun = 0;
// The offset leaves 0 free to mean that nothing is running.
constexpr int QuizRun = Quiz + 1;
constexpr int RaceRun = CityEventCalendar::Race + 1;
constexpr int RunKinds = 4;
constexpr int64_t Prize = 50'000;

/// The daily quiz through the HUD's event card: started, cancelled, won, and paid only once.
class PublicEventHudSmokeTest final : public PublicResidentSmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("event-hud-{}.png", 1);
        Check(Silent(), "SILENT");
        CheckRules();

        co_await JoinPublicGame(Fixture);
        co_await CreateCharacter("Житель Событий");
        co_await Seconds(2);
        hud->Close();
        Check(!hud->EventCompassVisible(), "NO_FAKE_RESULT_ON_JOIN");

        co_await Start();
        co_await Cancel();
        // Worked out once, before the answers, and compared again after the reconnect, so a second
        // payment would break the later check.
        const int64_t rewarded = Balance() + Prize;
        co_await AnswerEverything();
        co_await UntilAnswered([&] { return Progress().EventPaid(Quiz) && Balance() == rewarded; },
                               "SERVER_REWARD");
        co_await WatchResult();

        co_await Leave(8);
        co_await JoinPublicGame(Fixture);
        Check(Progress().EventPaid(Quiz) && !hud->EventCompassVisible(), "RECONNECT_NO_REPLAY");
        Check(Balance() == rewarded, "PERSISTED_REWARD_ONCE");
        co_await Leave(2);
    }

    void CheckRules()
    {
        using namespace CityEventPresentation;
        for (int kind = 1; kind <= RunKinds; ++kind) {
            // A race counts the marker that it heads for, so it is one step ahead.
            const bool race = kind == RaceRun;
            CityEventRun run{.kind = kind, .step = race ? 1 : 0, .until = 100};
            Check(Completed(run) == 0, fmt::format("INITIAL_PROGRESS_{}", kind));
            // A race at step 4 has passed 4 - 1 = 3 markers, while the other kinds count their
            // steps directly up to the total.
            run.step = race ? 4 : Total(kind);
            Check(Completed(run) == (race ? 3 : Total(kind)), fmt::format("PROGRESS_{}", kind));
            // The run ends at 100, so at 101 the plain difference would be -1, which has to be
            // held at zero.
            Check(Remaining(run, 101) == 0, fmt::format("NO_NEGATIVE_TIME_{}", kind));
        }
        Check(CityEventPresentation::Clock(180) == "03:00", "CLOCK_FORMAT");
        // A step past the end of the route must give no target instead of reading beyond the last
        // marker.
        Check(!RaceTarget({.kind = RaceRun, .step = 5}), "NO_FINISHED_ROUTE_INDEX");
    }

    Routine Start()
    {
        Progress().RequestEvent(Quiz);
        co_await UntilAnswered(
            [this] { return EventRun().kind == QuizRun && hud->EventCompassVisible(); },
            "QUIZ_CARD_VISIBLE");
        Check(CardSays("Вопрос 1 / 5"), "QUESTION_PROGRESS");
        Check(!hud->WorkCompassVisible(), "NO_OVERLAPPING_CARDS");
        co_await Shot("active");

        Card().Click();
        // Gives the HUD a frame to react to the click before its state is read.
        co_await NextFrame();
        // The card gives way to the open quiz panel, which is why later steps close the panel
        // before they look for the card.
        Check(hud->EventsOpen() && !hud->EventCompassVisible(), "TAP_OPENS_QUIZ");
        hud->Close();
    }

    Routine Cancel()
    {
        Progress().RequestCancelEvent();
        // The card outlives the run here: the kind is already back to none while the notice stays
        // up until it is dismissed.
        co_await UntilAnswered([this] { return EventRun().kind == NoRun && CardSays("отменено"); },
                               "CANCEL_NOTICE");
        co_await Shot("cancel");
        ClickShown(Card(), "×");
        co_await NextFrame();
        Check(!hud->EventCompassVisible(), "DISMISS_RESULT");
    }

    Routine AnswerEverything()
    {
        Progress().RequestEvent(Quiz);
        // A cancelled quiz must not count as used up, so the same event has to start again.
        co_await UntilAnswered([this] { return EventRun().kind == QuizRun; }, "RETRY_AFTER_CANCEL");
        hud->OpenEvents();
        for (int step = 0; step < CityQuiz::RoundLength; ++step) {
            // The question depends on the run's day and the step, so the day is read from the run
            // and not from the local clock.
            const int answer = CityQuiz::Question(EventRun().day, step).correct;
            Click(hud->EventsView(), fmt::format("QuizAnswer{}", answer));
            // The last answer can end the run instead of moving it to another step, so a finished
            // run also counts as answered.
            co_await UntilAnswered(
                [&] { return EventRun().kind == NoRun || EventRun().step == step + 1; },
                fmt::format("ANSWER_{}", step));
            // The page takes an answer only once it shows the question.
            co_await Seconds(0.4);
        }
    }

    Routine WatchResult()
    {
        hud->Close();
        co_await UntilAnswered([this] { return hud->EventCompassVisible() && CardSays("500"); },
                               "COMPLETION_NOTICE");
        co_await Shot("result");
        // The result is left alone this time, to show that it goes away without being dismissed.
        co_await Seconds(15);
        Check(!hud->EventCompassVisible(), "RESULT_EXPIRES");
    }

    // Not a coroutine itself: it hands back the routine that Until makes, with the shared time
    // limit, so the caller has to await it.
    Routine UntilAnswered(Condition effect, std::string label)
    {
        return Until(std::move(effect), std::move(label), AnswerSeconds);
    }

    NetworkProgression& Progress() const { return Own<NetworkProgression>(); }
    const CityEventRun& EventRun() const { return Progress().EventRun(); }
    // Looked up on each use, so the test keeps no reference to the button from one frame to the
    // next.
    UiButton& Card() const { return NamedBelow<UiButton>(hud, "EventCompass"); }
    bool CardSays(std::string_view part) const
    {
        return Text::Contains(hud->EventCompassCaption(), part);
    }
};

// Registration happens during static initialisation, and the flag names this scenario.
const bool registered =
    SmokeRegistry::Add<PublicEventHudSmokeTest>({.flag = "-zolvan-public-event-hud",
                                                 .modeWord = ModeWord::None,
                                                 .objectName = "PublicEventHudSmoke",
                                                 .word = "EVENTHUD",
                                                 .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
