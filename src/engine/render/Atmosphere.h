#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class Light;
class Material;

/// The light and air of the whole world. A plain value: copy it to save it.
struct Atmosphere {
    /// Without one, the brightest enabled directional light serves.
    Ref<Light> sun;
    /// Bends the sun's light as it climbs, as a high latitude does: this, times the sun's height,
    /// is added to the direction towards it. A sun straight overhead would leave all walls unlit.
    Vec3 sunLean;
    /// On "Zolvan/WorldSky". Without one the sky is a clear noon.
    std::shared_ptr<Material> sky;

    /// The light that falls from above, from the sides and from below.
    Color ambientSky{0.66f, 0.73f, 0.81f, 1};
    Color ambientEquator{0.56f, 0.54f, 0.47f, 1};
    Color ambientGround{0.32f, 0.34f, 0.32f, 1};
    float reflectionIntensity = 0.65f;

    /// 0..1: how far the lamps of a room light whatever is near the camera.
    float roomLight = 0;

    /// Linear between the two distances, in metres.
    bool fog = false;
    Color fogColor{0.67f, 0.79f, 0.85f, 1};
    float fogStart = 150;
    float fogEnd = 250;
    /// How far one sees where there is no sky, such as in a tunnel, which ends in the dark. 0 in
    /// the open.
    float sightBelowGround = 0;

    static Atmosphere& Current();
};

} // namespace Zolvan
