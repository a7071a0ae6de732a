/*
 * Follows one pinned goal and announces progress by comparing successive readings of the
 * progression. A reading is taken about four times a second once the character, the business data
 * and the world are ready; the first sets the baseline and loads the pinned goal from the device.
 * Later readings feed the notice queue, which the toast empties one message at a time. When the
 * work identity changes, Reset drops all of this and the next reading starts over.
 */
#include "hud/cards/PersonalJourney.h"

#include "engine/core/Preferences.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/panels/DevelopmentPanel.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan {
namespace {

constexpr const char* PreferencePrefix = "Zolvan.PersonalGoal.v1.";
constexpr int JobsGroup = 1;
constexpr double ReadingSeconds = 0.25;

constexpr float ToastSeconds = 5;
constexpr float ToastFadeOutSeconds = 0.4f;
constexpr float ToastFadeRate = 5;
constexpr float ToastRestingY = 360;
constexpr float ToastRise = 12;
constexpr float ToastVisibleAlpha = 0.05f;

// Guards against stored or passed ids outside the goal list, NoGoal (-1) among them.
bool IsGoal(int id)
{
    return id >= 0 && id < PersonalProgress::Count;
}

} // namespace

using namespace UiKit;

PersonalJourney::PersonalJourney(CompactCityHud& hud)
    : HudElement(hud), progression(Own<NetworkProgression>()), business(Own<NetworkBusiness>())
{
    card = Card(hud, "PersonalGoalCard", {255, -385}, {480, 84}, Anchor::TopLeft,
                {0.025f, 0.07f, 0.075f, 0.94f})
               .Object();
    UiButton& open = Button(card, "OpenPersonalGoal", {-24, 5}, {404, 66}, [this] {
        // The card's button lives as long as the card, so the pinned goal is looked up at the
        // press, not captured here.
        if (pinned != NoGoal)
            this->hud.Call<DevelopmentPanel>(&DevelopmentPanel::OpenOnGoal, pinned);
    });
    open.Background().color = Color::Clear;
    cardLabel = open.Caption();
    cardLabel->text.clear();
    cardLabel->style = {.fontSize = 18, .alignment = TextAlignment::MiddleLeft};
    Button(card, "×", {208, 0}, {43, 62}, [this] { Unpin(); })
        .Object()
        .SetName("ClearPersonalGoal");
    cardFill = Bar(card, "TrackedGoalProgress", {-24, -29}, {392, 7});

    UiImage& notice = Card(hud, "ProgressNotice", {0, ToastRestingY + ToastRise}, {620, 84},
                           Anchor::Bottom, {0.025f, 0.07f, 0.08f, 0.97f});
    notice.plate.borderColor = UiTheme::Accent.WithAlpha(0.7f);
    toast = Group(notice.Object());
    toast->takesHits = toast->interactable = false;
    toastLabel = Label(notice, {}, {}, {580, 72}, 21);
    toastLabel->style.markup = false;
    toastLabel->color = {0.75f, 0.94f, 0.83f};
    Hide();
}

std::string PersonalJourney::GoalCount(int goal, const PersonalProgressFacts& facts)
{
    // The value is capped at the target for display: 130 of 120 reads as "120 / 120". Integer
    // division of the goal id gives its group, and group 1 counts jobs instead of XP.
    const int target = PersonalProgress::Target(goal);
    return fmt::format("{} / {} {}", std::min(PersonalProgress::Value(goal, facts), target), target,
                       goal / PersonalProgress::GoalsPerGroup == JobsGroup ? "работ" : "XP");
}

float PersonalJourney::GoalShare(int goal, const PersonalProgressFacts& facts)
{
    return Math::InverseLerp(0, PersonalProgress::Target(goal),
                             PersonalProgress::Value(goal, facts));
}

bool PersonalJourney::Pin(int goal)
{
    // Ready matters here because the preference key is only built with the first reading.
    if (!Ready() || !IsGoal(goal) || progression->PersonalClaimed(goal))
        return false;
    pinned = goal;
    Preferences::SetInt(preferenceKey, goal);
    Preferences::Save();
    RefreshCard();
    return true;
}

void PersonalJourney::Unpin()
{
    pinned = NoGoal;
    card->SetActive(false);
    // Before the first reading there is no key, so there is no stored choice to remove.
    if (!Ready())
        return;
    Preferences::Remove(preferenceKey);
    Preferences::Save();
}

bool PersonalJourney::ToastVisible() const
{
    return toast->Object().ActiveSelf() && toast->alpha > ToastVisibleAlpha;
}

void PersonalJourney::Update(bool free)
{
    if (!progression)
        return;
    // The order of the tests matters: CharacterKnown has checked `business` before its identity is
    // read. The check is made only after a baseline exists, since `character` is empty until then.
    if (Ready() && (!CharacterKnown() || business->WorkIdentity() != character))
        Reset();
    const auto streamer = WorldChunkStreamer::Active();
    if (!CharacterKnown() || !business->WorkReady() || !streamer || !streamer->Ready())
        return Hide();

    // Readings go on while the HUD is not free, so progress made behind an open panel is still
    // queued.
    if (nextReading.TryStart(ReadingSeconds)) {
        ReadProgress();
        RefreshCard();
    }
    // Hiding leaves `toastSeconds` alone, so an interrupted toast goes on with the time it had
    // left.
    if (!free || Player().ModalOpen() || !PlayerAlive())
        return Hide();
    card->SetActive(pinned != NoGoal);
    AnimateToast();
}

// The stored preference is kept, so the same character gets the pinned goal back at the next
// baseline.
void PersonalJourney::Reset()
{
    standing.reset();
    character.clear();
    preferenceKey.clear();
    pinned = NoGoal;
    notices.Clear();
    nextReading.Reset();
    toastSeconds = 0;
    Hide();
}

bool PersonalJourney::CharacterKnown() const
{
    return Player().IsOwner() && business && !business->WorkIdentity().empty();
}

/// The first reading only takes the baseline: what was earned before joining is not announced.
void PersonalJourney::ReadProgress()
{
    JourneyStanding now{progression->PersonalLevel(), progression->PersonalClaims(), 0,
                        progression->PersonalFacts()};
    // One bit for each goal: goals 0 and 3 ready give 1 + 8 = 9. The shift is made in int, which
    // limits how large Count may grow.
    for (int goal = 0; goal < PersonalProgress::Count; ++goal)
        now.ready |= int(progression->PersonalReady(goal)) << goal;

    if (standing) {
        notices.Announce(*standing, now, pinned);
    } else {
        // Character and key are set together with the baseline, so Ready also means that both are
        // filled.
        character = business->WorkIdentity();
        preferenceKey = PreferencePrefix + character;
        const int stored = Preferences::GetInt(preferenceKey, NoGoal);
        // A missing or outdated id from the device becomes NoGoal instead of reaching the goal
        // tables.
        pinned = IsGoal(stored) ? stored : NoGoal;
    }
    // Must follow Announce, which needs the previous standing to compare with.
    standing = now;
}

void PersonalJourney::RefreshCard()
{
    if (pinned == NoGoal)
        return;
    const PersonalProgressFacts facts = progression->PersonalFacts();
    const int reward = PersonalProgress::RewardRubles(pinned);
    const bool ready = progression->PersonalReady(pinned);
    // Claimed goes first, then ready, then the plain count.
    const std::string status = progression->PersonalClaimed(pinned) ? "Завершено · выбери следующую"
                               : ready ? fmt::format("Забрать награду · {} ₽", reward)
                                       : fmt::format("{} · {} ₽", GoalCount(pinned, facts), reward);
    cardLabel->text = fmt::format("ЦЕЛЬ / {}\n{}", PersonalProgress::Title(pinned), status);
    cardFill->fillAmount = GoalShare(pinned, facts);
    cardFill->color = ready ? UiTheme::Gold : UiTheme::Accent;
}

void PersonalJourney::AnimateToast()
{
    // The queue is asked only when the last toast has run out, so messages wait for each other
    // instead of being overwritten.
    if (auto next = toastSeconds > 0 ? std::nullopt : notices.Take()) {
        toastLabel->text = std::move(*next);
        toastSeconds = ToastSeconds;
        toast->alpha = 0;
    }
    const float seconds = Clock::UnscaledDelta();
    toastSeconds = std::max(toastSeconds - seconds, 0.0f);
    SetActive(toast, toastSeconds > 0);
    // The target alpha stays at 1 until 0.4 s are left and then falls with the time: 0.2 s left
    // gives 0.5. At a rate of 5 a second, the fade in takes about 0.2 s.
    toast->alpha = Math::MoveTowards(
        toast->alpha, Math::Clamp01(toastSeconds / ToastFadeOutSeconds), ToastFadeRate * seconds);
    // The height follows alpha, so the toast rises from 360 to 372 as it appears and sinks as it
    // fades.
    toast->Frame().position.y = ToastRestingY + ToastRise * toast->alpha;
}

void PersonalJourney::Hide()
{
    card->SetActive(false);
    SetActive(toast, false);
}

} // namespace Zolvan
