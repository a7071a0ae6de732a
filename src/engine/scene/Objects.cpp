/*
 * Gathers objects from the persistent scene and all open ones, and searches them by name.
 */
#include "engine/scene/Objects.h"

#include "engine/scene/SceneLoader.h"

namespace Zolvan::Objects {

Ref<SceneObject> FindByName(std::string_view name)
{
    // Skips inactive objects by default; of several with the same name, the lowest serial wins.
    for (const Ref<SceneObject>& object : AllObjects())
        if (object->Name() == name)
            return object;
    return nullptr;
}

std::vector<Ref<SceneObject>> AllObjects(Inactive inactive)
{
    std::vector<Ref<SceneObject>> all;
    const auto collect = [&](const Scene& scene) {
        for (SceneObject* root : scene.Roots())
            if (root->ActiveSelf() || inactive == Inactive::Include)
                std::ranges::move(root->Descendants(inactive), std::back_inserter(all));
    };
    collect(Scenes::Persistent());
    for (const auto& scene : SceneLoader::Instance().OpenScenes())
        collect(*scene);
    // The walk goes scene by scene, so without sorting the persistent objects would come first
    // whatever their age.
    std::ranges::sort(all, {}, [](const Ref<SceneObject>& object) { return object->Serial(); });
    return all;
}

} // namespace Zolvan::Objects
