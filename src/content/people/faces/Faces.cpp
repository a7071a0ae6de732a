/*
 * Turns a table of six faces into a catalog of looks, each with meshes for head, hair and eyes at
 * several levels of detail and the materials to go with them. A face's place in the table becomes
 * its look number, which names its meshes and also picks its hairstyle. Meshes are given as
 * recipes that call the sculptors, and the materials come from the shared palette.
 */
#include "content/people/faces/Faces.h"

#include "content/people/faces/Complexions.h"
#include "content/people/faces/FaceSculptor.h"
#include "content/people/faces/Hairstyles.h"
#include "engine/render/Mesh.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"

namespace Zolvan {
namespace {

using Beard = FaceFeatures::Beard;

// `skin` and `hairColor` are positions in the lists of Complexions: 0 to 5 and 0 to 4.
struct Face {
    FaceFeatures features;
    size_t skin;
    size_t hairColor;
};

// The order must match Hairstyle, because the position is cast to it: entry 3 gets Long. A seventh
// face would need a seventh hairstyle and its recipe.
constexpr Face Faces[] = {
    {{.jaw = 1.1f, .eyeHeight = 0.9f, .iris = 0x4f86b0}, 1, 1},
    {{.jaw = 1.04f,
      .eyeHeight = 0.86f,
      .eyeSlant = 0.0018f,
      .browThickness = 0.007f,
      .browArch = 0.002f,
      .nose = 1.1f,
      .lips = 1.1f,
      .beard = Beard::Stubble},
     3,
     0},
    {{.jaw = 1.16f,
      .eyeHeight = 0.82f,
      .eyeSlant = 0,
      .iris = 0x5f8a62,
      .browThickness = 0.0075f,
      .nose = 1.15f,
      .beard = Beard::Full},
     1,
     2},
    {{.female = true,
      .jaw = 0.93f,
      .eyeHeight = 1.08f,
      .eyeSlant = 0.0016f,
      .iris = 0x4b8fc0,
      .browThickness = 0.004f,
      .browArch = 0.0045f,
      .nose = 0.8f,
      .lips = 1.2f,
      .lipTint = 0xf0949c},
     0,
     3},
    {{.female = true,
      .jaw = 0.96f,
      .eyeHeight = 0.98f,
      .eyeSlant = 0.0028f,
      .iris = 0x6a4226,
      .browThickness = 0.0042f,
      .browArch = 0.0035f,
      .nose = 0.78f,
      .lips = 1.25f,
      .lipTint = 0xe27078},
     2,
     0},
    {{.female = true,
      .jaw = 0.9f,
      .eyeHeight = 1.12f,
      .eyeSlant = 0.001f,
      .iris = 0x5c9a5e,
      .browThickness = 0.0045f,
      .browArch = 0.004f,
      .nose = 0.84f,
      .lips = 1.1f,
      .lipTint = 0xf2a098},
     1,
     1},
};

FigureDetail::Meshes Levels(std::string_view part, size_t look,
                            const std::function<MeshData(int level)>& recipe)
{
    FigureDetail::Meshes meshes;
    // Each mesh gets its own copy of `recipe` and `level`, so nothing refers back to this call
    // once it has returned. Names come out like "Illustrated_Head0_LOD1".
    for (int level = 0; level < std::ssize(meshes); ++level)
        meshes[level] = Mesh::FromRecipe(fmt::format("Illustrated_{}{}_LOD{}", part, look, level),
                                         [=] { return recipe(level); });
    return meshes;
}

} // namespace

std::shared_ptr<CitizenFaceCatalog> BuildFaceCatalog()
{
    const auto eyes = Material::Create("Eyes", Shaders::CitizenSkin);
    auto catalog = std::make_shared<CitizenFaceCatalog>();
    for (const Face& face : Faces) {
        const size_t look = catalog->looks.size();
        const auto& skin = Complexions::Skins().at(face.skin);
        const auto& hair = Complexions::HairColors().at(face.hairColor);
        // The recipes refer to the table entry itself, which is static and outlives them, but copy
        // `look`, which ends with this pass of the loop.
        catalog->looks.push_back(
            {.head =
                 Levels("Head", look,
                        [&face](int level) { return FaceSculptor::Head(face.features, level); }),
             .hair = Levels(
                 "Hair", look,
                 [look](int level) { return SculptHair(static_cast<Hairstyle>(look), level); }),
             .eyes =
                 Levels("Eyes", look,
                        [&face](int level) { return FaceSculptor::Eyes(face.features, level); }),
             .skin = skin,
             .brows = hair,
             .hairMaterial = hair,
             .eyeMaterial = eyes,
             .bodySkin = skin});
    }
    return catalog;
}

} // namespace Zolvan
