#pragma once

namespace Zolvan {

class SceneObject;

/// The catalogs of garments, faces, looks and the creator's palette.
void RegisterPeople();

/// Gives a player's root the rig "Visual" with its `CharacterVisual`, and the components that dress
/// and shape it: wardrobe, look, body shape and implants.
void AddBodyToPlayer(SceneObject& root);

} // namespace Zolvan
