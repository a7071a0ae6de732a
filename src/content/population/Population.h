#pragma once

#include <string_view>

namespace Zolvan {

struct ScenePlan;

/// Adds the people, animals and transit of a scene of the city, in steps of their own.
void AddPopulation(ScenePlan& plan, std::string_view sceneName);

} // namespace Zolvan
