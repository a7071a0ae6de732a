/*
 * Shows the calendar of city events and swaps it for the quiz while the player's run is a quiz.
 * Refresh reads the run from the progression component and activates one of two overlapping boxes.
 * Joining, cancelling and answering are sent as requests, and their outcome shows when a later
 * Refresh reads the run again. The selected kind is shared by the tabs, the joining and the
 * routing, while the ids of the shown and answered questions guard against stale or repeated
 * answers.
 */
#include "hud/panels/city/EventsPanel.h"

#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/economy/lifestyle/CityVenue.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/environment/MoscowTime.h"
#include "hud/cards/PlaceRouter.h"
#include "hud/markers/EventRaceMarker.h"
#include "hud/panels/city/CityEventPresentation.h"

namespace Zolvan {
namespace {

namespace Calendar = CityEventCalendar;
namespace Presentation = CityEventPresentation;

constexpr Vec2 PanelSize{1000, 940};

struct EventTexts {
    const char* tab;
    const char* description; ///< A format for the rewards of one success and of the most.
};

// Indexed by event kind. The quiz format has two placeholders and the others one; RefreshCalendar
// supplies both values to each.
constexpr EventTexts Events[Calendar::KindCount] = {
    {"Квиз · ежедневно",
     "5 из 48 вопросов · 20 секунд на ответ\n{} игровых ₽ за верный ответ · до {} ₽"},
    {"Гонки · ПТ",
     "Заезд на время · 4 отметки · 3 минуты\nАвтомобиль · высота до 6 м · награда {} ₽"},
    {"Бокс · СБ",
     "3 завершённых занятия у груши за 15 минут\nПерерывы между раундами сохраняются · {} ₽"},
    {"Футбол · ВС", "3 гола в одной футбольной коробке за 15 минут\nУдар — G, пас — V или экранные "
                    "кнопки · {} ₽"},
};

bool IsQuiz(const CityEventRun& run)
{
    // A run stores its kind plus one, leaving 0 for no run, while the calendar counts kinds from
    // 0.
    return run.kind == Calendar::Quiz + 1;
}

} // namespace

EventsPanel::EventsPanel(CompactCityHud& hud)
    : HudPanel(hud), progression(Own<NetworkProgression>()),
      raceTarget(CreateWorldObject("EventDestination"))
{
    AddMenuShortcut("События", [this] { Open(); });
    // One target object serves the whole race; TrackEvent moves it to the mark that is wanted.
    raceTarget->Add<EventRaceMarker>().Initialize(Player());

    SceneObject& card = BuildWindow("CityEvents", PanelSize);
    UiKit::Title(card, "СОБЫТИЯ / ГОРОД 407", {0, 417}, {900, 55}, 30);
    date = UiKit::Label(card, {}, {0, 355}, {900, 50}, 20);
    date->color = UiTheme::Muted;
    BuildCalendar();
    BuildQuiz();
    footer = UiKit::Label(card, {}, {0, -270}, {900, 132}, 21);
    cancel = UiKit::Button(card, "Отменить участие", {0, -366}, {500, 54},
                           [this] { progression->RequestCancelEvent(); });
    UiKit::Button(card, "Закрыть", {0, -431}, {320, 54}, [this] { Close(); });
}

void EventsPanel::BuildCalendar()
{
    // Same size and centre as the quiz box, so the two must not be active together; Refresh sees
    // to that.
    calendar = UiKit::Box(View(), "Calendar", {}, PanelSize).Object();
    for (int kind = 0; kind < Calendar::KindCount; ++kind) {
        // Refreshes at once so that the texts and buttons follow the new tab without waiting. The
        // kind is captured by value because the handler outlives the loop.
        const auto select = [this, kind] {
            selected = kind;
            Refresh();
        };
        // Subtracting 1.5 centres four tabs, at x = -345, -115, 115 and 345.
        kinds.emplace_back(UiKit::Button(calendar, Events[kind].tab, {(kind - 1.5) * 230, 282},
                                         {219, 60}, select, Anchor::Center, 19));
    }
    UiKit::Inset(calendar, "Event", {0, 169}, {910, 138});
    description = UiKit::Label(calendar, {}, {0, 169}, {900, 138}, 23);
    join = UiKit::Button(calendar, "Участвовать", {-230, 54}, {440, 60}, [this] { Join(); });
    UiKit::Select(*join, true);
    route =
        UiKit::Button(calendar, "Показать место", {230, 54}, {440, 60}, [this] { TrackEvent(); });
    status = UiKit::Label(calendar, {}, {0, -61}, {900, 130}, 22);
}

void EventsPanel::BuildQuiz()
{
    quiz = UiKit::Box(View(), "Quiz", {}, PanelSize).Object();
    UiKit::Inset(quiz, "Question", {0, 227}, {920, 148});
    question = UiKit::Label(quiz, {}, {0, 227}, {900, 140}, 27);
    timer = UiKit::Label(quiz, {}, {0, 115}, {900, 44}, 21);
    timer->color = UiTheme::Gold;
    // Three answers, 91 apart, at y = 32, -59 and -150.
    for (int i = 0; i < int(answers.size()); ++i)
        answers[i] = UiKit::Button(quiz, fmt::format("QuizAnswer{}", i), {0, 32 - 91 * i},
                                   {900, 72}, [this, i] { SubmitAnswer(i); });
}

void EventsPanel::OnOpened()
{
    // Opens on the tab of the running event, so a stored kind of 2 selects tab 1. With no run, the
    // last selection stays.
    if (const int runKind = progression->EventRun().kind; runKind != 0)
        selected = runKind - 1;
}

void EventsPanel::Refresh()
{
    const DateTime now = MoscowTime::FromUnix(double(progression->EventNow()));
    date->text =
        fmt::format("{} · {:02}:{:02} МСК / реальное время", now.DateText(), now.hour, now.minute);
    footer->text = progression->EventNotice();
    cancel->interactable = progression->EventRun().kind != 0;

    const bool quizzing = IsQuiz(progression->EventRun());
    quiz->SetActive(quizzing);
    calendar->SetActive(!quizzing);
    if (quizzing)
        RefreshQuiz();
    else
        RefreshCalendar();
}

void EventsPanel::RefreshCalendar()
{
    // Forgets the question ids when the quiz is not on view, so MayAnswer stays false until
    // RefreshQuiz records a question again.
    shown = answered = std::nullopt;
    const bool open = Calendar::Open(selected, progression->EventDay());
    const bool paid = progression->EventPaid(selected);

    for (int kind = 0; kind < Calendar::KindCount; ++kind)
        UiKit::Select(*kinds[kind], kind == selected);
    // The format is picked at run time, so fmt cannot check it during compilation. It ignores
    // surplus arguments, which lets the formats with one placeholder show just the first reward.
    description->text = fmt::format("{}\n{}", Calendar::Title(selected),
                                    fmt::format(fmt::runtime(Events[selected].description),
                                                Calendar::Reward(selected, 1),
                                                Calendar::Reward(selected, CityQuiz::RoundLength)));
    // The quiz counts as done after any score, and none correct earns nothing.
    const char* done = selected == Calendar::Quiz ? "Квиз пройден" : "Награда получена";
    // A paid event is named as done even while its day is still open.
    join->SetCaption(paid ? done : (open ? "Участвовать" : "Ожидаем день события"));
    // A run of any kind blocks joining, so a second event cannot be asked for until the first
    // ends.
    join->interactable = progression->EventRun().kind == 0 && open && !paid;
    // The quiz is played in this window and has no place to show.
    route->interactable = selected != Calendar::Quiz;
    status->text = CalendarStatus();
}

std::string EventsPanel::CalendarStatus() const
{
    // A running event takes over the status whichever tab is selected, so the text names the run's
    // kind and not the selected one.
    if (const CityEventRun& run = progression->EventRun(); run.kind != 0)
        return fmt::format(
            "Вы участвуете: {}\n{} · {}", Calendar::Title(run.kind - 1), Presentation::Step(run),
            Presentation::Clock(Presentation::Remaining(run, progression->EventNow())));

    const int today = progression->EventDay();
    // After a reward the search starts a day later: paid on day 100, it starts from day 101, so
    // today is not offered again.
    const int next = Calendar::Next(selected, progression->EventPaid(selected) ? today + 1 : today);
    if (next == today)
        return "Открыто до 24:00 МСК. Участвовать можно без ожидания соперника.\nВход бесплатный · "
               "одна награда за день события.";
    return "Следующее участие: " + Calendar::Date(next) +
           " с 00:00 МСК.\nОбычные тренировки и футбол доступны в любой день.";
}

void EventsPanel::RefreshQuiz()
{
    const CityEventRun& run = progression->EventRun();
    const QuizQuestion asked = CityQuiz::Question(run.day, run.step);
    // Must come before the loop below, since MayAnswer compares the shown id with the current one
    // and would keep the buttons off for a new step.
    shown = CurrentQuestion();
    question->text = asked.topic + "\n" + asked.text;
    // Steps count from 0, so step 0 is shown as question 1.
    timer->text = fmt::format("Вопрос {}/5 · верно {} · осталось {} с", run.step + 1, run.score,
                              Presentation::Remaining(run, progression->EventNow()));
    for (int i = 0; i < int(answers.size()); ++i) {
        answers[i]->SetCaption(asked.Answer(i));
        answers[i]->interactable = MayAnswer();
    }
}

EventsPanel::QuestionId EventsPanel::CurrentQuestion() const
{
    return {progression->EventRun().serial, progression->EventRun().step};
}

/// Only once, in time, and to the question that is on the screen.
bool EventsPanel::MayAnswer() const
{
    const CityEventRun& run = progression->EventRun();
    // Before the first answer the answered id is empty and so differs from the shown one; after it
    // the two match until the step or the run changes.
    return IsQuiz(run) && shown == CurrentQuestion() && answered != shown &&
           progression->EventNow() < run.until;
}

void EventsPanel::SubmitAnswer(int answer)
{
    // Checked again at the press, because the run may have moved on or timed out since the buttons
    // were last refreshed.
    if (!MayAnswer())
        return;
    // Recorded before the request goes out, so the refresh below turns the buttons off and a
    // second press sends nothing.
    answered = shown;
    progression->RequestQuizAnswer(shown->serial, shown->step, answer);
    RefreshQuiz();
}

void EventsPanel::Join()
{
    progression->RequestEvent(selected);
    // The quiz goes on in this window; the other events happen out in the city, so the panel gets
    // out of the way.
    if (selected != Calendar::Quiz)
        Close();
}

void EventsPanel::TrackEvent()
{
    Close();
    if (selected == Calendar::Football)
        return hud.Call<PlaceRouter>(&PlaceRouter::TrackFootball);
    if (selected == Calendar::Boxing)
        return hud.Call<PlaceRouter>(&PlaceRouter::TrackVenue, VenueKind::Gym);

    const CityEventRun& run = progression->EventRun();
    const bool racing = Presentation::RaceTarget(run);
    // Outside a race the target goes to the first point of the route, which is the start.
    raceTarget->SetPosition(NetworkProgression::EventRaceRoute[racing ? run.step : 0]);
    // The callback looks at the run afresh on each call instead of relying on the result taken
    // above.
    ShowOnMap(*raceTarget, racing ? "Следующая отметка спринта" : "Старт пятничного спринта",
              [this] { return Presentation::RaceTarget(progression->EventRun()); });
}

} // namespace Zolvan
