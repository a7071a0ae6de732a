#pragma once

#include <string>
#include <vector>

namespace Zolvan {

/// What must follow a test's flag.
enum class ModeWord : uint8_t {
    Required, ///< Without one the test is not created.
    Optional, ///< Without one the mode is `defaultMode`.
    None
};

/// How one smoke test starts and how its lines read. "{}" in a format stands for the label.
struct SmokeSetup {
    std::string flag;
    /// Stands in for `flag`, mode word and all, where that is absent.
    std::string fallbackFlag;
    /// Further flags that start the test without a mode word: previews and phone forms.
    std::vector<std::string> otherFlags;
    /// Another such flag, which acts in every build.
    std::string releaseFlag;
    ModeWord modeWord = ModeWord::Required;
    std::string defaultMode;

    /// The test's own object. When empty, the test sits on the connection screen instead, and its
    /// flags act in development builds only.
    std::string objectName;

    /// Every line for the runner begins with "ZOLVAN_", this word and "_".
    std::string word;

    /// Real seconds for the whole run; 0 leaves the limit to the runner.
    double deadline = 0;
    /// Logged when the deadline passes, with "{}" for the mode. Empty for no such line.
    std::string deadlineFormat;

    /// Empty for the prefix, "CHECK " and the label.
    std::string checkFormat;
    std::string failureFormat = "{}";
    std::string timeoutFormat = "{} timed out";

    /// The test listens or connects on ZOLVAN_SMOKE_PORT when that is set.
    bool takesPort = false;
};

} // namespace Zolvan
