#include "engine/net/WireCodec.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Zolvan::WireCodec {
namespace {

constexpr int BitsPerPart = 10;
constexpr uint32_t PartMask = (1u << BitsPerPart) - 1;
/// The code of zero. An odd number of codes keeps the identity and pure yaws exact.
constexpr int Middle = 511;
/// No part but the largest of a unit quaternion exceeds 1/sqrt(2).
constexpr float CodesPerUnit = Middle * std::numbers::sqrt2_v<float>;

} // namespace

uint32_t PackRotation(const Quat& rotation)
{
    std::array parts{rotation.x, rotation.y, rotation.z, rotation.w};
    if (!std::ranges::all_of(parts, [](float part) { return std::isfinite(part); }) ||
        parts == std::array<float, 4>{})
        parts = {0, 0, 0, 1};

    const auto largest = std::ranges::max_element(parts, {}, [](float p) { return std::abs(p); });
    const float sign = *largest < 0 ? -1.0f : 1.0f;
    auto packed = static_cast<uint32_t>(largest - parts.begin());
    for (auto part = parts.begin(); part != parts.end(); ++part) {
        if (part == largest)
            continue;
        const float code = std::clamp<float>(*part * sign * CodesPerUnit, -Middle, Middle);
        packed = packed << BitsPerPart | static_cast<uint32_t>(std::lround(code) + Middle);
    }
    return packed;
}

Quat UnpackRotation(uint32_t packed)
{
    const int largest = static_cast<int>(packed >> 3 * BitsPerPart);
    std::array<float, 4> parts{};
    float squares = 0;
    for (int i = 3; i >= 0; --i) {
        if (i == largest)
            continue;
        parts[i] = static_cast<float>(static_cast<int>(packed & PartMask) - Middle) / CodesPerUnit;
        squares += parts[i] * parts[i];
        packed >>= BitsPerPart;
    }
    parts[largest] = std::sqrt(std::max(0.0f, 1 - squares));

    // Only a forged value is longer than one.
    const float length = std::sqrt(std::max(1.0f, squares));
    return Quat{parts[0] / length, parts[1] / length, parts[2] / length, parts[3] / length};
}

} // namespace Zolvan::WireCodec
