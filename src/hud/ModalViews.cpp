/*
 * Records, for each player, the view that is open and a callback that closes it. Entering runs the
 * previous callback, stores the new pair and marks the inventory open; leaving clears the record
 * and that mark.
 */
#include "hud/ModalViews.h"

#include "engine/scene/Objects.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/devtools/DevelopmentDiagnostics.h"

namespace Zolvan {

void ModalViews::Enter(NetworkPlayer& player, const Tracked& view, std::function<void()> close)
{
    auto& views = player.Object().GetOrAdd<ModalViews>();
    // Must come before the new view is recorded, or it would run the new view's own callback.
    views.Close();
    if (views.connection)
        views.connection->ClosePanel();
    DevelopmentDiagnostics::CloseForModal();

    views.openView = view.Life();
    views.closeOpenView = std::move(close);
    player.SetInventoryOpen(true);
}

void ModalViews::Leave(NetworkPlayer& player, const Tracked& view)
{
    const Ref<ModalViews> views = player.Get<ModalViews>();
    // A view that has already been replaced must not release the input its successor holds.
    if (!views || views->openView != view.Life())
        return;
    views->openView = {};
    player.SetInventoryOpen(false);
}

void ModalViews::OnCreated()
{
    connection = Objects::FindFirst<NetworkConnectionUI>(Inactive::Include);
    if (connection)
        connection->PanelOpened.Subscribe(*this, &ModalViews::Close);
}

void ModalViews::Close()
{
    if (openView.Alive())
        closeOpenView();
}

} // namespace Zolvan
