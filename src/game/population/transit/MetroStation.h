#pragma once

#include "engine/core/Quat.h"
#include "engine/core/Ref.h"

#include <string>

namespace Zolvan {

class SceneObject;

struct MetroStation {
    std::string title;
    Vec3 center;   ///< Of the platform; the track runs through it.
    Vec3 entrance; ///< On the street.
    Quat rotation; ///< Forward is along the track.
    Ref<SceneObject> hall;
    Ref<SceneObject> street;

    /// A place to stand, in the platform's frame.
    Vec3 PlatformPoint(float x, float z) const { return center + rotation * Vec3{x, 0.12, z}; }
    Vec3 ExitPortal() const { return PlatformPoint(0, -43); }
};

} // namespace Zolvan
