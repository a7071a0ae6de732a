/*
 * Redresses a player's body and driver figure when the identity changes. OnCreated subscribes and
 * OnStarted applies a profile that is already there; both lead to Apply, which uses ApplyTo for
 * each figure and has the wardrobe refresh last.
 */
#include "game/characters/appearance/CharacterLookPresentation.h"

#include "game/characters/appearance/CharacterLookCatalog.h"
#include "game/characters/appearance/DriverFigure.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/session/player/NetworkIdentity.h"

namespace Zolvan {

void CharacterLookPresentation::ApplyTo(SceneObject& visual) const
{
    if (catalog && identity && identity->Profile())
        catalog->Apply(visual, *identity->Profile());
    else
        GarmentPresentation::Identity(visual, 0, 0);
    // A vehicle's figure keeps the rig's own size, for which its pose was made.
    if (!visual.IsUnder(Object()))
        visual.SetLocalScale(Vec3::One);
}

void CharacterLookPresentation::OnCreated()
{
    identity = Get<NetworkIdentity>();
    if (identity)
        identity->Changed.Subscribe(*this, &CharacterLookPresentation::Apply);
}

void CharacterLookPresentation::OnStarted()
{
    Apply();
}

void CharacterLookPresentation::Apply()
{
    // Until a profile arrives the figures are left as they are, so the neutral look for a missing
    // profile comes only from direct calls of ApplyTo.
    if (!identity || !identity->Profile())
        return;

    if (const Ref<SceneObject> visual = Object().Find("Visual"))
        ApplyTo(*visual);
    if (const Ref<SceneObject> driver = DriverFigureOf(Object()))
        ApplyTo(*driver);
    if (const auto wardrobe = Get<NetworkWardrobe>())
        wardrobe->RefreshAppearance();
}

} // namespace Zolvan
