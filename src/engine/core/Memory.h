#pragma once

#include <cstdint>

namespace Zolvan {

/// Figures of the C++ heap, counted by the program's own `new` and `delete`.
namespace Memory {

/// Held by all threads now.
int64_t AllocatedBytes();

/// What the allocator has taken from the system, in use or not. Not for every frame.
int64_t ReservedBytes();

/// Hands free pages back to the system. It can take milliseconds; any thread may call it.
void ReturnFreePages();

} // namespace Memory

/// Measures what the thread that made it allocates, freed since or not.
class AllocationMeter {
public:
    AllocationMeter() { Lap(); }

    /// Bytes since the last lap. Called once a frame, it gives each frame's allocation.
    int64_t Lap();

private:
    int64_t mark = 0;
};

} // namespace Zolvan
