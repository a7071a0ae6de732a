#pragma once

#include <string_view>

namespace Zolvan {

struct ScenePlan;

/// Adds what other content places in a scene of the city: people, vehicles, work and incidents.
void AddPlacements(ScenePlan& plan, std::string_view sceneName);

} // namespace Zolvan
