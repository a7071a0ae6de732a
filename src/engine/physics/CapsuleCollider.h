#pragma once

#include "engine/physics/Collider.h"

namespace Zolvan {

/// A capsule along local y. The height includes both round ends.
class CapsuleCollider final : public Collider {
public:
    float Radius() const { return shape.radius; }
    void SetRadius(float value)
    {
        shape.radius = value;
        ShapeChanged();
    }

    float Height() const { return shape.height; }
    void SetHeight(float value)
    {
        shape.height = value;
        ShapeChanged();
    }

    ColliderShape Shape() const override { return shape; }

private:
    CapsuleShape shape;
};

} // namespace Zolvan
