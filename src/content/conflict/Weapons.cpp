/*
 * Builds the weapon models of the catalog in code and registers an object template for each.
 * WeaponMesh pairs a list of drawing functions with the catalog's entries by position, makes the
 * whole set on its first call and then looks meshes up by id. The templates fetch their mesh
 * through it when they are built, so held props, shop displays and templates share the same
 * geometry. The drawing functions put the origin in the fist and build on shared helpers for
 * grips, sights, hilts and blades.
 */
#include "content/conflict/Weapons.h"

#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/conflict/combat/WeaponCatalog.h"

namespace Zolvan {
namespace {

constexpr Color Gunmetal = Color::Hex(0x3b424b);
constexpr Color Polymer = Color::Hex(0x1d2126);
constexpr Color Steel = Color::Hex(0xdbe3ea);
constexpr Color Brass = Color::Hex(0xd2a94f);
constexpr Color Walnut = Color::Hex(0x7a4a28);
constexpr Color Charge = Color::Hex(0x4dffe9);

/// The raked grip, with its trigger and guard.
void DrawGrip(MeshBuilder& mesh, Color tint)
{
    // Outline points are given as z and y, and the shape is then extruded along x between the two
    // last values, here 0.03 thick.
    mesh.Use(Surface::Matte, tint)
        .ExtrudeAcross({{-0.045, -0.065}, {0.005, -0.065}, {0.028, 0.04}, {-0.025, 0.04}}, -0.015f,
                       0.015f);
    mesh.Use(Surface::Matte, Polymer)
        .Tube({{0, 0.04, 0.078}, {0, 0.008, 0.074}, {0, 0, 0.05}, {0, 0.002, 0.018}}, {0.004f}, 5)
        .Rod({0, 0.04, 0.042}, {0, 0.014, 0.048}, 0.004f, 5);
}

void DrawSights(MeshBuilder& mesh, float y, float rear, float front)
{
    mesh.Use(Surface::Matte, Polymer)
        .Box({0, y, rear}, {0.02, 0.012, 0.01})
        .Box({0, y, front}, {0.005, 0.012, 0.012});
}

void DrawContour(MeshBuilder& mesh)
{
    DrawGrip(mesh, Polymer);
    mesh.Use(Surface::Glossy, Color::Hex(0xe8edf0))
        .BevelBox({0, 0.064, 0.06}, {0.042, 0.056, 0.22}, 0.012f);
    mesh.Use(Surface::Metal, Gunmetal).Rod({0, 0.064, 0.16}, {0, 0.064, 0.205}, 0.017f, 10);
    // Begins inside the barrel and ends at 0.208, 0.003 past the muzzle, so the glow shows as a
    // disc within the metal rim. The bars below are 0.045 wide on a body of 0.042 and so shine on
    // both sides.
    mesh.Use(Surface::Glowing, Charge).Rod({0, 0.064, 0.2}, {0, 0.064, 0.208}, 0.011f, 10);
    for (const float z : {0.06f, 0.09f, 0.12f})
        mesh.Box({0, 0.066, z}, {0.045, 0.016, 0.018});
    DrawSights(mesh, 0.096f, -0.03f, 0.15f);
}

void DrawSpark(MeshBuilder& mesh)
{
    DrawGrip(mesh, Walnut);
    mesh.Use(Surface::Matte, Polymer).Box({0, 0.042, 0.05}, {0.028, 0.018, 0.16});
    // The upper part is 0.03 wide, so its side is at 0.015. The small steel box below reaches
    // 0.016 on the +x side and shows there alone.
    mesh.Use(Surface::Metal, Gunmetal)
        .BevelBox({0, 0.066, 0.052}, {0.03, 0.034, 0.19}, 0.005f, Shading::Flat);
    mesh.Use(Surface::Metal, Steel)
        .Rod({0, 0.066, 0.14}, {0, 0.066, 0.156}, 0.008f)
        .Box({0.012, 0.076, 0.05}, {0.008, 0.012, 0.035});
    DrawSights(mesh, 0.087f, -0.032f, 0.135f);
}

void DrawStream(MeshBuilder& mesh)
{
    DrawGrip(mesh, Polymer);
    mesh.Use(Surface::Metal, Gunmetal)
        .BevelBox({0, 0.068, 0.08}, {0.044, 0.064, 0.3}, 0.008f, Shading::Flat)
        .Rod({0, 0.072, 0.22}, {0, 0.072, 0.33}, 0.012f)
        .Beam({0, 0.04, 0.12}, {0, -0.12, 0.14}, {0.024, 0.036})
        .Tube({{0, 0.085, -0.06}, {0, 0.08, -0.22}, {0, 0.01, -0.225}, {0, 0.045, -0.06}}, {0.006f},
              5);
    mesh.Use(Surface::Matte, Color::Hex(0xd9772b))
        .BevelBox({0, 0.056, 0.195}, {0.05, 0.05, 0.08}, 0.01f);
    DrawSights(mesh, 0.105f, -0.04f, 0.21f);
}

void DrawFacet(MeshBuilder& mesh)
{
    constexpr Color Olive = Color::Hex(0x66704a);
    DrawGrip(mesh, Polymer);
    mesh.Use(Surface::Metal, Gunmetal)
        .BevelBox({0, 0.066, 0.07}, {0.04, 0.06, 0.27}, 0.006f, Shading::Flat)
        .Rod({0, 0.074, 0.2}, {0, 0.074, 0.58}, 0.009f)
        .Rod({0, 0.074, 0.55}, {0, 0.074, 0.6}, 0.014f)
        .ExtrudeAcross({{0.1, 0.04},
                        {0.105, -0.03},
                        {0.13, -0.09},
                        {0.18, -0.07},
                        {0.16, -0.02},
                        {0.158, 0.04}},
                       -0.012f, 0.012f);
    mesh.Use(Surface::Matte, Olive)
        .BevelBox({0, 0.068, 0.31}, {0.046, 0.052, 0.22}, 0.012f)
        .ExtrudeAcross(
            {{-0.27, -0.03}, {-0.23, -0.025}, {-0.06, 0.045}, {-0.06, 0.09}, {-0.27, 0.085}},
            -0.017f, 0.017f);
    mesh.Use(Surface::Matte, Polymer)
        .Box({0, 0.104, 0.07}, {0.016, 0.02, 0.06})
        .Rod({0, 0.126, 0}, {0, 0.126, 0.15}, 0.017f, 10);
    // Longer than the scope's tube by 0.002 at either end and thinner than it, so only the two
    // lenses can be seen.
    mesh.Use(Surface::Glowing, Color::Hex(0x5fb6e8))
        .Rod({0, 0.126, -0.002}, {0, 0.126, 0.152}, 0.012f, 10);
}

/// A blade of diamond section from `base` up, whose tip is swept back by `curve`.
void DrawBlade(MeshBuilder& mesh, float base, float length, float width, float curve)
{
    std::vector<MeshBuilder::Ring> rings;
    for (const float along : {0.0f, 0.25f, 0.5f, 0.72f, 0.9f, 1.0f}) {
        // The blade narrows slowly, to 0.875 of its width halfway and 0.775 at 0.9, then closes to
        // a point. The last ring keeps 0.03 rather than zero, so it still has an outline.
        const float taper = along < 1 ? 1 - 0.25f * along : 0.03f;
        // The sweep grows with the square of the distance. With a curve of 0.07 the spine lies
        // 0.0175 back at half length and the full 0.07 at the tip, which keeps the blade nearly
        // straight by the hilt.
        const Vec3 spine{0, base + length * along, -curve * along * along};
        const Vec3 edge{0, 0, width / 2 * taper};
        const Vec3 flat{0.005f * taper, 0, 0};
        // The four corners go round the diamond in order: edge, flat, opposite edge, opposite
        // flat. Every ring must keep this order, or the loft would join corners that don't belong
        // together.
        rings.push_back({spine + edge, spine + flat, spine - edge, spine - flat});
    }
    mesh.Use(Surface::Metal, Steel).Loft(rings, Shading::Flat);
}

/// Bound in cord, from `bottom` up to the guard at 0.06.
void DrawHilt(MeshBuilder& mesh, float bottom, Color wrap, Color fitting)
{
    mesh.Use(Surface::Matte, wrap).Cylinder({0, bottom, 0}, 0.015f, 0.06f - bottom, 8);
    mesh.Tint(wrap.Shaded(0.6f));
    // A band is 0.01 high, so one that starts below 0.05 ends below the guard at 0.06. From a
    // bottom of -0.17 the bands start at -0.15 and then every 0.03 up to 0.03, seven in all.
    for (float y = bottom + 0.02f; y < 0.05f; y += 0.03f)
        mesh.Cylinder({0, y, 0}, 0.0165f, 0.01f, 8);
    // This surface stays selected on return, and the callers draw their guards with it. Drawing
    // anything after the pommel in another surface would change the guards as well.
    mesh.Use(Surface::Metal, fitting).Sphere({0, bottom, 0}, 0.021f, 8);
}

void DrawCurrent(MeshBuilder& mesh)
{
    DrawHilt(mesh, -0.17f, Color::Hex(0x1f6f78), Brass);
    // The disc starts at 0.06, where the cord ends, and the blade starts at 0.065, inside the
    // disc's thickness of 0.008, so no gap shows.
    mesh.Cylinder({0, 0.06, 0}, 0.042f, 0.008f, 12);
    DrawBlade(mesh, 0.065f, 0.74f, 0.034f, 0.07f);
}

void DrawFrontier(MeshBuilder& mesh)
{
    DrawHilt(mesh, -0.15f, Color::Hex(0x6d2626), Brass);
    mesh.Tube({{0, 0.09, -0.12}, {0, 0.068, -0.06}, {0, 0.068, 0.06}, {0, 0.09, 0.12}},
              {0.008f, 0.013f, 0.013f, 0.008f}, 6);
    DrawBlade(mesh, 0.07f, 0.88f, 0.062f, 0);
}

void DrawStroke(MeshBuilder& mesh)
{
    DrawHilt(mesh, -0.07f, Walnut, Gunmetal);
    mesh.BevelBox({0, 0.068, 0}, {0.026, 0.018, 0.1}, 0.006f);
    DrawBlade(mesh, 0.07f, 0.46f, 0.05f, 0);
}

/// The right one; the game mirrors it.
void DrawGlove(MeshBuilder& mesh)
{
    mesh.Use(Surface::Glossy, Color::Hex(0xcf2f2f))
        .Ellipsoid({0, 0, 0.035}, {0.062, 0.07, 0.095})
        .Capsule({-0.03, 0.045, -0.015}, {-0.04, 0.055, 0.05}, 0.028f, 0.024f)
        .Rod({0, 0, -0.125}, {0, 0, -0.02}, 0.048f, 12);
    // The white band is 0.003 wider than the cuff it goes round, so it isn't buried in it.
    mesh.Use(Surface::Matte, Color::Grey(0.95f)).Rod({0, 0, -0.11}, {0, 0, -0.07}, 0.051f, 12);
}

std::string ModelName(int id)
{
    return fmt::format("Weapon{}", id);
}

} // namespace

const std::shared_ptr<Mesh>& WeaponMesh(int id)
{
    // The initializer runs once, on the first call for any id, and builds the full set. The
    // language makes other threads wait for it, and the map isn't changed afterwards, so the
    // references returned stay valid.
    static const auto meshes = [] {
        constexpr std::array drawings{DrawContour, DrawSpark,    DrawStream, DrawFacet,
                                      DrawCurrent, DrawFrontier, DrawStroke, DrawGlove};
        // Catches a weapon added without a drawing, or the reverse, but not a change of order: the
        // list must follow the order of the catalog, since entries are matched by index.
        static_assert(drawings.size() == WeaponCatalog::All.size());
        std::map<int, std::shared_ptr<Mesh>> byId;
        for (size_t i = 0; i < drawings.size(); ++i) {
            const int weapon = WeaponCatalog::All[i].Id;
            byId[weapon] = Kit::MakeMesh(ModelName(weapon), drawings[i]);
        }
        return byId;
    }();
    // An id that isn't in the catalog throws std::out_of_range rather than giving an empty mesh.
    return meshes.at(id);
}

void RegisterWeapons()
{
    for (const WeaponSpec& weapon : WeaponCatalog::All) {
        // The builder captures the id by value, as the loop variable is gone when it runs later.
        // Registering alone therefore doesn't build a mesh.
        ObjectTemplate::Register(
            "Arsenal/" + ModelName(weapon.Id), [id = weapon.Id](SceneObject& root) {
                MeshRenderer::AddTo(root, WeaponMesh(id), Materials::Palette());
            });
    }
}

} // namespace Zolvan
