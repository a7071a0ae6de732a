#pragma once

#include "engine/core/Ref.h"

#include <functional>
#include <string>

namespace Zolvan {

class SceneObject;

/// Something the player can do or follow.
struct JournalEntry {
    std::string id; ///< Stays the same from one refresh to the next.
    std::string title;
    std::string description;
    std::string status;
    Ref<SceneObject> target; ///< Optional.
    /// Whether there is still something to do there. Empty for a mere place.
    std::function<bool()> needed;
};

} // namespace Zolvan
