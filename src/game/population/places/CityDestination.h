#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace Zolvan {

/// A named place, which the journal lists.
class CityDestination final : public Component {
public:
    std::string title;
    std::string description;
};

} // namespace Zolvan
