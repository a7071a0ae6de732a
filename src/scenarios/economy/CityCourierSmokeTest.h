#pragma once

#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

/// What the tests of the city's courier route share. A host plays the road and waits. A client then
/// plays it, reconnects to see what was saved, and leaves.
class CityCourierSmokeTest : public SmokeTest {
protected:
    /// Steps aside, logs the ready marker, and returns the client's player once it has joined.
    Task<Ref<NetworkPlayer>> AwaitClient();
    /// Stays until the client has left, come back and left again.
    Routine OutstayClient();

    /// A phone or a picture run holds the view, so that the runner can take its own picture.
    bool HoldsPictures() const { return mode == "android" || mode == "capture"; }

    NetworkCourierJob& Job() const { return Own<NetworkCourierJob>(); }
    CourierRoute& Route() const { return *Job().Route(); }
    /// Empty without an order.
    Ref<CourierPoint> Address() const { return Route().FindDelivery(Job().DestinationId()); }
    PlayerInteractor& Interactor() const { return *player->interactor; }
};

} // namespace Zolvan
