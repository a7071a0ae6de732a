/*
 * Turns changes in component flags into callbacks, keeps the lists that run per frame, and
 * destroys in two stages. A new component goes through Settle at once or when the last hold ends.
 * If it is to run it is queued, and the next Invoke starts it and enters it in the callback lists.
 * Destruction ends the components and expires the references; the memory stays until
 * FreeDestroyed, because lists and callers further up the stack may still hold pointers. All this
 * state is static and has no lock, so calls must not overlap between threads.
 */
#include "engine/scene/Lifecycle.h"

#include "engine/core/Application.h"
#include "engine/scene/ComponentIndex.h"
#include "engine/scene/SceneLoader.h"

#include <algorithm>
#include <optional>

namespace Zolvan {
namespace {

// The reference turns empty if the object is destroyed some other way first, and DestroyDue then
// drops the entry.
struct Doomed {
    Ref<SceneObject> object;
    double gameTime;
};

// Holds nest, and only the end of the outermost one settles what has gathered.
int holdDepth = 0;
std::vector<Component*> heldComponents;
std::vector<Ref<Component>> newlyEnabled;
std::vector<Doomed> doomedObjects;
std::vector<Ref<Component>> doomedComponents;
std::vector<SceneObject*> deadObjects;
std::vector<Component*> deadComponents;

} // namespace

void Lifecycle::Added(Component& component)
{
    ListenToApplication();
    component.held = holdDepth > 0;
    if (component.held)
        heldComponents.push_back(&component);
    else
        Settle(std::array{&component});
}

void Lifecycle::BeginHold()
{
    ++holdDepth;
}

void Lifecycle::EndHold()
{
    if (--holdDepth > 0)
        return;
    // Taken out first, because a callback in Settle may open a hold of its own and fill the list
    // again.
    const auto released = std::exchange(heldComponents, {});
    // Cleared for the whole batch before any callback, since Settle passes over what is still
    // held.
    for (Component* component : released)
        component->held = false;
    Settle(released);
}

void Lifecycle::Settle(std::span<Component* const> components)
{
    const auto live = [](const Component& c) {
        return !c.held && !c.dying && c.object->activeInHierarchy;
    };

    // Liveness is asked anew for each component, as an earlier callback may have destroyed or
    // deactivated a later one. The flag is set before the call, so a nested Settle does not create
    // twice.
    for (Component* component : components)
        if (live(*component) && !std::exchange(component->created, true))
            Guarded([component] { component->OnCreated(); });

    for (Component* component : components) {
        const bool shouldRun = live(*component) && component->created && component->enabled;
        // Only a change calls back: false to true gives OnEnabled, true to false OnDisabled, equal
        // values nothing. Switching the flag before the callback keeps a nested Settle from
        // repeating it.
        if (std::exchange(component->running, shouldRun) == shouldRun)
            continue;
        if (shouldRun)
            newlyEnabled.emplace_back(component);
        Guarded([&] { shouldRun ? component->OnEnabled() : component->OnDisabled(); });
    }
}

Lifecycle::CallbackList& Lifecycle::List(Component::Callback bit)
{
    // The order must match the bit positions, since the number of trailing zeros is the index: a
    // bit of value 4 picks the third list.
    static CallbackList lists[] = {{Component::Frame, &Component::OnFrame},
                                   {Component::PhysicsStep, &Component::OnPhysicsStep},
                                   {Component::Late, &Component::OnLate}};
    return lists[std::countr_zero(unsigned(bit))];
}

void Lifecycle::StartEnabled()
{
    // The size is read on every round, so components that OnStarted enables are appended and
    // started in this same pass.
    for (size_t i = 0; i < newlyEnabled.size(); ++i) {
        Component* component = newlyEnabled[i].Get();
        if (!component || !component->running)
            continue;
        if (!std::exchange(component->started, true))
            Guarded([component] { component->OnStarted(); });

        for (const auto bit : {Component::Frame, Component::PhysicsStep, Component::Late}) {
            // A bit is still scheduled when a component was disabled and enabled again before a
            // Prune. Without this check it would be listed, and called, twice.
            if ((component->unused | component->scheduled) & bit)
                continue;
            component->scheduled |= bit;
            const int order = bit == Component::Late ? component->LateOrder() : 0;
            auto& entries = List(bit).entries;
            // Keeps the list sorted, with equal orders in order of arrival: into 0, 0, 5 a new 0
            // goes third.
            entries.insert(std::ranges::upper_bound(entries, order, {}, &Entry::order),
                           {component, order});
        }
    }
    newlyEnabled.clear();
}

void Lifecycle::Invoke(CallbackList& list)
{
    StartEnabled();
    // What is left of a scene that goes piece by piece would miss the pieces that have gone.
    const Scene* dismantled = SceneLoader::Instance().Dismantled();
    // Entries are added only by StartEnabled and removed only by Prune, so callbacks may enable or
    // destroy components during this walk, but must not start another run or free. Running is
    // asked per entry because an earlier callback may have ended a later component.
    for (const Entry& entry : list.entries)
        if (entry.component->running &&
            (!dismantled || &entry.component->object->GetScene() != dismantled))
            Guarded([&] { (entry.component->*list.callback)(); });
    Prune(list);
}

void Lifecycle::Prune(CallbackList& list)
{
    // The scheduled bit goes together with the entry; if it stayed, StartEnabled would never list
    // the component again.
    std::erase_if(list.entries, [&list](const Entry& entry) {
        const bool idle = !entry.component->running || entry.component->unused & list.bit;
        if (idle)
            entry.component->scheduled &= ~list.bit;
        return idle;
    });
}

void Lifecycle::RunFrame()
{
    Invoke(List(Component::Frame));
}

void Lifecycle::RunPhysicsStep()
{
    Invoke(List(Component::PhysicsStep));
}

void Lifecycle::RunLate()
{
    Invoke(List(Component::Late));
}

void Lifecycle::Notify(void (Component::*callback)(bool), bool value)
{
    for (Component* component :
         ComponentIndex::All(ComponentQuery::For<Component>(), Inactive::Skip))
        if (component->created && !component->dying)
            Guarded([&] { (component->*callback)(value); });
}

void Lifecycle::ListenToApplication()
{
    static std::optional<Tracked> listener;
    if (listener)
        return;
    listener.emplace();
    Application::FocusChanged().Subscribe(
        *listener, [](bool focused) { Notify(&Component::OnFocusChanged, focused); });
    Application::PauseChanged().Subscribe(
        *listener, [](bool paused) { Notify(&Component::OnPauseChanged, paused); });
}

void Lifecycle::DestroyLater(SceneObject& object, double gameTime)
{
    doomedObjects.push_back({object, gameTime});
}

void Lifecycle::DestroyLater(Component& component)
{
    doomedComponents.emplace_back(component);
}

void Lifecycle::End(Component& component)
{
    // Marked first, so that Settle sees the component as no longer live and a running one gets
    // OnDisabled before OnDestroyed. The mark also stops a callback from ending it a second time.
    if (std::exchange(component.dying, true))
        return;
    Settle(std::array{&component});
    if (component.created)
        Guarded([&] { component.OnDestroyed(); });
    component.StopRoutines();
}

void Lifecycle::DestroyNow(SceneObject& object)
{
    if (std::exchange(object.dying, true))
        return;
    object.RefreshActive();

    // The callbacks may add to the subtree. That ends too: what is new without ever having been
    // created, and what was moved there like the rest.
    std::vector<Component*> components;
    // Repeats until a pass finds nothing: if one of three components adds a fourth while ending,
    // the second pass ends the fourth and the third pass is empty.
    do {
        components.clear();
        object.Visit([&components](SceneObject& member) {
            member.dying = true;
            std::ranges::copy_if(member.components, std::back_inserter(components),
                                 [](const Component* component) { return !component->dying; });
        });
        for (Component* component : components)
            End(*component);
    } while (!components.empty());

    // Expires only after the last callback, so that members of the subtree can still reach one
    // another while they end.
    object.Visit([](SceneObject& member) {
        member.Expire();
        for (Component* component : member.components)
            component->Expire();
    });
    object.Unlink();
    deadObjects.push_back(&object);
}

void Lifecycle::DestroyNow(Component& component)
{
    if (component.dying)
        return;
    End(component);
    component.Expire();
    // Off the object's list, so that destroying the object later does not visit it again.
    std::erase(component.object->components, &component);
    deadComponents.push_back(&component);
}

void Lifecycle::DestroyDue()
{
    for (size_t i = 0; i < doomedComponents.size(); ++i)
        if (Component* component = doomedComponents[i].Get())
            DestroyNow(*component);
    doomedComponents.clear();

    // Objects whose time is ahead stay listed: one due at 12.0 survives a call at 11.9 and goes at
    // the first call from 12.0 on. DestroyNow expires the object, which empties the reference that
    // the clean-up below tests.
    for (size_t i = 0; i < doomedObjects.size(); ++i)
        if (doomedObjects[i].object && doomedObjects[i].gameTime <= Clock::Game())
            DestroyNow(*doomedObjects[i].object);
    std::erase_if(doomedObjects, [](const Doomed& doomed) { return !doomed.object; });
}

void Lifecycle::FreeDestroyed()
{
    // Destructors may destroy more, hence the loop. Each round prunes before it deletes, so that
    // the callback lists let go of components that have stopped running while their memory is
    // still there.
    while (!deadObjects.empty() || !deadComponents.empty()) {
        for (const auto bit : {Component::Frame, Component::PhysicsStep, Component::Late})
            Prune(List(bit));
        const auto objects = std::exchange(deadObjects, {});
        for (const Component* component : std::exchange(deadComponents, {}))
            delete component;
        for (const SceneObject* object : objects)
            delete object;
    }
}

} // namespace Zolvan
