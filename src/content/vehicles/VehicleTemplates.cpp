/*
 * Registers a builder for every drivable vehicle under its template name. The cars come from two
 * constant tables, and the small craft have builders of their own. When a template is built, the
 * model is added to the root first, then `MakeDrivable` derives the chassis from the shape and the
 * model, and last come the components that the vehicle's work needs. A new ordinary car therefore
 * takes a name and a row in `Cars`.
 */
#include "content/vehicles/VehicleTemplates.h"

#include "content/vehicles/CarModel.h"
#include "content/vehicles/CarShapes.h"
#include "content/vehicles/Chassis.h"
#include "content/vehicles/ServiceCars.h"
#include "content/vehicles/SmallCraft.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/economy/taxi/TaxiService.h"

namespace Zolvan {

namespace {

struct Performance {
    float mass;
    float acceleration; ///< m/s².
    float maxSpeedKph;
};

constexpr Performance Light{1000, 4.6f, 88};
constexpr Performance Family{1200, 4.8f, 90};
constexpr Performance Sporty{1150, 5.4f, 105};
constexpr Performance Heavy{1900, 4.2f, 88};
constexpr Performance Lorry{6000, 2.9f, 72};

struct Car {
    std::string_view name;
    const char* title;
    // Kept as a function and called only when a car is built, so the table can be constexpr
    // without holding any shape.
    const CarShape& (*shape)();
    Livery livery;
    Performance performance;
    /// Adds what its work needs.
    void (*equip)(SceneObject& root) = nullptr;
};

// Has no shape or livery, since `ServiceCarModel` works from the role and gives the shape back
// with the model.
struct ServiceCar {
    std::string_view name;
    const char* title;
    CityRole role;
    Performance performance;
};

// The markings are fitted to the sedan, which is the shape of both taxis in the table. A taxi of
// another shape needs a function of its own.
void MakeTaxi(SceneObject& root)
{
    AddTaxiMarkings(root, CarShapes::Sedan());
    root.Add<TaxiService>();
}

// The kind is a template argument because `equip` is a plain function pointer and cannot carry a
// value.
template <ArmyVehicleKind Kind>
void Enlist(SceneObject& root)
{
    root.Add<ArmyVehicle>().kind = Kind;
    root.Add<ServiceVehicle>().requiredRole = CityRole::Army;
}

void MakeHover(SceneObject& root)
{
    root.Require<VehiclePhysics>().hovercraft = true;
}

constexpr Livery Solid(uint32_t paint)
{
    return {Color::Hex(paint), Color::Hex(paint)};
}

constexpr Color TaxiYellow = Color::Hex(0xf8c318);
constexpr Color Ivory = Color::Hex(0xf2f0e8);
constexpr Color Black = Color::Hex(0x22252a);
// A gloss of 0.2 in place of the default 0.8 makes the army's paint dull.
constexpr Livery Olive{Color::Hex(0x55633b), Color::Hex(0x66694a), 0.2f};

namespace Names = VehicleTemplates;

constexpr Car Cars[] = {
    {Names::Sedan, "Zolvan Sedan", CarShapes::Sedan, Solid(0x2a6fc0), Family},
    {Names::YellowTaxi, "Такси", CarShapes::Sedan, {TaxiYellow, Ivory}, Family, MakeTaxi},
    {Names::WhiteTaxi, "Такси", CarShapes::Sedan, {Ivory, TaxiYellow}, Family, MakeTaxi},
    {Names::GreenSuv, "Внедорожник", CarShapes::Suv, {Color::Hex(0x2c6b55), Black}, Heavy},
    {Names::SilverSuv, "Внедорожник", CarShapes::Suv, Solid(0xb4bac2), Heavy},
    {Names::RedCabriolet, "Кабриолет", CarShapes::Cabriolet, Solid(0xd3262b), Sporty},
    {Names::MintCabriolet, "Кабриолет", CarShapes::Cabriolet, Solid(0x7fd4c0), Sporty},
    {Names::Tank300, "TANK 300", CarShapes::Tank300, {Color::Hex(0xe8772a), Black}, Heavy},
    {Names::RidaDevuzu, "Rida Devuzu", CarShapes::RidaDevuzu, {Color::Hex(0x8e2a4c), Black}, Light},
    {Names::VolnaTouring,
     "Volna Touring",
     CarShapes::VolnaTouring,
     {Color::Hex(0x6fa9c4), Ivory},
     Family},
    {Names::ArmyJeep, "Армейский внедорожник", CarShapes::ArmyJeep, Olive, Heavy,
     Enlist<ArmyVehicleKind::Jeep>},
    {Names::ArmyTruck, "Армейский грузовик", CarShapes::ArmyTruck, Olive, Lorry,
     Enlist<ArmyVehicleKind::Truck>},
    {Names::ArmoredCar, "Бронемашина", CarShapes::ArmoredCar, Olive, Lorry,
     Enlist<ArmyVehicleKind::Armored>},
    {Names::HoverCar,
     "Аэромобиль",
     CarShapes::HoverCar,
     {Ivory, Color::Hex(0x1f3550)},
     Family,
     MakeHover},
};

constexpr ServiceCar ServiceCars[] = {
    {Names::PoliceCar, "Полиция", CityRole::Police, Sporty},
    {Names::Ambulance, "Скорая помощь", CityRole::Medic, Heavy},
    {Names::FireEngine, "Пожарная машина", CityRole::Firefighter, Lorry},
};

// Expects the model to be on the root already. Without axles the hull goes down to the sill; with
// them a sill of 0.2 is raised to 0.3. A load height, where the shape has one, replaces the
// cabin's as the top. The feet depend on the leg room: the full 0.76 puts them 0.08 below the
// hips, while 0.5 puts them 0.34 below and nearer.
void MakeDrivable(SceneObject& root, const CarShape& shape, const CarModel& model,
                  const char* title, const Performance& performance)
{
    // The hull clears a kerb, which is for the wheels to take.
    const float underside = shape.axles.empty() ? shape.sill : std::max(shape.sill, 0.3f);
    // Right behind the nose, as in a fire engine, a driver sits with bent knees.
    const float legRoom = std::min(shape.Nose() - shape.DriverHips().z - 0.3f, 0.76f);
    Chassis{
        .vehicleName = title,
        .mass = performance.mass,
        .acceleration = performance.acceleration,
        .maxSpeedKph = performance.maxSpeedKph,
        .hull = {{-shape.halfWidth, underside, shape.Tail()},
                 {shape.halfWidth, shape.loadHeight.value_or(shape.cabin.height), shape.Nose()}},
        .wheels = model.wheels,
        .wheelRadius = shape.wheelRadius,
        .headlamps = model.headlamps,
        .tailLamps = model.tailLamps,
        .rider = {shape.DriverHips(),
                  -10,
                  shape.SteeringWheel() - shape.DriverHips() + Vec3{0.16f, 0, -0.05f},
                  {0.12f, legRoom - 0.84f, legRoom}},
    }
        .AddTo(root);
}

} // namespace

void RegisterVehicles()
{
    for (const Car& car : Cars) {
        // The builder runs after this function has returned. The captured reference stays valid
        // because it is to the table's own element, which has static storage; a loop over copies
        // would leave it dangling.
        ObjectTemplate::Register(std::string(car.name), [&car](SceneObject& root) {
            const CarShape& shape = car.shape();
            MakeDrivable(root, shape, CarModel::AddTo(root, shape, car.livery), car.title,
                         car.performance);
            // Follows `MakeDrivable`, since `MakeHover` requires the physics to be there.
            if (car.equip)
                car.equip(root);
        });
    }
    for (const ServiceCar& car : ServiceCars) {
        ObjectTemplate::Register(std::string(car.name), [&car](SceneObject& root) {
            const auto model = ServiceCarModel::AddTo(root, car.role);
            MakeDrivable(root, model.shape, model.car, car.title, car.performance);
            auto& service = root.Add<ServiceVehicle>();
            // The same role that chose the model also decides who is asked for here, so the two
            // cannot differ.
            service.requiredRole = car.role;
            service.beacons = model.beacons;
        });
    }
    ObjectTemplate::Register(std::string(Names::Scooter), BuildScooter);
    ObjectTemplate::Register(std::string(Names::Motorcycle), BuildMotorcycle);
    ObjectTemplate::Register(std::string(Names::JetSki), BuildJetSki);
}

} // namespace Zolvan
