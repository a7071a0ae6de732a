/*
 * Turns the offer of a derived card into a caption, a button and a stored callback. Each update
 * asks for the offer anew, so the button and the E key run the same, latest callback.
 */
#include "hud/cards/PassengerCard.h"

#include "game/characters/input/DesktopInput.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/cards/CardStack.h"

namespace Zolvan {

PassengerCard::PassengerCard(CompactCityHud& hud, Look look) : HudElement(hud)
{
    // `bottom` is the lower edge, but the position is the centre: 20 with a height of 150 gives
    // 95.
    card = UiKit::Card(hud, std::move(look.name), {0, look.bottom + look.size.y / 2}, look.size,
                       Anchor::Bottom, look.color)
               .Object();
    caption = UiKit::Label(card, {}, {0, 36}, {look.size.x - 20, look.size.y - 82}, look.fontSize);
    button = UiKit::Button(card, std::move(look.action), {0, 41 - look.size.y / 2},
                           {look.size.x - 50, 58}, [this] { Use(); });
    hud.Find<CardStack>()->Add(UiRect::Of(*card));
    card->SetActive(false);
}

void PassengerCard::Use()
{
    if (run)
        run();
}

void PassengerCard::Update(bool free)
{
    std::optional<Offer> offer = free && PlayerAlive() ? CurrentOffer() : std::nullopt;
    card->SetActive(offer.has_value());
    // Without an offer the old callback is dropped too, so Use cannot run an action whose card is
    // gone.
    run = offer ? std::move(offer->run) : nullptr;
    if (!offer)
        return;
    caption->text = std::move(offer->caption);
    button->SetCaption(offer->action);
    button->interactable = bool(run);
    if (DesktopInput::Pressed(Key::E))
        Use();
}

Vec3 PassengerCard::Chest() const
{
    return Player().interactor->InteractionOrigin();
}

} // namespace Zolvan
