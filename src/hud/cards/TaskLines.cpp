/*
 * Builds two lines of text from the player's role, city event, work, journal and courier state.
 * The texts are gathered every 0.3 s, while their visibility is set on each update. Each source
 * returns an empty string when it has nothing to say, and the task line takes the first that
 * speaks. The two lines share the role's notice: it stands in the task line unless an action or an
 * escape needs that place, and then it moves to the role line.
 */
#include "hud/cards/TaskLines.h"

#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/HudText.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/WorkNavigation.h"
#include "hud/views/CityRoleHud.h"
#include "hud/views/CourierHud.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.3;
constexpr int LongestTask = 48;

// Rounds up, so 12.2 reads as 13 and zero appears only on arrival.
std::string WithDistance(std::string_view goal, float metres)
{
    return fmt::format("{} · {} м", goal, Math::CeilToInt(metres));
}

} // namespace

using namespace UiKit;

TaskLines::TaskLines(CompactCityHud& hud)
    : HudElement(hud),
      task(Backed(LeftLabel(hud, {}, {259, -148}, {472, 45}, 21, Anchor::TopLeft))),
      role(Backed(LeftLabel(hud, {}, {259, -190}, {472, 42}, 20, Anchor::TopLeft)))
{
    task->bestFitMinimum = role->bestFitMinimum = 16;
    role->color = UiTheme::Heading;
}

void TaskLines::Update(bool free)
{
    if (nextRefresh.TryStart(RefreshSeconds)) {
        const auto own = Own<NetworkCityRole>();
        // Kept for the updates between refreshes, so that visibility matches the text now on
        // screen.
        showsNotice = own && own->HasRecentNotice();
        task->text = TaskLine();
        role->text = RoleLine();
    }
    // A recent notice shows the task line even where another view has replaced it.
    SetActive(task, free && (showsNotice || !hud.TaskLineReplaced()));
    SetActive(role, free);
}

std::string TaskLines::TaskLine() const
{
    // What lasts for seconds goes before what lasts for minutes, and its end may hold the reason.
    if (std::string line = RoleActionLine(); !line.empty())
        return line;
    // The order is the priority: a running event, then a job, then what is tracked. These lines
    // are cut to the length limit, unlike the role action above.
    for (const auto source : {&TaskLines::EventLine, &TaskLines::JobLine, &TaskLines::TrackedLine})
        if (const std::string line = (this->*source)(); !line.empty())
            return HudText::Shortened(line, LongestTask);
    return "Задания рядом · откройте журнал";
}

std::string TaskLines::EventLine() const
{
    const auto progression = Own<NetworkProgression>();
    // Kind 0 means no event. Real kinds count from one, hence the `kind - 1` for the calendar's
    // title.
    if (!progression || progression->EventRun().kind == 0)
        return {};
    const CityEventRun& run = progression->EventRun();
    // The remaining time stops at zero if the end has passed before the run is cleared.
    return fmt::format("{} · этап {} · {} с", CityEventCalendar::Title(run.kind - 1), run.step,
                       std::max<int64_t>(run.until - progression->EventNow(), 0));
}

std::string TaskLines::JobLine() const
{
    const Vec3 position = PlayerObject().Position();
    const auto business = Own<NetworkBusiness>();
    // An active contract goes before cargo, and cargo before a taxi fare. Its distance is the
    // route's length when there is a route, and the straight line otherwise.
    if (business && business->ContractActive()) {
        const auto& route = hud.workNavigation;
        return WithDistance(WorkRoutes::Step(business->ActiveWork()),
                            route && route->HasRoute()
                                ? route->Metres()
                                : Distance(position, business->WorkDestination()));
    }
    if (business && business->HasCargo())
        return BusinessEconomy::DeliveryStep(business->State());
    if (const auto taxi = Own<NetworkTaxiJob>(); taxi && taxi->Active())
        return WithDistance(taxi->Goal(), Distance(position, taxi->Destination()));
    return {};
}

std::string TaskLines::RoleActionLine() const
{
    const auto own = Own<NetworkCityRole>();
    if (!own)
        return {};
    // Loot goes before a running action, and both go before a mere notice.
    if (own->CarryingLoot())
        return own->EscapeText();
    if (own->Busy())
        return fmt::format("{} · {}% · оставайтесь рядом", NetworkCityRole::Verb(own->Role()),
                           own->Progress());
    return own->HasRecentNotice() ? own->Notice() : std::string();
}

std::string TaskLines::TrackedLine() const
{
    // A tracked quest wins over an active courier job.
    if (const auto journal = hud.Journal(); journal && journal->Tracked())
        return journal->TrackedTitle();
    const auto job = Own<NetworkCourierJob>();
    const auto courier = job && job->Active() ? OwnChild<CourierHud>() : nullptr;
    // Keeps the first line only. Without a line break `find` gives npos, and `substr` then returns
    // the whole text.
    return courier ? courier->GoalText().substr(0, courier->GoalText().find('\n')) : std::string();
}

std::string TaskLines::RoleLine() const
{
    const auto own = Own<NetworkCityRole>();
    // The action or the escape holds the line above.
    if (own && own->HasRecentNotice() && (own->Busy() || own->CarryingLoot()))
        return own->Notice();
    // The peace zone replaces the role's status, but not a notice that the task line has no room
    // for.
    if (const auto combat = Own<NetworkCombat>(); combat && combat->InPeaceZone())
        return "Кремль · мирная зона";
    // A citizen who is idle, not wanted and not detained gets an empty line.
    const bool noteworthy = own && (own->Busy() || own->WantedSeconds() > 0 || own->Detained() ||
                                    own->Role() != CityRole::Citizen);
    const auto services = noteworthy ? OwnChild<CityRoleHud>() : nullptr;
    if (!services)
        return {};
    // The wording comes from the role view's own label, which must keep being updated although
    // TopRow hides the group around it.
    const std::string& status = services->status->text;
    // `own` cannot be null here: `services` is looked up only when `noteworthy` holds, and that
    // requires it.
    return own->Busy() ? fmt::format("{} · {}%", status, own->Progress()) : status;
}

} // namespace Zolvan
