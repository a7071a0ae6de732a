#pragma once

#include <cstdint>

namespace Zolvan {

/// What sets one face apart. Lengths are in metres; the rest are factors, 1 being average.
struct FaceFeatures {
    enum class Beard : uint8_t { None, Stubble, Full };

    bool female = false;
    float jaw = 1;
    float eyeHeight = 1;
    float eyeSlant = 0.001f; ///< How much higher the outer corner is than the middle.
    uint32_t iris = 0x5a3a22;
    float browThickness = 0.006f;
    float browArch = 0.003f;
    float nose = 1;
    float lips = 1;
    uint32_t lipTint = 0xe8b4ac; ///< Multiplies the skin.
    Beard beard = Beard::None;
};

} // namespace Zolvan
