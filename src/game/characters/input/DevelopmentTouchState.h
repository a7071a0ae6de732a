#pragma once

#include "engine/core/Vec2.h"

#include <cstdint>

namespace Zolvan {
class Component;
}

/// Which control has taken which finger, for the diagnostics overlay. It records only while it is
/// enabled.
namespace Zolvan::DevelopmentTouchState {

constexpr int Capacity = 10;

enum class Purpose : uint8_t { Joystick, Look, Interaction, UI };

struct Contact {
    bool Active = false;
    int Id = 0;
    const Component* Source = nullptr; ///< Only compared, never followed.
    Vec2 Position;                     ///< Screen pixels.
    Purpose Role = Purpose::Joystick;
};

bool Enabled();
/// Either way it starts from no contacts.
void SetEnabled(bool enabled);

/// Moves the contact of that id, or takes a free slot; with none free the touch is not recorded.
void Record(int id, Vec2 position, Purpose role, const Component* source);
void Release(int id, const Component* source);
void ReleaseSource(const Component* source);
void Clear();

const Contact& Get(int slot);
int Count();

} // namespace Zolvan::DevelopmentTouchState
