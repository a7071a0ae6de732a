/*
 * Binds the attack buttons and keys to requests on NetworkCombat and redraws the controls each
 * frame. OnFrame derives one shown flag from the court, transport and peace zone and one ready
 * flag from whether the fighter can act and is not reloading, then hands them to the weapon and
 * boxing parts. Clicks and keys alike end in combat->Request, or in RequestReload for the
 * magazine.
 */
#include "hud/views/CombatHud.h"

#include "game/characters/input/DesktopInput.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/UiKit.h"
#include "hud/views/AutomaticFireInput.h"

namespace Zolvan {
namespace {

struct Combination {
    CombatAction action;
    std::string_view caption;
    std::string_view lockedCaption;
};

// Shares its index with the boxing buttons, so the order here is also their order on screen from
// left to right.
constexpr Combination Combinations[] = {
    {CombatAction::Jab, "Джеб · 1", "Джеб"},
    {CombatAction::Hook, "Хук · 2", "Хук"},
    {CombatAction::Uppercut, "Апперкот · 3", "Апперкот"},
};

constexpr std::pair<Key, CombatAction> AttackKeys[] = {
    {Key::Digit1, CombatAction::Jab},      {Key::Digit2, CombatAction::Hook},
    {Key::Digit3, CombatAction::Uppercut}, {Key::F, CombatAction::Punch},
    {Key::G, CombatAction::Kick},          {Key::T, CombatAction::Shoot},
};

} // namespace

void CombatHud::OnCreated()
{
    // A click sends a single request through bind below, while this component repeats the shot as
    // long as the button is held.
    shoot->Object().Add<AutomaticFireInput>().combat = combat;

    const auto bind = [this](UiButton& button, CombatAction action) {
        button.Clicked.Subscribe(*this, [this, action] { combat->Request(action); });
    };
    bind(*punch, CombatAction::Punch);
    bind(*kick, CombatAction::Kick);
    bind(*shoot, CombatAction::Shoot);
    reload->Clicked.Subscribe(*this, [this] { combat->RequestReload(); });

    // The punch button is the pattern: the boxing buttons take its parent, size and anchor, and
    // stand at x -175, 0 and 175.
    const UiRect& pattern = punch->Require<UiRect>();
    for (size_t i = 0; i < boxing.size(); ++i) {
        const Combination& combination = Combinations[i];
        UiButton& button =
            UiKit::Button(punch->Object().Parent(), std::string(combination.caption),
                          {175.0 * i - 175, 180}, pattern.size, {}, pattern.anchorMin, 20);
        button.Object().SetName(fmt::format("Boxing_{}", ToString(combination.action)));
        bind(button, combination.action);
        boxing[i] = button;
    }
}

// Tells whether this HUD uses the fire key for that player. The shoot button must be on show, as
// the last frame left it, and the player able to act. Without a HUD the answer is false.
bool CombatHud::TakesFireKey(const SceneObject& player)
{
    const Ref<CombatHud> hud = player.GetInChildren<CombatHud>();
    return hud && hud->shoot->Object().ActiveSelf() && hud->combat->CanActLocally();
}

void CombatHud::OnFrame()
{
    // Around a court G belongs to the ball. Whoever may not play, such as a wanted player, keeps
    // the other attacks up to its lines.
    const Ref<NetworkSportCourt> court = NetworkSportCourt::Around(combat->Position());
    // Whoever may play counts as on the court throughout the area found by Around(), others only
    // inside its lines.
    const bool onCourt = court && (court->Contains(combat->Position(), 0) ||
                                   combat->Require<NetworkLifestyle>().CanPlaySport());
    const bool shown =
        !onCourt && !combat->Require<NetworkPlayer>().InTransport() && !combat->InPeaceZone();
    const bool canAct = combat->CanActLocally();
    const bool ready = canAct && !combat->Reloading();

    UiKit::SetActive(punch, shown);
    UiKit::SetActive(kick, shown && !court);
    punch->interactable = ready && combat->LimbAllows(CombatAction::Punch);
    kick->interactable = ready && combat->LimbAllows(CombatAction::Kick);
    punch->SetCaption(combat->Weapon().Blade() ? "Рубить · F" : "Удар · F");
    RefreshWeaponControls(shown && combat->HasFirearm(),
                          ready && combat->HasFirearm() && combat->LimbAllows(CombatAction::Shoot));
    RefreshCombinations(shown, ready);
    if (canAct && !onCourt)
        ReadKeys(!court);
}

void CombatHud::RefreshWeaponControls(bool shown, bool ready)
{
    UiKit::SetActive(shoot, shown);
    UiKit::SetActive(reload, shown);
    UiKit::SetActive(ammo, shown);
    shoot->interactable = ready && combat->ReadyToFire();
    reload->interactable = ready && combat->Ammo() < combat->MagazineCapacity();

    // Overheating is reported ahead of a reload, and the round count shows only when neither
    // applies.
    if (combat->UsesHeat() && combat->Overheated())
        ammo->text = "ПЕРЕГРЕВ · охлаждение…";
    else if (combat->Reloading())
        ammo->text = "Перезарядка…";
    else
        UiKit::Print(*ammo, "{} {}/{}", combat->Weapon().Name, combat->Ammo(),
                     combat->MagazineCapacity());
}

// Moves not yet known stay visible but disabled, and their caption gives the required boxing level
// in place of the key.
void CombatHud::RefreshCombinations(bool shown, bool ready)
{
    for (size_t i = 0; i < boxing.size(); ++i) {
        const auto& [action, caption, lockedCaption] = Combinations[i];
        const bool known = combat->Knows(action);
        UiKit::SetActive(boxing[i], shown);
        boxing[i]->interactable = ready && known && combat->LimbAllows(action);
        if (known)
            boxing[i]->SetCaption(caption);
        else
            UiKit::Print(boxing[i]->Caption(), "{} · ур. {}", lockedCaption,
                         NetworkCombat::RequiredBoxing(action));
    }
}

// Checks each key on its own, so two keys pressed in one frame send two requests, in table order.
// With mayKick false only the kick is dropped and the other attacks still go through.
void CombatHud::ReadKeys(bool mayKick)
{
    for (const auto& [key, action] : AttackKeys) {
        if (DesktopInput::Pressed(key) && (mayKick || action != CombatAction::Kick))
            combat->Request(action);
    }
    if (DesktopInput::Pressed(Key::R))
        combat->RequestReload();
}

} // namespace Zolvan
