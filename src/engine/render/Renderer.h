#pragma once

#include "engine/core/Bounds.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace Zolvan {

class DetailGroup;
class Mesh;
class SkinRenderer;
struct CameraView;

/// Anything that is drawn in the world. It shows while it is enabled, active and not forced off.
class Renderer : public Component {
public:
    /// One for each of the mesh's slots.
    MaterialList materials;
    /// Hides the renderer without touching its enabled switch, which belongs to its owner.
    bool forceOff = false;
    bool castShadows = true;
    bool receiveShadows = true;

    /// The first material, or null.
    std::shared_ptr<Material> MainMaterial() const;
    /// Replaces the first material, or adds it.
    void SetMainMaterial(std::shared_ptr<Material> material);

    /// Overrides for every slot. "_Color", "_EmissionColor" and "_MainTex" can be overridden.
    PropertyBlock& Properties() { return properties; }
    const PropertyBlock& Properties() const { return properties; }
    /// Overrides for one slot, which win over `Properties`.
    PropertyBlock& SlotProperties(size_t slot);

    /// Empty when there is nothing to draw.
    virtual Bounds WorldBounds() const = 0;

    /// Whether a camera had it in view in the last frame drawn.
    bool WasVisible() const;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    /// The mesh whose bounds are the renderer's own, so that culling need not wait for its recipe.
    virtual const std::shared_ptr<Mesh>* BoundingMesh() const { return nullptr; }
    /// What to draw for that view, or null.
    virtual const std::shared_ptr<Mesh>& MeshFor(const CameraView& view) = 0;
    /// Whether that mesh is relative to the camera's position, not in the object's frame.
    virtual bool FacesCamera() const { return false; }
    virtual const SkinRenderer* AsSkin() const { return nullptr; }

private:
    friend class DetailGroup;
    friend class VisibleSet;
    friend class DrawList;

    PropertyBlock properties;
    std::vector<PropertyBlock> slotProperties;
    /// The group that lists it, and one bit for each level it belongs to.
    Ref<DetailGroup> detailGroup;
    uint8_t detailLevels = 0;
    int64_t visibleInFrame = std::numeric_limits<int64_t>::min();
    size_t cullingSlot = 0;
};

} // namespace Zolvan
