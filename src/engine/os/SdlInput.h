#pragma once

union SDL_Event;

namespace Zolvan::SdlInput {

/// Posts a keyboard, mouse or touch event to `Input`; other kinds are ignored.
void Translate(const SDL_Event& event);

/// Takes the pointer away, or puts it back where it was taken from.
void SetPointerCaptured(bool wanted);

/// Starts or stops text entry, which on a phone shows or hides the keyboard.
void SetTextEntry(bool wanted);

} // namespace Zolvan::SdlInput
