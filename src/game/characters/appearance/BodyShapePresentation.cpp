/*
 * Scales a player's figure each frame from two sources: the profile, kept in identityScale and
 * refreshed when the identity changes, and the body's current mass. OnStarted gathers the joints
 * and the parts with their original scales, and OnLate works from those. Without a visual or a
 * lifestyle, for the dead and on a pure server, OnLate touches nothing.
 */
#include "game/characters/appearance/BodyShapePresentation.h"

#include "engine/render/MeshRenderer.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/body/KneeBends.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/shared/LateStage.h"

namespace Zolvan {
namespace {

constexpr KneeBends Workout{.hip = -35, .knee = 70, .arm = -60};

/// The body's pose places the shoulders anew every frame, so this does not add up.
void Widen(const Ref<SceneObject>& arm, float girth)
{
    if (arm)
        arm->SetLocalPosition(arm->LocalPosition() * Vec3{girth, 1, 1});
}

} // namespace

float BodyShapePresentation::Girth(int32_t grams)
{
    // A mass of 90 kg lies halfway and gives 1.1.
    return Math::Lerp(0.92f, 1.28f, Math::InverseLerp(55'000, 125'000, static_cast<float>(grams)));
}

void BodyShapePresentation::OnStarted()
{
    identity = Get<NetworkIdentity>();
    if (identity) {
        identity->Changed.Subscribe(*this, &BodyShapePresentation::RefreshShape);
        RefreshShape();
    }
    health = Get<NetworkHealth>();
    lifestyle = Get<NetworkLifestyle>();
    visual = Object().Find("Visual");
    if (!visual)
        return;

    joints.FindJoints(*visual);
    for (SceneObject* child : visual->Children()) {
        // The original scale is kept because OnLate multiplies it anew; scaling the current one
        // would add up from frame to frame.
        if (child->Get<MeshRenderer>() && child->Name() != "Head")
            parts.push_back({child, child->LocalScale()});
    }
}

void BodyShapePresentation::OnLate()
{
    if (!lifestyle || lifestyle->IsServerOnly() || !visual || (health && !health->IsAlive()))
        return;

    visual->SetLocalScale(identityScale);
    const float girth = Girth(lifestyle->Body().grams);
    // The parts hang under the visual, so both factors multiply: a heavy build of 1.22 at 90 kg
    // comes to about 1.34 sideways.
    for (const Part& part : parts) {
        if (part.object)
            part.object->SetLocalScale(part.scale * Vec3{girth, 1, girth});
    }
    Widen(joints.leftArm, girth);
    Widen(joints.rightArm, girth);
    if (lifestyle->WorkingOut())
        Workout.Apply(*visual, joints, Clock::Game());
}

int BodyShapePresentation::LateOrder() const
{
    return LateStage::BodyShape;
}

void BodyShapePresentation::RefreshShape()
{
    const auto& profile = identity->Profile();
    identityScale = profile ? CharacterCustomizationCatalog::Scale(*profile) : Vec3::One;
}

} // namespace Zolvan
