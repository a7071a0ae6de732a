// What skills and implants are worth: levels, multipliers and rewards.

#include "game/session/progression/NetworkProgression.h"

#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/CharacterProfile.h"
#include "game/session/progression/SkillTraining.h"

namespace Zolvan {
namespace {

// Levels grow quadratically from this value: level 2 starts at 25 XP, level 3 at 100, level 4 at
// 225, and Threshold(10) is 2025, the same as PlayerSkills::MaximumXp.
constexpr int SecondLevelXp = 25;
constexpr int XpPerTechniqueLevel = 100;
// Shooting levels 1 and 2 shorten only the reload, not the interval between shots.
constexpr int FasterFireFromLevel = 3;

/// The levels above the first, each worth `share`.
float Bonus(int xp, float share)
{
    // Level is at least 1, so the bonus is never negative. With a share of 0.02, 225 XP (level 4)
    // gives 0.06.
    return share * static_cast<float>(NetworkProgression::Level(xp) - 1);
}

} // namespace

int NetworkProgression::Level(int xp)
{
    int level = 1;
    // Stops at the first threshold not reached, so 99 XP stays at level 2. Zero or negative XP
    // gives level 1.
    while (level < HighestLevel && xp >= Threshold(level + 1))
        ++level;
    return level;
}

int NetworkProgression::Threshold(int level)
{
    return SecondLevelXp * (level - 1) * (level - 1);
}

int NetworkProgression::BoxingRank(int xp)
{
    // Rank 0 means untrained and needs its own case, as the division alone would give 1 for 0 XP.
    // From there 1 to 99 XP is rank 1 and 100 XP is rank 2.
    return xp <= 0 ? 0 : std::min(xp / XpPerTechniqueLevel + 1, HighestLevel);
}

float NetworkProgression::WalkMultiplier() const
{
    // Implant and skill multiply: an effect of 1 with level 4 endurance gives 1.08 * 1.06 =
    // 1.1448.
    return (1 + 0.08f * ImplantEffect(CyberwareState::Legs)) *
           (1 + Bonus(Skills().endurance, 0.02f));
}

float NetworkProgression::StrengthMultiplier() const
{
    return (1 + 0.08f * ImplantEffect(CyberwareState::Arms)) *
           (1 + Bonus(Skills().strength, 0.02f));
}

float NetworkProgression::RewardMultiplier() const
{
    const Ref<NetworkCityLiving> living = Get<NetworkCityLiving>();
    // The first rank earns nothing, hence the minus one. A player without the city living
    // component counts as first rank.
    const int ranksEarned = living ? living->Rank() - 1 : 0;
    return 1 + Bonus(Skills().reputation, 0.02f) + 0.01f * static_cast<float>(ranksEarned);
}

float NetworkProgression::ServiceDurationMultiplier() const
{
    return 1 - Bonus(Skills().communication, 0.015f);
}

float NetworkProgression::BoxingPower() const
{
    // Counts the whole level, unlike Bonus, so level 1 already gives 1.03.
    return 1 + 0.03f * static_cast<float>(BoxingLevel());
}

float NetworkProgression::ShootingReloadMultiplier() const
{
    // SkillTraining::FinishSession tells the player this share as `2 * level` percent; change both
    // together.
    return 1 - 0.02f * static_cast<float>(ShootingLevel());
}

float NetworkProgression::ShootingIntervalMultiplier() const
{
    const int level = ShootingLevel();
    // The discount counts from level 0, so level 3 jumps straight from 1 to 0.97.
    return level < FasterFireFromLevel ? 1 : 1 - 0.01f * static_cast<float>(level);
}

float NetworkProgression::DamageTakenMultiplier() const
{
    return 1 - 0.05f * ImplantEffect(CyberwareState::Dermis);
}

float NetworkProgression::CoolingMultiplier() const
{
    return 1 + 0.2f * ImplantEffect(CyberwareState::Reactor);
}

void NetworkProgression::ApplyStartingSkills(const CharacterProfile& profile)
{
    if (!IsServer())
        return;
    // A profile value of 2 becomes Threshold(3) = 100 XP, exactly the start of level 3; a value of
    // 0 gives no XP.
    training->Gain({.endurance = Threshold(profile.endurance + 1),
                    .strength = Threshold(profile.strength + 1),
                    .communication = Threshold(profile.communication + 1),
                    .reputation = Threshold(profile.reputation + 1)});
}

void NetworkProgression::RewardServiceOnServer()
{
    if (!IsServer())
        return;
    training->Gain(ServiceGain);
    if (const Ref<NetworkCityLiving> living = Get<NetworkCityLiving>())
        living->CompletedJob();
}

} // namespace Zolvan
