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
    /// Adds the script to its object. A test that is several classes picks one by the mode.
    using Attach = SmokeScript& (*)(SceneObject& object, std::string_view mode);

    static bool Add(SmokeSetup setup, Attach attach);

    /// Inlined into the start-up code, which the linker keeps together. A call into each test's own
    /// pages would load megabytes of code that is never run.
    template <class Test>
    [[gnu::always_inline]] static bool Add(SmokeSetup setup)
    {
        return Add(std::move(setup), &AttachOnly<Test>);
    }

    /// Creates each test that the command line asks for.
    static void StartFlagged();

    /// In alphabetical order.
    static std::vector<std::string> Flags();

private:
    template <class Test>
    static SmokeScript& AttachOnly(SceneObject& object, std::string_view)
    {
        return object.Add<Test>();
    }
};

} // namespace Zolvan
