/*
 * Gives the game its functions for scenes, nearly all of them thin calls into the one SceneLoader,
 * which holds the open scenes, queue, events and budget. Kept here is the table of recipes, from
 * which loading by name takes its recipe. Waiting on an operation polls the progress record it
 * shares with the loader.
 */
#include "engine/scene/Scenes.h"

#include "engine/scene/SceneLoader.h"

#include <map>

namespace Zolvan {
namespace {

// The transparent comparison lets a string_view be looked up without building a string. The map
// sorts by name, so registeredNames keeps the order of registration.
std::map<std::string, SceneRecipe, std::less<>> recipes;
std::vector<std::string> registeredNames;

SceneRecipe RecipeOf(std::string_view name)
{
    const auto found = recipes.find(name);
    // An unknown name gives an empty function, which the loader turns into the operation's error.
    return found != recipes.end() ? found->second : nullptr;
}

} // namespace

Wait SceneOperation::operator co_await() const
{
    // The copy shares ownership of the progress, so waiting on a temporary operation is fine.
    return Until([operation = *this] { return operation.Done(); });
}

namespace Scenes {

void Register(std::string name, SceneRecipe recipe)
{
    // True only for a new name. Registering a name again replaces its recipe and keeps its place
    // in the list.
    if (recipes.insert_or_assign(name, std::move(recipe)).second)
        registeredNames.push_back(std::move(name));
}

bool IsRegistered(std::string_view name)
{
    return recipes.contains(name);
}
const std::vector<std::string>& RegisteredNames()
{
    return registeredNames;
}

SceneOperation Load(std::string_view name)
{
    return SceneLoader::Instance().Load(std::string(name), RecipeOf(name));
}
SceneOperation Unload(Scene& scene)
{
    return SceneLoader::Instance().Unload(scene);
}
Scene& LoadNow(std::string_view name)
{
    return SceneLoader::Instance().LoadNow(std::string(name), RecipeOf(name));
}

Scene& Create(std::string name)
{
    // A recipe that adds no steps takes the usual loading path.
    return SceneLoader::Instance().LoadNow(std::move(name), [](ScenePlan&) {});
}

Ref<Scene> Find(std::string_view name)
{
    for (const auto& scene : SceneLoader::Instance().OpenScenes())
        if (scene->IsLoaded() && scene->Name() == name)
            return *scene;
    return nullptr;
}

std::vector<Ref<Scene>> All()
{
    std::vector<Ref<Scene>> loaded;
    for (const auto& scene : SceneLoader::Instance().OpenScenes())
        if (scene->IsLoaded())
            loaded.emplace_back(*scene);
    return loaded;
}

Scene& Active()
{
    const Ref<Scene>& active = SceneLoader::Instance().active;
    // The stored reference is not cleared here, so a scene made active while still loading takes
    // over once it counts as loaded.
    return active && active->IsLoaded() ? *active : Persistent();
}

void SetActive(Scene& scene)
{
    SceneLoader::Instance().active = scene;
}
Scene& Persistent()
{
    return SceneLoader::Instance().persistent;
}
Event<>& StepRan()
{
    return SceneLoader::Instance().StepRan;
}

Event<Scene&>& Loaded()
{
    return SceneLoader::Instance().Loaded;
}
Event<Scene&>& Unloaded()
{
    return SceneLoader::Instance().Unloaded;
}
void SetFrameBudget(double seconds)
{
    SceneLoader::Instance().budgetSeconds = seconds;
}

} // namespace Scenes
} // namespace Zolvan
