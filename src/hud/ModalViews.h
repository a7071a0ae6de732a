#pragma once

#include "engine/scene/Component.h"

#include <functional>

namespace Zolvan {

class NetworkConnectionUI;
class NetworkPlayer;

/// Knows which of a player's views is open: a panel of the HUD, the map, the journal, the backpack
/// or the services. At most one is, and it holds the player's input. The login and diagnostics
/// panels belong to no player, but they too give way to a view; the login panel also replaces one.
class ModalViews final : public Component {
public:
    /// Before a view shows itself. Closes whatever is open; `view.Close()` is called in its turn.
    template <class View>
    static void Enter(NetworkPlayer& player, View& view)
    {
        Enter(player, view, [&view] { view.Close(); });
    }

    /// After a view has hidden itself. Does nothing unless it was the open one.
    static void Leave(NetworkPlayer& player, const Tracked& view);

private:
    static void Enter(NetworkPlayer& player, const Tracked& view, std::function<void()> close);

    void OnCreated() override;
    void Close();

    Ref<NetworkConnectionUI> connection;
    Lifeline openView;
    std::function<void()> closeOpenView;
};

} // namespace Zolvan
