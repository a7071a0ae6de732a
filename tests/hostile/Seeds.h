#pragma once

#include <filesystem>

namespace Zolvan::Hostile {

class Arena;

/// Writes the attacks that the fuzzer starts from: every declared call at every landmark, and
/// errands that lead into states which it would take long to find by chance.
void WriteSeeds(const Arena& arena, const std::filesystem::path& folder);

} // namespace Zolvan::Hostile
