#pragma once

#include "game/shared/UiKit.h"
#include "hud/CompactCityHud.h"

namespace Zolvan {

/// One piece of the HUD with its own objects and state. Its constructor builds it under the HUD's
/// object; it shows replicated state and sends requests, and decides nothing.
class HudElement : public Tracked {
public:
    /// Destroys the objects made by `CreateWorldObject`.
    virtual ~HudElement();

    /// After every frame's updates. `free` is true while no view holds the player's input.
    virtual void Update(bool /*free*/) {}
    /// The HUD has been switched off.
    virtual void Reset() {}
    /// True while this element shows in place of the task line.
    virtual bool ReplacesTaskLine() const { return false; }

protected:
    explicit HudElement(CompactCityHud& hud) : hud(hud) {}

    NetworkPlayer& Player() const { return *hud.player; }
    SceneObject& PlayerObject() const;
    bool PlayerAlive() const;

    /// A component of the player object; empty when it has none.
    template <class T>
    Ref<T> Own() const
    {
        return PlayerObject().Get<T>();
    }

    /// A component anywhere below the player object, active or not.
    template <class T>
    Ref<T> OwnChild() const
    {
        return PlayerObject().GetInChildren<T>(Inactive::Include);
    }

    /// Adds a button to the game menu, whose page table places it by its caption.
    UiButton& AddMenuShortcut(std::string caption, std::function<void()> action);

    /// A marker or a target in the player's scene that goes with the HUD.
    SceneObject& CreateWorldObject(std::string name);
    /// Has the journal track `target`, until it is no longer `needed`, and opens the city map in
    /// place of whatever is open.
    void ShowOnMap(SceneObject& target, std::string title, std::function<bool()> needed = {});

    CompactCityHud& hud;

private:
    std::vector<Ref<SceneObject>> worldObjects;
};

} // namespace Zolvan
