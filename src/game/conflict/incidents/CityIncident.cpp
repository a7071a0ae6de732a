/*
 * Runs one incident on the server and shows it on clients. Each server frame counts down a closed
 * incident, checks its worker, then lets a criminal or passer-by walk or a fire burn; clients pose
 * the model and label from the replicated flag, worker and cooldown. A role claims the incident,
 * then completes it, which closes it for its kind's respawn time, or releases it. The stored
 * `available` flag says only whether it is open, while `Available()` also weighs the peace zone
 * and bank alarms, so the two can differ.
 */
#include "game/conflict/incidents/CityIncident.h"

#include "engine/render/Camera.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Objects.h"
#include "game/characters/body/GroundedBodyPose.h"
#include "game/conflict/Countdown.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Staging.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/population/Audience.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr int AbandonedBankSeconds = 60;
constexpr int AlarmSeconds = 60;
constexpr int HandsUpSeconds = 5;

constexpr float WalkSpeed = 1.1f;
constexpr float NoticeMetres = 3.5f;
constexpr float TurnDegreesPerSecond = 120;

constexpr float BurnMetres = 1.4f;
constexpr int BurnDamagePerSecond = 5;

constexpr float VisibleMetres = 180;

/// The health of a spawned player who is on foot; empty for any other.
Ref<NetworkHealth> Pedestrian(const NetworkPlayer& player)
{
    return player.IsSpawned() && !player.InTransport() ? player.Get<NetworkHealth>() : nullptr;
}

} // namespace

std::vector<Ref<CityIncident>> CityIncident::All()
{
    std::vector<Ref<CityIncident>> all = Objects::FindAll<CityIncident>();
    std::erase_if(all, [](const Ref<CityIncident>& incident) { return !incident->Enabled(); });
    return all;
}

bool CityIncident::Available() const
{
    return IsSpawned() && available.Value() && !PeaceSuppressed() &&
           !(kind == IncidentKind::Bank && CityDispatch::BankAlarm(*this));
}

bool CityIncident::OnScene() const
{
    const bool vanishes =
        eventControlled || kind == IncidentKind::Fire || kind == IncidentKind::Criminal;
    return !vanishes || Available();
}

bool CityIncident::PeaceSuppressed() const
{
    return kind != IncidentKind::Patient && KremlinPeaceZone::Contains(Position());
}

bool CityIncident::AlarmActive() const
{
    // The countdown doubles as the time since the robbery. A completed one starts it at 600, so
    // values above 540 are the first minute; a bank closed after an abandoned robbery starts at 60
    // and never gets there.
    return kind == IncidentKind::Bank &&
           (Worker() || CooldownSeconds() > SpecOf(kind).respawnSeconds - AlarmSeconds ||
            CityDispatch::BankAlarm(*this));
}

bool CityIncident::ServesCustomers() const
{
    return kind == IncidentKind::Bank && available.Value() && !AlarmActive();
}

bool CityIncident::Admits(const NetworkCityRole& role) const
{
    return IsServer() && Available() && role.CanAct() && role.PeaceAllows(Position());
}

bool CityIncident::Disturbed() const
{
    // An incident without an `NpcActor` is never disturbed. An active one halts the patrol and
    // makes `IsAvailableFor` refuse.
    const Ref<NpcActor> actor = Get<NpcActor>();
    return actor && actor->Active();
}

bool CityIncident::ClaimOnServer(NetworkCityRole& role)
{
    // One worker at a time: a second claim fails, even from the role that already holds it.
    if (!Admits(role) || Worker() || role.Role() != RequiredRole())
        return false;
    worker.Set(role.NetObject());
    return true;
}

bool CityIncident::CompleteOnServer(NetworkCityRole& role)
{
    // Holding the claim is not enough. If the peace zone or a bank alarm has made the incident
    // unavailable since, completion is refused and the worker stays set.
    if (!Admits(role) || Worker() != role.NetObject())
        return false;
    worker.Set(nullptr);
    Close(SpecOf(kind).respawnSeconds);
    return true;
}

void CityIncident::ReleaseOnServer(NetworkCityRole& role)
{
    // Availability is not asked for, so a worker can let go of an incident that has become
    // unavailable meanwhile.
    if (!IsServer() || Worker() != role.NetObject())
        return;
    worker.Set(nullptr);
    if (kind == IncidentKind::Bank)
        Close(AbandonedBankSeconds);
}

void CityIncident::Close(int seconds)
{
    // The deadline stays on the server. `cooldown` is filled in at once because the alarm and the
    // raised hands are judged from it as soon as the incident closes.
    respawnAt = Clock::Unscaled() + seconds;
    cooldown.Set(seconds);
    available.Set(false);
}

bool CityIncident::SetEventOnServer(bool on)
{
    // Refused in both directions while someone works here, so the caller must look at the result.
    // The peace zone bars only switching on.
    if (!IsServer() || !eventControlled || Worker() || (on && PeaceSuppressed()))
        return false;
    cooldown.Set(0);
    available.Set(on);
    return true;
}

bool CityIncident::TryInteractOnServer(PlayerInteractor& player)
{
    const Ref<NetworkCityRole> role = player.Get<NetworkCityRole>();
    return IsServer() && role && role->BeginOnServer(NetObject());
}

bool CityIncident::IsAvailableFor(const PlayerInteractor& player) const
{
    const Ref<NetworkCityRole> role = player.Get<NetworkCityRole>();
    return role && !Disturbed() && !role->Busy() && role->Eligible(NetObject());
}

void CityIncident::OnCreated()
{
    // Taken before any patrol step: it is the near end of the walk and the place to respawn.
    home = Position();
}

void CityIncident::OnServerStarted()
{
    available.Set(!eventControlled);
}

void CityIncident::OnFrame()
{
    if (IsServer()) {
        CountDown();
        CheckWorker();
        if (kind == IncidentKind::Criminal || kind == IncidentKind::Civilian)
            Patrol();
        else if (kind == IncidentKind::Fire)
            Burn();
    }
    // Not an `else`, since one process can be both server and client.
    if (IsClient())
        Present();
}

// On the server

void CityIncident::CountDown()
{
    if (available.Value() || eventControlled)
        return cooldown.Set(0);

    cooldown.Set(SecondsUntil(respawnAt));
    if (CooldownSeconds() == 0) {
        // Moved before it opens, so a criminal caught halfway along the walk starts again from
        // home.
        Object().SetPosition(home);
        available.Set(true);
    }
}

void CityIncident::CheckWorker()
{
    const Ref<NetworkObject> player = Worker();
    const Ref<NetworkCityRole> role = player ? player->Get<NetworkCityRole>() : nullptr;
    // With no worker, `role` is empty and the last branch merely writes null again. A worker
    // without a city role or an active owner is dropped there too, which lets others claim the
    // incident.
    if (role && PeaceSuppressed())
        role->CancelOnServer();
    else if (!role || !role->HasActiveOwner())
        worker.Set(nullptr);
}

void CityIncident::Patrol()
{
    if (eventControlled || Worker() || Disturbed() || !Available())
        return;

    std::optional<Vec3> nearest;
    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>()) {
        const Vec3 offset = player.Position() - Position();
        // The limit shrinks to the nearest player so far: with players at 3 m and 2 m the second
        // wins, and one at 4 m never counts.
        if (offset.Length() >= (nearest ? nearest->Length() : NoticeMetres))
            continue;
        if (const Ref<NetworkHealth> health = Pedestrian(player); health && health->IsAlive())
            nearest = offset;
    }
    if (nearest) {
        // Someone straight above or below gives no direction to turn to. At 120 degrees a second,
        // a half turn takes 1.5 s.
        if (nearest->Flat().Length() > 0.1f)
            Object().SetRotation(RotateTowards(Rotation(), Quat::LookRotation(nearest->Flat()),
                                               TurnDegreesPerSecond * Clock::Delta()));
        return;
    }

    const Vec3 goal = outbound ? patrolEnd : home;
    // This is a squared distance, so about 0.32 m from the end counts as arrived.
    if (DistanceSquared(Position(), goal) < 0.1f) {
        outbound = !outbound;
        return;
    }
    Object().LookAt(goal);
    Object().SetPosition(MoveTowards(Position(), goal, WalkSpeed * Clock::Delta()));
}

void CityIncident::Burn()
{
    // The timer is tried before `Available()`, which keeps the peace zone test to once a second
    // while the flag is up.
    if (!available.Value() || !burns.TryStart(1) || !Available())
        return;
    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>()) {
        const Ref<NetworkHealth> health = Pedestrian(player);
        if (health && Distance(player.Position(), Position()) < BurnMetres)
            health->ApplyDamageOnServer(BurnDamagePerSecond);
    }
}

// On clients

void CityIncident::Present()
{
    const bool near = Audience::PlayerWithin(Position(), VisibleMetres) && !PeaceSuppressed();
    visual->SetActive(near && OnScene());
    if (near && animationRig)
        PoseRig();

    if (!label)
        return;
    const bool labelled = near && (!eventControlled || Available()) &&
                          (kind == IncidentKind::Fire || kind == IncidentKind::Bank);
    label->Object().SetActive(labelled);
    if (labelled) {
        RefreshLabel();
        const Vec3 eye = WorldChunkStreamer::ActiveOwner()->localCamera->Position();
        label->Object().SetRotation(Quat::LookRotation(label->Position() - eye));
    }
}

void CityIncident::PoseRig()
{
    // Clients infer walking from the position itself: more than a millimetre since the last posed
    // frame counts as a step.
    const bool moved =
        Distance(std::exchange(lastPresentedPosition, Position()), Position()) > 0.001f;
    animationRig->Animate(Clock::Game(), moved && Available() && !Worker());

    if (kind == IncidentKind::Patient) {
        SceneObject& body = *animationRig->visual;
        body.SetLocalPose({}, Quat::Euler(Available() ? -90 : 0, 0, 0));
        if (Available()) {
            GroundedBodyPose::Relax(body, 1);
            GroundedBodyPose::Place(body, 1);
        }
    }

    // A passer-by's cooldown starts at 120, so the hands stay up from 120 down to 115. The arms
    // are bent after `Animate` so that this pose is the one left standing.
    const bool justRobbed =
        !Available() && CooldownSeconds() >= SpecOf(kind).respawnSeconds - HandsUpSeconds;
    if (kind == IncidentKind::Civilian && (Worker() || justRobbed)) {
        Bend(*animationRig->leftArm, -145, 0, -25);
        Bend(*animationRig->rightArm, -145, 0, 25);
    }
}

void CityIncident::RefreshLabel()
{
    std::string& text = label->text;
    if (kind == IncidentKind::Fire) {
        text = Available() ? "ПОЖАР • МЧС" : "ПОТУШЕНО";
    } else if (available.Value()) {
        // An open desk may still be in alarm, during a robbery or a dispatched call, so the flag
        // alone does not choose the text.
        text = ServesCustomers() ? "БАНК • КАССА" : "БАНК • ТРЕВОГА";
    } else {
        text.clear();
        fmt::format_to(std::back_inserter(text), "БАНК ЗАКРЫТ • {} с", CooldownSeconds());
    }
}

} // namespace Zolvan
