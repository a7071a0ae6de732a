/*
 * Shows or hides a list of renderers when the component is enabled and whenever the graphics
 * settings change.
 */
#include "game/world/graphics/CityDecoration.h"

#include "engine/render/Renderer.h"
#include "game/world/graphics/CityGraphics.h"

namespace Zolvan {

void CityDecoration::OnCreated()
{
    // Gathered once, with inactive children; renderers added later are not affected.
    renderers = Object().GetAllInChildren<Renderer>(Inactive::Include);
}

void CityDecoration::OnEnabled()
{
    CityGraphics::Changed().Subscribe(*this, &CityDecoration::Apply);
    // Catches up on changes missed while unsubscribed.
    Apply();
}

void CityDecoration::OnDisabled()
{
    CityGraphics::Changed().Unsubscribe(*this);
}

void CityDecoration::Apply()
{
    const bool shown = !CityGraphics::Headless() && CityGraphics::Decoration() >= minimumQuality;
    for (const Ref<Renderer>& renderer : renderers) {
        // A renderer may have been destroyed since it was gathered.
        if (renderer)
            renderer->SetEnabled(shown);
    }
}

} // namespace Zolvan
