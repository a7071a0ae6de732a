#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/conflict/incidents/IncidentKind.h"
#include "game/session/interaction/IInteractable.h"
#include "game/session/interaction/IPlayerContextInteractable.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class AmbientCitizen;
class NetworkCityRole;
class WorldText;

/// A fire, a criminal, a passer-by, a patient or the bank's cash desk. It admits one worker, ends
/// and comes back; the timed work itself, and its pay, are the `RoleAction`'s.
class CityIncident final : public NetworkComponent,
                           public IInteractable,
                           public IPlayerContextInteractable {
public:
    IncidentKind kind = IncidentKind::Fire;
    Ref<SceneObject> visual;
    /// Switched on and off by a `CityDispatch`; it never comes back by itself.
    bool eventControlled = false;
    Ref<WorldText> label;
    /// The far end of a criminal's or passer-by's walk, in the world.
    Vec3 patrolEnd;
    Ref<AmbientCitizen> animationRig;

    /// Every enabled incident, as a fresh list. `Objects::Each` allocates nothing.
    static std::vector<Ref<CityIncident>> All();

    bool Available() const;
    /// There is something to see: a fire that is out and a criminal who is caught are gone, while
    /// the robbed, the treated and the bank stay.
    bool OnScene() const;
    Ref<NetworkObject> Worker() const { return worker.Value(); }
    int CooldownSeconds() const { return cooldown.Value(); }
    /// Only a patient can be attended to inside the peace zone.
    bool PeaceSuppressed() const;
    bool AlarmActive() const;
    /// It is a cash desk, neither robbed nor closed after a robbery.
    bool ServesCustomers() const;
    bool NeedsWeapon() const { return kind == IncidentKind::Bank; }
    CityRole RequiredRole() const { return SpecOf(kind).role; }
    float Duration() const { return SpecOf(kind).seconds; }
    int64_t Reward() const { return SpecOf(kind).reward; }

    bool ClaimOnServer(NetworkCityRole& role);
    bool CompleteOnServer(NetworkCityRole& role);
    /// A robbery that is given up closes the bank for a minute.
    void ReleaseOnServer(NetworkCityRole& role);
    bool SetEventOnServer(bool on);

    Vec3 InteractionPosition() const override { return Position() + Vec3::Up; }
    std::string ActionText() const override { return std::string(SpecOf(kind).actionText); }
    bool IsAvailable() const override { return Available(); }
    bool TryInteractOnServer(PlayerInteractor& player) override;
    bool IsAvailableFor(const PlayerInteractor& player) const override;
    std::string ActionTextFor(const PlayerInteractor&) const override { return ActionText(); }

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnServerStarted() override;
    void OnFrame() override;
    void OnAvailableChanged() { StateChanged.Raise(); }

    bool Admits(const NetworkCityRole& role) const;
    bool Disturbed() const;
    void Close(int seconds);
    void CountDown();
    void CheckWorker();
    void Patrol();
    void Burn();

    void Present();
    void PoseRig();
    void RefreshLabel();

    Replicated<bool> available{*this, &CityIncident::OnAvailableChanged, {}, true};
    Replicated<NetworkRef> worker{*this};
    Replicated<int> cooldown{*this, {.interval = 0.5f}};

    double respawnAt = 0; ///< Unscaled time.
    Cooldown burns;
    Vec3 home;
    bool outbound = true;
    Vec3 lastPresentedPosition;
};

} // namespace Zolvan
