/*
 * Lists the HUD's elements as rows, each pairing a build function with modal rules. The shell
 * walks the rows once, builds each element, hands the rules to those that are panels, and later
 * updates the elements in the same order. A new element therefore needs a row here, placed after
 * whatever its constructor looks up and before whatever must see its state in the same frame. Rows
 * without rules are either plain cards or panels content with the defaults.
 */
#include "hud/HudTable.h"

#include "hud/cards/ActionButtons.h"
#include "hud/cards/BusCard.h"
#include "hud/cards/CardStack.h"
#include "hud/cards/CourtControls.h"
#include "hud/cards/EventCompass.h"
#include "hud/cards/FlightControls.h"
#include "hud/cards/MetroCard.h"
#include "hud/cards/ModalShade.h"
#include "hud/cards/PersonalJourney.h"
#include "hud/cards/PlaceRouter.h"
#include "hud/cards/TaskLines.h"
#include "hud/cards/TopRow.h"
#include "hud/cards/WorkCompass.h"
#include "hud/cards/WorkRouter.h"
#include "hud/panels/CharacterCreator.h"
#include "hud/panels/ChatPanel.h"
#include "hud/panels/ConversationPanel.h"
#include "hud/panels/DevelopmentPanel.h"
#include "hud/panels/GameMenu.h"
#include "hud/panels/GraphicsPanel.h"
#include "hud/panels/city/ArsenalPanel.h"
#include "hud/panels/city/CivicPanel.h"
#include "hud/panels/city/CyberwarePanel.h"
#include "hud/panels/city/EventsPanel.h"
#include "hud/panels/city/HousingPanel.h"
#include "hud/panels/city/LifestylePanel.h"
#include "hud/panels/city/LivingPanel.h"
#include "hud/panels/work/BusinessPanel.h"
#include "hud/panels/work/ContractBriefingPanel.h"
#include "hud/panels/work/ContractFinderPanel.h"
#include "hud/panels/work/FirstStepsPanel.h"
#include "hud/panels/work/JobsPanel.h"
#include "hud/panels/work/WorkBoardPanel.h"
#include "hud/panels/work/WorkCancellationPanel.h"

namespace Zolvan {
namespace {

// Makes the row for one class. Rules left out keep the defaults of `ModalRules`: the chat row
// names two, so it stays open on death with a margin of 20 but is refreshed only on opening, while
// the work board is refreshed every 0.25 seconds, closes on death and keeps the margin of 16.
template <class Element>
constexpr HudRow Row(ModalRules rules = {})
{
    // The lambda captures nothing, so it converts to the plain function pointer in `HudRow` and
    // the whole table can be a compile-time constant.
    return {[](CompactCityHud& hud) -> std::unique_ptr<HudElement> {
                return std::make_unique<Element>(hud);
            },
            rules};
}

// The stack and the menu precede all that add to them, the conversation takes T before the chat
// can, the event compass takes its slot before the work compass can, and the task lines follow
// whatever may replace them.
constexpr HudRow Rows[] = {
    Row<CardStack>(),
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
    Row<DevelopmentPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<WorkRouter>(),
    Row<WorkBoardPanel>({.refreshSeconds = 0.25}),
    Row<ContractFinderPanel>({.refreshSeconds = 0.25}),
    Row<ContractBriefingPanel>({.refreshSeconds = 0.25}),
    Row<WorkCancellationPanel>({.refreshSeconds = 0.25}),
    Row<FirstStepsPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<JobsPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<BusinessPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<PlaceRouter>(),
    Row<EventsPanel>({.refreshSeconds = 0.2}),
    Row<CivicPanel>({.refreshSeconds = ModalRules::EveryFrame, .closesOnDeath = false}),
    Row<ArsenalPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<CyberwarePanel>({.refreshSeconds = 0.2}),
    Row<LifestylePanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<LivingPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<HousingPanel>({.refreshSeconds = ModalRules::EveryFrame}),
    Row<CourtControls>(),
    Row<BusCard>(),
    Row<MetroCard>(),
    Row<EventCompass>(),
    Row<WorkCompass>(),
    Row<TaskLines>(),
};

} // namespace

// The span points into a constant array that lives as long as the program, so callers may keep it.
std::span<const HudRow> HudTable()
{
    return Rows;
}

} // namespace Zolvan
