#pragma once

#include "engine/physics/Collider.h"

namespace Zolvan {

/// A sphere; it grows with the largest of its object's scales.
class SphereCollider final : public Collider {
public:
    float Radius() const { return shape.radius; }
    void SetRadius(float value)
    {
        shape.radius = value;
        ShapeChanged();
    }

    ColliderShape Shape() const override { return shape; }

private:
    SphereShape shape;
};

} // namespace Zolvan
