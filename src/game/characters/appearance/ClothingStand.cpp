/*
 * Turns the wardrobe's state into the stand's prompt and passes a server-side attempt on to
 * NetworkWardrobe::TryShopOnServer, which checks reach, takes the money and changes the jacket.
 */
#include "game/characters/appearance/ClothingStand.h"

#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/shared/Money.h"

#include <fmt/format.h>

namespace Zolvan {

std::string ClothingStand::ActionText() const
{
    return fmt::format("Купить бордовую куртку · {} ₽",
                       Money::Spelled(NetworkWardrobe::JacketPrice));
}

bool ClothingStand::TryInteractOnServer(PlayerInteractor& player)
{
    // A player without a wardrobe is refused here before the pointer is used.
    const Ref<NetworkWardrobe> wardrobe = player.Get<NetworkWardrobe>();
    return IsServer() && IsAvailableFor(player) && wardrobe &&
           wardrobe->TryShopOnServer(*this, player);
}

bool ClothingStand::IsAvailableFor(const PlayerInteractor& player) const
{
    return IsAvailable() && player.CanAct();
}

std::string ClothingStand::ActionTextFor(const PlayerInteractor& player) const
{
    const Ref<NetworkWardrobe> wardrobe = player.Get<NetworkWardrobe>();
    if (!wardrobe || !wardrobe->OwnsJacket())
        return ActionText();
    // The offer is the opposite of what is worn: Equipped() of 1 offers the base jacket.
    return wardrobe->Equipped() == NetworkWardrobe::BurgundyJacket
               ? "Надеть базовую куртку · бесплатно"
               : "Надеть бордовую куртку · бесплатно";
}

} // namespace Zolvan
