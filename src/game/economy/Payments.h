#pragma once

#include <cstdint>

namespace Zolvan {

class SceneObject;

/// Server only: carries out the player's side of a deal, in money and in service rewards.
/// False, and nothing changes, when the wallet refuses.
[[nodiscard]] bool SettleWithPlayer(const SceneObject& player, int64_t kopeks, int finishedJobs);

} // namespace Zolvan
