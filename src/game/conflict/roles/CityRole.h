#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Zolvan {

/// Not saved: every session begins as a citizen.
enum class CityRole : uint8_t { Citizen, Firefighter, Police, Bandit, Medic, Army, Lawyer };

struct CityRoleSpec {
    std::string_view id;
    std::string_view name;
    std::string_view verb;
    float reach;         ///< Metres to a target.
    float playerSeconds; ///< The length of its action on another player.
};

inline constexpr std::array<CityRoleSpec, 7> CityRoles{{
    {"Citizen", "Житель", "Выберите роль", 2.8f, 3},
    {"Firefighter", "МЧС", "Тушить", 4, 3},
    {"Police", "Полиция", "Задержать", 2.8f, 3},
    {"Bandit", "Бандит", "Ограбить", 2.8f, 3},
    {"Medic", "Врач", "Лечить", 2.8f, 5},
    {"Army", "Армия", "Выберите роль", 2.8f, 3},
    {"Lawyer", "Адвокат", "Защита", 4, 10},
}};

constexpr bool IsKnownRole(CityRole role)
{
    return static_cast<size_t>(role) < CityRoles.size();
}

/// A citizen's for a value that is no role.
constexpr const CityRoleSpec& SpecOf(CityRole role)
{
    return CityRoles[IsKnownRole(role) ? static_cast<size_t>(role) : 0];
}

constexpr std::string_view ToString(CityRole role)
{
    return SpecOf(role).id;
}

} // namespace Zolvan
