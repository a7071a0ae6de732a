#pragma once

/// The lengths, in metres, that the rig, its garments and its poses agree on.
namespace Zolvan::HumanMeasures {

constexpr float HipHeight = 0.945f;
constexpr float ChestHeight = 0.98f;
constexpr float Thigh = 0.415f;
constexpr float Shin = 0.43f;
constexpr float Forearm = 0.25f;
/// From hip to ankle: as far as a leg reaches in a stride, and where a standing foot is aimed.
constexpr float LegReach = 0.833f;
constexpr float FootDepth = 0.835f;

} // namespace Zolvan::HumanMeasures
