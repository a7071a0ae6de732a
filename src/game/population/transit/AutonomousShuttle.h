#pragma once

#include "engine/scene/Component.h"

#include <string_view>

namespace Zolvan {

/// Marks a `CityBusVisual` as a driverless shuttle, which runs under a fleet of its own.
class AutonomousShuttle final : public Component {
public:
    int32_t variant = 0; ///< 0 carries passengers, any other cargo.

    std::string_view Title() const
    {
        return variant != 0 ? "Грузовой автопилот «Такт»" : "Беспилотный шаттл «Петля»";
    }
};

} // namespace Zolvan
