#pragma once

#include "engine/core/Vec3.h"
#include "game/conflict/combat/CombatAction.h"

#include <boost/describe.hpp>
#include <string>

namespace Zolvan {

class SceneObject;

/// Only a vehicle can sever.
enum class InjuryCause : uint8_t { Blunt, Ballistic, Vehicle };

/// Which limbs are hurt: one bit for each, by the numbers below.
struct LimbInjury {
    enum Limb : uint8_t { LeftArm, RightArm, LeftLeg, RightLeg, NoLimb };
    static constexpr int LimbCount = NoLimb;
    static constexpr uint8_t ArmBits = 0b0011;
    static constexpr uint8_t LegBits = 0b1100;
    static constexpr int FractureDamage = 18;
    static constexpr int SeverDamage = 75;

    uint8_t fractured = 0;
    uint8_t severed = 0;

    static constexpr uint8_t Bit(int limb) { return static_cast<uint8_t>(1 << limb); }
    /// The limb of an upright body at a world point; `NoLimb` for the torso, the head or a miss.
    static uint8_t Locate(const SceneObject& body, Vec3 point);

    uint8_t Hurt() const { return fractured | severed; }
    bool Any() const { return Hurt() != 0; }
    bool Legs() const { return Hurt() & LegBits; }
    bool Arms() const { return Hurt() & ArmBits; }
    bool CanDrive() const { return !Any(); }
    float WalkMultiplier() const;
    /// A kick needs both legs, everything else both arms.
    bool Allows(CombatAction action) const
    {
        return action == CombatAction::Kick ? !Legs() : !Arms();
    }
    [[nodiscard]] LimbInjury Hit(uint8_t limb, int damage, InjuryCause cause) const;
    /// Empty when nothing is hurt.
    std::string Caption() const;

    bool operator==(const LimbInjury&) const = default;
};
BOOST_DESCRIBE_STRUCT(LimbInjury, (), (fractured, severed))

} // namespace Zolvan
