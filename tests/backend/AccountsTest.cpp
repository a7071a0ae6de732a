/*
 * Exercises accounts from registration to lapsed tickets, mostly through HTTP calls whose status
 * codes it checks, with one test that calls the login throttle directly. A login or a local
 * session yields a token, the token buys a ticket, and a ticket can be consumed once. The service
 * takes its time from `now`, so the tests reach limits to the second by adding to it.
 */
#include "ServiceTest.h"

#include <fstream>

namespace Zolvan::Backend {
namespace {

constexpr const char* Password = "верный пароль";

class AccountsTest : public ServiceTest {
protected:
    HttpReply Auth(const std::string& call, const std::string& login, const std::string& password)
    {
        const Document body = {{"login", login}, {"password", password}};
        return Send("POST", "/api/auth/" + call, body.dump(), {});
    }
};

TEST_F(AccountsTest, RegistersSignsInAndOutWithoutStoringASecret)
{
    EXPECT_EQ(Auth("register", "Alsu_1", Password).status, 200);
    EXPECT_EQ(Auth("register", "ALSU_1", "another password").status, 409);
    EXPECT_EQ(Auth("login", "Alsu_1", "another password").status, 401);
    EXPECT_EQ(Auth("login", "nobody", Password).status, 401);

    const std::string token = Auth("login", "alsu_1", Password).body.at("accessToken");
    const std::string ticket = Ticket(token);
    EXPECT_EQ(ticket.size(), 64u);

    // The service is shut down before its database file is read as raw bytes. The token still
    // works after the restart, although its text is not in the file.
    Stop();
    std::ifstream file(DatabasePath(), std::ios::binary);
    const std::string stored(std::istreambuf_iterator<char>(file), {});
    EXPECT_NE(stored.find("$argon2id$"), std::string::npos);
    for (const std::string& secret : {token, ticket, std::string(Password)})
        EXPECT_EQ(stored.find(secret), std::string::npos);
    Start();

    EXPECT_EQ(WithToken("/api/auth/logout", token).status, 200);
    EXPECT_EQ(WithToken("/api/auth/game-ticket", token).status, 401);
}

TEST_F(AccountsTest, TenFailuresCloseALoginForAMinute)
{
    Auth("register", "alsu", Password);
    // Attempts 0 to 8 are nine failures, the right password then succeeds without clearing them,
    // and the tenth failure closes the login. Both spellings add to the same count.
    for (int attempt = 0; attempt < 10; ++attempt) {
        if (attempt == 9)
            EXPECT_EQ(Auth("login", "alsu", Password).status, 200) << "This is no failure";
        EXPECT_EQ(Auth("login", attempt % 2 ? "ALSU" : "alsu", "a wrong password").status, 401);
    }
    EXPECT_EQ(Auth("login", "alsu", Password).status, 429);
    now += 60;
    EXPECT_EQ(Auth("login", "alsu", Password).status, 200);
}

TEST_F(AccountsTest, ARefusedSignInIsLoggedWithoutWhatMayBeAPassword)
{
    Auth("register", "alsu", Password);
    testing::internal::CaptureStdout();
    for (const char* login : {"alsu", "typed_into_the_wrong"}) {
        Auth("login", login, "a wrong password");
        now += 1;
    }
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_NE(log.find("Z sign-in refused for alsu: wrong login or password\n"), log.npos) << log;
    EXPECT_NE(log.find("for an unknown login"), log.npos) << log;
    EXPECT_EQ(log.find("typed_into"), log.npos) << log;
    EXPECT_EQ(log.find("a wrong"), log.npos) << log;
}

TEST(LoginThrottle, AClockPutBackKeepsNoLoginClosed)
{
    LoginThrottle throttle;
    // Ten tries at 5'000 use up the allowance, and 5'059 is still inside the minute. At 1'400
    // those tries lie 3'600 seconds ahead, and must not hold the login shut until the clock
    // catches up.
    for (int attempt = 0; attempt < 10; ++attempt)
        EXPECT_TRUE(throttle.Begin("alsu", 5'000));
    EXPECT_FALSE(throttle.Begin("alsu", 5'059));
    EXPECT_TRUE(throttle.Begin("alsu", 1'400));
}

TEST_F(AccountsTest, ALocalAccountKeepsItsCharacterAndHasNoPassword)
{
    EXPECT_EQ(NewCharacter("alsu"), NewCharacter("Alsu"));
    EXPECT_EQ(Auth("login", "alsu", Password).status, 401);
    EXPECT_EQ(Auth("register", "alsu", Password).status, 409);
}

TEST_F(AccountsTest, ALoginWithAPasswordIsNotOpenedLocally)
{
    Auth("register", "Player", Password);
    EXPECT_THROW(LocalToken("player"), Refusal);
}

TEST_F(AccountsTest, TicketsAndTokensLapse)
{
    const std::string token = LocalToken("alsu");
    const std::string early = Ticket(token);
    const std::string late = Ticket(token);
    now += 59;
    EXPECT_EQ(Consume(early).status, 200);
    now += 1;
    EXPECT_EQ(Consume(late).status, 401);
    // Sixty seconds have passed already, so this lands exactly 24 hours after the token was
    // issued, the first second at which it is refused.
    now += 24 * 3600 - 60;
    EXPECT_EQ(WithToken("/api/auth/game-ticket", token).status, 401);
}

TEST_F(AccountsTest, OfTwoServersRacingForATicketOneWins)
{
    const std::string token = LocalToken("alsu");
    for (int round = 0; round < 10; ++round) {
        // The ticket is bought once, in the capture, so both copies of the lambda present the same
        // one. Race sorts the statuses, so it doesn't matter which call wins.
        const auto consume = [this, ticket = Ticket(token)] { return Consume(ticket).status; };
        EXPECT_EQ(Race(consume, consume), std::pair(200, 401));
    }
}

} // namespace
} // namespace Zolvan::Backend
