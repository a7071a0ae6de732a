/*
 * Carries a player's role between owner and server. The owner's requests go out as server calls,
 * pass one shared rate limit in the `Handle` methods, and are judged by the `OnServer` methods or
 * the part that each of them forwards to. Notices and civic transfers travel the other way, to the
 * owner's client. `CanAct` is the common precondition for changing role, fighting and being
 * arrested, and it reads the custody countdown that `CriminalCase` replicates.
 */
#include "game/conflict/roles/NetworkCityRole.h"

#include "engine/net/NetworkTransform.h"
#include "engine/physics/Walker.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/army/ArmyDuty.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/justice/CriminalCase.h"
#include "game/conflict/roles/BankLoot.h"
#include "game/conflict/roles/RoleAction.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr double RequestSeconds = 0.25;
constexpr double RoleChangeSeconds = 3;
constexpr double TickSeconds = 0.1;
constexpr double RecentNoticeSeconds = 8;
constexpr double StreamerWaitSeconds = 20;

/// Lawyers and soldiers enrol in person; any other role can be taken anywhere.
bool CanEnrol(CityRole role, Vec3 position)
{
    using namespace CivicLocations;
    // The value may come straight from a client's request, so a number outside the enum is
    // possible; `IsKnownRole` turns it away.
    if (role != CityRole::Lawyer && role != CityRole::Army)
        return IsKnownRole(role);
    return Distance(position, role == CityRole::Lawyer ? LegalDesk : Recruit) < DeskReach;
}

} // namespace

// Members are built in the order of their declaration, and each part receives `*this` while the
// later ones do not exist yet. A part's constructor may keep the reference but must not call
// through it into another part.
NetworkCityRole::NetworkCityRole()
    : action(std::make_unique<RoleAction>(*this)), loot(std::make_unique<BankLoot>(*this)),
      justice(std::make_unique<CriminalCase>(*this)), army(std::make_unique<ArmyDuty>(*this))
{
}

// Defined here because `unique_ptr` needs the complete part types to delete them, and the header
// only declares their names.
NetworkCityRole::~NetworkCityRole() = default;

void NetworkCityRole::OnServerStarted()
{
    justice->Start();
}

void NetworkCityRole::OnServerStopped()
{
    action->Cancel();
    // Dropping pays nothing: an unfinished escape ends with the session, while the case below is
    // kept.
    loot->Drop();
    justice->SaveTimers();
}

void NetworkCityRole::OnClientStopped()
{
    // Passes false and not `Detained()`, which can still be true when the player leaves in the
    // middle of a sentence.
    if (const Ref<NetworkPlayer> player = Get<NetworkPlayer>())
        player->SetRoleDetained(false);
}

// Hands the custody state on to `NetworkPlayer`. It also runs when the client starts, so a player
// who appears in the middle of a sentence is held at once.
void NetworkCityRole::OnCustodyChanged()
{
    if (const Ref<NetworkPlayer> player = Get<NetworkPlayer>())
        player->SetRoleDetained(Detained());
}

void NetworkCityRole::OnFrame()
{
    // The server check comes first, so clients leave the cooldown alone. The limit is ten ticks a
    // second, however high the frame rate.
    if (!IsServer() || !ticks.TryStart(TickSeconds))
        return;
    // The case goes first, so a change it makes to custody is already in place when loot and
    // action are judged.
    justice->Tick();
    army->Tick();
    loot->Resolve();
    action->Tick();
}

// The role

bool NetworkCityRole::CanAct() const
{
    // A player without a health component counts as unable to act.
    const Ref<NetworkHealth> health = Get<NetworkHealth>();
    return IsSpawned() && health && health->IsAlive() && !Detained() &&
           !Engaged(Object(), {Engagement::Transport});
}

bool NetworkCityRole::CanFight() const
{
    return CanAct() && !Busy() && !KremlinPeaceZone::Contains(Position());
}

bool NetworkCityRole::PeaceAllows(Vec3 target) const
{
    return Role() == CityRole::Medic || !KremlinPeaceZone::Crosses(Position(), target);
}

bool NetworkCityRole::SelectOnServer(CityRole next)
{
    // Refuses while something begun under the old role is still open: an action, loot, an army
    // order or wanted time.
    if (!IsServer() || !CanAct() || Busy() || CarryingLoot() || ArmyOrder() != 0 ||
        WantedSeconds() > 0)
        return false;
    // The cooldown is tried last, so a refusal for being too far from the desk does not start the
    // three seconds.
    if (!CanEnrol(next, Position()) || !roleChanges.TryStart(RoleChangeSeconds))
        return false;
    role.Set(next);
    // Comes after `role.Set`, so the weapon is refreshed with the new role in effect.
    if (const Ref<NetworkCombat> combat = Get<NetworkCombat>())
        combat->RefreshWeaponOnServer();
    Tell(fmt::format("Роль: {}", Name(next)));
    return true;
}

void NetworkCityRole::Tell(const std::string& text)
{
    // Without an active owner the text is dropped, not kept for later.
    if (HasActiveOwner())
        NoticeTargetRpc(Owner(), text);
}

void NetworkCityRole::ShowNotice(std::string text)
{
    // The text itself stays after the eight seconds; only `HasRecentNotice` turns false.
    notice = std::move(text);
    noticeUntil = Clock::Unscaled() + RecentNoticeSeconds;
}

void NetworkCityRole::InitializeIdentity(const std::string& characterId)
{
    if (const Ref<NetworkLifestyle> lifestyle = Get<NetworkLifestyle>())
        lifestyle->InitializeSobriety(characterId);
}

// Civic transfers

void NetworkCityRole::TransferCivic(Vec3 point)
{
    // The server moves the body at once. The owner's client follows in its own time through
    // `LoadCivic`, because it has to stream the place in first.
    Require<Walker>().Teleport(point);
    if (HasActiveOwner())
        TransferCivicTargetRpc(Owner(), point);
}

// Runs on the owner's client over several frames: waits for the streamer, hands it the
// destination, then waits for the teleport to finish.
Routine NetworkCityRole::LoadCivic(Vec3 point)
{
    const double deadline = Clock::Unscaled() + StreamerWaitSeconds;
    // The streamer may not exist yet, or may still serve another player. After 20 unscaled seconds
    // the routine gives up, before `Departing` is raised or anything is moved here.
    while (WorldChunkStreamer::ActiveOwner() != Get<NetworkPlayer>() ||
           !WorldChunkStreamer::Active()) {
        if (Clock::Unscaled() > deadline)
            co_return;
        co_await NextFrame();
    }

    // Raised before the transfer, while the player is still at the old place.
    Require<NetworkPlayer>().Departing.Raise();
    const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active();
    streamer->TransferOwnerTo(point);
    // The reference is tested on each pass, since the streamer can go away between frames.
    while (streamer && streamer->TeleportPending())
        co_await NextFrame();

    // Ownership is asked for here because frames have passed since the call. Teleporting after the
    // wait makes it start from the new position.
    if (const Ref<NetworkTransform> transform = Get<NetworkTransform>(); transform && IsOwner())
        transform->TeleportNow();
}

// Requests

void NetworkCityRole::RequestRole(CityRole next)
{
    if (IsOwner())
        RoleServerRpc(next);
}

void NetworkCityRole::RequestAction(const Ref<NetworkObject>& object)
{
    if (IsOwner())
        ActionServerRpc(object);
}

void NetworkCityRole::RequestCancel()
{
    if (IsOwner())
        CancelServerRpc();
}

void NetworkCityRole::RequestArmy(int order)
{
    if (IsOwner())
        ArmyRpc(order);
}

void NetworkCityRole::RequestSurrender()
{
    if (IsOwner())
        SurrenderRpc();
}

void NetworkCityRole::RequestDefense()
{
    if (IsOwner())
        DefenseRpc();
}

bool NetworkCityRole::PassesGate()
{
    // One cooldown serves every kind of request, so an action sent 0.1 seconds after a cancel is
    // dropped, and the player gets no notice of it.
    return requests.TryStart(RequestSeconds);
}

void NetworkCityRole::HandleRole(CityRole next)
{
    // The gate has to be asked first, as the right side changes state. The notice is the same
    // whichever test in `SelectOnServer` failed.
    if (PassesGate() && !SelectOnServer(next))
        Tell("Смена роли недоступна: завершите действие, выйдите из машины и снимите розыск");
}

void NetworkCityRole::HandleAction(const NetworkRef& object)
{
    // Returns both for a request stopped by the gate and for one that succeeded; what follows is
    // for a refused target.
    if (!PassesGate() || BeginOnServer(object))
        return;
    // The reference can be empty on the server, so the refusal is logged only when there is an
    // object to name.
    if (object)
        action->LogRefusal(*object.Get());
    Tell("Подойдите к доступной цели своей роли");
}

void NetworkCityRole::HandleCancel()
{
    if (PassesGate())
        CancelOnServer();
}

void NetworkCityRole::HandleArmy(int order)
{
    if (PassesGate() && !ArmyOnServer(order))
        Tell("Наряд недоступен. Вступите в армию на Северной базе, завершите другие задания и "
             "подойдите к нужной точке.");
}

void NetworkCityRole::HandleSurrender()
{
    // Giving up takes the same path as an arrest by an officer. The result is ignored, so a
    // refusal brings no notice from here.
    if (PassesGate())
        ArrestOnServer();
}

void NetworkCityRole::HandleDefense()
{
    if (PassesGate())
        RequestDefenseOnServer();
}

// The parts

std::string NetworkCityRole::EscapeText() const
{
    // Metres are rounded up, so 0.2 still to go reads as 1 and the text does not show 0 too early.
    return fmt::format("Добыча {} ₽ • ещё {} м • {} с", Money::Rubles(RobberyLoot()),
                       Math::CeilToInt(EscapeDistance()), EscapeSeconds());
}

Ref<NetworkObject> NetworkCityRole::Target() const
{
    return action->Target();
}

int NetworkCityRole::Progress() const
{
    return action->Progress();
}

bool NetworkCityRole::Eligible(const Ref<NetworkObject>& object) const
{
    return action->Eligible(object);
}

NetworkObjectTarget NetworkCityRole::Nearest() const
{
    return action->Nearest();
}

bool NetworkCityRole::ValidTarget(const Ref<NetworkObject>& object) const
{
    return action->ValidTarget(object);
}

bool NetworkCityRole::BeginOnServer(const Ref<NetworkObject>& object)
{
    return action->Begin(object);
}

void NetworkCityRole::CancelOnServer()
{
    action->Cancel();
}

int64_t NetworkCityRole::RobberyLoot() const
{
    return loot->Kopeks();
}

int NetworkCityRole::EscapeSeconds() const
{
    return loot->SecondsLeft();
}

float NetworkCityRole::EscapeDistance() const
{
    return loot->MetresLeft();
}

void NetworkCityRole::ResolveLootOnServer()
{
    // Settles the loot at once for a caller that cannot wait for the next tick.
    loot->Resolve();
}

// Loses the loot without a word to the player, unlike a loss found by `Resolve`.
void NetworkCityRole::DropLootOnServer()
{
    loot->Drop();
}

const JusticeState& NetworkCityRole::State() const
{
    return justice->State();
}

int NetworkCityRole::WantedSeconds() const
{
    return justice->WantedSeconds();
}

int NetworkCityRole::CustodySeconds() const
{
    return justice->CustodySeconds();
}

std::string NetworkCityRole::CaseSummary() const
{
    return justice->Summary();
}

void NetworkCityRole::InitializePersistent(const JusticeState& stored)
{
    justice->Load(stored);
}

bool NetworkCityRole::RecordOffenceOnServer(GameOffence offence)
{
    return justice->RecordOffence(offence);
}

bool NetworkCityRole::RecordContractOffence(int64_t pickedAt)
{
    return justice->RecordContractOffence(pickedAt);
}

void NetworkCityRole::RaiseWantedOnServer(int seconds)
{
    justice->RaiseWanted(seconds);
}

bool NetworkCityRole::CanBeArrested() const
{
    // Wanted time alone is not enough, since without charges `Sentence` gives 0 seconds. `CanAct`
    // rules out a second arrest during custody.
    return CanAct() && WantedSeconds() > 0 && State().charges != 0;
}

bool NetworkCityRole::ArrestOnServer()
{
    return justice->Arrest();
}

bool NetworkCityRole::RequestDefenseOnServer()
{
    return justice->RequestDefense();
}

bool NetworkCityRole::ReviewDefenseOnServer(const Ref<NetworkCityRole>& lawyer)
{
    return justice->ReviewDefense(lawyer);
}

void NetworkCityRole::ReleaseFromPrison()
{
    justice->Release();
}

void NetworkCityRole::SaveJusticeTimers()
{
    // `BankLoot` comes here right after a payout, when the stolen sum has just changed, as well as
    // the stop of the server calling `SaveTimers` directly.
    justice->SaveTimers();
}

int NetworkCityRole::ArmyOrder() const
{
    // Zero means no order, which `SelectOnServer` relies on.
    return army->Order();
}

int NetworkCityRole::ArmyStep() const
{
    return army->Step();
}

int NetworkCityRole::ArmyProgress() const
{
    return army->Progress();
}

Vec3 NetworkCityRole::ArmyTarget() const
{
    return army->Target();
}

std::string NetworkCityRole::ArmySummary() const
{
    return army->Summary();
}

bool NetworkCityRole::FreeForDuty() const
{
    return army->Free();
}

bool NetworkCityRole::ArmyOnServer(int order)
{
    // The number arrives as the client sent it. `Request` decides what it accepts, and false leads
    // to the refusal notice in `HandleArmy`.
    return army->Request(order);
}

void NetworkCityRole::CancelArmy()
{
    army->Cancel();
}

void NetworkCityRole::CompleteDuty(int64_t reward)
{
    army->Complete(reward);
}

} // namespace Zolvan
