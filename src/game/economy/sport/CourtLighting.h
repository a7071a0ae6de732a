#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

#include <vector>

namespace Zolvan {

class Light;

/// Lights a football court's lamps at night while the local player is on or beside it.
class CourtLighting final : public Component {
private:
    void OnCreated() override;
    void OnFrame() override;

    std::vector<Ref<Light>> lamps;
    Cooldown evaluation;
};

} // namespace Zolvan
