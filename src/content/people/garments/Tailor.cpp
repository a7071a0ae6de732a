/*
 * Builds skin and clothes as one skinned mesh, by taking contours at chosen heights and stretching
 * grids over them. Body gives the slice of the figure and Top that of the cloth over it; bands and
 * front pieces lie on Top with small lifts, which decide what covers what. The sculpt holds the
 * current slot, paint and bones, and a setting lasts until it is replaced. The front relies on the
 * bones that the trunk leaves behind, so the trunk comes first, and the collar, which rebinds,
 * follows the front. The limbs set their own.
 */
#include "content/people/garments/Tailor.h"

#include "content/people/RigLayout.h"
#include "content/people/sculpt/Curve.h"
#include "game/characters/appearance/GarmentCatalog.h"

namespace Zolvan {
namespace {

using Collar = GarmentCut::Collar;
using Front = GarmentCut::Front;

constexpr float Crotch = 0.815f;
constexpr float Hips = 0.92f;
constexpr float Waist = 1.07f;
constexpr float Neckline = 1.495f;
constexpr float NeckZ = -0.012f;
constexpr Color Seam = Color::Grey(0.8f);

// Height, half width, front, back.
const Curve<3> Man{{Crotch, 0.05f, 0.03f, -0.04f},   {0.85f, 0.15f, 0.08f, -0.095f},
                   {Hips, 0.168f, 0.094f, -0.115f},  {1.0f, 0.156f, 0.098f, -0.1f},
                   {Waist, 0.148f, 0.1f, -0.088f},   {1.2f, 0.156f, 0.108f, -0.096f},
                   {1.31f, 0.168f, 0.114f, -0.108f}, {1.4f, 0.176f, 0.092f, -0.104f},
                   {1.44f, 0.156f, 0.066f, -0.088f}, {1.478f, 0.098f, 0.048f, -0.074f},
                   {Neckline, 0.05f, 0.036f, -0.06f}};
// The heights must rise, as Curve looks its keys up in order. Both tables end at Crotch and
// Neckline, and beyond these the end values hold.
const Curve<3> Woman{{Crotch, 0.05f, 0.03f, -0.04f},    {0.85f, 0.154f, 0.076f, -0.1f},
                     {Hips, 0.171f, 0.086f, -0.12f},    {1.0f, 0.148f, 0.082f, -0.096f},
                     {1.09f, 0.116f, 0.076f, -0.07f},   {1.2f, 0.128f, 0.094f, -0.076f},
                     {1.28f, 0.141f, 0.128f, -0.086f},  {1.38f, 0.152f, 0.086f, -0.088f},
                     {1.435f, 0.146f, 0.056f, -0.076f}, {1.47f, 0.084f, 0.04f, -0.064f},
                     {Neckline, 0.04f, 0.028f, -0.052f}};

/// What hangs below the hips is carried along by the thighs, each taking its own side.
BoneWeights TrunkBones(Vec3 point)
{
    using namespace RigLayout;
    // The root carries the trunk up to 0.96 and the chest from 1.16, with a smooth change between.
    const BoneWeights spine =
        Blend(Bone(RootBone), Bone(ChestBone), Math::Ease((point.y - 0.96f) / 0.2f));
    // The sides mix over 16 cm: at x = 0 both thighs pull equally, and from 0.08 out one has it
    // all.
    const BoneWeights thighs =
        Blend(Bone(LegBone(-1)), Bone(LegBone(1)), Math::Ease(0.5f + point.x / 0.16f));
    // The thighs take over between 0.98 and 0.74, but the spine keeps at least a twentieth.
    return Blend(spine, thighs, 0.95f * Math::Ease((0.98f - point.y) / 0.24f));
}

/// Darker under the arms, where little light gets.
Color ClothShade(Vec3 point)
{
    // Both factors must be high: at 0.18 from the middle and below 1.3 the grey is down to 0.87,
    // while above 1.4 it stays 1.
    const float flank =
        Math::InverseLerp(0.1f, 0.18f, std::abs(point.x)) * Math::InverseLerp(1.4f, 1.3f, point.y);
    return Color::Grey(1 - 0.13f * flank);
}

} // namespace

MeshData Tailor::Sew(const GarmentCut& cut, int level)
{
    Tailor tailor(cut, level);
    tailor.AddTrunk();
    tailor.AddFront();
    tailor.AddCollar();
    // Arms, hands, legs and shoes bind their own bones and pick their own slots, so their order
    // does not matter.
    for (const float side : {-1.0f, 1.0f}) {
        tailor.AddArm(side);
        tailor.AddHand(side);
        tailor.AddLeg(side);
        tailor.AddShoe(side);
    }

    MeshData mesh = tailor.sculpt.Finish();
    // One bind pose for each bone, in the order of the bone numbers that the weights use. It
    // brings the bone's resting place to the origin.
    for (const Vec3& bone : RigLayout::BonePositions)
        mesh.bindPoses.push_back(Mat4::Compose(-bone));
    return mesh;
}

Tailor::Tailor(const GarmentCut& wanted, int level) : cut(wanted), sculpt(level, GarmentSlot::Count)
{
}

// Heights outside the table keep the y asked for but get the extents of the nearest end, so below
// Crotch the slice stays as slim as there. Callers that go lower clamp to Hips first.
Contour Tailor::Body(float y) const
{
    const auto [halfWidth, front, back] = (cut.female ? Woman : Man).At(y);
    return {y, halfWidth, front, back, 2.5f};
}

// Below Hips the cloth hangs from the hip slice, up to the chest it is more or less taken in, and
// above that it follows the body. The parts agree at Hips and at Chest, which keeps the surface
// free of steps.
Contour Tailor::Top(float y) const
{
    Contour top = Body(std::max(y, Hips));
    top.y = y;
    if (y < Hips) {
        // Deeper than it is wider, to leave room for a stride.
        const float spread = cut.flare * (Hips - y);
        // With a flare of 0.1 at y = 0.72 the spread is 0.02: sides and back move out by 0.02 and
        // the front by 0.032.
        top = top.Grown(spread);
        top.front += 0.6f * spread;
        return top.Grown(cut.ease + 0.004f);
    }

    constexpr float Chest = 1.29f;
    if (y < Chest) {
        const Contour below = Body(Hips);
        const Contour above = Body(Chest);
        // Works on one extent at a time. With `fitted` at 0 the cloth falls straight from chest to
        // hips, and with 1 it follows the waist.
        const auto hang = [&](float Contour::*extent) {
            const float straight =
                Math::Lerp(below.*extent, above.*extent, Math::InverseLerp(Hips, Chest, y));
            top.*extent = Math::Lerp(straight, top.*extent, cut.fitted);
        };
        for (const auto extent : {&Contour::halfWidth, &Contour::front, &Contour::back})
            hang(extent);
    }
    // The ease fades out from 1.4 upwards so that the cloth closes in on the neck; at Neckline
    // about 27% of it is left.
    return top.Grown((cut.ease + 0.004f) * Math::InverseLerp(1.53f, 1.4f, y));
}

void Tailor::AddTrunk()
{
    // Stays in force for the skirt, belt and front pieces, none of which set bones.
    sculpt.bones = TrunkBones;
    sculpt.Use(GarmentSlot::Cloth, ClothShade)
        .Wrap(20, cut.hem < Crotch ? 20 : 16, [&](float around, float along) {
            // The power crowds the rows towards the neck, where the shape changes fastest: half of
            // them lie in the upper 37% of the length.
            return Top(Math::Lerp(Neckline, cut.hem, std::pow(along, 1.45f))).Around(360 * around);
        });
    // Closes the hem from below with a shallow dark cone, its tip 5 cm up. An open tube would show
    // its missing inside.
    sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.4f))
        .Patch(20, 1, Vec3::Down, [&](float around, float inward) {
            return Top(cut.hem).Scaled(1 - inward).Around(360 * around) +
                   Vec3::Up * (0.05f * inward);
        });

    // A skirt has its own surface. Otherwise the seat of the trousers is needed only if the hem
    // ends above the crotch, as a longer top hides it.
    if (cut.skirtHem > 0) {
        AddSkirt();
    } else if (cut.hem > Crotch) {
        sculpt.Use(GarmentSlot::Trousers).Wrap(20, 6, [&](float around, float along) {
            // Reaches 3 cm up under the hem, so that no gap opens there. The square puts more rows
            // near the crotch.
            return Body(Math::Lerp(Crotch, cut.hem + 0.03f, along * along)).Around(360 * around);
        });
    }

    if (cut.belt) {
        const float height = cut.female ? Waist : 1.0f;
        sculpt.Use(GarmentSlot::Details, Color::Hex(0x3a2a22));
        AddBand(height, height + 0.04f, 0.006f);
        sculpt.Use(GarmentSlot::Details, Color::Hex(0xd8b45c));
        // The buckle is 2 mm taller than the belt at either edge and lies higher, so it covers the
        // belt.
        AddStrip(height - 0.002f, height + 0.042f, 0.011f, -0.022f, 0.022f);
    } else if (cut.hem > Crotch && cut.front != Front::Lapels && cut.front != Front::Open) {
        // A hem band runs right round, so it is left out for fronts that part at the hem, and for
        // long hems.
        sculpt.Use(GarmentSlot::Cloth, Seam);
        AddBand(cut.hem - 0.002f, cut.hem + 0.035f, 0.002f);
    }
}

void Tailor::AddSkirt()
{
    // A hem below 0.5 swings out, a higher one stays narrow. At a hem of 0.4 the growth is 0.002 +
    // 0.13 * 0.47, about 0.063; at 0.6 it is about 0.007.
    const float flare = cut.skirtHem < 0.5f ? 0.13f : 0.02f;
    const auto skirt = [&](float y) {
        Contour slice =
            Body(std::max(y, Hips)).Grown(0.002f + flare * std::max(0.0f, Hips - 0.05f - y));
        // Body was asked for no less than Hips, so the real height has to be put back.
        slice.y = y;
        return slice;
    };
    sculpt.Use(GarmentSlot::Trousers).Wrap(20, 8, [&](float around, float along) {
        return skirt(Math::Lerp(cut.hem + 0.03f, cut.skirtHem, along)).Around(360 * around);
    });
    sculpt.Use(GarmentSlot::Trousers, Color::Grey(0.4f))
        .Patch(20, 1, Vec3::Down, [&](float around, float inward) {
            return skirt(cut.skirtHem).Scaled(1 - inward).Around(360 * around);
        });
}

void Tailor::AddCollar()
{
    using namespace RigLayout;
    const float neck = cut.female ? 0.039f : 0.049f;
    // The neck turns from chest to head between 1.48 and 1.55, so its lower end stays put in the
    // collar.
    sculpt.bones = [](Vec3 point) {
        return Blend(Bone(ChestBone), Bone(HeadBone), Math::Ease((point.y - 1.48f) / 0.07f));
    };
    sculpt.Use(GarmentSlot::Skin, [](Vec3 point) {
        return Lerp(Color::White, Color::Hex(0xd8c4be), (point.y - 1.48f) / 0.06f);
    });
    // Starts at 1.46, below Neckline, to leave no hole between neck and cloth.
    sculpt.Tube({{{0, 1.46, NeckZ}, {neck * 1.3f, neck * 1.1f}},
                 {{0, 1.51, NeckZ}, {neck, neck}},
                 {{0, 1.6, 0}, {neck, neck * 1.05f}}},
                {.sides = 12});

    // A roll of cloth round the neck, which dips by `dip` at the throat.
    const auto roll = [&](float y, float radius, Vec2 section, float dip) {
        // A ring whose section is traced by `along`. `outward.z` is 1 at the throat and -1 at the
        // nape, so the nape rises by as much as the throat dips: the outer shirt roll lies at
        // 1.448 in front and 1.504 behind.
        sculpt.Wrap(16, 6, [=](float around, float along) {
            const Vec3 outward = Quat::FromYaw(360 * around) * Vec3::Forward;
            const float angle = Math::Tau * along;
            return Vec3{0, y - dip * outward.z + section.y * std::sin(angle), NeckZ} +
                   outward * (radius + section.x * std::cos(angle));
        });
    };
    // Collars follow the chest alone, so they do not twist when the head turns.
    sculpt.Bind(Bone(ChestBone)).Use(GarmentSlot::Cloth, Color::Grey(0.88f));
    switch (cut.collar) {
    case Collar::Crew:
        roll(1.488f, neck + 0.012f, {0.01, 0.009}, 0.008f);
        break;
    case Collar::Scoop:
        sculpt.Use(GarmentSlot::Skin);
        AddPiece(1.385f, Neckline, 0.003f, [](float y) {
            // The root rounds the bottom of the neckline: nothing at 1.385, half the full 0.068
            // after a quarter of the way, and all of it at 1.46.
            const float half = 0.068f * std::sqrt(Math::InverseLerp(1.385f, 1.46f, y));
            return Vec2{-half, half};
        });
        break;
    case Collar::Stand:
        roll(1.492f, neck + 0.016f, {0.01, 0.022}, 0.014f);
        break;
    case Collar::Shirt:
        roll(1.476f, neck + 0.016f, {0.012, 0.016}, 0.028f);
        sculpt.Use(GarmentSlot::Trim);
        // The inner collar is tighter and higher than the cloth roll, so it shows above it.
        roll(1.497f, neck + 0.006f, {0.007, 0.017}, 0.012f);
        break;
    case Collar::Roll:
        roll(1.502f, neck + 0.008f, {0.014, 0.028}, 0.008f);
        break;
    case Collar::Hood:
        roll(1.488f, neck + 0.032f, {0.024, 0.024}, 0.022f);
        sculpt.Blob({0, 1.43, -0.112}, {0.1, 0.085, 0.046}, 12, Quat::Euler(16, 0, 0));
        break;
    case Collar::Scarf:
        sculpt.Use(GarmentSlot::Trim);
        roll(1.488f, neck + 0.022f, {0.026, 0.03}, 0.014f);
        sculpt.bones = TrunkBones;
        // The longer end is lifted more, as the two overlap between x = -0.015 and -0.01.
        AddStrip(1.17f, 1.47f, 0.016f, -0.075f, -0.01f);
        sculpt.Use(GarmentSlot::Trim, Seam);
        AddStrip(1.26f, 1.47f, 0.011f, -0.015f, 0.048f);
        break;
    }
}

// Needs TrunkBones still in force. What lies on top gets the larger lift, whatever the order of
// the calls.
void Tailor::AddFront()
{
    const Color metal = Color::Hex(0xc9ccd2);
    switch (cut.front) {
    case Front::Plain:
        break;
    case Front::Open:
        sculpt.Use(GarmentSlot::Trim);
        AddStrip(cut.hem, Neckline, 0.003f, -0.046f, 0.046f);
        sculpt.Use(GarmentSlot::Cloth, Seam);
        for (const float side : {-1.0f, 1.0f}) {
            // These edges lie over the rims of the strip in the middle, which end at 0.046. On the
            // left the two x values fall instead of rising; Grid turns the triangles to face
            // forward anyway.
            AddStrip(cut.hem, 1.48f, 0.007f, 0.04f * side, 0.06f * side);
            AddStrip(cut.hem + 0.09f, cut.hem + 0.105f, 0.004f, 0.08f * side, 0.13f * side);
        }
        break;
    case Front::Zip:
        sculpt.Use(GarmentSlot::Trim);
        AddBand(1.3f, 1.335f, 0.003f);
        sculpt.Use(GarmentSlot::Details, metal);
        AddStrip(cut.hem, Neckline, 0.006f, -0.005f, 0.005f);
        break;
    case Front::Lapels:
        AddLapels();
        break;
    case Front::DoubleButtons:
        sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.7f));
        AddStrip(cut.hem, 1.44f, 0.003f, 0.06f, 0.066f);
        for (const float y : {0.92f, 1.03f, 1.15f, 1.26f}) {
            AddButton(-0.04f, y);
            AddButton(0.04f, y);
        }
        break;
    case Front::Pouch:
        sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.87f));
        AddPiece(cut.hem + 0.05f, cut.hem + 0.19f, 0.006f, [&](float y) {
            // Narrows upwards for the slanted openings: half a width of 0.11 at 0.1 above the hem,
            // 0.0875 at 0.145 and 0.065 at the top.
            const float half = Math::Lerp(0.11f, 0.065f, (y - cut.hem - 0.1f) / 0.09f);
            return Vec2{-half, half};
        });
        sculpt.Use(GarmentSlot::Trim);
        AddStrip(1.3f, 1.46f, 0.008f, -0.036f, -0.028f);
        AddStrip(1.28f, 1.46f, 0.008f, 0.028f, 0.036f);
        break;
    case Front::Pockets:
        for (const float side : {-1.0f, 1.0f}) {
            sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.88f));
            AddStrip(1.23f, 1.32f, 0.005f, 0.04f * side, 0.115f * side);
            sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.7f));
            // The flap is 3 mm wider than the pocket at either side and lies 4 mm above it.
            AddStrip(1.305f, 1.335f, 0.009f, 0.037f * side, 0.118f * side);
        }
        // Still in the darker grey of the flaps. It must precede the buttons, which may change the
        // slot.
        AddStrip(cut.hem, Neckline, 0.004f, -0.012f, 0.012f);
        for (const float y : {1.14f, 1.23f, 1.32f, 1.41f})
            AddButton(0, y);
        break;
    case Front::Bands:
        sculpt.Use(GarmentSlot::Trim);
        for (const float y : {1.12f, 1.2f, 1.28f})
            AddBand(y, y + 0.035f, 0.003f);
        break;
    }
}

void Tailor::AddLapels()
{
    constexpr float Fastening = 1.14f;
    // Half the width of the V: 0 at the fastening, 0.031 at 1.29 and 0.062 from 1.44 up. The shirt
    // and both lapels share it, so their edges meet.
    const auto opening = [](float y) { return 0.062f * Math::InverseLerp(Fastening, 1.44f, y); };
    sculpt.Use(GarmentSlot::Trim);
    AddPiece(Fastening, Neckline, 0.003f, [&](float y) { return Vec2{-opening(y), opening(y)}; });

    sculpt.Use(GarmentSlot::Cloth, Color::Grey(0.78f));
    for (const float side : {-1.0f, 1.0f}) {
        AddPiece(Fastening, 1.47f, 0.008f, [&](float y) {
            // Widens to 0.045 at 1.38, then loses 0.025 between 1.39 and 1.43, which cuts the
            // notch.
            const float width = 0.045f * Math::InverseLerp(Fastening, 1.38f, y) -
                                0.025f * Math::InverseLerp(1.39f, 1.43f, y);
            return Vec2{opening(y), opening(y) + width} * side;
        });
        AddStrip(0.98f, 1.005f, 0.004f, 0.065f * side, 0.13f * side);
    }
    AddStrip(cut.hem, Fastening, 0.003f, -0.003f, 0.003f);
    AddButton(0.012f, 1.11f);
    AddButton(0.012f, 1.02f);
    if (cut.female)
        return;
    sculpt.Use(GarmentSlot::Details, Color::Hex(0x9c2f3a));
    // The tie lies between the shirt at 0.003 and the lapels at 0.008. The last factor is 0.2 at
    // the lower end and 1 from 1.23, which gives the tip its point.
    AddPiece(1.19f, 1.475f, 0.006f, [](float y) {
        const float half =
            Math::Lerp(0.022f, 0.009f, (y - 1.22f) / 0.23f) * Math::InverseLerp(1.18f, 1.23f, y);
        return Vec2{-half, half};
    });
}

// The lift grows with the level, as a coarse trunk cuts its corners: 0.003 becomes 0.009 at level
// 2.
void Tailor::AddBand(float from, float to, float lift)
{
    sculpt.Wrap(20, 1, [&](float around, float along) {
        return Top(Math::Lerp(from, to, along))
            .Grown(lift * (1 + sculpt.Level()))
            .Around(360 * around);
    });
}

/// A coarser trunk strays farther from its curves, so what lies on it is lifted more.
void Tailor::AddPiece(float from, float to, float lift, const Edges& edges)
{
    const float height = lift + 0.002f * sculpt.Level();
    const int rows = Math::CeilToInt((to - from) / 0.03f);
    // Only the two ends are measured, so at least one must have a width, or the patch would have
    // no columns. `to` must also lie above `from`. The V of the lapels is 0 below and 0.124 above,
    // which makes 5 columns.
    const float width =
        std::max(std::abs(edges(from).y - edges(from).x), std::abs(edges(to).y - edges(to).x));
    sculpt.Patch(Math::CeilToInt(width / 0.03f), rows, Vec3::Forward,
                 [&](float across, float along) {
                     const float y = Math::Lerp(to, from, std::pow(along, 1.3f));
                     const Vec2 span = edges(y);
                     // Near the shoulders the cloth slopes back, where growing outwards lifts a
                     // piece too little; there it is raised as well.
                     return Top(y).Grown(height).OnFront(Math::Lerp(span.x, span.y, across)) +
                            Vec3::Up * (height * Math::InverseLerp(1.38f, 1.46f, y));
                 });
}

void Tailor::AddStrip(float from, float to, float lift, float left, float right)
{
    AddPiece(from, to, lift, [=](float) { return Vec2{left, right}; });
}

// Only the finest level has buttons, and only there does this switch the slot. Callers therefore
// choose a slot again before they add anything else.
void Tailor::AddButton(float x, float y)
{
    if (sculpt.Level() == 0)
        sculpt.Use(GarmentSlot::Details, Color::Hex(0x2c2622))
            .Blob(Top(y).Grown(0.004f).OnFront(x), {0.009, 0.009, 0.005}, 6);
}

} // namespace Zolvan
