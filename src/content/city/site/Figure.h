#pragma once

#include "content/kit/MeshBuilder.h"

#include <functional>

namespace Zolvan {

/// A level of detail, finest first. Scenery has the first two, landmarks all three.
enum class Detail : uint8_t { Fine, Coarse, Distant };

/// The lowest decoration setting at which optional detail shows.
enum class Decor : uint8_t { Extended = 1, Full = 2 };

/// Draws one thing in its own frame, in the shared palette. It runs later, on any thread, and on a
/// server only for `Site::ShellOf`, so it captures plain values only.
using Figure = std::function<void(MeshBuilder&, Detail)>;

/// A figure's mesh. Below the finest level, surfaces whose grain is lost at that distance are plain
/// and share a slot, which saves their draws.
MeshData Realize(const Figure& figure, Detail detail);

/// The number of sides for something round that has `finest` when seen close up.
constexpr int Sides(Detail detail, int finest)
{
    const int sides = finest >> static_cast<int>(detail);
    return sides < 4 ? 4 : sides;
}

/// The upright cylinder round a figure's origin that holds all of it.
struct Reach {
    float radius;
    float height;
    float depth = 1;
};

} // namespace Zolvan
