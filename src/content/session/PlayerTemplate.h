#pragma once

namespace Zolvan {

class SceneObject;

/// Everything a player's object carries. Its origin is at the feet.
void BuildPlayer(SceneObject& root);

} // namespace Zolvan
