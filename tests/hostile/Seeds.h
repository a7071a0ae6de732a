#pragma once

#include <filesystem>

namespace Zolvan::Hostile {

class Arena;

/// Writes the attacks that the fuzzer starts from: every declared call at every landmark, and the
/// few messages whose shape it would take long to guess.
void WriteSeeds(const Arena& arena, const std::filesystem::path& folder);

} // namespace Zolvan::Hostile
