/*
 * Builds the limbs of one side at a time, skin and clothes together. Arms and legs each have a
 * local function from height and angle to a point, and sleeve, skin, stripes and boots use it with
 * different margins, which keeps the layers in order. Hands and shoes hang rigidly on the last
 * bone of their limb. Each method sets bones and slot before its first surface, so it needs
 * nothing from the others. `side` mirrors the x offsets and the angles.
 */
#include "content/people/RigLayout.h"
#include "content/people/garments/Tailor.h"
#include "content/people/sculpt/Curve.h"
#include "game/characters/appearance/GarmentCatalog.h"

namespace Zolvan {
namespace {

using Legwear = GarmentCut::Legwear;
using Shoes = GarmentCut::Shoes;

// AddArm recognises a sleeve that starts at the shoulder by comparing with exactly this value.
constexpr float ShoulderTop = 1.452f;
constexpr float ThighTop = 0.97f;
constexpr float Sole = -0.008f;

// Height and radius.
const Curve<1> BareArm{{0.86f, 0.023f},  {0.92f, 0.026f}, {1.05f, 0.039f},
                       {1.125f, 0.037f}, {1.27f, 0.046f}, {1.39f, 0.05f}};
// Height, radius and z of the middle.
const Curve<2> BareLeg{{0.06f, 0.031f, -0.008f}, {0.16f, 0.031f, -0.008f},
                       {0.38f, 0.053f, -0.014f}, {0.49f, 0.048f, -0.002f},
                       {0.55f, 0.052f, 0.002f},  {0.72f, 0.074f, 0},
                       {0.87f, 0.083f, -0.008f}, {ThighTop, 0.066f, -0.008f}};

/// 0 above a joint and 1 below it.
float Past(float y, float joint, float softness)
{
    // Half at the joint, with the change spread evenly about it: a joint at 0.9 and a softness of
    // 0.18 give 0 at 0.99 and 1 at 0.81.
    return Math::Ease(0.5f + (joint - y) / softness);
}

std::function<BoneWeights(Vec3)> ArmBones(float side)
{
    using namespace RigLayout;
    // Blends down the limb, from the chest through three arm bones in a row. Each step takes its
    // share from all the bones before it, so the order must run from the shoulder to the hand.
    return [side](Vec3 point) {
        const int arm = ArmBone(side);
        // Sideways the arm takes over between 0.11 and 0.19. Below 1.4 height counts too, so at
        // 1.3 even the inside of the arm belongs to it. The comparison drops that term higher up,
        // where it would be negative.
        const float outside = Math::Ease((std::abs(point.x) - 0.11f) / 0.08f +
                                         (1.4f - point.y) / 0.1f * (point.y < 1.4f));
        BoneWeights weights = Blend(Bone(ChestBone), Bone(arm), outside);
        weights = Blend(weights, Bone(arm + 1), Past(point.y, Elbow(side).y, 0.09f));
        return Blend(weights, Bone(arm + 2), Past(point.y, Wrist(side).y, 0.04f));
    };
}

std::function<BoneWeights(Vec3)> LegBones(float side)
{
    using namespace RigLayout;
    // The same scheme as for the arm, starting from the root. The hip changes over between 0.99
    // and 0.81.
    return [side](Vec3 point) {
        const int leg = LegBone(side);
        BoneWeights weights = Blend(Bone(RootBone), Bone(leg), Past(point.y, 0.9f, 0.18f));
        weights = Blend(weights, Bone(leg + 1), Past(point.y, Knee(side).y, 0.12f));
        return Blend(weights, Bone(leg + 2), Past(point.y, Ankle(side).y + 0.02f, 0.07f));
    };
}

/// The radius of a trouser leg, given that of the leg in it.
float TrouserRadius(Legwear legwear, float y, float leg)
{
    // No slack at 0.92 and above, where the leg has to fit the seat, and all of it from 0.72 down.
    const float room = Math::InverseLerp(0.92f, 0.72f, y);
    switch (legwear) {
    case Legwear::Straight:
        // The second value is a nearly even tube. At y = 0.07 it gives 0.052 against a leg of
        // about 0.04 with its slack, so the trouser hangs free; at 0.72 a man's leg needs 0.082
        // and wins over 0.070.
        return std::max(leg + 0.008f * room, 0.05f + 0.028f * y);
    case Legwear::Joggers:
        // The slack goes between 0.22 and 0.13, so only 5 mm are left at the ankle, as in a cuff.
        return leg + 0.005f + 0.014f * room * Math::InverseLerp(0.13f, 0.22f, y);
    case Legwear::Shorts:
        // Below 0.72 the cloth keeps a radius of at least 0.074, so it stands off the thinner leg
        // at the hem.
        return std::max(leg + 0.008f * room, 0.074f * room);
    case Legwear::Slim:
        return leg + 0.005f * room;
    default:
        return leg;
    }
}

} // namespace

void Tailor::AddArm(float side)
{
    const float build = cut.female ? 0.84f : 1;
    const float wristHeight = RigLayout::Wrist(side).y;
    // One point on the arm. `ease` is the distance from the skin, so a layer with more of it
    // covers one with less.
    const auto point = [&](float y, float degrees, float ease) {
        // The top closes like a dome, and leans in to meet the slope of the shoulder.
        const float top = cut.female ? ShoulderTop - 0.014f : ShoulderTop;
        const float dome = Math::InverseLerp(1.36f, top, y);
        // Follows a quarter circle: the full radius at 1.36, 87% halfway up the dome and 0 at the
        // top, which closes the sleeve.
        const float radius = (BareArm(y) * build + ease) * std::sqrt(1 - dome * dome);
        const float shift = (cut.female ? -0.016f : 0.004f) * Math::InverseLerp(1.15f, 1.38f, y) -
                            0.04f * dome * dome;
        // A woman's top is 0.014 lower than ShoulderTop. Heights above it are pressed down to it,
        // where the radius is 0, so these rows meet in one point.
        const Vec3 center{RigLayout::Shoulder(side).x + side * shift, std::min(y, top),
                          -0.008f * dome};
        return center + Quat::FromYaw(degrees) * Vec3::Forward * Vec3{radius, 0, radius * 1.08f};
    };
    const auto segment = [&](float from, float to, int rows, float ease) {
        sculpt.Wrap(12, rows, [&](float around, float along) {
            // A sleeve from the shoulder gets more rows near the top, where the dome bends most.
            return point(Math::Lerp(from, to, from == ShoulderTop ? std::pow(along, 1.6f) : along),
                         360 * around, ease);
        });
    };

    sculpt.bones = ArmBones(side);
    const float ease = 0.003f + 0.7f * cut.ease;
    const bool longSleeve = cut.cuff < 1;
    sculpt.Use(GarmentSlot::Cloth);
    segment(ShoulderTop, cut.cuff, longSleeve ? 15 : 7, ease);
    // Three rows of quads at every level, so four rings: one 3 cm above the cuff, two at its edge,
    // and a last one 4 mm inside the skin that closes the sleeve against the arm. The limits 0.2
    // and 0.8 single out the first and last ring.
    sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.8f)).Wrap(12, 3, [&](float around, float along) {
        return point(cut.cuff + (along < 0.2f ? 0.03f : 0), 360 * around,
                     along > 0.8f ? -0.004f : ease + 0.002f);
    });
    sculpt.Use(GarmentSlot::Skin);
    // The skin starts 2 cm up inside the sleeve. Under a long sleeve just a short piece is left,
    // and one row will do.
    segment(cut.cuff + 0.02f, wristHeight - 0.01f, longSleeve ? 1 : 10, 0);

    if (cut.stripes) {
        sculpt.Use(GarmentSlot::Trim)
            .Patch(1, 12, Vec3::Right * side, [&](float across, float along) {
                // From 76 to 104 degrees, centred on the outer side at 90. `side` mirrors the
                // angle for the left arm.
                return point(Math::Lerp(1.43f, cut.cuff + 0.03f, std::pow(along, 1.4f)),
                             side * (76 + 28 * across), ease + 0.003f);
            });
    }
}

/// The palm faces the thigh, and the fingers curl towards it.
void Tailor::AddHand(float side)
{
    const float size = cut.female ? 0.88f : 1;
    // Offsets from the wrist: towards the body, down and forward. Size scales offsets and radii
    // alike, so smaller hands keep their proportions.
    const auto ring = [&](float inward, float down, float forward, Vec2 radii) {
        return Sculpt::Ring{RigLayout::Wrist(side) + Vec3{-side * inward, -down, forward} * size,
                            radii * size};
    };
    sculpt.Bind(Bone(RigLayout::ArmBone(side) + 2)).Use(GarmentSlot::Skin);
    // Coarser levels get a single mitten in place of palm and digits.
    if (sculpt.Level() > 0) {
        sculpt.Tube({ring(0, -0.01f, 0, {0.02, 0.024}), ring(0, 0.06f, 0.004f, {0.02, 0.046}),
                     ring(0.012f, 0.14f, 0, {0.013, 0.034}), ring(0.022f, 0.165f, 0, {})},
                    {});
        return;
    }

    sculpt.Tube({ring(0, -0.012f, 0, {0.02, 0.023}), ring(0, 0.04f, 0.002f, {0.019, 0.038}),
                 ring(0, 0.088f, 0, {0.014, 0.041}), ring(0.001f, 0.102f, 0, {})},
                {.squareness = 2.6f});
    const Sculpt::TubeStyle digit{.sides = 6, .stepsBetweenRings = 1};
    for (const auto& [z, length] :
         {Vec2{0.029, 0.072}, {0.01, 0.08}, {-0.01, 0.074}, {-0.029, 0.058}}) {
        // A finger starts at 0.078, inside the palm that ends at 0.102, so no gap shows. The
        // growing first offset curls it inwards, and the last ring has no radius and closes the
        // tip.
        sculpt.Tube({ring(0, 0.078f, z, {0.011, 0.011}),
                     ring(0.005f, 0.088f + length / 2, z, {0.0102, 0.0102}),
                     ring(0.02f, 0.082f + length, z * 0.92f, {0.0085, 0.0085}),
                     ring(0.024f, 0.088f + length, z * 0.92f, {})},
                    digit);
    }
    sculpt.Tube({ring(0.003f, 0.02f, 0.016f, {0.015, 0.015}),
                 ring(0.012f, 0.058f, 0.043f, {0.012, 0.012}),
                 ring(0.018f, 0.094f, 0.052f, {0.0095, 0.0095}), ring(0.019f, 0.102f, 0.053f, {})},
                digit);
}

void Tailor::AddLeg(float side)
{
    // `bare` and `z` come from the leg itself, so cloth, stripes and boots follow its bends.
    const auto point = [&](float y, float degrees, Legwear legwear, float lift) {
        const auto [bare, z] = BareLeg.At(y);
        const float slimming = cut.female ? Math::Lerp(0.88f, 1, (y - 0.5f) / 0.35f) : 1;
        const float radius = TrouserRadius(legwear, y, bare * slimming) + lift;
        return Vec3{RigLayout::Hip(side).x - side * 0.004f * y, y, z} +
               Quat::FromYaw(degrees) * Vec3::Forward * Vec3{radius, 0, radius * 1.08f};
    };
    // A row for every 5.8 cm or less: the whole leg from 0.97 to 0.07 gets 16 at the finest level.
    const auto segment = [&](float from, float to, Legwear legwear) {
        sculpt.Wrap(12, Math::CeilToInt((from - to) / 0.058f), [&](float around, float along) {
            return point(Math::Lerp(from, to, along), 360 * around, legwear, 0);
        });
    };

    // A thigh under a long hem is left out, as it would only poke through in a stride.
    const float lowestHem = cut.skirtHem > 0 ? cut.skirtHem : cut.hem;
    // Reaches 12 cm up under the hem. A skirt that ends at 0.45 has legs from 0.57 down.
    const float top = std::min(ThighTop, lowestHem + 0.12f);
    constexpr float Bottom = 0.07f;
    constexpr float ShortsHem = 0.58f;
    const bool bare = cut.legwear == Legwear::Bare;
    sculpt.bones = LegBones(side);
    sculpt.Use(bare ? GarmentSlot::Skin : GarmentSlot::Trousers,
               Color::Grey(cut.legwear == Legwear::Tights ? 0.55f : 1));
    if (cut.legwear == Legwear::Shorts) {
        segment(top, ShortsHem, cut.legwear);
        sculpt.Use(GarmentSlot::Skin);
        // The skin begins 10 cm above the hem of the shorts, so that one cannot look up into an
        // empty leg.
        segment(ShortsHem + 0.1f, Bottom, Legwear::Bare);
    } else {
        segment(top, Bottom, cut.legwear);
    }

    if (cut.stripes) {
        sculpt.Use(GarmentSlot::Trim)
            .Patch(1, 14, Vec3::Right * side, [&](float across, float along) {
                return point(Math::Lerp(0.88f, 0.14f, along), side * (81 + 18 * across),
                             cut.legwear, 0.003f);
            });
    }
    if (cut.shoes == Shoes::Boots) {
        sculpt.Use(GarmentSlot::Details, Color::Hex(0x40302a))
            .Wrap(12, 4, [&](float around, float along) {
                // Drawn over the legwear and down to 0.05, into the shoe. The first ring has no
                // lift and so closes the rim on the leg; `along` is exactly 0 there.
                return point(Math::Lerp(cut.female ? 0.3f : 0.2f, 0.05f, along), 360 * around,
                             cut.legwear, along == 0 ? 0 : 0.007f);
            });
    }
}

void Tailor::AddShoe(float side)
{
    const bool sneaker = cut.shoes == Shoes::Sneakers;
    const float size = cut.female ? 0.87f : 1;
    const float sole = sneaker ? 0.026f : 0.014f;
    // Along the foot: z, half width and height.
    const Curve<2> last{{-0.072f, 0, 0.05f},      {-0.062f, 0.03f, 0.09f}, {-0.02f, 0.042f, 0.118f},
                        {0.035f, 0.044f, 0.108f}, {0.1f, 0.05f, 0.068f},   {0.16f, 0.042f, 0.052f},
                        {0.188f, 0.022f, 0.04f},  {0.196f, 0, 0.026f}};
    // Makes both the upper and the sole from the same last. `highest` cuts the height off, and a
    // positive `grow` widens and lengthens the shell.
    const auto shell = [&](float grow, float highest, float squareness) {
        sculpt.Wrap(12, 11, [&](float around, float along) {
            // Puts rows closer together at heel and toe, where the outline turns quickly.
            const float z = Math::SmoothStep(-0.072f, 0.196f, along);
            const auto [halfWidth, height] = last.At(z);
            // Shrinks the section to a point at both ends, where the half width is 0, and leaves
            // it alone from 0.015 on.
            const float open = Math::Clamp01(halfWidth / 0.015f);
            // The slice is used upright: its front is the height of the shoe and its back the
            // underside, which lies 4 mm higher in the upper than in the sole.
            const Contour section{0, halfWidth * size + grow * open, std::min(height, highest),
                                  grow > 0 ? 0 : 0.004f, squareness};
            const Vec3 rim = section.Scaled(open).Around(360 * around);
            // The toes turn outwards by 5% of the way forward. For the sole 8 * 0.003 adds 2.4% to
            // the length, about 5 mm at the toe.
            return Vec3{RigLayout::Ankle(side).x + rim.x + side * 0.05f * z, Sole + rim.z,
                        z * (size + 8 * grow)};
        });
    };

    sculpt.Bind(Bone(RigLayout::LegBone(side) + 2));
    const Color upper = sneaker ? Color::Hex(cut.stripes ? 0xe8663c : 0xd9dce2)
                                : Color::Hex(cut.shoes == Shoes::Boots ? 0x40302a : 0x2a2426);
    sculpt.Use(GarmentSlot::Details, upper);
    shell(0, 1, 2.8f);
    // The coarsest level does without a sole.
    if (sculpt.Level() < 2) {
        sculpt.Use(GarmentSlot::Details, Color::Hex(sneaker ? 0xfaf8f2 : 0x1c1918));
        shell(0.003f, sole, 6);
    }
}

} // namespace Zolvan
