/*
 * Pairs geometry that may be built late with a cached box and an edit counter. Edit drops the box,
 * and LocalBounds works it out again from the data when next asked.
 */
#include "engine/render/Mesh.h"

namespace Zolvan {

std::shared_ptr<Mesh> Mesh::Create(std::string name, MeshData data)
{
    return std::make_shared<Mesh>(std::move(name), std::move(data));
}

std::shared_ptr<Mesh> Mesh::FromRecipe(std::string name, Recipe recipe)
{
    return std::make_shared<Mesh>(std::move(name), std::move(recipe));
}

std::shared_ptr<Mesh> Mesh::FromRecipe(std::string name, const Bounds& bounds, Recipe recipe)
{
    auto mesh = FromRecipe(std::move(name), std::move(recipe));
    // Filling the cache here lets LocalBounds answer without running the recipe.
    mesh->bounds = bounds;
    return mesh;
}

Mesh::Mesh(std::string name, MeshData data) : name(std::move(name)), data(std::move(data)) {}

Mesh::Mesh(std::string name, Recipe recipe) : name(std::move(name)), data(std::move(recipe)) {}

MeshData& Mesh::Edit()
{
    // Call this again for each round of changes: writing through a kept reference moves neither
    // the counter nor the cached box.
    ++revision;
    bounds.reset();
    return data.Get();
}

const Bounds& Mesh::LocalBounds() const
{
    if (!bounds)
        bounds = Data().ComputeBounds();
    return *bounds;
}

std::shared_ptr<Mesh> Mesh::Copy(std::string copyName) const
{
    return Create(std::move(copyName), Data());
}

} // namespace Zolvan
