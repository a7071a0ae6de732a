/*
 * Builds the conflict part of a player's interface: the health bar with the unconscious panel, the
 * fighting buttons, and the role bar with its panel. AddConflictViews lays one safe-area rectangle
 * and hands it to three builders. Each adds a view component, then points it at a component of the
 * player and at the widgets it creates. The references are filled after Add, so a view must not be
 * enabled before its builder has finished: HealthView uses its health reference on enabling.
 */
#include "hud/views/ConflictViews.h"

#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/IncidentKind.h"
#include "game/shared/Money.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "hud/views/CityRoleHud.h"
#include "hud/views/CombatHud.h"
#include "hud/views/HealthView.h"

namespace Zolvan {
namespace {

using namespace UiKit;

constexpr int RolePanelOrder = 45;

struct RoleCard {
    Color stripe;
    std::string pitch;
};

std::string Pay(IncidentKind kind)
{
    return Money::Spelled(SpecOf(kind).reward) + " ₽";
}

// Entry i describes CityRoles[i], since AddRolePanel joins the two by index, so a new order of
// roles has to be repeated here. Too few entries still compile and leave blank cards at the end;
// too many do not compile.
const std::array<RoleCard, CityRoles.size()> RoleCards{{
    {Color::Hex(0x9fc4c9), "Обычная жизнь города, без вызовов"},
    {Color::Hex(0xf07a22), "Тушите пожары · " + Pay(IncidentKind::Fire) + " за вызов"},
    {Color::Hex(0x4b86e8),
     "Задерживайте преступников · " + Pay(IncidentKind::Criminal) + " · табельное оружие"},
    {Color::Hex(0xc9443c), "Грабьте прохожих и банк · розыск и изолятор"},
    {Color::Hex(0x8fe6dc),
     "Лечите жителей · " + Pay(IncidentKind::Patient) + " · игроков — бесплатно"},
    {Color::Hex(0x8a9c55), "Наряды и техника · вступление на Северной базе"},
    {Color::Hex(0xe0c070), "Защищайте задержанных · запись у изолятора"},
}};

void AddHealthView(SceneObject& player, SceneObject& parent)
{
    HealthView& view = Cover(parent, "HealthView").Object().Add<HealthView>();
    view.health = player.Get<NetworkHealth>();

    view.fill = Bar(view, "HealthBar", {-201, -42}, {330, 32}, Anchor::TopRight);
    view.fill->color = Color::Hex(0xd9534f);
    // The number hangs on the fill's parent, not on the fill, and HealthView later puts the
    // injuries line under that same parent.
    view.valueText = Outlined(Label(view.fill->Object().Parent(), "", {}, {300, 32}, 21));
    view.valueText->style.bold = true;

    UiImage& card = Card(view, "UnconsciousPanel", {0, 170}, {660, 140}, Anchor::Center,
                         UiTheme::Danger.WithAlpha(0.9f));
    card.takesHits = false;
    Title(card, "Вы без сознания", {0, 28}, {620, 50}, 36);
    Label(card, "Дождитесь помощи: поднять вас может любой игрок", {0, -30}, {620, 50}, 22);
    view.unconsciousPanel = card.Object();
}

/// Left of the jump button. The game adds the boxing row on top.
void AddCombatHud(SceneObject& player, SceneObject& parent)
{
    constexpr Vec2 Size{165, 78};
    // A box without a size is the origin for the buttons. Columns 175 apart leave 10 between
    // buttons 165 wide, and rows 90 apart leave 12 between heights of 78.
    CombatHud& hud =
        Box(parent, "CombatHud", {-478, 80}, {}, Anchor::BottomRight).Object().Add<CombatHud>();
    hud.combat = player.Get<NetworkCombat>();
    hud.kick = Button(hud, "Пинок · G", {0, 90}, Size);
    hud.punch = Button(hud, "Удар · F", {0, 0}, Size);
    hud.shoot = Button(hud, "Огонь · T", {175, 0}, Size);
    hud.shoot->Background().color = UiTheme::Danger;
    hud.reload = Button(hud, "Зарядить · R", {175, 90}, Size, {}, Anchor::Center, 21);
    // The upper buttons end at 90 + 39 = 129 and this line starts at 250 - 25 = 225, which leaves
    // 96 for one more row.
    hud.ammo = Backed(Label(hud, "", {0, 250}, {340, 50}, 23));
}

void AddRolePanel(CityRoleHud& hud)
{
    constexpr float RowHeight = 86;
    UiImage& panel = Card(hud, "RolePanel", {}, {920, 800});
    Canvas(panel, RolePanelOrder);
    hud.panel = panel.Object();
    Title(panel, "Службы и роли", {0, 350}, {860, 56}, 36);

    for (size_t i = 0; i < RoleCards.size(); ++i) {
        // Rows go down from 268 in steps of 86, so the seventh is at -248. An eighth would be at
        // -334, on top of the close button at -345.
        UiImage& row = Inset(panel, "Role", {0, 268 - RowHeight * i}, {860, RowHeight - 8});
        Fill(Box(row, "Stripe", {-418, 0}, {8, 54}), RoleCards[i].stripe, 4);
        // Buttons are added in role order, so an index in choices is also an index in CityRoles.
        hud.choices.emplace_back(Button(row, std::string(CityRoles[i].name), {-300, 0}, {200, 62}));
        LeftLabel(row, RoleCards[i].pitch, {120, 0}, {600, 70}, 21).color = UiTheme::Muted;
    }
    hud.closeButton = Button(panel, "Закрыть", {0, -345}, {260, 62});
}

void AddRoleHud(SceneObject& player, SceneObject& parent)
{
    CityRoleHud& hud = Cover(parent, "CityRoleHud").Object().Add<CityRoleHud>();
    hud.role = player.Get<NetworkCityRole>();

    // The compact HUD hides this bar, and shows its texts in lines of its own.
    UiImage& bar = Card(hud, "RoleBar", {270, -540}, {510, 170}, Anchor::TopLeft, UiTheme::Overlay);
    hud.status = LeftLabel(bar, "", {-85, 52}, {310, 44}, 23);
    hud.notice = LeftLabel(bar, "", {0, -26}, {480, 100}, 19);
    hud.menuButton = Button(bar, "Службы · J", {165, 52}, {160, 50});

    constexpr Vec2 ActionPosition{-500, 432};
    hud.actionButton =
        Button(hud, "RoleAction", ActionPosition, {280, 80}, {}, Anchor::BottomRight);
    hud.actionButton->Background().color = UiTheme::Selected;
    hud.actionText = hud.actionButton->Caption();
    // It has the same place and size as the action button, so the two must not be shown together.
    hud.cancelButton = Button(hud, "Прервать", ActionPosition, {280, 80}, {}, Anchor::BottomRight);
    AddRolePanel(hud);
}

} // namespace

void AddConflictViews(SceneObject& player, SceneObject& canvas)
{
    SceneObject& area = Cover(canvas, "ConflictViews").Object();
    area.Add<SafeAreaPanel>();
    AddHealthView(player, area);
    AddCombatHud(player, area);
    AddRoleHud(player, area);
}

} // namespace Zolvan
