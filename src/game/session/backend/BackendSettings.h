#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace Zolvan {

/// Where the backend and the game server are, and whether this process may be a server itself.
class BackendSettings final : public Component {
public:
    static std::string DefaultBackendUrl();
    static const std::string& DefaultGameHost();

    static bool CanRunServer();
    /// From GAME_SERVER_CREDENTIAL; always empty in a client build.
    static std::string ServerCredential();

    /// HTTPS anywhere; plain HTTP only to a loopback or private address. No user information.
    static bool AllowedUrl(const std::string& url);
    /// A usable IPv4 address, "localhost" or a dotted DNS name.
    static bool ValidGameHost(const std::string& host);

    /// The base of a client's calls, without a trailing slash.
    const std::string& BackendUrl() const { return backendUrl; }
    void SetBackendUrl(std::string url) { backendUrl = std::move(url); }
    const std::string& GameHost() const { return gameHost; }

    /// The base of a game server's calls.
    std::string ServerUrl() const;
    /// Where a character's saved state is read and written.
    std::string CharacterStateUrl(const std::string& characterId) const;

    /// Points a device at another machine. Refuses, and changes nothing, when either endpoint is
    /// unusable or is the device itself.
    bool SetDevelopmentEndpoints(const std::string& backend, const std::string& game);

private:
    void OnCreated() override;

    std::string backendUrl;
    std::string gameHost;
};

} // namespace Zolvan
