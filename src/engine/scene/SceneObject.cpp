/*
 * Keeps the tree of scene objects: who owns whom, where an object stands, whether it is active and
 * which components it carries. A change of parent or scene goes through Relink, which swaps the
 * sibling lists, then settles pose and activity and tells the components. Setters write local
 * values and mark world poses below them stale; the next read rebuilds them from the topmost stale
 * ancestor down. First callbacks and destruction are handed to Lifecycle, while component lookups
 * ask ComponentIndex.
 */
#include "engine/scene/SceneObject.h"

#include "engine/scene/ComponentIndex.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scenes.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace Zolvan {
namespace {

// Shared by objects and components, so their serials form one order of creation. The first one
// handed out is 1. It is a plain integer: create both on the main thread only.
uint64_t lastSerial = 0;

/// Component by component; an axis that has been scaled to nothing stays at nothing.
Vec3 Unscaled(Vec3 v, Vec3 scale)
{
    for (int axis = 0; axis < 3; ++axis)
        v[axis] = scale[axis] != 0 ? v[axis] / scale[axis] : 0;
    return v;
}

} // namespace

SceneObject::SceneObject(std::string name, Scene& scene, SceneObject* parent)
    : scene(&scene), parent(parent), name(std::move(name)), serial(++lastSerial)
{
    if (parent) {
        layer = parent->layer;
        activeInHierarchy = parent->activeInHierarchy;
    }
    // The list takes ownership here, which is why the callers of `new` keep no pointer to free.
    // Siblings reads `parent` and `scene`, so both must be set by now.
    Siblings().push_back(this);
}

SceneObject::~SceneObject()
{
    // Newest first, each out of its list before its destructor can look at that list.
    const auto free = [](auto& owned) {
        // The list is read afresh on every turn, so a destructor that changes it does no harm to
        // the loop.
        while (!owned.empty()) {
            const auto* last = owned.back();
            owned.pop_back();
            delete last;
        }
    };
    free(components);
    free(children);
}

SceneObject& SceneObject::Create(std::string name)
{
    return Create(std::move(name), Scenes::Active());
}

SceneObject& SceneObject::Create(std::string name, Scene& scene)
{
    return *new SceneObject(std::move(name), scene, nullptr);
}

SceneObject& SceneObject::CreateChild(std::string childName, Vec3 position, Quat rotation)
{
    SceneObject& child = *new SceneObject(std::move(childName), *scene, this);
    child.SetLocalPose(position, rotation);
    return child;
}

void SceneObject::Destroy()
{
    Lifecycle::DestroyLater(*this, 0);
}

void SceneObject::DestroyAfter(double gameSeconds)
{
    // DestroyLater takes a due time on the game clock, not a delay: 2.5 seconds asked for at 10
    // passes 12.5. Destroy passes 0, which is due at once.
    Lifecycle::DestroyLater(*this, Clock::Game() + gameSeconds);
}

void SceneObject::DestroyNow()
{
    Lifecycle::DestroyNow(*this);
}

std::string SceneObject::Path() const
{
    return parent ? parent->Path() + "/" + name : name;
}

void SceneObject::SetLayer(int value)
{
    if (std::exchange(layer, uint8_t(value)) == value)
        return;
    // By index, since a callback may add a component and so move the vector's storage.
    for (size_t i = 0; i < components.size(); ++i)
        if (components[i]->created)
            Guarded([&] { components[i]->OnLayerChanged(); });
}

void SceneObject::SetLayerWithChildren(int value)
{
    Visit([value](SceneObject& member) { member.SetLayer(value); });
}

void SceneObject::SetActive(bool active)
{
    if (std::exchange(activeSelf, active) != active)
        RefreshActive();
}

// Brings activeInHierarchy up to date here and below after a change of activeSelf, parent or
// dying. Each object looks only at its parent's flag, which works because Visit reaches parents
// before children.
void SceneObject::RefreshActive()
{
    const auto shouldBeActive = [](const SceneObject& object) {
        return object.activeSelf && !object.dying &&
               (!object.parent || object.parent->activeInHierarchy);
    };
    // If this object's state stays, nothing below can change on its account. Switching on a child
    // of an inactive parent ends here, with only activeSelf remembered.
    if (activeInHierarchy == shouldBeActive(*this))
        return;

    std::vector<Component*> affected;
    Visit([&](SceneObject& member) {
        const bool active = shouldBeActive(member);
        if (std::exchange(member.activeInHierarchy, active) != active)
            affected.insert(affected.end(), member.components.begin(), member.components.end());
    });
    // Called once the flags of the whole subtree are final, so no component is settled against a
    // half-updated tree.
    Lifecycle::Settle(affected);
}

void SceneObject::MoveToScene(Scene& target)
{
    Relink(nullptr, target, Keep::WorldPose);
}

void SceneObject::OutliveScenes()
{
    MoveToScene(Scenes::Persistent());
}

SceneObject& SceneObject::Root()
{
    return parent ? parent->Root() : *this;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep)
{
    // IsUnder is true for the object itself, so this also refuses an object as its own parent.
    if (newParent && newParent->IsUnder(*this))
        throw std::logic_error(Path() + " cannot become its own descendant");
    Relink(newParent.Get(), newParent ? *newParent->scene : *scene, keep);
}

void SceneObject::Relink(SceneObject* newParent, Scene& newScene, Keep keep)
{
    if (dying || (newParent == parent && &newScene == scene))
        return;
    // Both are worked out through the old parent and must be read before the links change.
    const Pose pose = WorldPose();
    const Vec3 scale = WorldScale();

    // Must precede the new parent and scene: Siblings finds the old list through the old values.
    // The push below likewise needs the new ones.
    Unlink();
    parent = newParent;
    std::vector<Component*> moved;
    Visit([&](SceneObject& member) {
        member.scene = &newScene;
        moved.insert(moved.end(), member.components.begin(), member.components.end());
    });
    Siblings().push_back(this);

    if (keep == Keep::WorldPose) {
        SetPose(pose);
        // World scale 2 under a parent of scale 4 becomes a local 0.5. The field is written
        // directly, so the InvalidatePose below has to cover it.
        localScale = parent ? Unscaled(scale, parent->WorldScale()) : scale;
    }
    // Needed for LocalPose too: no local value changes then, but the world pose now follows
    // another parent.
    InvalidatePose();
    // The components were gathered beforehand because a callback may alter the tree. It may also
    // destroy a component further on, hence the test of `dying` on each turn.
    for (Component* component : moved)
        if (component->created && !component->dying)
            Guarded([component] { component->OnHierarchyChanged(); });
    RefreshActive();
}

void SceneObject::Unlink()
{
    // From the back, where a scene that unloads takes its thousands of objects from.
    std::vector<SceneObject*>& siblings = Siblings();
    // A reverse iterator's base() lies one past its element, so the step by one makes it point at
    // the element itself. With A, B, C and this being C, found.base() is the end and
    // next(found).base() is C.
    if (const auto found = std::find(siblings.rbegin(), siblings.rend(), this);
        found != siblings.rend())
        siblings.erase(std::next(found).base());
    parent = nullptr;
}

std::vector<SceneObject*>& SceneObject::Siblings() const
{
    return parent ? parent->children : scene->roots;
}

bool SceneObject::IsUnder(const SceneObject& ancestor) const
{
    return this == &ancestor || (parent && parent->IsUnder(ancestor));
}

std::vector<Ref<SceneObject>> SceneObject::Descendants(Inactive inactive)
{
    std::vector<Ref<SceneObject>> found;
    // Tests activeSelf rather than activeInHierarchy, so a search that starts under an inactive
    // parent still finds objects. A skipped child takes its whole subtree with it.
    const auto collect = [&](const auto& self, SceneObject& object) -> void {
        found.emplace_back(object);
        for (SceneObject* child : object.children)
            if (child->activeSelf || inactive == Inactive::Include)
                self(self, *child);
    };
    collect(collect, *this);
    return found;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const
{
    const size_t slash = path.find('/');
    for (SceneObject* child : children) {
        if (child->name != path.substr(0, slash))
            continue;
        if (slash == path.npos)
            return child;
        // Siblings may share a name: when the rest of the path is not under this one, the next of
        // that name is tried.
        if (auto found = child->Find(path.substr(slash + 1)))
            return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindDescendant(std::string_view wanted) const
{
    for (SceneObject* child : children) {
        if (child->name == wanted)
            return child;
        // A whole branch is searched before the next sibling, so a match deep under the first
        // child wins over a second child of that name.
        if (auto found = child->FindDescendant(wanted))
            return found;
    }
    return nullptr;
}

void SceneObject::SetSiblingIndex(int index)
{
    if (dying)
        return;
    auto& siblings = Siblings();
    index = Math::Clamp(index, 0, int(siblings.size()) - 1);
    if (siblings[index] == this)
        return;
    // The index counts in the finished order. Moving A to 2 in A, B, C leaves B, C after the
    // erase, and the insert at 2 gives B, C, A.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + index, this);
}

void SceneObject::SetAsLastSibling()
{
    // One past the end on purpose; the clamp brings it back to the last place.
    SetSiblingIndex(int(Siblings().size()));
}

void SceneObject::SetLocalPosition(Vec3 position)
{
    if (std::exchange(localPosition, position) != position)
        InvalidatePose();
}

void SceneObject::SetLocalRotation(Quat rotation)
{
    if (rotation == localRotation)
        return;
    // The squared length is compared, which saves a root. A length of 1.001 is off by about 0.002
    // and gets normalized; 1.000001 is off by about 0.000002 and is stored untouched.
    localRotation =
        std::abs(Dot(rotation, rotation) - 1) < 1e-5f ? rotation : rotation.Normalized();
    InvalidatePose();
}

void SceneObject::SetLocalScale(Vec3 scale)
{
    if (std::exchange(localScale, scale) != scale)
        InvalidatePose();
}

void SceneObject::SetLocalPose(Vec3 position, Quat rotation)
{
    SetLocalPosition(position);
    SetLocalRotation(rotation);
}

Quat SceneObject::Rotation() const
{
    // Called for its side effect: RefreshPose fills worldRotation along with the matrix.
    LocalToWorld();
    return worldRotation;
}

Vec3 SceneObject::WorldScale() const
{
    if (!parent)
        return localScale;
    Vec3 scale;
    // A matrix column is a local axis in world space, stretched by the scale. Turned back by the
    // world rotation, its own component is the scale with its sign: -3 under a parent of 2 gives
    // -6, where the column's length would give 6.
    for (int axis = 0; axis < 3; ++axis)
        scale[axis] = DirectionToLocal(LocalToWorld().columns[axis].XYZ())[axis];
    return scale;
}

void SceneObject::SetPosition(Vec3 position)
{
    SetLocalPosition(parent ? parent->PointToLocal(position) : position);
}

void SceneObject::SetRotation(Quat rotation)
{
    SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

void SceneObject::SetPose(Vec3 position, Quat rotation)
{
    SetPosition(position);
    SetRotation(rotation);
}

void SceneObject::LookAt(Vec3 point, Vec3 up)
{
    if (point != Position())
        SetRotation(Quat::LookRotation(point - Position(), up));
}

Mat4 SceneObject::LocalToAncestor(const SceneObject& ancestor) const
{
    if (this == &ancestor)
        return {};
    const Mat4 local = Mat4::Compose(localPosition, localRotation, localScale);
    // Multiplies local matrices only up to the ancestor, so large world offsets never enter. If
    // the ancestor is not above this object, the walk passes the root in world space and then
    // enters the ancestor's frame.
    return (parent ? parent->LocalToAncestor(ancestor) : ancestor.WorldToLocal()) * local;
}

// Undoes the local transforms one level at a time, from the root down: position, then rotation,
// then scale. With position 10 and scale 2, 14 becomes 2. No matrix is inverted, so a scale of
// zero yields 0 on that axis.
Vec3 SceneObject::PointToLocal(Vec3 world) const
{
    const Vec3 inParent = parent ? parent->PointToLocal(world) : world;
    return Unscaled(localRotation.Inverse() * (inParent - localPosition), localScale);
}

// Two moves without a read of the pose between them reach a watcher as one OnMoved, since it is
// RefreshPose that clears the flag.
void SceneObject::InvalidatePose()
{
    // A stale object has only stale children, and its watchers have been told.
    if (std::exchange(poseStale, true))
        return;
    for (SceneObject* child : children)
        child->InvalidatePose();
    if (!poseWatched)
        return;
    for (Component* component : components)
        if (component->watchesPose)
            component->OnMoved();
}

void SceneObject::RefreshPose() const
{
    localToWorld = Mat4::Compose(localPosition, localRotation, localScale);
    worldRotation = localRotation;
    if (parent) {
        localToWorld = parent->LocalToWorld() * localToWorld;
        // The parent's LocalToWorld call has just refreshed it, so its worldRotation can be read
        // directly. The rotation is kept apart because the matrix has scale mixed in.
        worldRotation = parent->worldRotation * localRotation;
    }
    poseStale = false;
}

// Takes ownership of the component. Its links and serial are set before the index and Lifecycle
// see it, and Lifecycle comes last because it may run the first callbacks at once.
void SceneObject::Attach(Component* component, ComponentType type)
{
    component->object = this;
    component->type = type;
    component->serial = ++lastSerial;
    components.push_back(component);
    ComponentIndex::Add(*component);
    // A constructor can set watchesPose before there is an object to watch; this makes up for it.
    if (component->watchesPose)
        component->WatchPose();
    Lifecycle::Added(*component);
}

Component* SceneObject::First(ComponentQuery query) const
{
    for (Component* component : components)
        if (ComponentIndex::Matches(*component, query))
            return component;
    return nullptr;
}

Component* SceneObject::FirstBelow(ComponentQuery query, Inactive inactive) const
{
    if (Component* own = First(query))
        return own;
    for (const SceneObject* child : children)
        if (child->activeSelf || inactive == Inactive::Include)
            if (Component* found = child->FirstBelow(query, inactive))
                return found;
    return nullptr;
}

Component* SceneObject::FirstAbove(ComponentQuery query) const
{
    Component* own = First(query);
    return own || !parent ? own : parent->FirstAbove(query);
}

std::vector<Component*> SceneObject::All(ComponentQuery query) const
{
    std::vector<Component*> found;
    for (Component* component : components)
        if (ComponentIndex::Matches(*component, query))
            found.push_back(component);
    return found;
}

std::vector<Component*> SceneObject::AllBelow(ComponentQuery query, Inactive inactive) const
{
    std::vector<Component*> found = All(query);
    for (const SceneObject* child : children)
        if (child->activeSelf || inactive == Inactive::Include)
            std::ranges::copy(child->AllBelow(query, inactive), std::back_inserter(found));
    return found;
}

void SceneObject::ThrowMissing(const char* request) const
{
    // Require passes its own function signature as the request, so the message names the wanted
    // type.
    throw std::logic_error(fmt::format("{} lacks a component: {}", Path(), request));
}

ActivationHold::ActivationHold()
{
    Lifecycle::BeginHold();
}

// Runs when an exception leaves the scope too, so a hold cannot outlast its block.
ActivationHold::~ActivationHold()
{
    Lifecycle::EndHold();
}

} // namespace Zolvan
