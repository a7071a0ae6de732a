#pragma once

#include "engine/net/Replicated.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class NetworkCityRole;
class SceneObject;

/// A soldier's paid order: a round of the North Base's three checkpoints, or a supply run by truck
/// to the South Base. Orders are not saved.
class ArmyDuty {
public:
    explicit ArmyDuty(NetworkCityRole& soldier);

    int Order() const { return order.Value(); }
    int Step() const { return step.Value(); }
    int Progress() const { return progress.Value(); }
    Vec3 Target() const;
    std::string Summary() const;
    bool Free() const;

    // On the server.
    bool Request(int request);
    void Tick();
    void Cancel();
    void Complete(int64_t reward);

private:
    bool Take(int newOrder);
    bool HandIn();
    bool Distracted() const;
    void TickPatrol();
    void TickDelivery();

    NetworkCityRole& soldier;
    Replicated<int> order;
    Replicated<int> step;
    Replicated<int> progress;

    // Unscaled times.
    double started = 0;
    Cooldown nextOrder;
    std::optional<double> standingSince;

    Ref<SceneObject> truck;
    Vec3 lastTruckPosition;
    float metresDriven = 0;
};

} // namespace Zolvan
