/*
 * Computes meals, exercise and drunkenness without keeping any state: the caller passes the body,
 * balance and current time, and gets back the new body or time, with the price as a negative
 * amount in the deal. Drunkenness has no counter of its own but is derived from the moment at
 * which the character will be sober.
 */
#include "game/economy/lifestyle/BodyRules.h"

#include "game/shared/Money.h"
#include "game/shared/StoredTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace Zolvan::BodyRules {
namespace {

constexpr int GramsPerEffort = 100;
constexpr int FitnessPerEffort = 10;

struct MenuRow {
    const char* title;
    int64_t price;
    int grams;
};

// Rows follow the order of Dish, whose value is used as the index.
constexpr std::array<MenuRow, 2> Menu{
    {{"Бургер и картофель", BurgerPrice, 180}, {"Лёгкий обед", LightMealPrice, 40}}};

} // namespace

bool Valid(const BodyState& body)
{
    // Accepted before the range checks, because the mass of an unchanged character is 0 and so
    // below the minimum.
    if (body == BodyState{})
        return true;
    return body.grams >= MinimumMass && body.grams <= MaximumMass && body.fitness >= 0 &&
           body.fitness <= MaximumFitness && ValidStoredTime(body.mealAt) &&
           ValidStoredTime(body.workoutAt);
}

std::string MenuLine(Dish dish)
{
    const MenuRow& row = Menu[static_cast<size_t>(dish)];
    return fmt::format("{} · {} ₽", row.title, Money::Rubles(row.price));
}

Deal<BodyState> Eat(BodyState body, Dish dish, int64_t balance, int64_t now)
{
    const MenuRow& row = Menu[static_cast<size_t>(dish)];
    if (body.mealAt > now)
        return {body, fmt::format("Следующий приём пищи через {} с.", body.mealAt - now)};
    if (!Money::CanSpend(balance, row.price))
        return {body, "Недостаточно денег на заказ."};

    body.grams = std::clamp(body.grams + row.grams, MinimumMass, MaximumMass);
    body.mealAt = now + MealSeconds;
    return {body, MenuLine(dish) + ". Заказ съеден.", -row.price};
}

BodyState Exercised(BodyState body, int grams, int fitness)
{
    body.grams = std::max(MinimumMass, body.grams - std::clamp(grams, 0, GramsPerEffort));
    body.fitness =
        std::min(MaximumFitness, body.fitness + std::clamp(fitness, 0, FitnessPerEffort));
    return body;
}

int Intoxication(int64_t soberAt, int64_t now)
{
    const int64_t left =
        std::clamp<int64_t>(soberAt - now, 0, MaximumIntoxication * SecondsPerDrink);
    // Rounds up, so a drink counts until its 90 seconds are over: 100 s left give (100 + 89) / 90
    // = 2, and 0 s give 0.
    return static_cast<int>((left + SecondsPerDrink - 1) / SecondsPerDrink);
}

int64_t SoberAtAfterDrink(int64_t soberAt, int64_t now)
{
    // A sober character counts from now, and the result is at most 270 s ahead: with 250 s left,
    // another drink gives 270 and not 340.
    return std::min(now + MaximumIntoxication * SecondsPerDrink,
                    std::max(now, soberAt) + SecondsPerDrink);
}

} // namespace Zolvan::BodyRules
