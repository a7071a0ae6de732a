/*
 * Stateless rules that work out the story's stage, its title and the right to buy from the
 * caller's facts alone, so no progress is kept here.
 */
#pragma once

#include <cstdint>
#include <string_view>

/// A new character's first story: create a hero, finish three jobs, buy a sedan.
namespace Zolvan::StarterJourney {

inline constexpr int64_t CarPrice = 150'000; ///< Kopeks.
inline constexpr int RequiredJobs = 3;

constexpr bool ValidOwnership(int owned)
{
    return owned == 0 || owned == 1;
}

constexpr bool CanBuy(bool created, int jobs, int owned, int64_t cashKopeks)
{
    return created && owned == 0 && cashKopeks >= CarPrice && jobs >= RequiredJobs;
}

constexpr int Chapter(bool created, int jobs, int owned)
{
    // Ownership outranks the rest, so an owner is at 3 even without jobs; a created hero with one
    // finished job is already at 2.
    if (owned == 1)
        return 3;
    if (!created)
        return 0;
    return jobs > 0 ? 2 : 1;
}

constexpr std::string_view Title(int chapter)
{
    constexpr std::string_view Early[] = {"Новый человек", "Знакомство с кварталом",
                                          "На свои колёса"};
    return chapter >= 0 && chapter < 3 ? Early[chapter] : "Первый ключ";
}

} // namespace Zolvan::StarterJourney
