#include "game/economy/lifestyle/NetworkLifestyle.h"

#include "engine/physics/Physics.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/CombatPresentation.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/Payments.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Money.h"
#include "game/shared/Reach.h"
#include "game/shared/StoredTime.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

#include <map>

namespace Zolvan {
namespace {

constexpr Vec3 ArrivalOffset{0, 0, 1.2};

constexpr double DrinkSeconds = 8;
constexpr float SlowdownPerDrink = 0.15f;

constexpr int64_t WorkoutRestSeconds = 60;
constexpr float MatRadius = 0.6f;
constexpr int WorkoutGrams = 100;
constexpr int WorkoutFitness = 10;

constexpr double WalkSampleSeconds = 1;
constexpr double LongestWalkSample = 2;
constexpr float FastestWalk = 6; ///< m/s.
constexpr float MetresPerWalkReward = 250;
constexpr int WalkGrams = 30;
constexpr int WalkFitness = 1;

/// When each character is sober again, in `SteadySeconds`, so that a reconnect is no cure. Never
/// saved.
std::map<std::string, int64_t> sobriety;

} // namespace

void NetworkLifestyle::OnServerStarted()
{
    ShowSobriety();
    body.Set(initial.grams == 0 ? BodyState{BodyRules::DefaultMass} : initial);
    venue.Set(0);
    workout.Set(false);
    lastPosition = Position();
    lastSample = Clock::Unscaled();
}

void NetworkLifestyle::OnFrame()
{
    if (!IsServer())
        return;
    WatchVenue();
    WatchWorkout();
    SampleWalk();
}

std::string NetworkLifestyle::Notice() const
{
    return notice->empty() ? "Еда, спорт и форма персонажа." : notice.Value();
}

bool NetworkLifestyle::Available() const
{
    using enum Engagement;
    return IsSpawned() &&
           !Engaged(Object(), {Unconscious, Transport, Detained, RoleAction, Loot, Wanted,
                               CourierOrder, TaxiOrder, Home, CoffeeBatch, WorkContract,
                               TakingContract, Training, DebugFlight, Swimming});
}

bool NetworkLifestyle::CanPlaySport() const
{
    return Available() && !WorkingOut() && Inside() == 0 && !Require<NetworkCombat>().Stumbling() &&
           OnGround();
}

const CityVenue* NetworkLifestyle::Current() const
{
    const bool known = catalog && Inside() > 0 && Inside() <= std::ssize(catalog->venues);
    return known ? &catalog->venues[Inside() - 1] : nullptr;
}

int NetworkLifestyle::NearbyVenue() const
{
    int nearest = -1;
    float nearestDistance = VenueReach;
    for (int index = 0; catalog && index < std::ssize(catalog->venues); ++index) {
        const float distance = Distance(Position(), catalog->venues[index].entrance);
        if (distance < nearestDistance) {
            nearest = index;
            nearestDistance = distance;
        }
    }
    return nearest;
}

int NetworkLifestyle::Intoxication() const
{
    return BodyRules::Intoxication(soberAt.Value(), Require<NetworkHealth>().RecoveryNow());
}

int NetworkLifestyle::SoberSeconds() const
{
    const int64_t left = soberAt.Value() - Require<NetworkHealth>().RecoveryNow();
    return static_cast<int>(std::max<int64_t>(0, left));
}

float NetworkLifestyle::AlcoholWalkMultiplier() const
{
    return 1 - SlowdownPerDrink * static_cast<float>(Intoxication());
}

std::string NetworkLifestyle::SobrietyText() const
{
    const int level = Intoxication();
    return level == 0 ? "Трезв"
                      : fmt::format("Опьянение {}/3 · пройдёт через {} с", level, SoberSeconds());
}

void NetworkLifestyle::Request(LifestyleAction action, int index)
{
    if (IsOwner())
        requests.Send(ActionRpc, action, index);
}

void NetworkLifestyle::HandleAction(LifestyleAction action, int32_t index)
{
    if (action <= LifestyleAction::Drink && requests.TryTake())
        ApplyOnServer(action, index);
}

bool NetworkLifestyle::ApplyOnServer(LifestyleAction action, int index)
{
    if (!IsServer())
        return false;
    if (action == LifestyleAction::Exit)
        return ExitVenue();
    if (action == LifestyleAction::Drink)
        return DrinkOnServer();
    if (action == LifestyleAction::CancelWorkout) {
        workout.Set(false);
        return true;
    }

    if (!Available())
        return Refuse(NotAvailable);
    if (action == LifestyleAction::Enter)
        return EnterVenue(index);
    if (!Current() || !Reaches(Current()->Counter()) || WorkingOut())
        return false;
    if (action == LifestyleAction::Workout)
        return StartWorkout();
    return Eat(action == LifestyleAction::Burger ? BodyRules::Dish::Burger
                                                 : BodyRules::Dish::LightMeal);
}

bool NetworkLifestyle::EnterVenue(int index)
{
    if (Inside() != 0 || !catalog || index < 0 || index >= std::ssize(catalog->venues))
        return false;
    const CityVenue& place = catalog->venues[index];
    if (!Reaches(place.entrance))
        return false;

    venue.Set(index + 1);
    reachedRoom = false;
    TransferRpc(Owner(), place.Exit() + ArrivalOffset);
    notice.Set(place.title + " · Выход у двери.");
    return true;
}

bool NetworkLifestyle::ExitVenue()
{
    const CityVenue* place = Current();
    if (!place || Engaged(Object(), {Engagement::Detained}))
        return false;
    if (place->IsMall() && !Reaches(place->Exit()))
        return Refuse("Выход на первом этаже, у входных дверей.");

    workout.Set(false);
    venue.Set(0);
    TransferRpc(Owner(), place->entrance);
    notice.Set("Вы вышли на улицу.");
    return true;
}

void NetworkLifestyle::Transfer(Vec3 destination)
{
    Require<NetworkPlayer>().Departing.Raise();
    if (const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active())
        streamer->TransferOwnerTo(destination);
}

bool NetworkLifestyle::Eat(BodyRules::Dish dish)
{
    if (Current()->kind != VenueKind::Food && !Current()->IsMall())
        return false;
    const Deal<BodyState> deal = BodyRules::Eat(
        Body(), dish, Require<NetworkWallet>().BalanceKopeks(), Clock::UnixSeconds());
    if (deal.kopeks == 0 || !SettleWithPlayer(Object(), deal.kopeks, 0))
        return Refuse(deal.notice);

    Commit(deal.state);
    notice.Set(deal.notice);
    return true;
}

bool NetworkLifestyle::StartWorkout()
{
    const int64_t now = Clock::UnixSeconds();
    if (Current()->kind != VenueKind::Gym || Body().workoutAt > now) {
        return Refuse(fmt::format("Тренировка доступна в спортзале. Восстановление: {} с.",
                                  std::max<int64_t>(0, Body().workoutAt - now)));
    }

    BodyState next = Body();
    next.workoutAt = now + WorkoutRestSeconds;
    Commit(next);
    workoutOrigin = Position();
    workoutEnd = Clock::Unscaled() + WorkoutDuration;
    workout.Set(true);
    notice.Set("Тренировка · 20 секунд. Оставайтесь на коврике.");
    return true;
}

bool NetworkLifestyle::DrinkOnServer()
{
    if (!IsServer())
        return false;
    if (!Available() || WorkingOut())
        return Refuse("Завершите текущее занятие перед заказом.");
    const CityVenue* club = Current();
    if (!club || club->kind != VenueKind::Club || !Reaches(club->Counter()) ||
        KremlinPeaceZone::Contains(Position(), 0))
        return Refuse("Подойдите к барной стойке внутри клуба.");
    if (!nextDrink.Ready() || Intoxication() == BodyRules::MaximumIntoxication)
        return Refuse("Бармен больше не наливает. Дождитесь, пока пройдёт опьянение.");
    if (!SettleWithPlayer(Object(), -BodyRules::DrinkPrice, 0))
        return Refuse(fmt::format("Напиток стоит {} ₽.", Money::Rubles(BodyRules::DrinkPrice)));

    nextDrink.Start(DrinkSeconds);
    const int64_t now = SteadySeconds();
    std::erase_if(sobriety, [now](const auto& entry) { return entry.second <= now; });
    int64_t& until = sobriety[characterIdentity];
    until = BodyRules::SoberAtAfterDrink(until, now);
    ShowSobriety();
    notice.Set(
        fmt::format("Напиток · {} ₽. Походка и скорость меняются; за руль можно после отрезвления.",
                    Money::Rubles(BodyRules::DrinkPrice)));
    return true;
}

void NetworkLifestyle::ExerciseOnServer(int grams, int fitness)
{
    if (IsServer() && Available())
        Commit(BodyRules::Exercised(Body(), grams, fitness));
}

void NetworkLifestyle::NotifyOnServer(std::string text)
{
    if (IsServer())
        notice.Set(std::move(text));
}

void NetworkLifestyle::KickSport(int courtId, bool pass)
{
    if (IsOwner())
        KickRpc(courtId, pass);
}

void NetworkLifestyle::HandleKick(int32_t courtId, bool pass)
{
    if (const Ref<NetworkSportCourt> court = NetworkSportCourt::Find(courtId))
        court->KickOnServer(*this, pass);
}

void NetworkLifestyle::ShowSportKickOnServer(bool hand)
{
    SportKickObservers(hand, Object().Forward());
}

void NetworkLifestyle::ShowSportKick(bool hand, Vec3 direction)
{
    if (const Ref<CombatPresentation> presentation = Get<CombatPresentation>())
        presentation->Play(hand ? CombatAction::Punch : CombatAction::Kick, direction);
}

bool NetworkLifestyle::Refuse(std::string text)
{
    notice.Set(std::move(text));
    return false;
}

void NetworkLifestyle::Commit(const BodyState& next)
{
    body.Set(next);
    Changed.Raise();
}

bool NetworkLifestyle::Reaches(Vec3 point) const
{
    return Reach::Clear(Position(), point, VenueReach, Reach::Walls);
}

bool NetworkLifestyle::OnGround() const
{
    return Physics::Raycast(Position() + Vec3::Up * 0.3f, Vec3::Down, 1.2f, Reach::Walls)
        .has_value();
}

/// Notices a player who has left the venue in some other way than through its door, or whom an
/// arrest keeps from ever reaching it.
void NetworkLifestyle::WatchVenue()
{
    if (!Current())
        return;
    if (Current()->Contains(Position())) {
        reachedRoom = true;
    } else if (reachedRoom || Engaged(Object(), {Engagement::Detained})) {
        venue.Set(0);
        workout.Set(false);
    }
}

void NetworkLifestyle::WatchWorkout()
{
    if (!WorkingOut())
        return;
    if (!Available() || Distance(Position(), workoutOrigin) > MatRadius) {
        workout.Set(false);
        notice.Set("Тренировка прервана.");
    } else if (Clock::Unscaled() >= workoutEnd) {
        workout.Set(false);
        ExerciseOnServer(WorkoutGrams, WorkoutFitness);
        notice.Set("Тренировка завершена: форма +10.");
    }
}

void NetworkLifestyle::SampleWalk()
{
    const double gap = Clock::Unscaled() - lastSample;
    if (gap < WalkSampleSeconds)
        return;
    const Vec3 move = Position() - std::exchange(lastPosition, Position());
    lastSample = Clock::Unscaled();
    LimitWaits();
    ShowSobriety();

    const bool onFoot =
        gap <= LongestWalkSample && std::abs(move.y) <= 1 && move.Length() <= FastestWalk * gap;
    if (!onFoot || !Available() || WorkingOut() || !OnGround())
        return;
    walked += move.Flat().Length();
    if (walked >= MetresPerWalkReward) {
        walked -= MetresPerWalkReward;
        ExerciseOnServer(WalkGrams, WalkFitness);
    }
}

void NetworkLifestyle::LimitWaits()
{
    const int64_t now = Clock::UnixSeconds();
    BodyState next = Body();
    LimitWait(next.mealAt, now, BodyRules::MealSeconds);
    LimitWait(next.workoutAt, now, WorkoutRestSeconds);
    if (next != Body())
        Commit(next);
}

void NetworkLifestyle::ShowSobriety()
{
    const auto known = sobriety.find(characterIdentity);
    const bool drunk = known != sobriety.end() && known->second > SteadySeconds();
    soberAt.Set(drunk ? known->second + ClockStep() : 0);
}

} // namespace Zolvan
