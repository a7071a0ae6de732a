/*
 * Casts a ray through the cursor and intersects it with a horizontal plane to get an aiming
 * direction.
 */
#include "game/characters/input/MouseAim.h"

#include "engine/core/Rect.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"

namespace Zolvan {

std::optional<Vec3> MouseAim(const Camera& camera, Vec3 position, float planeHeight)
{
    const Vec2 cursor = Input::MousePosition();
    if (!Input::MousePresent() || !Rect::Between({}, camera.PixelSize()).Contains(cursor))
        return std::nullopt;

    const Ray ray = camera.ScreenRay(cursor);
    const float distance = (planeHeight - ray.origin.y) / ray.direction.y;
    // A level ray divides by zero, giving infinity or NaN, and a negative distance lies behind the
    // ray's origin.
    if (!std::isfinite(distance) || distance <= 0)
        return std::nullopt;
    return (ray.At(distance) - position).Flat();
}

} // namespace Zolvan
