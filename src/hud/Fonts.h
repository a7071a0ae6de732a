#pragma once

namespace Zolvan {

class SceneObject;

/// Gives the start scene the one component that sets the lettering of every interface.
void AddHudFontRefresh(SceneObject& object);

} // namespace Zolvan
