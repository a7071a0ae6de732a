/*
 * Checks that a process counts as a dedicated server when it has the server flag without the host
 * flag, and not otherwise.
 */
#include "game/shared/DedicatedServer.h"
#include "engine/core/CommandLine.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

TEST(DedicatedServer, IsOneThatNobodyPlaysOn)
{
    CommandLine::Set({"-zolvan-server"});
    EXPECT_TRUE(IsDedicatedServer());
    CommandLine::Set({"-zolvan-host", "-zolvan-server"});
    EXPECT_FALSE(IsDedicatedServer());
    CommandLine::Set({});
    EXPECT_FALSE(IsDedicatedServer());
}

} // namespace
} // namespace Zolvan
