#pragma once

namespace Zolvan {

/// What a walker touched during one move.
struct WalkerContacts {
    bool below = false;
    bool sides = false;
    bool above = false;
};

} // namespace Zolvan
