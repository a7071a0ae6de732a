/*
 * Runs a role's timed action from choice of target to outcome. Begin claims a valid target and
 * starts the clock, Tick validates the target again and publishes progress on each call, and
 * Complete carries out the result once the duration has passed. Both an interrupted and a finished
 * action end in Cancel, which gives up the claim. A claim on an incident is kept by the incident,
 * while a claim on a player is kept in the claimedBy of that player's own RoleAction, so the
 * actor's and the target's objects must be kept in step.
 */
#include "game/conflict/roles/RoleAction.h"

#include "engine/core/Log.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/justice/CriminalCase.h"
#include "game/conflict/roles/BankLoot.h"
#include "game/economy/Payments.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Money.h"
#include "game/shared/Reach.h"

namespace Zolvan {
namespace {

// Both ends are raised by Vec3::Up, so the line runs above the ground between the two positions
// instead of along it. An empty result means that the way is clear.
std::optional<CastHit> ObstacleBetween(Vec3 feet, Vec3 otherFeet)
{
    return Physics::Linecast(feet + Vec3::Up, otherFeet + Vec3::Up, Reach::WallsAndVehicles);
}

} // namespace

RoleAction::RoleAction(NetworkCityRole& actor)
    : actor(actor), target(actor), progress(actor, {.interval = 0.1f})
{
}

// Leaves out distance, line of sight and claims on players, which ValidTarget adds. An object with
// a CityIncident is judged as an incident alone; otherwise it must carry a NetworkCityRole.
bool RoleAction::Eligible(const Ref<NetworkObject>& object) const
{
    if (actor.CarryingLoot() || !object || object == actor.NetObject() || !object->IsSpawned() ||
        !actor.PeaceAllows(object->Position()))
        return false;
    if (const Ref<CityIncident> incident = object->Get<CityIncident>())
        return EligibleIncident(*incident);
    const Ref<NetworkCityRole> other = object->Get<NetworkCityRole>();
    return other && EligiblePlayer(*other);
}

bool RoleAction::EligibleIncident(const CityIncident& incident) const
{
    const Ref<NetworkCombat> combat = actor.Get<NetworkCombat>();
    // An incident whose worker is the actor still passes, because Tick repeats this check while
    // the actor is working on it.
    return actor.Role() == incident.RequiredRole() && incident.Available() &&
           (!incident.NeedsWeapon() || (combat && combat->HasFirearm())) &&
           (!incident.Worker() || incident.Worker() == actor.NetObject());
}

// Health is required whatever the role, and a target in transport is refused before the role is
// looked at.
bool RoleAction::EligiblePlayer(const NetworkCityRole& other) const
{
    const Ref<NetworkHealth> health = other.Get<NetworkHealth>();
    if (!health || Engaged(other.Object(), {Engagement::Transport}))
        return false;

    switch (actor.Role()) {
    case CityRole::Lawyer:
        // It is the lawyer's own position that must lie in the legal quarter, not the client's.
        return other.DefensePending() && CivicLocations::InLegalQuarter(actor.Position());
    case CityRole::Medic:
        // An injury is enough on its own: a patient at 100 of 100 health with one still qualifies.
        return !other.Detained() &&
               (health->CurrentHealth() < health->MaximumHealth() || health->Injuries().Any());
    case CityRole::Police:
        return other.CanBeArrested();
    default:
        return false;
    }
}

// Searches by Eligible rather than ValidTarget, so the result may be out of reach, behind a wall
// or claimed by another player. The strict comparison keeps the first of two equally distant
// candidates.
NetworkObjectTarget RoleAction::Nearest() const
{
    NetworkObjectTarget nearest;
    const auto consider = [&](const NetworkComponent& candidate) {
        const float distance = Distance(actor.Position(), candidate.Position());
        if (distance < nearest.Distance && Eligible(candidate.NetObject()))
            nearest = {candidate.NetObject(), distance};
    };
    for (const CityIncident& incident : Objects::Each<CityIncident>()) {
        if (incident.Enabled())
            consider(incident);
    }
    for (const NetworkCityRole& other : Objects::Each<NetworkCityRole>())
        consider(other);
    return nearest;
}

bool RoleAction::ValidTarget(const Ref<NetworkObject>& object) const
{
    if (!Eligible(object) || !object->IsObservedBy(actor.Owner()))
        return false;
    const Ref<NetworkCityRole> other = object->Get<NetworkCityRole>();
    // Only another actor's claim refuses the target. The actor's own must pass, or Tick would
    // cancel every action on a player straight after Begin.
    if (other && other->action->claimedBy && other->action->claimedBy != &actor)
        return false;
    return Distance(actor.Position(), object->Position()) <= SpecOf(actor.Role()).reach &&
           !ObstacleBetween(actor.Position(), object->Position());
}

bool RoleAction::Begin(const Ref<NetworkObject>& object)
{
    // ValidTarget also proves that the object exists and carries either an incident or a city
    // role, which the Require below relies on.
    if (!actor.IsServer() || !actor.CanAct() || actor.Busy() || !ValidTarget(object))
        return false;

    const Ref<CityIncident> incident = object->Get<CityIncident>();
    if (incident) {
        // The incident may still refuse the claim. Nothing of this action has been changed by
        // then, so returning needs no clean-up.
        if (!incident->ClaimOnServer(actor))
            return false;
        duration = incident->Duration();
    } else {
        object->Require<NetworkCityRole>().action->claimedBy = actor;
        duration = SpecOf(actor.Role()).playerSeconds;
    }
    // Shortens or lengthens a medic's work on incidents and players alike: with a multiplier of
    // 0.8, 10 seconds become 8.
    const Ref<NetworkProgression> progression = actor.Get<NetworkProgression>();
    if (progression && actor.Role() == CityRole::Medic)
        duration *= progression->ServiceDurationMultiplier();

    running = true;
    started = Clock::Unscaled();
    target.Set(object);
    progress.Set(0);
    if (incident)
        RaiseAlarm(*incident);
    return true;
}

// Called as the action starts, so the offence is recorded even if the robbery is broken off later;
// Cancel does not take it back.
void RoleAction::RaiseAlarm(const CityIncident& incident)
{
    if (incident.kind == IncidentKind::Civilian) {
        actor.RecordOffenceOnServer(GameOffence::Robbery);
        actor.Tell("Ограбление началось. Не отходите от прохожего");
    } else if (incident.kind == IncidentKind::Bank) {
        actor.RecordOffenceOnServer(GameOffence::Bank);
        actor.Tell("Тревога! Заберите добычу и покиньте район банка");
        for (NetworkCityRole& other : Objects::Each<NetworkCityRole>()) {
            if (other.Role() == CityRole::Police)
                other.Tell("Тревога в банке! Откройте журнал: игрок в розыске");
        }
    }
}

// Releases the claim, then resets the state. A target that no longer resolves skips the release,
// but running, target and progress are still cleared, so the actor can begin again.
void RoleAction::Cancel()
{
    if (!actor.IsServer())
        return;
    if (const Ref<NetworkObject> object = Target()) {
        if (const Ref<CityIncident> incident = object->Get<CityIncident>())
            incident->ReleaseOnServer(actor);
        const Ref<NetworkCityRole> other = object->Get<NetworkCityRole>();
        // Clears the claim only if this actor holds it, so that another actor's claim on the same
        // player survives.
        if (other && other->action->claimedBy == &actor)
            other->action->claimedBy = nullptr;
    }
    running = false;
    target.Set(nullptr);
    progress.Set(0);
}

void RoleAction::Tick()
{
    if (!running)
        return;
    const Ref<NetworkObject> object = Target();
    // Checked before the time, so a target lost on the very last tick yields no result.
    if (!actor.CanAct() || !ValidTarget(object)) {
        Cancel();
        return actor.Tell("Действие прервано: цель недоступна или слишком далеко");
    }

    // Three seconds into a 12-second action give a share of 0.25 and a progress of 25. The clamp
    // comes before the cast because a late tick can push the share past 1, and the value must fit
    // a byte.
    const double share = (Clock::Unscaled() - started) / duration;
    progress.Set(static_cast<uint8_t>(Math::Clamp(share * 100, 0, 100)));
    if (share < 1)
        return;
    if (const Ref<CityIncident> incident = object->Get<CityIncident>())
        Complete(*incident);
    else
        Complete(object->Require<NetworkCityRole>());
    // Needed after success too: it frees the target and stops the next Tick from completing the
    // action again.
    Cancel();
}

void RoleAction::Complete(CityIncident& incident)
{
    NetworkWallet& wallet = actor.Require<NetworkWallet>();
    const int64_t reward = incident.Reward();
    // The wallet is asked first, so an incident is not used up for a reward that the balance
    // cannot hold.
    if (!wallet.CanCreditOnServer(reward) || !incident.CompleteOnServer(actor))
        return actor.Tell("Вызов уже завершён или достигнут лимит баланса");

    // A bank's reward becomes carried loot instead of a wallet credit, and Eligible refuses the
    // actor any further target while it is carried.
    if (incident.kind == IncidentKind::Bank)
        return actor.loot->Take(reward, incident.Position());

    if (incident.kind == IncidentKind::Civilian) {
        wallet.CreditOnServer(reward);
        actor.justice->AddStolen(reward);
        actor.RaiseWantedOnServer(CriminalCase::WantedSecondsFor(GameOffence::Robbery));
        actor.Tell(
            fmt::format("Ограбление: +{} руб. Полиция разыскивает вас", Money::Rubles(reward)));
    } else if (SettleWithPlayer(actor.Object(), reward, 1)) {
        actor.Tell(fmt::format("Вызов выполнен: +{} ₽", Money::Rubles(reward)));
    }
}

// An arrest or a defence review that is refused falls through the remaining branches without
// effect, since each of them names a different role.
void RoleAction::Complete(NetworkCityRole& other)
{
    if (actor.Role() == CityRole::Police && other.ArrestOnServer()) {
        actor.Tell("Задержанный доставлен в изолятор. Дело оформляется; защита доступна.");
    } else if (actor.Role() == CityRole::Lawyer && other.ReviewDefenseOnServer(actor)) {
        actor.Tell("Защита рассмотрена. Срок уменьшен на четверть.");
    } else if (actor.Role() == CityRole::Medic) {
        NetworkHealth& patient = other.Require<NetworkHealth>();
        patient.ReviveOnServer();
        patient.HealOnServer(patient.MaximumHealth());
        patient.TreatInjuriesOnServer();
        actor.Tell("Пациент вылечен");
        other.Tell("Врач восстановил ваше здоровье");
    }
}

// Logs the conditions of ValidTarget one by one, evaluated anew at the time of the call, so the
// failed one can be told apart. An empty claimed or obstacle field means that there was none.
void RoleAction::LogRefusal(NetworkObject& object) const
{
    const Ref<NetworkCityRole> other = object.Get<NetworkCityRole>();
    const Ref<NetworkCityRole> claimant = other ? other->action->claimedBy : nullptr;
    const std::optional<CastHit> obstacle = ObstacleBetween(actor.Position(), object.Position());
    Log::Info("ZOLVAN_ROLE_REJECT role={} canAct={} busy={} eligible={} position={} target={} "
              "distance={} observed={} claimed={} obstacle={}",
              ToString(actor.Role()), Text::Flag(actor.CanAct()), Text::Flag(actor.Busy()),
              Text::Flag(Eligible(object)), actor.Position(), object.Position(),
              Distance(actor.Position(), object.Position()),
              Text::Flag(object.IsObservedBy(actor.Owner())),
              claimant ? ToString(claimant->Role()) : "",
              obstacle ? obstacle->collider->Name() : "");
}

} // namespace Zolvan
