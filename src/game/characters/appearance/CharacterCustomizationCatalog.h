#pragma once

#include "engine/core/Vec3.h"
#include "engine/render/Material.h"

namespace Zolvan {

class SceneObject;
struct CharacterProfile;

/// The palette of the character creator.
struct CharacterCustomizationCatalog {
    static constexpr const char* Path = "CharacterCustomization";

    MaterialList skins;
    MaterialList hairColors;

    /// Null when content has registered none.
    static std::shared_ptr<const CharacterCustomizationCatalog> Active();

    /// The local scale of the profile's body.
    static Vec3 Scale(const CharacterProfile& profile);

    /// Outfit, skin, hair and scale. A profile without customization changes nothing.
    void Apply(SceneObject& model, const CharacterProfile& profile) const;
};

} // namespace Zolvan
