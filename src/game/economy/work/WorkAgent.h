#pragma once

#include "engine/scene/Routine.h"
#include "game/economy/Odometer.h"
#include "game/economy/work/WorkDeals.h"
#include "game/shared/Cooldown.h"

#include <optional>
#include <string>

namespace Zolvan {

class BackendSettings;
class NetworkBusiness;
class VehicleSeat;

/// Acts for one player at the work exchange, on the server: polls their board, relays their
/// requests, and confirms a pickup or a delivery once it has seen them make it.
class WorkAgent {
public:
    WorkAgent(NetworkBusiness& business, std::string identity, Ref<BackendSettings> settings);

    const std::string& Identity() const { return identity; }
    float Travelled() const { return odometer.Metres(); }
    bool TakingContract() const { return routineTake.Running(); }

    void Tick();
    void Handle(const std::string& action, const std::string& id, int job, int64_t amount);
    void MutationSaved();

private:
    /// The wait at a goal before it is confirmed.
    struct Hold {
        std::string order;
        std::string status;
        double since;
    };

    void Take(const std::string& action, std::string order, int job);
    void CarryOut(const Deal<WorkChange>& deal);

    /// Keeps other requests out while one is carried out.
    void Occupy();
    Routine Poll();
    Routine Act(std::string action, std::string order, int job);

    void RecordRaid(const WorkContract& work);
    void Measure(const WorkContract& work);
    void WatchGoal(const WorkContract& work);

    NetworkBusiness& business;
    std::string identity;
    Ref<BackendSettings> settings;
    Cooldown nextPoll;
    RoutineHandle routinePoll; ///< One that follows no request, and so keeps none out.
    RoutineHandle routineTake;

    std::optional<Hold> hold;
    Odometer odometer;
    std::string measuredOrder;
    Ref<VehicleSeat> measuredSeat;
};

} // namespace Zolvan
