/*
 * Visits three sections of a street and then an avenue, checking that houses and trees are loaded
 * with usable materials and sensible levels of detail. Each section adds the names of its houses
 * to one shared set, so the count of styles is right only after the last section. One midday
 * preview covers the whole tour and is cleared before leaving.
 */
#include "game/world/environment/WorldClimate.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

#include <set>

namespace Zolvan {
namespace {

constexpr Vec3 Sections[] = {{275, -14, -430}, {720, -14, -770}, {1100, -14, -1100}};

/// The houses of a street's three sections, and the trees of the south avenue.
class EnvironmentModelsScenario final : public CityScenario {
    Routine Scenario() override
    {
        Daylight(13);
        for (int section = 0; section < std::ssize(Sections); ++section)
            co_await VisitSection(section);
        Check(styles.size() == 6, "ENVIRONMENT_ALL_SIX_STYLES");

        co_await Travel({-7, 0.12, -300});
        CheckTrees();
        co_await WalkTo({-7, 0.12, -270});
        WorldClimate::Active()->ClearPreview();
        co_await Leave(2);
    }

    Routine VisitSection(int section)
    {
        co_await Travel(Sections[section]);
        const auto houses = Houses();
        Check(!houses.empty(), fmt::format("ENVIRONMENT_HOUSES_STREAMED_{}", section));
        for (const Ref<BoxCollider>& house : houses)
            styles.insert(house->Name());

        const Pose house = Nearest(houses, player->Position())->Object().WorldPose();
        // The second trip goes from the middle of the section to the pavement of its nearest
        // house. The height is fixed just above the street at -14, so a player found below -15 has
        // fallen through.
        co_await Travel(house.ToWorld(OwnPavement).WithY(-13.8f));
        Check(player->Position().y > -15,
              fmt::format("ENVIRONMENT_PLAYER_ON_PAVEMENT_{}", section));
        Check(!Facades().empty() && Every(Facades(), MaterialsSupported),
              fmt::format("ENVIRONMENT_MATERIALS_{}", section));
        CheckDetailLevels();

        // The camera keeps this view until the section's visit ends, which is after the picture.
        const OnExit framed = Frame(BeforeHouse(house, {16, 4, 33}), house.position);
        co_await Picture(fmt::format("environment-street-{}", section), 0.5, 0.7);
    }

    void CheckDetailLevels()
    {
        std::set<const DetailGroup*> seen;
        for (const Ref<MeshRenderer>& facade : Facades()) {
            const DetailGroup& group = *facade->Object().GetInParents<DetailGroup>();
            // Several facades can hang under one group; the set lets each group be checked once.
            if (!seen.insert(&group).second)
                continue;
            Check(group.LevelCount() == 2, "ENVIRONMENT_TWO_FACADE_LODS");
            Check(TriangleCount(group.Levels()[1]) < TriangleCount(group.Levels()[0]),
                  "ENVIRONMENT_FAR_FACADE_SIMPLIFIED");
        }
    }

    void CheckTrees()
    {
        const auto trees =
            Where(AllBeginning<MeshRenderer>("PF_Tree_"),
                  [](const MeshRenderer& tree) { return tree.Name().ends_with("LOD0"); });
        const auto detailed = [](const MeshRenderer& tree) {
            // Enough triangles to look detailed, but a limit on vertices to keep the tree
            // affordable.
            return tree.mesh->TriangleCount() > 2'000 && tree.mesh->VertexCount() < 20'000;
        };
        Check(!trees.empty() && Every(trees, detailed), "ENVIRONMENT_NEW_TREE_GEOMETRY");
        Check(Every(trees, MaterialsSupported), "ENVIRONMENT_TREE_MATERIALS");
    }

    // Filled section by section; a name met again does not raise the count.
    std::set<std::string> styles; ///< The names of the houses' collision boxes.
};

} // namespace

WorkSmokeTest& WorkScenarios::AddEnvironmentModels(SceneObject& object)
{
    return object.Add<EnvironmentModelsScenario>();
}

} // namespace Zolvan
