#include "hud/map/WorkNavigation.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/map/StarterWalkRoute.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.5;
/// A route is built anew after this much walking, or the arrow would turn back to its start.
constexpr float StaleMetres = 0.3f;

} // namespace

void WorkNavigation::Initialize(NetworkPlayer& owner)
{
    player = owner;
    business = owner.Get<NetworkBusiness>();
}

float WorkNavigation::Metres() const
{
    return StarterWalkRoute::Length(points);
}

Vec3 WorkNavigation::DirectionTarget() const
{
    return HasRoute() ? StarterWalkRoute::Ahead(points) : business->WorkDestination();
}

void WorkNavigation::OnFrame()
{
    walking = WalksOnContract();
    if (!walking)
        return;
    const WorkContract& contract = *business->ActiveWork();
    const bool leftBehind =
        !points.empty() && FlatDistance(points.front(), player->Position()) > StaleMetres;
    if (contract.id == order && contract.status == status && !leftBehind && !nextRefresh.Ready())
        return;
    if (std::exchange(order, contract.id) != contract.id)
        points.clear();
    status = contract.status;
    nextRefresh.Start(RefreshSeconds);
    led = StarterWalkRoute::TryFollow(player->Position(), business->WorkDestination(), points);
}

bool WorkNavigation::WalksOnContract() const
{
    if (!player || !player->IsOwner() || !business || !business->ContractActive() ||
        !business->WorkReady())
        return false;
    const WorkContract& contract = *business->ActiveWork();
    const int kind = WorkRoutes::Kind(contract.job);
    const auto home = player->Get<NetworkHousing>();
    const auto lifestyle = player->Get<NetworkLifestyle>();
    return (kind == WorkRoutes::Courier || kind == WorkRoutes::Technician) &&
           contract.expires > player->health->RecoveryNow() && !player->InTransport() &&
           !(home && home->Inside()) && !(lifestyle && lifestyle->Current());
}

} // namespace Zolvan
