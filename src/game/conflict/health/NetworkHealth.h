#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/conflict/health/HealthSnapshot.h"
#include "game/conflict/health/RecoveryState.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

/// The health and injuries of a player or a training dummy. Every operation "on server" returns
/// false, and changes nothing, when it is refused.
class NetworkHealth final : public NetworkComponent {
public:
    int maximumHealth = 100;
    int initialHealth = 100;
    int reviveHealth = 30;

    /// On every peer, when the health or the recovery state changes.
    Event<> Changed;
    /// On every peer, on passing between alive and unconscious, and once at the start.
    Event<> LifeStateChanged;

    /// Whether this build lets a player heal at will.
    static bool DevelopmentRecoveryAllowed();

    int CurrentHealth() const { return snapshot->Current; }
    int MaximumHealth() const { return snapshot->Maximum; }
    bool IsAlive() const { return CurrentHealth() > 0; }
    PlayerLifeState LifeState() const
    {
        return IsAlive() ? PlayerLifeState::Alive : PlayerLifeState::Unconscious;
    }

    const RecoveryState& Recovery() const { return recovery.Value(); }
    LimbInjury Injuries() const { return recovery->Injuries(); }
    /// The server's clock in Unix seconds, as well as this peer knows it.
    int64_t RecoveryNow() const;
    /// Seconds until the slot's implant has healed.
    int64_t ImplantWait(int slot) const;
    /// Treated limbs still slow the walk until their timer ends.
    float RecoveryWalkMultiplier() const;
    /// Empty when there is nothing to say.
    std::string RecoveryCaption() const;

    /// After the wearer's protection. Any damage costs at least a point.
    int MitigatedDamage(int amount) const;
    /// Refused for the unconscious, the detained and anyone in the peace zone.
    bool ApplyDamageOnServer(int amount);
    /// Damage that may also injure the limb at `point`.
    bool ApplyImpactOnServer(int damage, Vec3 point, InjuryCause cause);
    bool SetOnServer(int value);
    /// The unconscious can only be revived.
    bool HealOnServer(int amount);
    bool ReviveOnServer();
    /// Mends the limbs, and leaves their timer running.
    bool TreatInjuriesOnServer();
    bool StartImplantRecoveryOnServer(int slot);
    bool CareOnServer();

    /// Before the object is spawned.
    void InitializePersistentRecovery(const RecoveryState& stored) { initialRecovery = stored; }
    /// The owner's request for full health.
    void RequestDevelopmentRecovery();

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnClientStarted() override { Publish(); }
    void OnNetworkTick() override;
    void OnNetworkStopped() override { published.reset(); }
    void OnRecoveryChanged() { Changed.Raise(); }
    void Publish();
    void HandleDevelopmentRecovery();

    Replicated<RecoveryState> recovery{*this, &NetworkHealth::OnRecoveryChanged};
    Replicated<HealthSnapshot> snapshot{*this, &NetworkHealth::Publish};
    ServerCall<> DevelopmentRecoveryServerRpc{*this, &NetworkHealth::HandleDevelopmentRecovery};

    RecoveryState initialRecovery;
    std::optional<HealthSnapshot> published;
    Cooldown recoveryTicks;
    Cooldown recoveryRequests;
};

} // namespace Zolvan
