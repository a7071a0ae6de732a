/*
 * Drives the radar and the full map in one run and checks what the player sees and may do after
 * each step. Script enters the world, binds the map and the journal that the steps share, then
 * runs the steps in a set order. That order matters: PickLandmark sets the target that
 * CarryPinAcrossCity expects to find after a long trip, and views are closed before the checks
 * that want no open modal. In phone mode, taps and keys are announced with marks and then awaited.
 */
#include "engine/os/Window.h"
#include "engine/ui/Ui.h"
#include "game/characters/motor/PlayerMotor.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapMarkers.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"
#include "hud/views/InventoryView.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// A point on the map plane, X and Z only, while TukaySquare is a full world position. On that
// plane the two lie about 1782 units apart, from offsets of 1011 and 1467.
constexpr Vec2 Suyumbike{24, 272};
constexpr Vec3 TukaySquare{1035, -13.9, -1195};

/// The radar and the city map: layout, projection, picking and tracking, and the map as a modal
/// view.
class NavigationSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "Logs/Navigation/{}.png",
                .phoneFile = "navigation-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        if (!PhoneMode())
            Press("ClientButton");
        co_await EnterWorld("AUTHENTICATED_WORLD", 55);
        map = Own<CityNavigation>();
        journal = Own<QuestJournal>();
        Check(map->atlas && map->atlas->texture, "BAKED_ATLAS_BOUND");
        Check(map->atlas->places.size() > 7, "CITY_LANDMARKS");
        Daylight();
        co_await Seconds(0.5);

        CheckRadar();
        co_await Shot("radar");
        co_await OpenMap();
        co_await PickLandmark();
        CheckViewsReplaceMap();
        if (PhoneMode()) {
            // Nothing in this script presses the key. It sets the mark and waits for the map to
            // react, so the input has to come from elsewhere.
            Mark("KEY open");
            co_await Until([this] { return map->IsOpen(); }, "M_KEY_OPENS_MAP", 15);
            Mark("KEY close");
            co_await Until([this] { return !map->IsOpen(); }, "ESC_KEY_CLOSES_MAP", 15);
        }

        map->ToggleRadar();
        Check(!map->RadarVisible() && !player->ModalOpen(), "RADAR_COLLAPSES_WITHOUT_BLOCKING");
        co_await Shot("collapsed");
        // The second toggle undoes the first, so the radar is back before the trip across the
        // city.
        map->ToggleRadar();
        co_await CarryPinAcrossCity();
    }

    void CheckRadar()
    {
        // A view still open here would fail the check for no open modal, so it is closed first.
        hud->Close();
        Check(!map->IsOpen() && map->RadarVisible() && !player->ModalOpen(),
              "COMPACT_AFTER_DISMISSING_WELCOME");

        const Vec2 screen = Window::Size();
        const auto corners = map->RadarRect().ScreenCorners();
        const Vec2 size = corners[2] - corners[0];
        Check(corners[0].x > 0.75f * screen.x && corners[2].y < 0.85f * screen.y,
              "RADAR_IN_FREE_RIGHT_MARGIN");
        // The limit scales with the window: at 1920 by 1080 it is 82944 square pixels, so a square
        // radar must stay under 288 a side.
        Check(size.x * size.y < 0.04f * screen.x * screen.y, "RADAR_UNDER_FOUR_PERCENT");
        Check(Distance(map->Radar().Unproject(map->Radar().Project(Suyumbike)), Suyumbike) < 0.001f,
              "PROJECTION_ROUND_TRIP");
        // Other UI may lie at the centre of the screen. Only hits below the map's own object count
        // as a failure.
        Check(Where(Ui::HitsAt(screen / 2),
                    [this](const SceneObject& hit) { return hit.IsUnder(map->Object()); })
                  .empty(),
              "RADAR_LEAVES_CENTRAL_VIEW_UNBLOCKED");
        Check(map->TargetPosition(), "CURRENT_TASK_ON_RADAR");

        constexpr Vec2 FarAway{300, 900};
        // Clamping each axis alone would turn {300, 900} into {80, 80}, about 27 degrees off the
        // true bearing, and fail the angle check. The length limit of 114 sits just above 113.1,
        // the distance to the corner of a box that reaches 80 on both axes.
        const Vec2 marker = CityMapMarkers::ClampBearing(FarAway, {80, 80});
        Check(Angle(Vec3::FromXZ(marker), Vec3::FromXZ(FarAway)) < 0.01f && marker.Length() < 114,
              "DISTANT_MARKER_PRESERVES_BEARING");
    }

    Routine OpenMap()
    {
        if (PhoneMode()) {
            Mark("TAP " + TapPoint(map->RadarRect()));
            co_await Until([this] { return map->IsOpen(); }, "TOUCH_OPENS_MAP", 15);
        } else {
            map->Open();
        }
        co_await CheckAfter(
            0.4,
            [&] {
                return map->IsOpen() && player->ModalOpen() && !player->CanUseActions() &&
                       !player->motor->Enabled();
            },
            "MAP_BLOCKS_GAMEPLAY");
        Check(map->Object().Find("FullMap")->Require<UiCanvas>().sortingOrder > 100,
              "MAP_ABOVE_SERVICE_BUTTONS");
        const Vec3 start = player->Position();
        // The stick is pushed forward on purpose: with the map open, the position has to stay
        // within 0.1 of the start.
        co_await DriveJoystick({0, 100}, 0.3);
        Check(Distance(start, player->Position()) < 0.1f, "NO_WALK_WHILE_OPEN");
    }

    Routine PickLandmark()
    {
        const CityMapSurface& surface = map->Map();
        // The surface is a live reference, so the old span and centre are copied before each
        // change to have something to compare with.
        const float span = surface.span;
        map->Zoom(0.5f);
        Check(surface.span < span, "MAP_ZOOM");
        const Vec2 center = surface.center;
        map->Pan({100, 50});
        Check(Distance(surface.center, center) > 50, "MAP_PAN");
        map->CenterPlayer();
        Check(Distance(surface.center, player->Position().XZ()) < 0.1f, "RECENTER_PLAYER");
        map->FitCity();
        Check(surface.span >= map->atlas->worldBounds.width, "FIT_CITY");

        map->Pick(Suyumbike);
        Check(map->SelectionPosition(), "PICK_LANDMARK");
        co_await Shot("map");
        // Tracking has to close the map by itself, as no Close call comes before the check.
        map->TrackSelection();
        Check(!map->IsOpen() && !player->ModalOpen() && player->CanUseActions(),
              "TRACK_CLOSES_AND_RESTORES_CONTROLS");
        Check(journal->TrackedTitle() == "Сююмбике" && map->TargetPosition(),
              "TARGET_LINKED_TO_JOURNAL");
    }

    void CheckViewsReplaceMap()
    {
        // The map is not closed by hand here: opening the other view has to do that, while a modal
        // stays open throughout. Each view is closed afterwards, so no modal is left over for the
        // radar check that follows.
        map->Open();
        journal->Toggle();
        Check(!map->IsOpen() && journal->IsOpen() && player->ModalOpen(), "JOURNAL_REPLACES_MAP");
        journal->Close();

        InventoryView& bag = Own<InventoryView>();
        map->Open();
        bag.Toggle();
        Check(!map->IsOpen() && bag.IsOpen() && player->ModalOpen(), "INVENTORY_REPLACES_MAP");
        bag.Close();
    }

    Routine CarryPinAcrossCity()
    {
        co_await Travel(TukaySquare, {.requestLabel = "TRAVEL_TUKAY",
                                      .readyLabel = "DISTANT_STREAM_READY",
                                      .seconds = 25,
                                      .settleSeconds = 1});
        Check(Distance(map->Radar().center, player->Position().XZ()) < 1, "RADAR_FOLLOWS_OWNER");
        // This is still the landmark picked before the trip; a target that lived only in the
        // unloaded area would be gone by now.
        Check(map->TargetPosition() && Distance(*map->TargetPosition(), Suyumbike) < 1,
              "PIN_SURVIVES_CHUNK_UNLOAD");
        map->Open();
        map->CenterPlayer();
        co_await Shot("district");
        map->ClearWaypoint();
        Check(!journal->Tracked(), "CLEAR_PIN");
        map->Close();
        Check(player->CanUseActions(), "CONTROLS_RESTORED_AT_END");
    }

    Ref<CityNavigation> map;
    Ref<QuestJournal> journal;
};

const bool registered = SmokeRegistry::Add<NavigationSmokeTest>({.flag = "-zolvan-navigation-smoke",
                                                                 .objectName = "NavigationSmoke",
                                                                 .word = "NAVIGATION",
                                                                 .deadline = 240});

} // namespace
} // namespace Zolvan
