/*
 * Sells a player one sedan, puts it into the world near a parking place and takes it away again,
 * all decided on the server. HandleAction paces the owner's calls, and Try routes them to TryBuy,
 * TryIssue or TryStore, whose results reach the owner as a notice. Ownership and the car now in
 * the world are separate replicated values: buying sets the first, while issuing and storing
 * change only the second. Issuing looks around the nearest served parking place for level, free
 * ground.
 */
#include "game/session/progression/PlayerGarage.h"

#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/characters/vehicles/VehicleSpawner.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/StarterJourney.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

// The notices in TryIssue and TryStore spell out this reach and the next as 35 and 12 metres, so
// they must change together.
constexpr float ParkingReach = 35;
constexpr float StoreReach = 12;
constexpr float StoppedKph = 2;

// What a place must offer the sedan, in metres.
constexpr float PeaceMargin = 4;
constexpr float PlayerMargin = 4;
// The vertical part of the ground's unit normal: 0.97 allows a slope of about 14 degrees.
constexpr float LeastUpwardNormal = 0.97f;
constexpr float Unevenness = 0.18f;
constexpr float DropHeight = 0.18f;
// One corner of the footprint; IsFlat mirrors it to the other three by signs.
constexpr Vec3 Corner{1, 0, 2.3};
// With the half height of 1.15 the box spans 0.2 to 2.5 m above the ground. It must start above
// it, as Obstacles includes the Environment layer and the ground itself would otherwise block
// every place.
constexpr Vec3 RoomCenter{0, 1.35, 0};
constexpr Vec3 RoomHalfSize{1.2, 1.15, 2.7};

constexpr LayerMask Ground = Layers::Mask(Layers::Environment);
constexpr LayerMask Obstacles =
    Layers::Mask(Layers::Environment, Layers::Vehicle, Layers::Player, Layers::CitizenBody);

Ref<VehicleSpawnPoint> NearestParking(Vec3 position)
{
    Ref<VehicleSpawnPoint> nearest;
    // Starting at the reach makes one comparison do for both limits: a spot must be nearer than 35
    // m and nearer than the best so far.
    float nearestDistance = ParkingReach;
    for (VehicleSpawnPoint& spot : Objects::Each<VehicleSpawnPoint>()) {
        const float distance = Distance(spot.Position(), position);
        if (distance < nearestDistance && PlayerGarage::Serves(spot.stableId)) {
            nearest = spot;
            nearestDistance = distance;
        }
    }
    return nearest;
}

bool IsFlat(const Pose& car)
{
    for (const Vec3 signs : {Vec3{-1, 0, -1}, Vec3{1, 0, -1}, Vec3{-1, 0, 1}, Vec3{1, 0, 1}}) {
        // Each ray covers one metre above to one metre below its corner. Heights are compared with
        // the centre, so a kerb or hole under a single corner rules the place out.
        const auto hit =
            Physics::Raycast(car.ToWorld(Corner * signs) + Vec3::Up, Vec3::Down, 2, Ground);
        if (!hit || std::abs(hit->point.y - car.position.y) > Unevenness)
            return false;
    }
    return true;
}

/// The ground under the candidate, when a car can stand there.
std::optional<Vec3> FreeGround(Vec3 candidate, Quat rotation)
{
    if (KremlinPeaceZone::Contains(candidate, PeaceMargin))
        return std::nullopt;
    // The parking place's height may differ from the ground beside it, so the ray searches from 3
    // m above to 3 m below, and everything after uses the point it hit.
    const auto hit = Physics::Raycast(candidate + Vec3::Up * 3, Vec3::Down, 6, Ground);
    if (!hit || hit->normal.y < LeastUpwardNormal || !IsFlat({hit->point, rotation}))
        return std::nullopt;

    const auto standsNear = [&](NetworkPlayer& player) {
        return player.IsSpawned() && Distance(player.Position(), hit->point) < PlayerMargin;
    };
    // The box covers only the car's own room; the search over players keeps a wider 4 m around the
    // point free of them.
    if (Physics::AnyInBox(hit->point + RoomCenter, RoomHalfSize, rotation, Obstacles) ||
        Objects::FindFirst<NetworkPlayer>(standsNear))
        return std::nullopt;
    return hit->point;
}

std::optional<Pose> FreePlaceAround(const Pose& parking)
{
    // Tries up to twelve places, the nearest ring first, along the parking place's own axes, and
    // takes the first that fits. The car is set down slightly above the ground, facing as the
    // parking place does.
    for (const float distance : {6.0f, 10.0f, 14.0f}) {
        for (const Vec3 side : {Vec3::Right, Vec3::Left, Vec3::Forward, Vec3::Back}) {
            if (const auto ground = FreeGround(parking.ToWorld(side * distance), parking.rotation))
                return Pose{*ground + Vec3::Up * DropHeight, parking.rotation};
        }
    }
    return std::nullopt;
}

} // namespace

bool PlayerGarage::Serves(std::string_view parkingId)
{
    return parkingId.starts_with("city-fleet-") || parkingId.starts_with("growth-");
}

Ref<NetworkVehicle> PlayerGarage::Car() const
{
    // Null while no car is out, which is what lets Try issue one.
    const NetworkObject* car = personalCar->Get();
    return car ? car->Get<NetworkVehicle>() : nullptr;
}

std::string_view PlayerGarage::Notice() const
{
    if (notice->empty())
        return "Седан выдаётся на свободном месте у ближайшей автомобильной парковки.";
    return notice.Value();
}

bool PlayerGarage::Available() const
{
    return Require<NetworkProgression>().CanPractice() &&
           !Engaged(Object(), {Engagement::Home, Engagement::Venue});
}

bool PlayerGarage::Try(int action)
{
    if (!IsServer())
        return false;
    if (!Available())
        return Report(false, NotAvailable);

    // Buying comes before the ownership check, since it is the one action open to a player without
    // a car.
    if (action == NetworkProgression::BuyCar)
        return TryBuy();
    if (Owned() != 1)
        return false;
    if (action == NetworkProgression::StoreCar)
        return TryStore();
    // Refused while a car is out, so a player has at most one in the world.
    if (action == NetworkProgression::IssueCar && !Car())
        return TryIssue();
    return Report(false, "Машина уже выдана. Вернитесь к ней или уберите её на хранение.");
}

void PlayerGarage::HandleAction(int action)
{
    if (requests.TryTake())
        Try(action);
}

bool PlayerGarage::TryBuy()
{
    if (Owned() == 1)
        return Report(false, "Седан уже куплен.");

    NetworkProgression& progression = Require<NetworkProgression>();
    NetworkWallet& wallet = Require<NetworkWallet>();
    if (!StarterJourney::CanBuy(Require<NetworkIdentity>().Created(),
                                progression.PersonalFacts().jobs, Owned(), wallet.BalanceKopeks()))
        return Report(false,
                      fmt::format("Нужны созданный герой, 3 выполненные работы и {} ₽ наличными.",
                                  Money::Spelled(StarterJourney::CarPrice)));
    // Payment comes before the ownership flag: if the wallet refuses, nothing has been granted.
    if (!wallet.SpendOnServer(StarterJourney::CarPrice))
        return false;

    ownedCar.Set(1);
    progression.Changed.Raise();
    return Report(true, "Ваш первый седан! Подойдите к автомобильной парковке и получите машину.");
}

bool PlayerGarage::TryIssue()
{
    const Ref<VehicleSpawnPoint> parking = NearestParking(Position());
    const Ref<VehicleSpawner> spawner = Objects::FindFirst<VehicleSpawner>();
    // A missing spawner or template is reported with the same notice as a parking place out of
    // reach.
    if (!parking || !spawner || !spawner->vehicleTemplate)
        return Report(false, "Подойдите к автомобильной парковке (до 35 м).");
    const std::optional<Pose> place = FreePlaceAround(parking->Object().WorldPose());
    if (!place)
        return Report(
            false,
            "Нет свободного ровного места. Освободите подъезд или выберите другую парковку.");

    SceneObject& car = spawner->vehicleTemplate->Instantiate(spawner->Object().GetScene(), *place);
    // Must precede Spawn, so that the car is already private when it enters the network. The
    // reference is set last and is what Car, TryStore and RemoveCar work from.
    car.Require<NetworkVehicle>().InitializePrivateCar(NetObject());
    Network()->Server().Spawn(car);
    personalCar.Set(car.Get<NetworkObject>());
    return Report(true, "Седан рядом с парковкой. За руль может сесть только владелец.");
}

bool PlayerGarage::TryStore()
{
    const Ref<NetworkVehicle> car = Car();
    // Called only after the null check on the car below.
    const auto isAtHand = [&] {
        return !car->Seat()->Driver() && car->Physics()->SpeedKph() <= StoppedKph &&
               Distance(Position(), car->Position()) <= StoreReach;
    };
    // A car lost in water can be stored from anywhere, whatever its speed or driver; otherwise its
    // owner could not get it back.
    if (!car || !(isAtHand() || car->LostInWater()))
        return Report(false,
                      "Для хранения выйдите из остановленной машины и останьтесь рядом (до 12 м).");
    RemoveCar();
    return Report(true, "Седан отправлен на хранение.");
}

void PlayerGarage::RemoveCar()
{
    // The car may already have gone, and this also runs when the server side stops, so the
    // reference is cleared either way. Ownership stays, and the car can be issued again.
    if (NetworkObject* car = personalCar->Get(); car && car->IsSpawned())
        car->Despawn();
    personalCar.Set(nullptr);
}

bool PlayerGarage::Report(bool done, std::string text)
{
    notice.Set(std::move(text));
    return done;
}

} // namespace Zolvan
