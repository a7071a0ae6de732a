#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Mesh;
class SkinRenderer;

/// A severed limb that tumbles away and is gone a few seconds later.
class DetachedLimb final : public Component {
public:
    /// Pieces ever spawned by this process.
    static int Spawned();
    static void Spawn(const SkinRenderer& source, std::shared_ptr<Mesh> mesh, Vec3 impact,
                      int limb);
    /// Up, out to the limb's own side, and along the blow.
    static Vec3 LaunchVelocity(int limb, Vec3 impact, Vec3 right);

private:
    void OnFrame() override;
};

} // namespace Zolvan
