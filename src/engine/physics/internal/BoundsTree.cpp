#include "engine/physics/internal/BoundsTree.h"

#include <algorithm>

namespace Zolvan {
namespace {

Bounds Union(Bounds first, const Bounds& second)
{
    first.Include(second);
    return first;
}

/// Goes with the chance that a search has to look into the box.
float Surface(const Bounds& box)
{
    const Vec3 size = box.Size();
    return size.x * size.y + size.y * size.z + size.z * size.x;
}

} // namespace

int BoundsTree::Insert(const Bounds& box, ColliderProxy& proxy)
{
    const int leaf = Store({.box = box, .proxy = &proxy});
    if (root == None)
        return root = leaf;

    const int sibling = BestSibling(box);
    const int branch = Store({.children = {sibling, leaf}});
    Replace(sibling, branch);
    nodes[sibling].parent = nodes[leaf].parent = branch;
    RefitFrom(branch);
    return leaf;
}

void BoundsTree::Remove(int leaf)
{
    vacant.push_back(leaf);
    const int branch = nodes[leaf].parent;
    if (branch == None) {
        root = None;
        return;
    }

    const auto [first, second] = nodes[branch].children;
    Replace(branch, first == leaf ? second : first);
    RefitFrom(nodes[branch].parent);
    vacant.push_back(branch);
}

int BoundsTree::Store(const Node& node)
{
    if (vacant.empty()) {
        nodes.push_back(node);
        return int(nodes.size() - 1);
    }
    const int at = vacant.back();
    vacant.pop_back();
    nodes[at] = node;
    return at;
}

/// Goes down for as long as that promises to add less surface than a new branch right here.
int BoundsTree::BestSibling(const Bounds& box) const
{
    const auto leastAddedBelow = [&](int at) {
        const Node& node = nodes[at];
        const float joined = Surface(Union(node.box, box));
        return node.proxy ? joined : joined - Surface(node.box) + Surface(box);
    };

    int at = root;
    while (!nodes[at].proxy) {
        const auto [first, second] = nodes[at].children;
        const float inFirst = leastAddedBelow(first);
        const float inSecond = leastAddedBelow(second);
        if (std::min(inFirst, inSecond) > Surface(nodes[at].box))
            break;
        at = inFirst < inSecond ? first : second;
    }
    return at;
}

/// Hangs the successor where the old node hangs. The old one still names its parent afterwards.
void BoundsTree::Replace(int old, int successor)
{
    const int parent = nodes[successor].parent = nodes[old].parent;
    if (parent == None)
        root = successor;
    else
        std::ranges::replace(nodes[parent].children, old, successor);
}

void BoundsTree::RefitFrom(int at)
{
    for (; at != None; at = nodes[at].parent) {
        const auto [first, second] = nodes[at].children;
        nodes[at].box = Union(nodes[first].box, nodes[second].box);
        Rebalance(at);
    }
}

/// Lets one child of the node change places with a grandchild, where that shrinks the other child
/// the most. Colliders arrive street by street, which would otherwise make the tree lopsided.
void BoundsTree::Rebalance(int at)
{
    struct Swap {
        float gain = 0;
        int* child = nullptr;
        int* grandchild = nullptr;
        Bounds box;
    } best;

    auto& children = nodes[at].children;
    for (const int side : {0, 1}) {
        Node& branch = nodes[children[1 - side]];
        if (branch.proxy)
            continue;
        for (const int below : {0, 1}) {
            const Bounds box =
                Union(nodes[children[side]].box, nodes[branch.children[1 - below]].box);
            if (const float gain = Surface(branch.box) - Surface(box); gain > best.gain)
                best = {gain, &children[side], &branch.children[below], box};
        }
    }
    if (!best.child)
        return;
    nodes[nodes[*best.grandchild].parent].box = best.box;
    std::swap(nodes[*best.child].parent, nodes[*best.grandchild].parent);
    std::swap(*best.child, *best.grandchild);
}

} // namespace Zolvan
