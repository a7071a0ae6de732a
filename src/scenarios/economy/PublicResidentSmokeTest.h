#pragma once

#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

struct WorkContract;

/// What the tests of a new resident on a public server share.
class PublicResidentSmokeTest : public SmokeTest {
protected:
    static constexpr double AnswerSeconds = 30;

    /// Passes at once on an account that has a character already.
    Routine CreateCharacter(std::string name);

    /// The exchange's board has arrived, and no request is in flight.
    bool ExchangeIdle() const;
    Routine UntilExchangeIdle(std::string label);
    /// Null without a contract.
    const WorkContract* Work() const;
};

} // namespace Zolvan
