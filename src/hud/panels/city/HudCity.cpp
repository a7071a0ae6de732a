// The HUD's operations on its city panels and cards.
#include "hud/CompactCityHud.h"
#include "hud/cards/BusCard.h"
#include "hud/cards/EventCompass.h"
#include "hud/cards/MetroCard.h"
#include "hud/panels/city/ArsenalPanel.h"
#include "hud/panels/city/CivicPanel.h"
#include "hud/panels/city/CyberwarePanel.h"
#include "hud/panels/city/EventsPanel.h"
#include "hud/panels/city/HousingPanel.h"
#include "hud/panels/city/LifestylePanel.h"
#include "hud/panels/city/LivingPanel.h"

namespace Zolvan {

void CompactCityHud::OpenEvents()
{
    // Call takes the panel type and the member to run on it. Open belongs to the shared base
    // class, so the other panels are opened the same way.
    Call<EventsPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseEvents()
{
    Call<EventsPanel>(&HudPanel::Close);
}

bool CompactCityHud::EventsOpen() const
{
    return Call<EventsPanel>(&HudPanel::IsOpen);
}

Ref<SceneObject> CompactCityHud::EventsView() const
{
    // Hands out the window object itself, not just whether it is open.
    return Call<EventsPanel>(&HudPanel::View);
}

void CompactCityHud::OpenCivic(int tab)
{
    // The number follows CivicPanel::Tab, so 0 is Army, 1 MyCase and 2 LegalHelp.
    Call<CivicPanel>(&TabbedActionsPanel::OpenTab, tab);
}

void CompactCityHud::CloseCivic()
{
    Call<CivicPanel>(&HudPanel::Close);
}

bool CompactCityHud::CivicOpen() const
{
    return Call<CivicPanel>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenArsenal()
{
    Call<ArsenalPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseArsenal()
{
    Call<ArsenalPanel>(&HudPanel::Close);
}

bool CompactCityHud::ArsenalOpen() const
{
    return Call<ArsenalPanel>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenCyberware()
{
    // Where the art direction shows no implants the panel has built no window. Nothing is returned
    // here, so callers learn the outcome from CyberwareOpen.
    Call<CyberwarePanel>(&HudPanel::Open);
}

void CompactCityHud::CloseCyberware()
{
    Call<CyberwarePanel>(&HudPanel::Close);
}

bool CompactCityHud::CyberwareOpen() const
{
    return Call<CyberwarePanel>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenLifestyle()
{
    Call<LifestylePanel>(&HudPanel::Open);
}

void CompactCityHud::CloseLifestyle()
{
    Call<LifestylePanel>(&HudPanel::Close);
}

bool CompactCityHud::LifestyleOpen() const
{
    return Call<LifestylePanel>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenLiving(int tab)
{
    // The number is a tab of LivingPanel and has nothing to do with the tabs of CivicPanel.
    Call<LivingPanel>(&TabbedActionsPanel::OpenTab, tab);
}

void CompactCityHud::CloseLiving()
{
    Call<LivingPanel>(&HudPanel::Close);
}

bool CompactCityHud::LivingOpen() const
{
    return Call<LivingPanel>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenHousing()
{
    Call<HousingPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseHousing()
{
    // Closing also cancels a purchase that was waiting for its second press.
    Call<HousingPanel>(&HudPanel::Close);
}

bool CompactCityHud::HousingOpen() const
{
    return Call<HousingPanel>(&HudPanel::IsOpen);
}

Ref<UiButton> CompactCityHud::HousingBuyButton() const
{
    // Pressing this button once just arms the purchase; a second press sends it.
    return Call<HousingPanel>(&HousingPanel::BuyButton);
}

Ref<UiButton> CompactCityHud::HousingEnterButton() const
{
    // Its interactable flag is as fresh as the panel's last Refresh.
    return Call<HousingPanel>(&HousingPanel::EnterButton);
}

Ref<UiButton> CompactCityHud::HousingExitButton() const
{
    return Call<HousingPanel>(&HousingPanel::ExitButton);
}

bool CompactCityHud::EventCompassVisible() const
{
    // Visible comes from the compass base class, while the template argument picks which compass
    // is asked.
    return Call<EventCompass>(&CompassCard::Visible);
}

std::string CompactCityHud::EventCompassCaption() const
{
    return Call<EventCompass>(&CompassCard::Caption);
}

bool CompactCityHud::BusPanelVisible() const
{
    // Bus and metro share a card base class, so both are asked with the same member.
    return Call<BusCard>(&PassengerCard::Visible);
}

bool CompactCityHud::MetroPanelVisible() const
{
    return Call<MetroCard>(&PassengerCard::Visible);
}

bool CompactCityHud::OffersRide() const
{
    // True if either card offers a ride; the metro card is asked only when the bus card does not.
    // This asks for an offer, which is a separate question from being visible.
    return Call<BusCard>(&PassengerCard::Offers) || Call<MetroCard>(&PassengerCard::Offers);
}

} // namespace Zolvan
