#pragma once

#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"
#include "scenarios/harness/OnExit.h"

namespace Zolvan {

/// When the result ends, the graphics are as they are now and the climate shows no preview. Nothing
/// is stored.
inline OnExit KeepLook()
{
    return OnExit([mode = CityGraphics::Mode(), settings = CityGraphics::Current()] {
        if (const Ref<WorldClimate> climate = WorldClimate::Active())
            climate->ClearPreview();
        if (mode == CityGraphicsMode::Custom)
            CityGraphics::ApplyCustom(settings, false);
        else
            CityGraphics::Select(mode, false);
    });
}

} // namespace Zolvan
