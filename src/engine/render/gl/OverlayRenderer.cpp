/*
 * Draws the interface as one shared mesh, cut into batches that each have their own index range,
 * clip and texture. The constructor records the vertex layout once; Draw binds it, uploads the
 * mesh if its revision has changed, sets the blending state and issues one draw call for each
 * batch. Without a linked program nothing is drawn.
 */
#include "engine/render/gl/OverlayRenderer.h"

#include "engine/render/Overlay.h"
#include "engine/render/gl/VertexLayout.h"

namespace Zolvan {

OverlayRenderer::OverlayRenderer(GpuAssets& assets, Programs& programs,
                                 Graphics::FrameStatistics& statistics)
    : assets(assets), programs(programs), statistics(statistics)
{
    constexpr size_t Stride = sizeof(OverlayVertex);
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    DescribeAttribute(0, 2, GL_FLOAT, false, Stride, offsetof(OverlayVertex, position));
    DescribeAttribute(1, 2, GL_FLOAT, false, Stride, offsetof(OverlayVertex, uv));
    DescribeAttribute(2, 4, GL_UNSIGNED_BYTE, true, Stride, offsetof(OverlayVertex, color));
    DescribeAttribute(3, 2, GL_UNSIGNED_BYTE, false, Stride, offsetof(OverlayVertex, fill));
}

void OverlayRenderer::Upload()
{
    // A second drawing of the same revision, such as one for a picture, finds the buffers filled
    // and uploads nothing.
    if (std::exchange(uploadedRevision, Overlay::Revision()) == Overlay::Revision())
        return;
    const OverlayMesh& mesh = Overlay::Current();
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, mesh.vertices.size() * sizeof(OverlayVertex),
                 mesh.vertices.data(), GL_DYNAMIC_DRAW);
    // The index buffer belongs to the bound vertex array, so Draw must bind `layout` before it
    // calls this.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.indices.size() * sizeof(uint32_t),
                 mesh.indices.data(), GL_DYNAMIC_DRAW);
}

void OverlayRenderer::Draw(Vec2 screenSize)
{
    const Program& program = programs.Get(Programs::Interface);
    if (!program.linked)
        return;

    glBindVertexArray(layout);
    Upload();
    glUseProgram(program.object);
    glUniform2f(program.screenSize, screenSize.x, screenSize.y);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // The last two factors keep the framebuffer's alpha as it was; only the colours blend.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glEnable(GL_SCISSOR_TEST);

    for (const OverlayBatch& batch : Overlay::Current().batches) {
        const Rect screen = Rect::Between({0, 0}, screenSize);
        const Rect clip = batch.clip.value_or(screen).Intersection(screen);
        const int left = Math::RoundToInt(clip.x);
        const int bottom = Math::RoundToInt(clip.y);
        // Edges are rounded, not sizes, so that neighbouring clips meet. From 10.4 to 30.8 becomes
        // 10 to 31, and a clip that starts at 30.8 starts at 31 too.
        glScissor(left, bottom, Math::RoundToInt(clip.Max().x) - left,
                  Math::RoundToInt(clip.Max().y) - bottom);

        Texture* texture = &white;
        if (batch.texture)
            texture = assets.Prepare(batch.texture) ? batch.texture.get() : &clear;
        assets.Bind(*texture, GpuAssets::Use::Interface);
        glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
        ++statistics.drawCalls;
        statistics.triangles += batch.indexCount / 3;
    }
    // Left on, the scissor would also cut later clears and blits.
    glDisable(GL_SCISSOR_TEST);
}

} // namespace Zolvan
