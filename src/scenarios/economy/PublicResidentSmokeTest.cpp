/*
 * Character creation and the wait for an idle exchange both go through Until, so an answer counts
 * as a passed check, and its lack throws after AnswerSeconds, which is 30.
 */
#include "scenarios/economy/PublicResidentSmokeTest.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {

Routine PublicResidentSmokeTest::CreateCharacter(std::string name)
{
    Own<NetworkIdentity>().Create(TestProfile(std::move(name), 1));
    return Until([this] { return Own<NetworkIdentity>().Created(); }, "TEST_CHARACTER",
                 AnswerSeconds);
}

bool PublicResidentSmokeTest::ExchangeIdle() const
{
    // Not busy is not enough: before the board has arrived, nothing may be in flight either.
    return Own<NetworkBusiness>().WorkReady() && !Own<NetworkBusiness>().WorkBusy();
}

Routine PublicResidentSmokeTest::UntilExchangeIdle(std::string label)
{
    return Until([this] { return ExchangeIdle(); }, std::move(label), AnswerSeconds);
}

const WorkContract* PublicResidentSmokeTest::Work() const
{
    return Own<NetworkBusiness>().ActiveWork();
}

} // namespace Zolvan
