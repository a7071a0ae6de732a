/*
 * Creates objects in a scene and finds its roots by name.
 */
#include "engine/scene/Scene.h"

namespace Zolvan {

SceneObject& Scene::CreateObject(std::string objectName, Vec3 position, Quat rotation)
{
    SceneObject& object = SceneObject::Create(std::move(objectName), *this);
    object.SetLocalPose(position, rotation);
    return object;
}

Ref<SceneObject> Scene::FindRoot(std::string_view rootName) const
{
    // Children are not searched, and no match gives an empty reference.
    const auto found = std::ranges::find(roots, rootName, &SceneObject::Name);
    return found != roots.end() ? *found : nullptr;
}

} // namespace Zolvan
