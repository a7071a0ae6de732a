#pragma once

#include "engine/scene/Component.h"

#include <span>

namespace Zolvan {

/// Calls the components' callbacks and carries out destruction. Internal to engine/scene.
///
/// Callbacks may do anything to the world, so nothing is freed before `FreeDestroyed`, and every
/// list is copied or walked by index.
class Lifecycle {
public:
    static void Added(Component& component);
    static void BeginHold();
    static void EndHold();

    /// Gives the components the callbacks that their flags now call for: all creations come first.
    static void Settle(std::span<Component* const> components);

    static void RunFrame();
    static void RunPhysicsStep();
    static void RunLate();

    static void DestroyLater(SceneObject& object, double gameTime);
    static void DestroyLater(Component& component);
    static void DestroyNow(SceneObject& object);
    static void DestroyNow(Component& component);
    static void DestroyDue();

    /// Only while no callback is running.
    static void FreeDestroyed();

private:
    struct Entry {
        Component* component;
        int order;
    };

    struct CallbackList {
        Component::Callback bit;
        void (Component::*callback)();
        std::vector<Entry> entries;
    };

    static CallbackList& List(Component::Callback bit);
    static void Invoke(CallbackList& list);
    static void Prune(CallbackList& list);
    static void StartEnabled();
    /// Passes focus and pause on to the components from the first call on.
    static void ListenToApplication();
    static void Notify(void (Component::*callback)(bool), bool value);
    static void End(Component& component);
};

} // namespace Zolvan
