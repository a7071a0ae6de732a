/*
 * Runs a soldier's order on the server, from taking it at the recruiting desk to the pay.
 * `Request` takes, hands in or cancels an order, and `Tick` advances the current one: a patrol by
 * standing at each checkpoint in turn, a delivery by adding up the metres covered in a truck. A
 * patrol completes itself, while a delivery has to be handed in. Order, step and progress are
 * replicated; the timers and the truck are plain members. `Cancel` is the one place that clears an
 * order, and `Complete` goes through it too.
 */
#include "game/conflict/army/ArmyDuty.h"

#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/Payments.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

using CivicLocations::Checkpoints;

// An order left open for half an hour is cancelled by `Tick`.
constexpr double LongestOrderSeconds = 1800;
constexpr double SecondsBetweenOrders = 120;

constexpr float CheckpointReach = 3.5f;
constexpr double StandSeconds = 8;
constexpr int64_t PatrolPay = 60'000;

/// Of the straight line between the bases.
constexpr float LeastShareDriven = 0.65f;
/// A truck that moves further between two ticks was not driven there.
constexpr float LongestStepMetres = 30;
constexpr float ParkingReach = 18;
constexpr float ParkedKph = 1.5f;
constexpr int64_t DeliveryPay = 180'000;

} // namespace

ArmyDuty::ArmyDuty(NetworkCityRole& soldier)
    : soldier(soldier), order(soldier), step(soldier), progress(soldier)
{
}

Vec3 ArmyDuty::Target() const
{
    if (Order() == NetworkCityRole::Delivery)
        return CivicLocations::Supply;
    // Checkpoints are offsets from the base. The clamp covers the step past the last one: three
    // finished checkpoints make the step 3, which still reads index 2.
    return CivicLocations::NorthBase + Checkpoints[Math::Clamp(Step(), 0, Checkpoints.size() - 1)];
}

std::string ArmyDuty::Summary() const
{
    switch (Order()) {
    case NetworkCityRole::Patrol:
        return fmt::format("Обход КПП {}/3 · {}%\nСтойте рядом с отметкой 8 секунд.", Step() + 1,
                           Progress());
    case NetworkCityRole::Delivery:
        return "Доставка снабжения на Южную базу.\nВозьмите армейский грузовик, довезите груз и "
               "сдайте его у склада.";
    default:
        return fmt::format("Северная база: вступление и наряды.\nОбход трёх КПП — {} ₽; доставка "
                           "снабжения на Южную базу — {} ₽.\nТехника доступна военнослужащим. "
                           "Вооружение не отменяет мирную зону.",
                           Money::Spelled(PatrolPay), Money::Spelled(DeliveryPay));
    }
}

/// Taken up with something that ends an order.
bool ArmyDuty::Distracted() const
{
    using enum Engagement;
    return Engaged(soldier.Object(), {Unconscious, Detained, Wanted, RoleAction, CourierOrder,
                                      TaxiOrder, CoffeeBatch, WorkContract, Training, DebugFlight});
}

// Stricter than not being distracted: looting or swimming blocks requests and resets the wait at a
// checkpoint, but does not end the order.
bool ArmyDuty::Free() const
{
    return soldier.CanAct() && !Distracted() &&
           !Engaged(soldier.Object(), {Engagement::Loot, Engagement::Swimming});
}

bool ArmyDuty::Request(int request)
{
    if (!soldier.IsServer())
        return false;
    // Comes before the checks of role and freedom, so that an order can be dropped whatever the
    // soldier is doing.
    if (request == NetworkCityRole::CancelOrder) {
        Cancel();
        return true;
    }
    if (soldier.Role() != CityRole::Army || !Free())
        return false;
    if (request == NetworkCityRole::HandIn)
        return HandIn();
    return (request == NetworkCityRole::Patrol || request == NetworkCityRole::Delivery) &&
           Take(request);
}

bool ArmyDuty::Take(int newOrder)
{
    if (Order() != 0 || !nextOrder.Ready() ||
        Distance(soldier.Position(), CivicLocations::Recruit) >= CivicLocations::DeskReach)
        return false;
    order.Set(newOrder);
    started = Clock::Unscaled();
    soldier.Tell(newOrder == NetworkCityRole::Patrol
                     ? "Наряд принят: проверьте три КПП по отметкам"
                     : "Наряд принят: доставьте снабжение на армейском грузовике");
    return true;
}

bool ArmyDuty::HandIn()
{
    using CivicLocations::Supply;
    // `truck` is set only by `TickDelivery`, so a soldier who has not sat in an army truck during
    // this order has nothing to hand in.
    if (Order() != NetworkCityRole::Delivery || !truck ||
        Distance(soldier.Position(), Supply) >= CivicLocations::HandInReach)
        return false;
    if (Distance(truck->Position(), Supply) > ParkingReach ||
        truck->Require<VehiclePhysics>().SpeedKph() > ParkedKph)
        return false;
    // Parking a truck at the depot is not enough. If the bases were 1000 m apart, at least 650 m
    // would have to be covered in this truck.
    if (metresDriven < LeastShareDriven * Distance(CivicLocations::Recruit, Supply))
        return false;
    Complete(DeliveryPay);
    return true;
}

void ArmyDuty::Tick()
{
    if (Order() == 0)
        return;
    if (soldier.Role() != CityRole::Army || Distracted() ||
        Clock::Unscaled() - started > LongestOrderSeconds)
        Cancel();
    else if (Order() == NetworkCityRole::Patrol)
        TickPatrol();
    else
        TickDelivery();
}

void ArmyDuty::TickPatrol()
{
    if (!Free() || Distance(soldier.Position(), Target()) >= CheckpointReach) {
        // Stepping away or being busy loses the whole wait; time at a checkpoint does not add up
        // over visits.
        standingSince.reset();
        return progress.Set(0);
    }

    // Keeps the first moment if there is one. Two seconds later the share is 2 / 8, shown as 25%.
    standingSince = standingSince.value_or(Clock::Unscaled());
    const double share = (Clock::Unscaled() - *standingSince) / StandSeconds;
    if (share < 1)
        return progress.Set(Math::ToInt(share * 100));

    standingSince.reset();
    progress.Set(0);
    step.Set(Step() + 1);
    if (Step() == std::ssize(Checkpoints))
        Complete(PatrolPay);
}

void ArmyDuty::TickDelivery()
{
    const Ref<VehicleSeat> seat = soldier.Require<NetworkPlayer>().VehicleSeat();
    const Ref<ArmyVehicle> vehicle = seat ? seat->Get<ArmyVehicle>() : nullptr;
    if (!vehicle || vehicle->kind != ArmyVehicleKind::Truck)
        return;

    // Another truck starts from nothing, so metres cannot be carried over from one to the next.
    // Setting the last position here makes its first step zero.
    if (truck != &vehicle->Object()) {
        truck = vehicle->Object();
        lastTruckPosition = truck->Position();
        metresDriven = 0;
    }
    // The exchange stores the new position and hands back the old one. While the soldier is out of
    // the truck this is not reached, so moving it meanwhile shows up as one long step on return.
    const float metres =
        Distance(std::exchange(lastTruckPosition, truck->Position()), truck->Position());
    metresDriven += metres;
    if (metres > LongestStepMetres) {
        Cancel();
        soldier.Tell("Доставка отменена: машина перемещена вне маршрута");
    }
}

// Leaves the cooldown alone, so a cancelled order does not delay the next. `metresDriven` may
// stay, because clearing `truck` makes the next delivery reset it.
void ArmyDuty::Cancel()
{
    order.Set(0);
    step.Set(0);
    progress.Set(0);
    standingSince.reset();
    truck = nullptr;
}

void ArmyDuty::Complete(int64_t reward)
{
    // The order is cleared before the payment, so it cannot be completed twice. The cooldown
    // starts whether or not the payment succeeds; only the message depends on that.
    Cancel();
    nextOrder.Start(SecondsBetweenOrders);
    if (SettleWithPlayer(soldier.Object(), reward, 1))
        soldier.Tell(fmt::format("Наряд выполнен: +{} ₽. Новый наряд через 2 минуты.",
                                 Money::Rubles(reward)));
}

} // namespace Zolvan
