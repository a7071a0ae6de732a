#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/progression/PersonalProgress.h"
#include "game/shared/RequestPace.h"

namespace Zolvan {

/// The part of `NetworkProgression` that pays each personal goal, once.
class PersonalPath final : public NetworkComponent {
public:
    ServerCall<int> PersonalRewardRpc{*this, &PersonalPath::HandleClaim};
    RequestPace requests{0.5};

    PersonalProgressFacts Facts() const;
    int Claims() const { return claims.Value(); }
    void Restore(int stored) { claims.Set(stored); }
    std::string_view Notice() const;
    bool TryClaim(int id);
    /// How many requests of its owner this server has decided on.
    int DecidedClaims() const { return decidedClaims; }

private:
    void HandleClaim(int id);

    Replicated<int> claims{*this, Readers::Owner};
    Replicated<std::string> notice{*this, Readers::Owner};
    int decidedClaims = 0;
};

} // namespace Zolvan
