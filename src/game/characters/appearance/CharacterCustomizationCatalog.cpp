/*
 * Applies a profile's customization to a model. Scale and Apply both act only on the current
 * customization version; for any other the scale is one and the model stays as it was.
 */
#include "game/characters/appearance/CharacterCustomizationCatalog.h"

#include "engine/scene/Resources.h"
#include "game/characters/appearance/CharacterCustomization.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/session/player/CharacterProfile.h"

namespace Zolvan {

std::shared_ptr<const CharacterCustomizationCatalog> CharacterCustomizationCatalog::Active()
{
    return Resources::Load<CharacterCustomizationCatalog>(Path);
}

Vec3 CharacterCustomizationCatalog::Scale(const CharacterProfile& profile)
{
    if (profile.customizationVersion != CharacterCustomization::Version)
        return Vec3::One;
    const float width = CharacterCustomization::Width(profile.build);
    // A short, heavy character (height 1, build 2) gets 1.22, 0.89, 1.22.
    return {width, CharacterCustomization::Height(profile.height), width};
}

void CharacterCustomizationCatalog::Apply(SceneObject& model, const CharacterProfile& profile) const
{
    if (profile.customizationVersion != CharacterCustomization::Version)
        return;
    // Garments come before the face, which passes the chosen skin on to the garments it finds on
    // the model.
    if (const auto garments = GarmentPresentation::Ensure(model))
        garments->SetLook(CharacterCustomization::Outfit(profile.starterOutfit), profile.gender);
    if (const auto face = CitizenFacePresentation::Ensure(model))
        face->SetCustomization(profile, *this);
    model.SetLocalScale(Scale(profile));
}

} // namespace Zolvan
