#pragma once

#include "engine/net/NetworkComponent.h"

#include <vector>

namespace Zolvan {

class CourierPoint;

/// A map's courier points. Its delivery points are handed out in turn, across all players.
class CourierRoute final : public NetworkComponent {
public:
    Ref<CourierPoint> terminal;
    Ref<CourierPoint> pickup;
    std::vector<Ref<CourierPoint>> deliveries;
    /// The terminal hands the parcel over itself, and there is no pickup step.
    bool handoverAtTerminal = false;
    /// Optional: the entrance on the way, facing into the building.
    Ref<SceneObject> entranceWaypoint;

    Ref<CourierPoint> FindDelivery(int pointId) const;
    bool Contains(const CourierPoint& point) const;

    /// Empty off the server.
    Ref<CourierPoint> NextOnServer();

private:
    /// Throws `std::logic_error` for a route that is wired wrongly.
    void OnCreated() override;
    void OnServerStarted() override { next = 0; }

    size_t next = 0;
};

} // namespace Zolvan
