#pragma once

#include "engine/physics/Collider.h"

namespace Zolvan {

/// A box of the given full size around the centre.
class BoxCollider final : public Collider {
public:
    Vec3 Size() const { return shape.size; }
    void SetSize(Vec3 value)
    {
        shape.size = value;
        ShapeChanged();
    }

    ColliderShape Shape() const override { return shape; }

private:
    BoxShape shape;
};

} // namespace Zolvan
