#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/conflict/combat/AttackReport.h"
#include "game/conflict/combat/CombatRules.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <vector>

namespace Zolvan {

class Arsenal;
class Footing;
class NetworkConnectionUI;
class WeaponVendor;
struct NpcFrame;

/// A player's fighting. The owner asks; the server re-checks everything, strikes, and tells every
/// client. Refusals are silent. The weapon in hand is the `Arsenal`'s, stumbles are the
/// `Footing`'s.
class NetworkCombat final : public NetworkComponent {
public:
    static constexpr uint16_t PistolItemId = WeaponCatalog::PersonalPistol;
    static constexpr int MagazineSize = WeaponCatalog::Get(PistolItemId).Magazine;

    /// To change the weapon in hand, and to buy one.
    RequestPace equipRequests{0.35};
    RequestPace buyRequests{0.4};

    NetworkCombat();
    ~NetworkCombat() override;

    // With bare hands and the personal pistol.
    static int Damage(CombatAction action) { return CombatRules::Reference(action).damage; }
    static float Interval(CombatAction action) { return CombatRules::Reference(action).interval; }
    static float Range(CombatAction action) { return CombatRules::Reference(action).range; }
    static int RequiredBoxing(CombatAction action)
    {
        return CombatRules::Reference(action).requiredBoxing;
    }
    static float OriginHeight(CombatAction action)
    {
        return CombatRules::Reference(action).originHeight;
    }

    // With this player's weapon and skills.
    int EffectiveDamage(CombatAction action) const { return MoveFor(action).damage; }
    float AttackInterval(CombatAction action) const { return MoveFor(action).interval; }
    float EquippedRange(CombatAction action) const { return MoveFor(action).range; }
    bool Knows(CombatAction action) const;
    bool LimbAllows(CombatAction action) const;
    bool InPeaceZone() const;
    /// On the owner's client: nothing stands in the way of fighting.
    bool CanActLocally() const;

    // The weapon in hand.
    uint16_t Equipped() const;
    const WeaponSpec& Weapon() const { return WeaponCatalog::Get(Equipped()); }
    int MagazineCapacity() const { return Weapon().Magazine; }
    bool UsesHeat() const { return Equipped() == PistolItemId; }
    bool HasFirearm() const;
    float Heat() const; ///< 0 to 1.
    bool Overheated() const;
    int Ammo() const;
    bool Reloading() const;
    /// Loaded and cool.
    bool ReadyToFire() const { return HasFirearm() && Ammo() > 0 && !(UsesHeat() && Overheated()); }
    float ReloadDuration() const;

    // What the player has. Only the server and the owner see the backpack.
    bool OwnsPersonalWeapon() const;
    bool HasIssuedWeapon() const;
    bool OwnsWeapon(int id) const;
    bool HasServerAccess() const;
    /// Free to fight, and so to change or buy a weapon.
    bool EquipmentAllowed() const;
    bool CanEquip(int id) const;
    /// A vendor is near; whether the player has the money and the room is another question.
    bool CanBuyWeapon(int id) const;
    Ref<WeaponVendor> NearbyVendor() const;

    // Stumbling. The times and blends are 0 while steady.
    bool Stumbling() const;
    float FallYaw() const;
    float FallElapsed() const;
    float FallRecovery() const;
    float FallBlend() const;

    // The owner's requests; elsewhere they do nothing.
    /// Aims along the camera. False when nothing was sent.
    bool Request(CombatAction action);
    /// Skips every check of the client's.
    void DevelopmentRequest(CombatAction action, Vec3 direction);
    void RequestReload();
    void RequestEquip(uint16_t id);
    void RequestBuyWeapon(uint16_t id);
    void RequestProvoke(int citizenId);

    bool TryAttackOnServer(CombatAction action, Vec3 direction);
    bool BeginReloadOnServer();
    bool EquipOnServer(uint16_t id);
    /// At a vendor. The weapon goes into the backpack; the money comes back when it does not fit.
    bool BuyWeaponOnServer(uint16_t id);
    /// Takes out a newly gained personal pistol, and puts away what may no longer be held.
    void RefreshWeaponOnServer();
    bool StumbleOnServer(Vec3 impulse);
    void ResetBalance();
    /// Shows a training shot at the target of the lane where the player stands.
    void RangeShotOnServer(Vec3 target);

    // For the citizen simulation, which has no network object of its own.
    void SendNpcFrames(const ConnectionPtr& owner, const std::vector<NpcFrame>& frames);
    void BroadcastNpcImpact(Vec3 point, Vec3 force, bool car, bool blood);

    /// Attacks that the server took and refused.
    int Accepted() const { return accepted; }
    int Rejected() const { return rejected; }
    /// Attacks, those of them with blood, and training shots that this client has shown.
    int ReceivedAttacks() const { return receivedAttacks; }
    int BloodHits() const { return bloodHits; }
    int RangeShotsSeen() const { return rangeShotsSeen; }

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnFrame() override;

    CombatRules::Prowess Prowess() const;
    CombatRules::Move MoveFor(CombatAction action) const
    {
        return CombatRules::With(action, Weapon(), Prowess());
    }
    Vec3 Aim(CombatAction action) const;
    bool MayAttack(CombatAction action, Vec3 direction) const;
    bool Attack(CombatAction action, Vec3 direction);

    void HandleProvoke(int citizenId);
    void HandleAttack(CombatAction action, Vec3 direction);
    void ReceiveNpcFrames(const std::vector<NpcFrame>& frames);
    void ShowNpcImpact(Vec3 point, Vec3 force, bool car, bool blood);
    void ShowRangeShot(Vec3 origin, Vec3 target);
    void ShowAttack(const AttackReport& attack);

    std::unique_ptr<Arsenal> arsenal;
    std::unique_ptr<Footing> footing;

    ServerCall<uint16_t> EquipRpc{*this, &NetworkCombat::EquipOnServer};
    ServerCall<uint16_t> BuyWeaponRpc{*this, &NetworkCombat::BuyWeaponOnServer};
    ServerCall<int> ProvokeServerRpc{*this, &NetworkCombat::HandleProvoke};
    TargetCall<std::vector<NpcFrame>> NpcFramesTargetRpc{*this, &NetworkCombat::ReceiveNpcFrames};
    ObserversCall<Vec3, Vec3, bool, bool> NpcImpactObserversRpc{*this,
                                                                &NetworkCombat::ShowNpcImpact};
    ObserversCall<Vec3, Vec3> RangeShotObserversRpc{*this, &NetworkCombat::ShowRangeShot};
    ServerCall<CombatAction, Vec3> AttackServerRpc{*this, &NetworkCombat::HandleAttack};
    ServerCall<> ReloadServerRpc{*this, &NetworkCombat::BeginReloadOnServer};
    ObserversCall<AttackReport> AttackObserversRpc{*this, &NetworkCombat::ShowAttack};

    Ref<NetworkConnectionUI> menu;
    Cooldown attackCalls;
    Cooldown provocations;
    Cooldown localAttacks;
    int accepted = 0;
    int rejected = 0;
    int receivedAttacks = 0;
    int bloodHits = 0;
    int rangeShotsSeen = 0;
};

} // namespace Zolvan
