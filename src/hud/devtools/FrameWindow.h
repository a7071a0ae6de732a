#pragma once

#include <array>

namespace Zolvan {

/// The times of the last frames.
class FrameWindow {
public:
    static constexpr int Capacity = 300;

    /// A time that is not positive and finite is ignored.
    void Add(float seconds);
    void Reset() { *this = {}; }

    /// By the last frame alone.
    float CurrentFps() const { return currentFps; }
    float Fps() const { return sum > 0 ? float(count / sum) : 0; }
    float Milliseconds() const { return count > 0 ? float(sum * 1000 / count) : 0; }

private:
    std::array<float, Capacity> samples{};
    int index = 0;
    int count = 0;
    double sum = 0;
    float currentFps = 0;
};

} // namespace Zolvan
