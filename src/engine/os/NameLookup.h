#pragma once

#include <future>
#include <optional>
#include <string>

namespace Zolvan {

/// Resolves a host name on a thread of its own. Destroying it abandons the lookup without waiting.
class NameLookup {
public:
    /// Throws `std::system_error` when the lookup cannot be started.
    explicit NameLookup(std::string host);

    bool Done() const;
    /// The first IPv4 address in dotted form; empty while the lookup runs or when there is none.
    std::optional<std::string> FirstV4Address() const;

private:
    std::shared_future<std::optional<std::string>> result;
};

} // namespace Zolvan
