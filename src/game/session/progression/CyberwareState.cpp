/*
 * Maps slot numbers to named level fields, so that reading, writing, validation and the power sum
 * all go through one table.
 */
#include "game/session/progression/CyberwareState.h"

#include <array>

namespace Zolvan {
namespace {

// Follows the order of `Slot`; a slot without an entry here would read past the end.
constexpr std::array Levels{&CyberwareState::legs, &CyberwareState::arms, &CyberwareState::dermis,
                            &CyberwareState::reactor};

} // namespace

bool CyberwareState::Valid(const CyberwareState& state)
{
    if (state.activeMask < 0 || state.activeMask >= 1 << SlotCount)
        return false;
    for (int slot = 0; slot < SlotCount; ++slot) {
        // A switched-on slot needs level 1 or more: mask 2 with arms at 0 is rejected.
        const int lowest = (state.activeMask >> slot) & 1;
        if (state.Level(slot) < lowest || state.Level(slot) > MaximumLevel)
            return false;
    }
    return state.Used() <= Capacity;
}

int CyberwareState::Level(int slot) const
{
    return IsSlot(slot) ? this->*Levels[slot] : 0;
}

void CyberwareState::SetLevel(int slot, int level)
{
    if (IsSlot(slot))
        this->*Levels[slot] = level;
}

int CyberwareState::Active(int slot) const
{
    return IsSlot(slot) && (activeMask & (1 << slot)) != 0 ? Level(slot) : 0;
}

int CyberwareState::Used() const
{
    return Active(Legs) + Active(Arms) + Active(Dermis) + Active(Reactor);
}

} // namespace Zolvan
