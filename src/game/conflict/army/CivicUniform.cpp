/*
 * Tries every late frame until the citizen has a visual that takes garments, then dresses it once;
 * later changes to `style` or `cloth` have no effect.
 */
#include "game/conflict/army/CivicUniform.h"

#include "game/characters/appearance/GarmentPresentation.h"
#include "game/population/citizens/AmbientCitizen.h"

namespace Zolvan {

void CivicUniform::OnLate()
{
    const Ref<AmbientCitizen> citizen = ready ? nullptr : Get<AmbientCitizen>();
    if (!citizen || !citizen->visual)
        return;
    if (const auto garments = GarmentPresentation::Ensure(*citizen->visual)) {
        garments->SetLook(style, 0, cloth);
        ready = true;
    }
}

} // namespace Zolvan
