/*
 * Builds the daily quiz from the day number: the seed orders the catalogue, the first five
 * questions are taken, and their answers are shuffled. All draws share one generator state, so
 * changing their number or order changes the rounds, and peers must run the same sequence to
 * agree.
 */
#include "game/economy/events/CityQuiz.h"

#include <algorithm>
#include <numeric>

namespace Zolvan::CityQuiz {
namespace {

constexpr uint32_t DayMultiplier = 2'654'435'761;
constexpr uint32_t SeedMask = 2'738'958'700;

template <size_t Size>
std::array<int, Size> ShuffledIndices(uint32_t& state)
{
    std::array<int, Size> indices;
    std::iota(indices.begin(), indices.end(), 0);
    // Each place from the last down swaps with itself or an earlier one, so every index stays in
    // the array exactly once.
    for (size_t i = Size - 1; i > 0; --i)
        std::swap(indices[i], indices[Next(state) % (i + 1)]);
    return indices;
}

QuizQuestion WithShuffledAnswers(const QuizQuestion& original, uint32_t& state)
{
    const std::array<int, 3> order = ShuffledIndices<3>(state);
    QuizQuestion question = original;
    question.a = original.Answer(order[0]);
    question.b = original.Answer(order[1]);
    question.c = original.Answer(order[2]);
    // If the order is 2, 0, 1 and answer 0 was correct, that answer now stands second and
    // `correct` becomes 1.
    question.correct = static_cast<int>(std::ranges::find(order, original.correct) - order.begin());
    return question;
}

} // namespace

uint32_t Next(uint32_t& state)
{
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return state;
}

Round Build(int day)
{
    // The product wraps in 32 bits. The seed is kept above zero because xorshift would stay at
    // zero forever.
    uint32_t state = std::max(1u, (static_cast<uint32_t>(day) * DayMultiplier) ^ SeedMask);
    const std::array<int, Count> order = ShuffledIndices<Count>(state);

    Round round{day};
    for (int step = 0; step < RoundLength; ++step)
        round.items[step] = WithShuffledAnswers(CatalogQuestion(order[step]), state);
    return round;
}

QuizQuestion Question(int day, int step)
{
    static Round cached;
    // Negative days become 0, so they cannot match the empty cache's day of -1.
    day = std::max(day, 0);
    if (cached.day != day)
        cached = Build(day);
    return cached.items[std::clamp(step, 0, RoundLength - 1)];
}

} // namespace Zolvan::CityQuiz
