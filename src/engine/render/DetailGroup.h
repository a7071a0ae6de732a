#pragma once

#include "engine/core/Vec3.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

namespace Zolvan {

class Renderer;
struct CameraView;

struct DetailLevel {
    /// The level shows while the group covers at least this share of the screen's height. Below
    /// the last level's share nothing shows, so 0 there means never culled.
    float screenHeight = 0;
    std::vector<Ref<Renderer>> renderers;
};

/// Shows one of up to eight levels of detail, finest first, by how large it is on the screen.
/// While it is disabled or inactive its renderers all show.
class DetailGroup final : public Component {
public:
    /// The shadow of each level is cast by the next one, and the last has none; unless it is
    /// forced.
    bool coarserShadows = false;

    const std::vector<DetailLevel>& Levels() const { return levels; }
    size_t LevelCount() const { return levels.size(); }
    /// A renderer may be in several levels, but only in one group.
    void SetLevels(std::vector<DetailLevel> value);

    /// Gives the centre and the largest extent in the object's own frame. Without this they are
    /// measured from the first level when first needed, which builds its meshes unless their
    /// bounds are known.
    void SetExtent(const Vec3& localCenter, float size);
    Vec3 LocalCenter() const;
    float Size() const;

    /// Shows that level at any distance; none gives the choice back.
    void ForceLevel(std::optional<int> level) { forced = level; }

    /// The level for that view, or -1 when it is too small to draw.
    int LevelFor(const CameraView& view) const;

private:
    friend class VisibleSet;

    struct Extent {
        Vec3 center;
        float size;
    };

    void ReleaseRenderers();
    Extent Measured() const;

    std::vector<DetailLevel> levels;
    mutable std::optional<Extent> extent;
    std::optional<int> forced;
};

} // namespace Zolvan
