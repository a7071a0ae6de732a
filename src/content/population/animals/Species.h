/*
 * Declares the functions that build the beast, duck and pigeon models.
 */
#pragma once

#include "game/population/animals/NaturalAnimalCatalog.h"

namespace Zolvan {

std::vector<NaturalAnimalModel> BeastModels();
NaturalAnimalModel DuckModel();
NaturalAnimalModel PigeonModel();

} // namespace Zolvan
