/*
 * Checks that the skinned meshes of garments, faces and animals can be drawn and deformed. The
 * fixture registers the content when it is constructed, before a test requires a catalog by its
 * path. One shared helper takes a model's three detail levels and tests their vertex data, bone
 * weights and bounds. The animal test also bakes the skin at two moments to see that it moves.
 */
#include "content/Content.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/animals/NaturalAnimalPresentation.h"
#include "support/EngineTest.h"

#include <numeric>

namespace Zolvan {
namespace {

class PeopleContent : public EngineTest {
protected:
    PeopleContent() { RegisterContent(); }

    // Level 0 must be the finest and each later one strictly coarser. A failed ASSERT leaves this
    // helper alone, so the caller goes on with the next look.
    static void ExpectSoundSkin(const std::array<std::shared_ptr<Mesh>, 3>& levels, size_t bones,
                                const Bounds& room)
    {
        EXPECT_GT(levels[0]->TriangleCount(), levels[1]->TriangleCount());
        EXPECT_GT(levels[1]->TriangleCount(), levels[2]->TriangleCount());
        for (const auto& mesh : levels) {
            SCOPED_TRACE(mesh->Name());
            const MeshData& data = mesh->Data();
            ASSERT_EQ(data.bindPoses.size(), bones);
            ASSERT_EQ(data.boneWeights.size(), data.positions.size());
            for (size_t vertex = 0; vertex < data.positions.size(); ++vertex) {
                // Weights that do not sum to 1 would scale the vertex as it is skinned, and an
                // index must lead to one of the bind poses counted above.
                const auto& [indices, weights] = data.boneWeights[vertex];
                ASSERT_TRUE(room.Contains(data.positions[vertex]));
                ASSERT_NEAR(data.normals[vertex].Length(), 1, 1e-3);
                ASSERT_NEAR(std::reduce(weights.begin(), weights.end()), 1, 1e-4);
                ASSERT_LT(std::ranges::max(indices), bones);
            }
        }
    }
};

TEST_F(PeopleContent, GarmentsAndFacesFitTheirFixedBounds)
{
    const auto garments = Resources::Require<GarmentCatalog>(GarmentCatalog::Path);
    ASSERT_EQ(garments->looks.size(), 16u);
    for (const GarmentLook& look : garments->looks) {
        for (const auto& meshes : {look.male, look.female})
            ExpectSoundSkin(meshes, 15, Bounds::Around({0, 1.05, 0}, {2.2, 2.4, 2.2}));
    }

    const auto faces = Resources::Require<CitizenFaceCatalog>(CitizenFaceCatalog::Path);
    ASSERT_EQ(faces->looks.size(), 6u);
    for (const CitizenFaceLook& look : faces->looks) {
        ExpectSoundSkin(look.head, 1, Bounds::Around({0, 0.13, 0}, {0.4, 0.5, 0.4}));
        ASSERT_EQ(look.head[0]->Data().blendShapes.size(), 3u);
        // The longest offset of each shape must exceed 0.005, so a shape that leaves the face as
        // it was fails.
        for (const BlendShape& shape : look.head[0]->Data().blendShapes)
            EXPECT_GT(std::ranges::max(shape.offsets, {}, &Vec3::Length).Length(), 0.005f)
                << shape.name;
    }
}

TEST_F(PeopleContent, EveryKindOfAnimalHasAModelThatMoves)
{
    const auto catalog = Resources::Require<NaturalAnimalCatalog>(NaturalAnimalCatalog::Path);
    // Deer closes the loop, so a kind with a higher value would not be tested here.
    for (int kind = 0; kind <= int(CityAnimalKind::Deer); ++kind) {
        auto& animal = SceneObject::Create("Animal").Add<CityAnimal>();
        animal.kind = CityAnimalKind(kind);
        animal.Present(1, Vec3::Zero);
        ASSERT_TRUE(animal.Visible()) << kind;

        const auto& model =
            *std::ranges::find(catalog->models, animal.kind, &NaturalAnimalModel::kind);
        const SkinRenderer& skin = *animal.body->GetInChildren<SkinRenderer>();
        ExpectSoundSkin(model.lods, model.pivots.size(), *skin.localBounds);
        // The copy is taken before the second Present, so that poses 0.3 apart can be compared.
        const std::vector<Vec3> before = skin.Bake().positions;
        animal.Present(1.3, Vec3::Zero);
        EXPECT_NE(skin.Bake().positions, before) << kind;
    }
}

} // namespace

} // namespace Zolvan
