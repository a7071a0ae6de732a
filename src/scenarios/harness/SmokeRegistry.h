#pragma once

#include "engine/scene/SceneObject.h"
#include "scenarios/harness/SmokeSetup.h"

namespace Zolvan {

class SmokeScript;

/// The smoke tests of this executable. Each enters itself from its own file:
///
///     const bool registered = SmokeRegistry::Add<DoorSmokeTest>({.flag = "-zolvan-door-smoke",
///     ...});
class SmokeRegistry {
public:
    template <class Test>
    static bool Add(SmokeSetup setup)
    {
        return Add(std::move(setup),
                   [](SceneObject& object) -> SmokeScript& { return object.Add<Test>(); });
    }

    /// Creates each test that the command line asks for.
    static void StartFlagged();

    /// In alphabetical order.
    static std::vector<std::string> Flags();

private:
    static bool Add(SmokeSetup setup, SmokeScript& (*attach)(SceneObject&));
};

} // namespace Zolvan
