#pragma once

#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"

namespace Zolvan {

/// The money and the first backpack slot, which a player must find again after reconnecting.
struct Belongings {
    int64_t kopeks = 0;
    int firstSlotQuantity = 0;

    static Belongings Of(const NetworkPlayer& player)
    {
        return {player.Require<NetworkWallet>().BalanceKopeks(),
                player.Require<NetworkInventory>().GetSlot(0).Quantity};
    }

    bool operator==(const Belongings&) const = default;
};

} // namespace Zolvan
