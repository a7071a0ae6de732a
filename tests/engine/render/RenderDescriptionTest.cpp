#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEmitter.h"
#include "engine/render/Primitives.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/VisibleSet.h"
#include "engine/render/WorldText.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

/// What is drawn can be described, culled and inspected without a graphics device.
class RenderDescriptionTest : public EngineTest {
protected:
    ~RenderDescriptionTest() override { RenderQuality::Current() = {}; }

    MeshRenderer& AddCube(Vec3 position)
    {
        SceneObject& object = SceneObject::Create("Cube");
        object.SetPosition(position);
        return MeshRenderer::AddTo(object, Primitives::Cube(), {});
    }

    void Cull()
    {
        Step(2);
        VisibleSet().Gather(CameraView(camera), [](const std::shared_ptr<Mesh>&) { return false; });
    }

    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
};

TEST_F(RenderDescriptionTest, OnlyWhatIsInViewAndSwitchedOnWasVisible)
{
    camera.farClip = 100;
    camera.layerMask = ~2u;
    MeshRenderer& ahead = AddCube({0, 0, 10});
    std::vector<MeshRenderer*> hidden = {&AddCube({0, 0, -10}), &AddCube({30, 0, 10}),
                                         &AddCube({0, 0, 102})};
    hidden.emplace_back(&AddCube({0, 0, 10}))->forceOff = true;
    hidden.emplace_back(&AddCube({0, 0, 10}))->SetEnabled(false);
    hidden.emplace_back(&AddCube({0, 0, 10}))->Object().SetLayer(1);

    Cull();
    EXPECT_TRUE(ahead.WasVisible());
    for (const MeshRenderer* renderer : hidden)
        EXPECT_FALSE(renderer->WasVisible()) << renderer->Serial();

    camera.Object().SetRotation(Quat::FromYaw(180));
    Cull();
    EXPECT_FALSE(ahead.WasVisible());
    EXPECT_TRUE(hidden[0]->WasVisible());
}

TEST_F(RenderDescriptionTest, DetailFollowsDistanceBiasAndForcing)
{
    MeshRenderer& fine = AddCube({});
    MeshRenderer& coarse = AddCube({});
    auto& group = fine.Object().Add<DetailGroup>();
    group.SetLevels({{0.1f, {fine}}, {0.01f, {coarse}}});
    const auto shownFrom = [&](float distance) {
        camera.Object().SetPosition({0, 0, -distance});
        Cull();
        return std::pair(fine.WasVisible(), coarse.WasVisible());
    };

    EXPECT_EQ(shownFrom(8), std::pair(true, false));
    EXPECT_EQ(shownFrom(10), std::pair(false, true));
    EXPECT_EQ(shownFrom(100), std::pair(false, false));
    group.coarserShadows = true;
    EXPECT_EQ(shownFrom(8), std::pair(true, false));
    VisibleSet visible;
    visible.Gather(CameraView(camera), [](const auto&) { return true; });
    ASSERT_EQ(visible.Entries().size(), 2u);
    for (const VisibleSet::Entry& entry : visible.Entries())
        EXPECT_EQ(entry.castsShadow, entry.renderer == &coarse);
    RenderQuality::Current().detailBias = 1.65f;
    EXPECT_EQ(shownFrom(10), std::pair(true, false));
    group.ForceLevel(1);
    EXPECT_EQ(shownFrom(2), std::pair(false, true));
}

TEST_F(RenderDescriptionTest, ARecipeWithKnownBoundsRunsOnlyWhenItsDataIsRead)
{
    int runs = 0;
    MeshRenderer& renderer = AddCube({0, 0, 10});
    renderer.mesh = Mesh::FromRecipe("Lazy", Bounds::Around({}, Vec3::One), [&] {
        ++runs;
        return Primitives::Cube()->Data();
    });

    Cull();
    EXPECT_TRUE(renderer.WasVisible());
    EXPECT_EQ(runs, 0);
    EXPECT_EQ(renderer.mesh->VertexCount(), 24u);
    EXPECT_EQ(renderer.mesh->TriangleCount(), 12u);
    EXPECT_EQ(runs, 1);
}

TEST_F(RenderDescriptionTest, FacesStayOutwardThroughMirroring)
{
    for (const auto& shape : {Primitives::Cube(), Primitives::Sphere(), Primitives::Cylinder()}) {
        MeshData mesh;
        mesh.Append(shape->Data(), Mat4::Compose({}, {}, {-2, 1, 1}));
        const std::vector<uint32_t>& indices = mesh.submeshes.at(0);
        ASSERT_FALSE(indices.empty());
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vec3 corner = mesh.positions.at(indices[i]);
            const Vec3 facing = Cross(mesh.positions[indices[i + 1]] - corner,
                                      mesh.positions[indices[i + 2]] - corner);
            EXPECT_GT(Dot(facing, corner), -1e-5f) << shape->Name();
            EXPECT_GT(Dot(mesh.normals[indices[i]], corner), 0) << shape->Name();
        }
    }
}

TEST_F(RenderDescriptionTest, AViewportRayPassesThroughThePointItCameFrom)
{
    camera.Object().SetPose({100, 5, -40}, Quat::Euler(20, 70, 0));
    const Vec3 point{110, 3, -33};
    const Vec3 onScreen = camera.WorldToViewport(point);
    const Ray ray = camera.ViewportRay(onScreen.XY());
    EXPECT_LT(onScreen.x, 0.5f);
    EXPECT_LT(Distance(ray.At(Distance(ray.origin, point)), point), 1e-3f);
}

TEST_F(RenderDescriptionTest, ParticlesKeepTheirRateAndLimitAndDieOut)
{
    auto& emitter = SceneObject::Create("Sparks").Add<ParticleEmitter>();
    emitter.rate = 100;
    emitter.burst = 5;
    emitter.maximumParticles = 70;
    emitter.loop = false;
    RunFor(0.5);
    EXPECT_NEAR(emitter.Particles().size(), 55, 3);
    RunFor(0.4);
    EXPECT_EQ(emitter.Particles().size(), 70u);
    RunFor(1.3);
    EXPECT_FALSE(emitter.Playing());
}

TEST_F(RenderDescriptionTest, TextIsMeasuredAroundItsPivot)
{
    auto& sign = SceneObject::Create("Sign").Add<WorldText>();
    sign.text = "Казань";
    sign.SetEmSize(1);
    sign.pivot = {0, 0};
    EXPECT_EQ(sign.WorldBounds().min, Vec3::Zero);
    EXPECT_NEAR(sign.WorldBounds().max.x, 3.3f, 0.6f);
}

TEST_F(RenderDescriptionTest, APictureWithoutADeviceIsHarmless)
{
    Graphics::SavePicture("never.png");
    EXPECT_FALSE(Graphics::PicturesPending());
}

} // namespace

} // namespace Zolvan
