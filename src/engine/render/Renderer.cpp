/*
 * Keeps a renderer's material and override lists long enough for the slot asked for, and has it in
 * the culling list from the time it is enabled until it is disabled.
 */
#include "engine/render/Renderer.h"

#include "engine/render/VisibleSet.h"

namespace Zolvan {

std::shared_ptr<Material> Renderer::MainMaterial() const
{
    return materials.empty() ? nullptr : materials.front();
}

void Renderer::SetMainMaterial(std::shared_ptr<Material> material)
{
    if (materials.empty())
        materials.emplace_back();
    materials.front() = std::move(material);
}

PropertyBlock& Renderer::SlotProperties(size_t slot)
{
    // Growing may move the blocks, so a reference from an earlier call must not be kept.
    if (slot >= slotProperties.size())
        slotProperties.resize(slot + 1);
    return slotProperties[slot];
}

bool Renderer::WasVisible() const
{
    // A mark from the frame before the current one still counts.
    return visibleInFrame >= Clock::FrameCount() - 1;
}

void Renderer::OnEnabled()
{
    VisibleSet::Enlist(*this);
}

void Renderer::OnDisabled()
{
    VisibleSet::Dismiss(*this);
}

} // namespace Zolvan
