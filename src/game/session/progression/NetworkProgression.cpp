/*
 * Fronts five components for the rest of the game: it creates them on its own object and hands
 * each call to the one that keeps the state. `InitializePersistent` splits a snapshot among the
 * parts without checking it, `Valid` being the separate test for that, and `Capture` gathers the
 * same fields again for saving. Owner requests and server-side `Try` calls lead to the same part,
 * which makes the decision. The parts come from `OnCreated`, so it must run before any member
 * function that reaches them.
 */
#include "game/session/progression/NetworkProgression.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/session/progression/CityEventEntrant.h"
#include "game/session/progression/ImplantClinic.h"
#include "game/session/progression/PersonalPath.h"
#include "game/session/progression/PlayerGarage.h"
#include "game/session/progression/SkillTraining.h"
#include "game/session/progression/StarterJourney.h"
#include "game/shared/StoredTime.h"

namespace Zolvan {
namespace {

constexpr int LatestEventDay = 50'000;

// Both ends of the range are valid, and 0 has to pass because the event days use it for never
// paid. The list must not be empty, since `std::min` and `std::max` of an empty list are
// undefined.
bool AllUpTo(int64_t maximum, std::initializer_list<int64_t> values)
{
    return std::min(values) >= 0 && std::max(values) <= maximum;
}

// Measured on the health component's recovery clock, not the event clock, and never negative: a
// time of 1,000 gives 60 at 940 and 0 at 1,200.
int64_t SecondsUntil(int64_t unixSeconds, const NetworkProgression& player)
{
    return std::max<int64_t>(unixSeconds - player.Require<NetworkHealth>().RecoveryNow(), 0);
}

} // namespace

void NetworkProgression::OnCreated()
{
    // In the order of their frame callbacks: a session that ends counts towards today's event.
    events = Object().Add<CityEventEntrant>();
    training = Object().Add<SkillTraining>();
    clinic = Object().Add<ImplantClinic>();
    garage = Object().Add<PlayerGarage>();
    path = Object().Add<PersonalPath>();
}

// Techniques have an experience limit of their own, apart from the four general skills. A key
// added to the snapshot for one of the parts needs a check here as well as a line in
// `InitializePersistent` and in `Capture`.
bool NetworkProgression::Valid(const CharacterSnapshot& snapshot)
{
    const CharacterSnapshot& s = snapshot;
    return StarterJourney::ValidOwnership(s.ownedCar) &&
           PersonalProgress::ValidClaims(s.personalClaims) &&
           AllUpTo(LatestEventDay,
                   {s.eventQuizDay, s.eventRaceDay, s.eventBoxingDay, s.eventFootballDay}) &&
           AllUpTo(PlayerSkills::MaximumTechniqueXp, {s.shootingXp, s.boxingXp}) &&
           AllUpTo(MaximumXp, {s.enduranceXp, s.strengthXp, s.communicationXp, s.reputationXp}) &&
           ValidStoredTime(s.shootingAvailableAt) && ValidStoredTime(s.boxingAvailableAt) &&
           ValidStoredTime(s.practiceAvailableAt);
}

void NetworkProgression::InitializePersistent(const CharacterSnapshot& snapshot)
{
    garage->Restore(snapshot.ownedCar);
    path->Restore(snapshot.personalClaims);
    clinic->Restore(snapshot.cyberware);
    // Filled by position, so this must keep the field order of `CityEventRewards`. All four fields
    // have the same type, so a swap would compile and one kind's payment would count as another's.
    events->Restore({snapshot.eventQuizDay, snapshot.eventRaceDay, snapshot.eventBoxingDay,
                     snapshot.eventFootballDay});
    training->Restore({.endurance = snapshot.enduranceXp,
                       .strength = snapshot.strengthXp,
                       .communication = snapshot.communicationXp,
                       .reputation = snapshot.reputationXp,
                       .practiceAvailableAt = snapshot.practiceAvailableAt,
                       .shooting = snapshot.shootingXp,
                       .shootingAvailableAt = snapshot.shootingAvailableAt,
                       .boxing = snapshot.boxingXp,
                       .boxingAvailableAt = snapshot.boxingAvailableAt});
}

// Mirrors `InitializePersistent`: a field left out here keeps whatever the caller's snapshot held.
// The run in progress isn't written, as it ends with the connection; only the days already paid
// are kept.
void NetworkProgression::Capture(CharacterSnapshot& snapshot) const
{
    snapshot.ownedCar = OwnedCar();
    snapshot.personalClaims = PersonalClaims();
    snapshot.cyberware = Cyberware();

    const CityEventRewards& paid = EventRewards();
    snapshot.eventQuizDay = paid.quiz;
    snapshot.eventRaceDay = paid.race;
    snapshot.eventBoxingDay = paid.boxing;
    snapshot.eventFootballDay = paid.football;

    const PlayerSkills& skills = Skills();
    snapshot.enduranceXp = skills.endurance;
    snapshot.strengthXp = skills.strength;
    snapshot.communicationXp = skills.communication;
    snapshot.reputationXp = skills.reputation;
    snapshot.practiceAvailableAt = skills.practiceAvailableAt;
    snapshot.shootingXp = skills.shooting;
    snapshot.shootingAvailableAt = skills.shootingAvailableAt;
    snapshot.boxingXp = skills.boxing;
    snapshot.boxingAvailableAt = skills.boxingAvailableAt;
}

const PlayerSkills& NetworkProgression::Skills() const
{
    return training->Skills();
}

Vec3 NetworkProgression::BoxingSpot(const CityVenue& gym)
{
    return SkillTraining::BoxingSpot(gym);
}

Vec3 NetworkProgression::ShootingSpot(const CityVenue& gym)
{
    return SkillTraining::ShootingSpot(gym);
}

Vec3 NetworkProgression::ShootingTarget(const CityVenue& gym)
{
    return SkillTraining::ShootingTarget(gym);
}

bool NetworkProgression::CanPractice() const
{
    return training->CanPractice();
}

bool NetworkProgression::Grounded() const
{
    return training->Grounded();
}

bool NetworkProgression::AtBoxingBag() const
{
    return training->AtPlaceFor(TrainingKind::Boxing);
}

bool NetworkProgression::AtShootingLane() const
{
    return training->AtPlaceFor(TrainingKind::Shooting);
}

// True during practice too, when both `BoxingTraining` and `ShootingTraining` are false.
bool NetworkProgression::Training() const
{
    return training->Session() != TrainingKind::None;
}

bool NetworkProgression::BoxingTraining() const
{
    return training->Session() == TrainingKind::Boxing;
}

bool NetworkProgression::ShootingTraining() const
{
    return training->Session() == TrainingKind::Shooting;
}

// The stored value is a point in time, not a remainder, so nothing here has to count it down
// between calls.
int64_t NetworkProgression::PracticeWait() const
{
    return SecondsUntil(Skills().practiceAvailableAt, *this);
}

int64_t NetworkProgression::BoxingWait() const
{
    return SecondsUntil(Skills().boxingAvailableAt, *this);
}

int64_t NetworkProgression::ShootingWait() const
{
    return SecondsUntil(Skills().shootingAvailableAt, *this);
}

void NetworkProgression::RequestPractice()
{
    training->Request(TrainingKind::Practice);
}

void NetworkProgression::RequestBoxing()
{
    training->Request(TrainingKind::Boxing);
}

void NetworkProgression::RequestShooting()
{
    training->Request(TrainingKind::Shooting);
}

bool NetworkProgression::TryPracticeOnServer()
{
    return training->TryStart(TrainingKind::Practice);
}

bool NetworkProgression::TryBoxingOnServer()
{
    return training->TryStart(TrainingKind::Boxing);
}

bool NetworkProgression::TryShootingOnServer()
{
    return training->TryStart(TrainingKind::Shooting);
}

std::string_view NetworkProgression::ImplantName(int slot)
{
    return ImplantClinic::ImplantName(slot);
}

int64_t NetworkProgression::ImplantPrice(int slot, int level)
{
    return ImplantClinic::Price(slot, level);
}

const CyberwareState& NetworkProgression::Cyberware() const
{
    return clinic->State();
}

std::string_view NetworkProgression::CyberNotice() const
{
    return clinic->Notice();
}

float NetworkProgression::ImplantEffect(int slot) const
{
    return clinic->Effect(slot);
}

bool NetworkProgression::NearCyberClinic() const
{
    return clinic->Near();
}

bool NetworkProgression::CanUseCyberClinic() const
{
    return clinic->CanUse();
}

void NetworkProgression::RequestImplant(int slot, bool upgrade)
{
    // Sends the level and mask that this client sees. If legs stand at 1 here but have reached 2
    // on the server, the request is refused instead of buying level 3 unseen.
    if (IsOwner())
        clinic->ImplantServerRpc(slot, upgrade, Cyberware().Level(slot), Cyberware().activeMask);
}

void NetworkProgression::RequestRecoveryCare()
{
    if (IsOwner())
        clinic->RecoveryCareServerRpc();
}

// Takes the expected state as arguments rather than reading it here: on the server it would match
// by definition, and the comparison would do nothing.
bool NetworkProgression::TryImplantOnServer(int slot, bool upgrade, int expectedLevel,
                                            int expectedMask)
{
    return clinic->TryImplant(slot, upgrade, expectedLevel, expectedMask);
}

bool NetworkProgression::TryRecoveryCareOnServer()
{
    return clinic->TryCare();
}

// Reads the clock directly, whereas `EventNow` asks the entrant, whose clock can be held by
// `DevelopmentEventClock`.
int64_t NetworkProgression::EventServerNow()
{
    return Clock::UnixSeconds();
}

int64_t NetworkProgression::EventNow() const
{
    return events->Now();
}

// Follows the entrant's clock, so holding that clock also moves the day that `EventPaid` compares
// with, and with it which kinds count as paid.
int NetworkProgression::EventDay() const
{
    return CityEventCalendar::Day(EventNow());
}

const CityEventRun& NetworkProgression::EventRun() const
{
    return events->CurrentRun();
}

const CityEventRewards& NetworkProgression::EventRewards() const
{
    return events->Rewards();
}

std::string_view NetworkProgression::EventNotice() const
{
    return events->Notice();
}

bool NetworkProgression::EventFree() const
{
    return events->Free();
}

void NetworkProgression::RequestEvent(int kind)
{
    if (IsOwner())
        events->StartEventRpc(kind);
}

void NetworkProgression::RequestCancelEvent()
{
    if (IsOwner())
        events->CancelEventRpc();
}

void NetworkProgression::RequestQuizAnswer(int serial, int step, int answer)
{
    if (IsOwner())
        events->QuizAnswerRpc(serial, step, answer);
}

void NetworkProgression::RequestQuizAnswer(int answer)
{
    // Serial and step come from this client's copy of the run, so an answer sent just as the
    // question changes names the old step and can be told from an answer to the new one.
    RequestQuizAnswer(EventRun().serial, EventRun().step, answer);
}

bool NetworkProgression::TryStartEventOnServer(int kind)
{
    return events->TryStart(kind);
}

bool NetworkProgression::AnswerQuizOnServer(int serial, int step, int answer)
{
    return events->AnswerQuiz(serial, step, answer);
}

// A venue number here and a court id in `EventFootballGoal` are both passed as the place, so the
// kind has to travel with them: gym 2 and court 2 would otherwise look alike.
void NetworkProgression::EventBoxingCompleted(int venue)
{
    events->CountPoint(CityEventCalendar::Boxing, venue);
}

void NetworkProgression::EventFootballGoal(int court)
{
    events->CountPoint(CityEventCalendar::Football, court);
}

void NetworkProgression::DevelopmentEventClock(int64_t utc)
{
    events->HoldClock(utc);
}

int NetworkProgression::OwnedCar() const
{
    return garage->Owned();
}

Ref<NetworkVehicle> NetworkProgression::PersonalCar() const
{
    return garage->Car();
}

std::string_view NetworkProgression::GarageNotice() const
{
    return garage->Notice();
}

void NetworkProgression::RequestGarage(int action)
{
    // Sent through the garage's own `requests` rather than by calling the RPC, as in
    // `RequestPersonalReward`; the implant and event requests call theirs directly.
    if (IsOwner())
        garage->requests.Send(garage->GarageRpc, action);
}

bool NetworkProgression::TryGarageOnServer(int action)
{
    return garage->Try(action);
}

PersonalProgressFacts NetworkProgression::PersonalFacts() const
{
    return path->Facts();
}

int NetworkProgression::PersonalClaims() const
{
    return path->Claims();
}

std::string_view NetworkProgression::PersonalNotice() const
{
    return path->Notice();
}

bool NetworkProgression::PersonalReady(int id) const
{
    // The claim is tested first, so a goal already taken doesn't cause the facts to be gathered.
    return !PersonalClaimed(id) && PersonalProgress::Ready(id, PersonalFacts());
}

void NetworkProgression::RequestPersonalReward(int id)
{
    if (IsOwner())
        path->requests.Send(path->PersonalRewardRpc, id);
}

bool NetworkProgression::TryPersonalRewardOnServer(int id)
{
    return path->TryClaim(id);
}

} // namespace Zolvan
