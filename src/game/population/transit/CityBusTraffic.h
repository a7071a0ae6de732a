#pragma once

#include "engine/scene/Component.h"
#include "game/population/Audience.h"
#include "game/population/transit/BusTimetable.h"

namespace Zolvan {

class CityBusVisual;
class NetworkPlayer;

/// A fleet spread evenly over one timetable. Nothing about it is sent: every process works out the
/// same poses from the shared clock. The authored fields are read once, at the first query.
class CityBusTraffic final : public Component {
public:
    static constexpr int FleetSize = 9;

    std::vector<Vec3> route;
    std::vector<int32_t> stopIndices;
    std::vector<Ref<CityBusVisual>> buses;
    float cruiseSpeed = 7;
    float acceleration = 1.4f;
    float dwellSeconds = 9;

    /// The fleet that players ride. A fleet of shuttles never is.
    static Ref<CityBusTraffic> Active();
    static double SharedTime();
    static bool BoardingOpen(const BusPose& pose)
    {
        return pose.speed < 0.01f && pose.doors > 0.9f;
    }

    float Length() const { return Timetable().Length(); }
    float CycleSeconds() const { return Timetable().CycleSeconds(); }
    Vec3 Point(float distance) const { return Timetable().Point(distance); }

    /// `number` counts from 1; empty when the fleet has no such bus.
    Ref<CityBusVisual> GetBus(int number) const;
    /// `bus` counts from 0.
    BusPose Evaluate(double time, int bus) const;
    void Present(double time, const Audience::Viewer& viewer) const;

    /// A free place beside the stopped bus for a rider who leaves.
    static std::optional<Vec3> TryExit(const NetworkPlayer& passenger, const BusPose& pose);

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    const BusTimetable& Timetable() const;

    mutable std::optional<BusTimetable> timetable;
};

} // namespace Zolvan
