/*
 * Holds the process's single overlay mesh, which Edit hands out with its old contents still in it.
 */
#include "engine/render/Overlay.h"

namespace Zolvan::Overlay {
namespace {

OverlayMesh mesh;
uint64_t revision = 0;

} // namespace

OverlayMesh& Edit()
{
    ++revision;
    return mesh;
}

const OverlayMesh& Current()
{
    return mesh;
}

uint64_t Revision()
{
    return revision;
}

} // namespace Zolvan::Overlay
