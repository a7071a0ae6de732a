/*
 * Builds and inverts matrices, leaving projections, inverses and transposes to GLM. The bit casts
 * work because both types hold sixteen floats in column order.
 */
#include "engine/core/Mat4.h"

#include <glm/gtc/matrix_transform.hpp>

#include <bit>

namespace Zolvan {

Mat4 Mat4::Compose(Vec3 position, Quat q, Vec3 scale)
{
    // The columns are the turned axes and need a unit quaternion. For a quarter turn about y, with
    // y and w near 0.7071, this one is (0, 0, -1).
    const Vec4 right{1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.w * q.z),
                     2 * (q.x * q.z - q.w * q.y)};
    const Vec4 up{2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z),
                  2 * (q.y * q.z + q.w * q.x)};
    const Vec4 forward{2 * (q.x * q.z + q.w * q.y), 2 * (q.y * q.z - q.w * q.x),
                       1 - 2 * (q.x * q.x + q.y * q.y)};
    return {{right * scale.x,
             up * scale.y,
             forward * scale.z,
             {position.x, position.y, position.z, 1}}};
}

Mat4 Mat4::Perspective(float verticalDegrees, float aspect, float nearClip, float farClip)
{
    // Left-handed with depth from -1 to 1: the near plane lands on -1 and the far plane on 1.
    return std::bit_cast<Mat4>(
        glm::perspectiveLH_NO(Math::Radians(verticalDegrees), aspect, nearClip, farClip));
}

Mat4 Mat4::Orthographic(Vec2 min, Vec2 max, float nearClip, float farClip)
{
    return std::bit_cast<Mat4>(glm::orthoLH_NO(min.x, max.x, min.y, max.y, nearClip, farClip));
}

Mat4 Mat4::Inverse() const
{
    // Inverting in double precision loses less to rounding before the result returns to floats.
    return std::bit_cast<Mat4>(
        glm::mat4(glm::inverse(glm::dmat4(std::bit_cast<glm::mat4>(*this)))));
}

Mat4 Mat4::Transposed() const
{
    return std::bit_cast<Mat4>(glm::transpose(std::bit_cast<glm::mat4>(*this)));
}

} // namespace Zolvan
