#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/scene/ScenePlan.h"

namespace Zolvan {

/// A load or an unload under way. It takes at least a frame; a routine can `co_await` it.
class SceneOperation {
public:
    struct Progress {
        Ref<Scene> scene;
        std::string error;
        bool done = false;
    };

    /// No operation: it reads as done.
    SceneOperation() = default;
    explicit SceneOperation(std::shared_ptr<const Progress> progress)
        : progress(std::move(progress))
    {
    }

    explicit operator bool() const { return progress != nullptr; }
    bool Done() const { return !progress || progress->done; }

    /// Why a load failed: an unknown name, or what its recipe threw. Nothing of the scene is left
    /// then.
    std::string Error() const { return progress ? progress->error : ""; }
    Ref<Scene> LoadedScene() const
    {
        return progress && progress->done ? progress->scene : nullptr;
    }

    Wait operator co_await() const;

private:
    std::shared_ptr<const Progress> progress;
};

/// Scenes load beside each other, by name, one operation at a time in the order asked.
namespace Scenes {

void Register(std::string name, SceneRecipe recipe);
bool IsRegistered(std::string_view name);

/// In the order of registration.
const std::vector<std::string>& RegisteredNames();

SceneOperation Load(std::string_view name);
SceneOperation Unload(Scene& scene);

/// Builds and attaches the whole scene before it returns; throws when that fails.
Scene& LoadNow(std::string_view name);

/// An empty scene that counts as loaded.
Scene& Create(std::string name);

/// The first loaded scene of that name.
Ref<Scene> Find(std::string_view name);

/// In the order of loading, without the persistent scene.
std::vector<Ref<Scene>> All();

/// Where new root objects go: the persistent scene until another is set, and after that one
/// unloads.
Scene& Active();
void SetActive(Scene& scene);

/// Never unloaded.
Scene& Persistent();

/// After each step of a load: work that it leaves behind and is done here counts against the
/// budget.
Event<>& StepRan();
/// After the last step has run, before the new components have started.
Event<Scene&>& Loaded();

/// After its objects have been destroyed.
Event<Scene&>& Unloaded();

/// Main-thread time a frame may spend attaching or removing objects. One step always runs.
void SetFrameBudget(double seconds);

} // namespace Scenes
} // namespace Zolvan
