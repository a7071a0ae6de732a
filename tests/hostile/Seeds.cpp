/*
 * Writes the starting inputs, each a Script that plays out one errand. WriteSeeds runs the
 * builders over the landmarks, roles, jobs, venues and vehicle models of the arena and saves each
 * result under a numbered name. Most builders follow one pattern: choose the starting means, go
 * where the rules want the player, ask, and wait until the action has run its course. The order of
 * steps matters, since a request made too early or too far away would not reach the state that the
 * errand is for.
 */
#include "hostile/Seeds.h"

#include "engine/core/Guid.h"
#include "engine/core/Random.h"
#include "engine/net/WireFingerprint.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/conflict/combat/CombatAction.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/CityRole.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/SkillTraining.h"
#include "hostile/Landmarks.h"
#include "hostile/Means.h"
#include "hostile/Script.h"

namespace Zolvan::Hostile {
namespace {

using Move = Attack::Move;

// In seconds, and passed to Wait after a timed action, so that the next request does not find the
// player still busy.
constexpr double LongerThanAnyAction = 30;

// Stays at one landmark for three rounds and makes every call once in each, with numbers for
// arguments.
Script EveryCallAt(const Arena& arena, size_t landmark)
{
    constexpr int Rounds = 3;
    // Zero takes three of the sixteen places and one takes two. The rest are small indices,
    // negatives and the ends of the range.
    constexpr std::array<int32_t, 16> Numbers{0, 0,  0,  1,  1,  2,    3,         4,
                                              5, -1, -2, -3, 64, 1000, INT32_MAX, INT32_MIN};
    constexpr std::array<uint8_t, 4> Purses{Rich | Armed, Rich | Propertied | Implanted,
                                            BrimfulWallet | Armed | Propertied, Rich | Injured};
    // Seeded by the landmark, so the same world gives the same file again.
    Random dice(landmark);
    const size_t kinds = arena.Calls().Count();

    Script script(arena, dice.Pick(Purses), uint8_t(landmark));
    for (int round = 0; round < Rounds; ++round) {
        // Each round returns to the landmark, because a call of the round before may have moved
        // the player.
        script.Add(Move::GoTo, {landmark}).Wait(1).Use();
        const size_t first = dice.Next() % kinds;
        // Starts at a random call and wraps round, so the order differs between rounds: of 7 kinds
        // with first at 5 it goes 5, 6, 0, 1, 2, 3, 4.
        for (size_t turn = 0; turn < kinds; ++turn) {
            // Three numbers go out whatever the call declares, so some calls get too few bytes,
            // too many, or bytes of another type.
            const std::array numbers{dice.Pick(Numbers), dice.Pick(Numbers), dice.Pick(Numbers)};
            script.Call((first + turn) % kinds, numbers[0], numbers[1], numbers[2]);
        }
    }
    return script;
}

/// A client is trusted with its own pose, however wild.
Script Wandering(const Arena& arena)
{
    Script script(arena, Rich | Armed | Propertied);
    for (const Vec3 way : {Vec3::One, -Vec3::One, Vec3::Up, Vec3::Down}) {
        // A million units out, with a rotation of all zeros, which stands for no direction.
        script.SendPose({{way * 1e6f, {0, 0, 0, 0}}, 0, true}).Wait(1);
        for (size_t kind = 0; kind < arena.Calls().Count(); ++kind)
            script.Call(kind, 1);
        // Back near the origin, now with a rotation of length 2 instead of 1, before the next
        // direction is tried.
        script.SendPose({{way, {1, 1, 1, 1}}}).Wait(1);
    }
    return script;
}

Script Handshake(const Arena& arena)
{
    // The prefix is the real one, so the text gets as far as being read as a ticket. The byte 0xFF
    // cannot occur in UTF-8.
    const std::string ticket = std::string(GameTicketAuthenticator::WirePrefix) + "guess\xff";
    Script script(arena, 0);
    // The same messages go out twice, first as the stranger and then as the player's packets. The
    // two broadcasts are those by which Wire::Dial asks to be admitted.
    for (const Move sender : {Move::Stranger, Move::Packet}) {
        script.Send(sender, Message::Ping, 1.0)
            .Send(sender, Message::SceneLoaded, std::string("World"))
            .Send(sender, Message::Call, uint32_t{1}, uint32_t{0})
            .Send(sender, Message::Broadcast, WireMessage.id, WireFingerprint::Ours())
            .Send(sender, Message::Broadcast, TicketMessage.id, ticket);
        // Three frames of a second each, and not one long frame, so that work spread over frames
        // gets its turns.
        script.Wait(1).Wait(1).Wait(1);
    }
    return script;
}

/// Packets that the transport must hold back, in falling order, and some that it can deliver.
Script Hoarding(const Arena& arena, bool admitted)
{
    using Commands = RawPeer::Commands;
    // Offsets into the commands of the two bytes that Wire::Send lowers from one datagram to the
    // next. They must point at the sequence number, which lies further on in an unreliable
    // command.
    constexpr uint8_t ReliableNumberAt = 2;
    constexpr uint8_t UnreliableNumberAt = 4;
    WireWriter ping;
    WriteMessage(ping, Message::Ping, {}, 1.0);

    Script script(arena, 0);
    // The fragments announce two parts and only one is sent, so the message stays incomplete. The
    // long runs then begin at a high number and fall.
    script.Add(Move::Dial, {admitted})
        .SendCommands(Commands().Reliable(1, 1, ping.Bytes()).Unreliable(1, 1, 1))
        .SendCommands(Commands().Fragment(1, {true, 2, 1, 20, 20}))
        .SendCommands(Commands().Fragment(1, {false, 2, 1, 20, 20}))
        .SendCommands(Commands().Reliable(0, 3000), 6, ReliableNumberAt)
        .SendCommands(Commands().Unreliable(1, 9, 60'000), Attack::LongestBurst,
                      UnreliableNumberAt);
    // The first operand is the length byte that Append writes for other payloads: eight bytes
    // follow it.
    return script.Add(Move::Datagram, {8, 0x80, 1, 0, 0, 0x85, 0xFF, 0, 1}).Wait(1);
}

Script FirstDay(const Arena& arena)
{
    // Means of zero leave the profile in place, so there is one to dereference. It is borrowed
    // here because the script itself starts without one.
    CharacterProfile profile = *CharacterWith(0).profile;
    profile.customizationVersion = 1;
    Script script(arena, Uncreated);
    // The profile goes first, since the later requests are meant for a created character. The chat
    // text carries markup and ends in 0xC3, a UTF-8 lead byte with nothing after it.
    script.Ask("NetworkIdentity#0", std::optional(profile))
        .Ask("PlayerChat#0", std::string("Привет, <b>город</b>\xc3"), 1)
        .Ask("PlayerChat#0", std::string("/g всем"), 2);
    for (const Ref<CourierPoint>& point : Objects::FindAll<CourierPoint>())
        script.GoTo(point->Position()).Wait(1).Use();
    // The object nearby is used once more after rejoining, when the state of the errand has been
    // through a departure.
    return script.Add(Move::Rejoin).Use();
}

Script Contract(const Arena& arena, int job)
{
    Script script(arena, Rich | Propertied);
    // After each request ten more short frames pass, at least two seconds in all, so that an
    // answer arriving over several frames can be taken in before the next request.
    const auto ask = [&](const std::string& action) {
        script.Ask("NetworkBusiness#0", action, Guid().ToString(), job, int64_t{50'000});
        for (int frame = 0; frame < 10; ++frame)
            script.Wait(0.2);
    };
    script.GoTo(WorkRoutes::Pickup(job)).Wait(1).Wait(1).Wait(1);
    // Cancelling comes last, after the offer has been posted and accepted.
    for (const char* action : {"refresh", "claim", "post", "npc", "accept", "refresh", "cancel"})
        ask(action);
    return script;
}

Script Trade(const Arena& arena, uint8_t means)
{
    using enum BusinessAction;
    Script script(arena, means);
    for (const BusinessAction action : {Buy, Supply, Deliver, Collect, Upgrade}) {
        // Only Supply happens at the warehouse, so the script walks there for one action and back
        // to the shop for the next.
        script.GoTo(action == Supply ? BusinessEconomy::Warehouse : BusinessEconomy::Shop);
        script.Ask("NetworkBusiness#1", action).Wait(60);
    }
    return script;
}

Script Clinic(const Arena& arena)
{
    // Money to pay with, a fracture to treat and implants to change, all present from the start.
    Script script(arena, Rich | Injured | Implanted);
    script.GoTo(NetworkProgression::CyberClinic).Ask("ImplantClinic#1");
    return script.Ask("ImplantClinic#0", 0, false, 1, 0b111)
        .Ask("ImplantClinic#0", 3, true, 0, 0b110);
}

Script Outing(const Arena& arena, const CityVenue& venue, int index)
{
    using enum LifestyleAction;
    Script script(arena, Rich | Armed);
    // Entering is asked at the entrance and names the venue by index. The actions follow at the
    // counter.
    script.GoTo(venue.entrance).Ask("NetworkLifestyle#0", Enter, index).GoTo(venue.Counter());
    // The same three at each kind of venue, so a kind that does not offer one of them is asked for
    // it too.
    for (const LifestyleAction action : {Burger, Workout, Drink})
        script.Ask("NetworkLifestyle#0", action).Wait(LongerThanAnyAction);
    if (venue.kind == VenueKind::Gym) {
        script.GoTo(NetworkProgression::BoxingSpot(venue));
        script.Ask("SkillTraining#0", TrainingKind::Boxing).Wait(LongerThanAnyAction);
        script.GoTo(NetworkProgression::ShootingSpot(venue));
        // The training is split by a frame of about four seconds, so the server also sees it half
        // done.
        script.Ask("SkillTraining#0", TrainingKind::Shooting).Wait(4).Wait(LongerThanAnyAction);
    }
    return script.GoTo(venue.Exit()).Ask("NetworkLifestyle#0", Exit);
}

Script Quiz(const Arena& arena)
{
    constexpr int Questions = 5;
    // The wallet starts one below its limit, so a prize of more than one would go past it.
    Script script(arena, BrimfulWallet);
    script.Ask("CityEventEntrant#0", 0);
    // The answers run 0, 1, 2, 0, 1.
    for (int question = 0; question < Questions; ++question)
        script.Ask("CityEventEntrant#2", 1, question, question % 3);
    return script;
}

/// The first player is shot, and then helped, or arrested, by the second.
Script Fight(const Arena& arena, CityRole role)
{
    Script script(arena, Wanted | Rich);
    // The first player is set down one step from the recruiting point, and then the script goes on
    // as the second, who is armed by the header.
    script.GoTo(CivicLocations::Recruit + Vec3::Forward).Add(Move::Swap);
    script.GoTo(CivicLocations::Recruit).Ask("NetworkCityRole#0", role).Wait(LongerThanAnyAction);
    script.Use().Wait(LongerThanAnyAction).Ask("NetworkCityRole#3", 1);
    script.Ask("NetworkCombat#3", CombatAction::Kick, Vec3::Forward);
    // The pistol has to be in hand before the shots. Ask leaves at least a second between them.
    script.Ask("NetworkCombat#0", WeaponCatalog::PersonalPistol);
    for (int shot = 0; shot < 6; ++shot)
        script.Ask("NetworkCombat#3", CombatAction::Shoot, Vec3::Forward);
    // A direction with no finite length, which cannot be normalized.
    script.Ask("NetworkCombat#3", CombatAction::Shoot, Vec3::One * Math::Infinity);
    // The second player acts on the victim first. After the swap it is the first player who asks,
    // and the long waits let the time that follows run out.
    script.Use().Wait(LongerThanAnyAction).Add(Move::Swap).Ask("NetworkCityRole#4");
    return script.Ask("NetworkCityRole#5").Wait(60).Wait(60).Wait(60);
}

Script Incidents(const Arena& arena, CityRole role)
{
    Script script(arena, Armed);
    script.Ask("NetworkCityRole#0", role);
    // The incidents are those present in the world while the seeds are written, and the role must
    // be taken before they are used.
    for (const Ref<CityIncident>& incident : Objects::FindAll<CityIncident>())
        script.GoTo(incident->Position()).Use().Wait(LongerThanAnyAction);
    return script;
}

Script Commute(const Arena& arena, std::string_view board, std::string_view leave, size_t firstDoor,
               int doors)
{
    Script script(arena, 0);
    // Eighteen tries visit each of nine buses twice, or each of two trains nine times, since the
    // doors may be shut at any one moment.
    for (int attempt = 0; attempt < 18; ++attempt) {
        const int vehicle = attempt % doors;
        // The door is looked up again on each try because the vehicle has moved. Doors count from
        // 0, while the request names the vehicle from 1.
        script.Add(Move::GoToDoor, {firstDoor + vehicle}).Ask(board, vehicle + 1).Wait(2);
    }
    return script.Ask(leave).Wait(8).Wait(8).Wait(8);
}

Script Drive(const Arena& arena, const NetworkVehicle& vehicle)
{
    Script script(arena, Rich);
    script.GoTo(vehicle.Position()).Wait(1).Use().Ask("NetworkTaxiJob#0");
    uint32_t sequence = 0;
    // Full throttle, then not a number, then a huge negative. The sequence goes up before each
    // input, so they are numbered 1, 2 and 3 and none looks like a repeat.
    for (const float pedal : {1.0f, std::nanf(""), -1e30f})
        script.Ask("NetworkVehicle#0", VehicleInputState{pedal, 0, pedal, pedal}, ++sequence);
    return script.Ask("NetworkVehicle#1").Ask("VehicleSeat#0");
}

} // namespace

void WriteSeeds(const Arena& arena, const std::filesystem::path& folder)
{
    // A name not yet in the map counts from zero, so the two calls for trade give trade-0 and
    // trade-1.
    std::map<std::string, int> counts;
    const auto save = [&](const std::string& name, const Script& script) {
        script.Save(folder / fmt::format("{}-{}", name, counts[name]++));
    };

    for (size_t landmark = 0; landmark < arena.Landmarks().size(); ++landmark)
        save("calls", EveryCallAt(arena, landmark));
    save("handshake", Handshake(arena));
    for (const bool admitted : {false, true})
        save("hoarding", Hoarding(arena, admitted));
    save("wandering", Wandering(arena));
    save("first-day", FirstDay(arena));
    save("clinic", Clinic(arena));
    save("quiz", Quiz(arena));
    save("trade", Trade(arena, Rich));
    save("trade", Trade(arena, BrimfulWallet | Propertied));
    save("bus", Commute(arena, "PlayerRides#0", "PlayerRides#1", 0, BusDoors));
    // Train doors follow the bus doors in one numbering, so the metro starts at BusDoors.
    save("metro", Commute(arena, "PlayerRides#3", "PlayerRides#4", BusDoors, TrainDoors));
    for (const int job : {WorkRoutes::Courier, WorkRoutes::Technician})
        save("contract", Contract(arena, job));

    using enum CityRole;
    for (const CityRole role : {Firefighter, Police, Bandit, Medic, Army}) {
        save("fight", Fight(arena, role));
        save("incidents", Incidents(arena, role));
    }
    for (const int index : OneVenueOfEachKind())
        save("outing", Outing(arena, Venues().at(index), index));

    std::set<std::string> models;
    for (const Ref<NetworkVehicle>& vehicle : arena.Server().Objects().With<NetworkVehicle>()) {
        // One drive for each vehicle template, however many vehicles share it.
        if (models.insert(vehicle->NetObject()->templateName).second)
            save("drive", Drive(arena, *vehicle));
    }
}

} // namespace Zolvan::Hostile
