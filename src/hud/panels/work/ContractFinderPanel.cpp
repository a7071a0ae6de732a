/*
 * Lets a player browse city contracts page by page and open the briefing of one. Pressing a filter
 * changes its setting and runs Search, which takes a fresh origin, fills `results` with ids, goes
 * back to the first page and calls Refresh. Turning a page goes straight to Refresh, so the list
 * and the origin stay as they were. Rows hold no ids of their own: drawing and the details buttons
 * both go through ShownId, which maps a row to `results` by the current page.
 */
#include "hud/panels/work/ContractFinderPanel.h"

#include "game/economy/Driving.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

// Entry i stands for kind AllKinds + i, so entry 0 covers all kinds and entries 1 to 4 are kinds 0
// to 3. The order here has to match the numbering of the kinds.
constexpr std::array CategoryCaptions = {"Все", "Курьер", "Водитель", "Техник", "Тайники"};
// Indexed by ContractSort; the size also sets where the sort button wraps round.
constexpr std::array SortCaptions = {"Сначала ближе", "Короче весь путь", "Выше оплата"};
// Indexed by the kind itself, with no entry for "all", so it is one shorter than CategoryCaptions.
constexpr std::array KindLines = {"Пешком · доставка", "Нужен автомобиль / фургон",
                                  "Пешком · обслуживание 8 секунд",
                                  "Роль бандита · вызывает розыск"};

} // namespace

ContractFinderPanel::ContractFinderPanel(CompactCityHud& hud)
    : WorkView(hud, "CityContracts", FullSize)
{
    SceneObject& card = *View();
    UiKit::Title(card, "ПОДБОР РАБОТЫ / БИРЖА 407", {0, 414}, {990, 52}, 30);
    UiKit::Label(card, "Расстояния по прямой · весь путь включает подход к старту", {0, 361},
                 {990, 36}, 19)
        .color = UiTheme::Muted;
    BuildFilters();
    BuildRows();
    emptyLine = UiKit::Label(
        card, "Нет заданий по выбранным условиям.\nИзмени категорию или выключи «Подходят мне».",
        {0, 50}, {950, 120}, 23);

    previous = UiKit::Button(card, "← Назад", {-374, -304}, {235, 48}, [this] { TurnPage(-1); });
    pageLine = UiKit::Label(card, {}, {0, -304}, {490, 45}, 20);
    next = UiKit::Button(card, "Далее →", {374, -304}, {235, 48}, [this] { TurnPage(1); });
    notice = UiKit::Label(card, {}, {0, -367}, {990, 70}, 18);
    notice->color = UiTheme::Muted;
    UiKit::Button(card, "К бирже", {-250, -432}, {470, 52}, [&hud] { hud.OpenWork(); });
    UiKit::Button(card, "Закрыть", {250, -432}, {470, 52}, [this] { Close(); });
}

void ContractFinderPanel::BuildFilters()
{
    const auto filter = [this](std::string name, std::string caption, Vec2 position, float width,
                               std::function<void()> change) -> UiButton& {
        // Copies `change`, since the button runs it after this builder has returned.
        const auto changeAndSearch = [this, change] {
            change();
            Search();
        };
        UiButton& button = UiKit::Button(View(), std::move(caption), position, {width, 48},
                                         changeAndSearch, Anchor::Center, 20);
        button.Object().SetName(std::move(name));
        return button;
    };

    for (int i = 0; i < int(CategoryCaptions.size()); ++i)
        categories.emplace_back(filter(fmt::format("ContractCategory{}", i), CategoryCaptions[i],
                                       {i * 200 - 400, 309}, 188,
                                       [this, i] { kind = AllKinds + i; }));
    // Steps through the orders and wraps: from HighestPay, (2 + 1) % 3 gives 0, which is Nearest.
    // The caption stays empty until Refresh writes it.
    sortButton = filter("ContractSort", {}, {-332, 250}, 324,
                        [this] { sort = ContractSort((size_t(sort) + 1) % SortCaptions.size()); });
    suitableButton =
        filter("ContractSuitable", {}, {0, 250}, 312, [this] { suitableOnly = !suitableOnly; });
    // Changes no setting, so a press just searches again from where the player is now.
    filter("Обновить подбор", "Обновить подбор", {332, 250}, 324, [] {});
}

void ContractFinderPanel::BuildRows()
{
    for (int index = 0; index < RowsPerPage; ++index) {
        const float y = 140 - float(index) * 160;
        Row& row = rows[index];
        row.plate = UiKit::Inset(View(), "ContractRow", {0, y}, {1010, 148}).Object();
        row.title = UiKit::LeftLabel(row.plate, {}, {-128, 44}, {720, 40}, 23);
        row.title->color = UiTheme::Heading;
        row.story = UiKit::LeftLabel(row.plate, {}, {-128, -20}, {720, 78}, 19);
        // The id is looked up at the click, so the button serves whatever page is showing.
        row.details = UiKit::Button(
            row.plate, "Подробнее", {385, 0}, {210, 62},
            [this, index] { hud.OpenContractBriefing(ShownId(index)); }, Anchor::Center, 20);
        row.details->Object().SetName(fmt::format("ContractDetails{}", index));
    }
}

void ContractFinderPanel::OpenKind(int newKind)
{
    // The HUD check stands before the search too, so a refused call keeps the earlier kind,
    // results and page.
    if (newKind < AllKinds || newKind >= WorkRoutes::KindCount || !hud.AcceptsCommands())
        return;
    kind = newKind;
    Search();
    Open();
}

// On page 1, the second one, row 2 gives index 1 * 3 + 2 = 5; with five results that is past the
// end and yields -1.
int ContractFinderPanel::ShownId(int row) const
{
    const int index = page * RowsPerPage + row;
    return row >= 0 && row < RowsPerPage && index < ResultCount() ? results[index] : -1;
}

// Stores the origin because the rows measure from it later; using the player's live position there
// could make the shown distances disagree with the order.
void ContractFinderPanel::Search()
{
    origin = SearchOrigin();
    results = ContractFinder::Select(origin, kind, sort, suitableOnly,
                                     DrivenCarSeat(Player()) != nullptr, IsBandit());
    page = 0;
    Refresh();
}

/// Interiors lie far from their doors, so a search from one starts at its street entrance.
Vec3 ContractFinderPanel::SearchOrigin() const
{
    if (Own<NetworkHousing>()->Inside())
        return NetworkHousing::Entrance;
    const CityVenue* venue = Own<NetworkLifestyle>()->Current();
    return venue ? venue->entrance : PlayerObject().Position();
}

void ContractFinderPanel::TurnPage(int by)
{
    page += by;
    Refresh();
}

void ContractFinderPanel::Refresh()
{
    // Rounds up: 7 results give (7 + 2) / 3 = 3 pages. An empty list still counts as one page,
    // which keeps the clamp's range valid.
    const int pages = std::max(1, (ResultCount() + RowsPerPage - 1) / RowsPerPage);
    // TurnPage adds its step unchecked and a new list may be shorter; the clamp brings the page
    // back into range.
    page = Math::Clamp(page, 0, pages - 1);

    sortButton->SetCaption(SortCaptions[size_t(sort)]);
    suitableButton->SetCaption(suitableOnly ? "Подходят мне: да" : "Подходят мне: нет");
    for (int i = 0; i < int(categories.size()); ++i)
        UiKit::Select(*categories[i], AllKinds + i == kind);
    UiKit::SetActive(emptyLine, results.empty());
    for (int index = 0; index < RowsPerPage; ++index)
        RefreshRow(index);

    previous->interactable = page > 0;
    next->interactable = page + 1 < pages;
    pageLine->text = fmt::format("{} / {} · заданий: {}", page + 1, pages, ResultCount());
    notice->text = Notice();
}

void ContractFinderPanel::RefreshRow(int index)
{
    const Row& row = rows[index];
    const int id = ShownId(index);
    row.plate->SetActive(id >= 0);
    UiKit::SetActive(row.details, id >= 0);
    if (id < 0)
        return;
    const CityContract& contract = CityContracts::Get(id);
    row.title->text =
        fmt::format("{} · {} монет", contract.title, Money::Rubles(WorkRoutes::Wage(id)));
    row.story->text = fmt::format("{}\nСтарт: {} м · весь путь: {} м\n{}", contract.contact,
                                  Math::CeilToInt(ContractFinder::Approach(id, origin)),
                                  Math::CeilToInt(ContractFinder::Trip(id, origin)),
                                  KindLines[WorkRoutes::Kind(id)]);
}

// The first case that applies wins, so an active contract hides the connection and waiting
// messages.
std::string ContractFinderPanel::Notice() const
{
    if (Business().ContractActive())
        return "Текущий контракт сохранён. Просмотр других заданий его не заменяет.";
    if (!Business().WorkReady())
        return "Подключаемся к бирже…";
    if (const std::string wait = WaitForNextContract(); !wait.empty())
        return "Следующая подработка через " + wait;
    return "«Подходят мне» учитывает роль и место водителя.\nДля старта открой подробности и прими "
           "контракт.";
}

} // namespace Zolvan
