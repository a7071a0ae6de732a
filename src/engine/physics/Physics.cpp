/*
 * Answers ray, shape and overlap queries and keeps the rules for which layers and pairs collide.
 * Casts run through one helper that searches the world for pieces, tests each and keeps one hit
 * for each collider; the callers then pick the nearest or sort them. Casts and the yes-or-no
 * overlap tests reuse static buffers, so calls must stay on one thread.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/PhysicsWorld.h"

#include <algorithm>
#include <cmath>

namespace Zolvan::Physics {

namespace {

/// Longer than the world is wide: what an endless cast is cut to.
constexpr double LongestCast = 100'000;

struct Path {
    Vec3 origin;
    Vec3 direction;
    float distance;
};

/// The first hit on each collider, in no order. `shape` is null for a ray.
const std::vector<PieceHit>& Cast(const btConvexShape* shape, Quat rotation, const Path& path,
                                  LayerMask mask, Triggers triggers)
{
    // Shared by all casts: the returned reference holds good only until the next one.
    static std::vector<PieceHit> hits;
    hits.clear();
    const btTransform start = ToBullet(path.origin, rotation);
    const btVector3& origin = start.getOrigin();
    // A zero direction turns into NaN here and is rejected by the check below.
    const btVector3 direction = ToBullet(path.direction) / ToBullet(path.direction).length();
    // Written as a negation so that a NaN distance fails too.
    if (!(path.distance > 0) || !std::isfinite(direction.length2() + origin.length2()))
        return hits;

    // Cuts an infinite distance, which would make the search region infinite.
    const double length = std::min<double>(path.distance, LongestCast);
    const auto test = [&](const ConvexPiece& piece) {
        if (!shape)
            return CastRay(piece, origin, direction, length);
        const auto hit = ConvexProbe{*shape, start}.Sweep(piece, direction, length, 0);
        // A sweep that begins inside a piece reports zero travel and a negative contact distance,
        // and is dropped. Mere touching at the start, with distance 0, still counts.
        return hit && hit->travel == 0 && hit->contact.distance < 0 ? std::nullopt : hit;
    };
    const SweptBox region = shape ? RegionOf({*shape, start}, direction * length)
                                  : SweptBox{origin, origin + direction * length, {0, 0, 0}};
    for (const ConvexPiece& piece : PhysicsWorld::Get().Search(region, mask, triggers)) {
        const auto hit = test(piece);
        if (!hit)
            continue;
        // A collider can consist of many pieces. Only the last hit is compared, so this relies on
        // the search returning the pieces of one collider next to each other. Pieces of one mesh
        // hit at 4 and then at 2.5 leave a single hit at 2.5.
        if (hits.empty() || hits.back().collider != piece.collider)
            hits.push_back({piece.collider, *hit});
        else if (hit->travel < hits.back().hit.travel)
            hits.back().hit = *hit;
    }
    return hits;
}

std::optional<CastHit> Nearest(const std::vector<PieceHit>& hits)
{
    if (hits.empty())
        return std::nullopt;
    return std::ranges::min(hits, {}, [](const PieceHit& hit) { return hit.hit.travel; })
        .ToCastHit();
}

void ListNearestFirst(const std::vector<PieceHit>& hits, std::vector<CastHit>& list)
{
    list.clear();
    for (const PieceHit& hit : hits)
        list.push_back(hit.ToCastHit());
    std::ranges::sort(list, {}, &CastHit::distance);
}

btBoxShape SharpBox(Vec3 halfSize)
{
    // Negative half sizes count as positive. Setting the margin afterwards keeps the box's outer
    // size, as Bullet takes the difference from its inner core.
    btBoxShape box(ToBullet(halfSize).absolute());
    box.setMargin(BoxEdgeRadius);
    return box;
}

void Overlap(const btConvexShape& shape, const btTransform& placement,
             std::vector<Ref<Collider>>& found, LayerMask mask, Triggers triggers)
{
    found.clear();
    // A position with NaN or infinity finds nothing, but the caller's old results are gone
    // already.
    if (std::isfinite(placement.getOrigin().length2()))
        PhysicsWorld::Get().Overlap({shape, placement}, mask, triggers, found);
}

// The list behind the yes-or-no tests. It keeps its capacity, so repeated tests rarely allocate.
std::vector<Ref<Collider>>& Scratch()
{
    static std::vector<Ref<Collider>> found;
    return found;
}

} // namespace

std::optional<CastHit> Raycast(Vec3 origin, Vec3 direction, float distance, LayerMask mask,
                               Triggers triggers)
{
    return Nearest(Cast(nullptr, {}, {origin, direction, distance}, mask, triggers));
}

std::optional<CastHit> Linecast(Vec3 from, Vec3 to, LayerMask mask, Triggers triggers)
{
    // Equal end points give a length of 0, which the cast answers with no hit.
    return Raycast(from, to - from, float(ToBullet(to - from).length()), mask, triggers);
}

std::optional<CastHit> SphereCast(Vec3 origin, float radius, Vec3 direction, float distance,
                                  LayerMask mask, Triggers triggers)
{
    const btSphereShape sphere(radius);
    return Nearest(Cast(&sphere, {}, {origin, direction, distance}, mask, triggers));
}

std::optional<CastHit> BoxCast(Vec3 center, Vec3 halfSize, Quat rotation, Vec3 direction,
                               float distance, LayerMask mask, Triggers triggers)
{
    const btBoxShape box = SharpBox(halfSize);
    return Nearest(Cast(&box, rotation, {center, direction, distance}, mask, triggers));
}

void RaycastAll(Vec3 origin, Vec3 direction, float distance, std::vector<CastHit>& hits,
                LayerMask mask, Triggers triggers)
{
    ListNearestFirst(Cast(nullptr, {}, {origin, direction, distance}, mask, triggers), hits);
}

void SphereCastAll(Vec3 origin, float radius, Vec3 direction, float distance,
                   std::vector<CastHit>& hits, LayerMask mask, Triggers triggers)
{
    const btSphereShape sphere(radius);
    ListNearestFirst(Cast(&sphere, {}, {origin, direction, distance}, mask, triggers), hits);
}

void BoxCastAll(Vec3 center, Vec3 halfSize, Quat rotation, Vec3 direction, float distance,
                std::vector<CastHit>& hits, LayerMask mask, Triggers triggers)
{
    const btBoxShape box = SharpBox(halfSize);
    ListNearestFirst(Cast(&box, rotation, {center, direction, distance}, mask, triggers), hits);
}

bool AnyInSphere(Vec3 center, float radius, LayerMask mask, Triggers triggers)
{
    OverlapSphere(center, radius, Scratch(), mask, triggers);
    return !Scratch().empty();
}

bool AnyInCapsule(Vec3 first, Vec3 second, float radius, LayerMask mask, Triggers triggers)
{
    OverlapCapsule(first, second, radius, Scratch(), mask, triggers);
    return !Scratch().empty();
}

bool AnyInBox(Vec3 center, Vec3 halfSize, Quat rotation, LayerMask mask, Triggers triggers)
{
    OverlapBox(center, halfSize, rotation, Scratch(), mask, triggers);
    return !Scratch().empty();
}

void OverlapSphere(Vec3 center, float radius, std::vector<Ref<Collider>>& found, LayerMask mask,
                   Triggers triggers)
{
    Overlap(btSphereShape(radius), ToBullet(center, {}), found, mask, triggers);
}

void OverlapCapsule(Vec3 first, Vec3 second, float radius, std::vector<Ref<Collider>>& found,
                    LayerMask mask, Triggers triggers)
{
    const btVector3 axis = ToBullet(second) - ToBullet(first);
    // Bullet's capsule lies along y, so it is turned by the shortest arc onto the line between the
    // ends. Ends that coincide have no direction to normalize and keep the identity, which leaves
    // a sphere.
    const btQuaternion rotation = axis.fuzzyZero() ? btQuaternion::getIdentity()
                                                   : shortestArcQuat({0, 1, 0}, axis.normalized());
    // Bullet's capsule height runs between the end centres, without the round ends. For ends at y
    // = 1 and y = 3 it is 2, placed at y = 2.
    Overlap(btCapsuleShape(radius, axis.length()),
            btTransform(rotation, ToBullet(first) + axis / 2), found, mask, triggers);
}

void OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::vector<Ref<Collider>>& found,
                LayerMask mask, Triggers triggers)
{
    Overlap(SharpBox(halfSize), ToBullet(center, rotation), found, mask, triggers);
}

void Sync()
{
    PhysicsWorld::Get().Sync();
}

void SetLayersCollide(int first, int second, bool collide)
{
    auto& matrix = PhysicsWorld::Get().layerMatrix;
    // Both rows change, to keep the matrix symmetric. Parting layers 3 and 5 clears bit 5 in row 3
    // and bit 3 in row 5.
    for (const auto& [row, column] : {std::pair(first, second), std::pair(second, first)}) {
        LayerMask& partners = matrix.at(row);
        partners = collide ? partners | LayerBit(column) : partners & ~LayerBit(column);
    }
}

bool LayersCollide(int first, int second)
{
    return (PhysicsWorld::Get().layerMatrix.at(first) & LayerBit(second)) != 0;
}

void SetPairIgnored(Collider& first, Collider& second, bool ignored)
{
    // Each side records the other, so either can be asked alone.
    first.Proxy().SetIgnored(second, ignored);
    second.Proxy().SetIgnored(first, ignored);
}

bool PairIgnored(const Collider& first, const Collider& second)
{
    return first.Proxy().Ignores(second);
}

} // namespace Zolvan::Physics
