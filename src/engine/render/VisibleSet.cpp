/*
 * Keeps one list of enabled renderers for the whole process and picks from it what a camera has to
 * consider. Gather tests each renderer in turn for its layer, level of detail, known bounds, range
 * and size on screen, and records the survivors with what they may do: show, cast a shadow, or
 * neither for now. The list must not change while Gather walks it, so a builder may not enable or
 * disable renderers.
 */
#include "engine/render/VisibleSet.h"

#include "engine/render/CameraView.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"

namespace Zolvan {
namespace {

/// What covers less of the screen's height than this, a few pixels, is not worth a draw.
constexpr float SmallestShare = 0.006f;
/// Below this its shadow is a blur that nobody misses.
constexpr float SmallestCasterShare = 0.03f;

/// Never destroyed: renderers that outlive the scenes leave it as the process ends.
std::vector<Renderer*>& Enlisted()
{
    static auto& renderers = *new std::vector<Renderer*>;
    return renderers;
}

} // namespace

void VisibleSet::Enlist(Renderer& renderer)
{
    renderer.cullingSlot = Enlisted().size();
    Enlisted().push_back(&renderer);
}

void VisibleSet::Dismiss(Renderer& renderer)
{
    // The last renderer fills the gap, so removal takes no search: dismissing A from A, B, C
    // leaves C, B, with C now in slot 0. The renderer must be enlisted. If it is the last itself,
    // it is just popped.
    Renderer* last = Enlisted().back();
    last->cullingSlot = renderer.cullingSlot;
    Enlisted()[renderer.cullingSlot] = last;
    Enlisted().pop_back();
}

bool VisibleSet::Measurable(const Renderer& renderer, const Builder& build)
{
    const std::shared_ptr<Mesh>* mesh = renderer.BoundingMesh();
    // The builder is reached only for a mesh that exists and whose bounds are unknown.
    return !mesh || !*mesh || (*mesh)->BoundsKnown() || build(*mesh);
}

VisibleSet::Role VisibleSet::RoleOf(const Renderer& renderer, const CameraView& view,
                                    const Builder& build)
{
    const DetailGroup* group = renderer.detailGroup.Get();
    if (!group || !group->ActiveAndEnabled())
        return {true, true};

    // A group without a set extent waits until its finest renderers have bounds; until then the
    // empty role keeps this renderer out.
    if (!group->extent) {
        for (const Ref<Renderer>& finest : group->Levels().front().renderers) {
            if (finest && !Measurable(*finest, build))
                return {};
        }
    }
    const int level = group->LevelFor(view);
    // Bit n stands for level n. At level 0 with coarser shadows, a renderer with the bits 0b10
    // casts but does not show. A negative level allows neither, and is tested before the shift.
    const auto listedAt = [&](int at) { return level >= 0 && (renderer.detailLevels >> at & 1); };
    const bool coarser = group->coarserShadows && !group->forced;
    return {listedAt(level), listedAt(level + coarser)};
}

void VisibleSet::Gather(const CameraView& view, const Builder& build)
{
    // The far plane's corners lie farther away, but the fog goes by range and has closed by then.
    const float rangeSquared = Math::Square(view.farClip);
    // The view's height at distance 1, made smaller by a larger bias so that smaller things pass.
    const float viewHeight = 2 * view.halfExtent.y / RenderQuality::Current().detailBias;
    const int64_t frame = Clock::FrameCount();

    entries.clear();
    for (Renderer* renderer : Enlisted()) {
        if (renderer->forceOff || !(view.layerMask >> renderer->Object().Layer() & 1))
            continue;
        const Role role = RoleOf(*renderer, view, build);
        if (!(role.shows || role.casts) || !Measurable(*renderer, build))
            continue;
        const Bounds bounds = renderer->WorldBounds();
        const float distanceSquared = bounds.DistanceSquaredTo(view.position);
        // Written as a negated comparison so that a distance that is not a number is turned away
        // too.
        if (bounds.IsEmpty() || !(distanceSquared <= rangeSquared))
            continue;
        // Compares the box's diagonal with a share of the view's height at that distance, in
        // squares to save the roots. With a viewHeight of 1 and a distance of 100, it takes 0.6 to
        // be drawn and 3 to cast.
        const auto covers = [&](float share) {
            return bounds.Size().LengthSquared() >=
                   distanceSquared * Math::Square(share * viewHeight);
        };
        if (!covers(SmallestShare))
            continue;

        const bool inView = role.shows && view.Sees(bounds);
        if (inView)
            renderer->visibleInFrame = frame;
        const bool casts = role.casts && renderer->castShadows && covers(SmallestCasterShare);
        // An entry with both flags false is kept as well: DrawList uses it to prepare the mesh
        // ahead of time.
        entries.push_back({renderer, bounds, inView, casts});
    }
}

} // namespace Zolvan
