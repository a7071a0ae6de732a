#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/world/environment/ClimateState.h"

namespace Zolvan {

class UiText;
class WorldClimate;

/// The line of date, time and weather at the top of the screen, and the preview panel on F8. It
/// sits beside `WorldClimate`.
class ClimateHud final : public Component {
public:
    static std::string Caption(const WorldClimate& climate);

private:
    void OnFrame() override;
    void OnDestroyed() override;

    void Build(SceneObject& owner);
    void BuildPanel();
    void Preview();
    void PreviewEvening(int day);

    Ref<WorldClimate> climate;
    Ref<SceneObject> root;
    Ref<SceneObject> panel;
    Ref<UiText> caption;
    /// Unscaled seconds.
    Cooldown next;
    WorldSeason selectedSeason = WorldSeason::Summer;
    WorldWeather selectedWeather = WorldWeather::Sun;
    float hour = 12;
};

} // namespace Zolvan
