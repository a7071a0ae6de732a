/*
 * Dresses a humanoid rig by finding its pieces by path and swapping their meshes and materials.
 * The profile overload first applies the plain look for gender and face style, then lets the
 * active palette, if there is one, write its choices over it.
 */
#include "game/characters/appearance/CharacterLookCatalog.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/session/player/CharacterProfile.h"

namespace Zolvan {
namespace {

template <class PieceRenderer>
void Wear(const SceneObject& piece, const CharacterLookPart& part)
{
    if (const auto renderer = piece.Get<PieceRenderer>()) {
        renderer->mesh = part.mesh;
        renderer->materials = part.materials;
    }
}

} // namespace

void CharacterLookCatalog::Apply(SceneObject& model, const CharacterProfile& profile) const
{
    Apply(model, profile.gender, profile.appearance);
    if (const auto palette = CharacterCustomizationCatalog::Active())
        palette->Apply(model, profile);
}

void CharacterLookCatalog::Apply(SceneObject& model, int gender, int appearance) const
{
    // Index yields 0 to 5 for any input (gender 1 with style 9 gives 5), so this count check keeps
    // the lookup in range.
    if (looks.size() != LookCount)
        return;

    const CharacterLook& look = looks[CitizenFaceCatalog::Index(gender, appearance)];
    for (const CharacterLookPart& part : look.parts) {
        if (const Ref<SceneObject> piece = model.Find(part.path)) {
            Wear<SkinRenderer>(*piece, part);
            Wear<MeshRenderer>(*piece, part);
        }
    }

    const Ref<SceneObject> head = model.Find("HeadRig");
    if (!head)
        return;
    auto& hair =
        GarmentPresentation::Joint(*head, "ProfileHair", Vec3::Zero).GetOrAdd<MeshRenderer>();
    hair.mesh = look.hair;
    hair.materials = {look.hairMaterial};
    // Switched back on here as well, since CitizenFacePresentation turns this object off when it
    // takes an identity.
    hair.Object().SetActive(look.hair != nullptr);
    GarmentPresentation::Identity(model, gender, appearance);
}

} // namespace Zolvan
