/*
 * Lets a player use a courier point. The text and the availability depend on the player's
 * NetworkCourierJob, and TryInteractOnServer passes the interaction to that job's matching method.
 * The point keeps no order state itself, so the job has the last word on whether a step succeeds.
 */
#include "game/economy/courier/CourierPoint.h"

#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/interaction/PlayerInteractor.h"

namespace Zolvan {

Vec3 CourierPoint::InteractionPosition() const
{
    return Position() + Vec3::Up * 1.1f;
}

std::string CourierPoint::ActionText() const
{
    if (kind == CourierPointKind::Pickup)
        return "Забрать посылку";
    return kind == CourierPointKind::Delivery ? "Доставить посылку" : "Начать работу курьера";
}

bool CourierPoint::IsAvailableFor(const PlayerInteractor& player) const
{
    const Ref<NetworkCourierJob> job = player.Get<NetworkCourierJob>();
    if (!IsAvailable() || !player.CanAct() || !job)
        return false;
    // The terminal is open with or without an order, but a pickup or delivery point opens only
    // while this player's order leads to it.
    return kind == CourierPointKind::Terminal || job->Goal() == this;
}

std::string CourierPoint::ActionTextFor(const PlayerInteractor& player) const
{
    const Ref<NetworkCourierJob> job = player.Get<NetworkCourierJob>();
    if (kind != CourierPointKind::Terminal || !job)
        return ActionText();
    if (job->Active())
        return "Отменить работу курьера";
    const bool handsOver = job->Route() && job->Route()->handoverAtTerminal;
    return handsOver ? "Взять посылку для Кул-Шарифа" : ActionText();
}

bool CourierPoint::TryInteractOnServer(PlayerInteractor& player)
{
    if (!IsServer() || !IsAvailableFor(player) || !player.CanReachOnServer(*this))
        return false;

    // IsAvailableFor has already refused a player without this component, so Require finds one
    // here.
    NetworkCourierJob& job = player.Require<NetworkCourierJob>();
    if (kind == CourierPointKind::Pickup)
        return job.TryCollectOnServer(*this);
    if (kind == CourierPointKind::Delivery)
        return job.TryDeliverOnServer(*this);
    // The terminal works as a switch: it cancels a running order and starts one otherwise.
    return job.Active() ? job.TryCancelAtTerminalOnServer(*this) : job.TryStartOnServer(*this);
}

} // namespace Zolvan
