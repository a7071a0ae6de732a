#pragma once

#include <cstdint>

/// The clock that all peers share: the server's, which clients follow. It counts from the start of
/// the server's process, and reads zero when there is no network manager.
namespace Zolvan::NetworkClock {

inline constexpr int TickRate = 30;
inline constexpr double TickSeconds = 1.0 / TickRate;

/// There is a network manager.
bool Available();
/// Seconds, with the fraction of the current tick. It holds still during a frame.
double Now();
uint32_t Tick();
/// Seconds, in whole ticks.
double TickTime();
/// Ticks run by this process. It is never corrected, so it only grows.
uint32_t LocalTick();

} // namespace Zolvan::NetworkClock
