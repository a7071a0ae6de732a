#pragma once

#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/world/environment/CalendarState.h"
#include "game/world/environment/ClimateState.h"

namespace Zolvan {

class ClimateLighting;
class Light;
class ParticleEmitter;
class WeatherMaterials;

/// Shows the season, the hour and the weather on a client: light, sky, fog, surfaces, rain and
/// snow. It follows the shared clock and the live weather, unless a preview on this device replaces
/// them.
class WorldClimate final : public Component {
public:
    /// Below the bed of the river are only the metro, whose cars and tunnels have no walls that a
    /// ray could find, and the rooms behind the city's doors.
    static constexpr float DeepestOutdoors = -25;

    /// What weather copies of the city's materials are drawn with.
    const Shader* surfaceShader = nullptr;
    std::shared_ptr<Material> skyTemplate;
    Ref<Light> sun;
    /// These match by identity.
    MaterialList leafMaterials;
    MaterialList groundMaterials;
    MaterialList windowMaterials;
    Ref<ParticleEmitter> rain;
    Ref<ParticleEmitter> snow;

    WorldClimate();
    ~WorldClimate() override;

    /// Of the loaded map, if it has one.
    static Ref<WorldClimate> Active();

    /// The state applied last.
    const ClimateState& Current() const { return current; }
    bool Initialized() const { return lighting != nullptr; }
    /// The local player stands under cover.
    bool Sheltered() const { return sheltered; }
    /// The local player is in a room, which a bus shelter or a bridge is not.
    bool Indoors() const { return indoors; }
    int ClimateMaterialCount() const;

    /// Moscow time, by the shared clock where there is one.
    static DateTime LocalDate();
    /// What is shown without a preview.
    static ClimateState AutomaticClimate();
    /// Seconds of the network clock.
    static double SharedTime();
    /// The weekday and the hour, each from its preview while that is active.
    CalendarState Calendar() const;

    bool PreviewActive() const { return preview.has_value(); }
    bool CalendarPreviewActive() const { return previewDay.has_value(); }
    /// Both always answer true.
    bool SetPreview(WorldSeason season, WorldWeather weather, float hour);
    bool SetPreviewDay(int day);
    void ClearPreview();

    /// Lets rain and snow fall around a viewer, unless it stands under cover; a room is lit for it.
    void Surround(Vec3 viewer);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDestroyed() override { Release(); }

    void Initialize();
    void Release();
    void Apply(const ClimateState& state);
    void StopPrecipitation();

    /// These two exist while it is initialized, and put back what they changed when they end.
    std::unique_ptr<ClimateLighting> lighting;
    std::unique_ptr<WeatherMaterials> materials;
    ClimateState current;
    std::optional<ClimateState> preview;
    std::optional<int> previewDay;
    bool sheltered = false;
    bool indoors = false;
    /// Unscaled seconds.
    Cooldown nextApply;
    Cooldown nextProbe;
    Vec3 lastPosition;
};

} // namespace Zolvan
