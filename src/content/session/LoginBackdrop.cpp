/*
 * Paints an evening view of a kremlin above a river, as flat shapes in one UI mesh, and decides
 * when it shows. BuildMesh works from back to front, as later shapes cover earlier ones: sky and
 * water, stars, the far city, the reflection, the kremlin, then ripples. Buildings are drawn
 * through a Pen, so the same code yields the kremlin and its mirror image. NoteChanges switches
 * the view on while there is no main camera.
 */
#include "content/session/LoginBackdrop.h"

#include "engine/render/Camera.h"

#include <random>

namespace Zolvan {
namespace {

constexpr Color Zenith = Color::Hex(0x0b1a33);
constexpr Color Dusk = Color::Hex(0x35507a);
constexpr Color Afterglow = Color::Hex(0xf0a66e);
constexpr Color FarCity = Color::Hex(0x4b4a6b);
constexpr Color Hill = Color::Hex(0x13202f);
constexpr Color Limestone = Color::Hex(0xe9dcc3);
constexpr Color WallStone = Color::Hex(0x9c968f);
constexpr Color Turquoise = Color::Hex(0x2fb3b8);
constexpr Color Brick = Color::Hex(0xa5523b);
constexpr Color Verdigris = Color::Hex(0x3f8f74);
constexpr Color Timber = Color::Hex(0x45342f);
constexpr Color Lamplight = Color::Hex(0xffd48a);
constexpr Color River = Color::Hex(0x0a1626);

/// The height of the waterline above the bottom of the screen.
constexpr float Shore = 130;

/// Draws in canvas units from a point on the waterline; mirrored, it draws the reflection.
struct Pen {
    UiMesh& mesh;
    Vec2 origin;
    bool mirrored = false;

    // The offset goes through Point, so a mirrored pen moves its origin down by 0.3 of it: the
    // mosque stands 58 above the shore, and its reflection starts 17.4 below.
    Pen At(float x, float y) const { return {mesh, Point({x, y}), mirrored}; }

    Vec2 Point(Vec2 local) const
    {
        return origin + Vec2{local.x, mirrored ? local.y * -0.3f : local.y};
    }

    void Shape(std::vector<Vec2> corners, Color color) const
    {
        for (Vec2& corner : corners)
            corner = Point(corner);
        // A reflection keeps 22% of its own colour; the rest is the river's.
        if (mirrored)
            color = Lerp(River, color, 0.22f);
        mesh.AddFan(corners, color);
        // Lines have soft edges, which fans lack.
        for (size_t i = 0; i < corners.size(); ++i)
            mesh.AddLine(corners[i], corners[(i + 1) % corners.size()], mesh.pixel, color);
    }

    /// Centred on x, and as wide at the top as `topWidth`.
    void Taper(float x, float y, float width, float height, float topWidth, Color color) const
    {
        Shape({{x - width / 2, y},
               {x + width / 2, y},
               {x + topWidth / 2, y + height},
               {x - topWidth / 2, y + height}},
              color);
    }

    void Block(float x, float y, float width, float height, Color color) const
    {
        Taper(x, y, width, height, width, color);
    }

    /// A pointed arch or dome.
    void Arch(float x, float y, float width, float height, Color color) const
    {
        std::vector<Vec2> corners;
        // Runs up the left side, over the tip at i = 0 and down the right. The cube keeps the
        // sides steep low down: halfway up, t = 0.5 still leaves 87.5% of the width.
        for (int i = -8; i <= 8; ++i) {
            const float t = static_cast<float>(8 - std::abs(i)) / 8;
            const float half = width / 2 * (1 - t * t * t);
            corners.push_back({x + (i < 0 ? -half : half), y + height * t});
        }
        Shape(std::move(corners), color);
    }
};

void Gradient(UiMesh& mesh, float halfWidth, float bottom, float top, Color below, Color above)
{
    mesh.AddQuad({{-halfWidth, bottom}, below}, {{halfWidth, bottom}, below},
                 {{halfWidth, top}, above}, {{-halfWidth, top}, above});
}

void DrawMinaret(const Pen& pen, float x, float height, Color stone)
{
    pen.Taper(x, 0, 17, height, 11, stone);
    pen.Block(x, height * 0.62f, 23, 6, stone.Shaded(0.85f));
    pen.Block(x, height * 0.9f, 19, 5, stone.Shaded(0.85f));
    pen.Taper(x, height, 14, 78, 0, Turquoise);
    pen.Block(x, height + 76, 3, 11, Lamplight);
}

void DrawMosque(const Pen& pen)
{
    for (const float side : {-1.0f, 1.0f})
        DrawMinaret(pen, side * 66, 270, Limestone.Shaded(0.75f));
    pen.Arch(0, 160, 104, 96, Turquoise);
    pen.Block(0, 254, 3, 20, Lamplight);
    pen.Block(0, 120, 108, 44, Limestone.Shaded(0.9f));
    pen.Block(0, 0, 190, 112, Limestone.Shaded(0.88f));
    // The middle arch comes last, as it overlaps its neighbours: it reaches 37 to either side, and
    // they start at 23.
    for (const float x : {-60.0f, 60.0f, 0.0f}) {
        pen.Arch(x, 0, 74, x == 0 ? 172 : 146, Limestone);
        pen.Arch(x, 30, 34, x == 0 ? 108 : 84, Lamplight.Shaded(0.9f));
    }
    for (const float side : {-1.0f, 1.0f})
        DrawMinaret(pen, side * 108, 290, Limestone);
}

void DrawLeaningTower(const Pen& pen)
{
    constexpr std::array<Vec2, 6> Tiers{
        {{104, 78}, {80, 52}, {62, 42}, {46, 44}, {35, 36}, {22, 30}}};
    Vec2 foot{0, 0};
    for (const Vec2 tier : Tiers) {
        pen.Block(foot.x, foot.y, tier.x, tier.y, Brick);
        pen.Block(foot.x, foot.y + tier.y - 5, tier.x + 6, 5, Brick.Shaded(1.2f));
        pen.Arch(foot.x, foot.y + tier.y * 0.25f, tier.x * 0.2f, tier.y * 0.5f, Lamplight);
        // Each tier stands 1.5 further right than the one below, which makes the lean; after six,
        // the spire starts at x 9 and height 282.
        foot += Vec2{1.5f, tier.y};
    }
    pen.Taper(foot.x, foot.y, 20, 82, 0, Verdigris);
}

void DrawWall(const Pen& pen, float halfWidth)
{
    pen.Block(0, 0, halfWidth * 2, 36, WallStone);
    for (float x = -halfWidth; x < halfWidth; x += 20)
        pen.Block(x, 36, 12, 8, WallStone);
    // Starts from a fixed x, so a tower stands at 0 whatever the screen's width; the battlements
    // start from the left edge instead.
    for (float x = -1440; x < halfWidth; x += 480) {
        pen.Block(x, 0, 52, 66, WallStone.Shaded(1.15f));
        pen.Arch(x, 34, 9, 18, Lamplight);
        pen.Taper(x, 66, 64, 54, 0, Timber);
    }
}

void DrawKremlin(const Pen& pen, float halfWidth)
{
    constexpr float HillHeight = 34;
    // Both buildings stand behind the wall, which hides their feet: it covers 34 to 70, and the
    // mosque starts at 58.
    DrawMosque(pen.At(-740, HillHeight + 24));
    DrawLeaningTower(pen.At(730, HillHeight + 20));
    DrawWall(pen.At(0, HillHeight), halfWidth);
    pen.Block(0, 0, halfWidth * 2, HillHeight, Hill);
}

} // namespace

void LoginBackdrop::BuildMesh(UiMesh& mesh, const Rect& rect)
{
    if (!shown)
        return;

    // The origin is the middle of the rectangle, with y upwards: at a height of 1080 the shore
    // lies at 130 - 540 = -410.
    const float halfWidth = rect.width / 2;
    const float top = rect.height / 2;
    const float shore = Shore - top;
    Gradient(mesh, halfWidth, shore, shore + 380, Afterglow, Dusk);
    Gradient(mesh, halfWidth, shore + 380, top, Dusk, Zenith);
    Gradient(mesh, halfWidth, -top, shore, River, Lerp(River, Afterglow, 0.16f));

    // Left at its default seed, so a rebuild at the same size gives the same picture. Stars,
    // houses and ripples draw from one sequence: an extra draw shifts whatever is placed after it.
    std::minstd_rand dice;
    const auto between = [&](float low, float high) {
        return Math::Lerp(low, high, static_cast<float>(dice() % 1000) / 1000);
    };
    for (int star = 0; star < 140; ++star) {
        const Vec2 place{between(-halfWidth, halfWidth), between(shore + 420, top)};
        const float brightness = between(0.2f, 0.9f);
        mesh.AddDisc(place, 2 * brightness, Color::White.WithAlpha(brightness));
    }

    const Pen land{mesh, {0, shore}};
    for (float x = -halfWidth; x < halfWidth + 60; x += 52)
        land.Block(x, 0, 56, between(90, 175), FarCity);
    DrawKremlin({mesh, {0, shore}, true}, halfWidth);
    DrawKremlin(land, halfWidth);
    // Ripples come last, to lie over the reflection as well; the 8 keeps them off the shore.
    for (int ripple = 0; ripple < 90; ++ripple) {
        const Vec2 start{between(-halfWidth, halfWidth), between(-top, shore - 8)};
        mesh.AddLine(start, start + Vec2{between(20, 90), 0}, 1.5f, Afterglow.WithAlpha(0.12f));
    }
}

bool LoginBackdrop::NoteChanges()
{
    const bool wanted = !Camera::Main();
    // Stores the new state and compares it with the old one, so the answer is true when the view
    // switches on or off and false while it stays as it was.
    return std::exchange(shown, wanted) != wanted;
}

} // namespace Zolvan
