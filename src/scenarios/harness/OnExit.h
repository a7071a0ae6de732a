#pragma once

#include "engine/core/Guarded.h"

#include <functional>

namespace Zolvan {

/// Runs a step's clean-up however the step ends: by itself, by a failed check or by the deadline.
class [[nodiscard]] OnExit {
public:
    explicit OnExit(std::function<void()> cleanUp) : cleanUp(std::move(cleanUp)) {}
    OnExit(const OnExit&) = delete;
    OnExit& operator=(const OnExit&) = delete;
    ~OnExit() { Guarded(cleanUp); }

private:
    std::function<void()> cleanUp;
};

} // namespace Zolvan
