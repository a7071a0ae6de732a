/*
 * Dresses car shapes for duty. ServiceCarModel::AddTo picks the shape, lettering and paint by
 * role, and AddModel then adds the body and the beacons. AddTaxiMarkings adds only a sign and
 * chequers, for whichever shape it is given. Side markings are laid out for the right and repeated
 * on the left.
 */
#include "content/vehicles/ServiceCars.h"

#include "content/kit/Kit.h"
#include "content/vehicles/CarBody.h"
#include "content/vehicles/CarShapes.h"
#include "engine/render/WorldText.h"
#include <stdexcept>

namespace Zolvan {

namespace {

constexpr Color White = Color::Hex(0xf3f4f2);
constexpr Color PoliceBlue = Color::Hex(0x1f4fae);
constexpr Color RescueRed = Color::Hex(0xcf2127);

/// `right` is the middle of the text on the right side.
void Letter(SceneObject& root, const std::string& text, Vec3 right, float emSize, Color color)
{
    // Only the position is mirrored; the text itself is turned 90 degrees either way, so it reads
    // properly on both sides.
    for (const int side : {-1, 1})
        Kit::AddSign(root, "Marking", text, right * Vec3{side, 1, 1}, 90.0f * side, emSize, color)
            .bold = true;
}

ServiceCarModel AddModel(SceneObject& root, const CarShape& shape, const Livery& livery)
{
    return {shape, CarModel::AddTo(root, shape, livery), AddBeacons(root, shape)};
}

void AddPoliceStripes(SceneObject& root)
{
    // Built once and shared by the police cars, so it fits the sedan's shape alone.
    static const auto stripes = Kit::MakeMesh("PoliceStripes", [](MeshBuilder& mesh) {
        const CarShape& shape = CarShapes::Sedan();
        for (const int side : {-1, 1}) {
            // The 2 mm outwards keep the band from flickering against the paint beneath it.
            const auto frame = mesh.At(Vec3::Right * (0.002f * side), Quat::Identity, {side, 1, 1});
            DrawSideBand(mesh.Use(Surface::Glossy, PoliceBlue), shape, -2.1f, 2.05f, 0.54f, 0.76f);
        }
    });
    Kit::AddMesh(root, "Stripes", stripes);
}

} // namespace

ServiceCarModel ServiceCarModel::AddTo(SceneObject& root, CityRole role)
{
    switch (role) {
    case CityRole::Police:
        AddPoliceStripes(root);
        // The x is set by hand: the sedan's half width of 0.9 plus 15 mm. If the shape grows
        // wider, this must follow or the text sinks into the door.
        Letter(root, "ПОЛИЦИЯ", {0.915f, 0.65f, 0}, 0.18f, White);
        return AddModel(root, CarShapes::Sedan(), {White, White});
    case CityRole::Medic:
        Letter(root, "СКОРАЯ ПОМОЩЬ", {1.012f, 1.45f, -1.18f}, 0.22f, RescueRed);
        return AddModel(root, CarShapes::Ambulance(), {White, White});
    case CityRole::Firefighter:
        Letter(root, "ПОЖАРНАЯ ОХРАНА", {1.165f, 0.92f, 0.05f}, 0.19f, White);
        return AddModel(root, CarShapes::FireEngine(), {RescueRed, White});
    default:
        throw std::invalid_argument("This role has no service car");
    }
}

void AddTaxiMarkings(SceneObject& root, const CarShape& shape)
{
    // The box is 0.16 high, so its underside clears the roof by 2 cm.
    const Vec3 sign{0, shape.cabin.height + 0.1f, -0.25f};
    Kit::AddModel(root, "Chequers", [&shape, sign](MeshBuilder& mesh) {
        mesh.Use(Surface::Lantern, Color::Hex(0xffb81c))
            .BevelBox(sign, {0.52f, 0.16f, 0.16f}, 0.025f);
        mesh.Use(Surface::Matte, VehicleTints::Shadow);
        for (const int side : {-1, 1}) {
            const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
            for (int square = 0; square < 22; ++square) {
                // Odd squares sit one row higher: square 0 starts at z -0.8 and y 0.58, square 1
                // at -0.725 and 0.655. All 22 end at z 0.85, between the sedan's wheel arches.
                const Vec2 corner{-0.8f + 0.075f * square, 0.58f + 0.075f * (square % 2)};
                DrawSideBand(mesh, shape, corner.x, corner.x + 0.075f, corner.y, corner.y + 0.075f);
            }
        }
    });
    // Half the box's depth is 0.08, so the text stands 5 mm proud of its front and back.
    for (const int end : {-1, 1})
        Kit::AddSign(root, "Marking", "ТАКСИ", sign + Vec3::Forward * (0.085f * end),
                     end > 0 ? 0 : 180, 0.11f, VehicleTints::Shadow)
            .bold = true;
}

} // namespace Zolvan
