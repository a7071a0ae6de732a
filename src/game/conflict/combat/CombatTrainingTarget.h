#pragma once

#include "engine/net/NetworkComponent.h"

namespace Zolvan {

class NetworkHealth;
class WorldText;

/// A dummy that tips over when it is knocked out, and stands up again.
class CombatTrainingTarget final : public NetworkComponent {
public:
    Ref<SceneObject> visual;
    Ref<WorldText> label;

private:
    void OnCreated() override;
    void OnFrame() override;
    void WakeWhenDue();
    void Refresh();

    Ref<NetworkHealth> health;
    Quat upright;
    std::optional<double> wakeAt; ///< Unscaled time.
};

} // namespace Zolvan
