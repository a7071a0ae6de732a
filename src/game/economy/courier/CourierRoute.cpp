/*
 * Checks a map's courier wiring at creation and then answers lookups on it. FindDelivery turns the
 * id kept in an order back into a point, and NextOnServer picks the destination of a newly issued
 * parcel.
 */
#include "game/economy/courier/CourierRoute.h"

#include "game/economy/courier/CourierPoint.h"

#include <algorithm>
#include <stdexcept>

namespace Zolvan {

void CourierRoute::OnCreated()
{
    const bool starts = terminal && terminal->kind == CourierPointKind::Terminal;
    const bool issues = pickup && (handoverAtTerminal || pickup->kind == CourierPointKind::Pickup);
    if (!starts || !issues || deliveries.empty())
        throw std::logic_error(
            "CourierRoute: требуются терминал, выдача и хотя бы одна точка доставки.");

    for (auto point = deliveries.begin(); point != deliveries.end(); ++point) {
        const auto sameId = [&](const Ref<CourierPoint>& earlier) {
            return earlier->pointId == (*point)->pointId;
        };
        // The null test comes first because sameId reads this point. The earlier points it also
        // reads have passed the same test in previous rounds of the loop.
        if (!*point || (*point)->kind != CourierPointKind::Delivery || (*point)->pointId == 0 ||
            std::any_of(deliveries.begin(), point, sameId))
            throw std::logic_error("CourierRoute: повтор ID или неверная точка.");
    }
}

Ref<CourierPoint> CourierRoute::FindDelivery(int pointId) const
{
    for (const Ref<CourierPoint>& point : deliveries) {
        if (point && point->pointId == pointId)
            return point;
    }
    return nullptr;
}

bool CourierRoute::Contains(const CourierPoint& point) const
{
    // Comparing addresses, not ids, rejects a point of another route that happens to share an id.
    return terminal == &point || pickup == &point || FindDelivery(point.pointId) == &point;
}

Ref<CourierPoint> CourierRoute::NextOnServer()
{
    if (!IsServer())
        return nullptr;
    // With three deliveries the indices run 0, 1, 2, 0.
    return deliveries.at(std::exchange(next, (next + 1) % deliveries.size()));
}

} // namespace Zolvan
