/*
 * Makes a town house out of a style, a size, a storey count and a seed. Pick chooses these from
 * the table of manners; Draw then lays the wall block and its courses, the ground floor, the upper
 * windows, the roof and, on a wide front, the gable. The bay is the shared measure: DoorBay and
 * BayCount place the door for both the mesh and its collider. Variation in lit windows, shop
 * colours and awnings comes from the stored seed, not from Random, so a copied house draws alike
 * each time.
 */
#include "content/city/parts/House.h"

#include "content/city/parts/Ornaments.h"
#include "content/kit/Noise.h"
#include "engine/core/Random.h"

#include <array>

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr float GroundStorey = 4.4f;
constexpr float UpperStorey = 3.4f;
constexpr float BayWidth = 3;
// Equals the frame that DrawDoor draws, out to its foremost panels at 0.19; change both together.
constexpr Vec3 DoorSize{2, 3.1, 0.19};
constexpr float BoardY = 3.75f;
constexpr float BoardHeight = 0.75f;
// Headroom over the eaves in the reach that Build declares. The tallest case is 0.3 of cornice,
// 4.2 of roof and 0.8 of chimney, 5.3 in all.
constexpr float RoofAllowance = 7;

enum class WindowHead : uint8_t { Shelf, Pediment, Arch, None };

// What sets one style apart from another. The storey limits are both inclusive.
struct Manner {
    const char* name;
    Surface wall;
    WindowHead head;
    Vec2 window;
    int fewestStoreys;
    int mostStoreys;
    std::array<Color, 3> colors;
};

/// In the order of `HouseStyle`.
constexpr std::array<Manner, HouseStyleCount> Manners{{
    {"Classic",
     Surface::Plaster,
     WindowHead::Pediment,
     {1.25, 1.9},
     2,
     3,
     {Colors::Ochre, Color::Hex(0xf0d288), Colors::Powder}},
    {"Brick",
     Surface::Brick,
     WindowHead::Arch,
     {1.2, 1.8},
     2,
     4,
     {Colors::Brick, Color::Hex(0xc4745a), Color::Hex(0xa5584a)}},
    {"Nouveau",
     Surface::Plaster,
     WindowHead::Shelf,
     {1.6, 2},
     3,
     4,
     {Colors::Mint, Color::Hex(0x93c4bd), Color::Hex(0xc5d6a4)}},
    {"Merchant",
     Surface::Plaster,
     WindowHead::Shelf,
     {1.15, 1.7},
     2,
     2,
     {Colors::Rose, Color::Hex(0xe9a56f), Colors::Cream}},
    {"Mansard",
     Surface::Plaster,
     WindowHead::Shelf,
     {1.2, 2.1},
     3,
     3,
     {Colors::Cream, Color::Hex(0xead3c4), Color::Hex(0xe4dccb)}},
    {"Loft",
     Surface::Brick,
     WindowHead::None,
     {2.1, 2.1},
     3,
     4,
     {Color::Hex(0xcf9f78), Color::Hex(0x9c6552), Color::Hex(0xd8bd98)}},
}};

constexpr std::array Roofs{Colors::RoofGreen, Colors::RoofRed, Colors::RoofGrey,
                           Color::Hex(0x8a6250)};
constexpr std::array ShopColors{Color::Hex(0x2f6b57), Color::Hex(0x9c3238), Color::Hex(0x2d527d),
                                Color::Hex(0xc07a2c), Color::Hex(0x5d3f66)};

const Manner& MannerOf(const House& house)
{
    return Manners[static_cast<size_t>(house.style)];
}

float BoardWidth(const House& house)
{
    return std::min(house.width - 2, 9.0f);
}

// Has to round just as OnBays does, since the door's collider is placed by this count and its mesh
// by OnBays.
int BayCount(const House& house)
{
    return std::max(1, Math::RoundToInt(house.width / BayWidth));
}

int DoorBay(const House& house)
{
    // On a front 18 wide with 6 bays, an entrance at 4 gives a share of 0.72 and bay 4. With no
    // entrance the share is 0.5 and the door takes bay 3, just right of the middle. The clamp
    // keeps an entrance at the very corner, with share 1, in the last bay.
    const float share = house.entrance.value_or(0) / house.width + 0.5f;
    return Math::Clamp(Math::FloorToInt(share * BayCount(house)), 0, BayCount(house) - 1);
}

// Glass alone from afar or on walls that hardly show; when dressed it also gets a surround, a sill
// and the style's head.
void DrawWindow(MeshBuilder& mesh, const Manner& manner, float sill, bool dressed, int seed)
{
    const Vec2 size = manner.window;
    const float top = sill + size.y;
    const float half = size.x / 2 + 0.2f;
    Glaze(mesh, Surface::Window, {0, sill + size.y / 2, 0.06}, size, {1, 1}, seed);
    if (!dressed)
        return;

    mesh.Use(Surface::Plaster, manner.head == WindowHead::None ? Colors::Iron : Colors::Trim);
    // The surround is a larger panel 0.03 behind the glass, so only a rim of 0.15 shows.
    mesh.Panel({0, sill + size.y / 2, 0.03}, size + Vec2{0.3, 0.3});
    mesh.Block({-half, sill - 0.14f, 0}, {half, sill, 0.22});
    switch (manner.head) {
    case WindowHead::Shelf:
        mesh.Block({-half, top + 0.2f, 0}, {half, top + 0.36f, 0.24});
        break;
    case WindowHead::Pediment:
        mesh.Extrude({{-half, top + 0.2f}, {half, top + 0.2f}, {0, top + 0.62f}}, 0, 0.2f);
        break;
    case WindowHead::Arch:
        mesh.Plate(Outlines::RoundArch(2 * half, half + 0.01f, 5), {0, top, 0.04});
        break;
    case WindowHead::None:
        break;
    }
}

void DrawDoor(MeshBuilder& mesh, int seed)
{
    mesh.Use(Surface::Plaster, Colors::Trim).Block({-1, 0, 0}, {1, 3.1, 0.16});
    mesh.Tint(Color::Hex(0x4f3220)).Panel({0, 1.2, 0.17}, {1.5, 2.4}).Tint(Color::Hex(0x7d5033));
    // The four corners of a small rectangle serve as the centres of the door's four raised panels.
    for (const Vec2 leaf : Outlines::Rectangle({0.72, 1.1}))
        mesh.Panel({leaf.x, 1.25f + leaf.y, 0.19}, {0.56, 0.96});
    Glaze(mesh, Surface::Glazing, {0, 2.68, 0.18}, {1.5, 0.45}, {1, 1}, seed);
}

// A slope from 3.3 at the wall down to 2.8 at 1.2 out, with a valance at its edge. Each bay of
// OnBays is one stripe.
void DrawAwning(MeshBuilder& mesh, float width, Color color)
{
    OnBays(mesh, width, 0.38f, [&](float stripe, int i) {
        const float x = stripe / 2;
        const Vec3 a{-x, 3.3, 0.1}, b{x, 3.3, 0.1}, c{x, 2.8, 1.2}, d{-x, 2.8, 1.2};
        // Drawn with both windings, so the cloth is seen from above and from beneath.
        mesh.Use(Surface::Matte, i % 2 ? Colors::Trim : color).Quad(d, c, b, a).Quad(a, b, c, d);
        mesh.Panel({0, 2.7, 1.2}, {stripe, 0.2});
    });
}

void DrawGroundFloor(MeshBuilder& mesh, const House& house, bool fine)
{
    const Color accent = ShopColors[Noise::Hash(house.seed) % ShopColors.size()];
    const int door = DoorBay(house);
    OnBays(mesh, house.width, BayWidth, [&](float bay, int i) {
        // The door comes first, so it replaces the window or shop pane of its bay in any house.
        if (i == door)
            return DrawDoor(mesh, house.seed);
        if (!house.shop)
            return DrawWindow(mesh, MannerOf(house), 1.4f, fine, house.seed + i);
        Glaze(mesh, Surface::Glazing, {0, 1.95, 0.08}, {bay - 0.8f, 2.4}, {1, 1}, house.seed + i);
        if (!fine)
            return;
        mesh.Use(Surface::Matte, accent).Panel({0, 1.95, 0.04}, {bay - 0.55f, 2.65});
        // Two seeds in three have awnings, and then on all shop bays of the house alike.
        if (house.seed % 3 != 0)
            DrawAwning(mesh, bay - 0.4f, accent);
    });
    if (house.shop)
        mesh.Use(Surface::Matte, accent)
            .Box({0, BoardY, 0.1}, {BoardWidth(house), BoardHeight, 0.2});
}

void DrawWall(MeshBuilder& mesh, const House& house, float width, bool front, Detail detail)
{
    // Sides and back are dressed only on a detached house, which spares detail on walls that
    // neighbours hide.
    const bool dressed = (front || house.detached) && detail == Detail::Fine;
    OnBays(mesh, width, front ? BayWidth : BayWidth * 1.3f, [&](float bay, int i) {
        // The front starts at storey 1 because DrawGroundFloor has filled its ground floor; the
        // other walls start at 0.
        for (int storey = front ? 1 : 0; storey < house.storeys; ++storey) {
            // Sills are at 1.4, 5.1, 8.5 and so on. A Classic window on storey 1 ends at 7.0 and
            // its pediment at 7.62, well under the next sill.
            const float sill =
                storey == 0 ? 1.4f : GroundStorey + (storey - 1) * UpperStorey + 0.7f;
            DrawWindow(mesh, MannerOf(house), sill, dressed,
                       house.seed + storey * 31 + i * 7 + static_cast<int>(width));
        }
        if (dressed && front && i > 0 && house.style == HouseStyle::Classic) {
            mesh.Use(Surface::Plaster, Colors::Trim)
                .Block({-bay / 2 - 0.22f, GroundStorey, 0},
                       {-bay / 2 + 0.22f, house.EavesHeight(), 0.14});
        }
    });
}

void DrawBalcony(MeshBuilder& mesh, float y)
{
    mesh.Use(Surface::Plaster, Colors::Trim).Block({-2.6, y - 0.1f, 0}, {2.6, y + 0.12f, 1});
    mesh.Use(Surface::Matte, Colors::Iron).Box({0, y + 1, 0.95}, {5.2, 0.06, 0.06});
    OnBays(mesh, 5.3f, 0.3f, [&](float, int) {
        mesh.Lathe({0, y, 0.95}, {{0.025, 0}, {0.025, 1}}, 3);
    });
}

/// What stands on the front above the cornice, and tells the styles apart from afar.
void DrawGable(MeshBuilder& mesh, const House& house)
{
    // From here heights count from the eaves. Shapes that start at 0.3 rest on top of the cornice.
    const auto frame = mesh.At({0, house.EavesHeight(), 0});
    mesh.Use(MannerOf(house).wall, house.wall);
    switch (house.style) {
    case HouseStyle::Classic:
        // A trim pediment, a smaller face in the wall's colour 0.03 before it, and a roof that
        // runs back from it into the main one.
        mesh.Tint(Colors::Trim).Extrude({{-5, 0.3}, {5, 0.3}, {0, 2.7}}, -0.3f, 0.4f);
        mesh.Tint(house.wall).Plate({{-3.7, 0.6}, {3.7, 0.6}, {0, 2.3}}, {0, 0, 0.43});
        mesh.Use(Surface::Roof, house.roof).Extrude({{-5, 0.3}, {5, 0.3}, {0, 2.7}}, -5.5f, -0.3f);
        break;
    case HouseStyle::Brick:
        mesh.Block({-3.4, 0, -0.4}, {3.4, 1.3, 0.1}).Block({-2.2, 1.3, -0.4}, {2.2, 2.1, 0.1});
        mesh.Block({-0.9, 2.1, -0.4}, {0.9, 2.9, 0.1});
        break;
    case HouseStyle::Nouveau:
        mesh.Extrude(Outlines::RoundArch(6, 3.5f), -2.5f, 0.1f).Tint(Colors::Trim);
        Archivolt(mesh, Outlines::RoundArch(5.2f, 3), {0, 0, 0.1}, 0.35f, 0.25f);
        GlazeArch(mesh, Outlines::RoundArch(2.4f, 1.5f, 6), {0, 0.8, 0.14}, {0.8, 1.5}, house.seed);
        break;
    case HouseStyle::Mansard:
        OnBays(mesh, house.width - 2, BayWidth * 1.3f, [&](float, int i) {
            mesh.Use(Surface::Plaster, Colors::Trim)
                .Extrude({{-0.7, 0.4}, {0.7, 0.4}, {0.7, 2}, {0, 2.5}, {-0.7, 2}}, -1.5f, 0.05f);
            Glaze(mesh, Surface::Window, {0, 1.3, 0.09}, {0.9, 1.2}, {1, 1}, house.seed - i);
        });
        break;
    case HouseStyle::Merchant:
    case HouseStyle::Loft:
        break;
    }
}

void DrawRoof(MeshBuilder& mesh, const House& house)
{
    const float half = house.width / 2;
    const Vec3 eaves{0, house.EavesHeight() + 0.3f, -house.depth / 2};
    const Vec2 size{house.width + 0.1f, house.depth + 1};
    // The rise grows with depth up to a cap: 12 deep gives 3.12, and from about 16 on it stays
    // 4.2.
    float ridge = eaves.y + std::min(house.depth * 0.26f, 4.2f);
    mesh.Use(Surface::Roof, house.roof);
    if (house.style == HouseStyle::Loft) {
        mesh.Box(eaves, {house.width - 1, 0.1, house.depth - 1}).Use(Surface::Matte, Colors::Steel);
        mesh.Box(eaves + Vec3{half / 3, 0.7, 0}, {4, 1.4, 2.6});
        return;
    }
    if (house.style == HouseStyle::Mansard) {
        // A steep skirt, then a shallow cap. The cap starts where the skirt ends: 2.7 up, and 3
        // smaller for an inset of 1.5 on both sides. The ridge is the sum of the two rises, so
        // these numbers go together.
        HipRoof(mesh, eaves, size, 2.7f, 1.5f);
        HipRoof(mesh, eaves + Vec3{0, 2.7, 0}, size - Vec2{3, 3}, 0.9f, house.depth);
        ridge = eaves.y + 3.6f;
    } else {
        // The whole depth as inset is more than fits; HipRoof cuts it down until the slopes nearly
        // meet in a ridge.
        HipRoof(mesh, eaves, size, ridge - eaves.y, house.depth);
    }
    // A chimney reaches 0.8 above the ridge and 2 below it, so its foot is buried in the slope.
    for (const float x : {-half * 0.45f, half * 0.5f}) {
        mesh.Use(Surface::Brick, Colors::Brick)
            .Box({x, ridge - 0.6f, eaves.z - 1.2f}, {1, 2.8, 0.7});
    }
}

} // namespace

const char* NameOf(HouseStyle style)
{
    return Manners[static_cast<size_t>(style)].name;
}

House House::Pick(HouseStyle style, float width, Random& random)
{
    const Manner& manner = Manners[static_cast<size_t>(style)];
    // The fields are drawn in this order, so reordering them changes the houses that a given
    // Random yields. A Mansard skips the draw for its roof. The upper bound of Int is taken as
    // exclusive, hence the + 1: Merchant, with 2 and 2, gets 2.
    return {.width = width,
            .storeys = random.Int(manner.fewestStoreys, manner.mostStoreys + 1),
            .style = style,
            .wall = random.Pick(manner.colors),
            .roof = style == HouseStyle::Mansard ? Colors::RoofGrey : random.Pick(Roofs),
            .seed = random.Int(0, 1'000'000),
            .detached = false};
}

float House::EavesHeight() const
{
    // Three storeys give 4.4 + 2 * 3.4 + 0.3 = 11.5. Walls, cornice, gable, roof and collider all
    // start from or end at this height.
    return GroundStorey + (storeys - 1) * UpperStorey + 0.3f;
}

void House::Draw(MeshBuilder& mesh, Detail detail) const
{
    const float half = width / 2;
    const float eaves = EavesHeight();
    // A band round the house that stands proud at front and back but only 0.02 at the ends, where
    // a neighbour may adjoin.
    const auto course = [&](float bottom, float top, float proud) {
        mesh.Block({-half - 0.02f, bottom, -depth - proud}, {half + 0.02f, top, proud});
    };
    {
        // Moves nothing; it opens a scope so that the ground shading applies to the wall block and
        // not to what follows.
        const auto shaded = mesh.At({});
        mesh.GroundShade(0.86f, eaves)
            .Use(floodlit ? Surface::FloodlitStone : MannerOf(*this).wall, wall);
        mesh.Block({-half, 0, -depth}, {half, eaves, 0});
    }
    mesh.Use(detail == Detail::Fine ? Surface::Stone : Surface::Plaster, Colors::Granite);
    // The plinth goes 4 down, so a house on sloping ground shows no gap beneath.
    course(-4, 0.6f, 0.1f);
    mesh.Use(Surface::Plaster, Colors::Trim);
    course(eaves, eaves + 0.3f, 0.45f);
    if (detail == Detail::Fine) {
        course(eaves - 0.35f, eaves, 0.18f);
        course(GroundStorey - 0.1f, GroundStorey + 0.15f, 0.16f);
        for (const float x : {-half + 0.25f, half - 0.25f})
            mesh.Box({x, eaves / 2, 0.04}, {0.48, eaves, 0.16});
        // The balcony is at the floor of the third storey, so lower houses can't have one.
        if (storeys > 2 && (style == HouseStyle::Nouveau || style == HouseStyle::Mansard))
            DrawBalcony(mesh, GroundStorey + UpperStorey + 0.2f);
    }

    DrawGroundFloor(mesh, *this, detail == Detail::Fine);
    OnWalls(mesh, Convex::Span(-half, half, -depth, 0), [&](float length, int side) {
        constexpr int Front = 2;
        DrawWall(mesh, *this, length, side == Front, detail);
    });
    DrawRoof(mesh, *this);
    // The Classic gable is 10 wide and would overhang a narrow front.
    if (width > 11)
        DrawGable(mesh, *this);
}

void House::Build(Site& site, const Spot& spot) const
{
    // The radius is taken about the middle of the plan, which keeps it small: 18 by 12 needs 12.8.
    // The last value covers the plinth's 4 below ground.
    const Reach reach{Vec2{width / 2 + 1, depth / 2 + 2}.Length(), EavesHeight() + RoofAllowance,
                      4};
    site.Draw(spot.Moved({0, 0, -depth / 2}), reach,
              [house = *this](MeshBuilder& mesh, Detail detail) {
                  // Undoes the shift of the spot, as Draw expects its origin at the front.
                  const auto front = mesh.At({0, 0, house.depth / 2});
                  house.Draw(mesh, detail);
              });
    MakeSolid(site, spot, "HouseCollision");
}

void House::MakeSolid(Site& site, const Spot& spot, std::string collider) const
{
    // Solid up to the eaves only; the roof isn't part of it.
    site.Building(std::move(collider), spot, {-width / 2, -2, -depth},
                  {width / 2, EavesHeight(), 0});
    MakeDoorSolid(site, spot);
}

void House::MakeDoorSolid(Site& site, const Spot& spot) const
{
    if (!entrance)
        return;
    // The middle of the door's bay: bay 4 of 6 on a front of 18 gives 18 * (4.5 / 6 - 0.5) = 4.5.
    const float x = width * ((DoorBay(*this) + 0.5f) / BayCount(*this) - 0.5f);
    site.Solid(DoorCollider, spot, Vec3{x, DoorSize.y / 2, DoorSize.z / 2}, DoorSize);
}

void House::Name(Site& site, const Spot& spot, const std::string& text) const
{
    // Sits 0.03 before the board, which is drawn only for a shop; that isn't checked here.
    site.Sign(spot.Moved({0, BoardY, 0.23}), text,
              Site::EmToFit(text, BoardWidth(*this), BoardHeight), Colors::Trim, "ShopSign");
}

} // namespace Zolvan
