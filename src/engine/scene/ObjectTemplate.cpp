/*
 * Builds objects with their children and components from a builder function. Each way to
 * instantiate makes a named root and ends in Build, which places it and runs the builder under a
 * hold.
 */
#include "engine/scene/ObjectTemplate.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"

namespace Zolvan {

ObjectTemplate::ObjectTemplate(std::string name, Builder builder)
    : name(std::move(name)), builder(std::move(builder))
{
}

void ObjectTemplate::Register(const std::string& name, Builder builder)
{
    Resources::Register<ObjectTemplate>(name, [name, builder = std::move(builder)] {
        return std::make_shared<ObjectTemplate>(name, builder);
    });
}

SceneObject& ObjectTemplate::Instantiate(const Pose& pose) const
{
    return Instantiate(Scenes::Active(), pose);
}

SceneObject& ObjectTemplate::Instantiate(Scene& scene, const Pose& pose) const
{
    return Build(SceneObject::Create(name, scene), pose);
}

SceneObject& ObjectTemplate::InstantiateUnder(SceneObject& parent, const Pose& localPose) const
{
    return Build(parent.CreateChild(name), localPose);
}

SceneObject& ObjectTemplate::Prototype() const
{
    // If the prototype has been destroyed, the reference is empty and a new one is built.
    if (!prototype) {
        // Outlasts the hold inside Build, so the instance is already inactive when its components
        // would settle.
        const ActivationHold hold;
        prototype = Instantiate(Scenes::Persistent());
        prototype->SetActive(false);
    }
    return *prototype;
}

SceneObject& ObjectTemplate::Build(SceneObject& root, const Pose& localPose) const
{
    const ActivationHold hold;
    root.SetLocalPose(localPose.position, localPose.rotation);
    try {
        builder(root);
    } catch (...) {
        // Happens while the hold still lasts, so no component of a half-built object gets a first
        // callback.
        root.DestroyNow();
        throw;
    }
    return root;
}

} // namespace Zolvan
