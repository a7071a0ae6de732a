#pragma once

#include "engine/core/Bounds.h"

#include <array>
#include <vector>

namespace Zolvan {

class ColliderProxy;

/// A binary tree of boxes, which keeps itself shallow and tight in whatever order they come.
class BoundsTree {
public:
    static constexpr int None = -1;

    /// Returns the leaf, which stays the same until it is removed.
    int Insert(const Bounds& box, ColliderProxy& proxy);
    void Remove(int leaf);
    const Bounds& BoxOf(int leaf) const { return nodes[leaf].box; }

    /// Visits the colliders whose box passes the test. So must every box around one that does.
    void Search(const auto& test, const auto& visit) const
    {
        if (root != None)
            SearchFrom(root, test, visit);
    }

private:
    struct Node {
        Bounds box;
        int parent = None;
        std::array<int, 2> children{None, None};
        ColliderProxy* proxy = nullptr; ///< Only a leaf has one.
    };

    void SearchFrom(int at, const auto& test, const auto& visit) const
    {
        const Node& node = nodes[at];
        if (!test(node.box))
            return;
        if (node.proxy)
            return visit(*node.proxy);
        for (const int child : node.children)
            SearchFrom(child, test, visit);
    }

    int Store(const Node& node);
    int BestSibling(const Bounds& box) const;
    void Replace(int old, int successor);
    void RefitFrom(int at);
    void Rebalance(int at);

    std::vector<Node> nodes;
    std::vector<int> vacant;
    int root = None;
};

} // namespace Zolvan
