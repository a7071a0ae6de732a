/*
 * Shows the implant slots, the power they use and the recovery care, and turns button presses into
 * requests to the player's progression component. Refresh reads the build, wallet and health again
 * and rewrites the power bar, the rows and the care line, so the panel keeps no implant state of
 * its own. Rows and power cells are created in index order because the refresh looks them up by
 * the same index. Where implants are not shown, the constructor stops early and the widgets stay
 * unset.
 */
#include "hud/panels/city/CyberwarePanel.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WorldArtDirection.h"
#include "hud/panels/Coins.h"

namespace Zolvan {
namespace {

// The line is shown for a settled or inactive slot; the sign and percentage build the text of a
// healing one.
struct SlotEffect {
    const char* line;
    const char* sign;
    int percentPerLevel;
};

// Indexed by slot number, so the order must follow that of the build. Each percentage repeats the
// figure in its line, and the two must change together.
constexpr SlotEffect Effects[CyberwareState::SlotCount] = {
    {"Скорость ходьбы +8% / уровень", "+", 8},
    {"Урон в ближнем бою +8% / уровень", "+", 8},
    {"Входящий урон −5% / уровень", "−", 5},
    {"Охлаждение бластера +20% / уровень", "+", 20},
};

constexpr Color SlotOn{0.45f, 1, 0.86f};
constexpr Color SlotOff{0.76f, 0.8f, 0.89f};
constexpr Color CellUsed{0.72f, 0.43f, 0.22f};
constexpr Color CellFree{0.12f, 0.2f, 0.2f};

} // namespace

CyberwarePanel::CyberwarePanel(CompactCityHud& hud)
    : HudPanel(hud), progression(Own<NetworkProgression>()), health(Own<NetworkHealth>())
{
    // Leaves before the menu shortcut, prompt and window exist; the empty prompt is what Update
    // tests later.
    if (!WorldArtDirection::ShowsImplants())
        return;
    AddMenuShortcut("Импланты", [this] { Open(); });
    prompt.emplace(hud, "Мастерская · импланты", 278, Vec2{390, 60}, [this] { Open(); });
    const Ref<SceneObject> workshop = CreateWorldObject("CyberClinicDestination");
    workshop->SetPosition(NetworkProgression::CyberClinic);

    SceneObject& card = BuildWindow("CyberwarePanel", {1080, 920});
    UiKit::Title(card, "МАСТЕРСКАЯ 407 / МОЯ СБОРКА", {0, 400}, {990, 55}, 34);
    summary = UiKit::Label(card, {}, {0, 330}, {990, 80}, 20);
    // Subtracting 2.5 centres a row of six: cell 0 lands at x = -370 and cell 5 at 370. Another
    // capacity would need another offset.
    for (int cell = 0; cell < CyberwareState::Capacity; ++cell) {
        powerCells.emplace_back(UiKit::Fill(UiKit::Box(card, fmt::format("Capacity_{}", cell),
                                                       {(cell - 2.5) * 148, 278}, {138, 12}),
                                            CellFree, 6));
        powerCells.back()->takesHits = false;
    }
    BuildSlots();
    message = UiKit::Label(card, {}, {0, -244}, {990, 86}, 21);
    care = UiKit::Button(
        card, "Реабилитация · бесплатно", {0, -327}, {990, 60},
        [this] { progression->RequestRecoveryCare(); }, Anchor::Center, 21);
    UiKit::Button(card, "Мастерская на карте", {-255, -402}, {480, 56},
                  [this, workshop] { ShowOnMap(*workshop, "Мастерская имплантов"); });
    UiKit::Button(card, "Закрыть", {255, -402}, {480, 56}, [this] { Close(); });
}

void CyberwarePanel::BuildSlots()
{
    for (int slot = 0; slot < CyberwareState::SlotCount; ++slot) {
        const float y = 210 - 115 * float(slot);
        // Returns the click handler for one slot: true asks to install or upgrade, false to switch
        // on or off. The slot is captured by value because the loop variable is gone by the time
        // of a press.
        const auto request = [this, slot](bool upgrade) {
            return [this, slot, upgrade] { progression->RequestImplant(slot, upgrade); };
        };
        UiKit::Inset(View(), "Implant", {0, y}, {1010, 106});
        rows.push_back({UiKit::LeftLabel(View(), {}, {-205, y}, {560, 92}, 22),
                        UiKit::Button(View(), "Установить", {195, y}, {200, 62}, request(true),
                                      Anchor::Center, 20),
                        UiKit::Button(View(), "Включить", {398, y}, {186, 62}, request(false),
                                      Anchor::Center, 20)});
    }
}

bool CyberwarePanel::Allowed() const
{
    // Gates buying, switching and care alike, so all three need the player near the workshop and
    // free to use it.
    return progression->NearCyberClinic() && progression->CanUseCyberClinic();
}

void CyberwarePanel::Refresh()
{
    const int used = progression->Cyberware().Used();
    summary->text = fmt::format(
        "МОЩНОСТЬ {} / {}   ·   БАЛАНС {} ₽\nПриживление — 3 суток, в том числе вне игры.\n"
        "Новый уровень сначала даёт 50% прибавки; прежние — полностью.",
        used, CyberwareState::Capacity, Coins(Own<NetworkWallet>()->BalanceKopeks()));
    // Cells fill from the left: with 3 used, cells 0 to 2 take the used colour.
    for (int cell = 0; cell < CyberwareState::Capacity; ++cell)
        powerCells[cell]->color = cell < used ? CellUsed : CellFree;
    for (int slot = 0; slot < CyberwareState::SlotCount; ++slot)
        RefreshSlot(slot);
    RefreshCare();
}

void CyberwarePanel::RefreshSlot(int slot)
{
    const CyberwareState& build = progression->Cyberware();
    const int level = build.Level(slot);
    const bool on = build.Active(slot) > 0;
    const bool healing = health->ImplantWait(slot) > 0;
    const bool topLevel = level == CyberwareState::MaximumLevel;
    const int64_t price = NetworkProgression::ImplantPrice(slot, level);
    // Power this slot could take, counting what it already uses as free. With a capacity of 6, 5
    // used and 2 of them here, room is 3, so an upgrade from level 2 to 3 still fits.
    const int room = CyberwareState::Capacity - build.Used() + build.Active(slot);

    const auto& [label, buy, toggle] = rows[slot];
    label->text = fmt::format("{}   {}/3\n{}\n{}", NetworkProgression::ImplantName(slot), level,
                              EffectLine(slot), StateLine(slot));
    label->color = on ? SlotOn : SlotOff;
    // Healing is named before the top level, so a freshly finished level 3 reads as healing until
    // its wait ends.
    if (healing || topLevel)
        buy->SetCaption(healing ? "Приживается" : "Максимум");
    else
        buy->SetCaption(
            fmt::format("{}\n{} ₽", level == 0 ? "Установить" : "Улучшить", Coins(price)));
    // The next level must fit as a whole, hence level + 1 against room, and the balance must cover
    // the price in kopeks.
    buy->interactable = Allowed() && !healing && !topLevel &&
                        Own<NetworkWallet>()->BalanceKopeks() >= price && level + 1 <= room;
    toggle->SetCaption(on ? "Отключить" : "Включить");
    // Switching on needs the full level to fit. An active slot has its own use counted back into
    // room, so a full power bar does not stop it from being switched off. Healing does not block
    // the switch.
    toggle->interactable = Allowed() && level > 0 && level <= room;
}

std::string CyberwarePanel::EffectLine(int slot) const
{
    const auto& [line, sign, percent] = Effects[slot];
    const int level = progression->Cyberware().Active(slot);
    // Without an active level or a wait there is no partial effect to show, so the general line is
    // enough.
    if (level == 0 || health->ImplantWait(slot) == 0)
        return line;
    // The first figure is the present effect, the second the full one. In slot 0 at level 2, an
    // effect of 1.5 gives 12 percent now and 16 after healing.
    return fmt::format("Сейчас {0}{1}% → {0}{2}% после приживления", sign,
                       Text::Decimal(progression->ImplantEffect(slot) * float(percent), 1),
                       percent * level);
}

std::string CyberwarePanel::StateLine(int slot) const
{
    const int level = progression->Cyberware().Level(slot);
    const bool on = progression->Cyberware().Active(slot) > 0;
    // Tested first because a switched-off implant can still be healing. The wait is a duration, so
    // it is passed as an end time measured from zero.
    if (const int64_t wait = health->ImplantWait(slot); wait > 0)
        return fmt::format("{}: {}", on ? "Приживление" : "Отключён / приживление",
                           RecoveryState::Remaining(wait, 0));
    if (on)
        return fmt::format("Активен · мощность {}", level);
    return level > 0 ? "Отключён · сохранён" : "Не установлен";
}

void CyberwarePanel::RefreshCare()
{
    const RecoveryState& recovery = health->Recovery();
    const int64_t now = health->RecoveryNow();
    care->interactable = Allowed() && recovery.CanCare(now);
    // The order matters: with no recovery pending, the time of the next visit is not worth
    // showing.
    if (!recovery.Pending(now))
        care->SetCaption("Реабилитация не требуется");
    else if (now < recovery.careAvailableAt)
        care->SetCaption("Следующий визит через " +
                         RecoveryState::Remaining(recovery.careAvailableAt, now));
    else
        care->SetCaption("Реабилитация · −6 часов · бесплатно");

    // Distance is reported first. In the other branch the player is near, so a failed Allowed can
    // only mean that the workshop may not be used at the moment.
    if (!progression->NearCyberClinic())
        message->text = "Откройте маршрут и подойдите к мастерской.";
    else
        message->text = Allowed() ? progression->CyberNotice()
                                  : "Завершите задания и выйдите из боя, транспорта или помещения.";
    if (now < recovery.injuryUntil)
        message->text += "\nПосле травмы: " + RecoveryState::Remaining(recovery.injuryUntil, now);
    message->text += "\nРеабилитация раз в 24 ч. Пропуск не сбрасывает прогресс.";
}

void CyberwarePanel::Update(bool free)
{
    // Without this test the panel would use a prompt that the constructor did not create.
    if (!prompt)
        return;
    if (free && progression->NearCyberClinic() && !Player().InTransport())
        prompt->Show("Мастерская · импланты");
    else
        prompt->Hide();
}

} // namespace Zolvan
