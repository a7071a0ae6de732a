/*
 * Builds a value on first read and lets later reads skip the lock.
 */
#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <utility>

namespace Zolvan {

/// Data that is built from its recipe when first read, by whichever thread reads first.
template <typename Content>
class LazyAsset {
public:
    using Recipe = std::function<Content()>;

    explicit LazyAsset(Content ready) : content(std::move(ready)), built(true) {}
    explicit LazyAsset(Recipe build) : recipe(std::move(build)) {}

    bool Built() const { return built.load(std::memory_order_acquire); }

    Content& Get() const
    {
        if (Built())
            return content;
        const std::scoped_lock lock(building);
        // Checked again because another thread may have built it while this one waited. If the
        // recipe throws, it is kept and the next read retries.
        if (!Built()) {
            content = recipe();
            recipe = nullptr;
            // Pairs with the acquire in Built: whoever sees true also sees the finished content.
            built.store(true, std::memory_order_release);
        }
        return content;
    }

private:
    mutable Content content;
    mutable Recipe recipe;
    mutable std::mutex building;
    mutable std::atomic<bool> built = false;
};

} // namespace Zolvan
