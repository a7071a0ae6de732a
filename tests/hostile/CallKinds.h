#pragma once

#include "engine/core/Vec3.h"
#include "engine/net/NetworkTypes.h"
#include "engine/net/ServerCalls.h"

#include <optional>
#include <string>
#include <vector>

namespace Zolvan::Hostile {

/// Every call that the spawned objects declare, once for each class. It reports each to the runner
/// at the start, and again when its handler first runs.
class CallKinds : public Tracked {
public:
    CallKinds();

    size_t Count() const { return kinds.size(); }
    /// The class and the call's place among those of that class: "PlayerRides#2".
    const std::string& Name(size_t kind) const { return kinds[kind].name; }

    /// On an object of the sender's own, or else on the nearest that has it.
    std::optional<ServerCalls::Declared> Find(size_t kind, const NetworkObject& sender) const;

private:
    struct Kind {
        std::string name;
        const std::type_info* type;
        size_t ordinal;
        bool reached = false;
    };

    void OnHandled(const ServerCalls::Declared& call);

    std::vector<Kind> kinds;
};

} // namespace Zolvan::Hostile
