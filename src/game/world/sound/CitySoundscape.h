#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/world/sound/FootSurface.h"

#include <array>
#include <memory>

namespace Zolvan {

class AudioClip;
class AudioSource;
class NetworkPlayer;

/// What the owning player hears of the city: footsteps, its hum, the river, engines and rain.
class CitySoundscape final : public Component {
public:
    static constexpr std::string_view VolumeKey = "Zolvan.CityVolume";

    /// Footsteps by `FootSurface`, then the loops of the city, water, an engine and rain.
    std::array<std::shared_ptr<AudioClip>, 8> clips;

    /// The device's setting, which every sound of the city scales by.
    static float Volume();
    /// Loud, quiet, off, and round again.
    static void CycleVolume();

    /// 1 on the river, falling to 0 away from it.
    static float WaterWeight(Vec3 point);
    static FootSurface ResolveSurface(std::string_view colliderName, Vec3 point, bool snow);

    int FootstepsPlayed() const { return footstepsPlayed; }
    /// Of the last footstep.
    FootSurface Surface() const { return surface; }
    float WaterLevel() const { return waterLevel; }
    int SourceCount() const { return int(sources.size()); }

private:
    friend struct TestAccess;

    void OnCreated() override;
    /// After the player has moved, since a stride follows from the frame's way and duration.
    void OnLate() override;
    void OnDisabled() override { Silence(); }
    void OnFocusChanged(bool hasFocus) override;
    void OnPauseChanged(bool paused) override { OnFocusChanged(!paused); }

    void CreateSources();
    void ScanTraffic();
    void FadeLoops(float volume);
    bool OnFoot() const;
    void Walk(float moved, float volume);
    void Silence();

    Ref<NetworkPlayer> player;
    /// Footsteps, then the four loops. Only the owner has them.
    std::vector<Ref<AudioSource>> sources;
    int footstepsPlayed = 0;
    FootSurface surface = FootSurface::Stone;
    float waterLevel = 0;
    Vec3 previous;
    /// Metres since the last footstep.
    float distance = 0;
    /// Unscaled seconds.
    Cooldown nextScan;
    float engineTarget = 0;
    float enginePitch = 1;
    bool focused = true;
};

} // namespace Zolvan
