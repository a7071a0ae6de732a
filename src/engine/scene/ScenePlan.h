#pragma once

#include <functional>
#include <vector>

namespace Zolvan {

class Scene;

/// What a scene's recipe leaves behind: steps that hold plain data and make objects of it.
///
/// The recipe runs on a worker thread and must touch no object, component or `Ref`. The steps run
/// in order on the main thread, a few milliseconds of them a frame, each under an `ActivationHold`:
/// objects whose first callbacks need each other belong in one step.
struct ScenePlan {
    using Step = std::function<void(Scene&)>;

    std::vector<Step> steps;

    void Add(Step step) { steps.push_back(std::move(step)); }
};

using SceneRecipe = std::function<void(ScenePlan&)>;

} // namespace Zolvan
