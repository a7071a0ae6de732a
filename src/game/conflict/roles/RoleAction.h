#pragma once

#include "engine/net/Replicated.h"
#include "game/conflict/roles/NetworkCityRole.h"

namespace Zolvan {

class CityIncident;

/// The timed thing that a role does to an incident or to another player: who may, from where, for
/// how long, and what comes of it.
class RoleAction {
public:
    explicit RoleAction(NetworkCityRole& actor);

    Ref<NetworkObject> Target() const { return target.Value(); }
    int Progress() const { return progress.Value(); }
    bool Eligible(const Ref<NetworkObject>& object) const;
    NetworkObjectTarget Nearest() const;

    // On the server.
    /// Whether somebody is acting on this player.
    bool Claimed() const { return static_cast<bool>(claimedBy); }
    bool ValidTarget(const Ref<NetworkObject>& object) const;
    bool Begin(const Ref<NetworkObject>& object);
    void Cancel();
    void Tick();
    void LogRefusal(NetworkObject& object) const;

private:
    bool EligibleIncident(const CityIncident& incident) const;
    bool EligiblePlayer(const NetworkCityRole& other) const;
    void RaiseAlarm(const CityIncident& incident);
    void Complete(CityIncident& incident);
    void Complete(NetworkCityRole& other);

    NetworkCityRole& actor;
    Replicated<NetworkRef> target;
    Replicated<uint8_t> progress;

    /// An action runs, even if its target has since been destroyed.
    bool running = false;
    double started = 0; ///< Unscaled time.
    float duration = 0;
    /// Whoever is acting on this player.
    Ref<NetworkCityRole> claimedBy;
};

} // namespace Zolvan
