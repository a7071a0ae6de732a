/*
 * Finds the limb at a point on a body, works out what a blow does to it, and expresses the result
 * as a walking multiplier and a caption. `Hit` returns a changed copy, and `NoLimb` from `Locate`
 * makes it change nothing.
 */
#include "game/conflict/health/LimbInjury.h"

#include "engine/scene/SceneObject.h"

#include <fmt/format.h>

namespace Zolvan {

uint8_t LimbInjury::Locate(const SceneObject& body, Vec3 point)
{
    constexpr float HipHeight = 0.95f;
    constexpr float ShoulderHeight = 1.55f;
    constexpr float TorsoHalfWidth = 0.13f;

    // In the body's own space the facing does not matter. A point at x -0.3, y 1.2 is the left
    // arm; at x 0.05 it is the torso at that height, but the right leg at y 0.5.
    const Vec3 local = body.PointToLocal(point);
    if (!point.IsFinite() || local.y < 0 || local.y > ShoulderHeight)
        return NoLimb;
    if (local.y < HipHeight)
        return local.x < 0 ? LeftLeg : RightLeg;
    if (std::abs(local.x) < TorsoHalfWidth)
        return NoLimb;
    return local.x < 0 ? LeftArm : RightArm;
}

float LimbInjury::WalkMultiplier() const
{
    // One lost leg is enough to stop walking, whatever the other is like.
    if (severed & LegBits)
        return 0;
    return fractured & LegBits ? 0.45f : 1;
}

LimbInjury LimbInjury::Hit(uint8_t limb, int damage, InjuryCause cause) const
{
    LimbInjury next = *this;
    if (limb >= NoLimb || damage < FractureDamage)
        return next;
    // Other causes fracture at most, however great the damage. A severed limb loses its fracture
    // mark.
    if (cause == InjuryCause::Vehicle && damage >= SeverDamage) {
        next.severed |= Bit(limb);
        next.fractured &= ~Bit(limb);
    } else {
        next.fractured |= Bit(limb);
    }
    return next;
}

std::string LimbInjury::Caption() const
{
    constexpr std::string_view Words[LimbCount] = {"л. рука", "пр. рука", "л. нога", "пр. нога"};
    std::string caption;
    for (int limb = 0; limb < LimbCount; ++limb) {
        if (Hurt() & Bit(limb))
            caption += fmt::format("{}{}{}", caption.empty() ? "" : " · ", Words[limb],
                                   severed & Bit(limb) ? ": потеря" : ": перелом");
    }
    return caption.empty() ? caption : caption + " — нужен врач";
}

} // namespace Zolvan
