#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/progression/PlayerSkills.h"
#include "game/session/progression/WalkCounter.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

struct CityVenue;

enum class TrainingKind : uint8_t { None, Practice, Boxing, Shooting };

/// The part of `NetworkProgression` that keeps the skills, and raises them by walking and by
/// training sessions. A session that is broken off gives nothing, and its cooldown stands.
class SkillTraining final : public NetworkComponent {
public:
    static Vec3 BoxingSpot(const CityVenue& gym);
    static Vec3 ShootingSpot(const CityVenue& gym);
    static Vec3 ShootingTarget(const CityVenue& gym);

    const PlayerSkills& Skills() const { return skills.Value(); }
    void Restore(const PlayerSkills& stored) { skills.Set(stored); }
    void Gain(const PlayerSkills& points) { skills.Set(Skills().Plus(points)); }

    bool CanPractice() const;
    bool Grounded() const;
    /// At the gym's bag or its lane; a standing practice needs no place.
    bool AtPlaceFor(TrainingKind kind) const;
    /// A session may begin here, once the rest since the last one is over.
    bool CanStart(TrainingKind kind) const;

    TrainingKind Session() const { return session.Value(); }
    void Request(TrainingKind kind);
    bool TryStart(TrainingKind kind);

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnFrame() override;

    void OnSkillsChanged();
    void HandleRequest(TrainingKind kind);
    void StepSession();
    void FinishSession(TrainingKind kind);
    void Notify(std::string text);

    Replicated<PlayerSkills> skills{*this, &SkillTraining::OnSkillsChanged, {.interval = 0.2f}};
    Replicated<TrainingKind> session{*this};
    ServerCall<TrainingKind> TrainServerRpc{*this, &SkillTraining::HandleRequest};

    WalkCounter walk;
    Cooldown requests;
    Vec3 practiceOrigin;
    double practiceEnds = 0; ///< Unscaled seconds.
    Cooldown nextRangeShot;
};

} // namespace Zolvan
