/*
 * Works out where an interface object lies on the screen from its anchors, pivot, offsets, scale
 * and rotation. `Placement` climbs to the root canvas and applies `PlacementIn` once for each
 * rectangle on the way back down. The other queries go through it and repeat that climb on each
 * call, so keep the result when several points are needed.
 */
#include "engine/ui/UiRect.h"

#include "engine/ui/UiCanvas.h"

namespace Zolvan {

UiRect& UiRect::Of(SceneObject& object)
{
    return object.GetOrAdd<UiRect>();
}

void UiRect::Place(Vec2 newPosition, Vec2 newSize, Vec2 anchor)
{
    anchorMin = anchorMax = anchor;
    position = newPosition;
    size = newSize;
}

void UiRect::Stretch(float inset)
{
    Span(Anchor::BottomLeft, Anchor::TopRight);
    SetOffsets({inset, inset}, {-inset, -inset});
}

void UiRect::Span(Vec2 newAnchorMin, Vec2 newAnchorMax)
{
    anchorMin = newAnchorMin;
    anchorMax = newAnchorMax;
    // With no size of its own the rectangle is exactly as large as the distance between its
    // anchors.
    position = size = Vec2::Zero;
}

Vec2 UiRect::OffsetMin() const
{
    return position - size * pivot;
}

void UiRect::SetOffsets(Vec2 min, Vec2 max)
{
    size = max - min;
    // Uses the new `size`, so the order matters. An inset of 10 gives size -20 and, with a centred
    // pivot, position 10 - 10 = 0.
    position = min + size * pivot;
}

UiPlacement UiRect::Placement() const
{
    if (const auto canvas = Get<UiCanvas>(); canvas && canvas->IsRoot())
        return canvas->ScreenPlacement();
    // Ancestors with neither component are skipped. A canvas without a rectangle is given one by
    // `Of`.
    for (auto above = Object().Parent(); above; above = above->Parent())
        if (above->Get<UiRect>() || above->Get<UiCanvas>())
            return PlacementIn(Of(*above).Placement());
    return PlacementIn({});
}

UiPlacement UiRect::PlacementIn(const UiPlacement& parent) const
{
    const Vec2 parentSize = parent.local.Size();
    const Vec2 betweenAnchors = (anchorMax - anchorMin) * parentSize;
    const Vec2 extent = betweenAnchors + size;
    // The pivot's reference point lies between the anchors in the same proportion as the pivot
    // lies in the rectangle.
    const Vec2 anchored = parent.local.Min() + anchorMin * parentSize + betweenAnchors * pivot;

    Vec2 right = parent.right;
    Vec2 up = parent.up;
    if (rotation != 0) {
        const float cosine = std::cos(Math::Radians(rotation));
        const float sine = std::sin(Math::Radians(rotation));
        right = parent.right * cosine + parent.up * sine;
        up = parent.up * cosine - parent.right * sine;
    }
    // Local coordinates have the pivot at {0, 0}, so rotation and scale leave the pivot where it
    // is. Scaling after the rotation stretches along the object's own axes.
    const Vec2 corner = -extent * pivot;
    return {{corner.x, corner.y, extent.x, extent.y},
            parent.ToScreen(anchored + position),
            right * scale.x,
            up * scale.y};
}

Vec2 UiRect::Extent() const
{
    return LocalRect().Size();
}

Vec2 UiRect::ScreenCenter() const
{
    return Placement().ScreenBounds().Center();
}

std::array<Vec2, 4> UiRect::ScreenCorners() const
{
    const UiPlacement placement = Placement();
    const Vec2 min = placement.local.Min();
    const Vec2 max = placement.local.Max();
    return {placement.ToScreen(min), placement.ToScreen({min.x, max.y}), placement.ToScreen(max),
            placement.ToScreen({max.x, min.y})};
}

} // namespace Zolvan
