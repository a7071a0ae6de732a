/*
 * Gives elements access to the player, the game menu and the map through their HUD, and destroys
 * the world objects they created.
 */
#include "hud/HudElement.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/GameMenu.h"

namespace Zolvan {

HudElement::~HudElement()
{
    // An object may already have gone, for instance with its scene, so each reference is tested.
    for (const Ref<SceneObject>& object : worldObjects)
        if (object)
            object->Destroy();
}

SceneObject& HudElement::PlayerObject() const
{
    return Player().Object();
}

bool HudElement::PlayerAlive() const
{
    const Ref<NetworkHealth>& health = Player().health;
    // A player without a health component counts as alive.
    return !health || health->IsAlive();
}

UiButton& HudElement::AddMenuShortcut(std::string caption, std::function<void()> action)
{
    // Requires the menu to exist already, so its row must precede the caller's.
    return hud.Find<GameMenu>()->AddShortcut(std::move(caption), std::move(action));
}

SceneObject& HudElement::CreateWorldObject(std::string name)
{
    return *worldObjects.emplace_back(
        SceneObject::Create(std::move(name), PlayerObject().GetScene()));
}

void HudElement::ShowOnMap(SceneObject& target, std::string title, std::function<bool()> needed)
{
    // Clears the panels before the map opens.
    hud.Close();
    if (const auto journal = hud.Journal())
        journal->TrackTarget(target, std::move(title), std::move(needed));
    if (const auto map = hud.Navigation())
        map->Open();
}

} // namespace Zolvan
