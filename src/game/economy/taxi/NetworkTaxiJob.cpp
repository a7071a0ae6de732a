/*
 * Runs a player's taxi order from request to payment. The server holds it as a phase, Off to
 * Pickup to Driving and back to Off, and checks it each frame; both legs end when the car rests
 * near the current stop. Whatever ends an order goes through `End`, except a server stop, which
 * clears it directly. Clients derive the target, the goal event and the passenger figure from the
 * replicated order alone. `completed` counts paid rides and picks the next destination.
 */
#include "game/economy/taxi/NetworkTaxiJob.h"

#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Scene.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/Driving.h"
#include "game/economy/Payments.h"
#include "game/economy/taxi/TaxiService.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr double OrderSeconds = 600;
constexpr float OrderingSpeedKph = 2;

constexpr float StopReach = 7;
constexpr float RestingSpeedKph = 1.5f;
constexpr double RestSeconds = 2;

constexpr float PassengerSight = 120;
/// From the stop, and from the driver's seat.
constexpr Vec3 WaitingOffset{2, 0, 0};
constexpr Vec3 SeatOffset{0.78, -0.55, -0.08};
constexpr float SeatedScale = 0.85f;

} // namespace

void NetworkTaxiJob::OnClientStarted()
{
    target = Object().GetScene().CreateObject("Taxi destination");
}

void NetworkTaxiJob::OnClientStopped()
{
    if (passenger)
        passenger->Object().Destroy();
    if (target)
        target->Destroy();
    // Forgetting what was shown makes a restarted client raise `GoalChanged` again if an order is
    // still under way.
    shown = TaxiPhase::Off;
    shownStop = -1;
}

void NetworkTaxiJob::OnServerStopped()
{
    order.Set({});
}

void NetworkTaxiJob::OnFrame()
{
    // The server part comes first, so where server and client are one, the frame is drawn from the
    // order as just updated.
    if (IsServer() && Active())
        TickServer();
    if (!IsClient() || !target)
        return;

    // Without an order the target stays with the player, because `Destination()` would give stop
    // 0.
    target->SetPosition(Active() ? Destination() : Position());
    if (IsOwner())
        NoticeNewGoal();
    PresentPassenger();
}

std::string NetworkTaxiJob::Notice() const
{
    return notice->empty() ? "Сядьте в такси и примите заказ." : notice.Value();
}

std::string NetworkTaxiJob::Goal() const
{
    if (!Active())
        return Notice();
    const char* task = Phase() == TaxiPhase::Pickup ? "Забрать пассажира: " : "Отвезти пассажира: ";
    return task + std::string(DestinationName());
}

void NetworkTaxiJob::RequestOrder()
{
    if (IsOwner())
        requests.Send(OrderRpc);
}

void NetworkTaxiJob::RequestCancel()
{
    if (IsOwner())
        requests.Send(CancelRpc);
}

int NetworkTaxiJob::GoalStop() const
{
    // The clamp keeps the index within the stop arrays whatever the order holds: -1 becomes 0 and
    // 3 becomes 2. With no order it gives 0, so callers that care ask `Active()` first.
    return Math::Clamp(Phase() == TaxiPhase::Driving ? order->to : order->from, 0,
                       TaxiRoutes::StopCount - 1);
}

Ref<VehicleSeat> NetworkTaxiJob::EligibleSeat() const
{
    using enum Engagement;
    // Asked on every server tick as well as when ordering, so taking up one of these engagements
    // in mid-ride ends the order.
    const bool free = Require<NetworkCityRole>().Role() == CityRole::Citizen &&
                      !Engaged(Object(), {CoffeeBatch, WorkContract, Unconscious, Detained, Wanted,
                                          RoleAction, Loot, CourierOrder});
    const Ref<VehicleSeat> seat = DrivenCarSeat(Require<NetworkPlayer>());
    return free && seat && seat->Get<TaxiService>() ? seat : nullptr;
}

void NetworkTaxiJob::HandleOrder()
{
    if (!requests.TryTake() || Active())
        return;
    const Ref<VehicleSeat> seat = EligibleSeat();
    if (!seat) {
        notice.Set("Нужны свободная роль жителя и автомобиль такси. Завершите другие задания и "
                   "снимите розыск.");
        return;
    }
    if (SpeedKph(*seat) > OrderingSpeedKph) {
        notice.Set("Для принятия заказа остановите такси.");
        return;
    }

    // The ride starts at the stop nearest to the car, and the fare is fixed now. `NextStop` uses
    // the count of paid rides, so a cancelled order does not change the next destination.
    const int from = TaxiRoutes::NearestStop(seat->Position());
    const int to = TaxiRoutes::NextStop(from, completed);
    order.Set({TaxiPhase::Pickup, from, to, seat->NetObject(), TaxiRoutes::Fare(from, to)});
    stoppedAt.reset();
    // One limit for both legs: it is not extended when the passenger gets in.
    expires = Clock::Unscaled() + OrderSeconds;
    notice.Set("Заказ принят. Остановитесь рядом с пассажиром на 2 секунды.");
}

void NetworkTaxiJob::HandleCancel()
{
    if (requests.TryTake() && Active())
        End("Заказ отменён. Оплата не начислена.");
}

void NetworkTaxiJob::TickServer()
{
    const Ref<VehicleSeat> seat = EligibleSeat();
    const double now = Clock::Unscaled();
    // Comparing the car ends the order even if the driver has moved to another taxi.
    if (!seat || seat->NetObject() != order->car.Get() || now >= expires) {
        End("Смена завершена: выход из такси, недоступность водителя или истёкшие 10 минут.");
        return;
    }

    // Advanced before the rest test, so that the last stretch counts when `FinishRide` looks at
    // the route.
    if (Phase() == TaxiPhase::Driving)
        driven.Advance(seat->Position(), now, Odometer::DrivingLimit);
    if (!RestedAtGoal(*seat))
        return;
    if (Phase() == TaxiPhase::Driving) {
        FinishRide();
        return;
    }

    // The phase change moves `Destination()` to the drop-off. The rest must then begin anew, and
    // the odometer restarts here so that the way to the passenger is not counted.
    order.Edit([](TaxiOrder& ride) { ride.phase = TaxiPhase::Driving; });
    stoppedAt.reset();
    driven.Restart(seat->Position(), now);
    notice.Set("Пассажир сел. Везите к метке и остановитесь для высадки.");
}

// The first frame at rest only notes the time. Leaving the 7 m reach or rolling at 1.5 km/h or
// more clears it, so the 2 s must be unbroken: at rest from 100 s, it holds from 102 s.
bool NetworkTaxiJob::RestedAtGoal(const VehicleSeat& seat)
{
    if (Distance(seat.Position(), Destination()) > StopReach || SpeedKph(seat) >= RestingSpeedKph) {
        stoppedAt.reset();
        return false;
    }
    if (!stoppedAt)
        stoppedAt = Clock::Unscaled();
    return Clock::Unscaled() - *stoppedAt >= RestSeconds;
}

void NetworkTaxiJob::FinishRide()
{
    // A route not covered leaves the order active, so the driver can go on and stop here again
    // before it expires.
    if (!driven.Covers(Stops[order->from], Stops[order->to])) {
        notice.Set("Поездка не подтверждена: проедьте маршрут на такси.");
    } else if (SettleWithPlayer(Object(), Fare(), 1)) {
        ++completed;
        // The text is built before `End` runs, so `Fare()` is still that of the finished ride and
        // not of the cleared order.
        End(fmt::format("Пассажир доставлен: +{} ₽. Можно принять следующий заказ.",
                        Money::Rubles(Fare())));
    } else {
        End("Достигнут лимит баланса. Заказ завершён без оплаты.");
    }
}

void NetworkTaxiJob::End(std::string text)
{
    order.Set({});
    notice.Set(std::move(text));
}

void NetworkTaxiJob::NoticeNewGoal()
{
    // -1 stands for no stop, since `GoalStop()` gives 0 when there is no order, the same as for a
    // real first stop.
    const int stop = Active() ? GoalStop() : -1;
    if (Phase() == shown && stop == shownStop)
        return;
    shown = Phase();
    shownStop = stop;
    GoalChanged.Raise();
}

void NetworkTaxiJob::PresentPassenger()
{
    const NetworkObject* car = order->car.Get();
    const bool waiting = Phase() == TaxiPhase::Pickup;
    const Vec3 anchor =
        waiting ? Destination() + WaitingOffset : (car ? car->Position() : Position());
    const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active();
    // While driving, visibility requires the car, which a client may not have. The code after the
    // early return relies on that when it uses `car`.
    const bool visible = Active() && (waiting || car) && streamer && streamer->Owner() &&
                         Distance(streamer->ViewGoal(), anchor) < PassengerSight;

    // Created when first in sight, then hidden and shown again rather than rebuilt, until the
    // client stops.
    if (visible && !passenger && passengerPrefab)
        passenger = passengerPrefab->Instantiate(Object().GetScene()).Get<AmbientCitizen>();
    if (!passenger)
        return;
    SceneObject& figure = passenger->Object();
    figure.SetActive(visible);
    if (!visible)
        return;

    // A waiting passenger has no parent, so its local pose is a world pose; a seated one moves
    // with the car. The parent must be set before the pose, which is relative to it.
    const Ref<SceneObject> parent = waiting ? nullptr : &car->Object();
    if (figure.Parent() != parent)
        figure.SetParent(parent, SceneObject::Keep::LocalPose);
    figure.SetLocalScale(Vec3::One * (waiting ? 1 : SeatedScale));
    if (waiting)
        figure.SetLocalPose(anchor, Quat::FromYaw(270));
    else
        figure.SetLocalPose(car->Require<VehicleSeat>().driverSeat->LocalPosition() + SeatOffset,
                            {});
    passenger->activity = waiting ? AmbientActivity::Talk : AmbientActivity::Lounge;
    passenger->Animate(Clock::Game(), false);
}

} // namespace Zolvan
