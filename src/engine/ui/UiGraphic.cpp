/*
 * Keeps the last mesh built and builds anew only when its shape, colour or pixel size changed.
 */
#include "engine/ui/UiGraphic.h"

namespace Zolvan {
namespace {

uint64_t lastRevision = 0;

} // namespace

const UiMesh& UiGraphic::MeshFor(const UiPlacement& placement)
{
    const float density = placement.PixelsPerUnit();
    const float pixel = density > 0 ? 1 / density : 1;
    // Asked even when the mesh is stale, so that the override's record of its fields keeps up.
    const bool changed = NoteChanges();
    if (!changed && !stale && placement.local == builtRect && color == builtColor &&
        pixel == built.pixel)
        return built;

    stale = false;
    builtRect = placement.local;
    builtColor = color;
    // One counter serves all graphics, so no two builds share a number.
    revision = ++lastRevision;
    built.Clear();
    built.pixel = pixel;
    BuildMesh(built, builtRect);
    return built;
}

} // namespace Zolvan
