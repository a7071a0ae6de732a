#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <vector>

namespace Zolvan {

class ColliderProxy;

/// The space swept by a box that moves in a straight line.
struct SweptBox {
    btVector3 from;
    btVector3 to;
    btVector3 halfSize;
};

/// Finds colliders by place. Those that have ever moved are kept in a small tree of their own, with
/// room around them, so that most of their moves change nothing.
class ColliderIndex {
public:
    /// Where one collider is filed.
    struct Slot {
        btDbvtVolume bounds;
        btDbvt* tree = nullptr;
        btDbvtNode* leaf = nullptr;
    };

    /// Files the collider, or takes in its move.
    void Place(ColliderProxy& proxy);
    void Remove(ColliderProxy& proxy);

    /// The colliders whose bounds touch the region. Valid until the next call.
    const std::vector<ColliderProxy*>& Find(const SweptBox& region);

private:
    btDbvt still;
    btDbvt moved;
    std::vector<const btDbvtNode*> open;
    std::vector<ColliderProxy*> found;
};

} // namespace Zolvan
