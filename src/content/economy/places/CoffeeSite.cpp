/*
 * Builds the coffee point and the figure at the warehouse. The kiosk, its colliders, signs and
 * seller are fixed parts of one root, turned so that its -z side holds the buildings. The roof,
 * scaffold, pavilion and café are separate models, handed to BusinessSitePresentation to be shown
 * by stage. They are all drawn round the same kiosk, so its heights and its front plane are shared
 * by every stage, and a change to one drawing has to be checked against the others.
 */
#include "content/economy/places/CoffeeSite.h"

#include "content/economy/interiors/Furnishings.h"
#include "engine/render/MeshRenderer.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/business/BusinessSitePresentation.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

// The site's frame has the customer at the origin and the buildings towards -z.
constexpr float Front = -0.9f;
constexpr Color Teal = Color::Hex(0x1f7f78);
constexpr Color Cream = Color::Hex(0xf3e7cf);
constexpr Color Wood = Color::Hex(0xb07c4c);
constexpr Color Charcoal = Color::Hex(0x2f3438);

// Only draws the furnishing, in a frame that lasts as long as the local. Its collider, where it
// needs one, is added apart, as AddCoffeeSite does for the tables.
void Put(MeshBuilder& mesh, const Furnishing& furnishing, Vec3 position, float yaw = 0)
{
    const auto placed = mesh.At(position, yaw);
    furnishing.drawing(mesh);
}

void DrawAwning(MeshBuilder& mesh, float width, float y, float back, Color color)
{
    // Stripes are about 0.4 wide and then stretched to fill the width exactly: 4.4 gives 11 and 8
    // gives 20. A width under 0.2 rounds to none and draws nothing.
    const int stripes = Math::RoundToInt(width / 0.4f);
    const float stripe = width / stripes;
    for (int i = 0; i < stripes; ++i) {
        const float x = stripe * (i + 0.5f) - width / 2;
        // The cloth slopes down from the building to z 0, right above the customer, and the box
        // below hangs from that edge as a valance.
        mesh.Use(Surface::Matte, i % 2 ? Cream : color)
            .Beam({x, y + 0.45, back}, {x, y, Front + 0.9}, {stripe, 0.03});
        mesh.Box({x, y - 0.09, Front + 0.9}, {stripe, 0.2, 0.02});
    }
}

void DrawCup(MeshBuilder& mesh, Vec3 base, float size)
{
    const auto placed = mesh.At(base, 0, size);
    mesh.Use(Surface::Lantern, Cream).Cone({}, 0.3f, 0.9f, 14, 0.42f);
    // The sleeve follows the taper of the cup. At height 0.28 the cup is 0.337 in radius and at
    // 0.64 it is 0.385, so 0.35 and 0.398 keep it about 0.013 outside at both ends.
    mesh.Use(Surface::Matte, Teal).Cone({0, 0.28, 0}, 0.35f, 0.36f, 14, 0.398f);
    mesh.Tint(Charcoal).Cone({0, 0.9, 0}, 0.45f, 0.12f, 14, 0.36f);
}

void DrawKiosk(MeshBuilder& mesh)
{
    // The floor covers the whole site, far behind the kiosk's back wall at -4.1, since the later
    // stages and the two tables stand on it too.
    mesh.Use(Surface::Timber, Color::Hex(0xc9a070)).Block({-4, 0, -8.4}, {4, 0.04, Front});
    mesh.Tint(Wood).Block({-2, 0, -4.1}, {2, 2.7, -3.9});
    for (const float x : {-1.95f, 1.95f}) {
        mesh.Use(Surface::Timber, Wood)
            .Box({x, 0.55, -2.7}, {0.1, 1.1, 2.4})
            .Box({x, 1.35, Front - 0.3}, {0.12, 2.7, 0.12});
        mesh.Use(Surface::Lantern, Cream).Sphere({x * 0.55, 2.3, Front - 0.4}, 0.11f, 8);
        // The rod goes up to 2.75 to reach either ceiling: the kiosk's roof starts at 2.7 and the
        // glazed room's slab at 2.75.
        mesh.Use(Surface::Metal, Charcoal)
            .Rod({x * 0.55, 2.3, Front - 0.4}, {x * 0.55, 2.75, Front - 0.4}, 0.01f, 4);
        Put(mesh, Furnishings::Plant(1.4f), {x * 1.35, 0, Front - 0.4});
        Put(mesh, Furnishings::CafeTable(Teal), {x, 0.04, -6.3});
    }
    Put(mesh, Furnishings::Counter(3.8f, Teal, Cream), {0, 0, Front - 0.35});
    Put(mesh, Furnishings::CoffeeMachine(), {-1.15, 1.06, Front - 0.35});
    Put(mesh, Furnishings::Shelves(2, 4), {-0.85, 0.04, -3.7});
    mesh.Use(Surface::Matte, Charcoal).Box({1.05, 1.7, -3.88}, {1.4, 1.1, 0.04});
    // The board for the sign stands on top of the roof, at 3.1 in every stage. The gable and the
    // café's front stop at Front - 0.35, just behind its back face at Front - 0.3.
    mesh.Box({0, 3.4, Front - 0.25}, {2.6, 0.62, 0.1});
}

// Kept out of DrawKiosk so that it can be hidden by itself: the glazed room's slab fills the same
// heights, from 2.75 to 3.1.
void DrawKioskRoof(MeshBuilder& mesh)
{
    mesh.Use(Surface::Roof, Teal).Block({-2.2, 2.7, -4.3}, {2.2, 3.1, Front - 0.25});
    DrawAwning(mesh, 4.4f, 2.55f, Front - 0.25f, Teal);
    DrawCup(mesh, {0, 3.1, -2.8}, 1.3f);
}

/// A glazed room over the whole site, open at the counter.
void DrawGlazedFloor(MeshBuilder& mesh, Color frame)
{
    for (const float x : {-3.9f, 3.9f}) {
        mesh.Use(Surface::Glass, Color::Hex(0xbfe0e4)).Box({x, 1.7, -4.75}, {0.03, 2.2, 7.1});
        mesh.Use(Surface::Timber, frame).Box({x, 0.3, -4.75}, {0.14, 0.6, 7.1});
        // Five posts make four gaps of 1.775, which add up to the 7.1 of the glass, from z -1.2 to
        // -8.3. A new length needs a new spacing.
        for (int post = 0; post < 5; ++post)
            mesh.Box({x, 1.4, Front - 0.3 - 1.775 * post}, {0.18, 2.8, 0.18});
    }
    // Takes the timber and frame colour left set by the loop above.
    mesh.Block({-3.9, 0, -8.4}, {3.9, 2.8, -8.25});
    mesh.Use(Surface::Matte, Cream).Block({-4.15, 2.75, -8.5}, {4.15, 3.1, Front - 0.2});
}

void DrawPavilion(MeshBuilder& mesh)
{
    DrawGlazedFloor(mesh, Wood);
    mesh.Use(Surface::Roof, Teal)
        .Extrude({{-4.3, 3.1}, {4.3, 3.1}, {0, 4.9}}, -8.6f, Front - 0.35f);
    DrawAwning(mesh, 8, 2.55f, Front - 0.2f, Teal);
    // Sunk 0.15 below the ridge. There the roof is 0.36 wide to either side, and the cup's foot,
    // 0.39 in radius, closes over it instead of hovering beside the slopes.
    DrawCup(mesh, {0, 4.75, -2.2}, 1.3f);
}

void DrawCafe(MeshBuilder& mesh)
{
    constexpr Color Terracotta = Color::Hex(0xb8563a);
    constexpr float Face = Front - 0.35f;
    DrawGlazedFloor(mesh, Charcoal);
    DrawAwning(mesh, 8, 2.55f, Front - 0.2f, Terracotta);
    mesh.Use(Surface::Brick, Color::Hex(0xc9805a)).Block({-3.95, 3.1, -8.4}, {3.95, 6.3, Face});
    mesh.Use(Surface::Matte, Cream).Block({-4.25, 6.3, -8.7}, {4.25, 6.55, Face + 0.3});
    mesh.Use(Surface::Roof, Teal)
        .Extrude({{-4.1, 6.55}, {4.1, 6.55}, {2.8, 7.6}, {-2.8, 7.6}}, -8.5f, Face);
    DrawCup(mesh, {0, 7.6, -2.8}, 1.7f);
    for (int side = 0; side < 4; ++side) {
        // Distance from the middle of the upper storey to the wall being drawn: 3.95 for the sides
        // along x, and half the depth, 3.575, for the front and back. The frame below is centred
        // at z -4.825, so the front wall comes out at -1.25, which is Face.
        const float reach = side % 2 ? 3.95f : (8.4f + Face) / 2;
        const auto wall = mesh.At({0, 4.95, (Face - 8.4f) / 2}, 90.0f * side);
        for (const float x : {-2.3f, 0.0f, 2.3f}) {
            mesh.Use(Surface::Matte, Cream).Box({x, 0, reach}, {1.5, 1.9, 0.08});
            mesh.Use(Surface::Window).Panel({x, 0, reach + 0.05}, {1.3, 1.7});
        }
    }
}

void DrawScaffold(MeshBuilder& mesh)
{
    for (const float x : {-4.3f, 4.3f}) {
        for (int bay = 0; bay < 4; ++bay) {
            const float z = Front - 0.4f - 2.35f * bay;
            mesh.Use(Surface::Metal, Color::Hex(0xe2a233))
                .Rod({x, 0, z}, {x, 5.6, z}, 0.045f, 6)
                .Rod({x, 5.3, z}, {0, 5.3, z}, 0.04f, 6);
            // Four rows of poles make three bays. The braces and decks run on to the next row, so
            // the last one, at z -8.35, has none.
            if (bay == 3)
                continue;
            // The two braces zigzag, out to the next row at 2.8 and back to this one at 5.3.
            mesh.Rod({x, 0.2, z}, {x, 2.8, z - 2.35}, 0.03f, 5)
                .Rod({x, 2.8, z - 2.35}, {x, 5.3, z}, 0.03f, 5);
            mesh.Use(Surface::Timber, Wood)
                .Box({x, 2.85, z - 1.175}, {0.7, 0.06, 2.35})
                .Box({x, 5.35, z - 1.175}, {0.7, 0.06, 2.35});
        }
    }
    mesh.Use(Surface::Brick, Color::Hex(0xc9805a))
        .Box({3, 0.4, -3.2}, {1, 0.8, 1.2})
        .Box({-3, 0.3, -3.6}, {1.1, 0.6, 1});
}

} // namespace

void AddCoffeeSite(SceneObject& chunk)
{
    SceneObject& root =
        chunk.CreateChild("CoffeeSite", BusinessEconomy::Shop.Flat(), Quat::FromYaw(90));
    Kit::AddModel(root, "Kiosk", DrawKiosk);
    // The counter, back wall and side walls overlap into a closed ring round the seller. The back
    // wall's collider is deeper than the drawn wall and reaches 0.35 in front of it, where the
    // shelves stand.
    Kit::AddSolid(root, "CoffeeCounter", {0, 0.53, Front - 0.35}, {4, 1.06, 0.7});
    Kit::AddSolid(root, "CoffeeBackWall", {0, 1.35, -3.85}, {4, 2.7, 0.6});
    for (const float x : {-1.95f, 1.95f}) {
        Kit::AddSolid(root, "CoffeeSideWall", {x, 0.55, -2.7}, {0.1, 1.1, 2.4});
        Kit::AddSolid(root, "CoffeeTable", {x, 0.4, -6.3}, Furnishings::CafeTable(Teal).solid);
    }
    Kit::AddSign(root, "CoffeeSign", "КОФЕ 407", {0, 3.4, Front - 0.19}, 0, 0.42f, Cream);
    Kit::AddSign(
        root, "CoffeeMenu",
        fmt::format("Эспрессо\nКапучино\nЧай\n{} ₽", Money::Spelled(BusinessEconomy::SalePrice)),
        {1.05, 1.7, -3.85}, 0, 0.19f, Cream);

    // Each player sees their own stage, so a stage has no colliders: the server has none of them.
    const auto stage = [&](const char* name, Kit::Drawing drawing) -> SceneObject& {
        // Starts inactive, so that until the presentation switches something on, the site shows
        // the plain kiosk under its old roof.
        SceneObject& object = Kit::AddModel(root, name, std::move(drawing)).Object();
        object.SetActive(false);
        return object;
    };
    BusinessSitePresentation& site = root.Add<BusinessSitePresentation>();
    site.oldRoof = Kit::AddModel(root, "KioskRoof", DrawKioskRoof);
    site.scaffold = stage("Scaffold", DrawScaffold);
    site.pavilion = stage("Pavilion", DrawPavilion);
    site.cafe = stage("Cafe", DrawCafe);
    Kit::HideBeyond(root, 170);

    // Stands between the counter and the back wall, on the floor's top at 0.04, and faces the
    // customer.
    root.Add<AmbientDistrict>().citizens = {
        AddCitizen(root, "CoffeeSeller", {0.2, 0.04, Front - 1.2}, 0,
                   {.number = 3, .attire = {true}, .activity = AmbientActivity::Talk})};
}

void AddWarehouseKeeper(SceneObject& chunk)
{
    // By the next gate, so that she is not in the way and her prompt is not the warehouse's.
    SceneObject& root = chunk.CreateChild("WarehouseYard", BusinessEconomy::Warehouse.Flat());
    // The root is not turned, so the keeper stands 4.5 along +z from the warehouse's point and
    // looks mostly towards +x.
    root.Add<AmbientDistrict>().citizens = {
        AddCitizen(root, "WarehouseKeeper", {0, 0, 4.5}, 115,
                   {.number = 5, .attire = {true}, .activity = AmbientActivity::Talk})};
}

} // namespace Zolvan
