/*
 * Plans the player's home in three tiers and wraps a plan in a template that builds it. One
 * routine lays out all tiers: the style table gives size and colours, and the tier number scales
 * or adds furniture. Positions are measured from the walls, with the door at negative z and the
 * window at positive z, so a larger room keeps its pieces against them.
 */
#include "content/economy/interiors/Apartments.h"

#include "content/economy/interiors/Furnishings.h"
#include "engine/scene/ObjectTemplate.h"

#include <fmt/format.h>

#include <array>

namespace Zolvan {
namespace {

using namespace Furnishings;

constexpr float Height = 3.3f;
// The same for all tiers, so a room gains length only at the window end: 8.8 from door to window
// in tier 1, 11 in tier 3.
constexpr float DoorWall = -5.2f;

struct Style {
    float halfWidth;
    float depth; ///< The window wall's z.
    Color floor;
    Color walls;
    Color feature;
    Color cloth;
    Color blanket;
    float stretch = 1; ///< Of the whole room, along x.
};

constexpr std::array<Style, 3> Styles{{
    {4, 3.6f, Color::Hex(0xd8b183), Color::Hex(0xefe6d6), Color::Hex(0x9fc2b2),
     Color::Hex(0x5a86a8), Color::Hex(0xd98b52)},
    {5, 4.6f, Color::Hex(0xc79a68), Color::Hex(0xf1e9df), Color::Hex(0xd39a7a),
     Color::Hex(0x4f8f7d), Color::Hex(0x44689a)},
    {5.2f, 5.8f, Color::Hex(0x94684a), Color::Hex(0xf2efe9), Color::Hex(0x2f5560),
     Color::Hex(0xe8dcc4), Color::Hex(0x8e3b4c), 1.25f},
}};

Interior PlanApartment(int tier)
{
    // The checked access throws for a tier outside 1 to 3.
    const Style& style = Styles.at(tier - 1);
    const float side = style.halfWidth;
    const float back = style.depth;
    Interior home({{-side, 0, DoorWall}, {side, Height, back}}, {Surface::Timber, style.floor},
                  {Surface::Plaster, style.walls}, {0.84f, 0.83f, 0.83f}, 0.5f);
    home.Put(Door(Color::Hex(0x8a5a3a)), {0, 0, DoorWall});
    home.Put(Shelves(1.6f, tier), {2.2, 0, DoorWall + 0.22});
    home.Put(CityWindow({side - 1.2, 1.1 + 0.3 * tier}), {0.2 - side / 2, 1.8, back}, 180);
    home.Glow({-side / 2, 1.9, back - 0.8}, {0.32f, 0.38f, 0.46f}, 6);

    // The bed stands against a painted wall, the work place under the window.
    const float bed = side - 1.7f;
    home.Trim({0.6, 0.12, back - 0.03}, {side, Height, back}, {Surface::Plaster, style.feature});
    // Half a turn puts the headboard to the window wall. Its outer face, 1.065 from the bed's
    // centre, ends 0.055 short of that wall and so clears the painted trim, which is 0.03 thick.
    home.Put(Bed(1.2f + 0.2f * tier, style.blanket), {bed, 0, back - 1.12}, 180);
    home.Put(Painting({1.3, 0.8}, tier), {bed, 2, back - 0.03}, 180);
    home.Put(Plant(), {0.3, 0, back - 0.5});
    home.Put(Desk(), {0.2 - side / 2, 0, back - 0.55}, 180);

    // Grows by 0.65, the width of one kitchen unit, so the tiers get 4, 5 and 6 whole units.
    home.Put(Kitchen(2.6f + 0.65f * (tier - 1), style.feature), {0.33 - side, 0, 0.2 * tier - 0.4},
             90);
    home.Put(CafeTable(style.cloth), {2 - side, 0, 0.3}, 90);
    home.Pendant({2 - side, 2.3, 0.3}, style.blanket, 4.5f);

    // The z that the rug, sofa, low table and second painting share: -0.6, -0.3 and 0 for the
    // three tiers.
    const float lounge = -0.9f + 0.3f * tier;
    home.Put(Rug({2.6, 2.6}, Lerp(style.blanket, Color::Grey(0.9f), 0.35f)),
             {side - 1.8, 0, lounge});
    home.Put(Sofa(1.8f + 0.3f * tier, style.cloth), {side - 0.5, 0, lounge}, 270);
    home.Put(LowTable(), {side - 1.8, 0, lounge}, 90);
    home.Put(Painting({1.5, 1}, tier + 3), {side, 1.9, lounge}, 270);
    home.Pendant({side - 1.8, 2.6, lounge + 0.6}, Color::Grey(0.95f), 5);

    // The extras add up: tier 3 gets these as well as its own below.
    if (tier >= 2) {
        home.Put(Television(1.4f), {side - 1.6, 0, lounge - 2.3});
        home.Put(Shelves(1.4f, 9), {0.22 - side, 0, back - 1.2}, 90);
        home.Put(Plant(1.9f), {0.6 - side, 0, DoorWall + 0.7});
    }
    if (tier >= 3) {
        home.Put(Sculpture(1), {side - 0.6, 0, 2.6});
        home.Put(Rug({1.6, 6}, style.feature), {0, 0, 0.4});
        home.Pendant({0, 2.7, 2.8}, Color::Hex(0xd9a441));
    }
    home.LightPeople({0, 2.8, -1.5}, Color::Hex(0xffeeda), 12);
    return home;
}

} // namespace

std::shared_ptr<ObjectTemplate> ApartmentTemplate(int tier)
{
    // Planned once per template and held by the callback, which reuses the same plan whenever it
    // runs.
    const auto plan = std::make_shared<Interior>(PlanApartment(tier));
    return std::make_shared<ObjectTemplate>(
        fmt::format("Apartment{}", tier), [=](SceneObject& root) {
            // Widens the furniture along with the room. Tier 3 is planned 5.2 to either side and
            // stands 6.5 to either side, so plan coordinates must stay unstretched.
            root.SetLocalScale({Styles.at(tier - 1).stretch, 1, 1});
            plan->BuildUnder(root);
        });
}

} // namespace Zolvan
