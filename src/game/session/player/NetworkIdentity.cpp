/*
 * Checks and keeps the profile that a player chooses. The stored one waits in `initial` until the
 * server starts the object. A wish from the owner goes to the server, where `HandleCreate` limits
 * the rate, `TryCreateOnServer` decides, and a notice carries the outcome back. The same validity
 * rules serve the loading of snapshots.
 */
#include "game/session/player/NetworkIdentity.h"

#include "engine/core/Text.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"

#include <numeric>

namespace Zolvan {
namespace {

constexpr int FewestLetters = 3;
constexpr double RequestIntervalSeconds = 0.5;

// Pairs a field with the number of its options, so one loop can check them all. A count of 3
// allows 0 to 2.
struct Choice {
    int32_t CharacterProfile::*field;
    int count;
};

constexpr std::array<Choice, 6> BodyChoices{{{&CharacterProfile::height, 3},
                                             {&CharacterProfile::build, 3},
                                             {&CharacterProfile::skin, 6},
                                             {&CharacterProfile::hair, 4},
                                             {&CharacterProfile::hairColor, 5},
                                             {&CharacterProfile::starterOutfit, 3}}};

bool Below(int value, int count)
{
    return value >= 0 && value < count;
}

std::array<int, 4> Stats(const CharacterProfile& profile)
{
    return {profile.endurance, profile.strength, profile.communication, profile.reputation};
}

// Length is counted in decoded characters and not bytes, so a Cyrillic letter counts once. Spaces,
// hyphens and apostrophes do not count towards the three letters: "A-B" is refused, "A-B C" is
// not.
bool ValidName(const std::string& name)
{
    const auto isLetter = [](char32_t c) { return c <= 0xFFFF && Text::IsLetter(c); };
    const auto allowed = [&](char32_t c) {
        return isLetter(c) || c == U' ' || c == U'-' || c == U'\'';
    };
    const std::u32string characters = Text::Decode(name);
    return characters.size() <= NetworkIdentity::LongestName &&
           std::ranges::all_of(characters, allowed) &&
           std::ranges::count_if(characters, isLetter) >= FewestLetters &&
           Text::Trim(name) == name && !Text::Contains(name, "  ");
}

// Both conditions are needed: 3, 3, 0, 0 spends the six points, 3, 2, 0, 0 leaves one over, and 4,
// 2, 0, 0 has the right sum but too high a stat.
bool ValidStats(const std::array<int, 4>& stats)
{
    return std::ranges::all_of(
               stats, [](int stat) { return Below(stat, NetworkIdentity::HighestStat + 1); }) &&
           std::accumulate(stats.begin(), stats.end(), 0) == NetworkIdentity::StatPoints;
}

} // namespace

// No profile at all is valid, so a caller that needs one must check for it, as `TryCreateOnServer`
// does.
bool NetworkIdentity::Valid(const std::optional<CharacterProfile>& profile)
{
    return !profile || (ValidName(profile->name) && Below(profile->gender, 2) &&
                        Below(profile->appearance, 3) && ValidStats(Stats(*profile)) &&
                        CustomizationValid(*profile));
}

bool NetworkIdentity::CustomizationValid(const CharacterProfile& profile)
{
    const int version = profile.customizationVersion;
    // For version 0 the count becomes 1, which allows only 0: a height of 2 passes with version 1
    // and fails with version 0.
    return Below(version, 2) && std::ranges::all_of(BodyChoices, [&](const Choice& choice) {
               return Below(profile.*choice.field, version == 1 ? choice.count : 1);
           });
}

// True for a record with every field at its default, but false for an absent one.
bool NetworkIdentity::Empty(const std::optional<CharacterProfile>& profile)
{
    return profile == CharacterProfile{};
}

// Works once, since the result has version 1. Gender and face are not compared and may change
// along with the body.
bool NetworkIdentity::CanUpgrade(const CharacterProfile& old, const CharacterProfile& next)
{
    return old.customizationVersion == 0 && next.customizationVersion == 1 && Valid(next) &&
           old.name == next.name && Stats(old) == Stats(next);
}

const std::string& NetworkIdentity::DisplayName() const
{
    // Static because a reference is returned; a local string would be gone by then.
    static const std::string newcomer = "Новый житель";
    return Created() ? Profile()->name : newcomer;
}

void NetworkIdentity::InitializePersistent(std::optional<CharacterProfile> stored)
{
    initial = std::move(stored);
}

void NetworkIdentity::Create(const CharacterProfile& wanted)
{
    if (IsOwner())
        CreateServerRpc(wanted);
}

bool NetworkIdentity::TryCreateOnServer(const std::optional<CharacterProfile>& wanted)
{
    if (!IsServer() || !wanted || !Valid(wanted))
        return false;
    if (!Require<NetworkHealth>().IsAlive() || Require<NetworkPlayer>().InTransport())
        return false;
    // Read before the profile is set, which would change the answer.
    const bool first = !Created();
    if (!first && !CanUpgrade(*Profile(), *wanted))
        return false;

    profile.Set(wanted);
    // An upgrade skips this, so that skills earned since the creation are not touched.
    if (first)
        Require<NetworkProgression>().ApplyStartingSkills(*wanted);
    return true;
}

void NetworkIdentity::OnServerStarted()
{
    profile.Set(initial);
}

void NetworkIdentity::OnProfileChanged()
{
    Changed.Raise();
}

void NetworkIdentity::HandleCreate(std::optional<CharacterProfile> wanted)
{
    // A request that comes too soon is dropped without a notice.
    if (!requests.TryStart(RequestIntervalSeconds))
        return;

    // Chosen before the attempt, because a successful creation would make `Created` true and
    // select the wrong text.
    const char* success = Created() ? "Внешность сохранена. Прогресс остался прежним."
                                    : "Персонаж создан. Добро пожаловать в Казань!";
    const char* refusal =
        "Проверьте имя и настройки. Выбор доступен один раз, пешком и в живом состоянии.";
    NoticeTargetRpc(Owner(), TryCreateOnServer(wanted) ? success : refusal);
}

void NetworkIdentity::ShowNotice(std::string text)
{
    notice = std::move(text);
    Changed.Raise();
}

} // namespace Zolvan
