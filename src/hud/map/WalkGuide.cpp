#include "hud/map/WalkGuide.h"

#include "engine/physics/Physics.h"
#include "game/shared/Reach.h"
#include "hud/map/StarterWalkRoute.h"

#include <queue>
#include <set>

namespace Zolvan {
namespace {

/// Between the points that are tried. They stay where they are as one walks, and so does `ahead`.
constexpr float Step = 5;
constexpr float ReachedMetres = 0.8f;
/// Whoever stands still sees nothing new.
constexpr float Stride = 0.1f;
constexpr float SameWayDegrees = 20;
/// How many looks in a row may find another way before the walker is sent there.
constexpr int MostDoubts = 2;
/// Enough to find the way round any house.
constexpr size_t MostPlaces = 300;

/// In a straight line, without having to aim well.
bool CanWalk(Vec3 from, Vec3 to)
{
    constexpr float Knee = 0.2f;
    constexpr float Elbowroom = 0.5f;
    const Vec3 way = to - from;
    // The sphere does not see a wall that one leans against, as it starts in it.
    return !Physics::Raycast(from + Vec3::Up * Knee, way, way.Length(), Reach::WallsAndVehicles) &&
           !Physics::SphereCast(from + Vec3::Up * (Knee + Elbowroom), Elbowroom, way, way.Length(),
                                Reach::WallsAndVehicles);
}

struct Place {
    float metres; ///< The length of a way through here, if it is straight from here on.
    float walked;
    Vec3 point;
    Vec3 turn; ///< The last place on the way here that can be walked to straight from its start.

    bool operator<(const Place& other) const { return metres > other.metres; }
};

/// Where to turn first on the shortest way to a pavement, as from behind a house or a tub.
Vec3 FirstTurn(Vec3 from, Vec3 to, Vec3 otherwise)
{
    std::priority_queue<Place> open;
    std::set<std::pair<float, float>> visited;
    std::vector<Vec3> route;
    open.push({0, 0, from, from});
    while (!open.empty() && visited.size() < MostPlaces) {
        const Place place = open.top();
        open.pop();
        if (!visited.emplace(place.point.x, place.point.z).second)
            continue;
        if (StarterWalkRoute::TryFollow(place.point, to, route) && CanWalk(place.point, route[1]))
            return CanWalk(from, route[1]) ? route[1] : place.turn;
        const Vec2 cell{Math::Round(place.point.x / Step), Math::Round(place.point.z / Step)};
        for (int side = 0; side < 9; ++side) {
            const Vec2 beside = cell + Vec2(side % 3 - 1, side / 3 - 1);
            const Vec3 point = Vec3::FromXZ(beside * Step, from.y);
            if (visited.contains({point.x, point.z}) || !CanWalk(place.point, point) ||
                !StarterWalkRoute::TryFollow(point, to, route))
                continue;
            const float walked = place.walked + Distance(place.point, point);
            open.push({walked + StarterWalkRoute::Length(route), walked, point,
                       CanWalk(from, point) ? point : place.turn});
        }
    }
    return otherwise;
}

} // namespace

bool WalkGuide::IsDue(Vec3 from, Vec3 to) const
{
    return goal != to || (HasReached(from) && FlatDistance(route[0], from) > Stride);
}

bool WalkGuide::HasReached(Vec3 from) const
{
    return FlatDistance(ahead, from) < ReachedMetres;
}

void WalkGuide::Look(Vec3 from, Vec3 to)
{
    const bool anew = goal != to || HasReached(from);
    goal.reset();
    if (!StarterWalkRoute::TryFollow(from, to, route))
        return;
    goal = to;
    const Vec3 found = FindAhead();
    // A view between two trees opens and closes again as one walks by.
    const bool sameWay = Angle(found - route[0], ahead - route[0]) < SameWayDegrees;
    if (anew || sameWay || ++doubts > MostDoubts) {
        ahead = found;
        doubts = 0;
    }
}

Vec3 WalkGuide::FindAhead() const
{
    for (size_t leg = route.size() - 1; leg > 1; --leg) {
        const float metres = Distance(route[leg], route[leg - 1]);
        for (float back = 0; back < metres; back += Step) {
            const Vec3 point = MoveTowards(route[leg], route[leg - 1], back);
            if (CanWalk(route[0], point))
                return point;
        }
    }
    return FirstTurn(route[0], route.back(), route[1]);
}

} // namespace Zolvan
