/*
 * Runs the event calendar through a fixed weekend by setting the event clocks by hand. For the
 * quiz, the host moves the client's clock past the first question and checks the payment, while
 * the client answers the rest; both follow progress through the kind, step and serial of the event
 * run. In "calendarhost" the host then goes through race, boxing and football, setting the day for
 * each. Afterwards a returning client shows that the saved reward still blocks a second payment.
 */
#include "engine/core/DateTime.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/session/player/NetworkWallet.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/progress/SportScenario.h"

namespace Zolvan {
namespace {

using namespace CityEventCalendar;

/// 15:00 in Moscow on Friday, 25 September 2026, and the number of that day.
constexpr int64_t CalendarFriday = 1'790'337'600;
// The moment above is 20,721.5 days after the start of 1970, so this number is one more than the
// count of whole days.
constexpr int Friday = 20'722;
constexpr int Saturday = Friday + 1;
constexpr int Sunday = Friday + 2;

/// That Friday's questions in the catalogue, and their correct answers.
constexpr int QuestionIds[] = {15, 39, 25, 44, 18};
constexpr int Answers[] = {1, 0, 0, 0, 2};
// Steps count from 0 to this one, and both arrays above need an entry for each of them.
constexpr int LastQuestion = CityQuiz::RoundLength - 1;
/// For three correct answers: the first question runs out and the last is answered wrongly.
constexpr int64_t QuizReward = 30'000;

constexpr int NoRun = 0;
// A run stores its event's number plus one, which leaves 0 free to mean that no run is open.
constexpr int QuizRun = Quiz + 1;
constexpr int SundayCourt = 3;

/// A client plays the quiz of a fixed Friday and cannot be paid for it twice. In "calendarhost" the
/// host then wins the three sport events of that weekend.
class CalendarEventsScenario final : public SportScenario {
    Routine Scenario() override
    {
        if (Hosts()) {
            co_await JudgeQuiz();
            if (mode == "calendarhost")
                co_await CalendarSports();
            co_await AwaitReturn();
        } else if (role == Role::Returning) {
            co_await CheckRestored();
        } else {
            co_await PlayQuiz();
        }
        co_await Leave(2);
    }

    // The quiz

    Routine JudgeQuiz()
    {
        SetDay(Friday);
        Check(!Enrol(Boxing) && !Enrol(Football), "WRONG_WEEKDAY_REJECTED");
        // Friday is the right day for the race, so here it is the missing car that must lead to
        // the refusal.
        Check(!Enrol(Race), "RACE_REQUIRES_CAR_AT_START");
        Announce("CALENDAR_HOST_READY");
        co_await AwaitPlayers(2, "CALENDAR_CLIENT_JOIN", 160);

        const Ref<NetworkProgression> remote = RemotePlayer()->Get<NetworkProgression>();
        // This is the clock of the client's progression, set on the host; the client waits for it
        // before it opens the calendar.
        remote->DevelopmentEventClock(CalendarFriday);
        co_await Until([&] { return remote->EventRun().kind == QuizRun; }, "SERVER_SEES_QUIZ");
        // Kept so that the late answer names the current run and can be refused only for its step.
        const int serial = remote->EventRun().serial;
        // The client sends nothing for the first question, so after 21 s it has run out and the
        // run stands at step 1.
        remote->DevelopmentEventClock(CalendarFriday + 21);
        co_await Until([&] { return remote->EventRun().step == 1; }, "SERVER_QUIZ_TIMEOUT");
        // Offers the correct answer to step 0 while the run is at step 1. If it were taken, there
        // would be a fourth correct answer, beyond the three that QuizReward pays for.
        Check(!remote->AnswerQuizOnServer(serial, 0, CityQuiz::Question(Friday, 0).correct),
              "LATE_ANSWER_REJECTED");

        // The reward field holds the day that was paid for, not a flag, so a payment for another
        // Friday would not end this wait.
        co_await Until([&] { return remote->EventRewards().quiz == Friday; }, "SERVER_QUIZ_REWARD",
                       70);
        // The comparison is exact, so the client's wallet has to start empty.
        Check(remote->Require<NetworkWallet>().BalanceKopeks() == QuizReward,
              "QUIZ_EXACT_SCORE_REWARD");
        co_await AwaitPlayers(1, "QUIZ_CLIENT_LEFT", 50);
    }

    Routine AwaitReturn()
    {
        // The save must be written before the client is told to return, because the returning
        // client checks what was restored from it.
        co_await UntilSaved("CALENDAR_SAVES_FLUSHED", 60);
        Announce("CALENDAR_RECONNECT_READY");
        co_await AwaitPlayers(2, "CALENDAR_RECONNECT", 140);
        // The new connection needs its clock set again; the returning client does nothing until it
        // sees that Friday.
        RemotePlayer()->Require<NetworkProgression>().DevelopmentEventClock(CalendarFriday);
        co_await AwaitPlayers(1, "CALENDAR_RECONNECT_DONE", 60);
    }

    Routine PlayQuiz()
    {
        // Before playing, compares this process's round with the fixed tables: step 0, for
        // example, must be catalogue question 15 with answer 1.
        for (int step = 0; step <= LastQuestion; ++step) {
            const QuizQuestion question = CityQuiz::Question(Friday, step);
            Check(question.text == CityQuiz::CatalogQuestion(QuestionIds[step]).text &&
                      question.correct == Answers[step],
                  fmt::format("QUIZ_SHARED_VECTOR_{}", step));
        }
        co_await UntilFriday("SERVER_CALENDAR_CLOCK");
        hud->OpenEvents();
        co_await CalendarUi("calendar");

        Progress().RequestEvent(Quiz);
        co_await Until([this] { return Entry().kind == QuizRun; }, "QUIZ_STARTED");
        // Nothing is sent for the first question; the client waits for the host to move the clock,
        // and then answers from step 1.
        co_await Until([this] { return Entry().step == 1; }, "CLIENT_SEES_TIMEOUT");
        Check(Entry().score == 0, "TIMEOUT_IS_WRONG_ANSWER");
        co_await CalendarUi("quiz");
        for (int step = 1; step <= LastQuestion; ++step)
            co_await Answer(step);

        co_await Until([this] { return QuizPaid(); }, "CLIENT_QUIZ_REWARD");
        // The run is already closed here, yet the notice must still explain the last question.
        Check(Text::Contains(Notice(), CityQuiz::Question(Friday, LastQuestion).explanation),
              "FINAL_ANSWER_EXPLANATION_KEPT");
        co_await CalendarUi("quiz-result");
        co_await ReplayInVain(0.6);
        Check(Entry().kind == NoRun, "DAILY_QUIZ_REWARD_LOCK");
        hud->CloseEvents();
        co_await Seconds(2);
    }

    /// Taps the answer twice, and sends it once more after it has been taken.
    Routine Answer(int step)
    {
        const bool last = step == LastQuestion;
        // The last answer is made wrong: the correct one is 2, and (2 + 1) % 3 gives 0. Steps 1 to
        // 3 are answered correctly, which makes the three that are paid.
        const int answer = last ? (Answers[step] + 1) % 3 : Answers[step];
        co_await Seconds(0.3);
        // A copy, since Entry() refers to live state and the repeat below needs the serial and
        // step as they were before the answer was taken.
        const CityEventRun shown = Entry();
        UiButton& chosen = ShownButton(hud->EventsView(), fmt::format("QuizAnswer{}", answer));
        chosen.Click();
        chosen.Click();
        const auto open = [](const UiButton& button) {
            return button.Name().starts_with("QuizAnswer") && button.interactable;
        };
        // No wait separates the taps from this check, so the client must lock the answers at once
        // and not when the server replies.
        Check(!Some(ShownButtons(hud->EventsView()), open),
              fmt::format("QUIZ_WAITS_FOR_SERVER_{}", step));

        // After the last question there is no next step; the run closes and its kind goes back to
        // NoRun.
        const auto taken = [&] { return last ? Entry().kind == NoRun : Entry().step == step + 1; };
        co_await Until(taken, fmt::format("QUIZ_ANSWER_{}", step));
        // Repeats the old serial and step. The state must stay as it was: after step 2 the run has
        // to remain at step 3 and not advance to 4.
        Progress().RequestQuizAnswer(shown.serial, shown.step, answer);
        co_await Seconds(0.3);
        Check(taken(), fmt::format("QUIZ_STALE_ANSWER_REJECTED_{}", step));
    }

    Routine CheckRestored()
    {
        co_await UntilFriday("RECONNECTED_SERVER_CLOCK");
        Check(QuizPaid(), "QUIZ_REWARD_PERSISTED");
        co_await ReplayInVain(0.7);
        // The refusal notice alone would not show that nothing was paid, so the open run and the
        // exact balance are checked too.
        Check(Entry().kind == NoRun && Balance() == QuizReward,
              "QUIZ_CANNOT_REPLAY_REWARD_AFTER_RECONNECT");
    }

    Routine ReplayInVain(double seconds)
    {
        Progress().RequestEvent(Quiz);
        // The refusal is recognized by part of its wording, so a change to that text must be made
        // here as well.
        co_await AwaitRefusal(seconds, [this] { return Text::Contains(Notice(), "уже получена"); });
    }

    Routine CalendarUi(std::string picture)
    {
        co_await Seconds(0.5);
        CheckTexts(
            hud->EventsView(), [](const UiText& text) { return TextFits(text, 0.5f); },
            [](const UiText& text) {
                // Line breaks become slashes to keep each label on one line.
                return "EVENT_TEXT_FITS " + Text::Replace(text.text, "\n", " / ");
            });
        co_await Picture(picture, 0, 0.5);
    }

    // The weekend

    Routine CalendarSports()
    {
        co_await FridayRace();
        co_await SaturdayBoxing();
        co_await SundayFootball();
        // Day 20,729 is a Friday again, and the race won on day 20,722 must not count as paid for
        // it.
        SetDay(Friday + 7);
        Check(Open(Race, Progress().EventDay()) && !Progress().EventPaid(Race),
              "NEXT_FRIDAY_AVAILABLE");
    }

    Routine FridayRace()
    {
        const Ref<NetworkVehicle> car = FreeOrdinaryCar();
        // The car is put down 0.4 m above the route's first point and then gets a second to
        // settle.
        const Vec3 start = NetworkProgression::EventRaceRoute.front() + Vec3::Up * 0.4f;
        car->Physics()->PlaceAtRest({start, Quat::FromYaw(180)});
        co_await Seconds(1);
        co_await Travel(car->Seat()->InteractionPosition());
        co_await EnterVehicle(
            car,
            {.promptLabel = {}, .seatedLabel = "RACE_DRIVER_ENTERED", .seconds = AnswerSeconds});
        Check(!KremlinPeaceZone::Contains(car->Position(), car->Physics()->PeaceRadius()),
              "RACE_OUTSIDE_PEACE_ZONE");
        // Enrolment runs before the label is built: the order in which function arguments are
        // evaluated is not fixed, and the label should show the notice that enrolment left.
        const bool started = Enrol(Race);
        Check(started, fmt::format("FRIDAY_RACE_STARTED {} car={}", Notice(), car->Position()));

        // Only the throttle is set, so the car has to get along the route without steering.
        HoldControls({.Throttle = 0.45f});
        // A failed run also ends the wait, by going back to NoRun, so that the next check can
        // report the notice and the car's position instead of a bare timeout.
        co_await Until([this] { return Rewards().race == Friday || Entry().kind == NoRun; },
                       "RACE_COMPLETES_OR_REPORTS_FAILURE", 90);
        Check(Rewards().race == Friday,
              fmt::format("RACE_COMPLETED_ON_PHYSICS_ROUTE {} car={}", Notice(), car->Position()));

        co_await StopVehicle(car, "RACE_BRAKED", 20, 1);
        co_await ExitVehicle(car, "RACE_EXIT", AnswerSeconds);
    }

    Routine SaturdayBoxing()
    {
        SetDay(Saturday);
        const int gym = Gyms().at(0);
        co_await EnterVenue(gym, "EVENT_ENTER_GYM");
        Check(Enrol(Boxing), "SATURDAY_BOXING_ENROLLED");
        // A gym other than the one enrolled at must leave the count at 0.
        Progress().EventBoxingCompleted(-1);
        Check(Entry().step == 0, "OTHER_GYM_DOES_NOT_COUNT");

        co_await Travel(NetworkProgression::BoxingSpot(Venue(gym)));
        co_await Seconds(1);
        Check(Progress().AtBoxingBag(), fmt::format("EVENT_AT_BOXING_BAG {}", player->Position()));
        Progress().RequestBoxing();
        co_await Until([this] { return Progress().BoxingTraining(); }, "EVENT_BOXING_STARTED");
        co_await Until([this] { return !Progress().Training() && Entry().step == 1; },
                       "ACTUAL_BOXING_ROUND_COUNTS");

        // One round was really trained, and these two reports complete the three. The gym is
        // passed as its index plus one.
        Progress().EventBoxingCompleted(gym + 1);
        Progress().EventBoxingCompleted(gym + 1);
        Check(Rewards().boxing == Saturday, "THREE_BOXING_ROUNDS_REWARDED");
        Check(!Enrol(Boxing), "BOXING_WEEKLY_REWARD_LOCK");
        co_await LeaveVenue("EVENT_LEAVE_GYM");
    }

    Routine SundayFootball()
    {
        SetDay(Sunday);
        const Ref<NetworkSportCourt> court = NetworkSportCourt::Find(SundayCourt);
        Check(court, "SUNDAY_COURT_EXISTS");
        co_await Travel(court->Position() + Vec3::Left * 5);
        co_await Seconds(1);
        // Stored first for the same reason as in the race: the label must show the state after
        // enrolment.
        const bool enrolled = Enrol(Football);
        Check(enrolled,
              fmt::format("SUNDAY_FOOTBALL_ENROLLED {} pos={} inside={} canPlay={}", Notice(),
                          player->Position(), Life().Inside(), Text::Flag(Life().CanPlaySport())));
        Progress().EventFootballGoal(-1);
        Check(Entry().step == 0, "OTHER_COURT_DOES_NOT_COUNT");

        // The wait compares the court's home score with the loop counter, so the court must start
        // at 0 and each kick must score exactly once.
        for (int goal = 1; goal <= 3; ++goal) {
            court->DevelopmentPlaceBall(ShootingSpot(*court));
            co_await StandBehind(court->Ball());
            Life().KickSport(SundayCourt, false);
            co_await Until([&] { return court->Home() == goal; },
                           fmt::format("SUNDAY_REAL_GOAL_{}", goal));
            co_await Seconds(2.4);
        }
        Check(Rewards().football == Sunday, "THREE_GOALS_REWARDED");
        Check(!Enrol(Football), "FOOTBALL_WEEKLY_REWARD_LOCK");
    }

    void SetDay(int day)
    {
        // Whole days are added, so the hour stays at 15:00 in Moscow: Saturday is 1,790,337,600 +
        // 86,400 = 1,790,424,000.
        Progress().DevelopmentEventClock(CalendarFriday + (day - Friday) * DateTime::SecondsPerDay);
    }

    Routine UntilFriday(std::string label)
    {
        return Until([this] { return Progress().EventNow() == CalendarFriday; }, std::move(label));
    }

    bool Enrol(int kind) { return Progress().TryStartEventOnServer(kind); }
    bool QuizPaid() const { return Rewards().quiz == Friday && Balance() == QuizReward; }
    const CityEventRun& Entry() const { return Progress().EventRun(); }
    const CityEventRewards& Rewards() const { return Progress().EventRewards(); }
    std::string_view Notice() const { return Progress().EventNotice(); }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddCalendarEvents(SceneObject& object)
{
    return object.Add<CalendarEventsScenario>();
}

} // namespace Zolvan
