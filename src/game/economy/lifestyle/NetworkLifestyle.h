#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/lifestyle/BodyRules.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/LifestyleAction.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <string>

namespace Zolvan {

/// A player's body, and their way into the city's venues and onto its sport courts.
class NetworkLifestyle final : public NetworkComponent {
public:
    static constexpr int MinimumMass = BodyRules::MinimumMass;
    static constexpr int MaximumMass = BodyRules::MaximumMass;
    static constexpr int WorkoutDuration = 20; ///< Seconds.
    /// How near to a door or a counter one must stand.
    static constexpr float VenueReach = 4;
    /// Why nothing but leaving is possible while not `Available`.
    static constexpr const char* NotAvailable =
        "Нужен свободный персонаж: пешком, без розыска и активного задания.";

    std::shared_ptr<const CityVenueCatalog> catalog;

    /// On the server, after every change of `Body`.
    Event<> Changed;

    RequestPace requests{0.6};

    static bool Valid(const BodyState& stored) { return BodyRules::Valid(stored); }

    const BodyState& Body() const { return body.Value(); }
    bool WorkingOut() const { return workout.Value(); }
    std::string Notice() const;

    /// On foot and taken up with nothing else.
    bool Available() const;
    bool CanPlaySport() const;

    /// The number of the venue that the player is in; 0 outside.
    int Inside() const { return venue.Value(); }
    /// Null outside.
    const CityVenue* Current() const;
    /// The index of the venue at whose door the player stands; -1 for none.
    int NearbyVenue() const;

    /// 0 to 3.
    int Intoxication() const;
    int SoberSeconds() const;
    float AlcoholWalkMultiplier() const;
    std::string SobrietyText() const;

    /// `index` is the venue's, and matters for `Enter` only.
    void Request(LifestyleAction action, int index = -1);
    void KickSport(int courtId, bool pass);

    bool ApplyOnServer(LifestyleAction action, int index);
    bool DrinkOnServer();
    void ExerciseOnServer(int grams, int fitness);
    void NotifyOnServer(std::string text);
    /// False while the player's last kick is too recent; else starts the next wait.
    bool TrySportCooldown(float seconds) { return sportKicks.TryStart(seconds); }
    void ShowSportKickOnServer(bool hand);

    void InitializePersistent(const BodyState& saved) { initial = saved; }
    /// Lets intoxication outlast a reconnect to this server.
    void InitializeSobriety(const std::string& characterId) { characterIdentity = characterId; }

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnFrame() override;

    void HandleAction(LifestyleAction action, int32_t index);
    void HandleKick(int32_t courtId, bool pass);
    void Transfer(Vec3 destination);
    void ShowSportKick(bool hand, Vec3 direction);

    bool EnterVenue(int index);
    bool ExitVenue();
    bool Eat(BodyRules::Dish dish);
    bool StartWorkout();
    bool Refuse(std::string text);
    void Commit(const BodyState& next);
    bool Reaches(Vec3 point) const;
    bool OnGround() const;

    void WatchVenue();
    void WatchWorkout();
    void SampleWalk();
    void LimitWaits();
    /// Tells everyone when the player is sober again, by the host's clock as it is now.
    void ShowSobriety();

    Replicated<int64_t> soberAt{*this, {.interval = 0.1f}};
    Replicated<BodyState> body{*this, {.interval = 0.2f}};
    Replicated<int32_t> venue{*this};
    Replicated<bool> workout{*this};
    Replicated<std::string> notice{*this, Readers::Owner};
    ServerCall<LifestyleAction, int32_t> ActionRpc{*this, &NetworkLifestyle::HandleAction};
    TargetCall<Vec3> TransferRpc{*this, &NetworkLifestyle::Transfer};
    ObserversCall<bool, Vec3> SportKickObservers{*this, &NetworkLifestyle::ShowSportKick};
    ServerCall<int32_t, bool> KickRpc{*this, &NetworkLifestyle::HandleKick};

    std::string characterIdentity;
    BodyState initial;
    Cooldown nextDrink;
    Cooldown sportKicks;
    double workoutEnd = 0; ///< Unscaled seconds.
    Vec3 workoutOrigin;
    bool reachedRoom = false;

    Vec3 lastPosition;
    double lastSample = 0;
    float walked = 0; ///< Metres towards the next reward for walking.
};

} // namespace Zolvan
