/*
 * Declares a window that holds both the event calendar and the quiz, with the state that ties an
 * answer to the question on the screen.
 */
#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

class NetworkProgression;

/// The calendar of the city's events and, while one runs, the quiz.
class EventsPanel final : public HudPanel {
public:
    explicit EventsPanel(CompactCityHud& hud);

    void Refresh() override;

private:
    // The serial tells runs apart and the step tells the questions of one run apart, so both are
    // compared.
    struct QuestionId {
        int serial;
        int step;

        bool operator==(const QuestionId&) const = default;
    };

    void OnOpened() override;

    void BuildCalendar();
    void BuildQuiz();
    void RefreshCalendar();
    std::string CalendarStatus() const;
    void RefreshQuiz();
    QuestionId CurrentQuestion() const;
    bool MayAnswer() const;
    void SubmitAnswer(int answer);
    void Join();
    void TrackEvent();

    Ref<NetworkProgression> progression;
    Ref<SceneObject> raceTarget;
    Ref<UiText> date;
    Ref<UiText> footer;
    Ref<UiButton> cancel;

    Ref<SceneObject> calendar;
    std::vector<Ref<UiButton>> kinds;
    Ref<UiText> description;
    Ref<UiText> status;
    Ref<UiButton> join;
    Ref<UiButton> route;
    // Counts kinds from 0, one less than the kind stored in a run.
    int selected = 0;

    Ref<SceneObject> quiz;
    Ref<UiText> question;
    Ref<UiText> timer;
    std::array<Ref<UiButton>, 3> answers;
    // Empty while the calendar is on view.
    std::optional<QuestionId> shown;
    // The last question answered from this panel.
    std::optional<QuestionId> answered;
};

} // namespace Zolvan
