/*
 * Keeps a running sum over a ring of 300 frame times, so the averages need no loop.
 */
#include "hud/devtools/FrameWindow.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {

void FrameWindow::Add(float seconds)
{
    if (!std::isfinite(seconds) || seconds <= 0)
        return;
    // The slot holds the oldest time, or zero while the ring is filling, so the subtraction is
    // right in both cases.
    sum += double(seconds) - samples[index];
    samples[index] = seconds;
    index = (index + 1) % Capacity;
    count = std::min(count + 1, Capacity);
    currentFps = 1 / seconds;
}

} // namespace Zolvan
