/*
 * Holds the process's one set of quality settings, created on first use.
 */
#include "engine/render/RenderQuality.h"

namespace Zolvan {

RenderQuality& RenderQuality::Current()
{
    static RenderQuality current;
    return current;
}

} // namespace Zolvan
