/*
 * Seeds the shared generator from the system and draws points inside a sphere.
 */
#include "engine/core/Random.h"

#include <random>

namespace Zolvan {

Random& Random::Shared()
{
    static Random shared([] {
        std::random_device device;
        return uint64_t(device()) << 32 | device();
    }());
    return shared;
}

Vec3 Random::InUnitSphere()
{
    // Points in the cube's corners are redrawn, which keeps the distribution even.
    while (true) {
        const Vec3 point{Range(-1, 1), Range(-1, 1), Range(-1, 1)};
        if (point.LengthSquared() <= 1)
            return point;
    }
}

} // namespace Zolvan
