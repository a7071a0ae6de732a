/*
 * Builds the account card out of UiKit pieces and returns references to the controls its owner
 * will drive. Build lays everything out once at a fixed design size. Fit then scales the whole
 * card to the room its parent offers, so positions and font sizes never need changing one by one.
 * No input is handled here: the caller subscribes to the buttons and reads the fields through the
 * returned struct.
 */
#include "game/session/connection/LoginPanel.h"

#include "engine/core/Application.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiText.h"
#include "game/shared/UiKit.h"

namespace Zolvan {
namespace {

constexpr Vec2 PanelSize{1100, 640};
/// The panel with the room it keeps around itself.
constexpr float WidthNeeded = 1150;
// Covers the 100 units the card hangs below the top of the safe area, plus 15 more. Change it
// together with the offset in Build.
constexpr float HeightReserved = 115;
constexpr Color PanelColor{0.025f, 0.055f, 0.08f, 0.98f};
constexpr Color FieldColor{0.16f, 0.23f, 0.28f, 1};
constexpr Color ButtonColor{0.12f, 0.37f, 0.42f, 1};

UiInputField& AddField(SceneObject& panel, std::string name, std::string caption, float y,
                       int limit)
{
    UiKit::Label(panel, std::move(caption), {-400, y}, {180, 55}, 28);
    UiInputField& field = UiKit::InputField(panel, std::move(name), {80, y}, {760, 62}, 28, limit);
    field.Require<UiImage>().color = FieldColor;
    return field;
}

UiButton& AddButton(SceneObject& panel, std::string name, std::string caption, Vec2 position,
                    Vec2 size)
{
    UiButton& button =
        UiKit::Button(panel, std::move(caption), position, size, {}, Anchor::Center, 27);
    button.Object().SetName(std::move(name));
    button.Background().color = ButtonColor;
    return button;
}

} // namespace

LoginPanel LoginPanel::Build(SceneObject& safeArea)
{
    UiImage& card =
        UiKit::Card(safeArea, "AccountLoginPanel", {0, -100}, PanelSize, Anchor::Top, PanelColor);
    // The card hangs from its top edge, so scaling it in Fit leaves that edge where it is.
    card.Frame().pivot = Anchor::Top;
    SceneObject& root = card.Object();

    LoginPanel panel;
    panel.root = root;
    UiKit::Title(root, "Zolvan · Бесплатная альфа · 18+", {0, 265}, {1020, 60}, 36);
    UiKit::Label(root, "Только для совершеннолетних · Насилие, кровь, алкоголь", {0, 215},
                 {1020, 30}, 20)
        .color = UiTheme::Muted;
    panel.login = AddField(root, "Login", "Логин", 125, LongestLogin);
    panel.password = AddField(root, "Password", "Пароль", 45, LongestPassword);
    panel.password->masked = true;
    panel.status = UiKit::Label(root, "Войдите в свой тестовый аккаунт.", {0, -55}, {1000, 95}, 27);
    panel.signIn = AddButton(root, "LoginButton", "Войти", {-160, -155}, {280, 70});
    panel.cancel = AddButton(root, "CancelLogin", "Отмена", {160, -155}, {280, 70});
    panel.logout = AddButton(root, "Logout", "Сменить аккаунт", {-250, -245}, {340, 65});
    UiKit::Label(root, "Клиент " + Application::Build().version + " · Zolvan", {260, -245},
                 {450, 60}, 24)
        .color = UiTheme::Muted;
    return panel;
}

void LoginPanel::Fit() const
{
    // The tighter direction decides. A room of 920 by 600 gives (600 - 115) / 640 = 0.76 for the
    // height and 920 / 1150 = 0.8 for the width, so the scale is 0.76.
    const Vec2 room = UiRect::Of(*root->Parent()).Extent();
    const float fitting = std::min((room.y - HeightReserved) / PanelSize.y, room.x / WidthNeeded);
    // The card never grows past its design size. The lower bound also keeps the scale positive
    // when the room is shorter than the reserved height.
    const float scale = Math::Clamp(fitting, 0.2f, 1);
    UiRect::Of(*root).scale = {scale, scale};
}

void LoginPanel::SetLocked(bool locked) const
{
    login->interactable = !locked;
    password->interactable = !locked;
    signIn->interactable = !locked;
    logout->interactable = !locked;
}

} // namespace Zolvan
