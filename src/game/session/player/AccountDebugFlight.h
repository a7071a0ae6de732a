#pragma once

#include "engine/core/Rect.h"
#include "engine/net/NetworkComponent.h"

#include <string_view>

namespace Zolvan {

class NetworkPlayer;

/// Lets one chosen account fly its camera over the city while its character stays put. The server
/// grants the permission; the flight itself is local to the owner.
class AccountDebugFlight final : public NetworkComponent {
public:
    /// The world x and z that the camera stays over.
    Rect cityBounds;
    /// Climb input from the HUD's buttons, -1 to 1.
    float VerticalInput = 0;
    bool Fast = false;

    /// On the server, before the spawn: allows the account named by ZOLVAN_DEBUG_ACCOUNT_ID.
    void InitializeAccount(std::string_view accountId);
    bool Allowed() const { return allowed.Value(); }

    bool Active() const { return active; }
    /// Where the owner's camera is.
    Vec3 Focus() const;

    /// False when the flight could not start.
    bool Toggle();
    void Stop();

private:
    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override;
    void OnDisabled() override { Stop(); }
    void OnClientStopped() override { Stop(); }

    bool MustLand() const;
    Vec3 KeepOverCity(Vec3 position) const;

    Replicated<bool> allowed{*this};
    Ref<NetworkPlayer> player;
    float yaw = 0;
    float pitch = 0;
    float walkingNearClip = 0;
    bool active = false;
};

} // namespace Zolvan
