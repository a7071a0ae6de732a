/*
 * Exercises casts, overlaps and trigger events of the physics world with boxes, spheres, capsules
 * and a mesh. Colliders are placed at known spots, so expected distances follow from their sizes.
 * Several tests move, relayer or destroy colliders and query again without a frame in between, as
 * queries have to see such changes at once. The last two run frames instead, because triggers
 * report through events.
 */
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "support/EngineTest.h"
#include "support/Obstacles.h"

namespace Zolvan {
namespace {

using QueryTest = EngineTest;

TEST_F(QueryTest, CastsMeetEveryKindOfShapeNearestFirst)
{
    AddTiles({0, 0, 12}, 4, Quat::Euler(90, 0, 0)).Object().SetLocalScale({2, 2, 2});
    AddBox({0, 0, 3}, Vec3::One);
    SceneObject::Create("Ball").Add<SphereCollider>().SetCenter({0, 0, 6});
    SceneObject::Create("Pill").Add<CapsuleCollider>().SetCenter({0, 0, 9});

    std::vector<CastHit> hits;
    // The front faces lie at 3 - 0.5, 6 - 0.5, 9 - 0.5 and 12. A cast shape touches them earlier
    // by its own reach: the sphere of radius 0.25 meets the first at 2.25.
    const auto expectFaces = [&](float reach) {
        const float faces[] = {2.5f, 5.5f, 8.5f, 12};
        ASSERT_EQ(hits.size(), std::size(faces));
        for (size_t index = 0; index < hits.size(); ++index) {
            EXPECT_NEAR(hits[index].distance, faces[index] - reach, 1e-3);
            EXPECT_NEAR(hits[index].normal.z, -1, 1e-3);
        }
    };
    // The direction has length 5, yet the distances must come out in world units.
    Physics::RaycastAll({}, {0, 0, 5}, Math::Infinity, hits, AllLayers);
    expectFaces(0);
    Physics::SphereCastAll({}, 0.25f, Vec3::Forward, 20, hits, AllLayers);
    expectFaces(0.25f);
    Physics::BoxCastAll({}, {0.1f, 0.1f, 0.4f}, {}, Vec3::Forward, 20, hits, AllLayers);
    expectFaces(0.4f);
    EXPECT_EQ(Physics::BoxCast({}, Vec3::One, {}, Vec3::Forward, 20, AllLayers).value().collider,
              hits.front().collider);

    EXPECT_TRUE(Physics::Linecast({3.5f, 0, 0}, {3.5f, 0, 13}, AllLayers)) << "the mesh is scaled";
    // Ends at 2.4, just short of the box's face at 2.5.
    EXPECT_FALSE(Physics::Linecast({}, {0, 0, 2.4f}, AllLayers));
    // A ray without a direction hits nothing.
    EXPECT_FALSE(Physics::Raycast({}, {}, 20, AllLayers));
}

TEST_F(QueryTest, EachOfManyCollidersIsFoundOnItsLayerAfterOthersHaveMovedOrGone)
{
    constexpr int Row = 20;
    std::vector<Ref<Collider>> boxes;
    // The boxes are at most 3 wide and stand 4 apart, so none overlaps its neighbor.
    for (int i = 0; i < Row * Row; ++i)
        boxes.emplace_back(AddBox(Vec3(i % Row, 0, i / Row) * 4, {1 + i % 3, 1, 1}));
    // Brings the boxes into the physics world first, so the loop below changes known colliders
    // rather than new ones.
    Physics::Sync();
    // Of every four boxes one is moved, one changes its layer, one is destroyed and the last stays
    // as it was.
    for (size_t i = 0; i + 2 < boxes.size(); i += 4) {
        boxes[i]->Object().SetPosition(boxes[i]->Position() + Vec3{i, 10, 0});
        boxes[i + 1]->Object().SetLayer(LayerCount - 1);
        boxes[i + 2]->Object().DestroyNow();
    }

    // The Refs of destroyed boxes compare equal to null.
    std::erase(boxes, nullptr);
    std::vector<Ref<Collider>> found;
    for (const Ref<Collider>& box : boxes) {
        const LayerMask own = LayerBit(box->Object().Layer());
        Physics::OverlapSphere(box->Position(), 0.1f, found, own);
        EXPECT_EQ(std::ranges::count(found, box), 1);
        EXPECT_FALSE(Physics::AnyInSphere(box->Position(), 0.1f, ~own));
    }
}

TEST_F(QueryTest, ACastIgnoresWhatItStartsIn)
{
    AddBox({}, Vec3::One);
    SceneObject::Create("Pill").Add<CapsuleCollider>().SetCenter({0, 0, 0.3f});
    const Collider& beyond = AddBox({0, 0, 4}, Vec3::One);
    EXPECT_EQ(Physics::Raycast({}, Vec3::Forward, 9, AllLayers)->collider, &beyond);
    // The sphere's center lies outside both shapes, but its front reaches z = -0.1, past the box's
    // face at -0.5 and the pill's at -0.2. It starts in both of them and has to pass through.
    EXPECT_EQ(Physics::SphereCast({0, 0, -0.6f}, 0.5f, Vec3::Forward, 9, AllLayers)->collider,
              &beyond);
}

TEST_F(QueryTest, QueriesFollowMasksTriggersAndChangesOfTheSameFrame)
{
    BoxCollider& box = AddBox({}, Vec3::One);
    const auto seenAt = [](Vec3 point, Triggers triggers = Triggers::Ignore) {
        return Physics::AnyInSphere(point, 0.1f, LayerBit(ObstacleLayer), triggers);
    };
    EXPECT_TRUE(seenAt({}));

    SceneObject& carrier = SceneObject::Create("Carrier");
    // From here on the box is moved only through its parent, which the queries must notice too.
    box.Object().SetParent(carrier);
    carrier.SetPosition({5, 0, 0});
    EXPECT_FALSE(seenAt({}));
    // The capsule's lower end is at 0.7 - 0.3 = 0.4, below the box's top at 0.5.
    EXPECT_TRUE(Physics::AnyInCapsule({5, 0.7f, 0}, {5, 2, 0}, 0.3f, AllLayers));
    // The box ends at x = 5.5 and the query box begins at 5.6. Turned by 45 degrees, its corner
    // reaches 6.1 - 0.71 = 5.39 and the two overlap.
    EXPECT_FALSE(Physics::AnyInBox({6.1f, 0, 0}, Vec3::One / 2, {}, AllLayers));
    EXPECT_TRUE(Physics::AnyInBox({6.1f, 0, 0}, Vec3::One / 2, Quat::FromYaw(45), AllLayers));

    box.SetTrigger(true);
    EXPECT_FALSE(seenAt({5, 0, 0}));
    EXPECT_TRUE(seenAt({5, 0, 0}, Triggers::Include));
    box.Object().SetLayer(0);
    EXPECT_FALSE(seenAt({5, 0, 0}, Triggers::Include));
    carrier.DestroyNow();
    EXPECT_FALSE(Physics::AnyInSphere({}, 100, AllLayers, Triggers::Include));
}

TEST_F(QueryTest, ATriggerReportsAColliderThatIsOnlyPlaced)
{
    BoxCollider& zone = AddBox({}, Vec3::One * 2);
    zone.SetTrigger(true);
    std::string story;
    zone.Entered.Subscribe(*this, [&](Collider&) { story += "in "; });
    zone.Exited.Subscribe(*this, [&](Collider& other) {
        story += "out";
        // Both colliders are destroyed from inside the event that concerns them, which the physics
        // step has to survive.
        other.Object().DestroyNow();
        zone.Object().DestroyNow();
    });

    auto& visitor = SceneObject::Create("Visitor").Add<CapsuleCollider>();
    visitor.SetTrigger(true);
    // The zone spans -1 to 1, so the visitor is outside at 5, overlaps at 1 and at 0, and leaves
    // with the last step. Staying inside must not report a second entry.
    for (const float x : {5.0f, 1.0f, 0.0f, 5.0f}) {
        visitor.Object().SetPosition({x, 0, 0});
        RunFor(0.1);
    }
    EXPECT_EQ(story, "in out");
}

TEST_F(QueryTest, TheLayerMatrixAndIgnoredPairsHoldBothWaysAndReadBack)
{
    constexpr int GhostLayer = 30;
    BoxCollider& zone = AddBox({}, Vec3::One * 2);
    zone.SetTrigger(true);
    int entries = 0;
    zone.Entered.Subscribe(*this, [&](Collider&) { ++entries; });
    BoxCollider& ignored = AddBox({}, Vec3::One);
    AddBox({}, Vec3::One).Object().SetLayer(GhostLayer);

    Physics::SetPairIgnored(ignored, zone, true);
    // Two boxes overlap the zone, one kept out by its pair and the other by its layer, so no entry
    // is counted yet.
    Physics::SetLayersCollide(GhostLayer, ObstacleLayer, false);
    RunFor(0.1);
    EXPECT_EQ(entries, 0);
    EXPECT_TRUE(Physics::PairIgnored(zone, ignored));
    EXPECT_FALSE(Physics::LayersCollide(ObstacleLayer, GhostLayer));

    // The arguments are swapped compared with the calls above, since both settings have to work in
    // either order. Nothing moves, yet both boxes now enter.
    Physics::SetPairIgnored(zone, ignored, false);
    Physics::SetLayersCollide(ObstacleLayer, GhostLayer, true);
    RunFor(0.1);
    EXPECT_EQ(entries, 2);
}

} // namespace
} // namespace Zolvan
