/*
 * Ties the button to the first left press and ignores other pointers until that one lifts or
 * slides off.
 */
#include "game/characters/vehicles/VehicleTouchControl.h"

namespace Zolvan {

void VehicleTouchControl::OnPointerDown(const PointerEvent& event)
{
    if (ActiveAndEnabled() && !pointerId && event.button == MouseButton::Left)
        pointerId = event.pointerId;
}

void VehicleTouchControl::OnPointerUp(const PointerEvent& event)
{
    if (pointerId == event.pointerId)
        ResetInput();
}

} // namespace Zolvan
