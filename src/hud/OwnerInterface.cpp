/*
 * Builds the object tree of the local player's interface and wires its components together. The
 * touch controls sit directly on the canvas, while the interaction button, the map and the HUD go
 * under a panel that keeps to the safe area. One loaded atlas serves both the flight bounds and
 * the map, and the map and the HUD share one player reference.
 */
#include "hud/OwnerInterface.h"

#include "engine/scene/Resources.h"
#include "engine/ui/text/Font.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "hud/CompactCityHud.h"
#include "hud/map/CityNavigation.h"

namespace Zolvan {
namespace {

using namespace UiKit;

constexpr int SortingOrder = 0;

void AddJoystick(SceneObject& canvas)
{
    // Positions are centres measured from the anchor: 200 with a size of 240 leaves 80 units to
    // the left and bottom edges.
    UiImage& base = Fill(Box(canvas, "Joystick", {200, 200}, {240, 240}, Anchor::BottomLeft),
                         UiTheme::Overlay.WithAlpha(0.35f));
    base.plate = {UiPlate::Round, 3, Color::White.WithAlpha(0.45f)};
    UiImage& knob = Fill(Box(base, "Handle", {}, {88, 88}), UiTheme::Accent.WithAlpha(0.9f));
    knob.plate = {UiPlate::Round, 3, Color::White.WithAlpha(0.6f), 8, 0.25f};
    // The knob lies over the base, so a touch on it has to pass through to the base, which carries
    // the joystick component.
    knob.takesHits = false;
    base.Object().Add<MobileJoystick>().handle = knob.Frame();
}

void AddLookArea(SceneObject& canvas)
{
    UiImage& area = Fill(Cover(canvas, "LookArea"), Color::Clear);
    // From the bottom centre to the top right corner, which leaves the left half of the screen to
    // the joystick.
    area.Frame().Span(Anchor::Bottom, Anchor::TopRight);
    area.Object().Add<TouchLookArea>();
}

/// In the thumb's reach, between the talk button and the radar.
void AddInteractionView(SceneObject& parent)
{
    InteractionView& view = Cover(parent, "Interaction").Object().Add<InteractionView>();
    UiButton& button =
        Button(view, "ActionButton", {-185, 432}, {320, 80}, {}, Anchor::BottomRight);
    button.Background().color = UiTheme::Selected;
    button.Background().plate.borderColor = UiTheme::Accent;
    // The caption starts empty; the view gets hold of it below as its action text.
    button.Caption().text.clear();
    button.Caption().bestFitMinimum = 15;
    view.actionRoot = button.Object();
    view.actionButton = button;
    view.actionText = button.Caption();
}

} // namespace

SceneObject& AddOwnerInterface(SceneObject& player)
{
    const auto atlas = Resources::Load<CityMapAtlas>(CityMapAtlas::Path);
    player.Add<AccountDebugFlight>().cityBounds = atlas->worldBounds;
    SceneObject& canvas = player.CreateChild("LocalUI");
    // Nothing here switches the canvas on again, so the caller receives it inactive and decides
    // when it appears.
    canvas.SetActive(false);
    Canvas(canvas, SortingOrder);
    AddJoystick(canvas);
    AddLookArea(canvas);

    SceneObject& safeArea = Cover(canvas, "SafeArea").Object();
    safeArea.Add<SafeAreaPanel>();
    AddInteractionView(safeArea);

    CityNavigation& navigation = Cover(safeArea, "CityNavigation").Object().Add<CityNavigation>();
    navigation.player = player.Get<NetworkPlayer>();
    navigation.atlas = atlas;

    CompactCityHud& hud = Cover(safeArea, "CompactCityHud").Object().Add<CompactCityHud>();
    hud.player = navigation.player;
    hud.menuFont = Font::Default();
    return canvas;
}

} // namespace Zolvan
