#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class MetroLine;
class WorldText;

/// Shows one train of three cars.
class MetroTrainVisual final : public Component {
public:
    std::vector<Ref<SceneObject>> cars;
    /// The two leaves of a door follow each other, the rear one first.
    std::vector<Ref<SceneObject>> doors;
    std::vector<Vec3> doorClosed;
    std::vector<Ref<WorldText>> displays;

    /// Metres along the track from the middle car.
    static constexpr float CarOffset(int car) { return 18.0f * static_cast<float>(car - 1); }

    void Present(const MetroLine& line, double time, int number, bool visible);

private:
    std::string destination; ///< What the displays show.
};

} // namespace Zolvan
