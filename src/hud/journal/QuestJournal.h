#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "hud/journal/JournalEntry.h"

#include <string>
#include <vector>

namespace Zolvan {

class NetworkPlayer;
class UiButton;
class UiScrollView;
class UiText;

/// The owner's list of tasks and places, and the one target that they track. It only reads the
/// game.
class QuestJournal final : public Component {
public:
    using Entry = JournalEntry;

    Ref<NetworkPlayer> player;
    Ref<SceneObject> panel;
    Ref<UiButton> openButton;
    Ref<UiButton> closeButton;
    Ref<UiButton> trackButton;
    Ref<UiButton> previousButton;
    Ref<UiButton> nextButton;
    Ref<UiText> listing;
    Ref<UiText> detail;
    Ref<UiText> tracking;
    Ref<UiText> weather;
    Ref<UiScrollView> scroll;
    /// How the weather line names the source of the forecast.
    std::string forecastServiceName;

    bool IsOpen() const { return panel && panel->ActiveSelf(); }
    /// As of the last `Refresh`, which runs by itself only while the journal is open.
    int EntryCount() const { return static_cast<int>(entries.size()); }
    const std::string& Listing() const;

    const Ref<SceneObject>& Tracked() const { return tracked; }
    const std::string& TrackedTitle() const { return trackedTitle; }
    bool IsTrackingWork() const { return tracked && tracked == contractGoal; }

    void Toggle();
    void Close();
    /// Moves the selection by -1 or +1, round the ends.
    void Select(int direction);
    /// Tracks the selected entry, if it has a target, and closes the journal.
    void Track();
    /// An empty target ends the tracking. So does `needed`, once it has held and no longer does.
    void TrackTarget(Ref<SceneObject> target, std::string title = {},
                     std::function<bool()> needed = {});
    /// Ends the tracking if it still follows that target.
    void StopTracking(const Ref<SceneObject>& target);
    void Refresh();

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    /// -1 when the selected id is not listed.
    int SelectedIndex() const;
    /// Keeps the markers and the tracked step of the work contract current.
    void FollowGoals();
    bool StillNeeded() const;
    void ShowEntries();
    void ScrollToSelection();
    void ShowTracking();

    Ref<SceneObject> tracked;
    std::string trackedTitle;
    std::function<bool()> trackedNeed;
    bool wasNeeded = false;
    std::vector<Entry> entries;
    std::string lastWorkId;
    std::string selected = "courier";
    Cooldown refresh;
    Ref<SceneObject> armyGoal;
    Ref<SceneObject> prisonGoal;
    Ref<SceneObject> contractGoal;
};

} // namespace Zolvan
