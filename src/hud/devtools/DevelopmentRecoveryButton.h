#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class NetworkManager;
class UiButton;

/// Wires a button of the connection screen to heal this client's characters fully.
class DevelopmentRecoveryButton final : public Component {
public:
    Ref<NetworkManager> networkManager;
    Ref<UiButton> button;

    void Recover();

private:
    void OnCreated() override;
};

} // namespace Zolvan
