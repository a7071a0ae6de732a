/*
 * Builds the menu and sorts its shortcuts onto pages by a fixed table. AddShortcut puts each
 * button on a waiting list, and ArrangePages later moves it to the page whose row names its
 * caption, so it has to run once the shortcuts are all added. From then on ShowPage keeps a single
 * page active, and `current` is the index of that page both in the table and among the built
 * objects.
 */
#include "hud/panels/GameMenu.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/os/Device.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/world/sound/CitySoundscape.h"
#include "hud/devtools/DevelopmentDiagnostics.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/views/CityRoleHud.h"
#include "hud/views/InventoryView.h"

#include <algorithm>
#include <array>

namespace Zolvan {
namespace {

constexpr std::string_view MainPage = "Главное";
constexpr std::string_view ExitPage = "Выход";
constexpr const char* SoundShortcut = "Звуки города";
constexpr const char* CancelJobShortcut = "Отмена доставки";

// `parent` names the page that Back returns to.
struct MenuPage {
    std::string_view name;
    std::string_view parent;
    /// In reading order. One that nobody added leaves no gap.
    std::array<std::string_view, 8> shortcuts;
};

// Captions here are keys: they must equal those given to AddShortcut, letter for letter, or the
// button ends up hidden with a warning. A page is entered by a shortcut of its own name, except
// the exit page, whose button reads differently.
constexpr MenuPage Pages[] = {
    {MainPage, {}, {"Продолжить", "Карта", "Персонаж", "Город", "Настройки", "Выйти"}},
    {"Персонаж",
     MainPage,
     {"Герой", "Рюкзак", "Снаряжение", "Развитие", "История / гараж", "Журнал", "Импланты"}},
    {"Город",
     MainPage,
     {"События", "Город · Еда · Спорт", "Жильё", "Жизнь в городе 407", "Работа и службы"}},
    {"Работа и службы",
     "Город",
     {"Вакансии", "Бизнес", "Службы", "Армия и закон", CancelJobShortcut}},
    {"Настройки", MainPage, {"Графика", SoundShortcut, "Диагностика"}},
    {ExitPage, MainPage, {}},
};

constexpr Vec2 ShortcutSize{380, 86};

/// Two columns, centred on the page.
Vec2 ShortcutPosition(int place, int count)
{
    constexpr Vec2 Pitch{400, 102};
    const int rows = (count + 1) / 2;
    // Five buttons make three rows: place 0 lands at (-200, 102), place 3 at (200, 0) and place 4
    // at (-200, -102), alone in the left column. `place / 2` is meant to drop the remainder, as
    // both places of a row share one height.
    return Pitch * Vec2{place % 2 - 0.5f, (rows - 1) / 2.0f - place / 2};
}

std::string_view VolumeName(float volume)
{
    // Exactly 0.5 still counts as quiet, and 0.01 or less as off.
    return volume > 0.5f ? "обычные" : volume > 0.01f ? "тихие" : "выключены";
}

} // namespace

using namespace UiKit;

GameMenu::GameMenu(CompactCityHud& hud) : HudPanel(hud)
{
    SceneObject& window = BuildWindow("GameMenu", {880, 650});
    title = Title(window, {}, {0, 272}, {700, 50}, 34);
    Fill(Box(window, "Rule", {0, 236}, {96, 4}), UiTheme::Accent, UiPlate::Round);
    // Built in table order, which lets one index serve both lists.
    for (const MenuPage& page : Pages)
        pages.push_back(Box(window, std::string(page.name), {}, {820, 480}).Object());
    // The button and the hint share one spot; ShowPage shows the hint on the main page and the
    // button on the others.
    back = Button(window, "Назад", {0, -270}, {300, 58}, [this] { Back(); });
    hint = Label(window, Device::IsPhone() ? "" : "Меню: Tab · Закрыть: Esc", {0, -270}, {590, 40},
                 18);
    hint->color = UiTheme::Muted;
    // Finds the box that the loop above has just made under this name.
    BuildExitPage(*window.Find(ExitPage));
    AddOwnShortcuts();
}

UiButton& GameMenu::AddShortcut(std::string caption, std::function<void()> action)
{
    // The button waits under the window without a place. The reference is to the button itself and
    // not to the list's entry, so it outlives later additions to the list.
    return *unplaced.emplace_back(
        Button(View(), std::move(caption), {}, ShortcutSize, std::move(action)));
}

void GameMenu::ArrangePages()
{
    // The table sets the order, whatever the order of adding. Buttons are gathered first, because
    // the positions depend on how many were really found.
    for (size_t page = 0; page < pages.size(); ++page) {
        std::vector<Ref<UiButton>> buttons;
        for (const std::string_view caption : Pages[page].shortcuts)
            if (const auto button = TakeShortcut(caption))
                buttons.push_back(button);
        for (int place = 0; place < int(buttons.size()); ++place) {
            buttons[place]->Object().SetParent(pages[page], SceneObject::Keep::LocalPose);
            buttons[place]->Frame().position = ShortcutPosition(place, int(buttons.size()));
        }
    }
    // Whatever no row has claimed is hidden, as it would otherwise lie unplaced in the middle of
    // the window.
    for (const auto& button : std::exchange(unplaced, {})) {
        SetActive(button, false);
        Log::Warning("Unmapped menu shortcut: {}", button->Name());
    }
    // Renamed only now, because TakeShortcut looks buttons up by name and would no longer match
    // this one to its row.
    exit->Object().SetName("ExitMenuButton");
    ShowPage(MainPage);
}

void GameMenu::ShowPage(std::string_view name)
{
    // An unknown name leaves the current page as it was.
    const auto page = std::ranges::find(Pages, name, &MenuPage::name);
    if (page == std::end(Pages))
        return;
    current = size_t(page - Pages);
    for (size_t index = 0; index < pages.size(); ++index)
        pages[index]->SetActive(index == current);
    title->text = name == MainPage ? "ZOLVAN" : Text::Upper(name);
    SetActive(back, name != MainPage);
    SetActive(hint, name == MainPage);
}

void GameMenu::Back()
{
    if (Pages[current].name == MainPage)
        hud.Close();
    else
        ShowPage(Pages[current].parent);
}

std::string GameMenu::Page() const
{
    return std::string(Pages[current].name);
}

void GameMenu::Refresh()
{
    // A player without the courier component counts as having no active delivery.
    const auto job = Own<NetworkCourierJob>();
    cancelJob->interactable = job && job->Active();
    sound->SetCaption(fmt::format("Звуки города: {}", VolumeName(CitySoundscape::Volume())));
}

void GameMenu::OnOpened()
{
    ShowPage(MainPage);
}

template <class Target, class Action>
void GameMenu::AddViewShortcut(std::string caption, Action open)
{
    // The view is looked up at the click and not when the menu is built, so it may appear or
    // vanish in between; if there is none, the menu just closes. `open` may be a member function
    // or a lambda, as std::invoke takes both.
    AddShortcut(std::move(caption), [this, open] {
        hud.Close();
        if (const auto view = OwnChild<Target>())
            std::invoke(open, *view);
    });
}

void GameMenu::AddOwnShortcuts()
{
    Select(AddShortcut("Продолжить", [this] { hud.Close(); }), true);
    // The captured reference points into the static table, so it stays valid after the loop.
    for (const MenuPage& page : Pages)
        if (page.name != MainPage && page.name != ExitPage)
            AddShortcut(std::string(page.name), [this, &page] { ShowPage(page.name); });
    exit = AddShortcut("Выйти", [this] { ShowPage(ExitPage); });
    exit->Background().color = UiTheme::Danger;

    AddViewShortcut<CityNavigation>("Карта", &CityNavigation::Open);
    AddViewShortcut<InventoryView>("Рюкзак", &InventoryView::Toggle);
    AddViewShortcut<QuestJournal>("Журнал", &QuestJournal::Toggle);
    AddViewShortcut<CityRoleHud>("Службы",
                                 [](CityRoleHud& services) { services.menuButton->Click(); });
    AddShortcut("Диагностика", [this] {
        hud.Close();
        DevelopmentDiagnostics::OpenFromGameMenu();
    });
    // Added under the plain caption that its row lists; Refresh puts the volume's name after it.
    sound = AddShortcut(SoundShortcut, [this] {
        CitySoundscape::CycleVolume();
        Refresh();
    });
    cancelJob = AddShortcut(CancelJobShortcut, [this] {
        Own<NetworkCourierJob>()->RequestCancel();
        hud.Close();
    });
}

Ref<UiButton> GameMenu::TakeShortcut(std::string_view caption)
{
    // A caption that nobody added is normal and gives null, which ArrangePages skips.
    const auto found = std::ranges::find(unplaced, caption, &Component::Name);
    if (found == unplaced.end())
        return nullptr;
    // Copied before the erase, which makes `found` invalid.
    const Ref<UiButton> button = *found;
    unplaced.erase(found);
    return button;
}

void GameMenu::BuildExitPage(SceneObject& page)
{
    Label(page, "Завершить текущую игровую сессию?", {0, 164}, {780, 70}, 25);
    leaveWorld = Button(page, "На экран входа", {0, 55}, {620, 76}, [this] { Leave(false); });
    leaveWorld->Object().SetName("LeaveWorldButton");
    quitGame = Button(page, "Закрыть игру", {0, -45}, {620, 76}, [this] { Leave(true); });
    quitGame->Object().SetName("QuitGameButton");
    quitGame->Background().color = UiTheme::Danger;
    // Staying closes the whole menu instead of going back to the main page.
    cancelExit = Button(page, "Остаться в игре", {0, -145}, {620, 70}, [this] { hud.Close(); });
}

void GameMenu::Leave(bool quitApplication)
{
    // The menu is closed first, even when there is no connection to leave.
    hud.Close();
    if (const auto connection = hud.Connection())
        connection->LeaveGame(quitApplication);
}

} // namespace Zolvan
