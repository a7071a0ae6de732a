#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkComponent.h"
#include "game/session/progression/CityEventRewards.h"
#include "game/session/progression/CityEventRun.h"
#include "game/session/progression/CyberwareState.h"
#include "game/session/progression/PersonalProgress.h"
#include "game/session/progression/PlayerSkills.h"

#include <array>
#include <string_view>

namespace Zolvan {

class CityEventEntrant;
class ImplantClinic;
class NetworkVehicle;
class PersonalPath;
class PlayerGarage;
class SkillTraining;
struct CharacterProfile;
struct CharacterSnapshot;
struct CityVenue;

/// A character's growth. It is the face of five parts that it adds beside itself: `SkillTraining`,
/// `ImplantClinic`, `CityEventEntrant`, `PlayerGarage` and `PersonalPath`.
///
/// Only the server changes anything. The `Request` functions are the owner's and do nothing
/// elsewhere; their outcome arrives as replicated state and notices.
class NetworkProgression final : public NetworkComponent {
public:
    static constexpr int MaximumXp = PlayerSkills::MaximumXp;
    static constexpr float PracticeDuration = 12; ///< Seconds, like the next two.
    static constexpr float BoxingDuration = 20;
    static constexpr float ShootingDuration = 20;
    static constexpr PlayerSkills PracticeGain{.endurance = 5, .strength = 10};
    /// Of boxing or shooting, in one session.
    static constexpr int TechniqueGain = 25;
    static constexpr PlayerSkills ServiceGain{.communication = 10, .reputation = 15};
    static constexpr Vec3 CyberClinic{10, 0, -168};
    /// The start of the sprint, then its four markers.
    static constexpr std::array<Vec3, 5> EventRaceRoute{
        {{6, 0.2, -145}, {6, 0.2, -180}, {6, 0.2, -215}, {6, 0.2, -250}, {6, 0.2, -285}}};

    /// What `RequestGarage` takes.
    enum GarageAction : int { BuyCar, IssueCar, StoreCar };

    /// Something that is saved with the character has changed.
    Event<> Changed;

    // Persistence

    /// Checks the stored progression keys; the implants have `CyberwareState::Valid`.
    static bool Valid(const CharacterSnapshot& snapshot);
    /// Before the player is spawned.
    void InitializePersistent(const CharacterSnapshot& snapshot);
    void Capture(CharacterSnapshot& snapshot) const;

    // Skills

    static constexpr int HighestLevel = 10;
    /// A skill's level, from 1.
    static int Level(int xp);
    /// The experience at which a skill level begins.
    static int Threshold(int level);
    /// The level of boxing or shooting, from 0.
    static int BoxingRank(int xp);

    const PlayerSkills& Skills() const;
    int BoxingLevel() const { return BoxingRank(Skills().boxing); }
    int ShootingLevel() const { return BoxingRank(Skills().shooting); }

    float WalkMultiplier() const;
    float StrengthMultiplier() const;
    float RewardMultiplier() const;
    float ServiceDurationMultiplier() const;
    float BoxingPower() const;
    float ShootingReloadMultiplier() const;
    float ShootingIntervalMultiplier() const;
    float DamageTakenMultiplier() const;
    float CoolingMultiplier() const;

    /// On the server, when the character is first created.
    void ApplyStartingSkills(const CharacterProfile& profile);
    /// After a finished paid job or service action.
    void RewardServiceOnServer();

    // Training

    static Vec3 BoxingSpot(const CityVenue& gym);
    static Vec3 ShootingSpot(const CityVenue& gym);
    static Vec3 ShootingTarget(const CityVenue& gym);

    /// Free to train, or to use the clinic or the garage.
    bool CanPractice() const;
    bool Grounded() const;
    bool AtBoxingBag() const;
    bool AtShootingLane() const;
    /// Any of the three sessions runs.
    bool Training() const;
    bool BoxingTraining() const;
    bool ShootingTraining() const;
    /// Seconds until each may start again.
    int64_t PracticeWait() const;
    int64_t BoxingWait() const;
    int64_t ShootingWait() const;

    void RequestPractice();
    void RequestBoxing();
    void RequestShooting();
    bool TryPracticeOnServer();
    bool TryBoxingOnServer();
    bool TryShootingOnServer();

    // Implants

    static std::string_view ImplantName(int slot);
    /// Kopeks to raise a slot from `level` to the next; 0 when there is no such step.
    static int64_t ImplantPrice(int slot, int level);

    const CyberwareState& Cyberware() const;
    std::string_view CyberNotice() const;
    /// The level at which a slot works: half a level less while it heals.
    float ImplantEffect(int slot) const;
    bool NearCyberClinic() const;
    bool CanUseCyberClinic() const;

    /// Upgrades a slot, or else switches it on or off.
    void RequestImplant(int slot, bool upgrade);
    void RequestRecoveryCare();
    /// Refuses when the state is no longer the one the player saw, so a double tap pays once.
    bool TryImplantOnServer(int slot, bool upgrade, int expectedLevel, int expectedMask);
    bool TryRecoveryCareOnServer();

    // City events

    static int64_t EventServerNow();
    /// The server's event clock, in Unix seconds.
    int64_t EventNow() const;
    int EventDay() const;
    const CityEventRun& EventRun() const;
    const CityEventRewards& EventRewards() const;
    std::string_view EventNotice() const;
    bool EventPaid(int kind) const { return EventRewards().Day(kind) == EventDay(); }
    /// Nothing keeps the player from taking part.
    bool EventFree() const;

    void RequestEvent(int kind);
    void RequestCancelEvent();
    void RequestQuizAnswer(int serial, int step, int answer);
    /// Answers the question that this client sees.
    void RequestQuizAnswer(int answer);
    bool TryStartEventOnServer(int kind);
    bool AnswerQuizOnServer(int serial, int step, int answer);
    void EventBoxingCompleted(int venue);
    void EventFootballGoal(int court);
    /// On the server, holds the event clock at a Unix time; 0 lets it run again.
    void DevelopmentEventClock(int64_t utc);

    // The starter car

    /// 1 when the sedan is owned, else 0.
    int OwnedCar() const;
    /// The sedan, while it is out of the garage.
    Ref<NetworkVehicle> PersonalCar() const;
    std::string_view GarageNotice() const;
    void RequestGarage(int action);
    bool TryGarageOnServer(int action);

    // The personal path

    PersonalProgressFacts PersonalFacts() const;
    /// One bit for each goal claimed.
    int PersonalClaims() const;
    std::string_view PersonalNotice() const;
    int PersonalScore() const { return PersonalProgress::Score(PersonalFacts()); }
    int PersonalLevel() const { return PersonalProgress::Level(PersonalScore()); }
    bool PersonalClaimed(int id) const { return PersonalProgress::Claimed(PersonalClaims(), id); }
    /// Reached and not yet claimed.
    bool PersonalReady(int id) const;
    void RequestPersonalReward(int id);
    bool TryPersonalRewardOnServer(int id);

private:
    friend struct TestAccess;

    void OnCreated() override;

    Ref<CityEventEntrant> events;
    Ref<SkillTraining> training;
    Ref<ImplantClinic> clinic;
    Ref<PlayerGarage> garage;
    Ref<PersonalPath> path;
};

} // namespace Zolvan
