#pragma once

#include "engine/core/Ref.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Zolvan {

class Mesh;
class Renderer;
class SceneObject;

namespace FigureDetail {

/// Garments, faces, hair and eyes all come in this many levels, finest first.
constexpr size_t LevelCount = 3;

using Meshes = std::array<std::shared_ptr<Mesh>, LevelCount>;
using Renderers = std::array<Ref<Renderer>, LevelCount>;

/// Disables the pieces and takes them out of the figure's detail group.
void Retire(SceneObject& figure, std::span<const Ref<Renderer>> pieces);

/// Gives each level of the figure's detail group its renderer. Without a group only the finest is
/// left enabled.
void Install(SceneObject& figure, const Renderers& renderers);

} // namespace FigureDetail
} // namespace Zolvan
