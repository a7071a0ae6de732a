#pragma once

#include "engine/core/Ref.h"
#include "game/population/simulation/NpcFrame.h"

namespace Zolvan {

class NetworkCombat;
class NpcActor;

/// One disturbed citizen on the server, and the moods that take it back to its route.
class Disturbance {
public:
    static constexpr float StepSeconds = 0.1f;

    Ref<NpcActor> npc;
    NpcFrame frame;
    /// Who last provoked or hit the citizen.
    Ref<NetworkCombat> attacker;
    /// When a vehicle or a running player last knocked it over.
    double lastImpact = -Math::Infinity;
    /// It was only bumped into, which may happen inside the peace zone too.
    bool contact = false;
    bool airborne = false;

    Disturbance(NpcActor& citizen, bool byContact);

    /// Advances the mood and applies the frame to the citizen.
    void Step(double now);
    bool Over() const { return !npc || frame.mood == NpcMood::Calm; }

private:
    bool LostInterest(double now) const;
    void Chase(double now);
    void Punch(double now);
    void Flee();
    void Lie(double now);
    void WalkHome(double now);
    void Finish();

    Vec3 TowardsAttacker() const;
    void Face(Vec3 direction);
    void Move(Vec3 step, bool peaceful);

    Vec3 home; ///< Where it was first disturbed.
    double nextPunch = 0;
};

} // namespace Zolvan
