/*
 * Sets up the weapon stalls and their vendors from one table, which also supplies their places on
 * the city map. For each row a stall with sign, light and collision is built, then a separate
 * networked object for the vendor at the same position and yaw. The wares on the board are copies
 * of the catalog's weapon meshes, merged into the stall's own model.
 */
#include "content/conflict/CityConflict.h"
#include "content/conflict/Fittings.h"
#include "content/conflict/Weapons.h"
#include "content/kit/Kit.h"
#include "content/people/Citizens.h"
#include "content/people/Cloths.h"
#include "content/session/Usables.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/WorldText.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan {
namespace {

// One row of the table. The name goes to the vendor, the label and the map, while the sign is only
// the text on the stall. The yaw is in degrees and turns stall and vendor alike.
struct VendorPlace {
    const char* name;
    const char* sign;
    Vec3 position;
    float yaw;
    Color canopy;
};

constexpr VendorPlace Vendors[] = {
    {"Оружейник Voraz", "VORAZ · ОРУЖИЕ", {9, 0, -201}, 0, Color::Hex(0x1f6f78)},
    {"Оружейник Vazuri", "VAZURI · ОРУЖИЕ", {-14, 0, -238}, 90, Color::Hex(0x8a3030)},
};
// Vendors take consecutive numbers from here, 760 and 761 for the two rows, so a further row would
// use 762.
constexpr int FirstCitizenNumber = 760;

/// The face of the display board, behind the vendor.
constexpr float BoardZ = -0.9f;

void DrawWares(MeshBuilder& mesh)
{
    // Firearms hang at 1.95, 1.66, 1.37 and 1.08, turned by 90 degrees so that the barrels lie
    // along the board. The blades stand in a row to the other side, at x of -0.9, -0.64 and -0.38.
    float height = 1.95f;
    for (const int firearm : {3, 4, 5, 6}) {
        const auto hung = mesh.At({0.45, height, BoardZ + 0.04f}, 90, 1.0f);
        mesh.Tint(Color::Grey(1)).Append(WeaponMesh(firearm)->Data());
        height -= 0.29f;
    }
    float x = -0.9f;
    for (const int blade : {7, 8, 9}) {
        const auto hung = mesh.At({x, 1.15, BoardZ + 0.04f}, 90, 1.0f);
        mesh.Append(WeaponMesh(blade)->Data());
        x += 0.26f;
    }
}

void DrawStall(MeshBuilder& mesh, Color canopy)
{
    mesh.Use(Surface::Timber, Color::Hex(0x6b4a30))
        .Block({-1.15, 0, BoardZ - 0.4f}, {1.15, 0.85, BoardZ + 0.15f});
    mesh.Use(Surface::Matte, Color::Hex(0xd8cdb4))
        .Block({-1.15, 0.85, BoardZ - 0.1f}, {1.15, 2.5, BoardZ});
    mesh.Use(Surface::Metal, Color::Grey(0.2f));
    for (const float x : {-1.15f, 1.15f})
        mesh.Box({x, 1.35, BoardZ - 0.05f}, {0.08, 2.7, 0.16})
            .Beam({x, 2.1, BoardZ}, {x, 2.5, 0.3}, {0.04, 0.04});
    mesh.Use(Surface::Matte, canopy)
        .ExtrudeAcross({{BoardZ - 0.3f, 2.7}, {0.5, 2.48}, {0.5, 2.54}, {BoardZ - 0.3f, 2.76}},
                       -1.3f, 1.3f)
        .Box({0, 2.5, 0.5}, {2.6, 0.36, 0.04});
    mesh.Use(Surface::Glowing, Color::Hex(0xfff1d0))
        .Box({0, 2.42, BoardZ + 0.08f}, {1.8, 0.03, 0.05});
    DrawWares(mesh);
}

} // namespace

void AddWeaponVendors(SceneObject& map)
{
    int index = 0;
    for (const VendorPlace& place : Vendors) {
        SceneObject& stall = map.CreateChild(fmt::format("WeaponStall{}", index), place.position,
                                             Quat::FromYaw(place.yaw));
        Kit::AddModel(stall, "Stall",
                      [canopy = place.canopy](MeshBuilder& mesh) { DrawStall(mesh, canopy); });
        // The front of the canopy's valance is at 0.52, so the text floats 0.01 before it.
        Kit::AddSign(stall, "Sign", place.sign, {0, 2.5, 0.53}, 0, 0.22f, Color::Hex(0xfff1d0));
        Kit::HideBeyond(stall, 100);
        // Covers the counter and the board, from -1.3 to -0.75 in z, and rises to the canopy's top
        // at 2.76. The vendor's spot at the origin stays outside it.
        Kit::AddSolid(stall, "StallCollision", {0, 1.38, BoardZ - 0.125f}, {2.3, 2.76, 0.55});
        Light& lamp = stall.CreateChild("Lamp", {0, 2.2, 0.7}).Add<Light>();
        lamp.color = Color::Hex(0xfff1d0);
        lamp.range = 5;

        SceneObject& object = map.CreateChild(fmt::format("WeaponVendor{}", index), place.position,
                                              Quat::FromYaw(place.yaw));
        object.Add<NetworkObject>();
        AddPickTrigger(object, {0, 0.95, 0}, {0.9, 1.9, 0.9});
        // The index advances here, after both object names have used it, so a stall and its vendor
        // carry the same number.
        BuildCitizen(object, {.number = FirstCitizenNumber + index++,
                              .attire = {.jacket = Cloths::StreetJacket()}});
        WeaponVendor& vendor = object.Add<WeaponVendor>();
        vendor.vendorName = place.name;
        vendor.label = Fittings::AddLabel(object, place.name, 2.1f, 0.16f, Color::Grey(1));
    }
}

std::vector<CityMapPlace> WeaponVendorPlaces()
{
    std::vector<CityMapPlace> places;
    // Reading the same table keeps the map in step with the stalls. Height is dropped, as the map
    // needs only x and z.
    for (const VendorPlace& place : Vendors)
        places.push_back({place.name, place.position.XZ()});
    return places;
}

} // namespace Zolvan
