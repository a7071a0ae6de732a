/*
 * Switches the site's scaffold, buildings and old roof on this client to match the viewer's
 * ledger, or an empty one without a viewer.
 */
#include "game/economy/business/BusinessSitePresentation.h"

#include "engine/render/Renderer.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

void BusinessSitePresentation::OnFrame()
{
    const Ref<NetworkPlayer> viewer = NetworkPlayer::Local();
    const BusinessLedger ledger =
        viewer ? viewer->Require<NetworkBusiness>().State() : BusinessLedger{};
    // Both fields start at -1, which no valid ledger holds, so the first frame sets everything.
    if (ledger.owned == level && ledger.building == building)
        return;

    level = ledger.owned;
    building = ledger.building;
    scaffold->SetActive(building > 0);
    pavilion->SetActive(level == 2);
    cafe->SetActive(level > 2);
    if (oldRoof)
        oldRoof->SetEnabled(level < 2);
}

} // namespace Zolvan
