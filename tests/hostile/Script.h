#pragma once

#include "engine/net/internal/PoseSample.h"
#include "engine/net/internal/Protocol.h"
#include "hostile/Attack.h"

#include <filesystem>

namespace Zolvan::Hostile {

/// Writes an input that `Attack` reads.
class Script {
public:
    /// The second player is armed, and has nothing else.
    Script(const Arena& arena, uint8_t means, uint8_t day = 0);

    Script& Add(Attack::Move move, std::initializer_list<size_t> operands = {});
    /// To the landmark nearest to that place.
    Script& GoTo(Vec3 place);
    Script& SendPose(const PoseSample& sample);
    /// In one frame, for that long or up to twice as long.
    Script& Wait(double seconds);
    /// Tries the interaction button, and then the role's action, on an object nearby.
    Script& Use(size_t rank = 1);

    template <class... Args>
    Script& Call(size_t kind, const Args&... arguments)
    {
        WireWriter encoded;
        (WireCodec::Write(encoded, arguments), ...);
        return Add(Attack::Move::Call, {kind}).Append(encoded);
    }

    /// Also waits until the handler takes another request.
    template <class... Args>
    Script& Ask(std::string_view call, const Args&... arguments)
    {
        return Call(KindNamed(call), arguments...).Wait(1);
    }

    template <class... Fields>
    Script& Send(Attack::Move move, Message kind, const Fields&... fields)
    {
        WireWriter packet;
        WriteMessage(packet, kind, {}, fields...);
        return Add(move).Append(packet);
    }

    /// Through the transport: see `Attack::Move::Commands`.
    Script& SendCommands(const RawPeer::Commands& commands, uint8_t power = 0,
                         uint8_t countdownAt = 0);

    void Save(const std::filesystem::path& path) const;

private:
    Script& Append(const WireWriter& more);
    size_t KindNamed(std::string_view name) const;

    const Arena& arena;
    WireWriter bytes;
};

} // namespace Zolvan::Hostile
