/*
 * Builds the graphics window from two tables, Presets and Options, with one button for each table
 * row. A press changes the state kept by CityGraphics and then calls Refresh, which reads that
 * state back into the captions. The panel keeps no copy of a setting, so Refresh has to follow a
 * change for the window to show it.
 */
#include "hud/panels/GraphicsPanel.h"

#include "game/world/graphics/CityGraphics.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

using Settings = CityGraphics::Settings;

struct Preset {
    const char* caption;
    CityGraphicsMode mode;
};

constexpr Preset Presets[] = {
    {"Производительность", CityGraphicsMode::Performance},
    {"Баланс", CityGraphicsMode::Balanced},
    {"Красивая графика", CityGraphicsMode::Beautiful},
};

// The member pointer tells ValueName which setting a row stands for. Rows with an empty `names`
// show a number instead of a word.
struct Option {
    const char* caption;
    int Settings::*value;
    std::array<std::string_view, 3> names;
};

/// In the order of `CityGraphicsOption`.
constexpr Option Options[] = {
    {"Лимит кадров", &Settings::fps, {}},
    {"Качество текстур", &Settings::textures, {"Экономные", "Чёткие"}},
    {"Тени", &Settings::shadows, {"Выключены", "Жёсткие", "Мягкие"}},
    {"Сглаживание", &Settings::aa, {"Выключено", "2× MSAA", "4× MSAA"}},
    {"Дальность обзора", &Settings::distance, {}},
    {"Детализация моделей", &Settings::models, {"Низко", "Средне", "Высоко"}},
    {"Уличный декор", &Settings::decoration, {"Основной", "Расширенный", "Полный"}},
    {"Источники света", &Settings::lighting, {"Низко", "Средне", "Высоко"}},
    {"Комиксная обводка", &Settings::outline, {"Выключена", "Включена"}},
};

// Frame rate and draw distance are recognised by their member pointers, because their text comes
// from a CityGraphics function. For the other rows the stored value is an index into `names`:
// shadows at 2 gives "Мягкие". An index past 2 makes `at` throw, and an unused third name is an
// empty string.
std::string ValueName(const Option& option)
{
    if (option.value == &Settings::fps)
        return fmt::format("{} FPS", CityGraphics::TargetFps());
    if (option.value == &Settings::distance)
        return fmt::format("{} м", CityGraphics::DrawDistance());
    return std::string(option.names.at(CityGraphics::Current().*option.value));
}

} // namespace

using namespace UiKit;

GraphicsPanel::GraphicsPanel(CompactCityHud& hud) : HudPanel(hud)
{
    AddMenuShortcut("Графика", [this] { Open(); });
    SceneObject& window = BuildWindow("GraphicsPanel", {1040, 800});
    Title(window, "ГРАФИКА / ПОД ТВОЁ УСТРОЙСТВО", {0, 352}, {980, 44}, 28);

    for (const Preset& preset : Presets) {
        // The size is read before the push, so the three buttons land at x = -325, 0 and 325.
        const Vec2 position{325 * (int(presets.size()) - 1), 290};
        // `preset` refers to an element of the static table, not to a loop copy, so the reference
        // still holds when the button is pressed.
        presets.push_back(Button(window, preset.caption, position, {310, 58}, [this, &preset] {
            CityGraphics::Select(preset.mode, true);
            Refresh();
        }));
        presets.back()->fadesOutOfUse = false;
    }
    for (int index = 0; index < int(std::size(Options)); ++index) {
        // Even indices go left and odd ones right, with a new line after two: index 5 lands at
        // (245, 55). The ninth option stands alone on the left, which leaves room for the outline
        // note beside it.
        const Vec2 position{index % 2 == 0 ? -245 : 245, 225 - 85 * (index / 2)};
        Label(window, Options[index].caption, position + Vec2{0, 4}, {465, 28}, 20).color =
            UiTheme::Muted;
        options.push_back(Button(window, fmt::format("GraphicsOption{}", index),
                                 position - Vec2{0, 34}, {465, 46}, [this, index] {
                                     // The row number itself is cast to the enum, so reordering
                                     // Options without CityGraphicsOption would make a button
                                     // change another row's setting.
                                     CityGraphics::Cycle(CityGraphicsOption(index));
                                     Refresh();
                                 }));
        options.back()->Background().color = UiTheme::Field;
    }

    Label(window,
          "Обводку можно менять отдельно.\nВыключи её, чтобы снизить\nнагрузку на отрисовку.",
          {245, -140}, {465, 80}, 18)
        .color = UiTheme::Muted;
    status = Label(window, {}, {0, -230}, {980, 56}, 18);
    Label(window,
          "Город, жители, машины и звуки созданы кодом самой игры.\n"
          "Шрифты взяты из вашей системы и остаются под своими лицензиями.",
          {0, -290}, {980, 42}, 14)
        .color = UiTheme::Muted;
    Select(Button(window, "Готово", {0, -355}, {450, 50}, [this] { Close(); }), true);
}

void GraphicsPanel::Refresh()
{
    // Buttons and table rows share an index. In Custom mode no row matches, so the three presets
    // can all be pressed.
    for (size_t index = 0; index < presets.size(); ++index) {
        const bool chosen = CityGraphics::Mode() == Presets[index].mode;
        presets[index]->interactable = !chosen;
        Select(*presets[index], chosen);
    }
    for (size_t index = 0; index < options.size(); ++index)
        options[index]->SetCaption(ValueName(Options[index]) + "  →");
    status->text = fmt::format(
        "{} · сохранено на устройстве · без перезапуска\n"
        "FPS зависит от устройства. Чёткие текстуры уже включены в клиент.",
        CityGraphics::Mode() == CityGraphicsMode::Custom ? "Свой профиль" : "Готовый профиль");
}

} // namespace Zolvan
