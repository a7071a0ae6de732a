#pragma once

#include "game/population/citizens/AmbientActivity.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace Zolvan {

/// Everything that decides what a figure says.
struct Speaker {
    enum class Courier : uint8_t { None, Terminal, Receiver };
    enum class Incident : uint8_t { None, Criminal, Civilian, Patient, Other };

    std::string_view name; ///< Of the speaker's object.
    std::optional<int32_t> robotKind;
    bool sellsWeapons = false;
    bool sellsClothes = false;
    Courier courier = Courier::None;
    Incident incident = Incident::None;
    bool incidentAvailable = false;
    std::optional<AmbientActivity> activity; ///< Empty without a citizen rig.
    int variant = 0;                         ///< 0 to 2.
};

} // namespace Zolvan
