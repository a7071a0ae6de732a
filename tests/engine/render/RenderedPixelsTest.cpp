#include "engine/os/Window.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Overlay.h"
#include "engine/render/Primitives.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/SkinRenderer.h"
#include "engine/render/Texture.h"
#include "engine/render/WorldText.h"
#include "engine/render/gl/ViewRenderer.h"
#include "support/EngineTest.h"

#include <cstdlib>

namespace Zolvan {
namespace {

constexpr int Side = 128;
constexpr Color Red{1, 0, 0};
constexpr Color Green{0, 1, 0};
constexpr Color Blue{0, 0, 1};

/// Really draws, through SDL's offscreen driver, a square picture on black.
class RenderedPixelsTest : public EngineTest {
protected:
    RenderedPixelsTest()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open("Test", Side, Side);
        Graphics::Start();
        camera.clear = CameraClear::SolidColor;
        camera.background = Color::Black;
    }

    ~RenderedPixelsTest() override
    {
        Graphics::Stop();
        Window::Close();
        Window::Resize(1280, 720);
        Atmosphere::Current() = {};
        RenderQuality::Current() = {};
        ShaderGlobals().Clear();
        Overlay::Edit() = {};
    }

    static MeshRenderer& AddBox(Vec3 position, Vec3 size, Color color,
                                std::string_view shader = Shaders::Unlit)
    {
        SceneObject& object = SceneObject::Create("Box");
        object.SetPosition(position);
        object.SetLocalScale(size);
        return MeshRenderer::AddTo(object, Primitives::Cube(),
                                   {Material::Create("Box", shader, color)});
    }

    void LookDownAtAFloor()
    {
        AddBox({0, -0.5, 0}, {40, 1, 40}, Color::White, Shaders::Standard);
        camera.Object().SetPose({0, 12, 0}, Quat::Euler(90, 0, 0));
    }

    Color32 Seen(Vec3 point) const
    {
        const Vec3 pixel = camera.WorldToScreen(point);
        return Graphics::Capture().At(int(pixel.x), int(pixel.y));
    }

    /// As drawn without a GPU, or with one.
    Bitmap View(bool software) const
    {
        GpuAssets assets;
        assets.buildAtOnce = true;
        Programs programs(software);
        Graphics::FrameStatistics cost;
        RenderTarget target;
        target.Resize(Side, Side, 0);
        ViewRenderer(assets, programs, cost).Draw(camera, target);

        Bitmap picture = Bitmap::Filled(Side, Side, {});
        glReadPixels(0, 0, Side, Side, GL_RGBA, GL_UNSIGNED_BYTE, picture.bytes.data());
        return picture;
    }

    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
};

TEST_F(RenderedPixelsTest, EveryShaderLinksWithEachOfItsFeatures)
{
    using namespace Feature;
    constexpr uint32_t Unlit = MainTexture | Cutout | Skinned;
    constexpr uint32_t Lit = ~ShadowCaster & (End - 1);

    Programs programs;
    const auto expectLinks = [&](const Shader& shader, uint32_t optional, uint32_t always = 0) {
        std::set<uint32_t> variants = {0, optional};
        for (uint32_t feature = 1; feature < End; feature <<= 1)
            variants.insert(optional & feature);
        for (const uint32_t features : variants)
            EXPECT_TRUE(programs.Get(shader, always | features).linked)
                << shader.name << " with features " << std::hex << features;
    };
    for (const Shader& shader : Shader::All())
        expectLinks(shader, shader.lit ? Lit : Unlit | Detail | Dark);
    expectLinks(Programs::ShadowCaster, Unlit, ShadowCaster);
    expectLinks(Programs::Backdrop, Dark);
    expectLinks(Programs::Copy, Detail);
    expectLinks(Programs::Interface, 0);
}

TEST_F(RenderedPixelsTest, AGpuDrawsAnyWeatherLampsAndDarknessWithOneSetOfPrograms)
{
    camera.Object().SetPosition({0, 2, -12});
    camera.clear = CameraClear::Sky;
    Atmosphere::Current() = {.fog = true, .fogStart = 10, .fogEnd = 90};
    AddBox({0, -0.5, 0}, {40, 1, 40}, Color::Grey(0.5f), Shaders::SeasonSurface);
    AddBox({0, 1, 3}, {6, 2, 1}, Color::Grey(0.5f), Shaders::Standard);
    auto& lamp = SceneObject::Create("Lamp").Add<Light>();
    lamp.Object().SetPosition({2, 3, 0});

    Programs onGpu(false);
    const Shader& surface = *Shader::Find(Shaders::SeasonSurface);
    EXPECT_EQ(&onGpu.Get(surface), &onGpu.Get(surface, Feature::Weather | Feature::LocalLights));

    const auto alike = [](int a, int b) { return std::abs(a - b) <= 1; };
    std::set<std::vector<uint8_t>> seen;
    for (const char* input : {"", "_ZolvanWet", "_ZolvanSnow", "_ZolvanNight"}) {
        ShaderGlobals().Clear();
        ShaderGlobals().SetFloat(input, 1);
        for (const bool lit : {false, true}) {
            lamp.SetEnabled(lit);
            const std::vector<uint8_t> expected = View(true).bytes;
            EXPECT_TRUE(std::ranges::equal(View(false).bytes, expected, alike))
                << input << (lit ? " by lamplight" : "");
            seen.insert(expected);
        }
    }
    EXPECT_EQ(seen.size(), 8);
}

TEST_F(RenderedPixelsTest, NothingIsMirroredEvenFarFromTheOrigin)
{
    const Vec3 far{18'000, 0, -18'000};
    camera.Object().SetPosition(far);
    AddBox(far + Vec3(2, 0, 5), Vec3::One, Red);
    AddBox(far + Vec3(0, 2, 5), {-1, 1, 1}, Green);
    const auto quarters = [](float u, float v) {
        return u > 0.5f && v > 0.5f ? Blue : Color::White;
    };
    AddBox(far + Vec3(0, 0, 5), Vec3::One, Color::White)
        .Properties()
        .SetTexture("_MainTex", Texture::Create("Corner", Bitmap::Painted(16, 16, quarters)));

    const Bitmap picture = Graphics::Capture();
    EXPECT_EQ(picture.At(110, 64), Color32(Red));
    EXPECT_EQ(picture.At(64, 110), Color32(Green));
    EXPECT_EQ(picture.At(70, 70), Color32(Blue));
    EXPECT_EQ(picture.At(58, 70), Color32(Color::White));
    EXPECT_EQ(picture.At(18, 64), Color32(Color::Black));
}

TEST_F(RenderedPixelsTest, TheViewFollowsAResizedWindow)
{
    AddBox({7, 0, 10}, Vec3::One, Red);
    Step();
    Window::Resize(2 * Side, Side);
    Step();
    EXPECT_EQ(Graphics::Capture().width, 2 * Side);
    EXPECT_EQ(Seen({7, 0, 10}), Color32(Red)) << "it lay outside the square view";
}

TEST_F(RenderedPixelsTest, AShadowFallsAwayFromTheSunAtEveryQuality)
{
    LookDownAtAFloor();
    AddBox({0, 3, 0}, Vec3::One, Color::White, Shaders::Standard);
    auto& sun = SceneObject::Create("Sun").Add<Light>();
    sun.kind = LightKind::Directional;
    sun.shadows = true;
    sun.Object().SetRotation(Quat::Euler(45, 90, 0));

    EXPECT_LT(Seen({3, 0, 0}).r, Seen({-3, 0, 0}).r - 50);
    RenderQuality::Current() = {
        .shadows = ShadowQuality::Hard, .shadowDistance = 25, .shadowCascades = 0};
    EXPECT_LT(Seen({3, 0, 0}).r, Seen({-3, 0, 0}).r - 50);
    RenderQuality::Current().shadows = ShadowQuality::Off;
    EXPECT_NEAR(Seen({3, 0, 0}).r, Seen({-3, 0, 0}).r, 8);
}

TEST_F(RenderedPixelsTest, LocalLightsKeepToTheirConeAndTheBudget)
{
    LookDownAtAFloor();
    Atmosphere::Current().ambientSky = Color::Black;
    for (const float x : {-4, 4}) {
        auto& light = SceneObject::Create("Lamp").Add<Light>();
        light.Object().SetPose({x, 3, 0}, Quat::Euler(90, 0, 0));
        light.kind = LightKind::Spot;
        light.spotAngle = 60;
        light.intensity = x < 0 ? 3 : 2;
    }

    EXPECT_GT(Seen({4, 0, 0}).r, 120);
    EXPECT_LT(Seen({0, 0, 0}).r, 20);
    RenderQuality::Current().pixelLights = 1;
    EXPECT_GT(Seen({-4, 0, 0}).r, 120);
    EXPECT_LT(Seen({4, 0, 0}).r, 20);
}

TEST_F(RenderedPixelsTest, AVeryBrightLampKeepsItsColour)
{
    const Vec3 lamp{0, 0, 5};
    PropertyBlock& glass = AddBox(lamp, Vec3::One, Color::Black, Shaders::Standard).Properties();
    glass.SetColor("_EmissionColor", {0.12f, 0.6f, 4});
    EXPECT_GT(Seen(lamp).b, 2 * Seen(lamp).r);
    glass.SetColor("_EmissionColor", {4, 4, 4});
    EXPECT_GT(Seen(lamp).r, 245);
}

TEST_F(RenderedPixelsTest, FogHidesAFarObjectInTheCloudsAndBelowGroundInTheDark)
{
    camera.clear = CameraClear::Sky;
    const auto overcast = Material::Create("Sky", Shaders::WorldSky);
    overcast->SetFloat("_Cloud", 1);
    Atmosphere::Current() = {.sky = overcast, .fog = true, .fogStart = 20, .fogEnd = 50};
    const Vec3 top{10, 28, 60};
    const Color32 sky = Seen(top);
    AddBox({10, 0, 60}, {8, 60, 8}, Red);
    AddBox({-2, 0, 10}, Vec3::One, Red);

    EXPECT_EQ(Seen({-2, 0, 10}), Color32(Red));
    EXPECT_NEAR(Seen(top).r, sky.r, 2);
    EXPECT_NEAR(Seen(top).b, sky.b, 2);

    Atmosphere::Current().sightBelowGround = 30;
    EXPECT_EQ(Seen({-2, 0, 10}), Color32(Red));
    for (const Vec3 far : {Vec3{10, 0, 55}, Vec3{-20, 0, 60}})
        EXPECT_LT(Seen(far).b, 3);
}

TEST_F(RenderedPixelsTest, AHouseHalfInTheFogHidesTheSunAndTheMoon)
{
    camera.clear = CameraClear::Sky;
    const auto sky = Material::Create("Sky", Shaders::WorldSky);
    Atmosphere::Current() = {.sky = sky, .fog = true, .fogStart = 20, .fogEnd = 50};
    const Vec3 body{0, 14, 42};
    const Vec3 beside{3, 14, 42};
    auto& light = SceneObject::Create("Light").Add<Light>();
    light.kind = LightKind::Directional;
    light.Object().SetRotation(Quat::LookRotation(-body, Vec3::Up));

    MeshRenderer& house = AddBox({0, 10, 42}, {20, 30, 1}, Color::Grey(0.2f));
    for (const float night : {0, 1}) {
        sky->SetFloat("_Night", night);
        house.SetEnabled(false);
        EXPECT_GT(Seen(body).r, Seen(beside).r + 60) << "at night " << night;
        house.SetEnabled(true);
        EXPECT_NEAR(Seen(body).r, Seen(beside).r, 6) << "at night " << night;
    }
}

TEST_F(RenderedPixelsTest, ASkinnedLimbIsDrawnWhereItsBakeIs)
{
    MeshData limb;
    limb.Append(Primitives::Cube()->Data(), Mat4::Compose({0, 1, 0}, {}, {0.5, 2, 0.5}));
    limb.boneWeights.assign(limb.positions.size(), {{1, 0, 0, 0}});
    limb.bindPoses = {Mat4(), Mat4()};
    limb.blendShapes = {{"Reach", std::vector(limb.positions.size(), Vec3::Up)}};

    SceneObject& body = SceneObject::Create("Body");
    body.SetPosition({0, 0, 7});
    auto& skin = body.Add<SkinRenderer>();
    skin.mesh = Mesh::Create("Limb", limb);
    skin.materials = {Material::Create("Limb", Shaders::Unlit, Green)};
    skin.bones = {body, body.CreateChild("Elbow", {}, Quat::Euler(0, 0, -90))};
    skin.blendWeights[0] = 100;

    const Vec3 baked = body.PointToWorld(skin.Bake().ComputeBounds().Center());
    EXPECT_LT(Distance(baked, {2, 0, 7}), 1e-4f);
    EXPECT_EQ(Seen(baked + Vec3::Right * 0.8f), Color32(Green));
    EXPECT_EQ(Seen({0.4, 0, 7}), Color32(Color::Black));
    EXPECT_EQ(Seen({0, 1, 7}), Color32(Color::Black));
}

TEST_F(RenderedPixelsTest, AFigureInASingleDrawKeepsTheColourOfEachSlot)
{
    MeshData figure;
    figure.submeshes.resize(3);
    for (const size_t slot : {0, 2}) {
        const auto first = uint32_t(figure.positions.size());
        for (const Vec2 corner : {Vec2{-1, -1}, Vec2{0, 1}, Vec2{1, -1}})
            figure.positions.push_back({corner.x + 2.0f * slot - 2, corner.y, 7});
        figure.submeshes[slot] = {first, first + 1, first + 2};
    }
    figure.boneWeights.resize(figure.positions.size());
    figure.bindPoses = {Mat4()};

    auto& skin = SceneObject::Create("Body").Add<SkinRenderer>();
    skin.mesh = Mesh::Create("Figure", figure);
    skin.materials.assign(3, Material::Create("Cloth", Shaders::Unlit, Green));
    skin.SlotProperties(2).SetColor("_Color", Red);
    Graphics::Capture();
    const int drawsBySlot = Graphics::LastFrame().drawCalls;

    skin.singleDraw = true;
    EXPECT_EQ(Seen({-2, 0, 7}), Color32(Green));
    EXPECT_EQ(Seen({2, 0, 7}), Color32(Red));
    EXPECT_EQ(Graphics::LastFrame().drawCalls, drawsBySlot - 1);
}

TEST_F(RenderedPixelsTest, OnlyNightDarkensANightTint)
{
    AddBox({0, 0, 5}, Vec3::One, Color::White).MainMaterial()->SetColor("_NightTint", Blue);
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Color::White));
    ShaderGlobals().SetFloat("_ZolvanNight", 1);
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Blue));
}

TEST_F(RenderedPixelsTest, BlossomIsGoneInWinter)
{
    AddBox({0, 0, 5}, Vec3::One, Red).MainMaterial()->SetFloat("_Blossom", 1);
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Red));
    ShaderGlobals().SetFloat("_ZolvanWinter", 1);
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Color::Black));
}

TEST_F(RenderedPixelsTest, LinesAndTextShowAndHideBehindWalls)
{
    auto& line = SceneObject::Create("Line").Add<LineRenderer>();
    line.materials = {Material::Create("Line", Shaders::Effects, Green)};
    line.points = {{-2, -2, 5}, {2, -2, 5}};
    line.startWidth = line.endWidth = 0.5f;
    auto& sign = SceneObject::Create("Sign").Add<WorldText>();
    sign.Object().SetPosition({0, 0, 5});
    sign.text = "I";
    sign.color = Red;
    sign.SetEmSize(4);

    EXPECT_EQ(Seen({0, -2, 5}), Color32(Green));
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Red));
    AddBox({0, 0, 3}, {5, 5, 0.1}, Blue);
    EXPECT_EQ(Seen({0, -2, 5}), Color32(Blue));
    EXPECT_EQ(Seen({0, 0, 5}), Color32(Blue));
}

TEST_F(RenderedPixelsTest, SmallLettersBlurInsteadOfCrawling)
{
    auto& sign = SceneObject::Create("Sign").Add<WorldText>();
    sign.text = "ШИНОМОНТАЖ";
    sign.SetEmSize(0.4f);
    std::vector<uint8_t> last;
    int brightest = 0;
    int change = 0;
    for (int step = 0; step < 8; ++step) {
        sign.Object().SetPosition({0.02f * step, 0, 10});
        const std::vector<uint8_t> now = Graphics::Capture().bytes;
        for (size_t i = 0; i < now.size(); i += 4) {
            brightest = std::max<int>(brightest, now[i]);
            change = std::max(change, last.empty() ? 0 : std::abs(now[i] - last[i]));
        }
        last = now;
    }
    EXPECT_GT(brightest, 60);
    EXPECT_LT(change, 60) << "a step of a fifth of a pixel";
}

TEST_F(RenderedPixelsTest, ASecondCameraDrawsIntoAClippedPartOfTheInterface)
{
    auto& second = SceneObject::Create("Portrait").Add<Camera>();
    second.target = Texture::CreateTarget("Portrait", 32, 32, 2);
    second.Object().SetRotation(Quat::FromYaw(180));
    AddBox({0, 0, -2}, {9, 9, 1}, Red);

    OverlayMesh& overlay = Overlay::Edit();
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
        overlay.vertices.push_back({corner * Side, corner, {}, OverlayFill::Textured});
    overlay.indices = {0, 1, 2, 0, 2, 3};
    overlay.batches = {{0, 6, second.target, Rect{0, 0, 40, 20}}};

    const Bitmap picture = Graphics::Capture();
    EXPECT_EQ(picture.At(39, 19), Color32(Red));
    EXPECT_EQ(picture.At(40, 19), Color32(Color::Black));
    EXPECT_EQ(picture.At(39, 20), Color32(Color::Black));
}

TEST_F(RenderedPixelsTest, MultisamplingTheOutlineAndTheMipLimitEachChangeThePicture)
{
    const auto checks = [](float u, float v) { return Color::Grey((int(u * 8) + int(v * 8)) % 2); };
    MeshRenderer& box = AddBox({0, 0, 4}, Vec3::One * 2, Color::White);
    box.Object().SetRotation(Quat::Euler(20, 30, 10));
    box.MainMaterial()->SetMainTexture(Texture::Create("Checks", Bitmap::Painted(8, 8, checks)));
    std::vector<uint8_t> last = Graphics::Capture().bytes;
    const auto changed = [&] {
        const std::vector<uint8_t> now = Graphics::Capture().bytes;
        return std::exchange(last, now) != now;
    };

    EXPECT_FALSE(changed());
    RenderQuality::Current().antialiasing = 0;
    EXPECT_TRUE(changed());
    RenderQuality::Current().textureMipLimit = 1;
    EXPECT_TRUE(changed());
    camera.depthAndNormals = true;
    camera.postEffect = Material::Create("Outline", Shaders::ComicOutline);
    EXPECT_TRUE(changed());
}

TEST_F(RenderedPixelsTest, CloudsDriftWithoutAJumpForWeeks)
{
    camera.clear = CameraClear::Sky;
    camera.Object().SetRotation(Quat::Euler(-40, 0, 0));
    const auto skyAfter = [](double seconds) {
        Clock::SetScale(float(4 * seconds));
        Clock::Advance(0.25);
        Clock::BeginFrame();
        return Graphics::Capture();
    };
    const auto change = [](const Bitmap& a, const Bitmap& b) {
        int sum = 0;
        for (size_t i = 0; i < a.bytes.size(); ++i)
            sum += std::abs(a.bytes[i] - b.bytes[i]);
        return sum / float(a.bytes.size());
    };
    const Bitmap early = skyAfter(7199.9);
    EXPECT_LT(change(early, skyAfter(0.2)), 1);
    const Bitmap late = skyAfter(30 * 86400);
    EXPECT_GT(change(early, late), 5);
    EXPECT_LT(change(late, skyAfter(0.5)), 1);
}

} // namespace

} // namespace Zolvan
