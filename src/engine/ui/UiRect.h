#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/UiPlacement.h"

#include <array>

namespace Zolvan {

/// Points of a parent rectangle, as fractions from its bottom left.
namespace Anchor {
inline constexpr Vec2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1};
inline constexpr Vec2 Left{0, 0.5f}, Center{0.5f, 0.5f}, Right{1, 0.5f};
inline constexpr Vec2 BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};
} // namespace Anchor

/// The place of an interface object inside its parent, in canvas units with y up.
///
/// It stands in for the object's pose, which the interface ignores. Nothing is cached: change a
/// field or the object's parent and every query answers for the new layout, with or without a
/// display. On a root canvas the fields are unused and the rectangle is the screen.
class UiRect final : public Component {
public:
    Vec2 anchorMin = Anchor::Center;
    Vec2 anchorMax = Anchor::Center;
    Vec2 pivot = Anchor::Center;
    Vec2 position{0, 0}; ///< Of the pivot, from the anchors.
    Vec2 size{100, 100}; ///< Added to the distance between the anchors.
    Vec2 scale{1, 1};
    float rotation = 0; ///< Degrees, counter-clockwise.

    /// The object's rectangle, added when it has none.
    static UiRect& Of(SceneObject& object);

    void Place(Vec2 newPosition, Vec2 newSize, Vec2 anchor = Anchor::Center);
    /// Covers the parent but for `inset` on every side.
    void Stretch(float inset = 0);
    /// Covers the parent's part between two anchors exactly.
    void Span(Vec2 newAnchorMin, Vec2 newAnchorMax);

    /// The bottom-left and top-right corners, each from its own anchor.
    Vec2 OffsetMin() const;
    void SetOffsets(Vec2 min, Vec2 max);

    UiPlacement Placement() const;
    UiPlacement PlacementIn(const UiPlacement& parent) const;

    Rect LocalRect() const { return Placement().local; }
    /// The real width and height, which differ from `size` when the anchors are apart.
    Vec2 Extent() const;
    Vec2 ToScreen(Vec2 localPoint) const { return Placement().ToScreen(localPoint); }
    Vec2 ToLocal(Vec2 screenPoint) const { return Placement().ToLocal(screenPoint); }
    bool Contains(Vec2 screenPoint) const { return Placement().Contains(screenPoint); }
    Vec2 ScreenCenter() const;
    /// Bottom left, top left, top right, bottom right; in pixels from the screen's bottom left.
    std::array<Vec2, 4> ScreenCorners() const;
};

} // namespace Zolvan
