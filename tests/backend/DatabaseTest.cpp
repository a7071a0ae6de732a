/*
 * Checks that a database marked with a version far above the service's own, here 1000, makes the
 * start throw an error that says so in words.
 */
#include "ServiceTest.h"

#include "backend/storage/Transaction.h"

#include <gmock/gmock.h>

namespace Zolvan::Backend {
namespace {

using DatabaseTest = ServiceTest;

TEST_F(DatabaseTest, AWorldOfANewerVersionIsRefusedInWords)
{
    Stop();
    {
        Database database(DatabasePath());
        Transaction newer(database);
        newer.Run("PRAGMA user_version = 1000");
        newer.Commit();
    }
    EXPECT_THAT([this] { Start(); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("newer version")));
}

} // namespace
} // namespace Zolvan::Backend
