/*
 * Walks each root canvas from parent to child and lists the enabled graphics with the placement,
 * clip, tint and order they inherit. The state is passed by value, so what one branch changes
 * never reaches its siblings.
 */
#include "engine/ui/UiDrawList.h"

#include "engine/scene/Objects.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiControl.h"
#include "engine/ui/UiGraphic.h"
#include "engine/ui/UiGroup.h"
#include "engine/ui/UiMask.h"

#include <algorithm>
#include <tuple>

namespace Zolvan {
namespace {

constexpr float OutOfUseAlpha = 0.45f;

template <class T>
T* EnabledOn(const SceneObject& object)
{
    T* component = object.Get<T>().Get();
    return component && component->Enabled() ? component : nullptr;
}

} // namespace

const std::vector<UiDrawItem>& UiDrawList::Collect()
{
    items.clear();
    for (UiCanvas& canvas : Objects::Each<UiCanvas>())
        if (canvas.IsRoot())
            Visit(canvas.Object(), {.placement = canvas.ScreenPlacement()}, true);
    // No two items share a sequence, so the result is fixed although this sort is not stable.
    std::ranges::sort(items, {}, [](const UiDrawItem& item) {
        return std::tuple(item.sortingOrder, item.sequence);
    });
    return items;
}

void UiDrawList::Visit(SceneObject& object, UiDrawItem state, bool isRoot)
{
    if (const auto canvas = object.Get<UiCanvas>()) {
        if (!canvas->Enabled())
            return;
        if (isRoot || canvas->overrideSorting)
            state.sortingOrder = canvas->sortingOrder;
    }
    if (const auto* group = EnabledOn<UiGroup>(object)) {
        state.tint.a *= group->alpha;
        state.takesHits &= group->takesHits;
    }
    // A transparent branch is still walked while pointers can hit it.
    if (state.tint.a <= 0 && !state.takesHits)
        return;
    if (const auto rect = object.Get<UiRect>(); rect && !isRoot)
        state.placement = rect->PlacementIn(state.placement);

    const auto* control = EnabledOn<UiControl>(object);
    // Fades the state itself, so a button's caption fades with it, while `StateTint` below colours
    // only the control's own graphic.
    if (control && !control->interactable && control->fadesOutOfUse)
        state.tint.a *= OutOfUseAlpha;
    if (auto* graphic = EnabledOn<UiGraphic>(object)) {
        UiDrawItem& item = items.emplace_back(state);
        item.graphic = graphic;
        item.sequence = items.size();
        item.takesHits &= graphic->takesHits;
        if (control)
            item.tint = item.tint * control->StateTint();
    }

    // Comes after the object's own graphic was added, so a mask clips its children but not itself.
    // Nested masks leave only their common area.
    if (EnabledOn<UiMask>(object)) {
        const Rect bounds = state.placement.ScreenBounds();
        state.clip = state.clip ? state.clip->Intersection(bounds) : bounds;
    }
    for (SceneObject* child : object.Children())
        if (child->ActiveSelf())
            Visit(*child, state, false);
}

} // namespace Zolvan
