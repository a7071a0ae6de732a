/*
 * Checks how saved preferences and the launch hand-off behave as files on disk. The fixture gives
 * each test a data folder of its own through an environment variable, and reloads the preferences
 * whenever that folder changes so that none carry over.
 */
#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/core/Preferences.h"
#include "engine/os/LaunchHandOff.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Zolvan {
namespace {

class DataFolder : public testing::Test {
protected:
    void SetUp() override { Use(folder); }

    void TearDown() override
    {
        // Points back to the former folder first, so that nothing still uses the one about to be
        // deleted.
        Use(previous);
        std::filesystem::remove_all(folder);
    }

private:
    static void Use(const std::string& path)
    {
        setenv("ZOLVAN_DATA_DIR", path.c_str(), 1);
        Preferences::Reload();
    }

    // Read while the fixture is constructed, before SetUp changes the variable.
    const std::string previous = Files::DataFolder();
    const std::string folder = testing::TempDir() + "zolvan-" + Guid::New().ToString();
};

TEST_F(DataFolder, SavedPreferencesMergeWithAnotherProcess)
{
    Preferences::SetFloat("volume", 0.65f);
    Preferences::Remove("old");
    // Stands for another process that writes after our changes and before our save. Saving must
    // keep its new key, yet still apply our removal of the old one.
    ASSERT_TRUE(Files::Replace(Files::DataPath("preferences.json"), R"({"theirs":3,"old":1})"));
    ASSERT_TRUE(Preferences::Save());

    Preferences::Reload();
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.65f);
    EXPECT_EQ(Preferences::GetInt("theirs"), 3);
    EXPECT_FALSE(Preferences::Has("old"));
}

TEST_F(DataFolder, AHandOffIsReadOnceWhetherOrNotItParses)
{
    const std::string path = Files::DataPath("launch.json");
    setenv("ZOLVAN_LAUNCH_FILE", path.c_str(), 1);
    ASSERT_TRUE(Files::Replace(path, R"({"zolvan.session":"s","zolvan.expires":1900000000000})"));
    EXPECT_EQ(LaunchHandOff::Take().expiresAt, 1'900'000'000'000);
    EXPECT_EQ(LaunchHandOff::Take().outcome, LaunchHandOff::Outcome::Nothing);

    ASSERT_TRUE(Files::Replace(path, "{"));
    EXPECT_EQ(LaunchHandOff::Take().outcome, LaunchHandOff::Outcome::Unreadable);
    // A file that cannot be parsed is used up too, or each later launch would stumble over it.
    EXPECT_FALSE(Files::Exists(path));
}

} // namespace
} // namespace Zolvan
