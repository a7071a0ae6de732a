/*
 * Turns a string of bytes into moves of two players against the running server. Play() reads a
 * move byte, Make() takes the move's parameters from the same script, and most moves end as a
 * packet handed to the server for the player at the front. Body() supplies that player and joins
 * it when needed, so no move has to care whether it is connected. At the end the characters still
 * in the world are checked, then the transport if it was used, and the arena is emptied for the
 * next input.
 */
#include "hostile/Attack.h"

#include "engine/core/RecordJson.h"
#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkComponent.h"
#include "engine/net/internal/PoseSample.h"
#include "engine/net/internal/Protocol.h"
#include "game/session/persistence/PersistentParts.h"
#include "hostile/Landmarks.h"
#include "hostile/Means.h"
#include "hostile/Verdict.h"

namespace Zolvan::Hostile {
namespace {

constexpr std::array<uint8_t, 32> Zeros{};

} // namespace

void Attack::Play(Arena& arena, ByteSpan input)
{
    Attack attack(arena, input);
    // Each round takes at least the move byte, so the loop ends. With 13 moves, byte 15 becomes 15
    // % 13 = 2, GoTo.
    while (attack.script.Remaining() > 0)
        attack.Make(Move(attack.script.Byte() % uint8_t(Move::Count)));
    // Lets the last packets take effect before the checks, which in turn need the players still
    // connected and so come before Empty().
    arena.Step();
    for (const Player& player : attack.players)
        attack.CheckCharacter(player);
    if (attack.wire)
        attack.wire->CheckServer();
    arena.Empty();
}

// Players do not join here; that waits until a move needs Body().
Attack::Attack(Arena& arena, ByteSpan input) : arena(arena), script(input)
{
    Arena::SetDay(script.Byte());
    for (Player& player : players)
        player.ticket = store.Add(CharacterWith(script.Byte()));
}

void Attack::Make(Move move)
{
    const auto nextKind = [this] { return script.Byte() % arena.Calls().Count(); };
    switch (move) {
    case Move::Call: {
        // Read in a statement of its own, because C++ leaves the order in which arguments are
        // evaluated open, and the same input must always mean the same moves.
        const size_t kind = nextKind();
        return Call(kind, NextBytes());
    }
    case Move::CallAbout: {
        const size_t kind = nextKind();
        return CallAbout(kind, script.Byte());
    }
    case Move::GoTo:
        return GoTo(arena.Landmarks()[script.Byte() % arena.Landmarks().size()]);
    case Move::GoToDoor:
        return GoTo(DoorPosition(script.Byte() % (BusDoors + TrainDoors)));
    case Move::Pose:
        return SendPose(NextBytes());
    case Move::Wait:
        // The remainder binds tighter than the shift. The largest power, 11, gives 2048 frames in
        // a single step, about 68 seconds.
        return arena.Step(Arena::FrameSeconds * (1 << script.Byte() % (LongestWait + 1)));
    case Move::Swap:
        return std::swap(players[0], players[1]);
    case Move::Rejoin:
        // Joining again is left to Body(), which finds the connection inactive on the next move
        // that needs it.
        return arena.Empty();
    case Move::Packet:
        return Send(NextBytes());
    case Move::Stranger:
        return SendAsStranger(NextBytes());
    case Move::Dial:
        return script.Byte() % 2 ? OpenWire().Dial(store.Add(CharacterWith(0))) : OpenWire().Dial();
    case Move::Commands:
        return SendCommands(NextBytes());
    default:
        return OpenWire().SendBare(NextBytes());
    }
}

void Attack::Call(size_t kind, ByteSpan arguments)
{
    // Empty when neither the player nor any other object now has such a call; the move then does
    // nothing.
    const std::optional<ServerCalls::Declared> call = arena.Calls().Find(kind, Body());
    if (!call)
        return;
    WireWriter padded;
    padded.Raw(arguments);
    padded.Raw(Zeros);
    WireWriter packet;
    WriteMessage(packet, Message::Call, padded.Bytes(), WireId(call->component->ObjectId()),
                 call->number);
    Send(packet.Bytes());
}

void Attack::CallAbout(size_t kind, size_t rank)
{
    // Body() may join the player and so add objects, which is why it comes before the list is
    // read. The player's own object also keeps the list from being empty.
    const Vec3 here = Body().Position();
    const SpawnedObjects& spawned = arena.Server().Objects();
    std::vector<std::pair<float, int>> byDistance;
    for (const Ref<NetworkObject>& object : spawned)
        byDistance.emplace_back(Distance(object->Position(), here), object->Id());
    // Rank 7 among 5 objects becomes 7 % 5 = 2, the third nearest. Equal distances are ordered by
    // id, so the choice does not depend on the order of the list.
    const auto chosen = byDistance.begin() + rank % byDistance.size();
    std::ranges::nth_element(byDistance, chosen);

    WireWriter argument;
    NetworkRef(spawned.Find(chosen->second)).Write(argument);
    Call(kind, argument.Bytes());
}

void Attack::GoTo(Vec3 place)
{
    WireWriter sample;
    PoseSample{{place, {}}, NetworkClock::Now(), true, true}.Write(sample);
    SendPose(sample.Bytes());
}

void Attack::SendPose(ByteSpan sample)
{
    WireWriter packet;
    WriteMessage(packet, Message::Pose, sample, WireId(Body().Id()));
    Send(packet.Bytes());
}

void Attack::SendAsStranger(ByteSpan packet)
{
    // One stranger is kept across moves, so that its packets can build on each other, until the
    // server drops it.
    if (!stranger || !stranger->IsActive())
        stranger = arena.Server().AcceptDetached();
    arena.Server().Receive(stranger, packet);
}

void Attack::SendCommands(ByteSpan commands)
{
    // At most 2 to the power 12, or 4096 times. The script is read in the order bytes, power,
    // offset.
    const int times = 1 << script.Byte() % (LongestBurst + 1);
    OpenWire().Send(commands, times, script.Byte());
}

/// Catches a part that went wrong without asking to be saved, too.
void Attack::CheckCharacter(const Player& player) const
{
    // A player that never joined, or has no object left, has nothing to check.
    if (!player.connection || !player.connection->FirstObject())
        return;
    CharacterSnapshot character = CharacterWith(0);
    PersistentParts::ReadBack(player.connection->FirstObject()->Object(), character);
    if (!character.Valid())
        Fault("a character cannot be loaded again: " + RecordJson::Write(character));
}

ByteSpan Attack::NextBytes()
{
    const size_t length = script.Byte();
    // A length beyond the end is cut: 200 with 3 bytes left gives 3.
    return script.Raw(std::min(length, script.Remaining()));
}

NetworkObject& Attack::Body()
{
    Player& player = players.front();
    // Empty() disconnects both players and waits for their saves, so both pointers are cleared and
    // the character comes back in its saved state.
    if (player.connection && !player.connection->IsActive()) {
        arena.Empty();
        players.front().connection = players.back().connection = nullptr;
    }
    if (!player.connection)
        player.connection = arena.Join(player.ticket);
    return *player.connection->FirstObject();
}

void Attack::Send(ByteSpan packet)
{
    const ConnectionPtr sender = Body().Owner();
    arena.Server().Receive(sender, packet);
}

Wire& Attack::OpenWire()
{
    // Created at the first use; Play() takes an empty wire to mean that there is no transport to
    // check.
    return wire ? *wire : wire.emplace(arena);
}

} // namespace Zolvan::Hostile
