#include "engine/os/NameLookup.h"

#include <gtest/gtest.h>

#include <thread>

namespace Zolvan {
namespace {

std::optional<std::string> Resolved(std::string host)
{
    const NameLookup lookup(std::move(host));
    while (!lookup.Done())
        std::this_thread::yield();
    return lookup.FirstV4Address();
}

TEST(NameLookup, GivesOnlyIpv4Addresses)
{
    EXPECT_EQ(Resolved("localhost"), "127.0.0.1");
    EXPECT_EQ(Resolved("2001:db8::1"), std::nullopt);
}

} // namespace
} // namespace Zolvan
