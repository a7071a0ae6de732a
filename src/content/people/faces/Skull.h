#pragma once

#include "content/people/sculpt/Contour.h"

/// The head that all faces share, in the frame of "HeadRig". Only the jaw differs, so that any
/// hair fits any face.
namespace Zolvan::Skull {

constexpr float Chin = 0.022f;
constexpr float Widest = 0.165f;
constexpr float Crown = 0.262f;

/// `jaw` scales the width of the lower face.
Contour Slice(float y, float jaw = 1);

/// A point `lift` off the skin, at an angle from the front.
Vec3 Scalp(float degrees, float y, float lift, float jaw = 1);

} // namespace Zolvan::Skull
