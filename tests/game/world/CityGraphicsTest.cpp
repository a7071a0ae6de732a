/*
 * Checks that graphics options reach the scene and survive a reload through the stored
 * preferences. The second argument of Select decides whether a choice is stored, which lets a test
 * switch modes and still reload the earlier one. The settings are static, so the fixture resets
 * them and batch mode when a test ends.
 */
#include "game/world/graphics/CityGraphics.h"
#include "engine/core/Application.h"
#include "engine/core/Preferences.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderQuality.h"
#include "game/world/graphics/CityDecoration.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

using enum CityGraphicsMode;

class CityGraphicsTest : public EngineTest {
protected:
    CityGraphicsTest() { Application::SetBatchMode(false); }
    ~CityGraphicsTest() override
    {
        Application::SetBatchMode(true);
        CityGraphics::Select(Performance, false);
        RenderQuality::Current() = {};
    }
};

TEST_F(CityGraphicsTest, AnOptionIsAppliedStoredAndReadBack)
{
    SceneObject& flowers = SceneObject::Create("Flowers");
    const auto& renderer = flowers.Add<MeshRenderer>();
    flowers.Add<CityDecoration>().minimumQuality = 1;
    CityGraphics::Reload();
    EXPECT_EQ(CityGraphics::Mode(), Beautiful);
    EXPECT_TRUE(renderer.Enabled());

    // One step takes decoration below the 1 that the flowers need, and the next call turns shadows
    // off.
    CityGraphics::Cycle(CityGraphicsOption::Decoration);
    CityGraphics::Cycle(CityGraphicsOption::Shadows);
    EXPECT_FALSE(renderer.Enabled());
    EXPECT_EQ(RenderQuality::Current().shadows, ShadowQuality::Off);

    const CityGraphics::Settings chosen = CityGraphics::Current();
    CityGraphics::Select(Performance, false);
    // 7 is no mode, so it must be neither applied nor stored, although storing is asked for.
    CityGraphics::Select(CityGraphicsMode(7), true);
    CityGraphics::Reload();
    EXPECT_EQ(CityGraphics::Mode(), Custom);
    EXPECT_EQ(CityGraphics::Current(), chosen);
}

TEST_F(CityGraphicsTest, StoredSettingsAreClampedUpgradedOrDropped)
{
    const auto read = [](const char* stored) {
        Preferences::SetInt(CityGraphics::PreferenceKey, int(Custom));
        Preferences::SetString(CityGraphics::SettingsKey, stored);
        CityGraphics::Reload();
        return CityGraphics::Current();
    };

    // Numbers out of range are cut to the nearest limit: fps 3 becomes 1 and shadows 5 becomes 2.
    EXPECT_EQ(read(R"({"version":2,"fps":3,"shadows":5,"aa":-1,"outline":1})"),
              (CityGraphics::Settings{.fps = 1, .shadows = 2, .outline = 1}));
    // Version 1 is still read, but without its outline. An unknown version or broken text gives
    // the Beautiful preset instead.
    EXPECT_EQ(read(R"({"version":1,"outline":1})"), CityGraphics::Settings{});
    for (const char* unreadable : {R"({"version":3})", "{", ""})
        EXPECT_EQ(read(unreadable), CityGraphics::Preset(Beautiful)) << unreadable;
}

} // namespace

} // namespace Zolvan
