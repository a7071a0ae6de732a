#pragma once

#include <string_view>

namespace Zolvan {

/// The scene that the program opens with.
inline constexpr std::string_view StartSceneName = "Start";
/// The spawnable `ObjectTemplate` of a player.
inline constexpr const char* PlayerTemplateName = "Player";

/// The start scene, the player, the medkit pickup and the two small maps.
void RegisterSessionContent();

} // namespace Zolvan
