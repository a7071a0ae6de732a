#pragma once

#include "engine/core/Color.h"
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
    static constexpr Color HeadlightOn{2.8f, 2.65f, 2.2f};
    static constexpr Color TailLightOn{1, 0, 0};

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
