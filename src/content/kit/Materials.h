#pragma once

#include "content/kit/Surface.h"
#include "engine/render/Material.h"

/// Materials that all content shares, so that the climate knows them by identity. Any thread may
/// ask for them; nobody changes them.
namespace Zolvan::Materials {

/// One material for each `Surface`, in its order. Slots that a mesh leaves empty cost nothing.
const MaterialList& Palette();
const std::shared_ptr<Material>& Of(Surface surface);

/// A plain lit material, made at the first request for its name and the same object after that.
std::shared_ptr<Material> Named(const std::string& name, Color color = {1, 1, 1, 1},
                                float glossiness = 0);

const std::shared_ptr<Material>& Water();
const std::shared_ptr<Material>& Sign();
/// Blends vertex colours over the ground: road markings, stains, contact shadows.
const std::shared_ptr<Material>& Decal();

/// What the climate treats as leaves, as grass and as windows.
MaterialList Leaves();
MaterialList Grounds();
MaterialList Windows();

} // namespace Zolvan::Materials
