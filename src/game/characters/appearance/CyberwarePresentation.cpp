/*
 * Sets the implant meshes' enabled flags anew at each late step; a missing progression or a city
 * without implants hides them all.
 */
#include "game/characters/appearance/CyberwarePresentation.h"

#include "engine/render/Renderer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WorldArtDirection.h"

namespace Zolvan {

void CyberwarePresentation::OnLate()
{
    const auto progression =
        WorldArtDirection::ShowsImplants() ? Get<NetworkProgression>() : nullptr;
    // The order is the slot number in CyberwareState: 2 is dermis.
    const std::array slots = {&legs, &arms, &dermis, &reactor};
    for (int slot = 0; slot < CyberwareState::SlotCount; ++slot) {
        const bool shown = progression && progression->Cyberware().Active(slot) > 0;
        for (const Ref<Renderer>& implant : *slots[slot]) {
            if (implant)
                implant->SetEnabled(shown);
        }
    }
}

} // namespace Zolvan
