/*
 * Applies the settings once when enabled and again whenever they change, until disabled. The
 * outline effect is added only when outlines are first wanted; later it is switched on or off, not
 * removed.
 */
#include "game/world/graphics/CityGraphicsCamera.h"

#include "engine/render/Camera.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/world/graphics/CityGraphics.h"

namespace Zolvan {

void CityGraphicsCamera::OnEnabled()
{
    CityGraphics::Changed().Subscribe(*this, &CityGraphicsCamera::Apply);
    Apply();
}

void CityGraphicsCamera::OnDisabled()
{
    CityGraphics::Changed().Unsubscribe(*this);
}

void CityGraphicsCamera::Apply()
{
    Require<Camera>().farClip = CityGraphics::TopDownDrawDistance();
    if (CityGraphics::Outlines() || Get<ComicOutlineEffect>())
        Object().GetOrAdd<ComicOutlineEffect>().SetEnabled(CityGraphics::Outlines());
}

} // namespace Zolvan
