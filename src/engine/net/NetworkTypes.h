#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

namespace Zolvan {

class NetworkConnection;

/// A client as the server knows it. The handle may be kept: after a disconnect it is not active.
using ConnectionPtr = std::shared_ptr<NetworkConnection>;

enum class ConnectionState : uint8_t { Stopped, Stopping, Starting, Started };

/// "Stopped", "Stopping", "Starting" or "Started".
constexpr std::string_view ToString(ConnectionState state)
{
    constexpr std::string_view Names[] = {"Stopped", "Stopping", "Starting", "Started"};
    return Names[static_cast<size_t>(state)];
}

/// Reliable messages arrive all and in order; unreliable ones may be lost, but are never late.
enum class Channel : uint8_t { Reliable, Unreliable };

/// Who receives a replicated value. Everyone else reads the value it was declared with.
enum class Readers : uint8_t { All, Owner };

enum class DisconnectMode : uint8_t { Immediately, AfterQueuedMessages };

/// The id of an object that is not spawned.
inline constexpr int NoObjectId = 65535;
/// The owner id of an object that belongs to the server.
inline constexpr int NoConnectionId = -1;

} // namespace Zolvan
