#pragma once

namespace Zolvan {

class SceneObject;

/// The four sport courts west of the south quarter. They are networked, so they go in the map
/// scene.
void AddSportCourts(SceneObject& map);

} // namespace Zolvan
