#pragma once

#include "engine/render/Material.h"

#include <string>

namespace Zolvan {

class Mesh;
class ObjectTemplate;
class SceneObject;
struct CharacterProfile;

/// What one of the rig's plain pieces wears.
struct CharacterLookPart {
    std::string path; ///< Under the rig's root.
    std::shared_ptr<Mesh> mesh;
    MaterialList materials;
};

struct CharacterLook {
    std::vector<CharacterLookPart> parts;
    std::shared_ptr<Mesh> hair;
    std::shared_ptr<Material> hairMaterial;
};

/// Turns a profile into the look of a humanoid rig.
struct CharacterLookCatalog {
    static constexpr const char* Path = "CharacterLooks";
    static constexpr size_t LookCount = 6;

    /// Indexed like the faces. With any other count than `LookCount` nothing is applied.
    std::vector<CharacterLook> looks;
    /// The model of the portrait.
    std::shared_ptr<ObjectTemplate> preview;

    /// The whole look, customization included.
    void Apply(SceneObject& model, const CharacterProfile& profile) const;
    /// The plain pieces, the garment and the face of a gender and a face style.
    void Apply(SceneObject& model, int gender, int appearance) const;
};

} // namespace Zolvan
