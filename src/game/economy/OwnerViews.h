#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// Closes each of those views of the player's interface, shown or not, that the player has.
template <class... Views>
void CloseViews(const SceneObject& player)
{
    const auto close = [](const auto& view) {
        if (view)
            view->Close();
    };
    (close(player.GetInChildren<Views>(Inactive::Include)), ...);
}

} // namespace Zolvan
