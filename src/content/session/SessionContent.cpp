/*
 * Registers the session's object templates and scenes under their names, so that other code can
 * ask for them by name. This has to happen before a scene is built that requires one of the
 * templates.
 */
#include "content/session/SessionContent.h"

#include "content/session/PlayerTemplate.h"
#include "content/session/SmallMaps.h"
#include "content/session/StartScene.h"
#include "content/session/Usables.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Scenes.h"
#include "game/session/connection/WorldSession.h"

namespace Zolvan {
namespace {

// Turns a single build function into a scene plan with one step. The lambda captures `build` by
// value, so it stays valid after this call returns.
void RegisterScene(std::string_view name, ScenePlan::Step build)
{
    Scenes::Register(std::string(name), [build](ScenePlan& plan) { plan.Add(build); });
}

} // namespace

void RegisterSessionContent()
{
    ObjectTemplate::Register(PlayerTemplateName, BuildPlayer);
    ObjectTemplate::Register(MedkitPickupName, BuildMedkitPickup);
    RegisterScene(StartSceneName, BuildStartScene);
    RegisterScene(WorldSession::RoomMap, BuildStarterRoom);
    RegisterScene(WorldSession::LegacyMap, BuildLegacyMap);
}

} // namespace Zolvan
