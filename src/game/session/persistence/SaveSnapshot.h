#pragma once

#include "game/session/persistence/CharacterSnapshot.h"

namespace Zolvan {

/// A state on its way to the backend. Every retry sends it unchanged, and by its id the backend
/// knows a save that it has already applied.
struct SaveSnapshot {
    std::string saveId;
    CharacterSnapshot state;

    /// The body of the save: the state without what only the backend sets, and the id.
    std::string ToJsonText() const;
};

} // namespace Zolvan
