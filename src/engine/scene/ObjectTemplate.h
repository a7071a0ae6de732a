#pragma once

#include "engine/scene/SceneObject.h"

#include <functional>

namespace Zolvan {

/// A recipe for an object with its children and components. Content registers it as a resource.
class ObjectTemplate {
public:
    /// Fills in a root that is named after the template and already stands in its place.
    using Builder = std::function<void(SceneObject& root)>;

    ObjectTemplate(std::string name, Builder builder);

    /// Makes `Resources::Load<ObjectTemplate>(name)` give this recipe.
    static void Register(const std::string& name, Builder builder);

    const std::string& Name() const { return name; }

    /// The components get their first callbacks when the whole object has been built.
    SceneObject& Instantiate(const Pose& pose = {}) const;
    SceneObject& Instantiate(Scene& scene, const Pose& pose = {}) const;
    SceneObject& InstantiateUnder(SceneObject& parent, const Pose& localPose = {}) const;

    /// An inactive instance that never runs, for reading what the template is made of.
    SceneObject& Prototype() const;

private:
    SceneObject& Build(SceneObject& root, const Pose& localPose) const;

    std::string name;
    Builder builder;
    mutable Ref<SceneObject> prototype;
};

} // namespace Zolvan
