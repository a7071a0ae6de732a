#include "game/hud/HudTable.h"

#include "game/hud/cards/ActionButtons.h"
#include "game/hud/cards/FlightControls.h"
#include "game/hud/cards/ModalShade.h"
#include "game/hud/cards/PersonalJourney.h"
#include "game/hud/cards/TaskLines.h"
#include "game/hud/cards/TopRow.h"
#include "game/hud/panels/CharacterCreator.h"
#include "game/hud/panels/ChatPanel.h"
#include "game/hud/panels/ConversationPanel.h"
#include "game/hud/panels/DevelopmentPanel.h"
#include "game/hud/panels/GameMenu.h"
#include "game/hud/panels/GraphicsPanel.h"

namespace Zolvan {
namespace {

template <class Element>
constexpr HudRow Row(ModalRules rules = {})
{
    return {[](CompactCityHud& hud) -> std::unique_ptr<HudElement> {
                return std::make_unique<Element>(hud);
            },
            rules};
}

// The menu precedes all that add shortcuts to it, the conversation takes T before the chat can,
// and the task lines follow whatever may replace them.
constexpr HudRow Rows[] = {
    Row<ModalShade>(),
    Row<TopRow>(),
    Row<ActionButtons>(),
    Row<GameMenu>(),
    Row<FlightControls>(),
    Row<ConversationPanel>(),
    Row<CharacterCreator>(),
    Row<GraphicsPanel>(),
    Row<ChatPanel>({.closesOnDeath = false, .screenMargin = 20}),
    Row<PersonalJourney>(),
    Row<DevelopmentPanel>({.refreshSeconds = 0.3}),
    Row<TaskLines>(),
};

} // namespace

std::span<const HudRow> HudTable()
{
    return Rows;
}

} // namespace Zolvan
