#pragma once

#include <cstdint>
#include <string>

namespace Zolvan {

/// What the rules make of a request that may move money. A refusal has the old state, no money
/// and only a notice, so carrying any deal out whole neither makes nor loses a kopek.
template <class State>
struct Deal {
    State state;
    std::string notice; ///< Empty leaves the last notice standing.
    int64_t kopeks = 0; ///< Into the wallet; out of it when negative. The wallet can bear it.
    int finishedJobs = 0;
};

} // namespace Zolvan
