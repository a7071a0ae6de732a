/*
 * Puts the catalog's animal models through the same life: a bare body is replaced by a skinned
 * one, posed at different clock times, hidden at a distance and shown again. AnimalChecks first
 * counts the kinds, then hands the models to CheckAnimal, one per frame. CheckAnimal owns a
 * temporary object and shares its animal with the pose and flight checks, so order matters: the
 * first Present must come before anything that reads the presentation or the new body. Only the
 * pigeon goes through the flight check.
 */
#include "engine/physics/Collider.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Resources.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/animals/NaturalAnimalCatalog.h"
#include "game/population/animals/NaturalAnimalPresentation.h"
#include "scenarios/characters/motion/MotionSmokeTest.h"

#include <boost/describe/enum_to_string.hpp>

#include <set>

namespace Zolvan {
namespace {

constexpr size_t AnimalKinds = 12;
constexpr float WalkingSpeed = 0.8f;
/// Enough for a pose that eases in to arrive.
constexpr int PoseCalls = 24;
constexpr float BirdPhases[] = {0, 1.7f, 13, 42};
/// Seconds on the shared clock.
constexpr double MidRoute = 18;

/// An animal with a bare body, which only the caller presents.
CityAnimal& AddAnimal(SceneObject& object, CityAnimalKind kind)
{
    auto& animal = object.Add<CityAnimal>();
    animal.SetEnabled(false);
    animal.kind = kind;
    animal.body = object.CreateChild("LegacyAnimal");
    animal.route = {object.Position(), object.Position() + Vec3::Forward * 5};
    animal.resting = true;
    animal.speed = 0.7f;
    return animal;
}

// Looks only in the first detail level, the finest, and returns null when none of its renderers is
// a skinned one.
Ref<SkinRenderer> FinestSkin(const DetailGroup& group)
{
    for (const Ref<Renderer>& renderer : group.Levels().front().renderers) {
        if (const auto skin = renderer->Get<SkinRenderer>())
            return skin;
    }
    return nullptr;
}

} // namespace

Routine MotionSmokeTest::AnimalChecks()
{
    const auto catalog = Resources::Require<NaturalAnimalCatalog>("NaturalAnimals");
    // A set folds duplicates together, so twelve models with one kind repeated count as eleven and
    // fail, while a thirteenth model of a known kind changes nothing.
    std::set<CityAnimalKind> kinds;
    for (const NaturalAnimalModel& model : catalog->models)
        kinds.insert(model.kind);
    Check(kinds.size() == AnimalKinds, "ALL_TWELVE_ANIMAL_MODELS");

    for (const NaturalAnimalModel& model : catalog->models) {
        CheckAnimal(model);
        co_await NextFrame();
    }
}

void MotionSmokeTest::CheckAnimal(const NaturalAnimalModel& model)
{
    const std::string kind = boost::describe::enum_to_string(model.kind, "");
    const Vec3 origin = player->Position() + player->Object().Forward() * 5;
    SceneObject& object = SceneObject::Create("QAAnimal" + kind);
    // Destroys the object however the function is left, so no test animal stays in the world for
    // the next model.
    const OnExit remove([&object] { object.Destroy(); });
    object.SetPosition(origin);
    CityAnimal& animal = AddAnimal(object, model.kind);
    // Kept because Present puts another object in animal.body; the old one is needed to prove that
    // it was both replaced and switched off.
    const Ref<SceneObject> bare = animal.body;

    animal.Present(1, origin);
    const auto presentation = object.Get<NaturalAnimalPresentation>();
    Check(presentation && presentation->Ready() && animal.body != bare && !bare->ActiveSelf(),
          "ANIMAL_REPLACED_" + kind);
    Check(AllBelow<Collider>(object).empty(), "ANIMAL_COSMETIC_" + kind);
    const auto group = animal.body->Get<DetailGroup>();
    Check(group && group->LevelCount() == 3, "ANIMAL_LODS_" + kind);
    // Skinning needs one weight entry per vertex, so the two counts are compared on the finest
    // mesh.
    const SkinRenderer& skin = *FinestSkin(*group);
    Check(MaterialsSupported(skin) &&
              skin.mesh->Data().boneWeights.size() == skin.mesh->VertexCount(),
          "ANIMAL_SKIN_AND_MATERIAL_" + kind);
    CheckAnimalPoses(*presentation, skin, origin, kind);
    if (model.kind == CityAnimalKind::Pigeon)
        CheckFlight(animal, origin);

    // The clock stays the same while the viewer moves 1000 units away, so distance alone explains
    // the hiding. The last call brings the viewer back and proves that culling can be undone.
    animal.Present(MidRoute, origin);
    Check(animal.Visible(), "ANIMAL_REST_VISIBLE_" + kind);
    animal.Present(MidRoute, origin + Vec3::Right * 1000);
    Check(!animal.Visible() && !animal.body->ActiveSelf(), "ANIMAL_DISTANCE_CULL_" + kind);
    animal.Present(1, origin);
    Check(animal.Visible() && animal.body->ActiveSelf(), "ANIMAL_RETURNS_" + kind);
}

void MotionSmokeTest::CheckAnimalPoses(const NaturalAnimalPresentation& presentation,
                                       const SkinRenderer& skin, Vec3 viewer,
                                       const std::string& kind)
{
    // Repeats the same clock value until an eased pose has settled, then bakes the skin, so that
    // two results differ by time and not by how far the easing got.
    const auto posedAt = [&](double clock) {
        for (int call = 0; call < PoseCalls; ++call)
            presentation.Pose(clock, 0, WalkingSpeed, false, false, viewer);
        return skin.Bake().positions;
    };
    // The limit is on squared distance: 1e-8 means 0.0001 units. One vertex moving farther than
    // that between the two poses is enough to count as animation.
    const auto staysPut = [](Vec3 a, Vec3 b) { return DistanceSquared(a, b) <= 1e-8f; };
    const std::vector<Vec3> first = posedAt(0.15);
    const std::vector<Vec3> next = posedAt(0.72);
    Check(std::ranges::all_of(next, &Vec3::IsFinite), "ANIMAL_FINITE_POSE_" + kind);
    Check(!std::ranges::equal(first, next, staysPut), "ANIMAL_ANIMATES_" + kind);
}

void MotionSmokeTest::CheckFlight(CityAnimal& pigeon, Vec3 ground)
{
    for (const float phase : BirdPhases) {
        pigeon.phase = phase;
        const Vec3 position = pigeon.Sample(MidRoute);
        const float clearance = position.y - ground.y;
        Log::Info("ZOLVAN_BIRD_HEIGHT phase={} measured={} expected={}", phase, clearance,
                  pigeon.FlightHeight());
        // The height must lie between 9 and 13 with a margin of 0.01, and also match the animal's
        // own FlightHeight, so a bird at a legal but different height still fails.
        Check(clearance >= 8.99f && clearance <= 13.01f &&
                  std::abs(clearance - pigeon.FlightHeight()) < 0.01f,
              fmt::format("BIRD_CRUISE_ABOVE_PEDESTRIANS_{}", phase));
        // Within 0.2 seconds the bird must move more than 0.01 units, the square root of 1e-4.
        Check(DistanceSquared(pigeon.Sample(MidRoute + 0.2), position) > 1e-4f,
              fmt::format("BIRD_NO_MIDAIR_PAUSE_{}", phase));
    }

    pigeon.Present(MidRoute, ground);
    const float height = pigeon.body->Position().y;
    pigeon.Require<NaturalAnimalPresentation>().Pose(MidRoute, pigeon.phase, WalkingSpeed, false,
                                                     true, ground);
    Check(std::abs(pigeon.body->Position().y - height) < 0.01f, "BIRD_NO_PROXIMITY_HEIGHT_SNAP");
    // The loop leaves the last phase, 42, on the animal; clearing it keeps that out of the Present
    // calls CheckAnimal makes next.
    pigeon.phase = 0;
}

} // namespace Zolvan
