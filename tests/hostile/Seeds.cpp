#include "hostile/Seeds.h"

#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/core/Random.h"
#include "engine/net/internal/Protocol.h"
#include "game/characters/vehicles/VehicleInputState.h"
#include "game/conflict/combat/CombatAction.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"
#include "hostile/Attack.h"
#include "hostile/Means.h"
#include "hostile/Verdict.h"

namespace Zolvan::Hostile {
namespace {

using Move = Attack::Move;

/// Longer than any handler's pause between two requests.
constexpr uint8_t Pause = 5;
constexpr int RoundsAtALandmark = 6;
/// Covers the enumerations and small indices that calls take.
constexpr int SmallNumbers = 14;

class Script {
public:
    Script(const CallKinds& calls, uint8_t means) : calls(calls)
    {
        bytes.Byte(means);
        bytes.Byte(Armed);
    }

    Script& Add(Move move, std::initializer_list<size_t> operands = {})
    {
        bytes.Byte(uint8_t(move));
        for (const size_t operand : operands)
            bytes.Byte(uint8_t(operand));
        return *this;
    }

    template <class... Args>
    Script& Call(size_t kind, const Args&... arguments)
    {
        WireWriter encoded;
        (WireCodec::Write(encoded, arguments), ...);
        return Add(Move::Call, {kind}).Append(encoded);
    }

    /// Waits out the handler's pause as well.
    template <class... Args>
    Script& CallNamed(std::string_view name, const Args&... arguments)
    {
        return Call(KindNamed(name), arguments...).Add(Move::Wait, {Pause});
    }

    Script& UseNearest(size_t rank)
    {
        return Add(Move::CallAbout, {KindNamed("PlayerInteractor#0"), rank})
            .Add(Move::CallAbout, {KindNamed("NetworkCityRole#1"), rank});
    }

    template <class... Fields>
    Script& Send(Move move, Message kind, const Fields&... fields)
    {
        WireWriter packet;
        WriteMessage(packet, kind, {}, fields...);
        return Add(move).Append(packet);
    }

    void Save(const std::filesystem::path& path) const
    {
        if (!Files::Replace(path, std::string(bytes.Bytes().begin(), bytes.Bytes().end())))
            Fault("cannot write " + path.string());
    }

private:
    Script& Append(const WireWriter& more)
    {
        bytes.Byte(uint8_t(more.Size()));
        bytes.Raw(more.Bytes());
        return *this;
    }

    size_t KindNamed(std::string_view name) const
    {
        for (size_t kind = 0; kind < calls.Count(); ++kind) {
            if (calls.Name(kind) == name)
                return kind;
        }
        Fault(fmt::format("there is no call {}", name));
    }

    const CallKinds& calls;
    WireWriter bytes;
};

Script EveryCallAt(const CallKinds& calls, size_t landmark)
{
    constexpr std::array<uint8_t, 4> Purses{Rich | Armed, Rich | Propertied | Implanted,
                                            BrimfulWallet | Armed | Propertied, Rich | Injured};
    Random dice(landmark);
    const auto small = [&] { return uint8_t(dice.Int(0, SmallNumbers)); };

    Script script(calls, dice.Pick(Purses));
    for (int round = 0; round < RoundsAtALandmark; ++round) {
        script.Add(Move::GoTo, {landmark}).Add(Move::Wait, {Pause}).UseNearest(1 + round % 2);
        const size_t first = dice.Next() % calls.Count();
        for (size_t turn = 0; turn < calls.Count(); ++turn)
            script.Call((first + turn) % calls.Count(), small(), small());
    }
    return script.Add(Move::Rejoin).Add(Move::GoTo, {landmark});
}

Script Creation(const CallKinds& calls)
{
    return Script(calls, Uncreated)
        .CallNamed("NetworkIdentity#0", CharacterWith(0).profile)
        .CallNamed("PlayerChat#0", std::string("Привет, <b>город</b>"), 1);
}

Script Work(const CallKinds& calls)
{
    Script script(calls, Rich | Propertied);
    script.CallNamed("PlayerChat#0", std::string("/g работа"), 0);
    for (const std::string action : {"refresh", "post", "claim", "npc", "accept", "cancel"})
        script.CallNamed("NetworkBusiness#0", action, Guid().ToString(), 1, int64_t{50'000});
    return script;
}

Script Fight(const CallKinds& calls)
{
    Script script(calls, Wanted | Rich);
    script.Add(Move::GoTo, {0}).Add(Move::Swap).Add(Move::GoTo, {0});
    script.CallNamed("NetworkCombat#0", WeaponCatalog::Automatic);
    for (const Vec3 aim : {Vec3::Forward, Vec3::Down, Vec3::Left, Vec3::One * Math::Infinity})
        script.CallNamed("NetworkCombat#3", CombatAction::Shoot, aim);
    return script.UseNearest(0).UseNearest(1);
}

Script Drive(const CallKinds& calls, size_t landmark)
{
    Script script(calls, Rich);
    script.Add(Move::GoTo, {landmark}).Add(Move::Wait, {Pause}).UseNearest(1);
    uint32_t sequence = 0;
    for (const float pedal : {1.0f, std::nanf(""), -1e30f})
        script.CallNamed("NetworkVehicle#0", VehicleInputState{pedal, 0, pedal, pedal}, ++sequence);
    return script;
}

Script Handshake(const CallKinds& calls)
{
    const std::string ticket = std::string(GameTicketAuthenticator::WirePrefix) + "guess";
    Script script(calls, 0);
    for (const Move sender : {Move::Stranger, Move::Packet}) {
        script.Send(sender, Message::Ping, 1.0)
            .Send(sender, Message::SceneLoaded, std::string("World"))
            .Send(sender, Message::Call, uint32_t{1}, uint32_t{0})
            .Send(sender, Message::Broadcast, TicketMessage.id, ticket)
            .Add(Move::Wait, {0})
            .Add(Move::Wait, {0});
    }
    return script;
}

} // namespace

void WriteSeeds(const Arena& arena, const std::filesystem::path& folder)
{
    const CallKinds& calls = arena.Calls();
    Creation(calls).Save(folder / "creation");
    Work(calls).Save(folder / "work");
    Fight(calls).Save(folder / "fight");
    Handshake(calls).Save(folder / "handshake");
    for (size_t landmark = 0; landmark < arena.Landmarks().size(); ++landmark) {
        EveryCallAt(calls, landmark).Save(folder / fmt::format("calls-{}", landmark));
        Drive(calls, landmark).Save(folder / fmt::format("drive-{}", landmark));
    }
}

} // namespace Zolvan::Hostile
