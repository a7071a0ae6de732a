#pragma once

#include "game/economy/inventory/ItemCatalog.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/living/CityLivingCatalog.h"

#include <memory>

namespace Zolvan {

/// Each is built once and is the same object from then on. Any thread may ask.
const std::shared_ptr<const ItemCatalog>& Items();
const std::shared_ptr<const CityVenueCatalog>& CityVenues();
const std::shared_ptr<const CityLivingCatalog>& CityLivingPlaces();

} // namespace Zolvan
