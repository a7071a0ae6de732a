/*
 * Turns the progression's event state into a card for the current run or its outcome. Each update
 * in the world first compares the state with the previous one to detect a result, then decides
 * whether the card is visible. The arrow turns on every visible update, while the text is
 * rewritten at most every 0.2 seconds. An outcome waits half a second for its notice and then
 * stays for 14 seconds of visible time.
 */
#include "hud/cards/EventCompass.h"

#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/CityEventEntrant.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/cards/ContractDirectionGraphic.h"
#include "hud/panels/city/CityEventPresentation.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.2;
/// The notice may arrive a little after the run has ended.
constexpr double ResultDelaySeconds = 0.5;
constexpr float ResultSeconds = 14;
constexpr int64_t HurrySeconds = 16;
constexpr Color HurryColor{0.98f, 0.65f, 0.38f};

} // namespace

EventCompass::EventCompass(CompactCityHud& hud)
    : CompassCard(hud, "EventCompass", [&hud] { hud.OpenEvents(); }),
      progression(Own<NetworkProgression>())
{
    title = AddLine("EventTitle", {-24, 52}, {430, 30}, 23, UiTheme::Gold);
    step = AddLine("EventStep", {-24, 0}, {430, 64}, 21, Color::White);
    details = AddLine("EventDetail", {-24, -49}, {430, 32}, 18, Hint);
    progress = UiKit::Bar(card, "EventProgress", {0, -72}, {478, 7});
    AddArrow("EventDirection", {218, 0}, 35);
    // Only ends the result's life; the next update hides the card.
    dismiss = UiKit::Button(card, "×", {224, 49}, {48, 48}, [this] { resultLife = 0; });
}

void EventCompass::Reset()
{
    // Without a previous count the next DetectResult merely records a baseline and reports
    // nothing, so wasRunning needs no reset.
    previousRefusals.reset();
    resultDue.reset();
    resultLife = 0;
    nextRefresh.Reset();
    UiKit::SetActive(card, false);
}

void EventCompass::DetectResult()
{
    const bool running = progression->EventRun().kind != 0;
    const int refusals = progression->Require<CityEventEntrant>().Refusals();
    const bool ended = previousRefusals && wasRunning && !running;
    const bool refused = previousRefusals && *previousRefusals != refusals;

    // A new run cancels both a result still awaited and one on display.
    if (running) {
        resultDue.reset();
        resultLife = 0;
    } else if (ended || (refused && !resultDue)) {
        // A run that ends at 100.0 has its notice read on the first update from 100.5 on. A
        // refusal during that wait doesn't push the moment back.
        resultDue = Clock::Unscaled() + ResultDelaySeconds;
    } else if (resultDue && Clock::Unscaled() >= *resultDue) {
        resultDue.reset();
        result = progression->EventNotice();
        resultLife = ResultSeconds;
    }
    // Stored after the comparisons above, which need the values of the previous call.
    wasRunning = running;
    previousRefusals = refusals;
}

void EventCompass::Update(bool free)
{
    const bool known = InWorld() && progression->EventNow() > 0;
    if (known)
        DetectResult();

    const CityEventRun& run = progression->EventRun();
    const bool running = run.kind != 0;
    const bool shown = known && free && PlayerAlive() && (running || resultLife > 0);
    UiKit::SetActive(card, shown);
    if (!shown)
        return;
    resultLife = std::max(0.0f, resultLife - Clock::UnscaledDelta());

    std::optional<float> metresToMarker;
    if (CityEventPresentation::RaceTarget(run) && Player().localCamera) {
        // The step is used as an index into the route only once RaceTarget has accepted the run.
        const Vec3 way = NetworkProgression::EventRaceRoute[run.step] - Player().Position();
        arrow->PointAlong(way, Player().localCamera->Object());
        // Height is left out: a marker 30 m ahead and 10 m up reads as 30 m.
        metresToMarker = way.Flat().Length();
    }
    UiKit::SetActive(arrow, metresToMarker.has_value());

    // Hidden updates have returned earlier and don't use up the interval.
    if (!RefreshDue(RefreshSeconds))
        return;
    UiKit::SetActive(dismiss, !running);
    // Hides the parent of the fill, and the fill along with it.
    UiKit::SetActive(progress->Object().Parent(), running);
    if (running)
        ShowRun(metresToMarker);
    else
        ShowResult();
}

void EventCompass::ShowRun(std::optional<float> metresToMarker)
{
    namespace Presentation = CityEventPresentation;
    const CityEventRun& run = progression->EventRun();
    // A run's kind starts from 1 because 0 means no run, while the calendar counts from 0: kind 1
    // has title 0. Total below takes the unshifted kind.
    const int kind = run.kind - 1;
    const int64_t left = Presentation::Remaining(run, progression->EventNow());

    title->text = Text::Upper(CityEventCalendar::Title(kind));
    step->text =
        Presentation::Step(run) + "\n" +
        (left > 0 ? "Осталось " + Presentation::Clock(left) : "Ждём подтверждение сервера…");
    if (metresToMarker)
        details->text =
            fmt::format("{} м по прямой · маршрут в календаре", Math::CeilToInt(*metresToMarker));
    else
        details->text = kind == CityEventCalendar::Quiz ? "Нажми, чтобы вернуться к ответам"
                                                        : "Нажми, чтобы открыть событие";
    // Both counts are cast first, since whole-number division would give 0 until the last step: 1
    // of 4 must give 0.25.
    progress->fillAmount =
        float(Presentation::Completed(run)) / float(Presentation::Total(run.kind));
    // The comparison is strict, so the colour changes when 15 whole seconds are left.
    progress->color = left < HurrySeconds ? HurryColor : UiTheme::Accent;
}

void EventCompass::ShowResult()
{
    title->text = "СОБЫТИЯ / РЕЗУЛЬТАТ";
    // Only the first line fits the card. Without a line break find returns npos, and substr then
    // takes the whole text.
    step->text = result.substr(0, result.find('\n'));
    details->text = "Нажми, чтобы открыть календарь";
}

} // namespace Zolvan
