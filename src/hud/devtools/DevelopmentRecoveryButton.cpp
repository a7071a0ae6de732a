/*
 * Shows the button only where NetworkHealth allows development recovery. A click does nothing
 * until the client has started, then requests recovery for those of its network objects that have
 * health and that it owns.
 */
#include "hud/devtools/DevelopmentRecoveryButton.h"

#include "engine/net/NetworkManager.h"
#include "engine/ui/UiButton.h"
#include "game/conflict/health/NetworkHealth.h"

namespace Zolvan {

void DevelopmentRecoveryButton::Recover()
{
    if (!networkManager->Client().Started())
        return;
    for (const auto& health : networkManager->Client().Objects().With<NetworkHealth>())
        if (health->IsOwner())
            health->RequestDevelopmentRecovery();
}

void DevelopmentRecoveryButton::OnCreated()
{
    button->Object().SetActive(NetworkHealth::DevelopmentRecoveryAllowed());
    button->Clicked.Subscribe(*this, &DevelopmentRecoveryButton::Recover);
}

} // namespace Zolvan
