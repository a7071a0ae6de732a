#pragma once

#include "game/characters/motor/PlayerMotor.h"
#include "scenarios/harness/OnExit.h"

namespace Zolvan {

/// The motor follows its `DevelopmentMovement` for as long as the result lives.
inline OnExit TakeStick(Ref<PlayerMotor> motor)
{
    motor->DevelopmentOverride = true;
    return OnExit([motor] {
        motor->DevelopmentMovement = {};
        motor->DevelopmentOverride = false;
    });
}

} // namespace Zolvan
