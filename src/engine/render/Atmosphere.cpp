/*
 * Keeps the one Atmosphere of the process, made on first use.
 */
#include "engine/render/Atmosphere.h"

namespace Zolvan {

Atmosphere& Atmosphere::Current()
{
    static Atmosphere current;
    return current;
}

} // namespace Zolvan
