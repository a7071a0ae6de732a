/*
 * Compares what is to be drawn with what the last update drew, and rewrites the overlay only when
 * the two differ. Items are appended in draw order, and each one either joins the last batch or
 * opens a new one.
 */
#include "engine/ui/UiBatcher.h"

#include "engine/render/Overlay.h"
#include "engine/ui/UiGraphic.h"

namespace Zolvan {

bool UiBatcher::Update()
{
    previous.swap(current);
    current.clear();
    for (const UiDrawItem& item : list.Collect()) {
        // Transparent items are in the list for hit tests only.
        if (item.tint.a <= 0)
            continue;
        const UiMesh& mesh = item.graphic->MeshFor(item.placement);
        if (!mesh.indices.empty())
            current.push_back(
                {item, &mesh, item.graphic->MeshRevision(), item.graphic->MainTexture()});
    }
    // Meshes compare by address, so it is the revision that tells of one rebuilt in place.
    if (current == previous)
        return false;

    OverlayMesh& overlay = Overlay::Edit();
    overlay.vertices.clear();
    overlay.indices.clear();
    overlay.batches.clear();
    for (const Drawn& drawn : current)
        Append(drawn, overlay);
    return true;
}

void UiBatcher::Append(const Drawn& drawn, OverlayMesh& overlay)
{
    // Plain colour needs no texture, so it joins whatever batch is open.
    const auto joins = [&](const OverlayBatch& batch) {
        // A batch without a texture takes the first that comes: plain, picture A, plain make one
        // batch, and picture B opens another.
        return batch.clip == drawn.item.clip &&
               (!drawn.texture || !batch.texture || batch.texture == drawn.texture);
    };
    if (overlay.batches.empty() || !joins(overlay.batches.back()))
        overlay.batches.push_back({uint32_t(overlay.indices.size()), 0, nullptr, drawn.item.clip});
    OverlayBatch& batch = overlay.batches.back();
    if (drawn.texture)
        batch.texture = drawn.texture;
    batch.indexCount += uint32_t(drawn.mesh->indices.size());

    // Each mesh counts its vertices from 0. With 8 already in the overlay, its index 2 becomes 10.
    const auto first = uint32_t(overlay.vertices.size());
    for (const uint32_t index : drawn.mesh->indices)
        overlay.indices.push_back(first + index);
    const auto fillOf = [&](const UiVertex& vertex) {
        if (vertex.edge > 0)
            return OverlayFill::DistanceField;
        return vertex.textured && drawn.texture ? OverlayFill::Textured : OverlayFill::Solid;
    };
    for (const UiVertex& vertex : drawn.mesh->vertices)
        overlay.vertices.push_back({drawn.item.placement.ToScreen(vertex.position), vertex.uv,
                                    vertex.color * drawn.item.tint, fillOf(vertex),
                                    uint8_t(vertex.edge * 255)});
}

} // namespace Zolvan
