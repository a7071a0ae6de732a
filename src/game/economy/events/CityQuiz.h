#pragma once

#include "game/economy/events/QuizQuestion.h"

#include <array>
#include <cstdint>

/// The daily quiz. A round follows from its day alone, so every peer has it without traffic.
namespace Zolvan::CityQuiz {

constexpr int Count = 48;
constexpr int RoundLength = 5;

struct Round {
    int day = -1;
    std::array<QuizQuestion, RoundLength> items;
};

const QuizQuestion& CatalogQuestion(int index);

/// One step of the 32-bit xorshift that shuffles a round.
uint32_t Next(uint32_t& state);
Round Build(int day);

/// The step is clamped to the round. Main thread only: the last round is kept.
QuizQuestion Question(int day, int step);

} // namespace Zolvan::CityQuiz
