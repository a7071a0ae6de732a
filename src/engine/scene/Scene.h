#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// Owns a set of root objects that are loaded and unloaded together. Made by `Scenes`.
class Scene final : public Tracked {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }

    /// False while its objects are still being attached, and again once it starts to unload.
    bool IsLoaded() const { return loaded; }

    const std::vector<SceneObject*>& Roots() const { return roots; }
    SceneObject& CreateObject(std::string objectName, Vec3 position = {}, Quat rotation = {});

    /// The first root of that name, active or not.
    Ref<SceneObject> FindRoot(std::string_view rootName) const;

    /// Root by root, depth first.
    template <class T>
    std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) const
    {
        std::vector<Ref<T>> found;
        for (const SceneObject* root : roots)
            if (root->ActiveSelf() || inactive == Inactive::Include)
                for (Ref<T>& component : root->GetAllInChildren<T>(inactive))
                    found.push_back(std::move(component));
        return found;
    }

private:
    friend class SceneLoader;
    friend class SceneObject;

    std::string name;
    std::vector<SceneObject*> roots;
    bool loaded = false;
};

} // namespace Zolvan
