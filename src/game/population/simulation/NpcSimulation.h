#pragma once

#include "game/population/simulation/NpcFrame.h"

#include <optional>
#include <span>

namespace Zolvan {

class NetworkCombat;
class NetworkVehicle;
class NpcActor;

/// The server's simulation of the citizens that players have disturbed. One enters it when it is
/// provoked, hit, bumped or run over, and leaves it when it is back on its route. Clients only
/// apply the frames they are sent. Operations return false when they refuse.
namespace NpcSimulation {

constexpr size_t MaximumDisturbed = 64;

/// The shared clock in whole ticks, in seconds.
double Now();

/// Whether this process runs a server.
bool RunsHere();

/// For a new session: forgets every disturbance and calms the citizens, who outlast a session.
void Reset();

/// The citizen is out and on its feet, and no peace zone lies between it and the source.
bool Allowed(const NpcActor& npc, Vec3 source);

/// A wall or a vehicle stands between two points on the ground.
bool Blocked(Vec3 from, Vec3 to);

/// Threatens a citizen without touching it.
bool Provoke(NetworkCombat& attacker, int32_t id);

/// For a vehicle, `impulse` is the vehicle's velocity.
bool Hit(NpcActor& npc, NetworkCombat& attacker, int32_t damage, Vec3 impulse, bool vehicle,
         std::optional<Vec3> hitPoint = std::nullopt, InjuryCause cause = InjuryCause::Blunt);

/// A player has bumped into a citizen, who falls or only steps aside.
bool Contact(NpcActor& npc, NetworkCombat& source, Vec3 impulse, bool fall);

/// Hurts whoever a driven vehicle runs into during this physics step.
void VehicleStep(NetworkVehicle& vehicle);

/// Every player's combat component calls this each frame on the server; it steps when that is due.
void Tick(NetworkCombat& relay);

/// On a client: exactly these citizens are disturbed around the player.
void Receive(std::span<const NpcFrame> frames);

} // namespace NpcSimulation

} // namespace Zolvan
