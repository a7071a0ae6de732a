/*
 * Attaches a shared mesh and its materials to a scene object and gives the mesh's box in world
 * space.
 */
#include "engine/render/MeshRenderer.h"

namespace Zolvan {

MeshRenderer& MeshRenderer::AddTo(SceneObject& object, std::shared_ptr<Mesh> mesh,
                                  MaterialList materials)
{
    auto& renderer = object.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = std::move(materials);
    return renderer;
}

Bounds MeshRenderer::WorldBounds() const
{
    // Asking for the box builds the mesh's data unless its bounds are known.
    return mesh ? mesh->LocalBounds().Transformed(Object().LocalToWorld()) : Bounds::Empty();
}

} // namespace Zolvan
