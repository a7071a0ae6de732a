/*
 * Runs the owning player's journal: a panel that lists entries, the details of the selected one,
 * and a line that leads to a single tracked target. Twice a second OnFrame either rebuilds an open
 * journal through Refresh or, while it is closed, only calls FollowGoals, which places the markers
 * and ends tracking that is no longer needed. The selection is kept as an id and looked up again,
 * because each gathering replaces the whole list. The marker objects made in OnCreated must exist
 * before the first refresh.
 */
#include "hud/journal/QuestJournal.h"

#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiText.h"
#include "game/characters/input/DesktopInput.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/environment/MoscowTime.h"
#include "game/world/environment/RealWorldWeather.h"
#include "hud/ModalViews.h"
#include "hud/journal/JournalSources.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

namespace Zolvan {
namespace {

constexpr int SortingOrder = 40;
constexpr double RefreshSeconds = 0.5;

constexpr float ListingWidth = 500;
constexpr float ListingHeight = 420;
// ShowEntries writes three lines of text for an entry and ScrollToSelection counts rows by this
// height, so a change to that layout has to change it too.
constexpr float EntryHeight = 90;
constexpr float DetailSize = 23;
/// The bank's description is the longest.
constexpr float BankDetailSize = 20;

/// Metres to either side of the camera's axis that still count as ahead.
constexpr float AheadWidth = 2;

const char* DirectionWord(Vec3 inCameraSpace)
{
    // Tested first, so a point behind the camera is reported as behind, however far to the side:
    // (5, 0, -1) is behind, (1.5, 0, 40) ahead and (3, 0, 1) to the right.
    if (inCameraSpace.z < 0)
        return "Сзади";
    if (std::abs(inCameraSpace.x) <= AheadWidth)
        return "Впереди";
    return inCameraSpace.x > 0 ? "Справа" : "Слева";
}

std::string WeatherStatus()
{
    const Ref<RealWorldWeather> source = RealWorldWeather::Active();
    if (!source || !source->HasLastWeather())
        return "Получаем актуальные данные…";
    const DateTime time = MoscowTime::FromUnix(static_cast<double>(source->Snapshot().weatherUnix));
    return fmt::format("Данные {} {} • {}", time.DateText(' '), time.TimeText(),
                       source->Fresh() ? "актуально" : "устарели");
}

} // namespace

void QuestJournal::OnCreated()
{
    Scene& scene = player->Object().GetScene();
    armyGoal = scene.CreateObject("ArmyJournalGoal");
    prisonGoal = scene.CreateObject("PrisonJournalGoal");
    contractGoal = scene.CreateObject("ContractJournalGoal");

    UiCanvas& canvas = Require<UiCanvas>();
    canvas.overrideSorting = true;
    canvas.sortingOrder = SortingOrder;

    openButton->Clicked.Subscribe(*this, &QuestJournal::Toggle);
    closeButton->Clicked.Subscribe(*this, &QuestJournal::Close);
    trackButton->Clicked.Subscribe(*this, &QuestJournal::Track);
    previousButton->Clicked.Subscribe(*this, [this] { Select(-1); });
    nextButton->Clicked.Subscribe(*this, [this] { Select(1); });
    panel->SetActive(false);
}

void QuestJournal::OnDisabled()
{
    if (player)
        Close();
}

void QuestJournal::OnDestroyed()
{
    for (const Ref<SceneObject>& marker : {armyGoal, prisonGoal, contractGoal}) {
        if (marker)
            marker->Destroy();
    }
}

void QuestJournal::OnFrame()
{
    if (!player->IsOwner())
        return;
    if (DesktopInput::Pressed(Key::K))
        Toggle();
    else if (DesktopInput::Pressed(Key::Escape))
        Close();
    if (refresh.TryStart(RefreshSeconds)) {
        // Nobody reads the entries of a closed journal, and they are costly to build.
        if (IsOpen())
            Refresh();
        else
            FollowGoals();
    }
    ShowTracking();
}

const std::string& QuestJournal::Listing() const
{
    return listing->text;
}

void QuestJournal::Toggle()
{
    if (IsOpen()) {
        Close();
        return;
    }
    if (!player->IsOwner())
        return;

    ModalViews::Enter(*player, *this);
    // The panel goes active before Refresh, which fills the texts only of an open journal.
    // Scrolling comes last because it needs the selected row and the new content height.
    panel->SetActive(true);
    Refresh();
    ScrollToSelection();
}

void QuestJournal::Close()
{
    if (!IsOpen())
        return;
    panel->SetActive(false);
    ModalViews::Leave(*player, *this);
}

void QuestJournal::Select(int direction)
{
    // FollowGoals can change the selection of a closed journal without gathering entries, so the
    // list may be empty or lack the selected id.
    if (!IsOpen())
        Refresh();
    // With five entries, +1 from index 4 gives 5 and wraps to 0, and -1 from index 0 wraps to 4.
    selected = entries[Math::Wrap(SelectedIndex() + direction, EntryCount())].id;
    Refresh();
    ScrollToSelection();
}

void QuestJournal::Track()
{
    if (!IsOpen())
        Refresh();
    const Entry& entry = entries[SelectedIndex()];
    if (!entry.target)
        return;
    TrackTarget(entry.target, entry.title, entry.needed);
    Close();
}

void QuestJournal::TrackTarget(Ref<SceneObject> target, std::string title,
                               std::function<bool()> needed)
{
    tracked = std::move(target);
    trackedTitle = std::move(title);
    trackedNeed = std::move(needed);
    // A need that does not hold yet is recorded as false, so it cannot end the tracking before it
    // has been true once.
    wasNeeded = StillNeeded();
}

bool QuestJournal::StillNeeded() const
{
    return tracked && trackedNeed && trackedNeed();
}

void QuestJournal::StopTracking(const Ref<SceneObject>& target)
{
    if (tracked == target)
        TrackTarget(nullptr);
}

void QuestJournal::Refresh()
{
    // Comes first, since it places the markers handed to the gathering and may select a new
    // contract, which the lookup below then has to find.
    FollowGoals();
    entries = GatherJournalEntries(*player, {*armyGoal, *prisonGoal, *contractGoal});
    // A selected entry that has gone gives way to the first one, so the gathered list must not be
    // empty.
    if (SelectedIndex() < 0)
        selected = entries.front().id;
    if (IsOpen())
        ShowEntries();
}

int QuestJournal::SelectedIndex() const
{
    const auto found = std::ranges::find(entries, selected, &Entry::id);
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

void QuestJournal::FollowGoals()
{
    PlaceJournalMarkers(*player, {*armyGoal, *prisonGoal, *contractGoal});
    // The exchange stores the present need and returns the former one, so tracking ends only on a
    // change from true to false.
    if (std::exchange(wasNeeded, StillNeeded()) && !wasNeeded)
        TrackTarget(nullptr);

    const WorkContract* work = player->Require<NetworkBusiness>().ActiveWork();
    if (!work) {
        // Forgetting the id makes the same contract count as new if it is taken again.
        lastWorkId.clear();
        StopTracking(contractGoal);
        return;
    }

    // The contract's entry is selected once, when its id first appears, so a later choice by the
    // player is not overridden at the next refresh.
    if (lastWorkId != work->id) {
        lastWorkId = work->id;
        selected = WorkEntryId;
    }
    if (IsTrackingWork())
        trackedTitle = WorkRoutes::Step(work);
}

void QuestJournal::ShowEntries()
{
    weather->text = fmt::format("Погода: {} • региональный профиль (UTC+3)\n{}",
                                forecastServiceName, WeatherStatus());

    listing->text.clear();
    const auto out = std::back_inserter(listing->text);
    for (const Entry& entry : entries) {
        fmt::format_to(out, "{}{}", entry.id == selected ? "► " : "   ", entry.title);
        if (entry.target)
            fmt::format_to(out, " • {} м",
                           Math::CeilToInt(Distance(player->Position(), entry.target->Position())));
        fmt::format_to(out, "\n      {}\n\n", entry.status);
    }
    // With a line more than its height allows, the list would be drawn smaller than it is scrolled.
    listing->text.pop_back();
    // Three entries need 270 units and get the minimum of 420; six get 540.
    const float height = std::max(ListingHeight, EntryHeight * static_cast<float>(EntryCount()));
    listing->Frame().size = {ListingWidth, height};
    scroll->content->size.y = height;

    const Entry& entry = entries[SelectedIndex()];
    const Ref<CityIncident> incident = entry.target ? entry.target->Get<CityIncident>() : nullptr;
    detail->text = fmt::format("{}\n\n{}\n\n{}", entry.title, entry.status, entry.description);
    if (incident && incident->RequiredRole() != player->Require<NetworkCityRole>().Role())
        detail->text += "\n\nВыберите роль в меню «Службы и роли» • J.";
    detail->style.fontSize =
        incident && incident->kind == IncidentKind::Bank ? BankDetailSize : DetailSize;
    trackButton->interactable = static_cast<bool>(entry.target);
}

void QuestJournal::ScrollToSelection()
{
    // Centres the row in the view: index 3 has its middle at 315, so a view 420 high scrolls to
    // 105.
    const float middle = (static_cast<float>(SelectedIndex()) + 0.5f) * EntryHeight;
    scroll->ScrollTo(middle - scroll->Frame().Extent().y / 2);
}

void QuestJournal::ShowTracking()
{
    const bool shown = !IsOpen() && tracked;
    tracking->Object().SetActive(shown);
    if (!shown)
        return;

    // Distance is measured from the player, but left and right are judged by the camera, which may
    // face another way.
    const Vec3 offset = tracked->Position() - player->Position();
    tracking->text.clear();
    fmt::format_to(std::back_inserter(tracking->text), "{}\n{} • {} м", trackedTitle,
                   DirectionWord(player->localCamera->Object().DirectionToLocal(offset)),
                   Math::CeilToInt(offset.Length()));
}

} // namespace Zolvan
