/*
 * Each step here sends one request and waits for its outcome, either a finished practice or a
 * refusal.
 */
#include "scenarios/work/progress/PathScenario.h"

#include "engine/core/Text.h"

namespace Zolvan {

Routine PathScenario::Practise(int strength, std::string prefix)
{
    Progress().RequestPractice();
    // Training() is also false before the practice begins, so the start must be seen before the
    // end is awaited.
    co_await Until([this] { return Progress().Training(); }, prefix + "_TRAINING_STARTED");
    co_await Until(
        [&] { return !Progress().Training() && Progress().Skills().strength == strength; },
        prefix + "_TRAINING_FINISHED", 25);
}

Routine PathScenario::ClaimInVain(int goal)
{
    Progress().RequestPersonalReward(goal);
    co_await AwaitRefusal(ClaimGateSeconds, [this] {
        return Text::Contains(Progress().PersonalNotice(), "не выполнена или награда");
    });
}

} // namespace Zolvan
