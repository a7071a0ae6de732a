/*
 * Puts a catalog model in place of an animal's simple rig and poses it from a Motion. Build either
 * instantiates a template, whose clips PoseByClips samples, or lets BuildSkeleton create joints
 * and skins, which PoseHeadAndTail and PoseLeg turn. Idle movement follows the clock, while
 * walking follows the distance travelled, so the legs stop with the animal. Build has to come
 * before posing, as it sets the visual and the bones.
 */
#include "game/population/animals/NaturalAnimalPresentation.h"

#include "engine/render/DetailGroup.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/body/Gait.h"
#include "game/characters/body/HumanJoints.h"
#include "game/population/animals/AnimalClips.h"
#include "game/population/animals/CityAnimal.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr const char* VisualName = "NaturalAnimalVisual";
// One threshold for each entry of `lods`, in the same order, as BuildSkeleton indexes both with
// one counter.
constexpr float LevelHeights[] = {0.13f, 0.045f, 0.007f};

/// The legs step one after another, and each is down for most of the cycle.
constexpr float LegPhases[] = {0, 0.5f, 0.75f, 0.25f};
// The share of a cycle that a foot spends on the ground. The other 0.32 is its swing, so of four
// legs a quarter cycle apart at most two are in the air.
constexpr float Stance = 0.68f;
/// In leg heights.
constexpr float HalfStep = 0.16f;
constexpr float FootLift = 0.13f;

/// How many of its own heights an animal covers in one cycle of its walking clip.
float HeightsPerCycle(CityAnimalKind kind)
{
    if (kind == CityAnimalKind::Dog)
        return 1.65f;
    return kind == CityAnimalKind::Giraffe ? 0.48f : 0.85f;
}

} // namespace

Ref<NaturalAnimalPresentation> NaturalAnimalPresentation::Install(CityAnimal& animal)
{
    // A repeated call returns the first presentation and builds nothing.
    if (auto existing = animal.Get<NaturalAnimalPresentation>())
        return existing;
    const auto catalog = Resources::Load<NaturalAnimalCatalog>(NaturalAnimalCatalog::Path);
    if (!catalog)
        return nullptr;
    const auto found = std::ranges::find(catalog->models, animal.kind, &NaturalAnimalModel::kind);
    if (found == catalog->models.end())
        return nullptr;

    auto& presentation = animal.Object().Add<NaturalAnimalPresentation>();
    presentation.Build(*found);
    // The old body is hidden before the reference to it is overwritten; otherwise both models
    // would show.
    if (animal.body)
        animal.body->SetActive(false);
    animal.body = presentation.visual;
    // These joints belong to the replaced rig.
    animal.head = animal.tail = nullptr;
    animal.legs = animal.wings = animal.trunk = {};
    return presentation;
}

std::vector<Ref<SceneObject>>
NaturalAnimalPresentation::BuildSkeleton(SceneObject& visual, const NaturalAnimalModel& model)
{
    std::vector<Ref<SceneObject>> joints;
    // Parents must be listed before their children, since `at` throws for a joint not yet created.
    // Pivots share the model's frame, so a child's offset is the difference: a pivot at height 0.6
    // under a parent at 1.0 gets -0.4.
    for (size_t joint = 0; joint < model.pivots.size(); ++joint) {
        const int parent = model.parents.at(joint);
        const Vec3 offset =
            model.pivots[joint] - (parent < 0 ? Vec3::Zero : model.pivots.at(parent));
        joints.emplace_back((parent < 0 ? visual : *joints.at(parent))
                                .CreateChild(fmt::format("AnimalJoint{}", joint), offset));
    }

    std::vector<DetailLevel> levels;
    for (size_t level = 0; level < model.lods.size(); ++level) {
        auto& skin = visual.CreateChild(fmt::format("AnimalLOD{}", level)).Add<SkinRenderer>();
        skin.mesh = model.lods[level];
        skin.materials = model.materials;
        skin.bones = joints;
        skin.rootBone = joints.at(AnimalJoint::Root);
        skin.bonesPerVertex = 2;
        // Leaves room for limbs that the pose moves out of the resting bounds: half the leg
        // height, but at least 0.2.
        skin.localBounds = model.bounds.Grown(std::max(model.legHeight, 0.4f) / 2);
        levels.push_back({LevelHeights[level], {skin}});
    }
    visual.Add<DetailGroup>().SetLevels(std::move(levels));
    return joints;
}

void NaturalAnimalPresentation::Build(const NaturalAnimalModel& data)
{
    // Kept by value, because each pose reads the kind, pivots and leg sizes after Install has let
    // go of its catalog pointer.
    model = data;
    if (model.modelTemplate) {
        visual = model.modelTemplate->InstantiateUnder(Object());
        visual->SetName(VisualName);
        authored = visual->GetInChildren<AnimalClips>();
    } else {
        visual = Object().CreateChild(VisualName);
        bones = BuildSkeleton(*visual, model);
    }
}

void NaturalAnimalPresentation::Pose(double clock, float phase, float speed, bool idle,
                                     bool reacting, Vec3 viewer) const
{
    // Idling zeroes the velocity only. The distance still grows, but with no walking weight it
    // does not move the legs.
    PoseMotion({clock, phase, speed * clock, idle ? 0 : speed, speed, reacting, viewer});
}

void NaturalAnimalPresentation::PoseMotion(const Motion& motion) const
{
    // The lower limit keeps a cruise speed of 0 from dividing by zero.
    const float walking = Math::Ease(motion.velocity / std::max(motion.cruiseSpeed, 0.001f));
    if (authored)
        PoseByClips(motion, walking);
    // A model made from a template has no bones here and is done.
    if (bones.empty())
        return;

    const auto clock = static_cast<float>(Math::Repeat(motion.clock, 10'000));
    if (model.kind == CityAnimalKind::Duck)
        visual->SetLocalPosition({0, 0.012f * std::sin(2 * clock + motion.phase) - 0.08f, 0});
    PoseHeadAndTail(motion, clock);

    // Stays a double until Repeat has taken the fraction, so long distances keep their precision.
    // With a leg height of 0.4 a cycle covers 0.42 m, and 2.1 m make five cycles. Legs past the
    // fourth share its phase.
    const double strides = motion.travelled / std::max(1.05f * model.legHeight, 0.18f);
    for (int leg = 0; leg < model.legCount; ++leg)
        PoseLeg(leg,
                static_cast<float>(
                    Math::Repeat(strides + motion.phase + LegPhases[std::min(leg, 3)], 1)),
                walking);
}

void NaturalAnimalPresentation::PoseByClips(const Motion& motion, float walking) const
{
    const double idleTime = 0.8 * motion.clock + motion.phase;
    // A pigeon is in the air, so its clip runs by the clock at full weight instead of by distance.
    if (model.kind == CityAnimalKind::Pigeon) {
        authored->Sample(idleTime, 1.8 * motion.clock + motion.phase, 1);
        visual->SetLocalPosition({0, 0.07 * std::sin(2 * motion.clock + motion.phase), 0});
        return;
    }
    // A dog 0.6 high covers 0.99 m a cycle. The cycles are then scaled by the clip's length to
    // give seconds, and the minimum of 0.25 protects against a tiny or empty model.
    const double cycles =
        motion.travelled / std::max(0.25f, HeightsPerCycle(model.kind) * model.bounds.Size().y);
    authored->Sample(idleTime, cycles * authored->walk.seconds + motion.phase, walking);
}

void NaturalAnimalPresentation::PoseHeadAndTail(const Motion& motion, float clock) const
{
    const float phase = motion.phase;
    const float yaw = motion.reacting
                          ? Math::Clamp(Object().PointToLocal(motion.viewer).Yaw(), -28, 28)
                          : 6 * std::sin(0.65f * clock + phase);
    SetJoint(bones[AnimalJoint::Head], {2 * std::sin(0.8f * clock + phase), yaw, 0});

    const float wagRate = motion.reacting && model.kind == CityAnimalKind::Dog ? 8 : 1.8f;
    SetJoint(bones[AnimalJoint::Tail],
             {0, (motion.reacting ? 18 : 8) * std::sin(wagRate * clock + phase), 0});

    // Models with no more than 15 joints have no trunk, and the loop does not run.
    for (size_t link = AnimalJoint::FirstOfTrunk; link < bones.size(); ++link)
        SetJoint(bones[link], {5 * std::sin(0.7 * clock + phase - 0.6 * link),
                               3 * std::sin(0.43f * clock + phase), 0});
}

void NaturalAnimalPresentation::PoseLeg(int leg, float cycle, float walking) const
{
    // On the ground the foot slides evenly from front to back; in the air it returns along an arc.
    // At cycle 0.84 the swing is half done, so the foot is level with the hip and at its full lift
    // of 0.13.
    const float swing = Math::InverseLerp(Stance, 1, cycle);
    const float forward = cycle < Stance ? Math::Lerp(HalfStep, -HalfStep, cycle / Stance)
                                         : Math::SmoothStep(-HalfStep, HalfStep, swing);
    const float lift = FootLift * std::sin(Math::Pi * swing);

    // Leg 2 starts at joint 9, followed by its lower joint and foot at 10 and 11.
    const int hip = AnimalJoint::FirstLeg + AnimalJoint::PerLeg * leg;
    const float upper = Distance(model.pivots[hip], model.pivots[hip + 1]);
    const float lower = Distance(model.pivots[hip + 1], model.pivots[hip + 2]);
    // At a walking weight of 0 the foot rests straight under the hip, whatever the cycle.
    const float reach = walking * model.legHeight;
    const Gait::LegAngles angles = Gait::SolveLeg(
        reach * forward, reach * lift - AnimalJoint::StandingReach * (upper + lower), upper, lower);
    SetJoint(bones[hip], {angles.hip, 0, 0});
    SetJoint(bones[hip + 1], {angles.knee, 0, 0});
    // Takes back the turns of hip and knee, so the foot keeps its angle to the body.
    SetJoint(bones[hip + 2], {-angles.hip - angles.knee, 0, 0});
}

} // namespace Zolvan
