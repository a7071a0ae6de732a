/*
 * Finds the shortest walk between two points over a small fixed graph of pavements. Project snaps
 * both ends to their nearest edges, Graph joins the snapped points to the ends of those edges, and
 * StepsToGoal searches outwards from the goal. TryBuild then follows the steps from the start and
 * writes the route. TryFollow first snaps with a much wider reach, for someone who has strayed
 * from the pavements.
 */
#include "hud/map/StarterWalkRoute.h"

#include <algorithm>
#include <array>

namespace Zolvan::StarterWalkRoute {
namespace {

constexpr Vec3 P(float x, float z)
{
    return {x, WalkingHeight, z};
}

// Edges refer to these nodes by index, so inserting or reordering one means renumbering them.
constexpr Vec3 Nodes[] = {P(-7, -40),  P(-7, -97),  P(-7, -255),     P(-7, -365),     P(-7, -420),
                          P(7, -40),   P(7, -97),   P(-47.5f, -255), P(-47.5f, -365), P(-7, -209),
                          P(-5, -210), P(-5, -214), P(-7, -216)};

struct Edge {
    int from;
    int to;
    bool besideSpawn = false;
};

struct Projection {
    int edge; ///< -1 when no pavement is within reach; `point` is then the one given.
    Vec3 point;
};

/// On equal distance a point snaps to the earlier edge.
constexpr Edge Edges[] = {{0, 1, true}, {1, 9}, {9, 10},      {10, 11}, {11, 12}, {12, 2},
                          {2, 3},       {3, 4}, {5, 6, true}, {6, 1},   {2, 7},   {3, 8}};

constexpr float Reach = 1.3f;
/// Players appear between and beside the first two pavements, and get a route from there.
constexpr float SpawnReach = 5;
/// Whoever walks to a goal is led from here: from the quarter's outermost streets, too.
constexpr float FollowReach = 100;
constexpr float HeightTolerance = 1.5f;
constexpr float SamePoint = 0.1f;

// The two snapped ends join the graph behind its own nodes.
constexpr int Start = std::size(Nodes);
constexpr int Goal = Start + 1;
constexpr int PointCount = Goal + 1;

bool InSpawnArea(Vec3 point)
{
    return point.x >= -12 && point.x <= 10 && point.z >= -85 && point.z <= -45;
}

/// The closest point of the pavements that are within reach.
Projection Project(Vec3 point, float reach = Reach)
{
    Projection best{-1, point};
    float bestDistance = Math::Infinity;
    for (const Edge& edge : Edges) {
        const Vec3 closest = ClosestOnSegment(point, Nodes[edge.from], Nodes[edge.to]);
        const float distance = Distance(point, closest);
        const bool fromSpawn = edge.besideSpawn && InSpawnArea(point);
        // In the spawn area (-3, -60) lies 4 metres from the first pavement and still snaps to it,
        // though the usual reach is 1.3. The maximum keeps a wider reach given by the caller.
        if (distance <= (fromSpawn ? std::max(reach, SpawnReach) : reach) &&
            distance < bestDistance) {
            best = {int(&edge - Edges), closest};
            bestDistance = distance;
        }
    }
    return best;
}

class Graph {
public:
    // Both projections must have found an edge: -1 would read outside Edges. TryBuild checks this
    // first.
    Graph(const Projection& start, const Projection& goal)
    {
        std::ranges::copy(Nodes, points.begin());
        points[Start] = start.point;
        points[Goal] = goal.point;
        for (const Edge& edge : Edges)
            Link(edge.from, edge.to);
        for (const auto& [end, edge] : {std::pair(Start, start.edge), std::pair(Goal, goal.edge)}) {
            Link(end, Edges[edge].from);
            Link(end, Edges[edge].to);
        }
        // On a shared edge the direct link avoids a detour over a node. From z = -60 to z = -80 on
        // the first edge it is 20 metres, but 37 + 17 = 54 by way of the node at -97.
        if (start.edge == goal.edge)
            Link(Start, Goal);
    }

    Vec3 Point(int index) const { return points[index]; }

    /// For each point, the next one on its shortest way to the goal; -1 where there is none.
    std::array<int, PointCount> StepsToGoal() const
    {
        // This is Dijkstra's algorithm, run from the goal, so that a point's entry is its next
        // step forward and the route needs no reversing.
        std::array<int, PointCount> next;
        std::array<float, PointCount> metres;
        std::array<bool, PointCount> settled{};
        next.fill(-1);
        metres.fill(Math::Infinity);
        metres[Goal] = 0;
        for (int round = 0; round < PointCount; ++round) {
            int nearest = -1;
            for (int point = 0; point < PointCount; ++point)
                if (!settled[point] && (nearest < 0 || metres[point] < metres[nearest]))
                    nearest = point;
            settled[nearest] = true;
            for (int point = 0; point < PointCount; ++point) {
                // For a point that can't be reached this stays infinite and is never less than
                // what is stored, so its next step remains -1.
                const float through = metres[nearest] + Distance(points[nearest], points[point]);
                if (linked[nearest][point] && through < metres[point]) {
                    metres[point] = through;
                    next[point] = nearest;
                }
            }
        }
        return next;
    }

private:
    void Link(int a, int b) { linked[a][b] = linked[b][a] = true; }

    std::array<Vec3, PointCount> points;
    std::array<std::array<bool, PointCount>, PointCount> linked{};
};

} // namespace

bool TryBuild(Vec3 from, Vec3 to, std::vector<Vec3>& route)
{
    // Cleared first, so that a failed attempt leaves an empty route and not the previous one.
    route.clear();
    if (std::abs(from.y - WalkingHeight) > HeightTolerance ||
        std::abs(to.y - WalkingHeight) > HeightTolerance)
        return false;
    // With the heights checked, both ends are laid flat, so that reach and length are measured on
    // the level alone.
    from.y = to.y = WalkingHeight;
    const Projection start = Project(from);
    const Projection goal = Project(to);
    if (start.edge < 0 || goal.edge < 0)
        return false;

    const Graph graph(start, goal);
    const auto next = graph.StepsToGoal();
    if (next[Start] < 0)
        return false;

    const auto walkTo = [&route](Vec3 point) {
        // Ends that already lie on a pavement coincide with their snapped points and are not added
        // twice.
        if (route.empty() || Distance(route.back(), point) > SamePoint)
            route.push_back(point);
    };
    walkTo(from);
    // The goal has no next step, and its -1 ends the walk.
    for (int point = Start; point >= 0; point = next[point])
        walkTo(graph.Point(point));
    walkTo(to);
    return true;
}

float Length(std::span<const Vec3> route)
{
    float metres = 0;
    for (size_t index = 1; index < route.size(); ++index)
        metres += Distance(route[index - 1], route[index]);
    return metres;
}

bool TryFollow(Vec3 from, Vec3 to, std::vector<Vec3>& route)
{
    const Vec3 at = from.WithY(WalkingHeight);
    // The snapped point gets its original height back, because TryBuild has to judge that height;
    // at WalkingHeight its check would let any floor pass.
    if (!TryBuild(Project(at, FollowReach).point.WithY(from.y), to, route))
        return false;
    // TryBuild's route starts at the snapped point, so the walker's own place goes in front of it.
    route.insert(route.begin(), at);
    return true;
}

} // namespace Zolvan::StarterWalkRoute
