#pragma once

#include <cstdint>
#include <string_view>

namespace Zolvan {

/// The last three are the boxing combinations. A peer may send any byte: see `IsKnownAction`.
enum class CombatAction : uint8_t { Punch, Kick, Shoot, Jab, Hook, Uppercut };

constexpr bool IsKnownAction(CombatAction action)
{
    return action <= CombatAction::Uppercut;
}

constexpr bool IsCombination(CombatAction action)
{
    return action >= CombatAction::Jab && IsKnownAction(action);
}

constexpr std::string_view ToString(CombatAction action)
{
    constexpr std::string_view Names[] = {"Punch", "Kick", "Shoot", "Jab", "Hook", "Uppercut"};
    return IsKnownAction(action) ? Names[static_cast<size_t>(action)] : "";
}

} // namespace Zolvan
