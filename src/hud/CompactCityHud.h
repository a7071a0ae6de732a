#pragma once

#include "engine/scene/Component.h"
#include "game/session/interaction/IRideOffers.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Zolvan {

class CityNavigation;
class Font;
class HudElement;
class HudPanel;
class NetworkConnectionUI;
class NetworkPlayer;
class NpcDialogue;
class QuestJournal;
class UiButton;
class WorkNavigation;

/// The owner's on-screen interface, apart from the radar and the city map.
///
/// It is a shell: each panel and card is a class of its own, listed in `HudTable.cpp` and built on
/// the first frame. Until then every operation does nothing and every query reads false or empty.
/// `ModalViews` sees to it that at most one view is open at a time.
class CompactCityHud final : public Component, public IRideOffers {
public:
    static constexpr int SortingOrder = 160;

    Ref<NetworkPlayer> player;
    std::shared_ptr<Font> menuFont;

    /// Shows the combat buttons although no weapon is in hand.
    bool CombatExpanded = false;
    /// The route on the work target. The work board sets it.
    Ref<WorkNavigation> workNavigation;

    CompactCityHud();
    ~CompactCityHud() override;

    // The game menu and the top row

    /// Closes every other view and shows the game menu's main page.
    void Open();
    /// Closes the game menu and every panel, but not the map, the journal or the backpack.
    void Close();
    void Toggle();
    bool IsOpen() const;
    void ShowMenuPage(std::string_view page);
    void MenuBack();
    std::string MenuPage() const;
    /// The task line.
    std::string CompactGoal() const;

    Ref<UiButton> MenuButton() const;
    Ref<UiButton> FightButton() const;
    Ref<UiButton> JumpButton() const;
    Ref<UiButton> DebugButton() const;
    Ref<UiButton> SoundButton() const;
    Ref<UiButton> ExitButton() const;
    Ref<UiButton> LeaveWorldButton() const;
    Ref<UiButton> QuitGameButton() const;
    Ref<UiButton> CancelExitButton() const;

    // The character, settings and talk

    void OpenIdentity();
    void CloseIdentity();
    bool IdentityOpen() const;

    void OpenGraphics();
    void CloseGraphics();
    bool GraphicsOpen() const;

    void OpenDevelopment();
    void CloseDevelopment();
    bool DevelopmentOpen() const;
    Ref<SceneObject> DevelopmentView() const;
    void SelectDevelopment(bool skills);

    bool PinPersonalGoal(int goal);
    void ClearPersonalGoal();
    /// -1 for none.
    int TrackedPersonalGoal() const;
    std::string PersonalGoalPreferenceKey() const;
    bool PersonalJourneyReady() const;
    bool PersonalGoalVisible() const;
    std::string PersonalGoalCaption() const;
    bool JourneyToastVisible() const;
    std::string JourneyToastCaption() const;

    void OpenChat();
    void CloseChat();
    bool ChatOpen() const;

    void BeginDialogue();
    void CloseDialogue();
    bool DialogueOpen() const;
    Ref<NpcDialogue> Conversation() const;
    std::string DialogueText() const;
    Ref<UiButton> TalkButton() const;
    std::array<Ref<UiButton>, 3> DialogueChoices() const;

    // Work

    void OpenWork();
    void CloseWork();
    bool WorkOpen() const;
    Ref<SceneObject> WorkView() const;
    /// `kind` is -1 for every category.
    void OpenContracts(int kind);
    void OpenContractBriefing(int contract);
    bool ContractBriefingOpen() const;
    bool WorkCancellationOpen() const;
    int ContractResultCount() const;
    int ShownContractId(int row) const;
    /// Whether the journal tracks the work target.
    bool WorkRouteTracked() const;

    void OpenWorkCompass();
    bool WorkCompassVisible() const;
    std::string WorkCompassCaption() const;

    void OpenFirstSteps();
    void CloseFirstSteps();
    bool FirstStepsOpen() const;
    bool FirstStepsHintVisible() const;
    void DismissFirstStepsHint();

    void OpenJobs();
    void CloseJobs();
    bool JobsOpen() const;
    std::string JobsText() const;
    Ref<UiButton> TaxiOrderButton() const;

    void OpenBusiness();
    void CloseBusiness();
    bool BusinessOpen() const;
    Ref<UiButton> BusinessBuyButton() const;
    Ref<UiButton> BusinessSupplyButton() const;
    Ref<UiButton> BusinessDeliverButton() const;
    Ref<UiButton> BusinessCollectButton() const;

    // The city

    void OpenEvents();
    void CloseEvents();
    bool EventsOpen() const;
    Ref<SceneObject> EventsView() const;
    bool EventCompassVisible() const;
    std::string EventCompassCaption() const;

    void OpenCivic(int tab);
    void CloseCivic();
    bool CivicOpen() const;

    void OpenArsenal();
    void CloseArsenal();
    bool ArsenalOpen() const;

    void OpenCyberware();
    void CloseCyberware();
    bool CyberwareOpen() const;

    void OpenLifestyle();
    void CloseLifestyle();
    bool LifestyleOpen() const;

    void OpenLiving(int tab);
    void CloseLiving();
    bool LivingOpen() const;

    void OpenHousing();
    void CloseHousing();
    bool HousingOpen() const;
    Ref<UiButton> HousingBuyButton() const;
    Ref<UiButton> HousingEnterButton() const;
    Ref<UiButton> HousingExitButton() const;

    bool BusPanelVisible() const;
    bool MetroPanelVisible() const;
    bool OffersRide() const override;

    // For the panels

    /// The panel or card of that class; empty before it is built.
    template <class Element>
    Ref<Element> Find() const
    {
        for (const auto& element : elements)
            if (auto* found = dynamic_cast<Element*>(element.get()))
                return found;
        return nullptr;
    }

    /// Calls a method of an element. Before that is built, the result is false, zero or empty.
    template <class Element, class Method, class... Args>
    auto Call(Method method, Args... args) const
    {
        using Result = std::remove_cvref_t<std::invoke_result_t<Method, Element&, Args...>>;
        const Ref<Element> element = Find<Element>();
        return element ? Result(std::invoke(method, *element, args...)) : Result();
    }

    /// The modal panels in the order of the table.
    const std::vector<HudPanel*>& Panels() const { return panels; }
    /// Built, and on the owner's client.
    bool AcceptsCommands() const;

    /// Empty where the player or the scene has none.
    Ref<QuestJournal> Journal() const { return journal; }
    Ref<CityNavigation> Navigation() const { return navigation; }
    Ref<NetworkConnectionUI> Connection() const { return connection; }
    bool LoginPanelVisible() const;
    bool TaskLineReplaced() const;

private:
    void OnStarted() override;
    void OnLate() override;
    int LateOrder() const override;
    void OnDisabled() override;
    void OnDestroyed() override;

    std::vector<std::unique_ptr<HudElement>> elements;
    std::vector<HudPanel*> panels; ///< Those of `elements` that are modal.
    Ref<QuestJournal> journal;
    Ref<CityNavigation> navigation;
    Ref<NetworkConnectionUI> connection;
    bool initialized = false;
};

} // namespace Zolvan
