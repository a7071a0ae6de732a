/*
 * Files colliders in box trees by layer and finds those that a swept box may touch. Placing a
 * collider refreshes the exact bounds in its slot every time, but changes the trees only when its
 * box leaves the room of its leaf. A search walks the trees with a rough test and then checks each
 * hit against the exact bounds, so the extra room never adds a result.
 */
#include "engine/physics/internal/ColliderIndex.h"

#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/ColliderProxy.h"

#include <algorithm>
#include <bit>

namespace Zolvan {
namespace {

/// Metres that a collider may move before it is filed again.
constexpr float RoomToMove = 0.75f;
/// The trees hold floats. This covers their rounding at the far ends of the city.
constexpr float RoundingMargin = 0.01f;

Bounds Enclosing(const btDbvtVolume& box)
{
    return Bounds{FromBullet(box.Mins()), FromBullet(box.Maxs())}.Grown(RoundingMargin);
}

class RegionTest {
public:
    explicit RegionTest(const SweptBox& region) : region(region), move(region.to - region.from)
    {
        const btVector3 ends[] = {region.from, region.to};
        bounds = btDbvtVolume::FromPoints(ends, 2);
        bounds.Expand(region.halfSize);
        rough = Enclosing(bounds);
    }

    bool Touches(const btDbvtVolume& box) const
    {
        return Intersect(bounds, box) && PathMeets(box.Mins(), box.Maxs());
    }

    bool MayTouch(const Bounds& box) const
    {
        return rough.Overlaps(box) && PathMeets(ToBullet(box.min), ToBullet(box.max));
    }

private:
    bool PathMeets(const btVector3& min, const btVector3& max) const
    {
        double enter = 0;
        double leave = 1;
        for (int axis = 0; axis < 3; ++axis) {
            // Without movement the division below would be by zero. Both callers have already
            // compared this axis through the bounds of the whole path.
            if (move[axis] == 0)
                continue;
            const double reach = region.halfSize[axis];
            // Shares of the way at which the box meets and leaves this slab. Going from 0 to 10
            // with half size 1, a box from 4 to 6 gives 0.3 and 0.7.
            const double low = (min[axis] - reach - region.from[axis]) / move[axis];
            const double high = (max[axis] + reach - region.from[axis]) / move[axis];
            enter = std::max(enter, std::min(low, high));
            leave = std::min(leave, std::max(low, high));
        }
        return enter <= leave;
    }

    const SweptBox& region;
    btVector3 move;
    btDbvtVolume bounds;
    Bounds rough;
};

} // namespace

void ColliderIndex::Place(ColliderProxy& proxy)
{
    Slot& slot = proxy.slot;
    proxy.shape->getAabb(proxy.placement, slot.bounds.tMins(), slot.bounds.tMaxs());
    const Bounds box = Enclosing(slot.bounds);
    auto& [still, moved] = layers[proxy.layer];
    // After a change of layer neither tree matches, so the collider is filed anew.
    if (slot.tree == &still || slot.tree == &moved) {
        const Bounds& room = slot.tree->BoxOf(slot.leaf);
        if (room.Contains(box.min) && room.Contains(box.max))
            return;
    }

    // Read before Remove clears it. A collider that was not filed goes to the still tree with a
    // tight box.
    const bool hasMoved = slot.tree != nullptr;
    Remove(proxy);
    slot.tree = hasMoved ? &moved : &still;
    slot.leaf = slot.tree->Insert(hasMoved ? box.Grown(RoomToMove) : box, proxy);
    usedLayers |= LayerBit(proxy.layer);
}

void ColliderIndex::Remove(ColliderProxy& proxy)
{
    if (BoundsTree* tree = std::exchange(proxy.slot.tree, nullptr))
        tree->Remove(proxy.slot.leaf);
}

const std::vector<ColliderProxy*>& ColliderIndex::Find(const SweptBox& region, LayerMask mask)
{
    const RegionTest test(region);
    const auto mayTouch = [&](const Bounds& box) { return test.MayTouch(box); };
    const auto take = [&](ColliderProxy& proxy) {
        if (test.Touches(proxy.slot.bounds))
            found.push_back(&proxy);
    };

    found.clear();
    // Each round clears the lowest set bit: 0b0110 visits layer 1, then layer 2.
    for (LayerMask left = mask & usedLayers; left != 0; left &= left - 1) {
        const auto& [still, moved] = layers[std::countr_zero(left)];
        still.Search(mayTouch, take);
        moved.Search(mayTouch, take);
    }
    return found;
}

} // namespace Zolvan
