/*
 * Puts bodies on the ground in four ways, a struck citizen, a stumbling player, a patient and a
 * fainted player, and measures each with the same routine. That routine finds the lowest drawn
 * vertex, casts a ray to the ground below it and then waits for the torso to lie flat. Each fall
 * is ended or waited out before the next, since the player's own body is used twice. The hover
 * cars come last and are judged by their meshes, wheels and detail levels.
 */
#include "engine/physics/Wheel.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/simulation/NpcSimulation.h"
#include "scenarios/harness/HoverCarFixture.h"
#include "scenarios/work/KeepLook.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/people/CitizenFixture.h"

namespace Zolvan {
namespace {

// Metres between the ground and the lowest point of a body that rests on it.
constexpr float DeepestRest = -0.04f;
// The gap is the vertex height minus the ground height, so a body sunk by 0.03 gives -0.03 and
// passes, while one floating at 0.07 fails.
constexpr float HighestRest = 0.065f;
/// The sine of the angle between a lying torso and the ground.
constexpr float SteepestTorso = 0.12f;

/// In the renderer's own frame, as posed now.
std::vector<Vec3> VerticesOf(const Renderer& renderer)
{
    // A skinned mesh has to be baked, as its stored vertices do not follow the bones. A rigid mesh
    // can be read directly, because its movement lies in the object's transform.
    if (const auto* skin = dynamic_cast<const SkinRenderer*>(&renderer); skin && skin->mesh)
        return skin->Bake().positions;
    if (const auto* rigid = dynamic_cast<const MeshRenderer*>(&renderer); rigid && rigid->mesh)
        return rigid->mesh->Data().positions;
    // Other renderers, and those without a mesh, add no vertices and so cannot affect the lowest
    // point.
    return {};
}

/// Of the model's finest level, in the world. Its height is infinite when nothing is shown.
Vec3 LowestVertex(const SceneObject& model)
{
    const Ref<DetailGroup> group = model.Get<DetailGroup>();
    // Coarser levels are left out, since their vertices may lie lower than those of the level
    // being measured. Without a group, all renderers below the model count.
    const auto parts = group ? group->Levels().at(0).renderers : model.GetAllInChildren<Renderer>();
    // Starts at infinity so that the first real vertex replaces it. If none is found the value
    // stays infinite, which CheckBodyContact tests before using it.
    Vec3 lowest{0, Math::Infinity, 0};
    for (const Ref<Renderer>& part : parts)
        if (part && part->Object().ActiveInHierarchy())
            for (const Vec3 vertex : VerticesOf(*part))
                lowest =
                    std::ranges::min(lowest, part->Object().PointToWorld(vertex), {}, &Vec3::y);
    return lowest;
}

/// Fallen bodies rest on the ground, and the hover car is modelled within its budget.
class BodyCarPresentationScenario final : public WorkSmokeTest {
    Routine Scenario() override
    {
        co_await Review();
        co_await Leave(2);
    }

    Routine Review()
    {
        // Declared before the graphics mode and daylight are changed, and held until all the
        // pictures are taken.
        const OnExit restore = KeepLook();
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        Daylight();
        co_await Travel(CollisionPoint + Vec3::Back * 4);
        co_await KnockDownCitizen();
        co_await Stumble();
        co_await VisitPatient();
        co_await Faint();
        co_await InspectHoverCars();
    }

    Routine KnockDownCitizen()
    {
        const Ref<NpcActor> npc = NearestWalker();
        // Kept in a variable so that it lasts through the measurement, the picture and the
        // recovery.
        const auto frozen = FreezeFixture(*npc);
        Check(NpcSimulation::Contact(*npc, Own<NetworkCombat>(), Vec3::Forward, true),
              "NPC_FALL_STARTED");
        const Ref<SceneObject> model = npc->Rig()->visual;
        co_await CheckBodyContact(model, "FALLEN_NPC", 0.65);
        co_await PresentationShot("grounded-npc", npc->Position() + Vec3{2, 1.1, 2.3},
                                  model->Position() + model->Up() * 0.85f);
        // The walker must get up within 8 s, so the check covers the end of the fall as well as
        // its pose.
        co_await Until([&] { return !npc->Down(); }, "NPC_RECOVERED", 8);
    }

    Routine Stumble()
    {
        Check(Own<NetworkCombat>().StumbleOnServer(Vec3::Forward), "PLAYER_FALL_STARTED");
        co_await CheckBodyContact(OwnModel(), "FALLEN_PLAYER", 0.65);
        co_await Until([this] { return !Own<NetworkCombat>().Stumbling(); }, "PLAYER_RECOVERED", 5);
    }

    Routine VisitPatient()
    {
        // The rig is part of the condition because its visual is the model measured below.
        const auto patient = Objects::FindFirst<CityIncident>([](const CityIncident& incident) {
            return incident.kind == IncidentKind::Patient && incident.Available() &&
                   incident.animationRig;
        });
        Check(patient, "PATIENT_FIXTURE");
        co_await Travel(patient->Position() + Vec3{2, 0, 2});
        const Ref<SceneObject> model = patient->animationRig->visual;
        co_await CheckBodyContact(model, "PATIENT", 0.5);
        co_await PresentationShot("grounded-patient", patient->Position() + Vec3{2, 1.1, 2},
                                  model->Position() + model->Up() * 0.8f);
    }

    Routine Faint()
    {
        co_await Travel(CollisionPoint + Vec3::Back * 8);
        Check(player->health->ApplyDamageOnServer(10'000), "UNCONSCIOUS_STARTED");
        co_await CheckBodyContact(OwnModel(), "UNCONSCIOUS_PLAYER", 0.7);
        // Must follow the measurement, as it ends the pose being measured.
        Check(player->health->ReviveOnServer(), "REVIVED");
        co_await Seconds(0.5);
        // The height of a unit up vector is the cosine of its tilt, so 0.95 allows a lean of about
        // 18 degrees.
        Check(OwnModel().Up().y > 0.95f, "REVIVE_UPRIGHT");
    }

    /// Measures the pose that is drawn after that many seconds.
    Routine CheckBodyContact(Ref<SceneObject> model, std::string label, double seconds)
    {
        co_await Seconds(seconds);
        // Waits for the frame's end so that the bones hold this frame's pose when the mesh is
        // baked.
        co_await EndOfFrame();
        const Vec3 lowest = LowestVertex(*model);
        Check(lowest.IsFinite(), label + "_POSE_GEOMETRY");
        // Starts one metre above the vertex, so the ground is found even when the body has sunk
        // slightly into it. With a length of 2, the ray reaches one metre below the vertex.
        const auto ground = CastAtWorld(lowest + Vec3::Up, Vec3::Down, 2);
        Check(ground, label + "_GROUND");

        const float gap = lowest.y - ground->point.y;
        Log::Info("ZOLVAN_BODY_GAP {} {}", label, gap);
        // Judged on this single pose, before the wait for a flat torso, so contact has to hold
        // while the body may still be tipping over.
        Check(gap > DeepestRest && gap < HighestRest, label + "_CONTACT_WITHIN_4CM");
        // A falling body touches the ground all the way, but takes 0.9 s to lie flat.
        co_await Until([&] { return std::abs(Dot(model->Up(), ground->normal)) < SteepestTorso; },
                       label + "_HORIZONTAL_TORSO", 1);
    }

    Routine InspectHoverCars()
    {
        // Spawned first, so the search below does not depend on a hover car already being in the
        // city.
        SpawnHoverCar();
        const auto cars =
            Where(Objects::FindAll<VehiclePhysics>(), std::mem_fn(&VehiclePhysics::hovercraft));
        Check(!cars.empty(), "HOVER_CARS_AVAILABLE");
        // Every hover car found is checked, though only the nearest is pictured.
        for (const Ref<VehiclePhysics>& car : cars)
            CheckModel(*car, *car->Object().GetInChildren<DetailGroup>());

        const Ref<VehiclePhysics> nearest = Nearest(cars, player->Position());
        co_await Travel(nearest->Position() + Vec3::Right * 5);
        co_await PresentationShot("refined-hovercar", nearest->Object().PointToWorld({4, 2, 5}),
                                  nearest->Position() + Vec3::Up * 0.8f);
    }

    void CheckModel(const VehiclePhysics& car, const DetailGroup& group)
    {
        const auto triangles = [&](int level) { return TriangleCount(group.Levels()[level]); };
        // The level count is tested first, and && stops there if it is wrong, so levels 1 and 2
        // are not read from a shorter list. Counts of 20,000, 9,000 and 3,000 would pass; two
        // equal levels would not.
        Check(group.LevelCount() == 3 && triangles(0) < 22'000 && triangles(1) < triangles(0) &&
                  triangles(2) < triangles(1),
              "CAR_THREE_MOBILE_LODS");
        // Wheels may exist on the car as long as none is enabled.
        Check(!Some(AllBelow<Wheel>(car), std::mem_fn(&Wheel::Enabled)), "HOVER_PHYSICS_PRESERVED");

        const MeshData& body = NamedBelow<MeshRenderer>(car, "Body_LOD0").mesh->Data();
        // Sets a lower bound only: a squared length of 0.95 is a length of about 0.975, so zero or
        // clearly shortened normals fail.
        const auto unit = [](Vec3 normal) { return normal.LengthSquared() > 0.95f; };
        // Equal sizes mean one normal for each vertex, so all_of covers the whole surface and
        // cannot pass on an empty list.
        Check(body.positions.size() > 5'000 && body.normals.size() == body.positions.size() &&
                  std::ranges::all_of(body.normals, unit),
              "CAR_DETAILED_SMOOTH_GEOMETRY");
    }

    // The measurements use the object that carries the visual, because its up axis is the one
    // expected to tip over and come upright again.
    SceneObject& OwnModel() const { return Own<CharacterVisual>().Object(); }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddBodyCarPresentation(SceneObject& object)
{
    return object.Add<BodyCarPresentationScenario>();
}

} // namespace Zolvan
