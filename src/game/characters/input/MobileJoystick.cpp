/*
 * Turns one finger's drag into a stick value, with a base that appears under the touch. OnCreated
 * splits the authored object in two: a floating child takes the picture and the knob, while this
 * object becomes the clear area that receives touches. Pointer-down claims a finger and fixes the
 * origin, drags are measured from it, and ResetInput ends the hold.
 */
#include "game/characters/input/MobileJoystick.h"

#include "engine/core/Log.h"
#include "engine/os/Window.h"
#include "engine/ui/UiImage.h"
#include "game/characters/input/DevelopmentTouchState.h"
#include <algorithm>

namespace Zolvan {

bool MobileJoystick::VisualVisible() const
{
    return background && background->Object().ActiveSelf();
}

void MobileJoystick::ResetInput()
{
    DevelopmentTouchState::ReleaseSource(this);
    activePointerId.reset();
    value = {};
    // OnCreated makes the background only after checking the handle, so without one the handle may
    // be null as well.
    if (!background)
        return;
    handle->position = {};
    background->Object().SetActive(false);
}

void MobileJoystick::OnPointerDown(const PointerEvent& event)
{
    if (!ActiveAndEnabled() || !background || activePointerId ||
        event.button != MouseButton::Left || !Frame().Contains(event.position))
        return;

    activePointerId = event.pointerId;
    touchOrigin = Frame().ToLocal(event.position);
    areaSize = Frame().Extent();
    screenSize = Window::Size();
    value = {};
    background->position = touchOrigin - Frame().LocalRect().Center();
    background->Object().SetActive(true);
    DevelopmentTouchState::Record(event.pointerId, event.position,
                                  DevelopmentTouchState::Purpose::Joystick, this);
}

void MobileJoystick::OnDrag(const PointerEvent& event)
{
    if (activePointerId != event.pointerId)
        return;
    DevelopmentTouchState::Record(event.pointerId, event.position,
                                  DevelopmentTouchState::Purpose::Joystick, this);

    const Vec2 base = background->Extent();
    const Vec2 knob = handle->Extent();
    // With a base of 200, a knob of 80 and a fraction of 1, the knob's centre can move (200 - 80)
    // / 2 = 60 from the middle.
    const float travel = travelFraction * (std::min(base.x, base.y) - std::max(knob.x, knob.y)) / 2;
    // A knob as large as its base leaves no travel to divide by.
    if (travel <= 0)
        return ResetInput();

    const Vec2 offset = ClampLength((Frame().ToLocal(event.position) - touchOrigin) / travel, 1);
    handle->position = offset * travel;
    // Output starts from zero at the edge of the dead zone instead of jumping: with 0.12, an
    // offset of 0.56 gives 0.44 / 0.88 = 0.5.
    value = offset.Normalized() * Math::InverseLerp(deadZone, 1, offset.Length());
}

void MobileJoystick::OnPointerUp(const PointerEvent& event)
{
    if (activePointerId == event.pointerId)
        ResetInput();
}

void MobileJoystick::OnCreated()
{
    if (!handle || handle->Object().Parent() != &Object()) {
        Log::Error("MobileJoystick: назначьте Handle — прямого потомка основания.");
        return SetEnabled(false);
    }

    SceneObject& floating = Object().CreateChild("FloatingVisual");
    background = UiRect::Of(floating);
    // The authored size has to be read here, before Span below stretches this object into the
    // touch area.
    background->Place({}, Frame().Extent());

    auto& own = Object().GetOrAdd<UiImage>();
    auto& image = floating.Add<UiImage>();
    image.texture = std::exchange(own.texture, nullptr);
    image.plate = std::exchange(own.plate, {});
    image.color = std::exchange(own.color, Color::Clear);
    image.takesHits = false;
    own.takesHits = Enabled();

    handle->Object().SetParent(floating, SceneObject::Keep::LocalPose);
    handle->pivot = Anchor::Center;
    handle->Place({}, handle->size);
    Frame().pivot = Anchor::Center;
    Frame().Span(Anchor::BottomLeft, Anchor::Top);
    ResetInput();
}

void MobileJoystick::OnEnabled()
{
    SetTakesHits(true);
}

void MobileJoystick::OnDisabled()
{
    SetTakesHits(false);
    // This override replaces the one in HeldControl, so it has to let go of the finger itself.
    ResetInput();
}

void MobileJoystick::OnLate()
{
    // The origin was measured in the old layout, so a resize during a hold would make the offset
    // wrong.
    if (activePointerId && (screenSize != Window::Size() || areaSize != Frame().Extent()))
        ResetInput();
}

void MobileJoystick::SetTakesHits(bool takesHits)
{
    if (const auto image = Get<UiImage>())
        image->takesHits = takesHits;
}

} // namespace Zolvan
