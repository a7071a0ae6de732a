/*
 * Draws a face as thin patches that lie on a shared skull at different lifts, the higher covering
 * the lower. A temporary sculptor holds the features, the expression and the mesh in progress
 * while its methods append parts, and Finish then yields the mesh. The head is built at rest and
 * again for each expression, and the differences become its blend shapes. The eyes are a separate
 * mesh that no expression changes: the lid in the head mesh slides over them.
 */
#include "content/people/faces/FaceSculptor.h"

#include "content/people/faces/Skull.h"
#include "content/people/sculpt/Curve.h"

namespace Zolvan {
namespace {

constexpr size_t SkinSlot = 0;
// The full beard goes into this slot too, so it takes the same material as the brows.
constexpr size_t BrowSlot = 1;

constexpr float EyeX = 0.0345f;
constexpr float EyeY = 0.137f;
constexpr float EyeHalfWidth = 0.018f;
constexpr float IrisRadius = 0.0098f;
constexpr float MouthY = 0.066f;

/// 1 in the middle and 0 at both ends; a lower power is blunter.
float Arc(float across, float power)
{
    // The clamp gives 0 beyond the ends, which AddMouth reaches with `across * 4`; a negative base
    // with a fractional power would give NaN.
    return std::pow(std::max(0.0f, 1 - across * across), power);
}

} // namespace

MeshData FaceSculptor::Head(const FaceFeatures& features, int level)
{
    MeshData head = Shaped(features, level, {});
    head.bindPoses.emplace_back();
    const std::pair<const char*, Expression> shapes[] = {
        {"EyeClosure", {.blink = 1}}, {"Smile", {.smile = 1}}, {"MouthOpen", {.open = 1}}};
    for (const auto& [name, expression] : shapes) {
        // Vertex n must be the same point in both meshes. That holds as long as an expression only
        // moves points; a part added or dropped because of it would pair unrelated vertices or
        // read past the end of the rest positions.
        std::vector<Vec3> offsets = Shaped(features, level, expression).positions;
        for (size_t vertex = 0; vertex < offsets.size(); ++vertex)
            offsets[vertex] -= head.positions[vertex];
        head.blendShapes.push_back({name, std::move(offsets)});
    }
    return head;
}

MeshData FaceSculptor::Eyes(const FaceFeatures& features, int level)
{
    FaceSculptor face(features, level, 1, {});
    face.AddEye(-1);
    face.AddEye(1);
    return face.sculpt.Finish();
}

FaceSculptor::FaceSculptor(const FaceFeatures& wanted, int level, size_t slots, Expression shown)
    : features(wanted), expression(shown), sculpt(level, slots)
{
}

MeshData FaceSculptor::Shaped(const FaceFeatures& features, int level, Expression expression)
{
    FaceSculptor face(features, level, 2, expression);
    face.sculpt.Bind(Bone(0));
    face.AddSkull();
    face.AddLidAndBrow(-1);
    face.AddLidAndBrow(1);
    // Without a mouth at level 2, the MouthOpen shape holds only zero offsets there, and Smile
    // moves just the brows.
    if (level < 2) {
        face.AddNoseAndEars();
        face.AddMouth();
    }
    if (features.beard == FaceFeatures::Beard::Full)
        face.AddBeard();
    return face.sculpt.Finish();
}

Vec3 FaceSculptor::OnFace(float x, float y, float lift) const
{
    // The lift doubles by level 2, from 1 to 2 mm for instance. Layers placed through here scale
    // alike, so their order stays the same.
    return Skull::Slice(y, features.jaw).OnFront(x) +
           Vec3::Forward * (lift * (1 + 0.5f * sculpt.Level()));
}

void FaceSculptor::Draw(float x, float halfWidth, float lift, const Edges& edges)
{
    sculpt.Patch(8, 1, Vec3::Forward, [&](float share, float along) {
        // Cosine spacing packs the columns at both ends, where edges made with Arc bend most: a
        // share of 0.125 gives -0.924, and 0.5 gives 0.
        const float across = -std::cos(Math::Pi * share);
        const Vec2 span = edges(across);
        return OnFace(x + across * halfWidth, Math::Lerp(span.x, span.y, along), lift);
    });
}

Vec2 FaceSculptor::EyeOpening(float across) const
{
    const float middle = EyeY + features.eyeSlant * across - 0.001f;
    return {middle - 0.0075f * features.eyeHeight * Arc(across, 0.7f),
            middle + 0.0108f * features.eyeHeight * Arc(across, 0.6f)};
}

void FaceSculptor::AddSkull()
{
    sculpt.Use(SkinSlot, [&](Vec3 point) {
        // The blush is full 5 cm from the middle at a height of 0.1, and gone 3.6 cm from there.
        // The test on z keeps it off the back of the head, where x and y can be the same.
        const float cheek = 1 - Distance(Vec2{std::abs(point.x), point.y}, {0.05, 0.1}) / 0.036f;
        Color color = Lerp(Color::White, Color::Hex(0xffd2cc),
                           point.z > 0 ? cheek * (features.female ? 1 : 0.55f) : 0);
        // Stubble starts below 0.088 in the middle and is full at 0.073; at 6 cm to the side it
        // starts at 0.103.
        if (features.beard == FaceFeatures::Beard::Stubble)
            color = Lerp(color, Color::Hex(0xcfcacb),
                         (0.088f + 0.25f * std::abs(point.x) - point.y) / 0.015f);
        return color;
    });
    sculpt.Wrap(26, 18, [&](float around, float along) {
        const float y = Math::Lerp(Skull::Chin, Skull::Crown, (1 - std::cos(Math::Pi * along)) / 2);
        return Skull::Slice(y, features.jaw).Around(360 * around);
    });
}

void FaceSculptor::AddNoseAndEars()
{
    const float nose = features.nose;
    // Height, half width and how far it stands out.
    const Curve<2> profile{{0.089f, 0.004f, -0.001f},  {0.094f, 0.0145f, 0.011f},
                           {0.102f, 0.0145f, 0.0175f}, {0.115f, 0.01f, 0.0115f},
                           {0.135f, 0.008f, 0.003f},   {0.15f, 0.008f, -0.001f}};
    sculpt.Use(SkinSlot, [](Vec3 point) {
        return Lerp(Color::Hex(0xf0cfc6), Color::White, (point.y - 0.092f) / 0.02f);
    });
    sculpt.Patch(6, 8, Vec3::Forward, [&](float across, float along) {
        const float y = Math::Lerp(0.089f, 0.15f, std::pow(along, 1.7f));
        const auto [halfWidth, height] = profile.At(y);
        const float x = -std::cos(Math::Pi * across) * halfWidth * nose;
        // The side rims sit 1 mm inside the skull so that no gap opens, while the ridge rises by
        // the profile's height times `nose`, at most 17.5 mm for a factor of 1.
        return OnFace(x, y, 0) +
               Vec3::Forward * (std::sin(Math::Pi * across) * (height * nose + 0.001f) - 0.001f);
    });

    for (const float side : {-1.0f, 1.0f}) {
        const Quat splay = Quat::Euler(-10, -22 * side, 0);
        sculpt.Use(SkinSlot, Color::Hex(0xfff0ec))
            .Blob({0.083f * side, 0.125, -0.006}, {0.008, 0.024, 0.015}, 8, splay);
        if (sculpt.Level() == 0)
            sculpt.Use(SkinSlot, Color::Hex(0xdcb0a6))
                .Blob({0.088f * side, 0.125, -0.003}, {0.004, 0.014, 0.008}, 6, splay);
    }
}

void FaceSculptor::AddLidAndBrow(float side)
{
    // Blinking moves this edge from the top of the opening to its bottom, and the lash line
    // follows. The lid's own top stays put, so the patch stretches over the eye.
    const auto lidEdge = [&](float across) {
        const Vec2 opening = EyeOpening(across);
        return Math::Lerp(opening.y, opening.x, expression.blink);
    };
    const float halfWidth = side * EyeHalfWidth;
    sculpt.Use(SkinSlot, Color::Hex(features.female ? 0xeed6d4 : 0xf4e4df));
    Draw(side * EyeX, halfWidth * 1.08f, 0.0022f, [&](float across) {
        return Vec2{lidEdge(across), EyeOpening(across).y + 0.004f * Arc(across, 0.5f)};
    });

    sculpt.Use(SkinSlot, Color::Hex(0x2a1e20));
    Draw(side * (EyeX + 0.0006f), halfWidth * 1.1f, 0.0028f, [&](float across) {
        const float thickness = features.female ? 0.0024f + 0.0012f * across : 0.0018f;
        return Vec2{lidEdge(across) - 0.0006f, lidEdge(across) + thickness};
    });

    sculpt.Use(BrowSlot, Color::Grey(0.8f));
    Draw(side * (EyeX + 0.002f), side * 0.021f, 0.0015f, [&](float across) {
        const float y = 0.16f + features.browArch * (1 - Math::Square(across - 0.25f)) +
                        0.002f * expression.smile;
        return Vec2{y, y + features.browThickness * Math::Lerp(1, 0.25f, across) *
                               (0.6f + 0.4f * Arc(across, 0.3f))};
    });
}

void FaceSculptor::AddMouth()
{
    const float halfWidth = 0.0215f * (1 + 0.2f * expression.smile - 0.12f * expression.open);
    const auto upper = [&](float across) {
        return MouthY + (0.0028f + 0.006f * expression.smile) * across * across;
    };
    // Both lips start from these two edges, so opening the mouth carries the lower lip down. The
    // gap in the middle is 1.5 mm at rest and 14.5 mm at full `open`.
    const auto lower = [&](float across) {
        return upper(across) - 0.0007f -
               (0.0008f + 0.002f * expression.smile + 0.013f * expression.open) * Arc(across, 0.6f);
    };
    // AddBeard draws a moustache at 3 mm, so the mouth has to lie above it.
    const float lift = features.beard == FaceFeatures::Beard::Full ? 0.004f : 0.001f;

    sculpt.Use(SkinSlot, Color::Hex(0x6a3034));
    Draw(0, halfWidth, lift, [&](float across) { return Vec2{lower(across), upper(across)}; });
    sculpt.Use(SkinSlot, Color::Hex(features.lipTint).Shaded(0.93f));
    Draw(0, halfWidth, lift, [&](float across) {
        const float bow = Arc(across, 1) - 0.25f * Arc(across * 4, 1);
        return Vec2{upper(across), upper(across) + 0.0042f * features.lips * bow};
    });
    sculpt.Use(SkinSlot, Color::Hex(features.lipTint));
    Draw(0, halfWidth, lift, [&](float across) {
        return Vec2{lower(across) - 0.0055f * features.lips * Arc(across, 1), lower(across)};
    });
}

void FaceSculptor::AddBeard()
{
    const Curve<1> line{{0, 0.056f},  {22, 0.058f}, {36, 0.08f},
                        {62, 0.092f}, {82, 0.135f}, {92, 0.14f}};
    sculpt.Use(BrowSlot).Patch(20, 7, Vec3::Forward, [&](float across, float along) {
        const float degrees = 184 * across - 92;
        const float y = Math::Lerp(Skull::Chin, line(std::abs(degrees)), along * along);
        // Going down from the upper edge, the lift grows from 0.5 mm to 6 mm within the first
        // third of the way, so the beard starts almost flush with the skin.
        return Skull::Scalp(degrees, y, Math::Lerp(0.0005f, 0.006f, 3 * (1 - along)), features.jaw);
    });
    Draw(0, 0.031f, 0.003f, [](float across) {
        const float droop = 0.012f * std::pow(std::abs(across), 3.0f);
        return Vec2{0.074f - droop, 0.085f - droop - 0.004f * std::abs(across)};
    });
}

void FaceSculptor::AddEye(float side)
{
    sculpt.Use(0, [](Vec3 point) {
        return Lerp(Color::Hex(0xfbf8f4), Color::Hex(0xcfc8cc), (point.y - EyeY) / 0.01f);
    });
    // The eye's layers climb from 0.7 to 1.7 mm and must stay below the lid at 2.2 mm, or a blink
    // would not cover them.
    Draw(side * EyeX, side * EyeHalfWidth, 0.0007f,
         [&](float across) { return EyeOpening(across); });

    // A disc that the lids cut off.
    const auto disc = [&](Vec2 offset, float radius, float lift) {
        Draw(side * EyeX + offset.x, radius, lift, [&](float across) {
            // `across` runs along the disc, so it is turned into a place across the eye, counted
            // outward. For the iris of the right eye the outer end is (-0.0008 + 0.0098) / 0.018 =
            // 0.5.
            const Vec2 opening = EyeOpening(side * (offset.x + across * radius) / EyeHalfWidth);
            const float half = radius * Arc(across, 0.5f);
            const float y = EyeY + 0.0008f + offset.y;
            return Vec2{std::max(y - half, opening.x), std::min(y + half, opening.y)};
        });
    };
    const Color iris = Color::Hex(features.iris);
    const float inward = -0.0008f * side;
    sculpt.Use(0, [&](Vec3 point) {
        return Lerp(iris, iris.Shaded(0.45f), (point.y - EyeY + 0.006f) / 0.014f);
    });
    disc({inward, 0}, IrisRadius, 0.0011f);
    if (sculpt.Level() > 0)
        return;
    sculpt.Use(0, Color::Hex(0x120e10));
    disc({inward, 0}, IrisRadius * 0.5f, 0.0014f);
    sculpt.Use(0, Color::White);
    // The offset is not multiplied by `side`: the glint lies to the same side in both eyes, as
    // light from one place would leave it.
    disc({0.0032, 0.0034}, 0.002f, 0.0017f);
}

} // namespace Zolvan
