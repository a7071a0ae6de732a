/*
 * Plays the shooting lesson at the gym and checks what it changes: skill points, level, and the
 * reload and firing multipliers, while damage, ammunition and health stay as they were. Script
 * joins once and then takes one of three routes by mode: a read of saved values, a level 10
 * character with a police pistol, or a beginner. Outside phone mode the beginner first breaks off
 * a lesson and waits out the rest it causes, because TakeLesson can't start before that rest is
 * over.
 */
#include "game/conflict/combat/CombatEffects.h"
#include "scenarios/conflict/GymSmokeTest.h"

namespace Zolvan {
namespace {

using enum CombatAction;

/// A lesson at the gym's range, and what the skill does to a pistol. Mode "reload" reads a host's
/// lesson back; "advanced" needs a character at level 10.
class ShootingSmokeTest final : public GymSmokeTest {
    Routine Script() override
    {
        co_await Join("shooting");
        if (mode == "reload")
            CheckSaved();
        else
            co_await (mode == "advanced" ? Marksman() : Student());
    }

    void CheckSaved()
    {
        Check(HasHadOneLesson() && Progress().Skills().shootingAvailableAt > 0,
              "SKILL_AND_REST_RELOADED");
        Check(HasFirstBonusOnly(), "FIRST_TIER_RELOADED");
    }

    Routine Marksman()
    {
        // These are the figures that the timings below rest on. They are floats, so they are
        // compared within 0.001 and not for equality.
        Check(Progress().ShootingLevel() == 10 &&
                  std::abs(Combat().ReloadDuration() - 1.44f) < 0.001f &&
                  std::abs(Combat().AttackInterval(Shoot) - 0.27f) < 0.001f,
              "MAXIMUM_BONUS_BOUNDS");
        // The points are passed in, so the character's own boxing skill plays no part in this
        // check.
        Check(NetworkProgression::BoxingRank(200) == 3, "SECOND_TIER_THRESHOLD");
        Role().RequestRole(CityRole::Police);
        co_await Soon([&] { return Combat().HasFirearm(); }, "POLICE_WEAPON");

        co_await Travel(FiringLine);
        // Worked out before the shot, from the plain pistol damage: level 10 may speed up firing
        // but must not make a bullet hurt more.
        const int health = Dummy().CurrentHealth() - PistolDamage;
        Combat().DevelopmentRequest(Shoot, Vec3::Back);
        co_await Soon([&] { return Dummy().CurrentHealth() == health; }, "SHOT_DAMAGE_UNCHANGED");
        // A little longer than the 0.27 s attack interval, so the shot is over before the reload
        // is asked for.
        co_await Seconds(0.3);

        Check(Combat().BeginReloadOnServer(), "RELOAD_STARTED");
        // The limit of 1.7 s leaves 0.26 s above the expected 1.44 s for the wait to notice the
        // end.
        const double started = Clock::Unscaled();
        co_await Until([&] { return !Combat().Reloading(); }, "FASTER_RELOAD_FINISH", 2);
        Check(Clock::Unscaled() - started < 1.7 && Combat().Ammo() == FullMagazine,
              "RELOAD_TIMING_AND_AMMO");

        co_await Travel(Courtyard);
        // The pistol was just seen with a full magazine, so an empty gun can't be what refuses the
        // attack here.
        Check(!Attack(Shoot) && !Progress().TryShootingOnServer(), "KREMLIN_PROTECTED");
    }

    Routine Student()
    {
        Check(Progress().ShootingLevel() == 0 && Points() == 0, "SKILL_LOCKED");
        Check(!Combat().HasFirearm(), "UNARMED_STUDENT");
        // Calls the server's method directly, which a phone run leaves out.
        if (!PhoneMode())
            Check(!Progress().TryShootingOnServer(), "OUTSIDE_RANGE_REJECTED");

        const Vec3 lane =
            NetworkProgression::ShootingSpot(co_await EnterVenue(VenueKind::Gym, "GYM_ENTER"));
        co_await Travel(lane);
        Check(Progress().AtShootingLane() && Objects::FindByName("ShootingLane"), "LANE_READY");
        co_await PanelShot("menu", [this] { hud->OpenLifestyle(); });

        if (!PhoneMode())
            co_await WalkOut(lane);
        co_await TakeLesson();
        co_await ShowSkillsAndLeave();
        co_await Seconds(3);
    }

    Routine WalkOut(Vec3 lane)
    {
        // A cancelled lesson gives no points but still starts the rest. The player goes back to
        // the lane before trying again, so that the refusal comes from the rest and not from the
        // place.
        co_await StartLesson("CANCEL_SESSION_STARTED");
        co_await Travel(lane + Vec3::Back * 2);
        co_await UntilLessonEnds("MOVE_CANCELS", 10);
        Check(Points() == 0 && !Combat().HasFirearm(), "CANCEL_NO_XP_OR_WEAPON");

        co_await Travel(lane);
        Check(!Progress().TryShootingOnServer(), "REST_REJECTS_RETRY");
        co_await Until([&] { return Progress().ShootingWait() == 0; }, "REST_EXPIRES", 65);
    }

    Routine TakeLesson()
    {
        // Taken before the lesson starts, because the checks at its end compare against them and
        // not against zero.
        const int ammo = Combat().Ammo();
        const int shots = Combat().RangeShotsSeen();
        const int attacks = Combat().Accepted();
        const int blood = CombatEffects::BloodBursts();

        co_await StartLesson("LESSON_STARTED");
        // While a lesson runs, the other two trainings, a punch and a reload must all be refused.
        if (!PhoneMode())
            Check(!Progress().TryPracticeOnServer() && !Progress().TryBoxingOnServer() &&
                      !Attack(Punch) && !Combat().BeginReloadOnServer(),
                  "MUTUAL_EXCLUSION");
        co_await Soon([&] { return Combat().RangeShotsSeen() > shots; },
                      "TRAINING_SHOT_REPLICATED");
        co_await Shot("training");
        co_await UntilLessonEnds("LESSON_COMPLETED", 25);

        Check(HasHadOneLesson(), "FIRST_LESSON_UNLOCKS");
        // At least eight shots must have been seen since the baseline.
        Check(Combat().RangeShotsSeen() - shots > 7, "GUIDED_SHOT_SERIES");
        Check(Combat().Ammo() == ammo && !Combat().HasFirearm() && !Combat().OwnsPersonalWeapon() &&
                  Combat().Accepted() == attacks && CombatEffects::BloodBursts() == blood,
              "NO_AMMO_WEAPON_OR_COMBAT_REWARD");
        Check(Health().CurrentHealth() == 100, "STUDENT_UNHARMED");
        Check(HasFirstBonusOnly(), "FIRST_BONUS_AND_LOCKED_TIER");
        Check(Progress().Skills().boxing == 0, "BOXING_UNCHANGED");
    }

    // Not a coroutine itself: the request goes out at the call, and the wait is handed back. Its
    // lambda therefore captures nothing but this, since the locals here are gone by the time it
    // runs.
    Routine StartLesson(std::string label)
    {
        Progress().RequestShooting();
        return Soon([this] { return Progress().ShootingTraining(); }, std::move(label));
    }

    int Points() const { return Progress().Skills().shooting; }
    bool HasHadOneLesson() const
    {
        return Points() == LessonPoints && Progress().ShootingLevel() == 1;
    }

    /// A quicker reload, but not yet quicker fire. The student has no weapon to read this from.
    bool HasFirstBonusOnly() const
    {
        return Progress().ShootingReloadMultiplier() < 1 &&
               Progress().ShootingIntervalMultiplier() == 1 &&
               NetworkCombat::Damage(Shoot) == PistolDamage;
    }
};

// Registered during static initialisation. The default mode "host" matches neither name in Script,
// so it leads to Student.
const bool registered = SmokeRegistry::Add<ShootingSmokeTest>({.flag = "-zolvan-shooting-smoke",
                                                               .modeWord = ModeWord::Optional,
                                                               .defaultMode = "host",
                                                               .objectName = "ShootingSmoke",
                                                               .word = "SHOOTING",
                                                               .deadline = 330});

} // namespace
} // namespace Zolvan
