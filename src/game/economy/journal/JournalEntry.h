#pragma once

#include "engine/core/Ref.h"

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
};

} // namespace Zolvan
