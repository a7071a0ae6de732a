#pragma once

#include "content/kit/MeshBuilder.h"
#include <optional>
#include <string>
#include <vector>

namespace Zolvan {

/// A car's body in metres, standing on y 0 and facing +z. Liveries share it.
struct CarShape {
    /// The glass house. Its four places are along z.
    struct Cabin {
        float screenFoot;
        float roofFront;
        float roofRear;
        float rearFoot;
        float height;
        float lean = 0.17f;              ///< How far the side glass leans in.
        std::vector<float> pillars = {}; ///< Between the side windows; the doors end there too.
        float rearPillar = 0.16f;        ///< Its width.
        bool open = false;               ///< A windscreen only.
    };

    /// Of the meshes: "<name>Body_LOD0" and "<name>Wheel_LOD0".
    std::string name;
    /// The top of the lower body as (z, y), from tail to nose.
    Outline deck;
    float halfWidth = 0.9f;
    float sill = 0.22f;
    /// 1 for soft corners and bulging sides, near 0 for a box.
    float roundness = 1;
    Cabin cabin;
    /// Along z, the front one first. None for a car that hovers.
    std::vector<float> axles;
    float wheelRadius = 0.33f;
    bool roundLamps = false;
    /// Black arches and bumpers, and steel wheels.
    bool rugged = false;
    Color upholstery{0.22f, 0.22f, 0.25f};
    /// The height of the collider, where something rises above the cabin.
    std::optional<float> loadHeight;
    /// Draws what only this model has. Level 0 is the finest of three.
    void (*fittings)(MeshBuilder& mesh, const CarShape& shape, int level) = nullptr;

    float Nose() const { return deck.back().x; }
    float Tail() const { return deck.front().x; }
    float DeckAt(float z) const;
    /// The lower edge of the side, which rises over the wheels.
    float HemAt(float z) const;
    /// The point of the right side's skin at that height, or that far off it.
    Vec3 Side(float z, float y, float proud = 0) const;

    float ArchRadius() const { return wheelRadius + 0.065f; }
    float WheelWidth() const { return wheelRadius * 0.68f; }
    /// The middle of the right lamp at the nose (1) or the tail (-1).
    Vec3 Lamp(int end) const;
    Vec3 DriverHips() const;
    Vec3 SteeringWheel() const { return DriverHips() + Vec3{0, 0.4f, 0.42f}; }
};

} // namespace Zolvan
