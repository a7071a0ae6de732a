#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// A piece of behaviour or data on a `SceneObject`, made by `SceneObject::Add`.
///
/// A constructor only sets fields: the object is not there yet. Callbacks are private virtuals that
/// a component overrides; one that is not overridden costs nothing after its first call.
class Component : public Tracked {
public:
    virtual ~Component();

    SceneObject& Object() const { return *object; }

    /// The component's own switch. It runs only while its object is active in the hierarchy too.
    bool Enabled() const { return enabled; }
    void SetEnabled(bool on);

    /// Between `OnEnabled` and `OnDisabled`.
    bool ActiveAndEnabled() const { return running; }

    /// Removes this component alone, at the end of the frame.
    void Destroy();
    void DestroyNow();

    /// Another component of the same object; empty when there is none.
    template <class T>
    Ref<T> Get() const
    {
        return object->Get<T>();
    }

    /// Throws when the object has no such component.
    template <class T>
    T& Require() const
    {
        return object->Require<T>();
    }

    const std::string& Name() const { return object->Name(); }
    Vec3 Position() const { return object->Position(); }
    Quat Rotation() const { return object->Rotation(); }

    /// Starts a routine that ends with this component. Disabling does not stop it.
    RoutineHandle Run(Routine routine);
    void StopRoutines();

    /// Counts up in the order of creation.
    uint64_t Serial() const { return serial; }

protected:
    Component() = default;

    /// Asks for `OnMoved` from here on.
    void WatchPose();

private:
    friend class ComponentIndex;
    friend class Lifecycle;
    friend class SceneObject;

    enum Callback : uint8_t { Frame = 1, PhysicsStep = 2, Late = 4 };

    /// Once, when the object is first active, whether or not the component is enabled.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}

    /// Once, before the first frame, physics step or late callback.
    virtual void OnStarted() {}
    virtual void OnFrame() { unused |= Frame; }
    virtual void OnPhysicsStep() { unused |= PhysicsStep; }
    virtual void OnLate() { unused |= Late; }

    /// Late callbacks run in rising order of this constant, then in the order they were enabled.
    virtual int LateOrder() const { return 0; }
    virtual void OnDisabled() {}

    /// Only after `OnCreated`. References to the object and its components still hold during it.
    virtual void OnDestroyed() {}
    virtual void OnFocusChanged(bool /*focused*/) {}
    virtual void OnPauseChanged(bool /*paused*/) {}

    /// The object's world pose has changed since it was last read. Note it and read it later.
    virtual void OnMoved() {}

    /// The object's layer, or its parent or that of an ancestor, has changed.
    virtual void OnLayerChanged() {}
    virtual void OnHierarchyChanged() {}

    SceneObject* object = nullptr;
    Component* previousOfType = nullptr;
    Component* nextOfType = nullptr;
    ComponentType type = nullptr;
    uint64_t serial = 0;
    uint8_t unused = 0;    ///< Callbacks found not to be overridden.
    uint8_t scheduled = 0; ///< Callback lists that hold this component.
    bool enabled = true;
    bool held = false;
    bool created = false;
    bool started = false;
    bool running = false;
    bool dying = false;
    bool watchesPose = false;
    bool ranRoutines = false;
};

} // namespace Zolvan
