#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class WorldClimate;

/// Turns the hands of a street clock about their z axes. They run clockwise seen from -z.
class CityClockHands final : public Component {
public:
    Ref<SceneObject> hour;
    Ref<SceneObject> minute;

    /// Without a climate it shows Moscow time.
    void Refresh(const Ref<WorldClimate>& climate);

private:
    void OnEnabled() override;
    void OnFrame() override;

    /// Unscaled seconds.
    Cooldown nextUpdate;
};

} // namespace Zolvan
