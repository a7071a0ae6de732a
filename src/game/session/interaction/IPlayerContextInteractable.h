#pragma once

#include <string>

namespace Zolvan {

class PlayerInteractor;

/// Implemented beside `IInteractable` by what answers differently for each player.
class IPlayerContextInteractable {
public:
    virtual bool IsAvailableFor(const PlayerInteractor& player) const = 0;
    virtual std::string ActionTextFor(const PlayerInteractor& player) const = 0;

protected:
    ~IPlayerContextInteractable() = default;
};

} // namespace Zolvan
