#pragma once

#include "engine/net/Replicated.h"
#include "game/conflict/justice/JusticeState.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class NetworkCityRole;

/// A player's way from offence through wanted time, arrest, booking and sentence to release.
/// The server keeps it in `SteadySeconds`, so setting the host's clock moves none of its ends. The
/// record tells everyone, and the stored character, the same in Unix seconds.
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
    void AddStolen(int64_t kopeks) { kept.stolen += kopeks; }
    bool Arrest();
    bool RequestDefense();
    bool ReviewDefense(const Ref<NetworkCityRole>& lawyer);
    void Release();
    void SaveTimers();

private:
    friend struct TestAccess;

    void Charge(GameOffence offence, int wantedSeconds);
    void RefreshCountdowns();
    JusticeState InUnixTime() const;
    void SendToCell();
    bool DutyLawyerDue() const;
    bool MayDefend(const NetworkCityRole& lawyer) const;

    NetworkCityRole& suspect;
    Replicated<int> wanted;
    Replicated<int> custody;
    Replicated<JusticeState> record;

    JusticeState kept; ///< In `SteadySeconds`.
    /// A detainee who comes back goes to the cell, wherever they spawned.
    bool restoredCustody = false;
    Cooldown nextConfinement;
};

} // namespace Zolvan
