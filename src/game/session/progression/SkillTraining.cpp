/*
 * Runs timed training sessions on the server and turns walking into endurance. The owner's Request
 * arrives in HandleRequest, which paces it, and TryStart checks the conditions, stamps the
 * cooldown and opens the session. From then on OnFrame calls StepSession, which aborts the
 * session, fires the next range shot or hands over to FinishSession for the reward. Cooldowns are
 * Unix times kept with the skills, while session lengths run on the unscaled clock.
 */
#include "game/session/progression/SkillTraining.h"

#include "engine/physics/Physics.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/economy/lifestyle/CityVenue.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/Engagements.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Layers.h"
#include "game/shared/StoredTime.h"

namespace Zolvan {
namespace {

/// In seconds: a client's idea of the server's clock may be a little ahead.
constexpr double ClockSlack = 0.25;
constexpr double RequestIntervalSeconds = 0.5;
// Counted from the start of a session, so a 20 second one leaves 40 seconds to wait after it ends.
constexpr int64_t CooldownSeconds = 60;
/// Metres that a player may stray from where the session began.
constexpr float Leeway = 0.6f;
constexpr float BagReach = 1.35f;
constexpr float LaneReach = 0.8f;
// A 20 second series fires at about 1, 3, 5 and so on up to 19 seconds, ten shots in all.
constexpr double FirstShotSeconds = 1;
constexpr double ShotIntervalSeconds = 2;
constexpr int BoxingGramsBurnt = 30;
constexpr int BoxingFitnessGain = 2;

struct Course {
    TrainingKind kind;
    float seconds;
    // Pointing at the field lets TryStart and OnFrame treat the three separate cooldowns with the
    // same code.
    int64_t PlayerSkills::*availableAt;
    PlayerSkills gain;
    // An empty notice is not sent; see Notify.
    const char* startNotice;
    const char* abortNotice;
};

constexpr std::array<Course, 3> Courses{{
    {TrainingKind::Practice, NetworkProgression::PracticeDuration,
     &PlayerSkills::practiceAvailableAt, NetworkProgression::PracticeGain, "", ""},
    {TrainingKind::Boxing,
     NetworkProgression::BoxingDuration,
     &PlayerSkills::boxingAvailableAt,
     {.endurance = 3, .strength = 5, .boxing = NetworkProgression::TechniqueGain},
     "Бокс · 20 секунд. Оставайтесь перед грушей.",
     "Занятие боксом прервано. Опыт не начислен."},
    {TrainingKind::Shooting,
     NetworkProgression::ShootingDuration,
     &PlayerSkills::shootingAvailableAt,
     {.shooting = NetworkProgression::TechniqueGain},
     "Тир · учебная серия 20 секунд. Оставайтесь на отметке.",
     "Занятие в тире прервано. Опыт не начислен."},
}};

/// Null for no session, and for whatever else a client may send.
const Course* CourseOf(TrainingKind kind)
{
    const auto found = std::ranges::find(Courses, kind, &Course::kind);
    return found == Courses.end() ? nullptr : &*found;
}

} // namespace

Vec3 SkillTraining::BoxingSpot(const CityVenue& gym)
{
    return gym.interior + Vec3{5, 0.12, -3.4};
}

Vec3 SkillTraining::ShootingSpot(const CityVenue& gym)
{
    return gym.interior + Vec3{-3.4, 0.12, -3.4};
}

Vec3 SkillTraining::ShootingTarget(const CityVenue& gym)
{
    // Straight ahead of ShootingSpot: the same x, 8.4 m further along z and 1.28 m higher.
    return gym.interior + Vec3{-3.4, 1.4, 5};
}

bool SkillTraining::CanPractice() const
{
    using enum Engagement;
    const Ref<NetworkCombat> combat = Get<NetworkCombat>();
    const Ref<NetworkLifestyle> lifestyle = Get<NetworkLifestyle>();
    // A missing combat or lifestyle component does not stand in the way. StepSession asks this
    // again, so whatever forbids starting here also ends a running session.
    return IsSpawned() && !(combat && combat->Stumbling()) &&
           !(lifestyle && lifestyle->WorkingOut()) &&
           !Engaged(Object(), {Unconscious, Transport, Swimming, DebugFlight, Detained, RoleAction,
                               Loot, Wanted});
}

bool SkillTraining::Grounded() const
{
    // Starts 0.3 m up so as not to begin inside the floor, and so accepts ground down to 0.9 m
    // below the player's position.
    return Physics::Raycast(Position() + Vec3::Up * 0.3f, Vec3::Down, 1.2f,
                            Layers::Mask(Layers::Environment))
        .has_value();
}

bool SkillTraining::AtPlaceFor(TrainingKind kind) const
{
    if (kind == TrainingKind::Practice)
        return true;

    const Ref<NetworkLifestyle> lifestyle = Get<NetworkLifestyle>();
    const CityVenue* gym = lifestyle ? lifestyle->Current() : nullptr;
    if (!gym || gym->kind != VenueKind::Gym)
        return false;
    const bool boxing = kind == TrainingKind::Boxing;
    const Vec3 spot = boxing ? BoxingSpot(*gym) : ShootingSpot(*gym);
    // Being near is not enough: the line, raised off the floor, keeps a player behind a wall from
    // training at the spot.
    return Distance(Position(), spot) < (boxing ? BagReach : LaneReach) &&
           !Physics::Linecast(Position() + Vec3::Up, spot + Vec3::Up,
                              Layers::Mask(Layers::Environment));
}

bool SkillTraining::CanStart(TrainingKind kind) const
{
    if (Session() != TrainingKind::None || !CanPractice() || !AtPlaceFor(kind) || !Grounded())
        return false;
    if (kind != TrainingKind::Practice && KremlinPeaceZone::Contains(Position(), 0))
        return false;
    // The combat component is required only for shooting; other kinds return before reaching it.
    return kind != TrainingKind::Shooting || !Require<NetworkCombat>().Reloading();
}

void SkillTraining::Request(TrainingKind kind)
{
    if (IsOwner())
        TrainServerRpc(kind);
}

bool SkillTraining::TryStart(TrainingKind kind)
{
    const Course* course = CourseOf(kind);
    // The kind comes from a client, so the null check must come first: the cooldown is read
    // through `course`.
    if (!course || !IsServer() || !CanStart(kind) ||
        Skills().*course->availableAt > Clock::Utc() + ClockSlack)
        return false;

    // Stamped at the start and not given back on an abort, so breaking off a session does not
    // allow an immediate new one.
    skills.Edit([&](PlayerSkills& next) {
        next.*course->availableAt = Clock::UnixSeconds() + CooldownSeconds;
    });
    // StepSession relies on the origin, the end and the shot timer, so they are set before the
    // session is.
    practiceOrigin = Position();
    practiceEnds = Clock::Unscaled() + course->seconds;
    nextRangeShot.Start(FirstShotSeconds);
    session.Set(kind);
    Notify(course->startNotice);
    return true;
}

void SkillTraining::OnServerStarted()
{
    // Walking is measured from where the player stands now, not from a default position.
    walk = {Position(), Clock::Unscaled()};
}

void SkillTraining::OnFrame()
{
    if (!IsServer())
        return;
    if (Session() != TrainingKind::None)
        StepSession();
    if (walk.Due(Clock::Unscaled())) {
        // Done at the pace of the walk samples, not on every frame, and with the same
        // CooldownSeconds that TryStart adds.
        skills.Edit([now = Clock::UnixSeconds()](PlayerSkills& next) {
            for (const Course& course : Courses)
                LimitWait(next.*course.availableAt, now, CooldownSeconds);
        });
        // Sample is called even when this is false, so it keeps receiving positions while the
        // player rides or trains.
        const bool onFoot = Session() == TrainingKind::None && CanPractice() && Grounded();
        if (const int points = walk.Sample(Position(), Clock::Unscaled(), onFoot))
            Gain({.endurance = points});
    }
}

void SkillTraining::OnSkillsChanged()
{
    Require<NetworkProgression>().Changed.Raise();
}

void SkillTraining::HandleRequest(TrainingKind kind)
{
    if (requests.TryStart(RequestIntervalSeconds))
        TryStart(kind);
}

void SkillTraining::StepSession()
{
    const TrainingKind kind = Session();
    const bool shooting = kind == TrainingKind::Shooting;
    // Checked every frame. The distance is taken from the origin, not from the last position, so
    // slow drifting adds up and ends the session past 0.6 m.
    const bool goesOn = CanPractice() && AtPlaceFor(kind) && Grounded() &&
                        Distance(Position(), practiceOrigin) <= Leeway &&
                        !(shooting && KremlinPeaceZone::Contains(Position(), 0));
    // Tested before the end time, so a player who breaks a condition on the very last frame gets
    // no reward.
    if (!goesOn) {
        session.Set(TrainingKind::None);
        Notify(CourseOf(kind)->abortNotice);
    } else if (Clock::Unscaled() >= practiceEnds) {
        FinishSession(kind);
    } else if (shooting && nextRangeShot.TryStart(ShotIntervalSeconds)) {
        // AtPlaceFor has just confirmed, within this same call, that Current is a gym, so it is
        // not null here.
        const CityVenue& gym = *Require<NetworkLifestyle>().Current();
        Require<NetworkCombat>().RangeShotOnServer(ShootingTarget(gym));
    }
}

void SkillTraining::FinishSession(TrainingKind kind)
{
    // First, since the body is only exercised for a player who is free.
    session.Set(TrainingKind::None);
    // Comes before the notices below, so the levels they read are those after the reward.
    Gain(CourseOf(kind)->gain);

    NetworkProgression& progression = Require<NetworkProgression>();
    if (kind == TrainingKind::Boxing) {
        NetworkLifestyle& lifestyle = Require<NetworkLifestyle>();
        lifestyle.ExerciseOnServer(BoxingGramsBurnt, BoxingFitnessGain);
        progression.EventBoxingCompleted(lifestyle.Inside());
        Notify(fmt::format("Бокс: +{} XP · уровень {}. Джеб: ур. 1, хук: ур. 2, апперкот: ур. 4.",
                           NetworkProgression::TechniqueGain, progression.BoxingLevel()));
    } else if (kind == TrainingKind::Shooting) {
        // The percentage repeats the 0.02 per level of ShootingReloadMultiplier: level 3 reads as
        // 6%.
        const int level = progression.ShootingLevel();
        Notify(fmt::format("Стрельба: +{} XP · уровень {}. Перезарядка быстрее на {}%.",
                           NetworkProgression::TechniqueGain, level, 2 * level));
    }
}

void SkillTraining::Notify(std::string text)
{
    // Practice has empty notices, so a player without a lifestyle component can still practise: it
    // is required only when there is text to send.
    if (!text.empty())
        Require<NetworkLifestyle>().NotifyOnServer(std::move(text));
}

} // namespace Zolvan
