#pragma once

namespace Zolvan {

class Scene;

/// A walled yard with one of everything that a player can walk on, bump into or use.
void BuildStarterRoom(Scene& scene);

/// A bare square under the city's camera, with none of the city to load.
void BuildLegacyMap(Scene& scene);

} // namespace Zolvan
