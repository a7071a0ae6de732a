/*
 * Drives the owner's role bar and the role panel. Each frame handles the menu key, looks for the
 * nearest target at intervals, redraws the texts and buttons, and only then reads the action and
 * Escape keys. The target found is shared by the notice, the button state and Act, so all three
 * speak of the same object.
 */
#include "hud/views/CityRoleHud.h"

#include "engine/render/Camera.h"
#include "game/characters/input/DesktopInput.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/UiKit.h"
#include "hud/ModalViews.h"

namespace Zolvan {
namespace {

// The target and its distance can be about this old, as they are reused between scans.
constexpr double ScanSeconds = 0.3;
/// A target further than this to a side is no longer ahead.
constexpr float AheadHalfWidth = 3;

} // namespace

void CityRoleHud::OnCreated()
{
    menuButton->Clicked.Subscribe(*this, &CityRoleHud::Toggle);
    closeButton->Clicked.Subscribe(*this, &CityRoleHud::Close);
    actionButton->Clicked.Subscribe(*this, &CityRoleHud::Act);
    cancelButton->Clicked.Subscribe(*this, [this] { role->RequestCancel(); });
    for (size_t i = 0; i < choices.size(); ++i) {
        choices[i]->Clicked.Subscribe(*this, [this, i] {
            role->RequestRole(static_cast<CityRole>(i));
            Close();
        });
    }
    panel->SetActive(false);
}

void CityRoleHud::Toggle()
{
    if (PanelOpen())
        return Close();
    ModalViews::Enter(role->Require<NetworkPlayer>(), *this);
    panel->SetActive(true);
}

// Leave pairs with the Enter in Toggle, so hide an open panel through this method rather than by
// SetActive alone.
void CityRoleHud::Close()
{
    panel->SetActive(false);
    ModalViews::Leave(role->Require<NetworkPlayer>(), *this);
}

void CityRoleHud::Act()
{
    if (selected.Object)
        role->RequestAction(selected.Object);
}

void CityRoleHud::OnFrame()
{
    if (!role->IsOwner())
        return;
    if (DesktopInput::Pressed(Key::J))
        Toggle();
    if (scans.TryStart(ScanSeconds))
        selected = role->Nearest();

    RefreshStatus();
    RefreshNotice();
    RefreshButtons();

    // Has to come after RefreshButtons, since the key relies on the interactable state set for
    // this frame.
    if (DesktopInput::Pressed(Key::H) && actionButton->interactable && !PanelOpen())
        Act();
    if (DesktopInput::Pressed(Key::Escape) && PanelOpen())
        Close();
}

void CityRoleHud::RefreshButtons()
{
    const NetworkPlayer& player = role->Require<NetworkPlayer>();
    const CityRoleSpec& spec = SpecOf(role->Role());
    const bool inReach = selected.Object && selected.Distance <= spec.reach && !role->Busy() &&
                         !role->CarryingLoot();

    // With a target in reach the button can stay visible but disabled, while the player may not
    // act.
    UiKit::SetActive(actionButton, inReach && !player.InTransport() && !PanelOpen());
    actionButton->interactable = inReach && player.CanUseActions() && role->CanAct();
    UiKit::Print(*actionText, "{} • H", spec.verb);
    UiKit::SetActive(cancelButton, role->Busy() && !PanelOpen());
    menuButton->interactable =
        !player.InTransport() && !role->Busy() && !role->Detained() && role->WantedSeconds() <= 0;
}

void CityRoleHud::RefreshStatus()
{
    const std::string_view name = NetworkCityRole::Name(role->Role());
    if (role->Detained())
        UiKit::Print(*status, "{} • Задержан: {} с", name, role->CustodySeconds());
    else if (role->WantedSeconds() > 0)
        UiKit::Print(*status, "{} • Розыск: {} с", name, role->WantedSeconds());
    else
        status->text = name;
}

void CityRoleHud::RefreshNotice()
{
    const std::string_view verb = NetworkCityRole::Verb(role->Role());
    // The first case that holds is shown: carried loot, then progress, then the target, then a
    // hint.
    if (role->CarryingLoot())
        notice->text = role->EscapeText();
    else if (role->Busy())
        UiKit::Print(*notice, "{}: {}%\nОставайтесь рядом с целью", verb, role->Progress());
    else if (selected.Object)
        UiKit::Print(*notice, "{} • {} • {} м\n{}", DirectionWord(), verb,
                     Math::RoundToInt(selected.Distance), role->Notice());
    else
        UiKit::Print(*notice, "{}\n{}", role->Notice(),
                     role->Role() == CityRole::Citizen ? "Службы и роли — J"
                                                       : "Сейчас рядом нет доступных вызовов");
}

// Needs a selected target. Turns the way to it into the camera's own axes, so the word changes as
// the camera turns: an offset of x 2, z 10 is ahead, x 5, z 10 is to the right, and any negative z
// is behind.
std::string_view CityRoleHud::DirectionWord() const
{
    const SceneObject& camera = role->Require<NetworkPlayer>().localCamera->Object();
    const Vec3 offset = camera.DirectionToLocal(selected.Object->Position() - role->Position());
    if (offset.z < 0)
        return "Сзади";
    if (std::abs(offset.x) <= AheadHalfWidth)
        return "Впереди";
    return offset.x > 0 ? "Справа" : "Слева";
}

} // namespace Zolvan
