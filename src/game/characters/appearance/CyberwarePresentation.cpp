#include "game/characters/appearance/CyberwarePresentation.h"

#include "engine/render/Renderer.h"
#include "game/world/WorldArtDirection.h"

namespace Zolvan {

void CyberwarePresentation::OnLate()
{
    if (WorldArtDirection::ShowsImplants())
        return;
    for (const auto* set : {&legs, &arms, &dermis, &reactor}) {
        for (const Ref<Renderer>& implant : *set) {
            if (implant)
                implant->SetEnabled(false);
        }
    }
}

} // namespace Zolvan
