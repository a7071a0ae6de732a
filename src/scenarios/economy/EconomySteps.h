#pragma once

#include "engine/core/Ref.h"
#include "scenarios/harness/StepStyles.h"

namespace Zolvan {

/// A trip that closes the HUD and logs three checks under its own name.
inline TravelStyle NamedTravel(double seconds, double settleSeconds, float arrivalRadius)
{
    return {.requestLabel = "{}_REQUEST",
            .readyLabel = "{}",
            .seconds = seconds,
            .settleSeconds = settleSeconds,
            .arrivalLabel = "{}_ARRIVED",
            .arrivalRadius = arrivalRadius,
            .closesHud = true};
}

/// Comes true once the server has given the component another notice than it has now.
template <class Service>
auto NewNotice(const Ref<Service>& service)
{
    return [service, before = service->Notice()] { return service->Notice() != before; };
}

} // namespace Zolvan
