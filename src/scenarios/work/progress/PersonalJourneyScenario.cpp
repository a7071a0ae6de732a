/*
 * Works the personal path through the HUD's own buttons and checks what is pinned, shown and paid
 * after each step. On the first visit the client pins goal 0, trains until it is reached, claims
 * it and moves the pin to goal 1; on the second it finds all this restored and clears the pin. The
 * host waits for both visits and, in between, shows that the client's pin is not taken for its
 * own. The steps of Journey depend on their order, since each relies on the pin, balance and open
 * panel left by the one before.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "engine/ui/UiGroup.h"
#include "game/economy/business/NetworkBusiness.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/progress/PathScenario.h"

namespace Zolvan {
namespace {

constexpr int NoGoal = -1;
constexpr int FirstGoal = 0;
constexpr int NextGoal = 1;
constexpr int64_t FirstReward = 10'000;
constexpr int TrainedStrength = 19;

// The 0 in this name and in RewardButton stands for FirstGoal, so the names and that constant must
// change together.
constexpr const char* PinButton = "PersonalPin0";
constexpr const char* SuggestionButton = "SuggestedPersonalGoal";
constexpr const char* ActionButton = "PersonalNextAction";
constexpr const char* RewardButton = "PersonalReward0";

/// The personal path as the HUD shows it: a goal is pinned, reached, announced and claimed, and the
/// next pin is still there in a new process.
class PersonalJourneyScenario final : public PathScenario {
    Routine Scenario() override
    {
        co_await Until([this] { return hud->PersonalJourneyReady(); },
                       "JOURNEY_LOADED_FOR_ACCOUNT");
        if (Hosts()) {
            co_await Watch();
        } else {
            key = hud->PersonalGoalPreferenceKey();
            // The identity ends the key, so two characters on one device keep separate pins.
            Check(key.ends_with(Business().WorkIdentity()), "PIN_IS_SCOPED_TO_CHARACTER");
            // Only the chosen routine is created and run.
            co_await (role == Role::Returning ? CheckRestored() : Journey());
        }
        co_await Leave(2);
    }

    Routine Watch()
    {
        Announce("JOURNEY_HOST_READY");
        co_await AwaitPlayers(2, "JOURNEY_CLIENT_JOIN", 150);
        co_await AwaitPlayers(1, "JOURNEY_CLIENT_LEFT", 180);
        // The client has pinned a goal and left by now, so finding no pin here shows that the
        // accounts are kept apart.
        co_await ReadPinsAfresh();
        Check(Pinned() == NoGoal, "OTHER_ACCOUNT_HAS_NO_PIN");
        co_await UntilSaved("JOURNEY_SAVE_FLUSHED", 30);
        Announce("JOURNEY_RECONNECT_READY");
        co_await AwaitPlayers(2, "JOURNEY_CLIENT_REJOIN", 120);
        co_await AwaitPlayers(1, "JOURNEY_REJOIN_LEFT", 70);
    }

    /// The other player, who shares this device, has pinned a goal since this process read them.
    Routine ReadPinsAfresh()
    {
        // Preferences are read again from storage first; the HUD is then switched off for a frame
        // and on again, so that it loads its pin from the fresh values.
        Preferences::Reload();
        hud->SetEnabled(false);
        co_await NextFrame();
        hud->SetEnabled(true);
        co_await Until([this] { return hud->PersonalJourneyReady(); });
    }

    Routine Journey()
    {
        co_await PinFirstGoal();
        co_await RestartHud();
        co_await TogglePin();
        for (const char* group : Groups)
            co_await CheckGroupLayout(group);
        co_await FollowActions();
        co_await ReachGoal();
        co_await ClaimReward();
        co_await CheckCards();
    }

    Routine PinFirstGoal()
    {
        // Later steps compare the balance with exactly 0 or 10,000 and await level 2, so the
        // account must start at level 1 with no money.
        Check(Progress().PersonalLevel() == 1 && !Progress().PersonalReady(FirstGoal) &&
                  Balance() == 0,
              "NEAR_MILESTONE_FIXTURE");
        Check(Pinned() == NoGoal && !hud->PersonalGoalVisible() && !hud->JourneyToastVisible(),
              "NO_UNSOLICITED_GOAL_OR_LOAD_NOTICE");
        // The value -1 equals NoGoal, yet it must be refused here: a pin is cleared through
        // ClearPersonalGoal, not by pinning nothing.
        Check(!hud->PinPersonalGoal(-1) && !hud->PinPersonalGoal(12), "INVALID_PINS_REJECTED");
        // The pin is set before the preference is read, as && works from left to right. The
        // default of NoGoal tells a missing entry from goal 0.
        Check(hud->PinPersonalGoal(FirstGoal) && Preferences::GetInt(key, NoGoal) == FirstGoal,
              "PIN_CHOSEN_GOAL");
        co_await Until([this] { return hud->PersonalGoalVisible(); }, "GOAL_VISIBLE_DURING_PLAY");
        Check(!player->ModalOpen() && Text::Contains(hud->PersonalGoalCaption(), "20 / 25"),
              "GOAL_READS_SERVER_FACTS_WITHOUT_BLOCKING_MOVEMENT");
    }

    Routine RestartHud()
    {
        // A frame has to pass while the HUD is off, so that it can drop what it was showing.
        hud->SetEnabled(false);
        co_await NextFrame();
        Check(!hud->PersonalJourneyReady() && !hud->PersonalGoalVisible(),
              "DISABLED_HUD_CLEARS_SESSION_PRESENTATION");
        hud->SetEnabled(true);
        co_await Until([this] { return hud->PersonalJourneyReady() && hud->PersonalGoalVisible(); },
                       "HUD_REINITIALIZES_WITH_SAVED_PIN");
        Check(Pinned() == FirstGoal && !hud->JourneyToastVisible(),
              "REINITIALIZATION_DOES_NOT_REPLAY_OLD_NOTICES");
    }

    Routine TogglePin()
    {
        hud->OpenDevelopment();
        co_await Seconds(0.5);
        Check(!hud->PersonalGoalVisible(), "GOAL_HIDDEN_IN_MODAL");
        // The button toggles. Goal 0 is pinned on entry, so this click clears it; the suggestion
        // pins it again, and two more clicks clear and restore it. It ends pinned, as the later
        // steps require.
        ClickInPanel(PinButton);
        Check(Pinned() == NoGoal, "UNPIN_FROM_MILESTONE_ROW");
        ClickInPanel(SuggestionButton);
        Check(Pinned() == FirstGoal && Balance() == 0, "SUGGESTION_PINS_WITHOUT_REWARD");
        ClickInPanel(PinButton);
        Check(Pinned() == NoGoal, "SUGGESTED_PIN_CAN_BE_CLEARED");
        ClickInPanel(PinButton);
        Check(Pinned() == FirstGoal, "REPIN_FROM_MILESTONE_ROW");
    }

    Routine CheckGroupLayout(std::string group)
    {
        ClickInPanel(group);
        co_await Picture("journey-layout-" + group, 0.35, 0.5);
        // The label gives the preferred size and the bounds, so a failure shows how far the text
        // overflows.
        CheckTexts(
            hud->DevelopmentView(), [](const UiText& text) { return FitsBothWays(text, 1); },
            [&](const UiText& text) {
                return fmt::format("JOURNEY_TEXT_FITS_{} {} preferred={}x{} bounds={}", group,
                                   Text::Replace(text.text, "\n", " "), text.PreferredWidth(),
                                   text.PreferredHeight(), text.Require<UiRect>().Extent());
            });
    }

    Routine FollowActions()
    {
        FollowActionOf("Карьера");
        // A job accepted by mistake would come from the server, so it gets time to act before the
        // absence of active work is checked.
        co_await LetServerAct();
        Check(hud->WorkOpen() && !hud->DevelopmentOpen() && !Business().ActiveWork(),
              "CAREER_ACTION_OPENS_BOARD_WITHOUT_ACCEPTING_JOB");
        hud->CloseWork();

        QuestJournal& journal = Own<QuestJournal>();
        for (const std::string group : {"Бокс", "Тир"}) {
            FollowActionOf(group);
            Check(!hud->DevelopmentOpen() && journal.Tracked() &&
                      journal.TrackedTitle().starts_with(group),
                  "SPORT_ACTION_TRACKS_GYM_" + group);
            hud->Navigation()->Close();
            // Tracking is cleared so that the next group starts without a target and none is left
            // for the steps that follow.
            journal.TrackTarget(nullptr);
        }
        Check(Balance() == 0 && Progress().PersonalClaims() == 0,
              "PINNING_AND_NAVIGATION_GRANT_NO_REWARD");
    }

    Routine ReachGoal()
    {
        co_await Travel(PracticeSpot);
        co_await Seconds(1.5);
        // The panel opened here stays open throughout the practice, which lets the check below
        // show that notices are held back until it closes.
        FollowActionOf("Город");
        Check(hud->DevelopmentView()->Find("Skills")->ActiveSelf(), "CITY_ACTION_OPENS_SKILLS");
        co_await Practise(TrainedStrength, "JOURNEY");
        co_await Seconds(0.5);
        Check(hud->DevelopmentOpen() && !hud->JourneyToastVisible(),
              "NOTICES_WAIT_FOR_MODAL_TO_CLOSE");

        hud->CloseDevelopment();
        // UntilNotice sees only the toast on display, so the two notices are awaited in the order
        // in which they appear.
        co_await UntilNotice("НОВЫЙ УРОВЕНЬ", "LEVEL_UP_NOTICE");
        Check(Progress().PersonalLevel() == 2 && !player->ModalOpen(),
              "NOTICE_DOES_NOT_STEAL_CONTROL");
        co_await UntilNotice("НАГРАДА ДОСТУПНА", "MILESTONE_READY_NOTICE");
        // Reaching the goal pays nothing by itself; the balance stays 0 until the reward button is
        // pressed.
        Check(Text::Contains(hud->PersonalGoalCaption(), "Забрать награду") && Balance() == 0,
              "READY_GOAL_REQUIRES_EXPLICIT_CLAIM");
        co_await Picture("personal-journey-hud", 0.5, 1);
    }

    Routine ClaimReward()
    {
        Click(hud, "OpenPersonalGoal");
        Check(hud->DevelopmentOpen(), "HUD_OPENS_SELECTED_PATH");
        // Leaves for another group first, so that the suggestion has to bring up the reward
        // itself.
        ClickInPanel("Тир");
        ClickInPanel(SuggestionButton);
        co_await LetServerAct();
        Check(Balance() == 0 && ShownButton(hud->DevelopmentView(), RewardButton).interactable,
              "READY_SUGGESTION_OPENS_REWARD_WITHOUT_CLAIMING");

        ClickInPanel(RewardButton);
        co_await Until([this] { return Rewarded(); }, "MILESTONE_REWARDED_ON_SERVER");
        Check(!hud->PinPersonalGoal(FirstGoal), "CLAIMED_MILESTONE_CANNOT_BE_REPINNED");
        // Waits out the gap the server keeps between claims, so that the refusal concerns the
        // claimed goal and not the haste.
        co_await Seconds(ClaimGateSeconds);
        co_await ClaimInVain(FirstGoal);
        Check(Balance() == FirstReward, "CLAIM_IS_NOT_DUPLICATED");
        // The pin stays on the claimed goal until the player picks the next one through the
        // suggestion.
        Check(Pinned() == FirstGoal, "CLAIM_DOES_NOT_REPLACE_PIN_AUTOMATICALLY");
        ClickInPanel(SuggestionButton);
        Check(Pinned() == NextGoal, "NEXT_GOAL_SELECTED_EXPLICITLY");
    }

    Routine CheckCards()
    {
        ClickInPanel("Город");
        co_await Picture("personal-journey-panel", 0.5, 1);
        hud->CloseDevelopment();
        co_await Seconds(0.5);
        Check(OnScreen(Objects::FindByName("PersonalGoalCard")), "TRACKER_STAYS_ON_SCREEN");
        const Ref<SceneObject> notice = hud->Object().FindDescendant("ProgressNotice");
        // A missing notice passes too, since it cannot take touches.
        Check(!notice || !notice->Require<UiGroup>().takesHits, "NOTICE_NEVER_BLOCKS_TOUCH");
    }

    Routine CheckRestored()
    {
        // Runs however the routine is left, so the pin does not stay on the device and disturb a
        // later run that expects none.
        const OnExit forgetPin([this] {
            Preferences::Remove(key);
            Preferences::Save();
        });
        Check(Pinned() == NextGoal, "PIN_SURVIVES_NEW_PROCESS");
        Check(Rewarded() && Progress().Skills().strength == TrainedStrength,
              "REWARD_AND_SKILLS_PERSISTED");
        // Gives a toast time to appear, so that its absence means something.
        co_await Seconds(1);
        Check(!hud->JourneyToastVisible(), "LOADED_PROGRESS_IS_NOT_NEW_XP");
        // No pause is needed before this claim, as none has been made since joining.
        co_await ClaimInVain(FirstGoal);
        Check(Balance() == FirstReward, "NO_RECLAIM_AFTER_RECONNECT");

        hud->ClearPersonalGoal();
        co_await Seconds(0.4);
        // The preference must be gone altogether, not stored as NoGoal.
        Check(!Preferences::Has(key) && Pinned() == NoGoal && !hud->PersonalGoalVisible(),
              "CLEAR_PIN_PERSISTS");
    }

    void FollowActionOf(std::string_view group)
    {
        hud->OpenDevelopment();
        ClickInPanel(group);
        ClickInPanel(ActionButton);
    }

    Routine UntilNotice(std::string part, std::string label)
    {
        co_await Until(
            [&] {
                return hud->JourneyToastVisible() &&
                       Text::Contains(hud->JourneyToastCaption(), part);
            },
            label, 12);
    }

    int Pinned() const { return hud->TrackedPersonalGoal(); }
    bool Rewarded() const
    {
        // The exact balance is part of the test, so a claim recorded without payment, or paid
        // twice, does not count.
        return Progress().PersonalClaimed(FirstGoal) && Balance() == FirstReward;
    }

    // Set only on the client; it stays empty on the host.
    std::string key; ///< Of the preference that holds the pin.
};

} // namespace

WorkSmokeTest& WorkScenarios::AddPersonalJourney(SceneObject& object)
{
    return object.Add<PersonalJourneyScenario>();
}

} // namespace Zolvan
