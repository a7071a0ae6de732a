#pragma once

/// What `Component::LateOrder` returns: each stage builds on the pose that those before it left.
namespace Zolvan::LateStage {

constexpr int Placement = -100; ///< Seats and rides.
constexpr int BodyMotion = -50;
constexpr int Default = 0;
constexpr int RolePose = 10;
constexpr int CombatPose = 20;
constexpr int WeaponPose = 30;
constexpr int InjuryPose = 40;
constexpr int BodyShape = 50;
constexpr int Face = 60;
constexpr int Camera = 100;
constexpr int Hud = 200;

} // namespace Zolvan::LateStage
