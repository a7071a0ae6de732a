/*
 * Supplies the common frame of the compass cards: a tappable card in the top column, its text
 * lines, an arrow and a refresh timer. A derived class adds the lines and the arrow in its
 * constructor and then drives visibility and text itself.
 */
#include "hud/cards/CompassCard.h"

#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/cards/CardStack.h"
#include "hud/cards/ContractDirectionGraphic.h"

namespace Zolvan {

CompassCard::CompassCard(CompactCityHud& hud, std::string name, std::function<void()> onTap)
    : HudElement(hud),
      card(UiKit::Button(hud, std::move(name), {0, -155}, Size, std::move(onTap), Anchor::Top))
{
    card->Background().color = {0.035f, 0.095f, 0.12f, 0.96f};
    // The exchange is busy for a moment every few seconds, and the card must not blink with it.
    card->fadesOutOfUse = false;
    // The button's single caption makes room for the separate lines of AddLine.
    card->Caption().Object().DestroyNow();
    // The stack reads the margin from the card's position and size, so both must be set by now.
    hud.Find<CardStack>()->Add(card->Frame());
    UiKit::SetActive(card, false);
}

std::string CompassCard::Caption() const
{
    // The constructor leaves these three labels unset; a derived class must assign them before
    // this is called.
    return title->text + "\n" + step->text + "\n" + details->text;
}

UiText& CompassCard::AddLine(std::string name, Vec2 position, Vec2 size, float fontSize,
                             Color color)
{
    UiText& line = UiKit::LeftLabel(card, {}, position, size, fontSize);
    line.Object().SetName(std::move(name));
    line.style.markup = false;
    line.bestFitMinimum = 17;
    line.color = color;
    return line;
}

void CompassCard::AddArrow(std::string name, Vec2 position, float size)
{
    arrow = UiKit::Box(card, std::move(name), position, {size, size})
                .Object()
                .Add<ContractDirectionGraphic>();
    arrow->color = Hint;
}

bool CompassCard::InWorld() const
{
    const auto streamer = WorldChunkStreamer::Active();
    return Player().IsOwner() && streamer && streamer->Ready();
}

bool CompassCard::RefreshDue(double seconds)
{
    // A true answer also starts the next interval, so ask only when ready to redraw.
    return nextRefresh.TryStart(seconds);
}

} // namespace Zolvan
