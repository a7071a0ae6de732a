/*
 * Holds what the radar and the full map share: the selection, the tracked waypoint, the people
 * nearby and the way to the target. Buttons and gestures end in methods that change the selection
 * or the map's center and span and then redraw it, while OnFrame handles the keys, decides whether
 * the radar shows, and times scans and redraws. The views read their state back from here. Both
 * are built in OnCreated, and most methods use them without a check, so they must not be called
 * earlier.
 */
#include "hud/map/CityNavigation.h"

#include "engine/core/Text.h"
#include "engine/scene/Objects.h"
#include "game/characters/input/DesktopInput.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/CompactCityHud.h"
#include "hud/ModalViews.h"
#include "hud/journal/JournalSources.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/FullMapView.h"
#include "hud/map/RadarView.h"
#include "hud/map/WorkNavigation.h"
#include "hud/views/CourierHud.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan {
namespace {

constexpr int SortingOrder = 55;
constexpr double RedrawSeconds = 0.1;
constexpr double ScanSeconds = 1;
constexpr size_t MostCitizensShown = 24;
// Half of the radar's span of 310 metres, so it reaches from the center to the radar's side.
constexpr float CitizenRangeMetres = 155;

// Spans of the full map, in metres.
constexpr float ClosestSpan = 220;
constexpr float PlaceSpan = 850;
constexpr float PlayerSpan = 1000;
constexpr float WidestSpanWithoutAtlas = 6000;
constexpr float RouteMargin = 40;

constexpr float PickRadiusUnits = 26;
constexpr int ShortestQuery = 2;

/// The span at which a view shows all of an area.
float SpanToShow(const Rect& area, const UiRect& view)
{
    const Vec2 size = view.Extent();
    // A span is measured across the view's width, so a tall area needs its height times the view's
    // aspect. An area of 400 by 600 metres in a view of 1600 by 800 needs max(400, 600 * 2) =
    // 1200. The lower bound of 1 prevents a division by zero while the view has no height.
    return std::max(area.width, area.height * size.x / std::max(size.y, 1.0f));
}

/// The nearest place that the filter accepts; of two equally near, the earlier.
template <class Filter>
const CityMapPlace* Nearest(std::span<const CityMapPlace> places, Vec2 point, Filter accepts)
{
    const CityMapPlace* nearest = nullptr;
    for (const CityMapPlace& place : places)
        if (accepts(place) &&
            (!nearest || Distance(place.position, point) < Distance(nearest->position, point)))
            nearest = &place;
    return nearest;
}

bool IsAlive(const NetworkPlayer& player)
{
    // A player without a health component counts as alive.
    return !player.health || player.health->IsAlive();
}

} // namespace

CityNavigation::CityNavigation() = default;
CityNavigation::~CityNavigation() = default;

void CityNavigation::Open()
{
    if (!map || !player->IsOwner() || !IsAlive(*player) || IsOpen())
        return;
    ModalViews::Enter(*player, *this);
    map->Search().SetValue({});
    map->SetShown(true);
    radar->SetShown(false);
    noParkingFound = false;
    // This is the default picture; FrameWalkRoute replaces it when there is a route and otherwise
    // leaves it alone.
    CenterPlayer();
    FrameWalkRoute();
}

void CityNavigation::Close()
{
    // OnFrame calls this in each frame while the player is dead, and OnDisabled may call it before
    // there is a map. The check keeps Leave paired with the Enter in Open.
    if (!IsOpen())
        return;
    map->SetShown(false);
    radar->SetShown(true);
    ModalViews::Leave(*player, *this);
}

void CityNavigation::Toggle()
{
    if (IsOpen())
        Close();
    else
        Open();
}

bool CityNavigation::IsOpen() const
{
    return map && map->Shown();
}

bool CityNavigation::RadarVisible() const
{
    return radar && !radar->Folded();
}

void CityNavigation::ToggleRadar()
{
    radar->ToggleFolded();
}

CityMapSurface& CityNavigation::Radar() const
{
    return radar->Surface();
}

CityMapSurface& CityNavigation::Map() const
{
    return map->Surface();
}

UiRect& CityNavigation::RadarRect() const
{
    return radar->Frame();
}

void CityNavigation::Pan(Vec2 metres)
{
    // With an atlas the center stays within the world's bounds, though the view around it may
    // still reach past them.
    const Vec2 center = Map().center + metres;
    ShowArea(atlas ? atlas->worldBounds.ClosestPoint(center) : center, Map().span);
}

void CityNavigation::Zoom(float factor)
{
    const float widest = atlas
                             ? 1.1f * std::max(atlas->worldBounds.width, atlas->worldBounds.height)
                             : WidestSpanWithoutAtlas;
    // Fitting the whole city on a wide screen goes past the limit; zooming out then stays put.
    const float limit = std::max({widest, Map().span, ClosestSpan});
    // Say a city of 8000 by 8000 metres was fitted in a view twice as wide as it is high: the span
    // is 16800, past the widest of 8800. Zooming out by 1.4 then clamps back to 16800, and zooming
    // in gives 12000. ClosestSpan is part of the limit because clamp needs an upper bound that is
    // not below the lower one.
    ShowArea(Map().center, std::clamp(Map().span * factor, ClosestSpan, limit));
}

void CityNavigation::CenterPlayer()
{
    ShowArea(PlayerPosition(), PlayerSpan);
}

void CityNavigation::FitCity()
{
    if (atlas)
        ShowArea(atlas->worldBounds.Center(),
                 1.05f * SpanToShow(atlas->worldBounds, Map().Frame()));
}

void CityNavigation::Pick(Vec2 point)
{
    if (!atlas || !atlas->worldBounds.Contains(point))
        return;
    // The reach is fixed on the screen and so grows in metres as the map zooms out: at 2 metres
    // per unit it is 52 metres.
    const float reach = PickRadiusUnits * Map().UnitsPerPixel();
    const CityMapPlace* place = Nearest(Places(), point, [&](const CityMapPlace& candidate) {
        return Map().Marks(candidate) && Distance(candidate.position, point) < reach;
    });
    // When no marked place is in reach, the exact point becomes a place of its own, so that
    // tracking and drawing need no separate case.
    selected = place ? *place : CityMapPlace{"Моя метка", point};
    noParkingFound = false;
    RefreshMap();
}

std::vector<CityMapPlace> CityNavigation::SearchPlaces(std::string_view query) const
{
    const std::string wanted = Text::Trim(query);
    std::vector<CityMapPlace> found;
    // Too short a query gives an empty list, which makes the full map hide its results.
    if (Text::Length(wanted) < ShortestQuery)
        return found;
    std::ranges::copy_if(Places(), std::back_inserter(found), [&](const CityMapPlace& place) {
        return Text::ContainsIgnoringCase(place.title, wanted) ||
               Text::ContainsIgnoringCase(place.alias, wanted);
    });
    // Sorting comes before the cut below, so that the nearest matches are kept. Titles decide
    // between equal distances.
    std::ranges::sort(found, {}, [origin = PlayerPosition()](const CityMapPlace& place) {
        return std::pair((place.position - origin).LengthSquared(), std::string_view(place.title));
    });
    // Without the minimum, resize would pad a short list with blank places.
    found.resize(std::min(found.size(), FullMapView::SearchRows));
    return found;
}

void CityNavigation::SelectPlace(const CityMapPlace& place)
{
    selected = place;
    noParkingFound = false;
    map->EndSearch();
    ShowArea(selected->position, PlaceSpan);
}

bool CityNavigation::SelectNearest(bool (*accepts)(const CityMapPlace&))
{
    const CityMapPlace* place = Nearest(Places(), PlayerPosition(), accepts);
    if (place)
        SelectPlace(*place);
    return place != nullptr;
}

void CityNavigation::SelectNearestParking()
{
    if (SelectNearest([](const CityMapPlace& place) { return place.IsParking(); }))
        return;
    // The selection stays as it was, but SelectionLine puts this message before it until another
    // choice or a fresh opening of the map resets the flag.
    noParkingFound = true;
    RefreshMap();
}

void CityNavigation::TrackSelection()
{
    if (!selected || !journal)
        return;
    // It lives in the player's scene, so that no chunk takes it along when it unloads.
    if (!waypoint)
        waypoint = SceneObject::Create("LocalMapWaypoint", player->Object().GetScene());
    // The map's second coordinate is the world's z. The map knows no heights, so the waypoint
    // takes the player's. One object serves all selections and is moved from one to the next.
    waypoint->SetPosition({selected->position.x, player->Position().y, selected->position.y});
    journal->TrackTarget(waypoint, selected->title);
    Close();
}

void CityNavigation::ClearWaypoint()
{
    const Ref<SceneObject> target = journal ? journal->Tracked() : nullptr;
    // The map's own waypoint is let go even where a task leads to the same spot; a target set by
    // others is kept if a task leads to it.
    if (target && (target == waypoint || !TaskLeadsTo(*player, target->Position())))
        journal->TrackTarget(nullptr);
    selected.reset();
    RefreshMap();
}

std::optional<Vec2> CityNavigation::SelectionPosition() const
{
    return selected ? std::optional(selected->position) : std::nullopt;
}

bool CityNavigation::IsSelected(const CityMapPlace& place) const
{
    // The selection is a copy, so it is compared by title and position, not by address. A free
    // mark thus matches a place only if both agree.
    return selected && selected->title == place.title && selected->position == place.position;
}

std::optional<Vec2> CityNavigation::TargetPosition() const
{
    if (journal && journal->Tracked())
        return XZ(journal->Tracked()->Position());
    if (courierHud && courierHud->NavigationTarget())
        return XZ(courierHud->NavigationTarget()->Position());
    return std::nullopt;
}

Ref<WorkNavigation> CityNavigation::ActiveWalkRoute() const
{
    const bool walking = workHud && workHud->WorkRouteTracked() && workHud->workNavigation &&
                         workHud->workNavigation->HasRoute();
    return walking ? workHud->workNavigation : nullptr;
}

Vec2 CityNavigation::PlayerPosition() const
{
    return XZ(player->Position());
}

std::span<const CityMapPlace> CityNavigation::Places() const
{
    return atlas ? atlas->places : std::span<const CityMapPlace>();
}

void CityNavigation::OnCreated()
{
    // Parts of the HUD may be hidden at this moment, so inactive objects are searched too. Any of
    // the three may be missing, and their users check for that.
    workHud = player->Object().GetInChildren<CompactCityHud>(Inactive::Include);
    courierHud = player->Object().GetInChildren<CourierHud>(Inactive::Include);
    journal = player->Object().GetInChildren<QuestJournal>(Inactive::Include);
    UiKit::Canvas(*this, SortingOrder);
    radar = std::make_unique<RadarView>(*this);
    // The full map makes its name labels once, in its constructor, from Places(). The atlas must
    // therefore be set before this runs.
    map = std::make_unique<FullMapView>(*this);
}

void CityNavigation::OnFrame()
{
    if (!player->IsOwner())
        return;
    if (DesktopInput::Pressed(Key::M))
        Toggle();
    // This comes after the toggle, so M and Escape in the same frame leave the map closed.
    if (DesktopInput::Pressed(Key::Escape) || !IsAlive(*player))
        Close();
    // Decided anew in each frame, which also corrects the plain SetShown(true) in Close when
    // another modal view is open.
    radar->SetShown(!IsOpen() && !player->ModalOpen());

    // The cooldown is asked last, so that a hidden or folded radar does not use up a turn and a
    // scan can follow soon after it reappears.
    if (radar->Shown() && RadarVisible() && nextScan.TryStart(ScanSeconds))
        ScanPeople();
    if (nextDraw.TryStart(RedrawSeconds)) {
        radar->Refresh(PlayerPosition(), DistanceLine(), IsAlive(*player));
        if (IsOpen())
            RefreshMap();
    }
}

void CityNavigation::OnDisabled()
{
    Close();
}

void CityNavigation::OnDestroyed()
{
    // The waypoint was created on its own in the player's scene, so it has to be destroyed
    // explicitly.
    if (waypoint)
        waypoint->Destroy();
}

void CityNavigation::ShowArea(Vec2 center, float span)
{
    Map().center = center;
    Map().span = span;
    RefreshMap();
}

void CityNavigation::FrameWalkRoute()
{
    const auto route = ActiveWalkRoute();
    if (!route)
        return;
    // The box grows from the route's first point; starting from zero would draw the world's origin
    // into it. The route must have at least one point.
    Vec2 min = XZ(route->Points().front());
    Vec2 max = min;
    for (const Vec3 point : route->Points()) {
        min = Min(min, XZ(point));
        max = Max(max, XZ(point));
    }
    const Rect area = Rect::Between(min, max).Grown(RouteMargin);
    // A short route is not enlarged beyond the closest span that Zoom allows.
    ShowArea(area.Center(), std::max(ClosestSpan, SpanToShow(area, Map().Frame())));
}

void CityNavigation::RefreshMap()
{
    map->Refresh(SelectionLine());
}

// The first case that applies wins: the failed search for parking, then the selection, then the
// walking route, and last the general legend.
std::string CityNavigation::SelectionLine() const
{
    if (noParkingFound)
        return "Парковки пока не отмечены на карте";
    if (selected)
        return fmt::format("{} • {} м · нажмите «Отслеживать»", selected->title,
                           Math::RoundToInt(Distance(PlayerPosition(), selected->position)));
    if (ActiveWalkRoute())
        return "Бирюзовая линия — путь пешком · золотой маркер — цель";
    return "Бирюзовая стрелка — вы · золотой маркер — цель · синие P — парковки (машины могут быть "
           "заняты)";
}

std::string CityNavigation::DistanceLine() const
{
    // A route is rounded up and a straight distance to the nearest metre: with 0.3 metres left the
    // first reads 1 and the second 0.
    if (const auto route = ActiveWalkRoute())
        return fmt::format("{} м по дорожкам", Math::CeilToInt(route->Metres()));
    if (const auto target = TargetPosition())
        return fmt::format("{} м до цели", Math::RoundToInt(Distance(PlayerPosition(), *target)));
    return {};
}

void CityNavigation::ScanPeople()
{
    const auto metresAway = [origin = PlayerPosition()](Vec2 point) {
        return Distance(point, origin);
    };
    nearby.clear();
    for (const AmbientCitizen& citizen : Objects::Each<AmbientCitizen>())
        if (citizen.visual && citizen.visual->ActiveSelf() &&
            metresAway(XZ(citizen.Position())) < CitizenRangeMetres)
            nearby.push_back(XZ(citizen.Position()));
    std::ranges::sort(nearby, {}, metresAway);
    // The list is sorted by now, so the cut removes the farthest citizens. Players are added after
    // it and can't be crowded out: 30 citizens in range and 3 other players give 24 + 3 = 27
    // points.
    nearby.resize(std::min(nearby.size(), MostCitizensShown));

    // Other players are listed at any distance, without the range that limits citizens.
    for (const NetworkPlayer& other : Objects::Each<NetworkPlayer>())
        if (player != &other && other.IsSpawned())
            nearby.push_back(XZ(other.Position()));
}

} // namespace Zolvan
