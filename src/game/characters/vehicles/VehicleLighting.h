#pragma once

#include "engine/scene/Component.h"
#include <vector>

namespace Zolvan {

class Light;
class NetworkVehicle;
class Renderer;

/// A vehicle's lamps. All of them glow, but only the two vehicles nearest the local player carry
/// real lights.
class VehicleLighting final : public Component {
public:
    std::vector<Ref<Renderer>> front;
    std::vector<Ref<Renderer>> rear;
    std::vector<Ref<Light>> beams;

    bool HeadlightsOn() const { return headlightsOn; }
    bool BrakeLightsOn() const { return brakeLightsOn; }
    int ActiveBeams() const { return activeBeams; }

private:
    void OnCreated() override;
    void OnDisabled() override { SetBeams(0); }
    void OnFrame() override;

    bool AmongNearest() const;
    void SetBeams(float intensity);

    Ref<NetworkVehicle> vehicle;
    int activeBeams = 0;
    bool headlightsOn = false;
    bool brakeLightsOn = false;
};

} // namespace Zolvan
