/*
 * Splits a skinned mesh into the part that chosen limbs move and the rest. `Slice` walks the
 * triangles, asks `Weight` how strongly the masked limbs hold their corners, and copies the
 * vertices of those it keeps into a new mesh. Two calls with the same mask and opposite `detached`
 * share out the triangles without overlap.
 */
#include "game/conflict/health/LimbMeshes.h"

#include "game/conflict/health/LimbInjury.h"

namespace Zolvan {
namespace {

/// Each limb has three bones in a row, in the order of the limbs' numbers.
constexpr int FirstLimbBone = 2;
constexpr int BonesPerLimb = 3;
constexpr uint32_t NotCopied = ~0u;

template <class T>
void CopyIfPresent(const std::vector<T>& from, uint32_t index, std::vector<T>& to)
{
    // An absent attribute stays absent; a present one grows in step with the positions.
    if (!from.empty())
        to.push_back(from[index]);
}

} // namespace

float LimbMeshes::Weight(const BoneWeights& weights, uint8_t mask)
{
    float sum = 0;
    for (size_t i = 0; i < weights.bones.size(); ++i) {
        // Bones 5 to 7 give limb 1, for example. The sign needs its own test below, since bone 1
        // gives -1 / 3, which truncates to limb 0.
        const int bone = weights.bones[i] - FirstLimbBone;
        const int limb = bone / BonesPerLimb;
        if (bone >= 0 && limb < LimbInjury::LimbCount && mask & LimbInjury::Bit(limb))
            sum += weights.weights[i];
    }
    return sum;
}

std::shared_ptr<Mesh> LimbMeshes::Slice(const Mesh& source, uint8_t mask, bool detached,
                                        const MeshData* baked)
{
    const MeshData& whole = source.Data();
    const MeshData& shape = baked ? *baked : whole;
    MeshData part;
    part.bindPoses = whole.bindPoses;
    // The names go in first so that `copyOf` can append offsets under the same index. With `baked`
    // the list stays empty.
    if (!baked) {
        for (const BlendShape& blend : whole.blendShapes)
            part.blendShapes.push_back({.name = blend.name});
    }

    std::vector<uint32_t> copies(whole.positions.size(), NotCopied);
    const auto copyOf = [&](uint32_t vertex) {
        // A vertex is copied on its first use and shared after that, so the part holds no unused
        // vertices.
        if (copies[vertex] == NotCopied) {
            copies[vertex] = static_cast<uint32_t>(part.positions.size());
            part.positions.push_back(shape.positions[vertex]);
            CopyIfPresent(shape.normals, vertex, part.normals);
            CopyIfPresent(whole.uvs, vertex, part.uvs);
            CopyIfPresent(whole.colors, vertex, part.colors);
            CopyIfPresent(whole.boneWeights, vertex, part.boneWeights);
            for (size_t i = 0; i < part.blendShapes.size(); ++i)
                CopyIfPresent(whole.blendShapes[i].offsets, vertex, part.blendShapes[i].offsets);
        }
        return copies[vertex];
    };

    for (const std::vector<uint32_t>& indices : whole.submeshes) {
        // Added even if no triangle lands in it, so that submesh numbers still match the source's.
        std::vector<uint32_t>& kept = part.submeshes.emplace_back();
        for (size_t first = 0; first + 2 < indices.size(); first += 3) {
            const std::span triangle(&indices[first], 3);
            float weight = 0;
            for (const uint32_t vertex : triangle)
                weight += Weight(whole.boneWeights.at(vertex), mask);
            // Corners of 1, 0.6 and 0 average 0.53, so that triangle is detached; one at exactly
            // half stays with the rest.
            if ((weight / 3 > 0.5f) != detached)
                continue;
            for (const uint32_t vertex : triangle)
                kept.push_back(copyOf(vertex));
        }
    }
    return Mesh::Create(source.Name() + (detached ? "_Detached" : "_Injured"), std::move(part));
}

} // namespace Zolvan
