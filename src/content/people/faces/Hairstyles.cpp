/*
 * Sculpts six hairstyles over the shared skull. Each recipe first lays a cap, a shell from the
 * crown down to an edge whose height varies with the angle, and most then add strands, curls or a
 * tail. Places are given as angle, height and lift and go through Skull::Scalp, so the hair
 * follows the head. SculptHair sets the colouring, runs the recipe for the style and finishes the
 * mesh.
 */
#include "content/people/faces/Hairstyles.h"

#include "content/people/faces/Skull.h"
#include "content/people/sculpt/Curve.h"
#include "content/people/sculpt/Sculpt.h"
#include "engine/core/Random.h"

namespace Zolvan {
namespace {

/// The mass of a hairstyle, from the crown down to its edge.
struct Cap {
    /// The edge's height at each angle from the front, -180 to 180.
    Curve<1> edge;
    float topVolume;
    float sideVolume;
    float lockDepth;
    /// It falls straight from the widest part of the head, and curls in at the ends.
    bool hangs = false;
};

constexpr int Locks = 14;

// Mirrors keys that start at angle 0 and rise. Key 0 is skipped so that the middle isn't doubled,
// and inserting at the front keeps the angles rising: 0, 38, 58 becomes -58, -38, 0, 38, 58.
Curve<1> Symmetric(const std::vector<Curve<1>::Key>& right)
{
    std::vector<Curve<1>::Key> keys = right;
    for (size_t key = 1; key < right.size(); ++key)
        keys.insert(keys.begin(), {-right[key][0], right[key][1]});
    return keys;
}

const Curve<1> ShortEdge = Symmetric({{0, 0.207f},
                                      {38, 0.21f},
                                      {58, 0.182f},
                                      {72, 0.135f},
                                      {82, 0.132f},
                                      {92, 0.152f},
                                      {108, 0.135f},
                                      {135, 0.088f},
                                      {180, 0.072f}});

float LockRidge(Vec3 point)
{
    // The absolute sine of 7 times the yaw makes 14 humps around the head, one for each lock, with
    // a groove every 25.7 degrees.
    return std::abs(std::sin(Math::Radians(point.Yaw()) * Locks / 2));
}

/// Lighter on top and along each lock, as an illustrator would shade it.
Color Sheen(Vec3 point)
{
    return Color::Grey(0.72f + 0.16f * Math::InverseLerp(0.06f, 0.25f, point.y) +
                       0.12f * LockRidge(point));
}

void AddCap(Sculpt& hair, const Cap& cap)
{
    hair.Wrap(3 * Locks, cap.hangs ? 13 : 9, [&](float around, float along) {
        const float degrees = 360 * around - 180;
        // Above level 0 the locks give way to an even 0.6, close to the ridge's average of 0.64,
        // so the volume hardly changes between levels.
        const float ridge =
            hair.Level() == 0 ? LockRidge(Quat::FromYaw(degrees) * Vec3::Forward) : 0.6f;
        const float edge = cap.edge(degrees) - cap.lockDepth * ridge;
        const float y = Math::Lerp(Skull::Crown, edge, std::pow(along, 1.8f));

        // Volume blends from the sides' at a height of 0.17 to the top's at 0.24. The locks fade
        // in from the crown and have full depth at 0.4 of the way down.
        float lift = Math::SmoothStep(cap.sideVolume, cap.topVolume, (y - 0.17f) / 0.07f) +
                     cap.lockDepth * ridge * Math::Clamp01(2.5f * along);
        // The last row drops almost to the skin, which closes the cap's edge.
        lift = (along < 1 ? lift : 0) + 0.001f + 0.002f * hair.Level();
        if (!cap.hangs || y > Skull::Widest)
            return Skull::Scalp(degrees, y, lift);

        // Hanging hair keeps the outline of the widest height and bends with the square of the
        // fall. At -0.11 the fall is 0.275, so the width shrinks to 0.74 and the hair moves back
        // by 2.6 cm.
        const float fall = Skull::Widest - y;
        const Vec3 point = Skull::Scalp(degrees, Skull::Widest, lift).WithY(y);
        return point * Vec3{1 - 3.5f * fall * fall, 1, 1} + Vec3::Back * (0.35f * fall * fall);
    });
}

/// A tapering strand through places given as angle, height and lift.
void AddStrand(Sculpt& hair, Vec3 root, Vec3 middle, Vec3 tip, float radius)
{
    const auto at = [](Vec3 place) { return Skull::Scalp(place.x, place.y, place.z); };
    // Lies along the scalp, at right angles to both the strand's run and the way out from the
    // head. Root and tip must differ, or the cross product is zero and has no direction.
    const Vec3 across =
        Cross(at(tip) - at(root), at(middle) - Vec3::Up * Skull::Widest).Normalized();
    hair.Tube(
        {{at(root), Vec2{0.6, 0.4} * radius}, {at(middle), Vec2{1, 0.62} * radius}, {at(tip), {}}},
        {.sides = 8, .stepsBetweenRings = 3, .across = across});
}

void Quiff(Sculpt& hair)
{
    AddCap(hair, {ShortEdge, 0.016f, 0.006f, 0.002f});
    for (int strand = 0; strand < 4; ++strand) {
        const float start = -40 + 17.0f * strand;
        AddStrand(hair, {start, 0.205f, -0.002f}, {start + 14, 0.232f, 0.019f},
                  {start + 62, 0.25f - 0.012f * strand, 0.02f}, 0.024f);
    }
}

void Curls(Sculpt& hair)
{
    AddCap(hair, {ShortEdge, 0.02f, 0.009f, 0.003f});
    if (hair.Level() == 2)
        return;
    Random random("curls");
    for (const auto& [y, count] : {std::pair{0.26f, 3}, {0.246f, 8}, {0.218f, 12}}) {
        for (int curl = 0; curl < count; ++curl) {
            const float degrees = 360 * (curl + random.Range(0, 0.4f)) / count;
            // Only the row of 12 sinks towards the nape, by up to 2 cm; the two rows above stay
            // level.
            const float behind =
                0.02f * Math::InverseLerp(40, 180, std::abs(Math::DeltaAngle(0, degrees))) *
                (count > 8);
            hair.Blob(Skull::Scalp(degrees, y - behind, 0.007f),
                      Vec3::One * random.Range(0.021f, 0.027f), 8);
        }
    }
    for (int curl = 0; curl < 9; ++curl)
        hair.Blob(Skull::Scalp(120 + 15.0f * curl, curl % 2 == 0 ? 0.168f : 0.135f, 0.001f),
                  Vec3::One * 0.024f, 8);
}

void Crop(Sculpt& hair)
{
    AddCap(hair, {ShortEdge, 0.011f, 0.004f, 0.003f});
}

void Long(Sculpt& hair)
{
    // The fringe is uneven, so this edge isn't mirrored. Both ends have the same height, because
    // -180 and 180 are the same place at the back.
    const Curve<1> edge{{-180, -0.11f}, {-135, -0.08f}, {-100, 0},     {-68, 0.01f}, {-56, 0.15f},
                        {-38, 0.198f},  {-20, 0.218f},  {0, 0.203f},   {30, 0.182f}, {54, 0.15f},
                        {68, 0.01f},    {100, 0},       {135, -0.08f}, {180, -0.11f}};
    AddCap(hair, {edge, 0.014f, 0.014f, 0.004f, true});
    AddStrand(hair, {-22, 0.232f, 0.006f}, {22, 0.205f, 0.011f}, {62, 0.125f, 0.01f}, 0.024f);
}

void Bob(Sculpt& hair)
{
    AddCap(hair,
           {Symmetric(
                {{0, 0.178f}, {42, 0.174f}, {54, 0.15f}, {64, 0.045f}, {110, 0.04f}, {180, 0.05f}}),
            0.015f, 0.017f, 0.004f, true});
}

void Ponytail(Sculpt& hair)
{
    AddCap(hair, {Symmetric({{0, 0.214f},
                             {30, 0.2f},
                             {60, 0.168f},
                             {80, 0.142f},
                             {96, 0.15f},
                             {130, 0.095f},
                             {180, 0.078f}}),
                  0.011f, 0.007f, 0.002f});
    for (const float side : {-1.0f, 1.0f})
        AddStrand(hair, {3 * side, 0.226f, 0.004f}, {38 * side, 0.196f, 0.007f},
                  {70 * side, 0.1f, 0.005f}, 0.019f);
    hair.Tube({{{0, 0.2, -0.09}, {0.018, 0.018}},
               {{0, 0.218, -0.128}, {0.02, 0.02}},
               {{0, 0.19, -0.165}, {0.034, 0.03}},
               {{0, 0.1, -0.168}, {0.032, 0.027}},
               {{0, -0.01, -0.145}, {}}},
              {});
}

} // namespace

MeshData SculptHair(Hairstyle style, int level)
{
    // Indexed by the style's value, so the order must be that of Hairstyle.
    constexpr void (*Recipes[])(Sculpt&) = {Quiff, Curls, Crop, Long, Bob, Ponytail};
    Sculpt hair(level, 1);
    hair.Use(0, Sheen);
    Recipes[static_cast<size_t>(style)](hair);
    return hair.Finish();
}

} // namespace Zolvan
