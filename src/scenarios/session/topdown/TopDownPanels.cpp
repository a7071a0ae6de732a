// The personal path and the quiz on a phone-sized screen.
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/session/topdown/TopDownQuarterSmokeTest.h"

namespace Zolvan {
namespace {

constexpr int64_t PerfectQuizReward = 50'000;

/// A round that server and client must compute alike: catalog index and correct answer.
constexpr int KnownDay = 20722;
// The position is the step within the round: for step 0 of day 20722 the question must be catalog
// entry 15 with answer 1 correct. QuizReview reads one entry per step, so the table must cover
// RoundLength.
constexpr std::pair<int, int> KnownRound[] = {{15, 1}, {39, 0}, {25, 0}, {44, 0}, {18, 2}};

} // namespace

// Nothing here may claim a reward: balance and claim count are read first and must be unchanged
// after the suggestion is pinned and the tabs are walked.
Routine TopDownQuarterSmokeTest::PersonalReview()
{
    const NetworkProgression& progression = Own<NetworkProgression>();
    co_await Until([this] { return hud->PersonalJourneyReady(); }, "PERSONAL_JOURNEY_READY", 15);
    const int64_t balance = Balance();
    const int claims = progression.PersonalClaims();
    // Drops a pin left from before, so that the tracked goal checked later comes from the click.
    hud->ClearPersonalGoal();
    hud->OpenDevelopment();
    co_await Seconds(0.4);

    const Ref<SceneObject> view = hud->DevelopmentView();
    // Computed separately from the screen, from the current claims and facts. It must be
    // non-negative and not ready yet, so an account whose suggested goal is already ready fails
    // here.
    const int expected = PersonalProgress::Suggest(claims, progression.PersonalFacts());
    Check(expected >= 0 && !progression.PersonalReady(expected), "FRESH_ACCOUNT_SUGGESTION");
    ClickShown(view, "SuggestedPersonalGoal");
    Check(hud->TrackedPersonalGoal() == expected, "MOBILE_SUGGESTION_PINNED");
    for (const char* group : std::array{"Город", "Карьера", "Бокс", "Тир"})
        co_await CheckGoalGroup(group);
    Check(hud->TrackedPersonalGoal() == expected, "TAB_SWITCH_DOES_NOT_CHANGE_PIN");
    Check(Balance() == balance && progression.PersonalClaims() == claims,
          "SUGGESTIONS_GRANT_NO_CURRENCY");

    // The loop above ended on another tab, so the first one is selected again before its next
    // action is used.
    ClickShown(view, "Город");
    ClickShown(view, "PersonalNextAction");
    Check(view->Find("Skills")->ActiveSelf(), "SUGGESTION_LEADS_TO_TRAINING_SCREEN");
    hud->CloseDevelopment();
    co_await Until([this] { return hud->PersonalGoalVisible(); }, "SUGGESTED_GOAL_VISIBLE_IN_WORLD",
                   15);
    Check(!player->ModalOpen(), "PERSONAL_RETURNS_CONTROL");
    co_await Shot("personal-goal");
    // Clearing the pin must also remove its preference key, or the test would leave a goal behind
    // for the next session.
    hud->ClearPersonalGoal();
    Check(!Preferences::Has(hud->PersonalGoalPreferenceKey()), "PERSONAL_TEST_PIN_CLEANED");
}

Routine TopDownQuarterSmokeTest::CheckGoalGroup(std::string group)
{
    const Ref<SceneObject> view = hud->DevelopmentView();
    ClickShown(view, group);
    co_await Seconds(0.3);
    for (const Ref<UiText>& text : ShownTexts(view))
        Check(TextFits(*text), "PERSONAL_TEXT_FITS_" + group + "_" + text->Name());

    const auto buttons = ShownButtons(view);
    for (size_t i = 0; i < buttons.size(); ++i) {
        Check(OnScreen(buttons[i]), fmt::format("PERSONAL_BUTTON_ON_SCREEN_{}", i));
        for (size_t j = i + 1; j < buttons.size(); ++j)
            Check(!ScreenRect(buttons[i]).Overlaps(ScreenRect(buttons[j])),
                  fmt::format("PERSONAL_BUTTONS_SEPARATE_{}_{}", i, j));
    }
    if (group == "Город")
        co_await Shot("personal-path");
}

Routine TopDownQuarterSmokeTest::QuizReview()
{
    NetworkProgression& progression = Own<NetworkProgression>();
    const int64_t balance = Balance();
    const int day = progression.EventDay();
    // Equality makes this fail on a second payment too: from 10,000 only 60,000 passes, not
    // 110,000.
    const auto paidOnce = [&] { return Balance() == balance + PerfectQuizReward; };
    for (int step = 0; step < CityQuiz::RoundLength; ++step) {
        const QuizQuestion asked = CityQuiz::Question(KnownDay, step);
        Check(asked.text == CityQuiz::CatalogQuestion(KnownRound[step].first).text &&
                  asked.correct == KnownRound[step].second,
              fmt::format("QUIZ_DAILY_SHARED_VECTOR_{}", step));
    }

    hud->OpenEvents();
    const Ref<SceneObject> view = hud->EventsView();
    ClickShown(view, "Участвовать");
    co_await Until([&] { return progression.EventRun().kind == 1; }, "QUIZ_ACCEPTED_BY_SERVER", 15);
    co_await Seconds(0.4);

    const Ref<SceneObject> quiz = view->Find("Quiz");
    const std::string first =
        CityQuiz::Question(progression.EventRun().day, progression.EventRun().step).text;
    // Searches by contained text rather than equality, since the label may carry the topic above
    // the question.
    const Ref<UiText> question = Single(Where(
        ShownTexts(quiz), [&](const UiText& text) { return Text::Contains(text.text, first); }));
    auto answers = quiz->GetAllInChildren<UiButton>();
    // Sorted by name so that the position is the answer number, which CheckQuizTextsFit and
    // AnswerQuestion use as an index.
    std::ranges::sort(answers, {}, [](const Ref<UiButton>& answer) { return answer->Name(); });
    CheckQuizTextsFit(*question, answers);
    Check(OnScreen(view), "QUIZ_FITS_MOBILE_SCREEN");
    co_await Shot("quiz");

    // A question lasts 20 s, which the picture may have taken, so the quiz starts anew.
    progression.RequestCancelEvent();
    // The join button must be back before it can be clicked for the second run.
    co_await Until([&] { return ShowsText(view, "Участвовать"); });
    ClickShown(view, "Участвовать");
    co_await Until([&] { return progression.EventRun().kind == 1; });

    std::string lastExplanation;
    for (int index = 0; index < CityQuiz::RoundLength; ++index)
        lastExplanation = co_await AnswerQuestion(index, question, answers);
    co_await Until([&] { return progression.EventPaid(CityEventCalendar::Quiz) && paidOnce(); },
                   "QUIZ_FIVE_CORRECT_SERVER_PAYMENT", 15);
    // No further question follows the last answer, so its explanation has to survive in the notice
    // after the run has ended.
    Check(Text::Contains(progression.EventNotice(), "5/5") &&
              Text::Contains(progression.EventNotice(), lastExplanation),
          "QUIZ_LAST_EXPLANATION_PRESERVED");
    CheckTextsFit(view, "QUIZ_RESULT_TEXT_FITS");
    co_await Shot("quiz-result");

    progression.RequestEvent(CityEventCalendar::Quiz);
    co_await Seconds(0.8);
    Check(progression.EventRun().kind == 0 && paidOnce() && progression.EventRewards().quiz == day,
          "QUIZ_DAILY_REWARD_NOT_REPEATED");
    hud->CloseEvents();
    Check(!player->ModalOpen(), "QUIZ_RETURNS_CONTROL");
}

void TopDownQuarterSmokeTest::CheckQuizTextsFit(UiText& question,
                                                const std::vector<Ref<UiButton>>& answers)
{
    // Puts the text into the live label, measures it and restores the old one. There is no await
    // in this function, so the script does not yield a frame with a trial text on screen.
    const auto wouldFit = [](UiText& label, std::string text) {
        const std::string shown = std::exchange(label.text, std::move(text));
        const bool fits = TextFits(label);
        label.text = shown;
        return fits;
    };
    for (int id = 0; id < CityQuiz::Count; ++id) {
        const QuizQuestion& entry = CityQuiz::CatalogQuestion(id);
        Check(wouldFit(question, entry.topic + "\n" + entry.text),
              fmt::format("QUIZ_QUESTION_FITS_{}", id));
        for (int answer = 0; answer < 3; ++answer)
            Check(wouldFit(answers.at(answer)->Caption(), entry.Answer(answer)),
                  fmt::format("QUIZ_ANSWER_FITS_{}_{}", id, answer));
    }
}

// Returns the explanation of the question answered; the caller keeps the last one for the final
// notice.
Task<std::string> TopDownQuarterSmokeTest::AnswerQuestion(int index, Ref<UiText> question,
                                                          std::vector<Ref<UiButton>> answers)
{
    NetworkProgression& progression = Own<NetworkProgression>();
    co_await Seconds(0.4);
    // Copied before the click, since the serial and step are sent again after the server has moved
    // on.
    const CityEventRun shown = progression.EventRun();
    const QuizQuestion asked = CityQuiz::Question(shown.day, shown.step);
    Check(Text::Contains(question->text, asked.text),
          fmt::format("QUIZ_SHOWS_SERVER_QUESTION_{}", index));

    // The second click imitates a double tap: the first must already have disabled every answer.
    answers.at(asked.correct)->Click();
    answers.at(asked.correct)->Click();
    Check(Where(answers, [](const UiButton& answer) { return answer.interactable; }).empty(),
          fmt::format("QUIZ_DOUBLE_TAP_BLOCKED_{}", index));

    const bool last = index == CityQuiz::RoundLength - 1;
    // Steps count from 0, so answering index 1 leads to step 2; the last answer ends the run
    // instead.
    const auto advanced = [&] {
        return last ? progression.EventRun().kind == 0 : progression.EventRun().step == index + 1;
    };
    co_await Until(advanced, fmt::format("QUIZ_SERVER_ADVANCES_{}", index), 15);
    // Sends the old step again. After index 1 the step must stay 2; a server that accepted the
    // repeat would move to 3 and fail the check.
    progression.RequestQuizAnswer(shown.serial, shown.step, asked.correct);
    co_await Seconds(0.3);
    Check(advanced(), fmt::format("QUIZ_STALE_STEP_REJECTED_{}", index));
    co_return asked.explanation;
}

} // namespace Zolvan
