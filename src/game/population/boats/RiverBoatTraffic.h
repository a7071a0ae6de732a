#pragma once

#include "engine/scene/Component.h"
#include "game/population/Audience.h"

namespace Zolvan {

/// The pleasure boats, a quarter of a lap apart on one ellipse of the river.
class RiverBoatTraffic final : public Component {
public:
    static constexpr float WaterHeight = -15.9f;
    static constexpr double AngularSpeed = 0.018; ///< Radians a second.

    std::vector<Ref<SceneObject>> boats;
    /// The model under each boat, which rocks.
    std::vector<Ref<SceneObject>> visuals;

    static double SharedTime();
    static Vec3 Position(double time, int index);
    static Quat Heading(double time, int index);

    void Present(double time, const Audience::Viewer& viewer) const;

private:
    void OnFrame() override;
};

} // namespace Zolvan
