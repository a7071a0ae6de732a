/*
 * Builds the duck and the pigeon as sculpted meshes on a small skeleton. A Bird holds the
 * measurements; DuckModel and PigeonModel pass one to BirdModel with a drawing function, which
 * shapes the common parts through AddBody and then adds its own wings. BirdModel sets the joint
 * pivots and makes one mesh recipe per level of detail. The pigeon also gets a template that
 * builds its skeleton and attaches wing clips.
 */
#include "content/population/animals/Beast.h"
#include "content/population/animals/Species.h"
#include "engine/render/Mesh.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/population/animals/AnimalClips.h"
#include "game/population/animals/NaturalAnimalPresentation.h"

namespace Zolvan {
namespace {

// Indices into the pivots and parents set in BirdModel and the joints read in WingBeat; reordering
// the pivot list means changing these as well.
constexpr int LeftWing = 3;
constexpr int RightWing = 4;

struct Bird {
    Vec3 body; ///< Radii.
    float bodyHeight;
    Vec3 head;
    float headRadius;
    Vec3 beak; ///< Radii.
    Color back;
    Color breast;
    Color crown;
    Color beakColor;

    // Both the start of the tail tube and the tail's pivot, so the tail turns where it leaves the
    // body. For Drake, z is -0.6 * 0.19 = -0.114.
    Vec3 Rump() const { return {0, bodyHeight, -0.6f * body.z}; }
    // The side is -1 or 1. This is also the wing pivot, so a wing drawn from here stays attached
    // while it rolls; for Dove, x is 0.6 * 0.055 = 0.033 to either side.
    Vec3 Shoulder(float side) const
    {
        return {0.6f * body.x * side, bodyHeight + 0.4f * body.y, 0};
    }
};

constexpr Bird Drake{{0.1, 0.085, 0.19},    0.11f,
                     {0, 0.28, 0.15},       0.048f,
                     {0.022, 0.009, 0.045}, Color::Hex(0xb9b2a6),
                     Color::Hex(0x74432c),  Color::Hex(0x1f7a52),
                     Color::Hex(0xedc13c)};
constexpr Bird Dove{{0.055, 0.055, 0.13},  0,
                    {0, 0.04, 0.14},       0.03f,
                    {0.007, 0.007, 0.022}, Color::Hex(0x9aa2b2),
                    Color::Hex(0x7d8a96),  Color::Hex(0x5d6a80),
                    Color::Hex(0xd9a58c)};

void AddBody(const Bird& bird, Sculpt& sculpt, Vec3 tailTip)
{
    const Vec3 middle = Vec3::Up * bird.bodyHeight;
    // The blend starts at 0.3 of the body's half length and reaches the full breast colour at
    // 0.55, since 4 * 0.55 - 1.2 = 1. On Drake that is z from 0.057 to 0.1045.
    sculpt.Bind(Bone(AnimalJoint::Root)).Use(0, [&](Vec3 point) {
        return Lerp(bird.back, bird.breast, 4 * point.z / bird.body.z - 1.2f);
    });
    sculpt.Blob(middle, bird.body, 14);

    sculpt.Bind(Bone(AnimalJoint::Tail)).Use(0, bird.back.Shaded(0.45f));
    sculpt.Tube({{bird.Rump(), bird.body.XY() * 0.65f},
                 {Lerp(bird.Rump(), tailTip, 0.85f), {0.05, 0.008}},
                 {tailTip, {}}},
                {.sides = 8});

    const Vec2 neck = Vec2::One * bird.headRadius;
    sculpt.Bind(Bone(AnimalJoint::Head))
        .Use(0, bird.crown)
        .Blob(bird.head, Vec3{0.92, 1, 1.15} * bird.headRadius, 10);
    sculpt.Tube({{middle + Vec3::Forward * (0.6f * bird.body.z), neck}, {bird.head, neck * 0.65f}},
                {.sides = 8});
    sculpt.Use(0, bird.beakColor)
        .Blob(bird.head + Vec3{0, -0.3, 1.3} * bird.headRadius, bird.beak, 8,
              Quat::Euler(12, 0, 0));
    for (const float side : {-1.0f, 1.0f})
        sculpt.Use(0, Color::Hex(0x151212))
            .Blob(bird.head + Vec3{0.78f * side, 0.25, 0.4} * bird.headRadius, Vec3::One * 0.007f,
                  6);
}

void DrawDuck(Sculpt& sculpt)
{
    AddBody(Drake, sculpt, {0, 0.2, -0.26});
    // AddBody leaves the head bound, so Root has to be bound again, or the white ring and the
    // folded wings below would move with the head.
    sculpt.Bind(Bone(AnimalJoint::Root))
        .Use(0, Color::White)
        .Blob({0, 0.212, 0.135}, {0.046, 0.008, 0.046}, 10);
    for (const float side : {-1.0f, 1.0f}) {
        // Paints a blue band across the wing where z is between -0.118 and -0.082, and brown
        // elsewhere.
        sculpt.Use(0, [](Vec3 point) {
            return Color::Hex(std::abs(point.z + 0.1f) < 0.018f ? 0x3b55b0 : 0x85786a);
        });
        sculpt.Blob(Drake.Shoulder(side) + Vec3::Back * 0.04f, {0.045, 0.045, 0.14}, 12,
                    Quat::Euler(6, 8 * side, 0));
    }
}

void DrawPigeon(Sculpt& sculpt)
{
    AddBody(Dove, sculpt, {0, 0.005, -0.24});
    for (const float side : {-1.0f, 1.0f}) {
        // Measures from the shoulder, outwards and towards the tail, so one list of sections
        // serves both mirrored wings.
        const auto at = [&](float out, float back) {
            return Dove.Shoulder(side) + Vec3{out * side, 0, -back};
        };
        sculpt.Bind(Bone(side < 0 ? LeftWing : RightWing)).Use(0, [](Vec3 point) {
            return Dove.back.Shaded(std::abs(point.x) > 0.22f ? 0.5f : 1.1f);
        });
        // The first section sits 0.02 inside the shoulder, which leaves no gap at the body. The
        // tip is at x = 0.033 + 0.31 = 0.343, just within the 0.35 of the model's bounds.
        sculpt.Tube({{at(-0.02f, 0), {0.06, 0.014}},
                     {at(0.13f, -0.01f), {0.068, 0.01}},
                     {at(0.24f, 0.03f), {0.042, 0.006}},
                     {at(0.31f, 0.08f), {}}},
                    {.sides = 6, .across = Vec3::Forward});
    }
}

// Here bird supplies only the pivots, while the shape comes from draw, so both must describe the
// same bird.
NaturalAnimalModel BirdModel(CityAnimalKind kind, const Bird& bird, const char* name,
                             void (*draw)(Sculpt&))
{
    NaturalAnimalModel model{.bounds = {{-0.35, -0.1, -0.3}, {0.35, 0.35, 0.3}}, .kind = kind};
    model.materials = {Material::Create(fmt::format("{}Feathers", name))};
    model.pivots = {
        {}, bird.head * Vec3{1, 0.6, 0.8}, bird.Rump(), bird.Shoulder(-1), bird.Shoulder(1)};
    model.parents = {-1, 0, 0, 0, 0};
    for (int level = 0; level < std::ssize(model.lods); ++level) {
        model.lods[level] =
            Mesh::FromRecipe(fmt::format("{}_LOD{}", name, level), [=, pivots = model.pivots] {
                Sculpt sculpt(level, 1);
                draw(sculpt);
                return BindToPivots(sculpt.Finish(), pivots);
            });
    }
    return model;
}

/// Both wings rolled up by each of the angles in turn.
AnimalClip WingBeat(const std::vector<Ref<SceneObject>>& joints, float seconds,
                    std::initializer_list<float> angles)
{
    AnimalClip clip{seconds, {{joints[LeftWing], {}}, {joints[RightWing], {}}}};
    for (const float angle : angles) {
        // The wings lie on opposite sides of the roll axis, so the same lift needs opposite signs:
        // 55 becomes -55 on the left and 55 on the right.
        clip.tracks[0].keys.push_back(Quat::Euler(0, 0, -angle));
        clip.tracks[1].keys.push_back(Quat::Euler(0, 0, angle));
    }
    return clip;
}

} // namespace

NaturalAnimalModel DuckModel()
{
    return BirdModel(CityAnimalKind::Duck, Drake, "Duck", DrawDuck);
}

/// The skeleton that code poses has legs but no wings, so the pigeon brings clips.
NaturalAnimalModel PigeonModel()
{
    NaturalAnimalModel model = BirdModel(CityAnimalKind::Pigeon, Dove, "Pigeon", DrawPigeon);
    // The lambda copies model before modelTemplate is assigned, so the copy doesn't own the very
    // template that stores it.
    model.modelTemplate = std::make_shared<ObjectTemplate>("Pigeon", [model](SceneObject& root) {
        const auto joints = NaturalAnimalPresentation::BuildSkeleton(root, model);
        auto& clips = root.Add<AnimalClips>();
        clips.idle = WingBeat(joints, 2, {8, 14});
        clips.walk = WingBeat(joints, 0.5f, {55, 35, -10, -38, -15, 30});
    });
    return model;
}

} // namespace Zolvan
