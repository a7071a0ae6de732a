/*
 * Each update moves one world object to the active contract's destination and decides whether the
 * journal should follow it. ExpectContract starts a wait of 20 unscaled seconds for one job;
 * Update ends it when that job becomes active or the time runs out. The id and status seen last
 * tell a new contract or step from a known one.
 */
#include "hud/cards/WorkRouter.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/WorkNavigation.h"
#include "hud/markers/WorkGoalMarker.h"

namespace Zolvan {
namespace {

constexpr double AcceptSeconds = 20;

} // namespace

WorkRouter::WorkRouter(CompactCityHud& hud)
    : HudElement(hud), target(CreateWorldObject("WorkDestination"))
{
    target->Add<WorkGoalMarker>().Initialize(Player());
    hud.workNavigation = target->Add<WorkNavigation>();
    hud.workNavigation->Initialize(Player());
}

void WorkRouter::TrackWork()
{
    const NetworkBusiness& business = *Own<NetworkBusiness>();
    if (!business.ContractActive())
        return;
    target->SetPosition(business.WorkDestination());
    ShowOnMap(*target, WorkRoutes::Step(business.ActiveWork()));
}

void WorkRouter::ExpectContract(int job)
{
    expectedJob = job;
    expectedUntil = Clock::Unscaled() + AcceptSeconds;
}

bool WorkRouter::Tracked() const
{
    const auto journal = hud.Journal();
    return journal && (journal->Tracked() == target || journal->IsTrackingWork());
}

void WorkRouter::Update(bool)
{
    const NetworkBusiness& business = *Own<NetworkBusiness>();
    const WorkContract* contract = business.ActiveWork();
    const auto journal = hud.Journal();
    // An empty expectedJob equals no job number, so this is false while no wait is running.
    const bool arrived = contract && contract->job == expectedJob;
    if (arrived || Clock::Unscaled() > expectedUntil)
        expectedJob.reset();
    if (arrived)
        hud.CloseWork();
    if (contract)
        target->SetPosition(business.WorkDestination());
    if (!journal)
        return;

    if (!contract) {
        seenOrder.clear();
        journal->StopTracking(target);
        return;
    }
    const bool started = contract->id != seenOrder;
    seenOrder = contract->id;
    // An awaited contract replaces whatever is tracked; one that merely appeared needs a journal
    // that tracks nothing. A changed status hands over the new step only while this target is
    // tracked.
    if (arrived || (started && !journal->Tracked()) ||
        (journal->Tracked() == target && contract->status != trackedStatus)) {
        trackedStatus = contract->status;
        journal->TrackTarget(target, WorkRoutes::Step(contract));
    }
}

} // namespace Zolvan
