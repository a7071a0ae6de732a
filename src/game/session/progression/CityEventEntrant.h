#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/progression/CityEventRewards.h"
#include "game/session/progression/CityEventRun.h"
#include "game/shared/Cooldown.h"

#include <optional>

namespace Zolvan {

class VehicleSeat;

/// The part of `NetworkProgression` that runs a player through one city event at a time, and pays
/// each kind at most once a Moscow day. Kinds are those of `CityEventCalendar`.
class CityEventEntrant final : public NetworkComponent {
public:
    ServerCall<int> StartEventRpc{*this, &CityEventEntrant::HandleStart};
    ServerCall<> CancelEventRpc{*this, &CityEventEntrant::HandleCancel};
    ServerCall<int, int, int> QuizAnswerRpc{*this, &CityEventEntrant::AnswerQuiz};

    int64_t Now() const;
    void HoldClock(int64_t utc);
    const CityEventRun& CurrentRun() const { return run.Value(); }
    const CityEventRewards& Rewards() const { return rewards.Value(); }
    void Restore(const CityEventRewards& stored) { rewards.Set(stored); }
    std::string_view Notice() const;
    /// How often the server has refused this player: it may say the same words twice.
    int Refusals() const { return refusals.Value(); }
    bool Free() const;

    bool TryStart(int kind);
    bool AnswerQuiz(int serial, int step, int answer);
    /// A boxing round or a goal. It counts only at the place where the player signed up.
    void CountPoint(int kind, int place);

private:
    /// The server's view of a sprint. Times are unscaled seconds.
    struct Sprint {
        Ref<VehicleSeat> seat;
        Vec3 lastPosition;
        double lastSample = 0;
        double started = 0;
    };

    void OnServerStarted() override { clock.Set(Now()); }
    void OnFrame() override;

    void HandleStart(int kind);
    void HandleCancel();

    bool Refuse(std::string reason);
    /// The run's place when the player stands where this kind begins.
    std::optional<int> StartingPlace(int kind) const;
    /// A run of this kind is under way and still in time.
    bool Accepts(int kind) const;
    /// No answer means that the time ran out.
    void AdvanceQuiz(std::optional<int> answer);
    void FollowSprint();
    void Advance();
    void Complete();
    void End(std::string text);

    Replicated<CityEventRewards> rewards{*this, Readers::Owner};
    Replicated<CityEventRun> run{*this, Readers::Owner};
    Replicated<std::string> notice{*this, Readers::Owner};
    Replicated<int> refusals{*this, Readers::Owner};
    Replicated<int64_t> clock{*this, {.readers = Readers::Owner, .interval = 0.5f}};

    Sprint sprint;
    Cooldown requests;
    Cooldown bookkeeping;
    int lastSerial = 0;
    int64_t heldClock = 0;
};

} // namespace Zolvan
