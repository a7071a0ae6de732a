/*
 * Reports presses on UI controls to DevelopmentTouchState, naming the probe as the source so that
 * a release clears only what this probe recorded. The base class calls ResetInput on disabling,
 * lost focus or pause, which frees its contacts even if no pointer-up arrives.
 */
#include "game/characters/input/DevelopmentTouchProbe.h"

#include "engine/ui/UiControl.h"
#include "game/characters/input/DevelopmentTouchState.h"
#include "game/session/interaction/InteractionView.h"

namespace Zolvan {

void DevelopmentTouchProbe::Install(SceneObject& root)
{
    for (const auto& control : root.GetAllInChildren<UiControl>(Inactive::Include))
        control->Object().GetOrAdd<DevelopmentTouchProbe>();
}

void DevelopmentTouchProbe::OnPointerDown(const PointerEvent& event)
{
    using DevelopmentTouchState::Purpose;
    // The role depends on the hierarchy at the moment of the press.
    const Purpose role =
        Object().GetInParents<InteractionView>() ? Purpose::Interaction : Purpose::UI;
    DevelopmentTouchState::Record(event.pointerId, event.position, role, this);
}

void DevelopmentTouchProbe::OnPointerUp(const PointerEvent& event)
{
    DevelopmentTouchState::Release(event.pointerId, this);
}

void DevelopmentTouchProbe::ResetInput()
{
    DevelopmentTouchState::ReleaseSource(this);
}

} // namespace Zolvan
