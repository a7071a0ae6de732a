#pragma once

#include "engine/net/Replicated.h"
#include "game/conflict/justice/JusticeState.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class NetworkCityRole;

/// A player's way from offence through wanted time, arrest, booking and sentence to release.
/// The record holds Unix times; the countdowns run on the server's own clock, rebuilt from it.
class CriminalCase {
public:
    explicit CriminalCase(NetworkCityRole& suspect);

    static int WantedSecondsFor(GameOffence offence)
    {
        return offence == GameOffence::Bank ? 300 : 180;
    }

    const JusticeState& State() const { return record.Value(); }
    int WantedSeconds() const { return wanted.Value(); }
    int CustodySeconds() const { return custody.Value(); }
    std::string Summary() const;

    // On the server.
    void Load(const JusticeState& stored);
    void Start();
    void Tick();
    bool RecordOffence(GameOffence offence);
    bool RecordContractOffence(int64_t pickedAt);
    void RaiseWanted(int seconds);
    void AddStolen(int64_t kopeks) { stolen += kopeks; }
    bool Arrest();
    bool RequestDefense();
    bool ReviewDefense(const Ref<NetworkCityRole>& lawyer);
    void Release();
    void SaveTimers();

private:
    friend struct TestAccess;

    void Charge(GameOffence offence, int wantedSeconds);
    void RefreshCountdowns();
    void MoveTimes(int64_t seconds);
    /// Keeps the case as long as it was when the host's clock is set.
    void FollowClock();
    void SendToCell();
    bool MayDefend(const NetworkCityRole& lawyer) const;

    NetworkCityRole& suspect;
    Replicated<int> wanted;
    Replicated<int> custody;
    Replicated<JusticeState> record;

    JusticeState initial;
    int64_t stolen = 0; ///< Kopeks, in this wanted period.
    /// A detainee who comes back goes to the cell, wherever they spawned.
    bool restoredCustody = false;
    double startedAt = 0; ///< UTC of the process's start, by the clock as it was last seen.
    // Unscaled times.
    double wantedUntil = 0;
    double custodyUntil = 0;
    Cooldown nextConfinement;
};

} // namespace Zolvan
