/*
 * Presents a player's controls, rides and chat as one object: creation adds the three parts beside
 * this component and keeps references to them, and most methods below pass straight through.
 * Questions about seats and rides are answered from the parts' current state, so nothing is cached
 * here. Ride requests go out as server calls, and only from the owner, while the server-side
 * attempts and the ticks call the rides part directly. OnCreated must have run before a forwarding
 * method is called, because the references are used without a check.
 */
#include "game/session/player/NetworkPlayer.h"

#include "engine/scene/Objects.h"
#include "game/characters/cameras/CityTopDownView.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/transit/BusPassengerPresentation.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/session/chat/PlayerChat.h"
#include "game/session/player/PlayerControls.h"
#include "game/session/rides/PlayerRides.h"

namespace Zolvan {

void NetworkPlayer::OnCreated()
{
    {
        // The parts ask this component for each other as they are created.
        const ActivationHold hold;
        controls = Object().Add<PlayerControls>();
        rides = Object().Add<PlayerRides>();
        chat = Object().Add<PlayerChat>();
    }
    // These two are added after the hold's scope has ended, when controls, rides and chat are all
    // assigned, so a call they make into this component finds its references set.
    Object().Add<BusPassengerPresentation>();
    Object().Add<CitizenCollisionBody>();
}

Ref<NetworkPlayer> NetworkPlayer::Local()
{
    // Other players' objects exist in this process too; ownership is what tells the local one
    // apart.
    return Objects::FindFirst<NetworkPlayer>([](NetworkPlayer& each) { return each.IsOwner(); });
}

bool NetworkPlayer::CanUseActions() const
{
    // Combat is optional: without that component only the controls decide. They answer false on an
    // avatar, because MayAct needs an active local owner.
    const Ref<NetworkCombat> combat = Get<NetworkCombat>();
    return controls->MayAct() && !(combat && combat->Stumbling());
}

bool NetworkPlayer::InTransport() const
{
    // A destroyed vehicle empties the seat reference, so this can turn false before anyone calls
    // SetVehicleSeat with an empty seat.
    return VehicleSeat() || InBus() || InMetroRide();
}

Ref<CityBusVisual> NetworkPlayer::PassengerBus() const
{
    const Ref<CityBusTraffic> traffic = CityBusTraffic::Active();
    return traffic ? traffic->GetBus(BusNumber()) : nullptr;
}

int NetworkPlayer::BusOccupants(int bus)
{
    int count = 0;
    // Adds 1 for each match, since the condition converts to 0 or 1. Spawned players on buses 2, 2
    // and 0 give 2 occupants for bus 2; a player not yet spawned is left out.
    for (const NetworkPlayer& each : Objects::Each<NetworkPlayer>())
        count += each.IsSpawned() && each.BusNumber() == bus;
    return count;
}

bool NetworkPlayer::TopDownEnabled() const
{
    return topDownView && topDownView->WorldViewActive();
}

bool NetworkPlayer::ModalOpen() const
{
    return controls->ModalOpen();
}

bool NetworkPlayer::DebugViewing() const
{
    return controls->DebugViewing();
}

const Ref<VehicleSeat>& NetworkPlayer::VehicleSeat() const
{
    return controls->Seat();
}

void NetworkPlayer::SetInventoryOpen(bool open)
{
    controls->SetInventoryOpen(open);
}

void NetworkPlayer::SetDebugViewing(bool viewing)
{
    controls->SetDebugViewing(viewing);
}

void NetworkPlayer::SetRoleDetained(bool detained)
{
    controls->SetRoleDetained(detained);
}

void NetworkPlayer::SetStreamingBlocked(bool blocked)
{
    controls->SetStreamingBlocked(blocked);
}

void NetworkPlayer::SetVehicleSeat(const Ref<Zolvan::VehicleSeat>& seat)
{
    controls->SetSeat(seat);
}

int NetworkPlayer::BusNumber() const
{
    return rides->Bus().bus;
}

int NetworkPlayer::BusSeatIndex() const
{
    return rides->Bus().seat;
}

bool NetworkPlayer::BusExitRequested() const
{
    return rides->Bus().exitRequested;
}

int NetworkPlayer::MetroTrain() const
{
    return rides->Metro().train;
}

int NetworkPlayer::MetroSeat() const
{
    return rides->Metro().seat;
}

bool NetworkPlayer::MetroExitRequested() const
{
    return rides->Metro().requested;
}

void NetworkPlayer::RequestBus(int bus)
{
    // The number is sent as given. No check is made here that the bus exists or has room.
    if (IsOwner())
        rides->BoardBusServerRpc(bus);
}

void NetworkPlayer::RequestBusExit()
{
    // Exit requests also need a ride in progress, so pressing exit on foot sends nothing.
    // RequestMetroExit follows the same rule.
    if (IsOwner() && InBus())
        rides->ExitBusServerRpc();
}

void NetworkPlayer::RequestMetro(int train)
{
    if (IsOwner())
        rides->BoardMetroServerRpc(train);
}

void NetworkPlayer::RequestMetroExit()
{
    if (IsOwner() && InMetroRide())
        rides->MetroExitServerRpc();
}

void NetworkPlayer::RequestMetroPortal(int station, bool enter)
{
    if (IsOwner())
        rides->MetroPortalServerRpc(station, enter);
}

bool NetworkPlayer::TryBoardBusOnServer(int bus)
{
    return rides->TryBoardBus(bus);
}

bool NetworkPlayer::TryLeaveBusOnServer()
{
    return rides->TryLeaveBus();
}

bool NetworkPlayer::TryBoardMetroOnServer(int train)
{
    return rides->TryBoardMetro(train);
}

bool NetworkPlayer::TryLeaveMetroOnServer()
{
    return rides->TryLeaveMetro();
}

bool NetworkPlayer::TryMetroPortalOnServer(int station, bool enter)
{
    return rides->TryMetroPortal(station, enter);
}

void NetworkPlayer::ServerBusTick()
{
    rides->TickBus();
}

void NetworkPlayer::FollowBus()
{
    rides->FollowBus();
}

void NetworkPlayer::ServerMetroTick()
{
    rides->TickMetro();
}

void NetworkPlayer::FollowMetro()
{
    rides->FollowMetro();
}

bool NetworkPlayer::TrySendChat(std::string_view input)
{
    return chat->TrySend(input);
}

void NetworkPlayer::PollChatTimeout()
{
    chat->PollTimeout();
}

void NetworkPlayer::ChatNotice(std::string text)
{
    chat->AddNotice(std::move(text));
}

const std::vector<CityChatLine>& NetworkPlayer::ChatLines() const
{
    return chat->Lines();
}

const std::string& NetworkPlayer::ChatStatus() const
{
    return chat->Status();
}

bool NetworkPlayer::ChatBusy() const
{
    return chat->Busy();
}

int NetworkPlayer::ChatRevision() const
{
    return chat->Revision();
}

int NetworkPlayer::ChatAcceptedRevision() const
{
    return chat->AcceptedRevision();
}

} // namespace Zolvan
