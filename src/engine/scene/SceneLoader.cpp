#include "engine/scene/SceneLoader.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/Lifecycle.h"

namespace Zolvan {
namespace {

constexpr size_t LargeSceneSteps = 32;
constexpr int PiecesAtOnce = 8;

ScenePlan Draft(const SceneRecipe& recipe)
{
    if (!recipe)
        throw std::runtime_error("there is no such scene");
    ScenePlan plan;
    recipe(plan);
    return plan;
}

void RunStep(ScenePlan::Step& step, Scene& scene)
{
    const ActivationHold hold;
    std::exchange(step, nullptr)(scene);
}

/// An object that only holds others can go piece by piece.
SceneObject& LastPiece(const Scene& scene)
{
    SceneObject* piece = scene.Roots().back();
    while (piece->Components().empty() && piece->ChildCount() > 0)
        piece = piece->Children().back();
    return *piece;
}

void DestroyObjects(const Scene& scene)
{
    while (!scene.Roots().empty())
        scene.Roots().back()->DestroyNow();
}

} // namespace

SceneLoader& SceneLoader::Instance()
{
    static SceneLoader& instance = *new SceneLoader; // Objects that are left at exit point into it.
    return instance;
}

SceneLoader::SceneLoader()
{
    persistent.loaded = true;
}

SceneOperation SceneLoader::Load(std::string name, SceneRecipe recipe)
{
    jobs.push_back({.name = std::move(name),
                    .building = std::async(std::launch::async, Draft, std::move(recipe))});
    return SceneOperation(jobs.back().progress);
}

SceneOperation SceneLoader::Unload(Scene& scene)
{
    if (&scene == &persistent)
        throw std::logic_error("the persistent scene cannot be unloaded");
    scene.loaded = false;
    jobs.push_back({.unloading = true});
    jobs.back().progress->scene = scene;
    return SceneOperation(jobs.back().progress);
}

Scene& SceneLoader::LoadNow(std::string name, const SceneRecipe& recipe)
{
    ScenePlan plan = Draft(recipe);
    Scene& scene = Open(std::move(name));
    try {
        for (ScenePlan::Step& step : plan.steps)
            RunStep(step, scene);
    } catch (...) {
        Close(scene);
        throw;
    }
    FinishLoading(scene);
    return scene;
}

const Scene* SceneLoader::Dismantled() const
{
    return !jobs.empty() && jobs.front().unloading ? jobs.front().progress->scene.Get() : nullptr;
}

void SceneLoader::Advance()
{
    if (jobs.empty())
        return;

    // What is asked for during this call waits for the next frame.
    size_t due = jobs.size();
    const double deadline = Clock::Real() + budgetSeconds;
    do {
        Job& job = jobs.front();
        if (!(job.unloading ? AdvanceUnload(job) : AdvanceLoad(job)))
            return;
        if (job.progress->done) {
            jobs.pop_front();
            --due;
        }
    } while (due > 0 && Clock::Real() < deadline);
}

bool SceneLoader::AdvanceLoad(Job& job)
{
    SceneOperation::Progress& progress = *job.progress;

    // On a manual clock a load takes the same number of frames however slow the worker is.
    if (job.building.valid() && !Clock::IsManual() &&
        job.building.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return false;

    try {
        if (job.building.valid()) {
            job.plan = job.building.get();
            progress.scene = Open(job.name);
        }
        if (job.nextStep < job.plan.steps.size()) {
            RunStep(job.plan.steps[job.nextStep++], *progress.scene);
            StepRan.Raise();
            // Those who hear that it has loaded walk the whole scene; for a large one they get a
            // frame of their own.
            return job.nextStep < job.plan.steps.size() || job.nextStep < LargeSceneSteps;
        }
    } catch (const std::exception& exception) {
        Log::Error("Scene \"{}\" failed to load: {}", job.name, exception.what());
        progress.error = exception.what();
        job.unloading = true;
        return true;
    }
    progress.done = true;
    FinishLoading(*progress.scene);
    return true;
}

bool SceneLoader::AdvanceUnload(Job& job)
{
    Scene* scene = job.progress->scene.Get();
    if (scene && !scene->roots.empty()) {
        for (int piece = 0; piece < PiecesAtOnce && !scene->roots.empty(); ++piece)
            LastPiece(*scene).DestroyNow();
        // Freeing takes longer than destroying, so it has to come out of the same budget.
        Lifecycle::FreeDestroyed();
        return true;
    }
    job.progress->done = true;
    if (!scene)
        return true;
    if (job.progress->error.empty())
        Unloaded.Raise(*scene);
    Close(*scene);
    return true;
}

Scene& SceneLoader::Open(std::string name)
{
    return *scenes.emplace_back(std::make_unique<Scene>(std::move(name)));
}

void SceneLoader::FinishLoading(Scene& scene)
{
    scene.loaded = true;
    Loaded.Raise(scene);
}

void SceneLoader::Close(Scene& scene)
{
    DestroyObjects(scene);
    std::erase_if(scenes, [&scene](const auto& open) { return open.get() == &scene; });
}

void SceneLoader::Clear()
{
    // The newest scenes go first: they lean on the older ones, not the other way round.
    do {
        for (const Job& job : std::exchange(jobs, {}))
            job.progress->done = true;
        while (!scenes.empty())
            Close(*scenes.back());
        DestroyObjects(persistent);
    } while (!jobs.empty() || !scenes.empty());
}

} // namespace Zolvan
