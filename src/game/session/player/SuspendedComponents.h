#pragma once

#include "engine/scene/Component.h"

#include <utility>
#include <vector>

namespace Zolvan {

/// Switches components off for a while, and later puts each back as it was.
class SuspendedComponents {
public:
    /// Every `T` on the object or below it, active or not.
    template <class T>
    void Suspend(SceneObject& root)
    {
        for (const Ref<T>& component : root.GetAllInChildren<T>(Inactive::Include)) {
            states.emplace_back(component, component->Enabled());
            component->SetEnabled(false);
        }
    }

    void Restore()
    {
        for (const auto& [component, enabled] : std::exchange(states, {})) {
            if (component)
                component->SetEnabled(enabled);
        }
    }

private:
    std::vector<std::pair<Ref<Component>, bool>> states;
};

} // namespace Zolvan
