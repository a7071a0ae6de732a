#pragma once

#include "engine/scene/Component.h"

#include <array>

namespace Zolvan {

class NetworkCombat;
class UiButton;
class UiText;

/// The owner's fighting buttons and keys. It adds the three boxing buttons beside `punch`.
class CombatHud final : public Component {
public:
    Ref<NetworkCombat> combat;
    Ref<UiButton> punch;
    Ref<UiButton> kick;
    Ref<UiButton> shoot;
    Ref<UiButton> reload;
    Ref<UiText> ammo;

    /// Talking and the chat share T with the trigger, and leave it to a player who can fire.
    static bool TakesFireKey(const SceneObject& player);

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnFrame() override;
    void RefreshWeaponControls(bool shown, bool ready);
    void RefreshCombinations(bool shown, bool ready);
    void ReadKeys(bool mayKick);

    std::array<Ref<UiButton>, 3> boxing;
};

} // namespace Zolvan
