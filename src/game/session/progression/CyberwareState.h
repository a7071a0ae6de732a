#pragma once

#include <boost/describe.hpp>

#include <cstdint>

namespace Zolvan {

/// The four implants: each one's level (0 is not installed) and whether it is switched on.
struct CyberwareState {
    enum Slot : int { Legs, Arms, Dermis, Reactor, SlotCount };

    static constexpr int MaximumLevel = 3;
    /// The power available. An active implant draws its level.
    static constexpr int Capacity = 6;

    int32_t legs = 0;
    int32_t arms = 0;
    int32_t dermis = 0;
    int32_t reactor = 0;
    int32_t activeMask = 0; ///< One bit per slot.

    static bool IsSlot(int slot) { return slot >= 0 && slot < SlotCount; }
    static bool Valid(const CyberwareState& state);

    /// 0 for anything but a slot.
    int Level(int slot) const;
    void SetLevel(int slot, int level);
    /// The slot's level while it is switched on, else 0.
    int Active(int slot) const;
    /// The power drawn.
    int Used() const;

    bool operator==(const CyberwareState&) const = default;
};
BOOST_DESCRIBE_STRUCT(CyberwareState, (), (legs, arms, dermis, reactor, activeMask))

} // namespace Zolvan
