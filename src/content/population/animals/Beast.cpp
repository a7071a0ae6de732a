/*
 * Turns the measurements of a Beast into a skinned model with joints, materials and levels of
 * detail. Model lists the joints, then makes one mesh recipe per level, in which Sculpted builds
 * trunk, legs, head and ornament and BindToPivots adds the bind poses. The parts share one Sculpt,
 * whose material, colour and bones stay set from shape to shape, so the order of calls matters.
 * LegOf and TrunkLine serve both joints and shapes, which keeps the two in line.
 */
#include "content/population/animals/Beast.h"

#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

#include <boost/describe/enum_to_string.hpp>

namespace Zolvan {
namespace {

constexpr int CoatPixels = 256;
constexpr Color Dark = Color::Hex(0x1c1716);

struct Leg {
    Vec3 hip;
    Vec3 knee;
    Vec3 foot;
    float footHeight;
    bool hind;
};

/// At rest a leg is straight, and so reaches a little below the ground that it stands on bent.
Leg LegOf(const Beast& beast, int leg)
{
    // Legs 0 and 1 are the fore legs, 2 and 3 the hind ones, and even numbers lie at -x. A leg is
    // set in from the trunk's side by 1.9 leg radii, but stays at least half the girth from the
    // middle: 0.251 for a giraffe, and 0.4 instead of 0.344 for an elephant.
    const bool hind = leg >= 2;
    const Vec3 hip{(leg % 2 == 0 ? -1 : 1) *
                       std::max(0.5f * beast.girth.x, beast.girth.x - 1.9f * beast.legRadius),
                   beast.hip, (hind ? -0.5f : 0.5f) * beast.length};
    const float footHeight = 1.1f * beast.legRadius;
    const Vec3 bone = Vec3::Down * ((beast.hip - footHeight) / AnimalJoint::StandingReach / 2);
    return {hip, hip + bone, hip + bone * 2, footHeight, hind};
}

void AddTrunk(const Beast& beast, Sculpt& sculpt)
{
    const float end = beast.length / 2;
    const float round = beast.girth.y;
    const auto ring = [&](float z, float scale, float rise) {
        return Sculpt::Ring{{0, beast.TrunkHeight() + rise * round, z}, beast.girth * scale};
    };
    sculpt.Bind(Bone(AnimalJoint::Root)).Use(Beast::CoatSlot);
    sculpt.Tube({ring(-end - 0.8f * round, 0, 0.1f), ring(-end - 0.6f * round, 0.6f, 0.1f),
                 ring(-end, 0.94f, 0.08f), ring(-0.3f * end, 0.92f, 0.02f),
                 ring(0.8f * end, 1.02f, 0), ring(end + 0.5f * round, 0.66f, 0),
                 ring(end + 0.72f * round, 0, 0)},
                {.sides = 14});

    const Vec2 neck = Vec2::One * beast.neckRadius;
    sculpt.bones = [&](Vec3 point) { return beast.OnNeck(point); };
    // The base ring starts inside the trunk and is limited to 0.88 of the girth, so that a thick
    // neck doesn't stick out of a slim body: a cat's 0.076 is cut to 0.055 by 0.062.
    sculpt.Tube(
        {{beast.NeckBase() + Vec3::Back * (0.2f * round), Min(neck * 1.9f, beast.girth * 0.88f)},
         {Lerp(beast.NeckBase(), beast.Head(), 0.5f), neck * 1.12f},
         {beast.Head(), Min(neck, Vec2::One * (0.85f * beast.headRadius))}},
        {.sides = 12, .stepsBetweenRings = 3});

    const Vec3 root = beast.TailRoot();
    const Vec3 reach{0, beast.tail.y, -beast.tail.x};
    const Vec2 radius = Vec2::One * beast.tailRadius;
    sculpt.Bind(Bone(AnimalJoint::Tail));
    // The tail first runs back and then bends up or down. An elephant's, 0.3 back and 1.1 down in
    // all, has its second ring 0.165 back but only 0.275 down.
    sculpt.Tube({{root + Vec3::Forward * (0.3f * round), radius * 1.2f},
                 {root + reach * Vec3{1, 0.25, 0.55}, radius},
                 {root + reach * Vec3{1, 0.9, 0.95}, radius * 0.9f},
                 {root + reach, {}}},
                {.sides = 6, .stepsBetweenRings = 3});
}

void AddLeg(const Beast& beast, Sculpt& sculpt, int index)
{
    const Leg leg = LegOf(beast, index);
    const int bone = AnimalJoint::FirstLeg + AnimalJoint::PerLeg * index;
    const float span = leg.hip.y - leg.knee.y;
    sculpt.bones = [=](Vec3 point) {
        // Weights depend on height alone. The leg's first bone has taken over from the root at 0.3
        // spans below the hip, the second takes over between 0.3 spans above and below the knee,
        // and the third has full weight at the foot. Between these zones one bone carries
        // everything, so the branches join without a jump. The terms run outside 0..1, so this
        // counts on Ease to limit them.
        if (point.y > leg.hip.y - 0.3f * span)
            return Blend(Bone(AnimalJoint::Root), Bone(bone),
                         Math::Ease((leg.hip.y - point.y) / span + 0.7f));
        if (point.y > leg.knee.y - 0.4f * span)
            return Blend(Bone(bone), Bone(bone + 1),
                         Math::Ease(0.5f + (leg.knee.y - point.y) / (0.6f * span)));
        return Blend(Bone(bone + 1), Bone(bone + 2),
                     Math::Ease(1 + (leg.foot.y - point.y) / (0.3f * span)));
    };

    // Standing bends every knee forward. Modelled swept back, a fore leg then looks straight and a
    // hind leg shows its hock.
    const Vec3 sweep = Vec3::Back * (span * (leg.hind ? 0.42f : 0.24f));
    const float radius = beast.legRadius;
    const float haunch = std::max(1.3f * radius, beast.girth.y * (leg.hind ? 0.66f : 0.48f));
    // Points to the middle on either side, since it follows the sign of hip.x. The top ring thus
    // closes inside the trunk.
    const Vec3 inward = Vec3::Left * (0.35f * leg.hip.x);
    sculpt.Use(Beast::CoatSlot);
    sculpt.Tube({{leg.hip + inward + Vec3::Up * beast.girth.y, {}},
                 {leg.hip + Vec3::Up * (0.25f * beast.girth.y),
                  {std::max(1.5f * radius, 0.5f * haunch), haunch}},
                 {Lerp(leg.hip, leg.knee, 0.5f) + sweep * 0.35f,
                  {1.35f * radius, Math::Lerp(1.2f * radius, haunch, 0.45f)}},
                 {leg.knee + sweep, {radius, 1.1f * radius}},
                 {leg.foot, Vec2::One * (0.88f * radius)}},
                {});

    const Vec3 sole = leg.foot + Vec3{0, -leg.footHeight, 0.25f * radius};
    sculpt.Bind(Bone(bone + 2)).Use(Beast::PlainSlot, Color::Hex(beast.footColor));
    sculpt.Tube({{leg.foot + Vec3::Up * (0.4f * radius), Vec2::One * (0.8f * radius)},
                 {sole + Vec3::Up * (0.5f * radius), Vec2{1.08, 1.3} * radius},
                 {sole, Vec2{1.05, 1.3} * radius},
                 {sole + Vec3::Down * 0.001f, {}}},
                {.stepsBetweenRings = 1});
}

void AddEar(const Beast& beast, Sculpt& sculpt, float side)
{
    const float size = beast.earSize * beast.headRadius;
    // The eye of the side before leaves its dark colour set, so the coat has to be chosen again.
    sculpt.Use(Beast::CoatSlot);
    switch (beast.ears) {
    case Beast::Ears::Pointed: {
        const Vec3 root = beast.OnHead({0.5f * side, 0.6, -0.25});
        const Vec3 reach = Vec3{0.2f + 0.35f * beast.earSize, 1, -0.1} * Vec3{side, 1, 1} * size;
        const Vec2 radii = Vec2{0.36, 0.15} * beast.headRadius;
        sculpt.Tube({{root, radii}, {root + reach * 0.5f, radii * 0.85f}, {root + reach, {}}},
                    {.sides = 8});
        break;
    }
    case Beast::Ears::Round:
        sculpt.Blob(beast.OnHead({0.68f * side, 0.82, -0.2}), Vec3{1, 1, 0.45} * size, 8);
        break;
    case Beast::Ears::Drooping:
        sculpt.Use(Beast::CoatSlot, Color::Grey(0.7f))
            .Blob(beast.OnHead({0.95f * side, 0.05, -0.2}), Vec3{0.22, 1, 0.6} * size, 8,
                  Quat::Euler(0, 0, 14 * side));
        break;
    case Beast::Ears::Fans:
        sculpt.Blob(beast.OnHead({1.35f * side, -0.1, -0.55}), Vec3{0.8, 1.1, 0.08} * size, 12,
                    Quat::Euler(0, 32 * side, 10 * side));
        break;
    }
}

void AddHead(const Beast& beast, Sculpt& sculpt)
{
    // In head radii, like the rings below. A thin snout sits lower: a dog's 0.46 gives a drop of
    // -0.3, a hippo's 0.88 only -0.07. The three rings stay in order only while reach is above
    // 0.7, so muzzle.x has to exceed 0.1.
    const float reach = 0.6f + beast.muzzle.x;
    const float snout = beast.muzzle.y;
    const float drop = -0.55f * (1 - snout);
    const auto ring = [&](float z, float y, Vec2 radii) {
        return Sculpt::Ring{beast.OnHead({0, y, z}), radii * beast.headRadius};
    };
    sculpt.Bind(Bone(AnimalJoint::Head)).Use(Beast::CoatSlot);
    sculpt.Blob(beast.Head(), Vec3{0.95, 0.95, 1.05} * beast.headRadius, 14,
                Quat::Euler(beast.headPitch, 0, 0));
    sculpt.Tube({ring(0, 0, {0.88, 0.9}),
                 ring(0.5f * reach + 0.1f, 0.7f * drop, Vec2::One * (0.22f + 0.82f * snout)),
                 ring(reach - 0.25f, drop, Vec2::One * snout)},
                {.sides = 12});
    sculpt.Use(Beast::PlainSlot, Color::Hex(beast.muzzleColor))
        .Blob(beast.OnHead({0, drop, reach - 0.25f}),
              Vec3{1.08, 1.02, 1} * (snout * beast.headRadius), 12);

    // The fixed part keeps small eyes visible: a cat's come to 0.010, where the head's share alone
    // would give 0.004.
    const float eye = 0.07f * beast.headRadius + 0.006f;
    for (const float side : {-1.0f, 1.0f}) {
        AddEar(beast, sculpt, side);
        const bool grazer = beast.muzzle.x > 1;
        sculpt.Use(Beast::PlainSlot, Dark)
            .Blob(beast.OnHead(grazer ? Vec3{0.72f * side, 0.36, 0.52}
                                      : Vec3{0.42f * side, 0.3, 0.84}),
                  Vec3::One * eye, 6);
        // Nostrils, in the dark colour still set from the eye. An animal with a trunk gets none
        // here.
        if (beast.TrunkLine().empty())
            sculpt.Blob(beast.OnHead({(grazer ? 0.42f : 0.14f) * snout * side, drop + 0.45f * snout,
                                      reach - 0.25f + 0.8f * snout}),
                        Vec3::One * (1.1f * eye), 6);
    }
}

MeshData Sculpted(const Beast& beast, int level)
{
    const Bounds extent = beast.Extent();
    Sculpt sculpt(level, 2);
    // Projects a point onto the side view, just as Coat paints it. Both have to use the same box
    // and axes, or the markings would shift on the body.
    sculpt.mapping = [&](Vec3 point) {
        return Vec2{Math::InverseLerp(extent.min.z, extent.max.z, point.z),
                    Math::InverseLerp(extent.min.y, extent.max.y, point.y)};
    };
    AddTrunk(beast, sculpt);
    for (int leg = 0; leg < 4; ++leg)
        AddLeg(beast, sculpt, leg);
    AddHead(beast, sculpt);
    // Nothing is sculpted after the ornament, so it may leave its own bones and colour set.
    if (beast.ornament)
        beast.ornament(beast, sculpt);
    return sculpt.Finish();
}

/// A painting of the animal's side, which is projected through it.
std::shared_ptr<Material> Coat(const Beast& beast, const std::string& name)
{
    auto coat = Material::Create(name);
    coat->SetMainTexture(Texture::FromRecipe(
        name,
        [beast] {
            // The recipe works on its own copy of the beast. The coat is called without a check,
            // so it must be set, while the ornament may be null.
            const Bounds extent = beast.Extent();
            return Bitmap::Painted(CoatPixels, CoatPixels, [&](float u, float v) {
                return beast.coat(beast, {Math::Lerp(extent.min.z, extent.max.z, u),
                                          Math::Lerp(extent.min.y, extent.max.y, v)});
            });
        },
        {.wrap = TextureWrap::Clamp}));
    return coat;
}

} // namespace

BoneWeights Beast::OnNeck(Vec3 point) const
{
    // Projects the point onto the neck's line: 0 at the base follows the root and 1 at the head
    // follows the head. The two ends must not coincide, since the squared length is a divisor.
    const Vec3 line = Head() - NeckBase();
    return Blend(Bone(AnimalJoint::Root), Bone(AnimalJoint::Head),
                 Math::Ease(Dot(point - NeckBase(), line) / line.LengthSquared()));
}

std::vector<Vec3> Beast::TrunkLine() const
{
    if (kind != CityAnimalKind::Elephant)
        return {};
    // Each point is lower than the one before, which lets TrunkAndTusks find the link of a point
    // by its height.
    return {OnHead({0, -0.1, 0.75}), OnHead({0, -0.8, 1.4}), OnHead({0, -1.8, 1.65}),
            OnHead({0, -2.7, 1.75}), OnHead({0, -3.2, 2.2})};
}

Bounds Beast::Extent() const
{
    const float halfWidth = std::max(girth.x, 2.2f * headRadius);
    return {{-halfWidth, -0.06f * hip, TailRoot().z - tail.x - tailRadius},
            {halfWidth,
             std::max({Head().y + 2 * headRadius, TrunkHeight() + 1.1f * girth.y,
                       TailRoot().y + tail.y}),
             Head().z + (1.6f + muzzle.x) * headRadius}};
}

NaturalAnimalModel Beast::Model() const
{
    NaturalAnimalModel model{.bounds = Extent(), .kind = kind, .legHeight = hip, .legCount = 4};
    // A joint's number is its place in the order of these calls. Bone weights name joints by the
    // AnimalJoint constants, so the order must agree with those: root, head, tail, the legs, then
    // the trunk.
    const auto joint = [&](Vec3 pivot, int parent) {
        model.pivots.push_back(pivot);
        model.parents.push_back(parent);
        return static_cast<int>(model.pivots.size()) - 1;
    };
    joint({}, -1);
    joint(Lerp(NeckBase(), Head(), 0.7f), AnimalJoint::Root);
    joint(TailRoot(), AnimalJoint::Root);
    for (int index = 0; index < model.legCount; ++index) {
        const Leg leg = LegOf(*this, index);
        // The innermost call runs first, which numbers a leg hip, knee, foot, as AddLeg expects.
        joint(leg.foot, joint(leg.knee, joint(leg.hip, AnimalJoint::Root)));
    }
    const std::vector<Vec3> trunk = TrunkLine();
    int parent = AnimalJoint::Head;
    // The last point is only the tip, so an elephant's five points give four joints. Written with
    // link + 1, the test also holds for an empty list, where size() - 1 would wrap around.
    for (size_t link = 0; link + 1 < trunk.size(); ++link)
        parent = joint(trunk[link], parent);

    const std::string name = boost::describe::enum_to_string(kind, "Animal");
    model.materials = {Coat(*this, name + "Coat"), Material::Create(name + "Details")};
    for (int level = 0; level < std::ssize(model.lods); ++level) {
        model.lods[level] = Mesh::FromRecipe(
            fmt::format("{}_LOD{}", name, level), [beast = *this, level, pivots = model.pivots] {
                return BindToPivots(Sculpted(beast, level), pivots);
            });
    }
    return model;
}

MeshData BindToPivots(MeshData mesh, const std::vector<Vec3>& pivots)
{
    // Joints aren't turned at rest, so a move by -pivot is the whole inverse. The poses keep the
    // order of the pivots, because bone numbers index both.
    for (const Vec3& pivot : pivots)
        mesh.bindPoses.push_back(Mat4::Compose(-pivot));
    return mesh;
}

} // namespace Zolvan
