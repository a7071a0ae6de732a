/*
 * Holds the rules for editing a character profile before it is submitted: its starting values, the
 * steps through each look and the spending of stat points. Two tables tie a look or stat number to
 * a profile field and its words, so the functions work by index and the creator can build its
 * buttons in a loop. The functions keep no state; an index outside the tables is not checked.
 */
#include "hud/panels/CharacterDraft.h"

#include "game/session/player/NetworkIdentity.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

namespace Zolvan::CharacterDraft {
namespace {

// The position in each of these lists is the number kept in the profile. Reordering one would give
// existing characters another caption.
constexpr std::string_view Genders[] = {"Мужской", "Женский"};
constexpr std::string_view Faces[] = {"1 / 3", "2 / 3", "3 / 3"};
constexpr std::string_view Heights[] = {"Средний", "Низкий", "Высокий"};
constexpr std::string_view Builds[] = {"Среднее", "Худое", "Полное"};
constexpr std::string_view Skins[] = {"Светлый",   "Бежевый", "Золотистый",
                                      "Оливковый", "Смуглый", "Тёмный"};
constexpr std::string_view Hairstyles[] = {"Без волос", "1 / 3", "2 / 3", "3 / 3"};
constexpr std::string_view HairColors[] = {"Чёрный", "Каштановый", "Русый", "Светлый", "Седой"};
constexpr std::string_view Outfits[] = {"Повседневный", "Прогулочный", "Спортивный"};

struct Look {
    std::string_view heading;
    int32_t CharacterProfile::*value;
    std::span<const std::string_view> names;
};

// The order gives the look numbers and thereby the places of the buttons in the creator.
constexpr Look Looks[LookCount] = {
    {"Пол · ", &CharacterProfile::gender, Genders},
    {"Лицо · ", &CharacterProfile::appearance, Faces},
    {"Рост · ", &CharacterProfile::height, Heights},
    {"Телосложение\n", &CharacterProfile::build, Builds},
    {"Кожа · ", &CharacterProfile::skin, Skins},
    {"Волосы · ", &CharacterProfile::hair, Hairstyles},
    {"Цвет волос\n", &CharacterProfile::hairColor, HairColors},
    {"Одежда\n", &CharacterProfile::starterOutfit, Outfits},
};

struct Stat {
    std::string_view name;
    int32_t CharacterProfile::*points;
};

constexpr Stat Stats[StatCount] = {
    {"Выносливость", &CharacterProfile::endurance},
    {"Сила", &CharacterProfile::strength},
    {"Общение", &CharacterProfile::communication},
    {"Репутация", &CharacterProfile::reputation},
};

} // namespace

// Fields that are not named start at zero, the first entry of their list. Hair starts at 1, since
// 0 is the entry without hair. The stats already use 2 + 2 + 1 + 1 = 6 points.
CharacterProfile New()
{
    return {.endurance = 2,
            .strength = 2,
            .communication = 1,
            .reputation = 1,
            .customizationVersion = 1,
            .hair = 1};
}

CharacterProfile From(CharacterProfile stored)
{
    // Version 0 gets its hair and outfit from the face: appearance 1 becomes hair 2 and outfit 1,
    // appearance 2 becomes hair 3 and outfit 0. Setting the version keeps a second pass from
    // overwriting later choices.
    if (stored.customizationVersion == 0) {
        stored.customizationVersion = 1;
        stored.hair = stored.appearance + 1;
        stored.starterOutfit = stored.appearance == 1 ? 1 : 0;
    }
    return stored;
}

void CycleLook(CharacterProfile& draft, int look)
{
    int32_t& value = draft.*Looks[look].value;
    // Wraps round after the last name: with three faces, 2 is followed by 0.
    value = (value + 1) % int(Looks[look].names.size());
}

std::string LookCaption(const CharacterProfile& draft, int look)
{
    const auto& [heading, value, names] = Looks[look];
    // A stored number beyond the list shows the nearest entry instead of reading past its end.
    return fmt::format("{}{} ›", heading,
                       names[std::clamp(draft.*value, 0, int(names.size()) - 1)]);
}

void AdjustStat(CharacterProfile& draft, int stat, int amount)
{
    int32_t& points = draft.*Stats[stat].points;
    // A step that would leave the range or cost more than is left is ignored as a whole. Lowering
    // a stat costs a negative amount, so it passes even with no points left.
    if (points + amount >= 0 && points + amount <= NetworkIdentity::HighestStat &&
        amount <= PointsLeft(draft))
        points += amount;
}

std::string StatCaption(const CharacterProfile& draft, int stat)
{
    return fmt::format("{}: {}", Stats[stat].name, draft.*Stats[stat].points);
}

// Counted from the stats each time, so a lowered stat gives its point back without a separate
// tally.
int PointsLeft(const CharacterProfile& draft)
{
    int left = NetworkIdentity::StatPoints;
    for (const Stat& stat : Stats)
        left -= draft.*stat.points;
    return left;
}

} // namespace Zolvan::CharacterDraft
