/*
 * Assigns renderers to levels of detail and picks the level for a view by comparing the group's
 * height with the view's height at its distance. SetLevels marks each renderer with its group and
 * a bit for each of its levels. The extent that LevelFor needs is measured once and then kept.
 */
#include "engine/render/DetailGroup.h"

#include "engine/render/CameraView.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"

#include <stdexcept>

namespace Zolvan {
namespace {

// Each level takes one bit of a renderer's detailLevels.
constexpr size_t MaximumLevels = 8;

float Largest(Vec3 v)
{
    return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)});
}

} // namespace

void DetailGroup::SetLevels(std::vector<DetailLevel> value)
{
    if (value.size() > MaximumLevels)
        throw std::invalid_argument("Too many levels of detail on " + Name());

    // Must come before the old list is replaced, or renderers dropped from it would still point
    // here.
    ReleaseRenderers();
    levels = std::move(value);
    for (size_t level = 0; level < levels.size(); ++level) {
        for (const Ref<Renderer>& renderer : levels[level].renderers) {
            if (!renderer)
                continue;
            // Clears old bits the first time a renderer is met; after that they add up, so one in
            // levels 0 and 1 ends with 1 | 2 = 3.
            if (renderer->detailGroup != this)
                renderer->detailLevels = 0;
            renderer->detailGroup = this;
            renderer->detailLevels |= 1 << level;
        }
    }
}

void DetailGroup::ReleaseRenderers()
{
    for (const DetailLevel& level : levels) {
        for (const Ref<Renderer>& renderer : level.renderers) {
            // A renderer that another group has since taken is left alone.
            if (renderer && renderer->detailGroup == this)
                renderer->detailGroup = nullptr;
        }
    }
}

void DetailGroup::SetExtent(const Vec3& localCenter, float size)
{
    extent = {localCenter, size};
}

Vec3 DetailGroup::LocalCenter() const
{
    return Measured().center;
}

float DetailGroup::Size() const
{
    return Measured().size;
}

DetailGroup::Extent DetailGroup::Measured() const
{
    if (extent)
        return *extent;

    Bounds bounds = Bounds::Empty();
    if (!levels.empty()) {
        for (const Ref<Renderer>& renderer : levels.front().renderers) {
            if (renderer)
                bounds.Include(renderer->WorldBounds());
        }
    }
    const float scale = Largest(Object().WorldScale());
    if (bounds.IsEmpty() || scale == 0)
        return {{}, 1};
    extent = {Object().PointToLocal(bounds.Center()), Largest(bounds.Size()) / scale};
    return *extent;
}

int DetailGroup::LevelFor(const CameraView& view) const
{
    const int last = int(levels.size()) - 1;
    // Without levels, last is -1, so even a forced level draws nothing.
    if (forced)
        return std::min(*forced, last);

    const RenderQuality& quality = RenderQuality::Current();
    const Extent measured = Measured();
    const Mat4& toWorld = Object().LocalToWorld();
    const float size = measured.size * toWorld.columns[1].XYZ().Length() * quality.detailBias;
    const float viewHeight =
        2 * view.halfExtent.y * Distance(toWorld.TransformPoint(measured.center), view.position);
    for (int level = 0; level <= last; ++level) {
        // With a bias of 1, a size of 2 in a view 10 high misses a share of 0.5 but meets 0.1. The
        // finest allowed level is applied only after a match, so it does not affect culling.
        if (size >= levels[level].screenHeight * viewHeight)
            return std::min(std::max(level, quality.finestDetailLevel), last);
    }
    return -1;
}

} // namespace Zolvan
