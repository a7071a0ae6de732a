#pragma once

namespace Zolvan {

/// The one friend through which tests reach private members. Each accessor takes `auto&`, so that
/// this header needs no other:
///
///     static auto& Heat(auto& combat) { return combat.heat; }
struct TestAccess {
    // Session

    // World

    // Characters

    // Population

    // Economy

    // Conflict

    // HUD
};

} // namespace Zolvan
