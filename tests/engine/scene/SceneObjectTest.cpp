/*
 * Checks the life of scene objects and their components: callbacks, look-ups, poses, templates and
 * subscriptions. Most of it rests on a component that writes each callback into one shared list
 * and can run a given action inside a chosen callback. That lets a test destroy, disable or move
 * objects in the middle of the engine's own walk over them. Tests alternate between changing the
 * scene, stepping a frame and taking the list, so each comparison covers just what happened since
 * the last one.
 */
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "support/EngineTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by the probes, so that it keeps the order between different components. The fixture
// clears it before each test.
std::vector<std::string> calls;

struct Usable {
    virtual ~Usable() = default;
};

/// Writes its callbacks down, and runs `action` in the one named by `trigger`.
class Probe final : public Component, public Usable {
public:
    explicit Probe(std::string label, int lateOrder = 0)
        : label(std::move(label)), lateOrder(lateOrder)
    {
    }

    std::string label;
    std::string trigger;
    std::function<void()> action;

private:
    // The callback is written down before the action runs, so it is on record even if the action
    // destroys this probe or throws.
    void Note(const std::string& callback)
    {
        calls.push_back(label + " " + callback);
        // The action is moved out before it is called. It therefore runs once, even if it sets off
        // the same callback again, and it stays alive while it runs though the probe may be
        // destroyed.
        if (callback == trigger)
            std::exchange(action, [] {})();
    }

    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnFrame() override { Note("frame"); }
    void OnLate() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    int LateOrder() const override { return lateOrder; }

    int lateOrder;
};

class Lever final : public Component, public Usable {
public:
    int moves = 0;

private:
    void OnCreated() override { WatchPose(); }
    void OnMoved() override { ++moves; }
};

class SceneObjectTest : public EngineTest {
protected:
    SceneObjectTest() { calls.clear(); }
    static std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
};

TEST_F(SceneObjectTest, CallbacksComeInOrderFromFirstActivationToDestruction)
{
    const Ref root = SceneObject::Create("Root");
    // Under an inactive root the components added next get no callback at all, not even the one
    // for creation.
    root->SetActive(false);
    root->Add<Probe>("a", 5);
    const Ref b = root->CreateChild("Child").Add<Probe>("b", -5);
    EXPECT_THAT(TakeCalls(), IsEmpty());

    // Activation goes over the tree twice: both components are created before either is enabled,
    // so an OnEnabled() can count on its neighbours.
    root->SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("a created", "b created", "a enabled", "b enabled"));
    Step();
    // Frames follow the order of adding, late callbacks the late order: b with -5 comes before a
    // with 5.
    EXPECT_THAT(TakeCalls(),
                ElementsAre("a started", "b started", "a frame", "b frame", "b late", "a late"));

    b->SetEnabled(false);
    // Destroy() only marks the object. The root still gets its frame in the next step and is taken
    // down at the end of it, which is why b is alive in between. As b was disabled by hand, it is
    // not disabled a second time.
    root->Destroy();
    EXPECT_TRUE(b);
    Step();
    EXPECT_THAT(TakeCalls(), ElementsAre("b disabled", "a frame", "a late", "a disabled",
                                         "a destroyed", "b destroyed"));
    EXPECT_FALSE(root);
    EXPECT_FALSE(b);
    // A reference to a destroyed component turns false, and using it throws instead of reaching
    // freed memory.
    EXPECT_THROW(b->Name(), std::logic_error);
}

TEST_F(SceneObjectTest, AnyCallbackMayDestroyOrDisableAnything)
{
    // Seven deeds are tried in seven callbacks, 49 cases in all, each with a fresh tree.
    const std::function<void(SceneObject&, Probe&)> deeds[] = {
        [](SceneObject& root, Probe&) { root.DestroyNow(); },
        [](SceneObject& root, Probe&) { root.SetActive(false); },
        [](SceneObject&, Probe& self) { self.DestroyNow(); },
        [](SceneObject&, Probe& self) { self.Object().DestroyNow(); },
        [](SceneObject&, Probe& self) { self.Object().SetParent(nullptr); },
        [](SceneObject& root, Probe&) { root.CreateChild("Late").Add<Probe>("c"); },
        [](SceneObject& root, Probe&) {
            SceneObject& passer = SceneObject::Create("Passer");
            passer.Add<Probe>("c");
            passer.SetParent(root);
        },
    };
    for (const char* trigger :
         {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"}) {
        for (const auto& deed : deeds) {
            const Ref root = SceneObject::Create("Root");
            {
                // Holds the callbacks back until this block ends. Without it "created" and
                // "enabled" could pass before the trigger and the action are set, and those cases
                // would test nothing.
                const ActivationHold hold;
                Probe& first = root->CreateChild("First").Add<Probe>("a");
                root->CreateChild("Second").Add<Probe>("b");
                first.trigger = trigger;
                first.action = [&deed, &first, &object = *root] { deed(object, first); };
            }
            Step(2);
            // Takes down what the deed has left alive, such as an object moved out of the root, so
            // that the counts below can balance.
            FrameLoop::Clear();

            const auto log = TakeCalls();
            for (const std::string who : {"a", "b", "c"}) {
                // Only the balance is checked, as the number depends on the deed: a component
                // destroyed before its turn may have neither callback, and "c" is often not made
                // at all.
                EXPECT_EQ(std::ranges::count(log, who + " created"),
                          std::ranges::count(log, who + " destroyed"))
                    << trigger;
                EXPECT_EQ(std::ranges::count(log, who + " enabled"),
                          std::ranges::count(log, who + " disabled"))
                    << trigger;
            }
            EXPECT_THAT(Objects::FindAll<Probe>(Inactive::Include), IsEmpty());
        }
    }
}

TEST_F(SceneObjectTest, AnExceptionEndsOnlyItsCallback)
{
    SceneObject& object = SceneObject::Create("Object");
    Probe& thrower = object.Add<Probe>("a");
    object.Add<Probe>("b");
    thrower.trigger = "frame";
    thrower.action = [] { throw std::runtime_error("boom"); };
    Step();
    EXPECT_THAT(TakeUnhandled(), ElementsAre("Unhandled exception: boom"));
    // The others still get the same frame, and the thrower itself goes on to its late callback.
    EXPECT_THAT(calls, testing::IsSupersetOf({"b frame", "a late"}));
}

TEST_F(SceneObjectTest, LookUpsFindInterfacesInOrderOfCreation)
{
    SceneObject& root = SceneObject::Create("Root");
    SceneObject& hidden = root.CreateChild("Arm");
    const Ref<Usable> first = hidden.Add<Lever>();
    const Ref<Usable> second = root.CreateChild("Arm").CreateChild("Hand").Add<Probe>("p");
    const Ref<Usable> third = root.Add<Lever>();
    hidden.SetActive(false);
    // Disabling a component does not hide it from look-ups, while an inactive object does:
    // `second` is still found below, and `first` only with Inactive::Include.
    second.As<Probe>()->SetEnabled(false);

    EXPECT_THAT(Objects::FindAll<Usable>(Inactive::Include), ElementsAre(first, second, third));
    EXPECT_THAT(Objects::FindAll<Usable>(), ElementsAre(second, third));
    // Here the order is that of the tree, with the root's own component first, though it was
    // created last.
    EXPECT_THAT(root.GetAllInChildren<Usable>(), ElementsAre(third, second));
    // The first "Arm" has no "Hand", so the search has to go on to the second child of that name.
    EXPECT_EQ(root.Find("Arm/Hand")->GetInParents<Lever>(), third);
    EXPECT_THROW(Objects::FindOnly<Lever>(Inactive::Include), std::logic_error);

    // Each step destroys the component just visited, so the walk must not depend on it afterwards.
    for (Lever& lever : Objects::Each<Lever>(Inactive::Include))
        lever.DestroyNow();
    EXPECT_FALSE(Objects::FindFirst<Lever>(Inactive::Include));
}

TEST_F(SceneObjectTest, PosesFollowTheParentAndSurviveReparenting)
{
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& child = parent.CreateChild("Child", {0, 0, 1});
    const Lever& watcher = child.Add<Lever>();
    parent.SetPose({10, 0, 0}, Quat::FromYaw(90));
    parent.SetLocalScale({2, 2, 2});
    // Two changes to the parent have led to one notice, and no pose has been read yet.
    EXPECT_EQ(watcher.moves, 1);
    // The child's (0, 0, 1) is doubled by the scale to (0, 0, 2), turned by 90 degrees to (2, 0,
    // 0) and moved by 10 to (12, 0, 0).
    EXPECT_LT(Distance(child.Position(), {12, 0, 0}), 1e-5);
    EXPECT_LT(Distance(child.PointToLocal({14, 0, 0}), {0, 0, 1}), 1e-5);

    // Leaving the parent keeps the place in the world, so the local values take over what the
    // parent contributed.
    child.SetParent(nullptr);
    EXPECT_LT(Distance(child.LocalPosition(), {12, 0, 0}), 1e-5);
    EXPECT_LT(Distance(child.LocalScale(), {2, 2, 2}), 1e-5);
    EXPECT_NEAR(child.Yaw(), 90, 1e-3);
    EXPECT_THROW(parent.SetParent(parent), std::logic_error);
}

TEST_F(SceneObjectTest, ATemplateIsWiredBeforeItsFirstCallback)
{
    // The label is changed after Add(), so "set created" proves that callbacks wait for the whole
    // recipe.
    const ObjectTemplate recipe("Thing",
                                [](SceneObject& root) { root.Add<Probe>("unset").label = "set"; });
    recipe.Prototype();
    EXPECT_THAT(calls, IsEmpty());
    EXPECT_EQ(recipe.Instantiate({{1, 2, 3}}).Position(), (Vec3{1, 2, 3}));
    EXPECT_THAT(calls, ElementsAre("set created", "set enabled"));
}

TEST_F(SceneObjectTest, ASubscriptionEndsWithItsSubscriberEvenDuringARaise)
{
    auto event = std::make_unique<Event<int>>();
    SceneObject& doomed = SceneObject::Create("Doomed");
    const Tracked leaver;
    std::vector<int> heard;
    // The first listener removes the next two and then the event itself. The raise must skip those
    // two and yet reach the last listener, with the value still intact.
    event->Subscribe(*this, [&](int) {
        doomed.DestroyNow();
        event->Unsubscribe(leaver);
        event.reset();
    });
    event->Subscribe(doomed, [&](int) { heard.push_back(-1); });
    event->Subscribe(leaver, [&](int) { heard.push_back(-2); });
    event->Subscribe(*this, [&](int value) { heard.push_back(value); });
    event->Raise(7);
    EXPECT_THAT(heard, ElementsAre(7));
}

} // namespace
} // namespace Zolvan
