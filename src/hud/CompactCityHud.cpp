/*
 * Builds the HUD's elements from the table on start, owns them in `elements` and lists the modal
 * ones again in `panels`. Each late pass then handles Tab, applies the open panel's rules, updates
 * the elements and finally arranges the card stack. `initialized` gates all of this and the
 * commands, from the end of `OnStarted` until `OnDestroyed`.
 */
#include "hud/CompactCityHud.h"

#include "engine/scene/Objects.h"
#include "game/characters/input/DesktopInput.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/LateStage.h"
#include "hud/HudTable.h"
#include "hud/cards/CardStack.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/map/WorkNavigation.h"
#include "hud/panels/GameMenu.h"

#include <algorithm>

namespace Zolvan {

CompactCityHud::CompactCityHud() = default;
// Defined here because the header only forward-declares `HudElement`, and deleting the elements
// needs the complete type.
CompactCityHud::~CompactCityHud() = default;

void CompactCityHud::Close()
{
    for (HudPanel* panel : panels)
        panel->Close();
}

bool CompactCityHud::AcceptsCommands() const
{
    // `initialized` comes first, so the player is not touched before the start.
    return initialized && player->IsOwner();
}

bool CompactCityHud::LoginPanelVisible() const
{
    return connection && connection->PanelVisible();
}

bool CompactCityHud::TaskLineReplaced() const
{
    return std::ranges::any_of(elements, &HudElement::ReplacesTaskLine);
}

void CompactCityHud::OnStarted()
{
    journal = player->Object().GetInChildren<QuestJournal>(Inactive::Include);
    navigation = player->Object().GetInChildren<CityNavigation>(Inactive::Include);
    connection = Objects::FindFirst<NetworkConnectionUI>(Inactive::Include);
    player->Departing.Subscribe(*this, &CompactCityHud::Close);
    UiKit::Canvas(*this, SortingOrder);

    for (const HudRow& row : HudTable()) {
        HudElement& element = *elements.emplace_back(row.build(*this));
        // The raw pointers stay valid while `elements` grows, since only the owning pointers move.
        if (auto* panel = dynamic_cast<HudPanel*>(&element)) {
            panel->SetRules(row.rules);
            panels.push_back(panel);
        }
    }
    // Follows the loop, because constructors of later rows may still add menu shortcuts.
    Find<GameMenu>()->ArrangePages();
    if (menuFont)
        for (const Ref<UiText>& text : Object().GetAllInChildren<UiText>(Inactive::Include))
            if (!text->font)
                text->font = menuFont;
    initialized = true;
}

void CompactCityHud::OnLate()
{
    if (!initialized)
        return;
    if (DesktopInput::Pressed(Key::Tab))
        Toggle();
    // One panel only: the one that Escape goes back to must not answer the same key.
    if (const auto open = std::ranges::find_if(panels, &HudPanel::IsOpen); open != panels.end())
        (*open)->ApplyRules(DesktopInput::Pressed(Key::Escape));

    // Read after Tab and Escape, which may have opened or closed a panel in this frame.
    const bool free = !player->ModalOpen() && !LoginPanelVisible();
    for (const auto& element : elements)
        Guarded([&] { element->Update(free); });
    Find<CardStack>()->Arrange();
}

int CompactCityHud::LateOrder() const
{
    return LateStage::Hud;
}

void CompactCityHud::OnDisabled()
{
    Close();
    for (const auto& element : elements)
        element->Reset();
}

void CompactCityHud::OnDestroyed()
{
    initialized = false;
    // Cleared first, as these pointers refer to objects owned by `elements`.
    panels.clear();
    elements.clear();
}

} // namespace Zolvan
