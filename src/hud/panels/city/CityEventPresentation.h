#pragma once

#include "game/session/progression/CityEventRun.h"

#include <cstdint>
#include <string>

/// The numbers and texts that the HUD shows for a running event.
namespace Zolvan::CityEventPresentation {

/// Steps in a run of that kind, which is the event's kind plus 1.
int Total(int runKind);
int Completed(const CityEventRun& run);
/// Seconds.
int64_t Remaining(const CityEventRun& run, int64_t serverNow);
/// "02:05".
std::string Clock(int64_t seconds);
/// Whether the run is a race with a checkpoint ahead.
bool RaceTarget(const CityEventRun& run);
/// The progress line; empty without a run.
std::string Step(const CityEventRun& run);

} // namespace Zolvan::CityEventPresentation
