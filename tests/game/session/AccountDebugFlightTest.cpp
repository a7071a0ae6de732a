/*
 * Checks that debug flight can be toggled on just for the account named in the environment, that
 * it takes normal actions from the player, and that opening the map or leaving the game ends it
 * without errors.
 */
#include "game/session/player/AccountDebugFlight.h"

#include "engine/core/Guid.h"
#include "engine/core/Text.h"
#include "hud/CompactCityHud.h"
#include "hud/map/CityNavigation.h"
#include "support/game/GameTest.h"

#include <cstdlib>

namespace Zolvan {
namespace {

using AccountDebugFlightTest = GameTest;

TEST_F(AccountDebugFlightTest, OnlyTheChosenAccountFliesAndAnOpenMapLandsIt)
{
    Host();
    Own<CompactCityHud>().Close();
    AccountDebugFlight& flight = Own<AccountDebugFlight>();
    flight.InitializeAccount("");
    EXPECT_FALSE(flight.Toggle());

    const std::string account = Guid::New().ToString();
    // The id is stored in capitals but passed in below as ToString wrote it, so letter case must
    // not matter.
    setenv("ZOLVAN_DEBUG_ACCOUNT_ID", Text::Upper(account).c_str(), 1);
    flight.InitializeAccount(Guid::New().ToString());
    EXPECT_FALSE(flight.Toggle());
    flight.InitializeAccount(account);
    // The environment outlives the test.
    unsetenv("ZOLVAN_DEBUG_ACCOUNT_ID");
    ASSERT_TRUE(flight.Toggle());
    Step();
    EXPECT_GE(flight.Focus().y, 5);
    EXPECT_FALSE(player->CanUseActions());

    Own<CityNavigation>().Open();
    Step();
    EXPECT_FALSE(flight.Active() || player->DebugViewing());

    Own<CityNavigation>().Close();
    ASSERT_TRUE(flight.Toggle());
    Leave();
    EXPECT_TRUE(TakeUnhandled().empty()) << "leaving the game in mid-air";
}

} // namespace
} // namespace Zolvan
