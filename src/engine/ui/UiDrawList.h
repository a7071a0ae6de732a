#pragma once

#include "engine/core/Color.h"
#include "engine/ui/UiPlacement.h"

#include <optional>
#include <vector>

namespace Zolvan {

class SceneObject;
class UiGraphic;

/// A graphic with all that its ancestors make of it.
struct UiDrawItem {
    UiGraphic* graphic = nullptr;
    UiPlacement placement;
    std::optional<Rect> clip; ///< In screen pixels.
    Color tint = Color::White;
    bool takesHits = true;
    int sortingOrder = 0;
    size_t sequence = 0; ///< Its place in the hierarchy, which decides within one order.

    bool operator==(const UiDrawItem&) const = default;
};

/// Every active graphic of every canvas, the bottom one first: what drawing and hit tests share.
class UiDrawList {
public:
    /// The items point into the scene, so they hold only until game code runs again.
    const std::vector<UiDrawItem>& Collect();

private:
    void Visit(SceneObject& object, UiDrawItem state, bool isRoot);

    std::vector<UiDrawItem> items;
};

} // namespace Zolvan
