/*
 * Models the headgear and hand props of the city roles as procedural meshes. Each accessor passes
 * a drawing function to the kit on its first call and keeps the mesh in a function-local static,
 * so later calls return the same object and players share it. The drawing functions work in the
 * frame of the joint that carries the prop: headgear is lifted and tilted to sit on the head,
 * while carried things lie mostly below an origin in the fist.
 */
#include "content/conflict/RoleProps.h"

#include "content/kit/Kit.h"

namespace Zolvan {
namespace {

constexpr Color SignalRed = Color::Hex(0xd42a24);
constexpr Color Rubber = Color::Hex(0x1b1d21);
constexpr Color Gold = Color::Hex(0xe6c05c);

void DrawPoliceCap(MeshBuilder& mesh)
{
    // The returned object holds the frame in force for as long as it lives, so it needs a name
    // even though nothing reads it. The stretch along z makes the round shapes oval, as a head is:
    // a radius of 0.15 becomes 0.165 from front to back.
    const auto worn = mesh.At({0, 0.215, 0}, Quat::Euler(-7, 0, 0), {1, 1, 1.1});
    mesh.Use(Surface::Matte, Color::Hex(0xa82828)).Cylinder({}, 0.113f, 0.035f, 16);
    // Profile points are radius and height. The first, 0.113 at 0.035, is the top rim of the band
    // above, so crown and band meet without a gap.
    mesh.Tint(Color::Hex(0x1b2c50))
        .Lathe({}, {{0.113, 0.035}, {0.15, 0.072}, {0.145, 0.085}, {0, 0.095}});
    mesh.Use(Surface::Glossy, Rubber).Ellipsoid({0, 0.002, 0.085}, {0.098, 0.008, 0.08});
    mesh.Use(Surface::Metal, Gold).Ellipsoid({0, 0.035, 0.117}, {0.014, 0.019, 0.006}, 8);
}

void DrawFireHelmet(MeshBuilder& mesh)
{
    const auto worn = mesh.At({0, 0.195, -0.005}, Quat::Euler(-10, 0, 0), {1, 1, 1.12});
    // The profile runs from the inner rim out to the brim at 0.158 and then up to the crown at
    // 0.128. The ellipsoid after it rises to 0.145 and so stands out as a crest.
    mesh.Use(Surface::Glossy, Color::Hex(0xf2c230))
        .Lathe({}, {{0.11, -0.008},
                    {0.158, -0.012},
                    {0.126, 0.018},
                    {0.116, 0.065},
                    {0.075, 0.112},
                    {0, 0.128}})
        .Ellipsoid({0, 0.07, 0}, {0.016, 0.075, 0.118});
    mesh.Use(Surface::Glossy, Color::Grey(0.92f)).Torus({0, 0.028, 0}, 0.122f, 0.007f);
    mesh.Tint(SignalRed).Ellipsoid({0, 0.062, 0.116}, {0.026, 0.03, 0.008}, 8);
}

void DrawExtinguisher(MeshBuilder& mesh)
{
    mesh.Use(Surface::Glossy, SignalRed)
        .Lathe({}, {{0, -0.44},
                    {0.068, -0.44},
                    {0.072, -0.42},
                    {0.072, -0.12},
                    {0.05, -0.07},
                    {0.018, -0.055}});
    // The label is 0.0015 wider than the tank and spans -0.3 to -0.19, within the tank's straight
    // wall.
    mesh.Use(Surface::Matte, Color::Grey(0.95f)).Cylinder({0, -0.3, 0}, 0.0735f, 0.11f, 16);
    mesh.Use(Surface::Metal, Color::Grey(0.75f))
        .Cylinder({0, -0.06, 0}, 0.018f, 0.07f, 8)
        .Beam({0, 0.01, 0.02}, {0, 0.035, -0.08}, {0.02, 0.008});
    mesh.Use(Surface::Matte, Rubber)
        .Tube({{0, -0.02, 0.01}, {0, 0.02, 0.06}, {0, 0.08, 0.08}, {0, 0.1, 0.16}},
              {0.009f, 0.009f, 0.011f, 0.026f});
}

// The grip passes 0.01 below the origin, and the ends go down by `drop`. That must reach below the
// top of the bag: the medical bag's top is at -0.065 and its handle ends at -0.07.
void DrawHandle(MeshBuilder& mesh, float halfSpan, float drop)
{
    mesh.Use(Surface::Matte, Rubber)
        .Tube({{0, -drop, -halfSpan},
               {0, -0.01, -halfSpan / 2},
               {0, -0.01, halfSpan / 2},
               {0, -drop, halfSpan}},
              {0.009f}, 6);
}

void DrawMedicalBag(MeshBuilder& mesh)
{
    DrawHandle(mesh, 0.08f, 0.07f);
    mesh.Use(Surface::Glossy, Color::Hex(0xee7a23))
        .BevelBox({0, -0.18, 0}, {0.15, 0.23, 0.36}, 0.025f);
    // The two bars of the cross differ in width by 0.001, so their faces don't flicker where they
    // overlap, and both stand out from the bag, which is 0.15 wide.
    mesh.Use(Surface::Matte, Color::Grey(0.97f))
        .Box({0, -0.18, 0}, {0.154, 0.04, 0.13})
        .Box({0, -0.18, 0}, {0.155, 0.13, 0.04});
}

void DrawLootBag(MeshBuilder& mesh)
{
    DrawHandle(mesh, 0.13f, 0.14f);
    mesh.Use(Surface::Matte, Color::Hex(0x39433a))
        .Capsule({0, -0.24, -0.16}, {0, -0.24, 0.16}, 0.12f, 0.12f, 12);
    mesh.Tint(Rubber);
    for (const float z : {-0.13f, 0.13f})
        mesh.Rod({0, -0.24, z - 0.015f}, {0, -0.24, z + 0.015f}, 0.123f, 12);
    mesh.Tint(Color::Hex(0x9fd0a0))
        .Box({0.01, -0.115, -0.03}, {0.06, 0.05, 0.02})
        .Box({-0.015, -0.12, 0.04}, {0.05, 0.05, 0.025});
}

} // namespace

const std::shared_ptr<Mesh>& RoleProps::PoliceCap()
{
    static const auto mesh = Kit::MakeMesh("PoliceCap", DrawPoliceCap);
    return mesh;
}

const std::shared_ptr<Mesh>& RoleProps::FireHelmet()
{
    static const auto mesh = Kit::MakeMesh("FireHelmet", DrawFireHelmet);
    return mesh;
}

const std::shared_ptr<Mesh>& RoleProps::Extinguisher()
{
    static const auto mesh = Kit::MakeMesh("Extinguisher", DrawExtinguisher);
    return mesh;
}

const std::shared_ptr<Mesh>& RoleProps::MedicalBag()
{
    static const auto mesh = Kit::MakeMesh("MedicalBag", DrawMedicalBag);
    return mesh;
}

const std::shared_ptr<Mesh>& RoleProps::LootBag()
{
    static const auto mesh = Kit::MakeMesh("LootBag", DrawLootBag);
    return mesh;
}

} // namespace Zolvan
