/*
 * Gives each incident kind its role, work time, reward and respawn time from one compile-time
 * table, looked up by the kind's numeric value.
 */
#pragma once

#include "game/conflict/roles/CityRole.h"

namespace Zolvan {

enum class IncidentKind : uint8_t { Fire, Criminal, Civilian, Patient, Bank };

struct IncidentSpec {
    std::string_view id;
    CityRole role;
    float seconds;  ///< Of the work.
    int64_t reward; ///< Kopeks.
    int respawnSeconds;
    std::string_view actionText;
};

// Rows must keep the order of `IncidentKind`, because `SpecOf` indexes by the enum's value without
// a check: `Patient` is 3 and reads the fourth row.
inline constexpr std::array<IncidentSpec, 5> IncidentSpecs{{
    {"Fire", CityRole::Firefighter, 8, 80'000, 180, "Тушить"},
    {"Criminal", CityRole::Police, 3, 65'000, 120, "Задержать"},
    {"Civilian", CityRole::Bandit, 4, 20'000, 120, "Ограбить"},
    {"Patient", CityRole::Medic, 5, 50'000, 120, "Лечить"},
    {"Bank", CityRole::Bandit, 18, 500'000, 600, "Ограбить кассу"},
}};

constexpr const IncidentSpec& SpecOf(IncidentKind kind)
{
    return IncidentSpecs[static_cast<size_t>(kind)];
}

constexpr std::string_view ToString(IncidentKind kind)
{
    return SpecOf(kind).id;
}

} // namespace Zolvan
