#pragma once

#include "game/economy/Deal.h"
#include "game/economy/lifestyle/BodyState.h"

#include <string>

/// Food, exercise and drink. Mass in grams, times in Unix seconds.
namespace Zolvan::BodyRules {

constexpr int MinimumMass = 55'000;
constexpr int MaximumMass = 125'000;
constexpr int DefaultMass = 75'000;
constexpr int MaximumFitness = 1'000;
constexpr int MaximumIntoxication = 3;
constexpr int64_t MealSeconds = 60;
constexpr int64_t SecondsPerDrink = 90;

// Kopeks.
constexpr int64_t BurgerPrice = 22'000;
constexpr int64_t LightMealPrice = 18'000;
constexpr int64_t DrinkPrice = 15'000;

enum class Dish : uint8_t { Burger, LightMeal };

bool Valid(const BodyState& body);

/// The dish and its price, as menus list it.
std::string MenuLine(Dish dish);
Deal<BodyState> Eat(BodyState body, Dish dish, int64_t balance, int64_t now);
/// One effort takes off 100 g and adds 10 points at most.
BodyState Exercised(BodyState body, int grams, int fitness);

int Intoxication(int64_t soberAt, int64_t now);
int64_t SoberAtAfterDrink(int64_t soberAt, int64_t now);

} // namespace Zolvan::BodyRules
