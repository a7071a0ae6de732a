/*
 * Points the font search at a configuration without fonts, in a child process, and checks that
 * loading fails with a message that names the cause.
 */
#include "engine/ui/text/Typeface.h"
#include "engine/core/Files.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <iostream>

namespace Zolvan {
namespace {

/// In a process of its own, as the fonts are looked for once.
TEST(TypefaceDeathTest, WithoutRussianLettersItSaysWhatIsMissing)
{
    // This style starts the test program afresh and repeats the lines up to EXPECT_EXIT, so
    // nothing loaded before reaches the child.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const std::string noFonts = testing::TempDir() + "zolvan-no-fonts.conf";
    ASSERT_TRUE(Files::Replace(noFonts, "<fontconfig/>"));
    const auto load = [&] {
        setenv("FONTCONFIG_FILE", noFonts.c_str(), 1);
        try {
            Typeface::Load();
        } catch (const std::exception& failure) {
            std::cerr << failure.what();
            std::_Exit(1);
        }
        std::_Exit(0);
    };
    EXPECT_EXIT(load(), testing::ExitedWithCode(1), "^No installed font has Russian letters");
    std::filesystem::remove(noFonts);
}

} // namespace
} // namespace Zolvan
