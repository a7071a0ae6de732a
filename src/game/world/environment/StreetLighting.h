#pragma once

#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

#include <array>

namespace Zolvan {

class Light;
class Scene;

/// Lights the street lamps nearest the local player at night, from a small pool of lights, and
/// gives every lamp model a glowing bulb.
class StreetLighting final : public Component {
public:
    static constexpr size_t PoolSize = 8;

    std::shared_ptr<Material> bulbMaterial;

    int AnchorCount() const { return int(anchors.size()); }
    int ActiveLights() const;

    /// Moves the lights to the lamps around a viewer; without one, or by day, they go out.
    void LightAround(std::optional<Vec3> viewer);

private:
    struct Anchor {
        Ref<SceneObject> lamp;
        Vec3 localPoint;
    };

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void Scan(Scene& scene);
    void ScanBelow(SceneObject& object);
    void AddBulb(SceneObject& lamp);

    std::vector<Anchor> anchors;
    std::vector<Ref<SceneObject>> bulbs;
    std::array<Ref<Light>, PoolSize> pool;
    /// Kept between refreshes for its memory.
    std::vector<Vec3> nearest;
    /// Unscaled seconds.
    Cooldown next;
};

} // namespace Zolvan
