#pragma once

#include "engine/render/Material.h"

/// The palette that citizens and the character creator share.
namespace Zolvan::Complexions {

/// Six, light to dark.
const MaterialList& Skins();

/// Black, chestnut, dark blond, light and grey.
const MaterialList& HairColors();

} // namespace Zolvan::Complexions
