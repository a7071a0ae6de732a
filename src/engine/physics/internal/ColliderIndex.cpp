#include "engine/physics/internal/ColliderIndex.h"

#include "engine/physics/internal/ColliderProxy.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// Metres that a collider may move before it is filed again.
constexpr double RoomToMove = 0.75;

class RegionTest {
public:
    explicit RegionTest(const SweptBox& region) : region(region), move(region.to - region.from)
    {
        const btVector3 ends[] = {region.from, region.to};
        bounds = btDbvtVolume::FromPoints(ends, 2);
        bounds.Expand(region.halfSize);
    }

    bool Touches(const btDbvtVolume& box) const { return Intersect(bounds, box) && PathMeets(box); }

private:
    bool PathMeets(const btDbvtVolume& box) const
    {
        double enter = 0;
        double leave = 1;
        for (int axis = 0; axis < 3; ++axis) {
            if (move[axis] == 0)
                continue;
            const double reach = region.halfSize[axis];
            const double low = (box.Mins()[axis] - reach - region.from[axis]) / move[axis];
            const double high = (box.Maxs()[axis] + reach - region.from[axis]) / move[axis];
            enter = std::max(enter, std::min(low, high));
            leave = std::min(leave, std::max(low, high));
        }
        return enter <= leave;
    }

    const SweptBox& region;
    btVector3 move;
    btDbvtVolume bounds;
};

} // namespace

void ColliderIndex::Place(ColliderProxy& proxy)
{
    Slot& slot = proxy.slot;
    proxy.shape->getAabb(proxy.getWorldTransform(), slot.bounds.tMins(), slot.bounds.tMaxs());
    if (slot.leaf && slot.leaf->volume.Contain(slot.bounds))
        return;

    btDbvtVolume room = slot.bounds;
    btDbvt& tree = slot.leaf ? moved : still;
    if (slot.leaf)
        room.Expand(btVector3(1, 1, 1) * RoomToMove);
    Remove(proxy);
    slot.tree = &tree;
    slot.leaf = tree.insert(room, &proxy);
    // Colliders arrive street by street, which would make the tree lopsided.
    tree.optimizeIncremental(1);
}

void ColliderIndex::Remove(ColliderProxy& proxy)
{
    if (proxy.slot.leaf)
        proxy.slot.tree->remove(std::exchange(proxy.slot.leaf, nullptr));
}

const std::vector<ColliderProxy*>& ColliderIndex::Find(const SweptBox& region)
{
    const RegionTest test(region);
    found.clear();
    for (const btDbvt* tree : {&moved, &still}) {
        if (!tree->empty())
            open.push_back(tree->m_root);
    }
    while (!open.empty()) {
        const btDbvtNode& node = *open.back();
        open.pop_back();
        if (!test.Touches(node.volume))
            continue;
        if (node.isinternal())
            open.insert(open.end(), std::begin(node.childs), std::end(node.childs));
        else if (auto* proxy = static_cast<ColliderProxy*>(node.data);
                 test.Touches(proxy->slot.bounds))
            found.push_back(proxy);
    }
    return found;
}

} // namespace Zolvan
