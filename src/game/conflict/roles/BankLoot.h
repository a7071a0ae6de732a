#pragma once

#include "engine/net/Replicated.h"

namespace Zolvan {

class NetworkCityRole;

/// The takings of a bank robbery, which become money only once the robber has got away in time.
class BankLoot {
public:
    explicit BankLoot(NetworkCityRole& robber);

    int64_t Kopeks() const { return robberyLoot.Value(); }
    int SecondsLeft() const { return escapeSeconds.Value(); }
    /// Over the ground: climbing does not count.
    float MetresLeft() const;

    // On the server.
    void Take(int64_t kopeks, Vec3 origin);
    /// Pays the loot out, loses it, or lets the escape go on.
    void Resolve();
    void Drop();

private:
    friend struct TestAccess;

    NetworkCityRole& robber;
    Replicated<int64_t> robberyLoot;
    Replicated<Vec3> robberyOrigin;
    Replicated<int> escapeSeconds;
    double escapeUntil = 0; ///< Unscaled time.
};

} // namespace Zolvan
