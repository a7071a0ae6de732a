/*
 * Gives the city tests their shared world and measuring tools. Construction registers the content
 * and loads the main scene; chunks are then added on demand round whatever point a check looks at.
 * Casting a ray, standing, walking and sweeping a corridor each make that load themselves, so
 * tests can jump about the map freely. Failures are recorded with the position and, where
 * something is in the way, its name.
 */
#include "CityTest.h"

#include "content/Content.h"
#include "engine/physics/Walker.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

#include <set>

namespace Zolvan {

CityTest::CityTest()
{
    RegisterContent();
    Scenes::LoadNow(CityMap::SceneName);
}

// Only adds chunks and never removes one, so repeated calls near the same place load nothing new,
// and objects found earlier stay loaded. Distances are compared squared, which avoids a root for
// each chunk.
void CityTest::LoadAt(Vec3 point)
{
    const auto manifest = CityManifest();
    const float reach = manifest->safetyDistance;
    for (const WorldChunkDefinition& chunk : manifest->chunks) {
        const bool wanted = chunk.required || chunk.DistanceSquaredTo(point) <= reach * reach;
        if (wanted && !Scenes::Find(chunk.id))
            Scenes::LoadNow(chunk.id);
    }
}

void CityTest::LoadNamedChunks()
{
    for (const CityChunk& chunk : CityChunks()) {
        if (chunk.place && !Scenes::Find(chunk.id))
            Scenes::LoadNow(chunk.id);
    }
}

// Returns an empty name when nothing is hit, which callers compare against to ask for a clear
// line. Only the chunks round the start are loaded, not those further along the ray.
std::string CityTest::FirstHit(Vec3 from, Vec3 direction, float distance)
{
    LoadAt(from);
    const auto hit = Physics::Raycast(from, direction, distance, Environment);
    return hit ? hit->collider->Object().Name() : "";
}

std::string CityTest::Shown(Vec3 point)
{
    return fmt::format("({}, {}, {})", point.x, point.y, point.z);
}

void CityTest::ExpectStand(Vec3 point, const std::string& what)
{
    LoadAt(point);
    const std::optional<Vec3> stand = WorldChunkStreamer::TryStand(point);
    // Leaves this function when there is no room, as the height below can be read only from a
    // found place.
    ASSERT_TRUE(stand) << "no room at " << Shown(point) << " " << what;
    EXPECT_NEAR(stand->y, point.y, 0.5) << Shown(point) << " " << what;
}

void CityTest::ExpectStands(Vec3 origin, std::initializer_list<Vec3> offsets,
                            const std::string& what)
{
    for (const Vec3 offset : offsets)
        ExpectStand(origin + offset, what);
}

void CityTest::ExpectClearLine(Vec3 from, Vec3 to)
{
    // Looks along the line at 1.2 above both ends, so low things such as kerbs do not block it.
    EXPECT_EQ(FirstHit(from + Vec3::Up * 1.2f, (to - from).Normalized(), Distance(from, to)), "")
        << "between " << Shown(from) << " and " << Shown(to);
}

// Walks a body through the goals in order and returns where it ended, so that callers can check
// the height it reached. It steers straight at each goal and does not look for a way round.
Vec3 CityTest::ExpectWalk(Vec3 start, const std::vector<Vec2>& path)
{
    constexpr float Stride = 0.3f;
    constexpr float Elbowroom = 0.95f;
    constexpr float LongestDrop = 1;
    LoadAt(start);
    SceneObject& body = SceneObject::Create("Walker");
    body.SetLayer(Layers::Player);
    body.SetPosition(start + Vec3{0, 0.2, 0});
    Walker& walker = body.Add<Walker>();
    walker.SetCenter({0, 0.9, 0});

    std::vector<Ref<Collider>> near;
    std::set<std::string> brushed;
    for (const Vec2 goal : path) {
        const auto left = [&] { return goal - body.Position().XZ(); };
        // Allows a fifth more strides than the straight way needs, and five besides: for 18 units
        // about 77, where 60 full ones would do. A blocked walker therefore gives up instead of
        // looping forever.
        const int strides = static_cast<int>(1.2f * left().Length() / Stride) + 5;
        for (int stride = 0; stride < strides && left().Length() > 0.1f; ++stride) {
            // 40 strides cover at most 12 units, so the ground is loaded ahead of the walker on
            // long ways.
            if (stride % 40 == 0)
                LoadAt(body.Position());
            walker.Move(Vec3::FromXZ(ClampLength(left(), Stride), -0.15f));

            // A walk may end at a counter or a railing.
            const Vec3 feet = body.Position();
            // The sphere reaches from 0.35 to 2.25 above the feet, which leaves out the ground and
            // low steps.
            Physics::OverlapSphere(feet + Vec3::Up * 1.3f, Elbowroom, near, Environment);
            // Inserting the name last reports each obstacle's name once per walk, not at every
            // stride beside it.
            if (!near.empty() && Distance(feet.XZ(), path.back()) > 1 &&
                brushed.insert(near[0]->Name()).second)
                ADD_FAILURE() << near[0]->Name() << " crowds the way at " << Shown(feet);
        }
        // Looks from 1 above the feet to 1 below them, so a walker that has fallen out of the
        // world is caught even if it is right above its goal.
        const bool grounded =
            FirstHit(body.Position() + Vec3::Up, Vec3::Down, 1 + LongestDrop) != "";
        if (left().Length() > 0.3f || !grounded) {
            ADD_FAILURE() << "stuck at " << Shown(body.Position()) << " on the way to "
                          << Shown(Vec3::FromXZ(goal));
            // The later goals are meant to be reached from this one, so the walk ends at the first
            // failure.
            break;
        }
    }
    const Vec3 end = body.Position();
    body.DestroyNow();
    return end;
}

void CityTest::ExpectCorridor(Vec3 from, Vec3 to, float width)
{
    constexpr float Piece = 10;
    const Vec3 along = (to - from).Normalized();
    const Vec3 side = Cross(Vec3::Up, along) * (width / 2);
    const float length = Distance(from, to);
    std::vector<Ref<Collider>> found;
    // Works in pieces of at most 10 so that chunks are loaded all along. A length of 20.25 gives
    // pieces of 10, 10 and 0.25.
    for (float done = 0; done < length; done += Piece) {
        const float half = std::min(Piece, length - done) / 2;
        const Vec3 middle = from + along * (done + half);
        const Vec3 above = middle + Vec3{0, 0.2, 0};
        LoadAt(middle);
        // Probes the ground at both edges and in the middle of each piece; it may lie from 0.2
        // above the line to 0.25 below it.
        for (const Vec3 point : {above - side, above, above + side})
            ASSERT_TRUE(Physics::Raycast(point, Vec3::Down, 0.45f, Environment))
                << "no ground at " << Shown(point);
        // The box is as wide as the corridor and fills 0.2 to 2.2 above the line, so uneven ground
        // below that does not count as an obstacle.
        Physics::OverlapBox(above + Vec3::Up, {width / 2, 1, half}, Quat::LookRotation(along),
                            found, Environment);
        ASSERT_TRUE(found.empty()) << found[0]->Name() << " at " << Shown(found[0]->Position())
                                   << " is in the way near " << Shown(middle);
    }
}

} // namespace Zolvan
