#pragma once

#include "engine/scene/Component.h"

#include <boost/describe.hpp>

namespace Zolvan {

enum class RiverVesselKind : uint8_t { Rowboat, Motorboat, Steamer };
BOOST_DESCRIBE_ENUM(RiverVesselKind, Rowboat, Motorboat, Steamer)

/// A vessel that sails an ellipse of its own by the shared clock.
class RiverVessel final : public Component {
public:
    RiverVesselKind kind = RiverVesselKind::Rowboat;
    Vec3 center;            ///< At the water's height.
    Vec2 radii;             ///< Along world x and z.
    float angularSpeed = 0; ///< Radians a second.
    float phase = 0;        ///< Radians.
    Ref<SceneObject> visual;
    /// A rowboat's two oars, or the propellers and paddle wheels of the others.
    std::vector<Ref<SceneObject>> movingParts;

    Pose Sample(double time) const;

private:
    void OnFrame() override;
};

} // namespace Zolvan
