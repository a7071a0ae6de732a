#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

#include <string_view>

namespace Zolvan {

class NetworkManager;
class UiButton;
class WorldMap;

/// Chooses the map that a server runs, loads it for everyone, and says when it can take players.
class WorldSession final : public Component {
public:
    static constexpr std::string_view MainMap = "World_KulSharif_Master";
    static constexpr std::string_view LegacyMap = "World_KulSharif_Prototype";
    static constexpr std::string_view RoomMap = "World_StarterRoom_Runtime";

    std::string_view Selected() const { return selected; }
    /// From the first server start on.
    bool SelectionLocked() const { return selectionLocked; }

    /// Empty until the selected scene is loaded.
    Ref<WorldMap> FindMap() const;
    bool Ready() const;
    /// Ends when the map is ready, or after 45 seconds.
    Routine WaitForMap();

private:
    void OnCreated() override;
    void OnStarted() override;

    void BuildSelector();
    void RefreshSelector();
    bool MaySelect() const;
    void SelectOtherMap();
    void OnClientState(ConnectionState state);
    void OnServerState(ConnectionState state);

    Ref<NetworkManager> network;
    Ref<UiButton> mapSelector;
    std::string_view selected = MainMap;
    bool selectionLocked = false;
};

} // namespace Zolvan
