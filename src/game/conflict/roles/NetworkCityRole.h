#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/conflict/justice/JusticeState.h"
#include "game/conflict/roles/CityRole.h"
#include "game/shared/Cooldown.h"

#include <memory>

namespace Zolvan {

class ArmyDuty;
class BankLoot;
class CriminalCase;
class RoleAction;

/// Something a role can act on, and how far away it is.
struct NetworkObjectTarget {
    Ref<NetworkObject> Object;
    float Distance = Math::Infinity;
};

/// A player's part in the city's life. It is the face of four parts, which it ticks on the server:
/// `RoleAction`, `BankLoot`, `CriminalCase` and `ArmyDuty`. Every peer sees all of their state.
class NetworkCityRole final : public NetworkComponent {
public:
    /// What `RequestArmy` takes. The two in the middle are also the values of `ArmyOrder`.
    enum ArmyRequest : int { CancelOrder, Patrol, Delivery, HandIn };

    /// On the server, when the saved case has changed.
    Event<> Changed;

    NetworkCityRole();
    ~NetworkCityRole() override;

    // The role
    static std::string_view Name(CityRole role) { return SpecOf(role).name; }
    static std::string_view Verb(CityRole role) { return SpecOf(role).verb; }

    CityRole Role() const { return role.Value(); }
    /// Spawned, conscious, free and on foot.
    bool CanAct() const;
    bool CanFight() const;
    /// Only a medic may reach into or across the peace zone.
    bool PeaceAllows(Vec3 target) const;
    /// On the owner's client: the server's last word.
    const std::string& Notice() const { return notice; }
    bool HasRecentNotice() const { return Clock::Unscaled() < noticeUntil; }

    bool SelectOnServer(CityRole next);
    /// From the server to the owner.
    void Tell(const std::string& text);
    /// Before the player is spawned.
    void InitializeIdentity(const std::string& characterId);

    // Actions
    Ref<NetworkObject> Target() const;
    bool Busy() const { return static_cast<bool>(Target()); }
    /// Percent.
    int Progress() const;
    /// Whether this role has business with the object, however far away it is.
    bool Eligible(const Ref<NetworkObject>& object) const;
    NetworkObjectTarget Nearest() const;
    /// On the server: eligible, unclaimed, in reach and in sight.
    bool ValidTarget(const Ref<NetworkObject>& object) const;
    bool BeginOnServer(const Ref<NetworkObject>& object);
    void CancelOnServer();

    // Bank loot
    int64_t RobberyLoot() const;
    bool CarryingLoot() const { return RobberyLoot() > 0; }
    int EscapeSeconds() const;
    /// Metres still to go.
    float EscapeDistance() const;
    std::string EscapeText() const;
    void ResolveLootOnServer();
    void DropLootOnServer();

    // The case
    const JusticeState& State() const;
    int WantedSeconds() const;
    int CustodySeconds() const;
    bool Detained() const { return CustodySeconds() > 0; }
    /// By an officer, or by giving up.
    bool CanBeArrested() const;
    bool InPrison() const { return Detained() && State().detainedUntil > 0; }
    bool DefensePending() const
    {
        return Detained() && State().reviewAt > 0 && !State().defenseUsed;
    }
    std::string CaseSummary() const;

    /// Before the player is spawned. An invalid record counts as none.
    void InitializePersistent(const JusticeState& stored);
    bool RecordOffenceOnServer(GameOffence offence);
    /// For the goods of a crime contract, picked up at that Unix time.
    bool RecordContractOffence(int64_t pickedAt);
    void RaiseWantedOnServer(int seconds);
    /// Arrests this player.
    bool ArrestOnServer();
    bool RequestDefenseOnServer();
    /// An empty lawyer is the duty lawyer.
    bool ReviewDefenseOnServer(const Ref<NetworkCityRole>& lawyer);
    void ReleaseFromPrison();
    /// Writes the running timers into the record.
    void SaveJusticeTimers();
    void Remember() { SaveJusticeTimers(); }
    /// On the server: puts the player there, and has the owner stream the place in.
    void TransferCivic(Vec3 point);

    // Army duty
    int ArmyOrder() const;
    int ArmyStep() const;
    /// Percent of the stand at the current checkpoint.
    int ArmyProgress() const;
    Vec3 ArmyTarget() const;
    std::string ArmySummary() const;
    bool FreeForDuty() const;
    bool ArmyOnServer(int order);
    void CancelArmy();
    void CompleteDuty(int64_t reward);

    // The owner's requests; elsewhere they do nothing.
    void RequestRole(CityRole next);
    void RequestAction(const Ref<NetworkObject>& object);
    void RequestCancel();
    void RequestArmy(int order);
    void RequestSurrender();
    void RequestDefense();

private:
    friend class BankLoot;
    friend class CriminalCase;
    friend class RoleAction;
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnServerStopped() override;
    void OnClientStarted() override { OnCustodyChanged(); }
    void OnClientStopped() override;
    void OnFrame() override;
    void OnCustodyChanged();

    bool PassesGate();
    void HandleRole(CityRole next);
    void HandleAction(const NetworkRef& object);
    void HandleCancel();
    void HandleArmy(int order);
    void HandleSurrender();
    void HandleDefense();
    void ShowNotice(std::string text);
    void FollowTransfer(Vec3 point) { Run(LoadCivic(point)); }
    Routine LoadCivic(Vec3 point);

    Replicated<CityRole> role{*this};
    std::unique_ptr<RoleAction> action;
    std::unique_ptr<BankLoot> loot;
    std::unique_ptr<CriminalCase> justice;
    std::unique_ptr<ArmyDuty> army;

    ServerCall<CityRole> RoleServerRpc{*this, &NetworkCityRole::HandleRole};
    ServerCall<NetworkRef> ActionServerRpc{*this, &NetworkCityRole::HandleAction};
    ServerCall<> CancelServerRpc{*this, &NetworkCityRole::HandleCancel};
    TargetCall<std::string> NoticeTargetRpc{*this, &NetworkCityRole::ShowNotice};
    ServerCall<int> ArmyRpc{*this, &NetworkCityRole::HandleArmy};
    ServerCall<> SurrenderRpc{*this, &NetworkCityRole::HandleSurrender};
    ServerCall<> DefenseRpc{*this, &NetworkCityRole::HandleDefense};
    TargetCall<Vec3> TransferCivicTargetRpc{*this, &NetworkCityRole::FollowTransfer};

    std::string notice = "Выберите роль и найдите вызов";
    double noticeUntil = 0;
    Cooldown requests;
    Cooldown roleChanges;
    Cooldown ticks;
};

} // namespace Zolvan
