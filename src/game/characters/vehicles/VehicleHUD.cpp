/*
 * Builds the driver's overlay in code and keeps it in step with the seat. Create makes the root,
 * the touch controls, the status box and the buttons once, and the same overlay then serves later
 * seats. The controls are only held here: the input controller reads their values through the
 * public fields. Each frame hides the canvas behind a modal window and tints the controls in use,
 * while the texts are renewed on a slower timer. Exit and reset go through the seat that the input
 * controller has at the moment of the press.
 */
#include "game/characters/vehicles/VehicleHUD.h"

#include "engine/os/Device.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

namespace {

constexpr int SortingOrder = 25;
// Five times a second: often enough to read, without formatting the text on each frame.
constexpr double RefreshSeconds = 0.2;
/// The Kremlin's rule is shown this many metres before it stops the vehicle.
constexpr float PeaceWarningDistance = 2;
constexpr Vec2 ControlSize{175, 155};
constexpr Color ControlColor{0.055f, 0.22f, 0.28f, 0.9f};
constexpr Color ButtonColor{0.08f, 0.3f, 0.36f, 0.95f};
constexpr Color StatusColor{0.02f, 0.05f, 0.08f, 0.9f};

struct Control {
    Ref<VehicleTouchControl> VehicleHUD::*field;
    const char* name;
    const char* caption;
    Vec2 anchor;
    Vec2 position;
};

// Each row names the field that BuildControls fills, so building, resetting and tinting all run
// over this one table. A control left out of it would stay an empty reference, and Refresh and the
// input controller use theirs without a test.
constexpr Control Controls[] = {
    {&VehicleHUD::Left, "VehicleLeft", "ВЛЕВО", Anchor::BottomLeft, {140, 150}},
    {&VehicleHUD::Right, "VehicleRight", "ВПРАВО", Anchor::BottomLeft, {335, 150}},
    {&VehicleHUD::Gas, "VehicleGas", "ГАЗ", Anchor::BottomRight, {-130, 155}},
    {&VehicleHUD::Brake, "VehicleBrake", "ТОРМОЗ / R", Anchor::BottomRight, {-335, 155}},
    {&VehicleHUD::Handbrake, "VehicleHandbrake", "РУЧНИК", Anchor::BottomRight, {-130, 370}},
    {&VehicleHUD::Rise, "HoverRise", "ВВЕРХ · Q", Anchor::BottomLeft, {140, 370}},
    {&VehicleHUD::Lower, "HoverLower", "ВНИЗ · Z", Anchor::BottomLeft, {335, 370}},
};

void SetCaption(const VehicleTouchControl& control, const char* caption)
{
    // Finds the label that BuildControls put under the plate, so a control needs a text among its
    // children.
    control.Object().GetInChildren<UiText>()->text = caption;
}

void AddButton(SceneObject& area, std::string name, std::string caption, Vec2 anchor, Vec2 position,
               std::function<void()> action)
{
    const UiButton& button =
        UiKit::Button(area, std::move(caption), position, {250, 70}, std::move(action), anchor, 22);
    button.Object().SetName(std::move(name));
    button.Background().color = ButtonColor;
}

} // namespace

VehicleHUD& VehicleHUD::Create(VehicleInputController& owner)
{
    const ActivationHold hold;
    SceneObject& root = SceneObject::Create("VehicleHUD", owner.Object().GetScene());
    auto& hud = root.Add<VehicleHUD>();
    // Has to be set before BuildButtons, whose actions copy this reference when they are made.
    hud.input = owner;
    hud.canvas = UiKit::Canvas(root, SortingOrder);

    SceneObject& area = UiKit::Cover(root, "SafeArea").Object();
    area.Add<SafeAreaPanel>();
    hud.BuildControls(area);
    // Beside the radar: the top centre is the job card's, and below that are road and vehicle.
    const UiImage& box =
        UiKit::Card(area, "VehicleSpeed", {-426, -281}, {396, 110}, Anchor::TopRight, StatusColor);
    hud.status = UiKit::Label(box, "", {}, {380, 96}, 23);
    hud.status->bestFitMinimum = 15;
    hud.BuildButtons(area);
    return hud;
}

void VehicleHUD::BuildControls(SceneObject& area)
{
    UiRect& lookArea = UiKit::Cover(area, "VehicleLook");
    lookArea.Span({0.34f, 0.2f}, {1, 0.82f});
    UiKit::Fill(lookArea, Color::Clear);
    Look = lookArea.Object().Add<TouchLookArea>();

    for (const Control& control : Controls) {
        const UiImage& plate = UiKit::Card(area, control.name, control.position, ControlSize,
                                           control.anchor, ControlColor);
        UiKit::Label(plate, control.caption, {}, ControlSize, 24);
        // The control sits on the same object as the plate's image, which OnFrame relies on to
        // tint it.
        this->*control.field = plate.Object().Add<VehicleTouchControl>();
    }
}

void VehicleHUD::BuildButtons(SceneObject& area)
{
    // The action holds its own reference to the input controller and asks for the seat only when
    // pressed, because the seat changes while the button stays. With no seat the press does
    // nothing.
    AddButton(area, "VehicleExit", Device::IsPhone() ? "Выйти" : "Выйти · E", Anchor::TopRight,
              {-140, -180}, [input = input] {
                  if (input && input->Seat())
                      input->Seat()->RequestExit();
              });
    AddButton(area, "VehicleReset", "Вернуть транспорт", Anchor::Bottom, {0, 65}, [input = input] {
        if (input && input->Seat())
            input->Seat()->Vehicle()->RequestDevelopmentReset();
    });
}

void VehicleHUD::ResetInput()
{
    for (const Control& control : Controls) {
        // Fields are still empty until BuildControls has run, so each is tested.
        if (const auto& button = this->*control.field)
            button->ResetInput();
    }
    if (Look)
        Look->ResetInput();
}

void VehicleHUD::OnFrame()
{
    // Both can be missing: the input controller may be gone, and a seat may have no local driver.
    const auto seat = input ? input->Seat() : nullptr;
    const auto driver = seat ? seat->LocalDriver() : nullptr;
    const bool covered = driver && driver->ModalOpen();
    // Only the canvas is switched off, not this object, so that OnFrame goes on and can show it
    // again when the window closes.
    canvas->SetEnabled(!covered);
    // Repeated while the window is open, so that a pedal held when it appeared does not stay
    // pressed beneath it.
    if (covered)
        ResetInput();
    for (const Control& control : Controls) {
        const VehicleTouchControl& button = *(this->*control.field);
        button.Require<UiImage>().color = button.Value() > 0 ? UiTheme::Selected : ControlColor;
    }
    // The seat is tested first, so the timer does not start without one and the first frame with a
    // seat is not held up by it.
    if (seat && refreshes.TryStart(RefreshSeconds))
        Refresh(*seat);
}

void VehicleHUD::Refresh(const VehicleSeat& seat)
{
    const VehiclePhysics& physics = *seat.Vehicle()->Physics();
    // The overlay outlives a seat, so the captions are set again for whichever kind of vehicle is
    // driven now.
    SetCaption(*Brake, physics.twoWheeler ? "ТОРМОЗ" : "ТОРМОЗ / R");
    SetCaption(*Handbrake, physics.hovercraft ? "ПОСАДКА" : physics.twoWheeler ? "СТОП" : "РУЧНИК");
    // Matches ReadControls, which takes lift from these two only on a hovercraft.
    Rise->Object().SetActive(physics.hovercraft);
    Lower->Object().SetActive(physics.hovercraft);
    // The speed is negative in reverse, so its size is shown: -21.7 reads as 22.
    status->text = fmt::format("{} · {} км/ч\n{}\n{}", seat.vehicleName,
                               Math::RoundToInt(std::abs(seat.Vehicle()->Motion().Speed)),
                               physics.hovercraft ? "Q/Z — высота · пробел — посадка"
                                                  : "Водитель: вы · выход после остановки",
                               Hint(seat));
}

std::string VehicleHUD::Hint(const VehicleSeat& seat) const
{
    // The first that applies wins: the seat's notice, the Kremlin's rule, the loading of the
    // district, then the plain help.
    if (std::string notice = input->Notice(); !notice.empty())
        return notice;
    // A footprint of 3 m is tested as 5 m, so the warning comes while there is still room to turn
    // away.
    const float radius = seat.Vehicle()->Physics()->PeaceRadius() + PeaceWarningDistance;
    if (KremlinPeaceZone::Contains(seat.Position(), radius))
        return "Кремль · вход только пешком";
    // No active streamer means nothing to wait for.
    if (const auto streamer = WorldChunkStreamer::Active(); streamer && !streamer->Ready())
        return "Загрузка района…";
    return Device::IsPhone() ? "Газ · Поворот · Тормоз" : "W — газ · A/D — поворот · S — тормоз";
}

} // namespace Zolvan
