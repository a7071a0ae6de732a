// The HUD's operations on its work panels.
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/CompactCityHud.h"
#include "hud/cards/WorkCompass.h"
#include "hud/cards/WorkRouter.h"
#include "hud/panels/work/BusinessPanel.h"
#include "hud/panels/work/ContractBriefingPanel.h"
#include "hud/panels/work/ContractFinderPanel.h"
#include "hud/panels/work/FirstStepsPanel.h"
#include "hud/panels/work/JobsPanel.h"
#include "hud/panels/work/WorkBoardPanel.h"
#include "hud/panels/work/WorkCancellationPanel.h"

namespace Zolvan {
namespace {

// Returns the first open panel that is a WorkView, or null; the cast tells work views from the
// HUD's other panels. Inside CompactCityHud's members the name WorkView would find the method
// below and not the type, so the cast belongs out here.
HudPanel* OpenWorkView(const CompactCityHud& hud)
{
    for (HudPanel* panel : hud.Panels())
        if (panel->IsOpen() && dynamic_cast<WorkView*>(panel))
            return panel;
    return nullptr;
}

} // namespace

void CompactCityHud::OpenWork()
{
    Call<WorkBoardPanel>(&HudPanel::Open);
}

// Closes whichever work view the search finds, not just the board; with none open it does nothing.
void CompactCityHud::CloseWork()
{
    if (HudPanel* view = OpenWorkView(*this))
        view->Close();
}

bool CompactCityHud::WorkOpen() const
{
    return OpenWorkView(*this) != nullptr;
}

// Falls back to the board's view, so a result here does not mean that something is open; WorkOpen
// answers that.
Ref<SceneObject> CompactCityHud::WorkView() const
{
    const HudPanel* view = OpenWorkView(*this);
    return view ? view->View() : Call<WorkBoardPanel>(&HudPanel::View);
}

// Takes a kind or ContractFinderPanel::AllKinds (-1). OpenKind searches before it opens, so the
// list is fresh.
void CompactCityHud::OpenContracts(int kind)
{
    Call<ContractFinderPanel>(&ContractFinderPanel::OpenKind, kind);
}

void CompactCityHud::OpenContractBriefing(int contract)
{
    Call<ContractBriefingPanel>(&ContractBriefingPanel::OpenContract, contract);
}

bool CompactCityHud::ContractBriefingOpen() const
{
    return Call<ContractBriefingPanel>(&HudPanel::IsOpen);
}

bool CompactCityHud::WorkCancellationOpen() const
{
    return Call<WorkCancellationPanel>(&HudPanel::IsOpen);
}

// Counts the whole last search across its pages, not the rows on show.
int CompactCityHud::ContractResultCount() const
{
    return Call<ContractFinderPanel>(&ContractFinderPanel::ResultCount);
}

// Looks the panel up first so that a missing one yields -1, the value for an empty row; 0 would be
// a real contract id.
int CompactCityHud::ShownContractId(int row) const
{
    const auto finder = Find<ContractFinderPanel>();
    return finder ? finder->ShownId(row) : -1;
}

bool CompactCityHud::WorkRouteTracked() const
{
    return Call<WorkRouter>(&WorkRouter::Tracked);
}

void CompactCityHud::OpenWorkCompass()
{
    Call<WorkCompass>(&WorkCompass::Tap);
}

bool CompactCityHud::WorkCompassVisible() const
{
    return Call<WorkCompass>(&CompassCard::Visible);
}

std::string CompactCityHud::WorkCompassCaption() const
{
    return Call<WorkCompass>(&CompassCard::Caption);
}

// The guide's menu shortcut and the invitation come through here too, so the alive check covers
// them.
void CompactCityHud::OpenFirstSteps()
{
    if (player->health->IsAlive())
        Call<FirstStepsPanel>(&HudPanel::Open);
}

// Hides the invitation along with the window. HideHint stores nothing, so Update may offer it
// again.
void CompactCityHud::CloseFirstSteps()
{
    Call<FirstStepsPanel>(&FirstStepsPanel::HideHint);
    Call<FirstStepsPanel>(&HudPanel::Close);
}

bool CompactCityHud::FirstStepsOpen() const
{
    return Call<FirstStepsPanel>(&HudPanel::IsOpen);
}

bool CompactCityHud::FirstStepsHintVisible() const
{
    return Call<FirstStepsPanel>(&FirstStepsPanel::HintVisible);
}

// Differs from CloseFirstSteps in storing the refusal, once the character's key is known.
void CompactCityHud::DismissFirstStepsHint()
{
    Call<FirstStepsPanel>(&FirstStepsPanel::DismissHint);
}

void CompactCityHud::OpenJobs()
{
    Call<JobsPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseJobs()
{
    Call<JobsPanel>(&HudPanel::Close);
}

// JobsPanel is a plain HudPanel and not a WorkView, so WorkOpen does not count it and CloseWork
// leaves it open.
bool CompactCityHud::JobsOpen() const
{
    return Call<JobsPanel>(&HudPanel::IsOpen);
}

std::string CompactCityHud::JobsText() const
{
    return Call<JobsPanel>(&JobsPanel::TaxiText);
}

Ref<UiButton> CompactCityHud::TaxiOrderButton() const
{
    return Call<JobsPanel>(&JobsPanel::OrderButton);
}

void CompactCityHud::OpenBusiness()
{
    Call<BusinessPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseBusiness()
{
    Call<BusinessPanel>(&HudPanel::Close);
}

bool CompactCityHud::BusinessOpen() const
{
    return Call<BusinessPanel>(&HudPanel::IsOpen);
}

// Like the three getters below, returns a Ref, so the caller reaches the button itself and not a
// copy of its state.
Ref<UiButton> CompactCityHud::BusinessBuyButton() const
{
    return Call<BusinessPanel>(&BusinessPanel::BuyButton);
}

Ref<UiButton> CompactCityHud::BusinessSupplyButton() const
{
    return Call<BusinessPanel>(&BusinessPanel::SupplyButton);
}

Ref<UiButton> CompactCityHud::BusinessDeliverButton() const
{
    return Call<BusinessPanel>(&BusinessPanel::DeliverButton);
}

Ref<UiButton> CompactCityHud::BusinessCollectButton() const
{
    return Call<BusinessPanel>(&BusinessPanel::CollectButton);
}

} // namespace Zolvan
