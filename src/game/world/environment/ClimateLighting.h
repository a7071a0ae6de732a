#pragma once

#include "engine/core/Quat.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Material.h"
#include "game/world/environment/ClimateState.h"

namespace Zolvan {

class Light;

/// Drives the sun, the sky, the ambient light, the fog and the climate's global shader values for
/// as long as it exists, and puts back what it found when it ends.
class ClimateLighting {
public:
    ClimateLighting(Light& sun, const Material& skyTemplate);
    ClimateLighting(const ClimateLighting&) = delete;
    ClimateLighting& operator=(const ClimateLighting&) = delete;
    ~ClimateLighting();

    /// The angle is in degrees along the sun's path, from 0 at sunrise.
    void Apply(const ClimateState& state, float solarAngle);

private:
    Ref<Light> sun;
    std::shared_ptr<Material> sky;

    Atmosphere savedAir = Atmosphere::Current();
    Color savedSunColor;
    float savedSunIntensity;
    Quat savedSunRotation;
};

} // namespace Zolvan
