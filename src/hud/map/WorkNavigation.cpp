/*
 * Checks each frame whether the player is on foot for a contract and, while that holds, has the
 * guide look for the way to the work destination. The length and the arrow target come from what
 * the guide last found, so between two looks they lag a little behind the walker.
 */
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

constexpr double LookSeconds = 0.5;

} // namespace

void WorkNavigation::Initialize(NetworkPlayer& owner)
{
    player = owner;
    business = owner.Get<NetworkBusiness>();
}

float WorkNavigation::Metres() const
{
    return StarterWalkRoute::Length(Points());
}

Vec3 WorkNavigation::DirectionTarget() const
{
    return HasRoute() ? guide.Ahead() : business->WorkDestination();
}

void WorkNavigation::OnFrame()
{
    if (!WalksOnContract()) {
        // A fresh guide has an empty route, so HasRoute turns false and the arrow falls back to
        // the work destination.
        guide = {};
        return;
    }
    const Vec3 at = player->Position();
    const Vec3 goal = business->WorkDestination();
    // A changed goal or a reached turn is looked at in this very frame; otherwise the cooldown
    // decides.
    if (guide.IsDue(at, goal) || nextLook.Ready()) {
        nextLook.Start(LookSeconds);
        guide.Look(at, goal);
    }
}

bool WorkNavigation::WalksOnContract() const
{
    if (!player || !player->IsOwner() || !business || !business->ContractActive() ||
        !business->WorkReady())
        return false;
    // The check above has made sure that a contract is active before its work is dereferenced.
    const WorkContract& contract = *business->ActiveWork();
    const int kind = WorkRoutes::Kind(contract.job);
    const auto home = player->Get<NetworkHousing>();
    const auto lifestyle = player->Get<NetworkLifestyle>();
    return (kind == WorkRoutes::Courier || kind == WorkRoutes::Technician) &&
           contract.expires > player->health->RecoveryNow() && !player->InTransport() &&
           !(home && home->Inside()) && !(lifestyle && lifestyle->Current());
}

} // namespace Zolvan
