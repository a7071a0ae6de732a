/*
 * Drives a client connection through its states, with the work done in Poll. Start and Stop only
 * set the state; listeners hear of it at the next Poll, which also closes the session.
 */
#include "engine/net/NetworkClient.h"

#include "engine/net/internal/ClientSession.h"

namespace Zolvan {

NetworkClient::NetworkClient(NetworkManager& network) : network(network) {}

NetworkClient::~NetworkClient() = default;

bool NetworkClient::Start(const std::string& address, uint16_t port)
{
    if (state != ConnectionState::Stopped)
        return false;
    network.PrepareAuthenticator();
    // If this yields no session the state stays Stopped, so Start may be called again.
    session = ClientSession::Connect(network, address, port);
    if (session)
        state = ConnectionState::Starting;
    return session != nullptr;
}

void NetworkClient::Stop()
{
    if (session)
        state = ConnectionState::Stopping;
}

int NetworkClient::ConnectionId() const
{
    return session ? session->ConnectionId() : NoConnectionId;
}

int NetworkClient::RoundTripMilliseconds() const
{
    return session ? Math::RoundToInt(session->RoundTripSeconds() * 1000) : 0;
}

void NetworkClient::SendBroadcast(uint8_t id, ByteSpan message)
{
    if (Started())
        session->QueueBroadcast(id, message);
}

void NetworkClient::Poll()
{
    Announce(state);
    if (session && state != ConnectionState::Stopping)
        session->Poll();
    if (state == ConnectionState::Stopping) {
        // Stopping is announced while the session still exists, Stopped only after it is gone.
        Announce(state);
        EndSession();
        Announce(ConnectionState::Stopped);
    }
}

void NetworkClient::Announce(ConnectionState next)
{
    // State is set before the event is raised, so listeners already read the new one; repeating an
    // announced state raises nothing.
    state = next;
    if (std::exchange(announced, next) != next)
        StateChanged.Raise(next);
}

void NetworkClient::EndSession()
{
    if (session)
        session->Close();
    session.reset();
}

} // namespace Zolvan
