#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/shared/Cooldown.h"
#include "game/world/environment/Forecast.h"

namespace Zolvan {

/// Carries the server's wall clock and the city's live weather to every client. Only the server
/// talks to the forecast service; `Forecast` has the rules.
class RealWorldWeather final : public NetworkComponent {
public:
    /// Of the loaded map, if it has one.
    static Ref<RealWorldWeather> Active();
    /// `UtcNow` of the active one, or else the device's time.
    static double SharedUtcNow();

    static constexpr auto TryParse = Forecast::TryParse;
    static constexpr auto Season = Forecast::Season;

    const RealWeatherSnapshot& Snapshot() const { return snapshot.Value(); }
    /// The server's clock has arrived.
    bool ClockReady() const;
    /// Unix seconds by the server's clock, or by the device's until `ClockReady`.
    double UtcNow() const;
    /// Moscow time.
    DateTime LocalNow() const;

    bool HasLastWeather() const { return Snapshot().available; }
    bool Fresh() const;
    std::string_view Description() const;
    ClimateState Climate() const;
    float SolarAngle(float hour) const;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnServerStarted() override;
    void OnServerStopped() override { polling.Stop(); }

    void ReadCache();
    void Publish();
    void Accept(const RealWeatherSnapshot& weather);
    Routine Poll();

    Replicated<RealWeatherSnapshot> snapshot{*this};
    /// The server's working copy.
    RealWeatherSnapshot latest;
    /// Unscaled seconds.
    Cooldown nextClock;
    RoutineHandle polling;
};

} // namespace Zolvan
