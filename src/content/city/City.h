#pragma once

namespace Zolvan {

/// The map scene, its chunks and the atlas.
void RegisterCity();

} // namespace Zolvan
