/*
 * Turns the charge bits of a case into a sentence and a readable list, and decides whether a
 * stored record is coherent enough to load. One table drives both the sentence and the list, so
 * the two agree on what each bit means. The validity check accepts just three shapes: no case,
 * wanted, and in custody.
 */
#include "game/conflict/justice/JusticeState.h"

#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "game/shared/Money.h"
#include "game/shared/StoredTime.h"

#include <algorithm>

namespace Zolvan {
namespace {

struct Charge {
    GameOffence offence;
    int sentenceSeconds;
    std::string_view reason;

    bool In(int charges) const { return charges & static_cast<int>(offence); }
};

constexpr Charge Charges[] = {
    {GameOffence::Robbery, 120, "ограбление"},
    {GameOffence::Bank, 300, "нападение на банк"},
    {GameOffence::Assault, 90, "нападение на человека"},
};
// The three offence bits together, 1 + 2 + 4. An offence with a new bit has to raise this, or
// `Valid` refuses its records.
constexpr int AllCharges = 7;
constexpr int LongestStoredSentence = 600;
constexpr size_t CaseIdDigits = 32;

} // namespace

int64_t JusticeState::Now()
{
    return Clock::UnixSeconds();
}

int JusticeState::Sentence(int charges)
{
    // Charges add up: robbery and assault, bits 1 and 4, give 120 + 90 = 210 seconds.
    int seconds = 0;
    for (const Charge& charge : Charges)
        seconds += charge.In(charges) ? charge.sentenceSeconds : 0;
    return seconds;
}

std::string JusticeState::Reasons(int charges)
{
    std::string reasons;
    for (const Charge& charge : Charges) {
        if (charge.In(charges))
            reasons.append(reasons.empty() ? "" : ", ").append(charge.reason);
    }
    return reasons.empty() ? "Нет открытого дела" : reasons;
}

bool JusticeState::Valid(const JusticeState& stored)
{
    const auto& [caseId, charges, wantedUntil, detainedUntil, bookingUntil, reviewAt, stolen,
                 defenseUsed] = stored;
    if (charges < 0 || charges > AllCharges || stolen < 0 || stolen > Money::MaximumBalance)
        return false;
    if (!std::ranges::all_of(std::array{wantedUntil, detainedUntil, bookingUntil, reviewAt},
                             ValidStoredTime))
        return false;

    const std::string id = caseId.value_or("");
    // Comparing with a record that has the same `caseId` and defaults elsewhere lets an absent and
    // an empty id both pass.
    if (charges == 0)
        return id.empty() && stored == JusticeState{.caseId = caseId};
    if (id.size() != CaseIdDigits || !Guid::IsValid(id))
        return false;
    if (detainedUntil == 0)
        return wantedUntil > 0 && bookingUntil == 0 && reviewAt == 0 && !defenseUsed;
    // With booking ending at 1000, a review at 970 passes and one at 969 does not.
    return wantedUntil == 0 && bookingUntil > 0 && detainedUntil >= bookingUntil &&
           detainedUntil - bookingUntil <= LongestStoredSentence &&
           (reviewAt == 0 || reviewAt >= bookingUntil - BookingSeconds);
}

} // namespace Zolvan
