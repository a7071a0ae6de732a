#pragma once

#include "engine/scene/Component.h"
#include "game/population/Audience.h"
#include "game/population/transit/MetroStation.h"
#include "game/population/transit/MetroTimetable.h"

namespace Zolvan {

class MetroTrainVisual;
class NetworkPlayer;

/// The city's metro. Like the buses it is worked out from the shared clock on every process.
/// Trains count from 0. The stations are read once, at the first query.
class MetroLine final : public Component {
public:
    static constexpr int Capacity = 18;

    std::vector<MetroStation> stations;
    std::vector<Ref<MetroTrainVisual>> trains;
    std::vector<Ref<SceneObject>> tunnels;

    static Ref<MetroLine> Active();
    static double SharedTime();

    const MetroTimetable& Timetable() const;
    float Cycle() const { return Timetable().Cycle(); }
    float Length() const { return Timetable().Length(); }

    MetroPose Evaluate(double time, int train, float carOffset = 0) const
    {
        return Timetable().Evaluate(time, train, carOffset);
    }
    MetroArrival Arrival(double time, int station, int train) const
    {
        return Timetable().Arrival(time, station, train);
    }

    /// The middle car's door on the platform's side.
    static Vec3 DoorPoint(const MetroPose& pose, int train);
    /// Where a rider's root goes and which way it faces.
    Pose SeatPoint(double time, int train, int seat) const;
    /// A free place on the platform for a rider who leaves.
    std::optional<Vec3> TryExit(const NetworkPlayer& passenger, const MetroPose& pose,
                                int train) const;

    void Present(double time, const Audience::Viewer& viewer) const;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    mutable std::optional<MetroTimetable> timetable;
};

} // namespace Zolvan
