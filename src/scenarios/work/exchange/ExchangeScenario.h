#pragma once

#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "scenarios/work/WorkSmokeTest.h"

namespace Zolvan {

/// The steps of those who post, take and deliver contracts.
///
/// The server drops a request that comes too soon after another, unseen by the client. So each is
/// repeated until its effect, or the notice of its refusal, shows.
class ExchangeScenario : public WorkSmokeTest {
protected:
    using Request = std::function<void()>;

    // How the server words its refusals.
    static constexpr const char* NeedsRole = "Нужна роль бандита";
    static constexpr const char* NeedsCar = "нужен автомобиль";
    static constexpr const char* NothingToClaim = "Нет доступных выплат";
    static constexpr const char* NotConfirmed = "Не подтверждено";

    Request Ask(std::string action, std::string id = {}, int job = 0) const;
    Request AskForCityContract(int job) const { return Ask("npc", {}, job); }

    /// A check that the request has its effect, and that the exchange is then ready for the next.
    Routine Granted(Request request, Condition effect, std::string label);
    /// Waits for a notice that contains `reason`, and for at least that many seconds.
    Routine Refused(Request request, std::string reason, double seconds = 0.8);
    /// Claims the credits until the wallet holds that many kopeks.
    Routine Claim(int64_t balance, std::string label);

    Routine PickUp(int job, std::string label);
    /// From the warehouse along the street to the coffee point.
    Routine WalkDelivery();
    Routine UntilDelivered(std::string label, double seconds);

    /// Pictures the work board, after checking its buttons.
    Routine BoardShot(std::string name);
    UiButton& WorkButton(std::string_view name) const { return ShownButton(hud->WorkView(), name); }

    const WorkBoard& Board() const { return Business().Board(); }
    const WorkContract& Contract() const { return Board().active; }
    bool HasContract() const { return Business().ContractActive(); }
    bool Holds(int job) const { return HasContract() && Contract().job == job; }
    bool ExchangeIdle() const { return Business().WorkReady() && !Business().WorkBusy(); }
};

} // namespace Zolvan
