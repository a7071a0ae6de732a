/*
 * Presents one contract before it is taken: its story, route, pay and handling rules, and whatever
 * prevents acceptance. OpenContract stores the id, and the other methods look the contract up from
 * it. Blocker is the single source for the notice, the state of the accept button and the check at
 * the press itself. From here the player can accept, go back to the list he came from, or look at
 * either point on the map without taking the job.
 */
#include "hud/panels/work/ContractBriefingPanel.h"

#include "game/economy/Driving.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/Engagements.h"
#include "hud/cards/WorkRouter.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/Coins.h"
#include "hud/panels/work/ContractFinderPanel.h"

namespace Zolvan {
namespace {

// Cargo and technician jobs have their own wording; the remaining kinds, raids included, get the
// on-foot text.
std::string_view Handling(int kind)
{
    if (kind == WorkRoutes::Cargo)
        return "Получение и сдача за рулём. Полностью останови автомобиль.";
    if (kind == WorkRoutes::Technician)
        return "Получение пешком. Обслуживание на месте — 8 секунд.";
    return "Получение и сдача пешком. Останься у метки на 3 секунды.";
}

std::string_view Outcome(int kind)
{
    return kind == WorkRoutes::Raid ? "Изъятие груза вызывает розыск. При отказе награды нет."
                                    : "После сдачи забери оплату на бирже. При отказе награды нет.";
}

} // namespace

ContractBriefingPanel::ContractBriefingPanel(CompactCityHud& hud)
    : WorkView(hud, "ContractBriefing", FullSize)
{
    SceneObject& card = *View();
    UiKit::Inset(card, "Points", {0, 115}, {1010, 196});
    title = AddLine("BriefingTitle", 405, 65, 30);
    title->color = UiTheme::Heading;
    title->style.bold = true;
    story = AddLine("BriefingStory", 290, 145, 22);
    pickup = AddLine("BriefingPickup", 165, 74, 22);
    delivery = AddLine("BriefingDelivery", 65, 74, 22);
    terms = AddLine("BriefingTerms", -137, 130, 21);
    notice = AddLine("BriefingNotice", -280, 118, 20);
    notice->color = {0.55f, 0.92f, 0.82f};

    UiKit::Button(card, "На карте: получение", {-250, -30}, {470, 58}, [this] { Preview(false); });
    UiKit::Button(card, "На карте: сдача", {250, -30}, {470, 58}, [this] { Preview(true); });
    UiKit::Button(card, "К списку заказов", {-250, -409}, {470, 65}, [this] { ReturnToList(); });
    accept = UiKit::Button(card, "Принять контракт", {250, -409}, {470, 65}, [this] { Accept(); });
    UiKit::Select(*accept, true);
}

UiText& ContractBriefingPanel::AddLine(std::string name, float y, float height, float fontSize)
{
    UiText& line = UiKit::LeftLabel(View(), {}, {0, y}, {970, height}, fontSize);
    line.Object().SetName(std::move(name));
    // Contract texts are shown literally, so characters that look like formatting tags stay
    // visible.
    line.style.markup = false;
    return line;
}

void ContractBriefingPanel::OpenContract(int id)
{
    if (!CityContracts::Valid(id))
        return;
    // Read before this window opens, so it records where the player came from. The id is likewise
    // stored first, because Refresh looks the contract up by it.
    cameFromFinder = hud.Call<ContractFinderPanel>(&HudPanel::IsOpen);
    job = id;
    Open();
}

void ContractBriefingPanel::Refresh()
{
    const CityContract& contract = CityContracts::Get(job);
    const int kind = WorkRoutes::Kind(job);
    title->text = Text::Upper(contract.title);
    story->text = contract.Brief();
    // Distances ignore height and round up, so 120.2 m reads as 121 and 0 appears only at the
    // exact spot. This one depends on where the player stands at the refresh; the one between the
    // points depends on the contract alone.
    pickup->text =
        fmt::format("01 / {}\nДо точки: {} м по прямой", contract.pickupStep,
                    Math::CeilToInt(FlatDistance(PlayerObject().Position(), contract.pickup)));
    delivery->text =
        fmt::format("02 / {}\nМежду точками: {} м по прямой", contract.deliveryStep,
                    Math::CeilToInt(FlatDistance(contract.pickup, contract.destination)));
    terms->text = fmt::format("Награда: {} монет · срок: 15 минут\n{}\n{}",
                              Coins(WorkRoutes::Wage(job)), Handling(kind), Outcome(kind));

    const auto blocker = Blocker();
    notice->text =
        blocker.value_or("Просмотр карты не запускает заказ. Принять его можно кнопкой ниже.");
    accept->interactable = !blocker;
}

// The first matching reason wins, so order matters. Stale or pending exchange data comes first,
// since the answers about contracts are only worth showing once it is settled. A player at home
// who opens a cargo job is told to go outside before being told to take the wheel.
std::optional<std::string> ContractBriefingPanel::Blocker() const
{
    if (!Business().WorkReady())
        return "Нет свежих данных биржи. Дождись соединения.";
    if (!ExchangeFree())
        return "Ожидаем ответ биржи…";
    if (Business().ContractActive())
        return "У тебя уже есть контракт. Заверши его или откажись на бирже.";
    // An empty string means there is no waiting time left.
    if (const std::string wait = WaitForNextContract(); !wait.empty())
        return "Следующий заказ через " + wait + ".";
    if (Engaged(PlayerObject(), {Engagement::Home, Engagement::Venue}))
        return "Сначала выйди на улицу.";
    if (WorkRoutes::Kind(job) == WorkRoutes::Cargo && !DrivenCarSeat(Player()))
        return "Сначала сядь за руль автомобиля или фургона.";
    if (WorkRoutes::Kind(job) == WorkRoutes::Raid && !IsBandit())
        return "Для этого контракта нужна роль бандита.";
    return std::nullopt;
}

void ContractBriefingPanel::Accept()
{
    // Checked again at the press, because the player may have moved or left the car since the
    // button was last refreshed.
    if (!IsOpen() || Blocker())
        return;
    // The router learns which contract to expect before the request leaves, so it is prepared by
    // the time an answer arrives.
    hud.Call<WorkRouter>(&WorkRouter::ExpectContract, job);
    Request("npc", {}, job);
    hud.OpenWork();
}

// Serves both the button and Escape. Without the finder as origin, it opens the list for this
// contract's kind.
void ContractBriefingPanel::ReturnToList()
{
    if (cameFromFinder)
        hud.Call<ContractFinderPanel>(&HudPanel::Open);
    else
        hud.OpenContracts(WorkRoutes::Kind(job));
}

// Sends no request, so looking at a point commits to nothing. The briefing closes before the map
// opens, and the map gets only the horizontal coordinates.
void ContractBriefingPanel::Preview(bool ofDelivery)
{
    const CityContract& contract = CityContracts::Get(job);
    const Vec3 point = ofDelivery ? contract.destination : contract.pickup;
    Close();
    hud.Navigation()->Open();
    hud.Navigation()->SelectPlace(
        {(ofDelivery ? "Сдача · " : "Получение · ") + contract.title, point.XZ()});
}

} // namespace Zolvan
