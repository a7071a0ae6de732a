#pragma once

#include "engine/render/Mesh.h"

namespace Zolvan {

/// Cuts meshes that are skinned to the humanoid rig. Masks are those of `LimbInjury`.
namespace LimbMeshes {

inline constexpr size_t RigBones = 15;

/// The share of a vertex that the masked limbs move.
float Weight(const BoneWeights& weights, uint8_t mask);

/// The triangles on the masked limbs (`detached`), or all the others. With `baked`, a posed copy
/// of the source, they are taken in that pose.
std::shared_ptr<Mesh> Slice(const Mesh& source, uint8_t mask, bool detached,
                            const MeshData* baked = nullptr);

} // namespace LimbMeshes

} // namespace Zolvan
