/*
 * Passes a component's switches, destruction and routines on to the systems that carry them out,
 * with flags that spare needless calls.
 */
#include "engine/scene/Component.h"

#include "engine/scene/ComponentIndex.h"
#include "engine/scene/Lifecycle.h"

namespace Zolvan {

Component::~Component()
{
    // No type means that it never entered the index.
    if (type)
        ComponentIndex::Remove(*this);
}

void Component::SetEnabled(bool on)
{
    // Acts on a real change only; before there is an object, the value is just stored.
    if (std::exchange(enabled, on) != on && object)
        Lifecycle::Settle(std::array{this});
}

void Component::Destroy()
{
    Lifecycle::DestroyLater(*this);
}

void Component::DestroyNow()
{
    Lifecycle::DestroyNow(*this);
}

RoutineHandle Component::Run(Routine routine)
{
    ranRoutines = true;
    return Routines::Run(*this, std::move(routine));
}

void Component::StopRoutines()
{
    if (ranRoutines)
        Routines::StopAll(*this);
}

void Component::WatchPose()
{
    watchesPose = true;
    if (!object)
        return;
    object->poseWatched = true;
    object->LocalToWorld(); // Only a pose that has been read can change.
}

const Lifeline& ComponentQuery::LifeOf(const Component& component)
{
    return component.Life();
}

} // namespace Zolvan
