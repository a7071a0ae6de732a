/*
 * Loads and unloads registered scenes through the loader and checks what is left after each.
 * Load() and Unload() only hand back an operation; the work happens while frames are stepped, and
 * the operation then tells whether it is done, what it loaded or why it failed. The last test
 * covers named resources, which are built on demand and shared.
 */
#include "engine/scene/Scenes.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneLoader.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

using ScenesTest = EngineTest;

TEST_F(ScenesTest, LoadAndUnloadTakeAFrameAndSpareWhatWasMovedOut)
{
    Scenes::Register("Yard", [](ScenePlan& plan) {
        for (const char* name : {"Tree", "Cart"})
            plan.Add([name](Scene& scene) { scene.CreateObject(name); });
    });
    const SceneOperation load = Scenes::Load("Yard");
    EXPECT_FALSE(load.Done());
    Step();
    const Ref<Scene> yard = load.LoadedScene();
    ASSERT_TRUE(yard);
    EXPECT_EQ(Scenes::Find("Yard"), yard);

    const auto tree = yard->FindRoot("Tree");
    Scenes::SetActive(*yard);
    // Moves the cart out of the yard, so the unloading must pass it by.
    yard->FindRoot("Cart")->OutliveScenes();
    const SceneOperation unload = Scenes::Unload(*yard);
    EXPECT_FALSE(unload.Done());
    Step();
    EXPECT_TRUE(unload.Done());
    EXPECT_FALSE(yard || tree);
    EXPECT_TRUE(Objects::FindByName("Cart"));
    // The unloaded scene was the active one; the persistent scene takes its place, so there is an
    // active scene at any time here.
    EXPECT_EQ(&Scenes::Active(), &Scenes::Persistent());
}

TEST_F(ScenesTest, WhatIsLeftOfAnUnloadingSceneGetsNoMoreFrames)
{
    struct Keeper final : Component {
        Ref<SceneObject> lamp;
        void OnFrame() override { EXPECT_TRUE(lamp); }
    };
    Scenes::Register("Street", [](ScenePlan& plan) {
        plan.Add([](Scene& scene) {
            auto& keeper = scene.CreateObject("Keeper").Add<Keeper>();
            // The keeper ends up with the last of a hundred lamps, and its OnFrame() fails if it
            // runs once that lamp is gone.
            for (int lamp = 0; lamp < 100; ++lamp)
                keeper.lamp = scene.CreateObject("Lamp");
        });
    });
    const SceneOperation load = Scenes::Load("Street");
    Step();

    // With no time to spend, the unloading cannot finish in one step and stays half done over a
    // frame. The loader is shared, so the old budget is put back below.
    const double budget = std::exchange(SceneLoader::Instance().budgetSeconds, 0);
    const SceneOperation unload = Scenes::Unload(*load.LoadedScene());
    Step();
    EXPECT_FALSE(unload.Done());
    SceneLoader::Instance().budgetSeconds = budget;
    EXPECT_TRUE(RunUntil([&] { return unload.Done(); }));
}

TEST_F(ScenesTest, AFailedLoadSaysWhyAndLeavesNothing)
{
    Scenes::Register("Broken", [](ScenePlan& plan) {
        // This part succeeds before the next one throws, so the load has something to undo.
        plan.Add([](Scene& scene) { scene.CreateObject("Half"); });
        plan.Add([](Scene&) { throw std::runtime_error("no bricks"); });
    });
    const SceneOperation broken = Scenes::Load("Broken");
    const SceneOperation unknown = Scenes::Load("Nowhere");
    Step();
    EXPECT_TRUE(broken.Done() && unknown.Done());
    EXPECT_EQ(broken.Error(), "no bricks");
    EXPECT_NE(unknown.Error(), "");
    EXPECT_FALSE(broken.LoadedScene());
    EXPECT_TRUE(Objects::AllObjects().empty());
}

TEST_F(ScenesTest, AResourceIsBuiltOnce)
{
    Resources::Register<int>("Answer", [] { return std::make_shared<int>(42); });
    // Compares pointers: both calls must give the same object. Asking for another type gives null,
    // though the name is known.
    EXPECT_EQ(Resources::Load<int>("Answer"), Resources::Require<int>("Answer"));
    EXPECT_EQ(Resources::Load<float>("Answer"), nullptr);
    EXPECT_THROW(Resources::Require<int>("Question"), std::runtime_error);
}

} // namespace
} // namespace Zolvan
