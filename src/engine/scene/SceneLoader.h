#pragma once

#include "engine/scene/Scenes.h"

#include <deque>
#include <future>

namespace Zolvan {

/// Owns the scenes and works through their loads and unloads. The game sees it as `Scenes`.
class SceneLoader {
public:
    static SceneLoader& Instance();

    SceneOperation Load(std::string name, SceneRecipe recipe);
    SceneOperation Unload(Scene& scene);
    Scene& LoadNow(std::string name, const SceneRecipe& recipe);

    /// The scene that is partly destroyed just now, or null.
    const Scene* Dismantled() const;

    /// Works on the queue for this frame's budget.
    void Advance();

    /// Drops the queue and destroys every object and scene.
    void Clear();

    const std::vector<std::unique_ptr<Scene>>& OpenScenes() const { return scenes; }

    Scene persistent{"Persistent"};
    Ref<Scene> active;
    Event<> StepRan;
    Event<Scene&> Loaded;
    Event<Scene&> Unloaded;
    double budgetSeconds = 0.0012;

private:
    struct Job {
        std::shared_ptr<SceneOperation::Progress> progress =
            std::make_shared<SceneOperation::Progress>();
        std::string name;
        std::future<ScenePlan> building;
        ScenePlan plan;
        size_t nextStep = 0;
        bool unloading = false;
    };

    SceneLoader();

    /// Each does one small piece of a job; false when the rest must wait for the next frame.
    bool AdvanceLoad(Job& job);
    bool AdvanceUnload(Job& job);

    Scene& Open(std::string name);
    void FinishLoading(Scene& scene);
    void Close(Scene& scene);

    std::vector<std::unique_ptr<Scene>> scenes;
    std::deque<Job> jobs;
};

} // namespace Zolvan
