/*
 * Builds every campus of one university from two tables: the campus list says where each one
 * stands, and the faculty table says what its main building looks like, so campuses of one
 * university share a design. A campus becomes one landmark to look at, separate colliders for the
 * house and the portico's columns, and a forecourt, a statue and a signboard in front.
 */
#include "content/city/parts/Furniture.h"
#include "content/city/parts/House.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/places/Landmarks.h"
#include "content/city/places/Places.h"

#include <map>

namespace Zolvan {
namespace {

struct Faculty {
    House house;
    /// Of the portico; none on a modern building.
    int columns;
};

// A campus whose university has no entry here makes `at` throw.
const std::map<std::string_view, Faculty> Faculties{
    {"kfu", {{87, 18, 2, HouseStyle::Merchant, Colors::Whitewash, Colors::RoofGreen}, 12}},
    {"kai", {{69, 18, 3, HouseStyle::Merchant, Colors::Ochre, Colors::RoofGrey}, 6}},
    {"kgeu", {{63, 18, 5, HouseStyle::Loft, Color::Hex(0xd8bd98), Colors::RoofGrey}, 0}},
};

void BuildCampus(Site& site, const Landmarks::Campus& campus)
{
    const Faculty faculty = Faculties.at(campus.university);
    const House& house = faculty.house;
    const Spot front{campus.Facade(), 180};
    const float porticoWidth = faculty.columns * 3.0f;
    constexpr float PorticoDepth = 3.6f;

    const auto draw = [=](MeshBuilder& mesh, Detail detail) {
        faculty.house.Draw(mesh, detail);
        mesh.Use(Surface::FloodlitStone, Colors::Trim);
        if (faculty.columns > 0) {
            Ornaments::Portico(mesh, faculty.columns, porticoWidth, faculty.house.EavesHeight(),
                               PorticoDepth, detail);
        } else {
            mesh.Block({-7, 3.3, 0}, {7, 3.7, PorticoDepth});
        }
    };
    site.Add({std::string("University_") + campus.id, front, {house.width / 2 + 6, 26, 4}, draw});
    house.MakeSolid(site, front, "UniversityCollision");
    for (int column = 0; column < faculty.columns; ++column) {
        // Centres the row on the door: with 12 columns, x runs from -16.5 to 16.5 in steps of 3.
        const float x = (column + 0.5f) * 3 - porticoWidth / 2;
        site.Column("PorticoColumns", front({x, 0, PorticoDepth - 0.07f * house.EavesHeight()}),
                    0.5f, 6);
    }

    // The forecourt is laid along the world's axes, 32 metres towards lower z, which is in front
    // of the house only while its yaw is 180.
    const Vec2 door = front.position.XZ();
    Parks::Forecourt(
        site, Rect::Between(door - Vec2{house.width / 2, 32}, door + Vec2{house.width / 2, 0}));
    Furniture::Statue(site, front.Moved({-14, 0, 24}));
    Furniture::Signboard(site, front.Moved({14, 0, 14}), campus.title, 8, 2, Color::Hex(0x2d527d));
}

} // namespace

void Places::University(Site& site, std::string_view id)
{
    for (const Landmarks::Campus& campus : Landmarks::Campuses) {
        if (campus.university == id)
            BuildCampus(site, campus);
    }
}

} // namespace Zolvan
