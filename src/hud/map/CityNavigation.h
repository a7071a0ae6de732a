#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "hud/map/CityMapAtlas.h"

#include <optional>
#include <span>

namespace Zolvan {

class CityMapSurface;
class CompactCityHud;
class CourierHud;
class FullMapView;
class NetworkPlayer;
class QuestJournal;
class RadarView;
class UiInputField;
class UiRect;
class WorkNavigation;

/// The owner's radar and full-screen city map. Both are north-up, and their points lie on the map
/// plane: world x and z in metres.
class CityNavigation final : public Component {
public:
    Ref<NetworkPlayer> player;
    std::shared_ptr<const CityMapAtlas> atlas;

    CityNavigation();
    ~CityNavigation() override;

    static Vec2 XZ(Vec3 position) { return {position.x, position.z}; }

    /// Closes every other view, and shows the player or the whole walking route.
    void Open();
    void Close();
    void Toggle();
    bool IsOpen() const;

    bool RadarVisible() const;
    void ToggleRadar();
    CityMapSurface& Radar() const;
    CityMapSurface& Map() const;
    UiRect& RadarRect() const;

    void Pan(Vec2 metres);
    /// Above 1 zooms out.
    void Zoom(float factor);
    void CenterPlayer();
    void FitCity();

    /// Selects the point, or a place that is drawn close to it.
    void Pick(Vec2 point);
    std::vector<CityMapPlace> SearchPlaces(std::string_view query) const;
    void SelectPlace(const CityMapPlace& place);
    /// Selects the place nearest to the player that the filter accepts; false when there is none.
    bool SelectNearest(bool (*accepts)(const CityMapPlace&));
    void SelectNearestParking();
    /// Has the journal track the selection, and closes the map.
    void TrackSelection();
    /// Drops the selection, and the target too unless a running task leads there.
    void ClearWaypoint();

    std::optional<Vec2> SelectionPosition() const;
    bool IsSelected(const CityMapPlace& place) const;
    /// What the journal tracks, or else the courier's goal.
    std::optional<Vec2> TargetPosition() const;
    /// Empty unless the work target is tracked and there is a way to walk to it.
    Ref<WorkNavigation> ActiveWalkRoute() const;
    Vec2 PlayerPosition() const;
    /// None without an atlas.
    std::span<const CityMapPlace> Places() const;
    /// The people that the radar shows.
    std::span<const Vec2> Nearby() const { return nearby; }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    void ShowArea(Vec2 center, float span);
    void FrameWalkRoute();
    void RefreshMap();
    std::string SelectionLine() const;
    std::string DistanceLine() const;
    void ScanPeople();

    std::unique_ptr<RadarView> radar;
    std::unique_ptr<FullMapView> map;
    Ref<CompactCityHud> workHud;
    Ref<CourierHud> courierHud;
    Ref<QuestJournal> journal;
    Ref<SceneObject> waypoint;
    std::optional<CityMapPlace> selected;
    std::vector<Vec2> nearby;
    Cooldown nextScan;
    Cooldown nextDraw;
    bool noParkingFound = false;
};

} // namespace Zolvan
