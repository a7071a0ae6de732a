#include "engine/core/Memory.h"

#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <new>
#include <utility>

namespace Zolvan {
namespace {

constinit std::atomic<int64_t> held = 0;
constinit thread_local int64_t allocatedByThread = 0;

} // namespace

int64_t Memory::AllocatedBytes()
{
    return held.load(std::memory_order_relaxed);
}

int64_t Memory::ReservedBytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return int64_t(heap.arena + heap.hblkhd);
}

void Memory::ReturnFreePages()
{
    malloc_trim(0);
}

int64_t AllocationMeter::Lap()
{
    return allocatedByThread - std::exchange(mark, allocatedByThread);
}

} // namespace Zolvan

// The standard library's array, sized and non-throwing forms all come through these two.
// ASan brings all the forms itself, and under it nothing is counted.
#if !__has_feature(address_sanitizer)

void* operator new(std::size_t size)
{
    void* block = std::malloc(size == 0 ? 1 : size);
    if (!block)
        throw std::bad_alloc();
    const auto bytes = int64_t(malloc_usable_size(block));
    Zolvan::held.fetch_add(bytes, std::memory_order_relaxed);
    Zolvan::allocatedByThread += bytes;
    return block;
}

void operator delete(void* block) noexcept
{
    Zolvan::held.fetch_sub(int64_t(malloc_usable_size(block)), std::memory_order_relaxed);
    std::free(block);
}

#endif
