/*
 * Checks openings meant for people from two sides: two walkers must be able to pass each other in
 * them, while no car on the list may drive through. Each opening is a pose whose local z axis
 * points inwards, so negative z is the street side and positive z the far side. The helpers that
 * find openings load the surrounding chunks first, and the walkers, cars and drives are then
 * placed relative to those poses. A last test turns the question round and asks whether riders of
 * vehicles lying in the canal or standing on its steps find a place to get out.
 */
#include "CityTest.h"

#include "content/vehicles/VehicleTemplates.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Walker.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/justice/CivicLocations.h"

namespace Zolvan {
namespace {

using namespace VehicleTemplates;

constexpr std::string_view Cars[] = {Sedan,      YellowTaxi,   GreenSuv,  RedCabriolet, Tank300,
                                     RidaDevuzu, VolnaTouring, PoliceCar, Ambulance,    FireEngine,
                                     ArmyJeep,   ArmyTruck,    ArmoredCar};

/// The gate in the prison's fence and those in the canal's railings: what is for people only.
class CityOpenings : public CityTest {
protected:
    static constexpr Vec3 Canal{410, -14, -1070};

    /// Each faces inwards.
    static std::vector<Pose> Gate()
    {
        LoadAt(CivicLocations::Prison);
        return {{CivicLocations::Prison.WithY(-14) + Vec3::Back * 18, {}}};
    }

    // Finds the openings from the city's own colliders, so they follow the steps wherever these
    // are moved. Callers also rely on the load at the canal made here, because the vehicles they
    // park need its ground.
    static std::vector<Pose> Steps()
    {
        LoadAt(Canal);
        std::vector<Pose> openings;
        for (const Ref<Collider>& step : Objects::FindAll<Collider>()) {
            const Vec3 out = step->Object().Forward();
            // Only the top step of a flight lies level with the street at height -14, so each
            // flight yields one opening and the lower steps are passed over.
            const bool highest = std::abs(step->WorldBounds().max.y + 14) < 0.01f;
            if (step->Name() == "Steps" && highest && Distance(step->Position(), Canal) < 500)
                openings.push_back(
                    {step->Position().WithY(-14) + out * 0.35f, Quat::LookRotation(-out)});
        }
        EXPECT_EQ(openings.size(), 14u);
        return openings;
    }

    static VehiclePhysics& Park(std::string_view model, const Pose& pose)
    {
        auto& vehicle =
            Resources::Require<ObjectTemplate>(model)->Instantiate(pose).Require<VehiclePhysics>();
        vehicle.SetSimulation(true);
        return vehicle;
    }

    static Walker& AddWalker(Vec3 feet)
    {
        SceneObject& body = SceneObject::Create("Walker");
        body.SetLayer(Layers::Player);
        body.SetPosition(feet);
        Walker& walker = body.Add<Walker>();
        walker.SetCenter({0, 0.9, 0});
        return walker;
    }

    // Sends two walkers through the opening in opposite directions at the same time, in lanes 0.8
    // apart. They move in turn, stride by stride, so they are side by side about halfway and would
    // block each other in an opening too narrow for two.
    static void ExpectTwoPass(const Pose& opening)
    {
        constexpr float Lane = 0.4f;
        constexpr float Way = 2.5f;
        Walker* walkers[] = {&AddWalker(opening.ToWorld({Lane, 0, -Way})),
                             &AddWalker(opening.ToWorld({-Lane, 0, 1}))};
        const Vec2 goals[] = {opening.ToWorld({Lane, 0, 1}).XZ(),
                              opening.ToWorld({-Lane, 0, -Way}).XZ()};
        // The way is 3.5 long and a stride at most 0.07, so 50 strides would do; the other 30 are
        // slack for sliding along a post or a step.
        for (int stride = 0; stride < 80; ++stride)
            for (const int each : {0, 1}) {
                const Vec2 left = goals[each] - walkers[each]->Position().XZ();
                walkers[each]->Move(Vec3::FromXZ(ClampLength(left, 0.07f), -0.05f));
            }
        for (const int each : {0, 1}) {
            EXPECT_LT(Distance(walkers[each]->Position().XZ(), goals[each]), 0.1f)
                << "stuck at " << Shown(walkers[each]->Position());
            walkers[each]->Object().DestroyNow();
        }
    }

    /// One after the other they drive at the openings, several at a time.
    void ExpectNoCarPasses(const std::vector<Pose>& openings)
    {
        struct Run {
            std::string_view model;
            float speed;
            float angle;
        };
        std::vector<Run> runs;
        for (const std::string_view model : Cars)
            for (const auto& [speed, angle] :
                 {std::pair{4.0f, 0.0f}, {12.0f, 12.0f}, {20.0f, 0.0f}})
                runs.push_back({model, speed, angle});

        // Each batch puts one car at each opening. The 39 runs take 39 batches at a single gate,
        // but three at 14 openings: 14, 14 and 11. The list must not be empty, as its size is the
        // step of this loop.
        for (size_t first = 0; first < runs.size(); first += openings.size()) {
            std::vector<Ref<VehiclePhysics>> cars;
            for (size_t i = 0; i < openings.size() && first + i < runs.size(); ++i) {
                const Run& run = runs[first + i];
                const Quat heading = openings[i].rotation * Quat::FromYaw(run.angle);
                // Backing off along the heading, not along the opening's axis, keeps the car aimed
                // at the middle of the opening at a slanted angle too.
                const Vec3 start = openings[i].position - heading * Vec3::Forward * 7;
                cars.emplace_back(Park(run.model, {start, heading}));
                cars.back()->Body()->SetVelocity(heading * Vec3::Forward * run.speed);
                cars.back()->SetInput({.Throttle = 1});
            }
            RunFor(3);
            for (size_t i = 0; i < cars.size(); ++i) {
                const Run& run = runs[first + i];
                // In the opening's own frame a car that was stopped still has a negative z,
                // whichever way the opening faces in the world.
                const Vec3 end =
                    openings[i].rotation.Inverse() * (cars[i]->Position() - openings[i].position);
                EXPECT_LT(end.z, 0) << run.model << " passes at " << run.speed << " m/s and "
                                    << run.angle << " degrees";
                // The next batch starts from the same places, so these cars have to be gone before
                // it is parked.
                cars[i]->Object().DestroyNow();
            }
        }
    }
};

TEST_F(CityOpenings, PeoplePassEachOtherInThePrisonsGateAndNoCarFits)
{
    ExpectTwoPass(Gate().front());
    ExpectNoCarPasses(Gate());
}

TEST_F(CityOpenings, PeoplePassEachOtherOnTheCanalsStepsAndNoCarFits)
{
    for (const Pose& opening : Steps())
        ExpectTwoPass(opening);
    ExpectNoCarPasses(Steps());
}

TEST_F(CityOpenings, WhoeverDrivesIntoTheCanalCanGetOut)
{
    const std::vector<Pose> steps = Steps();
    std::vector<std::string_view> models{Scooter, Motorcycle, HoverCar};
    models.insert(models.end(), std::begin(Cars), std::end(Cars));
    const Quat alongTheCanal = steps.front().rotation * Quat::FromYaw(90);
    // Upright, nearly on the nose or tail, and on the roof: a way out must be found however the
    // vehicle came to lie.
    for (const float pitch : {0.0f, 80.0f, 180.0f}) {
        std::vector<Ref<VehiclePhysics>> sunk;
        for (size_t i = 0; i < models.size(); ++i) {
            // The 16 models lie in one row, 12 apart, so the last is 180 from the first and none
            // rests on another.
            const Vec3 place = Canal + alongTheCanal * Vec3::Forward * (12.0f * i);
            sunk.emplace_back(Park(models[i], {place, alongTheCanal * Quat::Euler(pitch, 0, 0)}));
            sunk.back()->SetInput({.Handbrake = true});
        }
        RunFor(8);
        for (size_t i = 0; i < models.size(); ++i) {
            EXPECT_TRUE(sunk[i]->Require<VehicleSeat>().TryExitPosition())
                << models[i] << " that fell at " << pitch << " degrees, at "
                << Shown(sunk[i]->Position());
            sunk[i]->Object().DestroyNow();
        }
    }

    std::vector<Ref<VehiclePhysics>> riders;
    for (size_t i = 0; i < steps.size(); ++i) {
        const Pose start{steps[i].ToWorld({0.3f, -0.2f, 1.5f}), steps[i].rotation};
        riders.emplace_back(Park(i % 2 ? Scooter : Motorcycle, start));
        // Seven riders roll on under light throttle and seven do not. As the models alternate over
        // the 14 flights, both scooters and motorcycles occur in each group.
        riders.back()->SetInput({.Throttle = i < 7 ? 0.3f : 0.0f});
    }
    RunFor(8);
    for (const Ref<VehiclePhysics>& rider : riders)
        EXPECT_TRUE(rider->Require<VehicleSeat>().TryExitPosition())
            << "on the steps at " << Shown(rider->Position());
}

} // namespace
} // namespace Zolvan
