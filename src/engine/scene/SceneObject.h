#pragma once

#include "engine/core/Mat4.h"
#include "engine/core/Pose.h"
#include "engine/scene/ComponentQuery.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

class Scene;

/// A named node of a scene: a pose in a hierarchy, and the components that give it meaning.
/// Its scene owns it; everyone else holds a `Ref`.
class SceneObject final : public Tracked {
public:
    /// A root object of the active scene, or of the given one.
    static SceneObject& Create(std::string name);
    static SceneObject& Create(std::string name, Scene& scene);

    /// The child takes this object's layer.
    SceneObject& CreateChild(std::string name, Vec3 localPosition = {}, Quat localRotation = {});

    ~SceneObject();

    /// With its children and components, at the end of the frame.
    void Destroy();
    void DestroyAfter(double gameSeconds);

    /// References read as empty on return. The memory stays until the frame has ended.
    void DestroyNow();

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }

    /// The names from the root down, joined by "/".
    std::string Path() const;

    int Layer() const { return layer; }
    void SetLayer(int value);
    void SetLayerWithChildren(int value);

    bool ActiveSelf() const { return activeSelf; }
    bool ActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool active);

    // Hierarchy

    Scene& GetScene() const { return *scene; }

    /// Makes this a root of the scene, keeping its world pose.
    void MoveToScene(Scene& target);

    /// Moves this to the scene that is never unloaded.
    void OutliveScenes();

    Ref<SceneObject> Parent() const { return parent; }
    SceneObject& Root();

    enum class Keep : bool { LocalPose, WorldPose };

    /// An empty parent makes this a root of its scene.
    void SetParent(Ref<SceneObject> newParent, Keep keep = Keep::WorldPose);

    /// True for the object itself too.
    bool IsUnder(const SceneObject& ancestor) const;

    /// Copy the list before adding, moving or destroying children while walking it.
    const std::vector<SceneObject*>& Children() const { return children; }
    int ChildCount() const { return int(children.size()); }
    SceneObject& Child(int index) const { return *children.at(index); }

    /// This object and all below it, depth first.
    std::vector<Ref<SceneObject>> Descendants(Inactive inactive = Inactive::Skip);

    /// A child by its path, such as "leftArm/Elbow". Inactive objects count.
    Ref<SceneObject> Find(std::string_view path) const;

    /// The first object of that name below this one, depth first. Inactive objects count.
    Ref<SceneObject> FindDescendant(std::string_view wanted) const;

    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // Pose

    Vec3 LocalPosition() const { return localPosition; }
    Quat LocalRotation() const { return localRotation; }
    Vec3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalScale(Vec3 scale);
    void SetLocalPose(Vec3 position, Quat rotation);

    Vec3 Position() const { return LocalToWorld().Translation(); }
    Quat Rotation() const;
    Pose WorldPose() const { return {Position(), Rotation()}; }

    /// Exact unless a rotated object lies under an unevenly scaled one.
    Vec3 WorldScale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetPose(Vec3 position, Quat rotation);
    void SetPose(const Pose& pose) { SetPose(pose.position, pose.rotation); }
    void LookAt(Vec3 point, Vec3 up = Vec3::Up);

    Vec3 Forward() const { return Rotation() * Vec3::Forward; }
    Vec3 Right() const { return Rotation() * Vec3::Right; }
    Vec3 Up() const { return Rotation() * Vec3::Up; }

    /// The heading in degrees, 0..360.
    float Yaw() const { return Rotation().Yaw(); }

    const Mat4& LocalToWorld() const
    {
        if (poseStale)
            RefreshPose();
        return localToWorld;
    }

    Mat4 WorldToLocal() const { return LocalToWorld().Inverse(); }

    /// The transform into an ancestor's frame. It loses no precision far from the origin.
    Mat4 LocalToAncestor(const SceneObject& ancestor) const;

    /// Points are moved, turned and scaled; directions are only turned.
    Vec3 PointToWorld(Vec3 local) const { return LocalToWorld().TransformPoint(local); }
    Vec3 PointToLocal(Vec3 world) const;
    Vec3 DirectionToWorld(Vec3 local) const { return Rotation() * local; }
    Vec3 DirectionToLocal(Vec3 world) const { return Rotation().Inverse() * world; }

    // Components. T is a class, a base class or an interface.

    /// On an active object the component is created and enabled at once. To set its fields first,
    /// add it under an `ActivationHold`, as templates and scene plans are.
    template <class T, class... Args>
    T& Add(Args&&... args)
    {
        T* component = new T(std::forward<Args>(args)...);
        Attach(component, &componentTypeTag<T>);
        return *component;
    }

    template <class T>
    Ref<T> Get() const
    {
        return ComponentQuery::Wrap<T>(First(ComponentQuery::For<T>()));
    }

    /// Throws when there is none.
    template <class T>
    T& Require() const
    {
        const Ref<T> found = Get<T>();
        if (!found)
            ThrowMissing(__PRETTY_FUNCTION__);
        return *found;
    }

    template <class T>
    T& GetOrAdd()
    {
        const Ref<T> found = Get<T>();
        return found ? *found : Add<T>();
    }

    template <class T>
    std::vector<Ref<T>> GetAll() const
    {
        return ComponentQuery::WrapAll<T>(All(ComponentQuery::For<T>()));
    }

    /// On this object or below it, depth first. The object itself counts even when inactive.
    template <class T>
    Ref<T> GetInChildren(Inactive inactive = Inactive::Skip) const
    {
        return ComponentQuery::Wrap<T>(FirstBelow(ComponentQuery::For<T>(), inactive));
    }

    template <class T>
    std::vector<Ref<T>> GetAllInChildren(Inactive inactive = Inactive::Skip) const
    {
        return ComponentQuery::WrapAll<T>(AllBelow(ComponentQuery::For<T>(), inactive));
    }

    /// On this object or the nearest ancestor that has one, active or not.
    template <class T>
    Ref<T> GetInParents() const
    {
        return ComponentQuery::Wrap<T>(FirstAbove(ComponentQuery::For<T>()));
    }

    const std::vector<Component*>& Components() const { return components; }

    /// Counts up in the order of creation.
    uint64_t Serial() const { return serial; }

private:
    friend class Component;
    friend class Lifecycle;

    SceneObject(std::string name, Scene& scene, SceneObject* parent);

    void Attach(Component* component, ComponentType type);
    Component* First(ComponentQuery query) const;
    Component* FirstBelow(ComponentQuery query, Inactive inactive) const;
    Component* FirstAbove(ComponentQuery query) const;
    std::vector<Component*> All(ComponentQuery query) const;
    std::vector<Component*> AllBelow(ComponentQuery query, Inactive inactive) const;
    [[noreturn]] void ThrowMissing(const char* request) const;

    /// Calls the visitor for this object and all below it, depth first.
    template <class Visitor>
    void Visit(const Visitor& visitor)
    {
        visitor(*this);
        for (SceneObject* child : children)
            child->Visit(visitor);
    }

    std::vector<SceneObject*>& Siblings() const;
    void Relink(SceneObject* newParent, Scene& newScene, Keep keep);
    void Unlink();
    void RefreshActive();
    void InvalidatePose();
    void RefreshPose() const;

    mutable Mat4 localToWorld;
    mutable Quat worldRotation;
    Quat localRotation;
    Vec3 localPosition;
    Vec3 localScale = Vec3::One;
    mutable bool poseStale = true;
    bool poseWatched = false;
    bool activeSelf = true;
    bool activeInHierarchy = true;
    bool dying = false;
    uint8_t layer = 0;
    Scene* scene;
    SceneObject* parent;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    std::string name;
    uint64_t serial;
};

/// While one exists, components that are added wait for their first callbacks, so that a group of
/// objects can be wired up first. When the outermost ends they are created in the order of adding.
class ActivationHold {
public:
    ActivationHold();
    ActivationHold(const ActivationHold&) = delete;
    ActivationHold& operator=(const ActivationHold&) = delete;
    ~ActivationHold();
};

} // namespace Zolvan
