#pragma once

#include "engine/physics/LayerMask.h"
#include "engine/physics/internal/BoundsTree.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <array>
#include <vector>

namespace Zolvan {

class ColliderProxy;

/// The space swept by a box that moves in a straight line.
struct SweptBox {
    btVector3 from;
    btVector3 to;
    btVector3 halfSize;
};

/// Finds colliders by layer and place. Those that have ever moved are kept in small trees of their
/// own, with room around them, so that most of their moves change nothing.
class ColliderIndex {
public:
    /// Where one collider is filed.
    struct Slot {
        btDbvtVolume bounds;
        BoundsTree* tree = nullptr; ///< Null while it is not filed.
        int leaf = BoundsTree::None;
    };

    /// Files the collider, or takes in its move.
    void Place(ColliderProxy& proxy);
    void Remove(ColliderProxy& proxy);

    /// The colliders of those layers whose bounds touch the region. Valid until the next call.
    const std::vector<ColliderProxy*>& Find(const SweptBox& region, LayerMask mask);

private:
    struct Trees {
        BoundsTree still;
        BoundsTree moved;
    };

    std::array<Trees, LayerCount> layers;
    LayerMask usedLayers = 0;
    std::vector<ColliderProxy*> found;
};

} // namespace Zolvan
