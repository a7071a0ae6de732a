/*
 * Lists the weapon catalog as rows with a button to buy and one to equip. The constructor creates
 * a row per weapon and stores its id, by which Refresh later looks up price, ownership and what is
 * in hand. The buttons only send requests to the combat component; the rows change when a later
 * Refresh reads the new state.
 */
#include "hud/panels/city/ArsenalPanel.h"

#include "game/conflict/combat/NetworkCombat.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/player/NetworkWallet.h"
#include "hud/panels/Coins.h"

namespace Zolvan {
namespace {

constexpr Color InHandColor{0.45f, 1, 0.86f};

// A firearm shows its magazine and a range in whole metres. Other weapons show two decimals,
// because rounding would turn a reach of 1.4 m into 1 m.
std::string Describe(const WeaponSpec& weapon)
{
    if (weapon.Firearm())
        return fmt::format("{}\nУрон {} · {} патр. · {:.0f} м", weapon.Name, weapon.Damage,
                           weapon.Magazine, weapon.Range);
    return fmt::format("{}\nУрон {} · дистанция {} м", weapon.Name, weapon.Damage,
                       Text::Decimal(weapon.Range, 2));
}

} // namespace

ArsenalPanel::ArsenalPanel(CompactCityHud& hud) : HudPanel(hud)
{
    AddMenuShortcut("Снаряжение", [this] { Open(); });
    SceneObject& card = BuildWindow("ArsenalPanel", {1080, 960});
    UiKit::Title(card, "АРСЕНАЛ 407 / СНАРЯЖЕНИЕ", {0, 425}, {1000, 55}, 32);
    summary = UiKit::Label(card, {}, {0, 358}, {1000, 68}, 20);

    // Makes a handler for a given id. The id is copied into the handler, which outlives this
    // constructor.
    const auto equip = [this](uint16_t id) {
        return [this, id] { Own<NetworkCombat>()->RequestEquip(id); };
    };
    for (const WeaponSpec& weapon : WeaponCatalog::All) {
        // The rows built so far set the height: 278, then 196, then 114.
        const float y = 278 - 82 * float(rows.size());
        const auto buy = [this, id = weapon.Id] { Own<NetworkCombat>()->RequestBuyWeapon(id); };
        UiKit::Inset(card, "Weapon", {-14, y}, {1000, 76});
        rows.push_back({weapon.Id,
                        UiKit::LeftLabel(card, Describe(weapon), {-240, y}, {510, 74}, 20),
                        UiKit::Button(card, "Купить", {126, y}, {205, 60}, buy, Anchor::Center, 20),
                        UiKit::Button(card, "Взять", {365, y}, {205, 60}, equip(weapon.Id),
                                      Anchor::Center, 20)});
    }
    // Disarming is equipping the bare hands entry, so it takes the same request path as a weapon.
    disarm = UiKit::Button(card, "Без оружия", {-255, -420}, {480, 60},
                           equip(WeaponCatalog::BareHands.Id));
    UiKit::Button(card, "Закрыть", {255, -420}, {480, 60}, [this] { Close(); });
}

void ArsenalPanel::Refresh()
{
    const NetworkCombat& combat = *Own<NetworkCombat>();
    const int64_t balance = Own<NetworkWallet>()->BalanceKopeks();
    const bool hasRoom = Own<NetworkInventory>()->HasFreeSlot();
    // The second line names the first obstacle to buying: no vendor nearby comes before a full
    // backpack.
    summary->text =
        fmt::format("В руках: {} · {} ₽{}\n{}", combat.Weapon().Name, Coins(balance),
                    combat.EquipmentAllowed() ? "" : " · оружие меняют пешком, вне Кремля",
                    !combat.NearbyVendor()
                        ? "Покупка у оружейников: южная улица, рядом с тренировочной площадкой."
                    : hasRoom ? "Покупка за игровые монеты у оружейника."
                              : "Освободите место в рюкзаке");

    for (const Row& row : rows) {
        const int64_t price = WeaponCatalog::Get(row.weapon).Price;
        const bool owned = combat.OwnsWeapon(row.weapon);
        const bool inHand = combat.Equipped() == row.weapon;
        row.label->color = inHand ? InHandColor : Color::White;
        row.buy->SetCaption(owned ? "Есть" : Coins(price) + " монет");
        // Mirrors the hints above: the request channel must be free, the combat component must
        // allow the purchase, and money and a free slot must be there. Price and balance are
        // compared in the same unit, the one that Coins formats.
        row.buy->interactable = combat.buyRequests.Ready() && combat.CanBuyWeapon(row.weapon) &&
                                balance >= price && hasRoom;
        row.equip->SetCaption(inHand ? "В руках" : "Взять");
        // The weapon in hand cannot be taken again, so its button shows the state and does not
        // respond.
        row.equip->interactable =
            combat.equipRequests.Ready() && combat.CanEquip(row.weapon) && !inHand;
    }
    // With nothing equipped, which is id 0, there is nothing to put away.
    disarm->interactable = combat.equipRequests.Ready() &&
                           combat.CanEquip(WeaponCatalog::BareHands.Id) && combat.Equipped() != 0;
}

} // namespace Zolvan
