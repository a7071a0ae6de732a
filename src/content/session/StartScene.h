#pragma once

namespace Zolvan {

class Scene;

/// The network manager and the connection screen. It has no camera and no listener.
void BuildStartScene(Scene& scene);

} // namespace Zolvan
