/*
 * Visits three streets as one client and checks that their building facades stream in with
 * colliders, supported materials and detail groups. Each visit adds the facade names it finds to a
 * shared set, and the number of styles is judged after the last one, because no single street has
 * to show them all.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "scenarios/world/CityTour.h"

#include <set>

namespace Zolvan {
namespace {

struct Street {
    const char* label;
    Vec3 point;
};
constexpr Street Streets[] = {{"historic", {275, -14, -430}},
                              {"street", {720, -14, -770}},
                              {"residential", {1100, -14, -1100}}};

/// Three streets bring their facades along: solid, drawable, and in six styles between them.
class ArchitectureSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.requestLabel = "{}", .readyLabel = "", .settleSeconds = 0.8};
        shot = {.phoneFile = "architecture-{}.png", .leadSeconds = 0, .settleSeconds = 0.7};
        ConnectAsClient();
        co_await EnterWorld();
        Daylight(13);

        for (const Street& street : Streets)
            co_await Visit(street);
        Check(styles.size() == 6, "SIX_BUILDING_STYLES_STREAMED");

        Climate().ClearPreview();
        co_await Leave(0.5);
    }

    Routine Visit(Street street)
    {
        co_await Travel(street.point, "VISIT_STREET");
        const auto facades = AllBeginning<BoxCollider>("ProfFacade_");
        Check(!facades.empty(), "STREET_FACADES_LOADED");
        for (const Ref<BoxCollider>& facade : facades)
            styles.insert(facade->Name());

        // The nearest facade gives the frame of reference: the player is sent 18 along its own z
        // axis, at street height, and must not have sunk below -15.
        const Pose house = Nearest(facades, player->Position())->Object().WorldPose();
        co_await Travel(house.ToWorld({0, 0, 18}).WithY(-13.8f), "FRONTAGE_ACCESS");
        Check(player->Position().y > -15, "PLAYER_GROUNDED");

        // The prefixes keep the two kinds apart: "ProfFacade_" finds the colliders and does not
        // match "ProfFacades", the drawn objects.
        const auto renderers = AllBeginning<MeshRenderer>("ProfFacades");
        Check(!renderers.empty() && Every(renderers, MaterialsSupported),
              "ARCHITECTURE_SHADERS_SUPPORTED");
        Check(Every(renderers,
                    [](const Renderer& each) { return each.Object().GetInParents<DetailGroup>(); }),
              "ARCHITECTURE_LODS");

        // Kept in a named variable so that the framing lasts until the visit ends; a temporary
        // would end it before the picture.
        const OnExit framed = Frame(house.ToWorld({16, 6, 31}), house.position + Vec3::Up * 2);
        co_await Seconds(0.4);
        if (PhoneMode())
            co_await Shot(street.label);
    }

    // Facade names from all visits; a name met again does not count twice.
    std::set<std::string> styles;
};

// Nothing here reads the variable: its initialiser registers the test at program start.
const bool registered = SmokeRegistry::Add<ArchitectureSmokeTest>({
    .flag = "-zolvan-architecture-smoke",
    .objectName = "ArchitectureSmoke",
    .word = "ARCHITECTURE",
    .deadline = 180,
});

} // namespace
} // namespace Zolvan
