#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class NetworkProgression;

/// Swings a gym's punching bag while somebody trains at it.
class BoxingBagMotion final : public Component {
private:
    void OnCreated() override;
    void OnFrame() override;

    Quat rest;
    Vec3 position;
    Ref<NetworkProgression> trainee;
    double nextSearch = 0;
};

} // namespace Zolvan
