#pragma once

#include <optional>
#include <string>

namespace Zolvan {

/// An absolute URL, read by the same parser that `HttpRequest` uses, so that what a caller checks
/// is what gets contacted.
struct Url {
    std::string scheme; ///< Lower case.
    std::string host;   ///< An IPv6 address comes without its brackets.
    std::string port;   ///< The scheme's own when none is given.
    bool hasUserInfo = false;

    static std::optional<Url> Parse(const std::string& text);
};

} // namespace Zolvan
