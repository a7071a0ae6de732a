/*
 * Sets up an echo server and a client in one process for network tests. A test joins through a
 * port of its choice, sends numbers and runs frames until the echoes arrive.
 */
#pragma once

#include "engine/net/NetworkManager.h"
#include "support/EngineTest.h"

namespace Zolvan {

/// A server that admits everybody and sends every number back, and a client to ask it.
class EchoTest : public EngineTest {
protected:
    static constexpr Broadcast<int> Number{1};
    static constexpr float SilenceSeconds = 60;

    EchoTest()
    {
        frameSeconds = 1.0 / 30;
        host.Transport().timeoutSeconds = SilenceSeconds;
        server.Listen(Number, host, [this](const ConnectionPtr& sender, int number) {
            server.Send(sender, Number, number);
        });
        // Port 0 lets the system pick a free one, which tests read from the server.
        server.Start(0);
        NewGuest();
    }

    // Takes the place of the former guest without destroying it. Echoes stay, so a test that
    // compares them has to clear them first.
    void NewGuest()
    {
        guest = SceneObject::Create("Guest").Add<NetworkManager>();
        guest->Transport().timeoutSeconds = SilenceSeconds;
        Client().Listen(Number, *guest, [this](int number) { echoes.push_back(number); });
    }

    NetworkClient& Client() const { return guest->Client(); }

    [[nodiscard]] bool Join(uint16_t port)
    {
        return Client().Start("127.0.0.1", port) &&
               RunUntil([this] { return Client().IsAuthenticated(); });
    }

    [[nodiscard]] bool AnsweredWithin(double seconds)
    {
        const size_t before = echoes.size();
        Client().Send(Number, 0);
        // Any echo counts, even a late one to an earlier question.
        return RunUntil([&] { return echoes.size() > before; }, seconds);
    }

    NetworkManager& host = SceneObject::Create("Host").Add<NetworkManager>();
    NetworkServer& server = host.Server();
    Ref<NetworkManager> guest;
    std::vector<int> echoes;
};

} // namespace Zolvan
