#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/living/CityLivingCatalog.h"
#include "game/economy/living/CityLivingRules.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <string>

namespace Zolvan {

/// A player's savings, finished jobs, life goals and zoo shift. Only the owner sees them.
class NetworkCityLiving final : public NetworkComponent {
public:
    static constexpr const auto& GoalNames = CityLivingRules::GoalNames;
    static constexpr const auto& GoalRubles = CityLivingRules::GoalRubles;

    std::shared_ptr<const CityLivingCatalog> catalog;

    /// On the server, after every change of `State`.
    Event<> Changed;

    RequestPace requests{0.6};

    static bool Valid(const CityLivingState& state) { return CityLivingRules::Valid(state); }

    const CityLivingState& State() const { return ledger.Value(); }
    /// 0 without a shift, else the number of the care stand to reach next, from 1.
    int ZooStage() const { return zooStage.Value(); }
    std::string Notice() const;
    int Rank() const { return CityLivingRules::Rank(State().jobs); }
    bool GoalReady(int goal) const;

    /// An index into the catalog's banks; -1 when there are none.
    int NearestBank() const;
    bool AtBank() const;
    bool Near(Vec3 point) const;

    /// `goal` matters for `ClaimGoal` only.
    void Request(LivingAction action, int goal = 0);

    void InitializePersistent(const CityLivingState& saved) { initial = saved; }
    /// Server only.
    void CompletedJob();

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnFrame() override;

    void HandleAction(LivingAction action, int32_t goal);
    bool Available() const;
    CityLivingRules::Achievements Achieved() const;
    void StartZooShift();
    void CareAtZooStand();
    void CarryOut(const Deal<CityLivingState>& deal);
    void Commit(const CityLivingState& next);

    Replicated<CityLivingState> ledger{*this, Readers::Owner};
    Replicated<int32_t> zooStage{*this, Readers::Owner};
    Replicated<std::string> notice{*this, Readers::Owner};

    ServerCall<LivingAction, int32_t> ActionRpc{*this, &NetworkCityLiving::HandleAction};

    CityLivingState initial;
    Cooldown nextCare;
    Cooldown nextWaitCheck;
};

} // namespace Zolvan
