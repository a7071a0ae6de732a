/*
 * Rides a motorcycle along the streamed road and watches that it neither falls through nor gets
 * stuck. Script enters the world, compares the character materials, stores the nearest motorcycle
 * in bike and mounts it; the routines after that all work on that vehicle. In host mode a chunk is
 * marked as loading before the ride, to see the vehicle held in place and let go again. The ride
 * itself then covers a minimum distance, and the test ends with the player back on foot.
 */
#include "engine/physics/RigidBody.h"
#include "engine/physics/Walker.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// Compared in squares: a chunk whose bounds are 20 away gives 400 < 576 and is accepted, one 25
// away gives 625 and is not.
constexpr float SafetyDistance = 24;
constexpr double RideSeconds = 12;

/// The streamed road carries a motorcycle at full throttle, and the server holds it still while a
/// chunk of that road is missing.
class RoadSafetySmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "Logs/road-{}.png",
                .phoneFile = "road-{}.png",
                .leadSeconds = 0,
                .settleSeconds = 0.8};
        if (PhoneMode())
            SignIn(co_await TakeFixture("road-fixture.json", "FIXTURE", 35));
        else
            Press("HostButton");
        co_await EnterWorld("WORLD_READY", 90);
        co_await Seconds(1);
        hud->Close();
        Daylight();
        CheckMaterials();

        bike = NearestMotorcycle();
        co_await Mount();
        // This step edits the chunk states in its own process and reads the vehicle's physics
        // there, so it is kept to the mode that hosts the server.
        if (mode == "host")
            co_await WithholdRoad();
        co_await Ride();
        co_await Shot("motorcycle");

        co_await ExitVehicle(bike, "MOTORCYCLE_EXIT", 12);
        Check(player->characterController->Enabled(), "WALKING_RESTORED");
        co_await Shot("rider");
    }

    // Reads the catalogues and not the characters in the scene, so looks that nobody wears are
    // covered too. For a garment only the first material counts, and at(0) throws if it has none.
    void CheckMaterials()
    {
        const auto hasSkin = [](const CitizenFaceLook& look) {
            return look.skin->ShaderName() == "Zolvan/CitizenSkin";
        };
        const auto hasFabric = [](const GarmentLook& look) {
            return look.materials.at(0)->ShaderName() == "Zolvan/CitizenFabric";
        };
        const auto faces = Resources::Require<CitizenFaceCatalog>("CitizenFaces");
        const auto garments = Resources::Require<GarmentCatalog>("CharacterGarments");
        Check(std::ranges::all_of(faces->looks, hasSkin), "SKIN_MATERIALS");
        Check(std::ranges::all_of(garments->looks, hasFabric), "FABRIC_MATERIALS");
    }

    Routine Mount()
    {
        // The offset is in the motorcycle's own space, so the spot stays at the same side of it
        // whichever way it is parked.
        co_await Travel(bike->Object().PointToWorld({-1.45, 0.1, -0.2}),
                        TravelStyle{.requestLabel = "APPROACH_REQUEST",
                                    .readyLabel = "APPROACH",
                                    .seconds = 40,
                                    .settleSeconds = 1});
        FaceSeat(*bike);
        co_await Seconds(0.5);
        co_await EnterVehicle(
            bike, {.by = EntryBy::RawRequest, .seatedLabel = "MOTORCYCLE_ENTER", .seconds = 15});
    }

    /// Makes the chunk under the motorcycle count as still loading, for a second.
    Routine WithholdRoad()
    {
        const VehiclePhysics& physics = *bike->Physics();
        const Vec3 parked = bike->Position();
        {
            // The inner block sets how long the chunk is withheld. Its end restores the status,
            // and that must happen before the wait for resumption below, which could not succeed
            // while the chunk still counts as loading.
            ChunkScenePump::State& road = LoadedChunkAt(parked);
            // Set up before the status changes, so that each way out of the block puts it back. It
            // refers to the pump's own entry, which has to stay in place during the waits.
            const OnExit restore([&road] { road.Status = WorldChunkState::Loaded; });
            road.Status = WorldChunkState::Loading;
            co_await Until([&] { return physics.RoadPaused(); }, "SERVER_GATES_UNREADY_COLLISIONS",
                           2);
            co_await Seconds(1);
            // Standing still is not enough, since a parked motorcycle does that anyway. The
            // kinematic body shows that physics was really suspended.
            Check(Distance(bike->Position(), parked) < 0.05f && physics.Body()->IsKinematic(),
                  "NETWORK_BIKE_HELD_DURING_STREAMING");
        }
        co_await Until([&] { return !physics.RoadPaused(); }, "SERVER_RESUMES_LOADED_COLLISIONS",
                       2);
    }

    // Returns the first match in the pump's order, not the nearest, and by reference, so that the
    // caller can change the real status. Throws if no loaded chunk qualifies.
    static ChunkScenePump::State& LoadedChunkAt(Vec3 point)
    {
        for (ChunkScenePump::State& chunk : Stream().Pump()->States()) {
            if (chunk.Definition.serverRequired && chunk.Status == WorldChunkState::Loaded &&
                chunk.Definition.bounds.DistanceSquaredTo(point) < SafetyDistance * SafetyDistance)
                return chunk;
        }
        throw std::runtime_error("the server holds no chunk near the motorcycle");
    }

    Routine Ride()
    {
        const Vec3 start = bike->Position();
        HoldControls({.Throttle = 1});
        for (const double end = Clock::Game() + RideSeconds; Clock::Game() < end;) {
            // Tested on each frame, so a fall is noticed even if the vehicle is back on the road
            // by the end. The 2 units leave room for slopes.
            CheckQuietly(bike->Position().y > start.y - 2, "MOTORCYCLE_FELL_THROUGH_ROAD");
            co_await NextFrame();
        }
        // Measures the straight line from the start, not the path driven, so riding in circles
        // would not pass.
        Check(Distance(bike->Position(), start) > 45, "MOTORCYCLE_ROAD_DRIVE_45M");
        co_await StopVehicle(bike, "MOTORCYCLE_BRAKES", 12, 0.6f);
    }

    Ref<NetworkVehicle> bike;
};

const bool registered = SmokeRegistry::Add<RoadSafetySmokeTest>({.flag = "-zolvan-road-smoke",
                                                                 .objectName = "RoadSafetySmoke",
                                                                 .word = "ROAD",
                                                                 .deadline = 180,
                                                                 .timeoutFormat = "{}"});

} // namespace
} // namespace Zolvan
