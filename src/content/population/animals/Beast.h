#pragma once

#include "content/people/sculpt/Sculpt.h"
#include "game/population/animals/NaturalAnimalCatalog.h"

namespace Zolvan {

/// The build of a four-legged animal, in metres. It faces +z and stands on y 0.
struct Beast {
    enum class Ears : uint8_t { Pointed, Round, Drooping, Fans };
    static constexpr size_t CoatSlot = 0;
    static constexpr size_t PlainSlot = 1;

    CityAnimalKind kind = CityAnimalKind::Cat;
    float hip = 0;    ///< The height of the legs' upper joints.
    float length = 0; ///< From the hind legs to the fore legs.
    Vec2 girth;       ///< Half the trunk's width and height.
    float legRadius = 0;
    Vec2 neck; ///< How far the head is ahead of and above the shoulders.
    float neckRadius = 0;
    float headRadius = 0;
    Vec2 muzzle;         ///< Its length and radius, in head radii.
    float headPitch = 0; ///< Degrees down.
    Ears ears = Ears::Round;
    float earSize = 0.5f; ///< In head radii.
    Vec2 tail;            ///< Its tip, behind and above its root.
    float tailRadius = 0;
    uint32_t muzzleColor = 0;
    uint32_t footColor = 0;
    /// The colour of its side at (z, y).
    Color (*coat)(const Beast&, Vec2) = nullptr;
    /// Adds manes, horns and the like. Optional.
    void (*ornament)(const Beast&, Sculpt&) = nullptr;

    float TrunkHeight() const { return hip + 0.3f * girth.y; }
    Vec3 NeckBase() const { return {0, TrunkHeight() + 0.1f * girth.y, 0.46f * length}; }
    Vec3 Head() const { return NeckBase() + Vec3{0, neck.y, neck.x}; }
    Vec3 TailRoot() const
    {
        return {0, TrunkHeight() + 0.5f * girth.y, -length / 2 - 0.55f * girth.y};
    }

    /// A point given in head radii, in the frame of the tilted head.
    Vec3 OnHead(Vec3 point) const
    {
        return Head() + Quat::Euler(headPitch, 0, 0) * point * headRadius;
    }
    /// The bones of a point on the neck.
    BoneWeights OnNeck(Vec3 point) const;

    /// The joints of an elephant's trunk, then its tip. Empty for any other animal.
    std::vector<Vec3> TrunkLine() const;
    Bounds Extent() const;

    NaturalAnimalModel Model() const;
};

/// Gives a sculpted animal the bind poses of its joints.
MeshData BindToPivots(MeshData mesh, const std::vector<Vec3>& pivots);

} // namespace Zolvan
