#pragma once

#include "engine/core/RecordJson.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Zolvan {

/// The outcome of one backend call.
struct BackendResult {
    /// The HTTP status; 0 when no response arrived.
    int64_t Status = 0;
    /// The body of a 2xx response.
    std::optional<std::string> Json;
    /// The reason that the service gave for refusing the call. Empty when it was not the service
    /// that answered, but a proxy before it, which may use any status.
    std::string Refusal;
    bool Cancelled = false;

    bool Success() const { return Status >= 200 && Status <= 299 && !Cancelled; }

    /// What to tell the player about a failed call.
    std::string_view Message() const;

    /// Empty when the call failed or its body does not fit the record.
    template <class Record>
    std::optional<Record> Reply() const
    {
        return Success() && Json ? RecordJson::Read<Record>(*Json) : std::nullopt;
    }
};

} // namespace Zolvan
