// The HUD's operations on the menu, the character's panels and talk, each handed to its element.

#include "hud/CompactCityHud.h"

#include "hud/cards/ActionButtons.h"
#include "hud/cards/FlightControls.h"
#include "hud/cards/PersonalJourney.h"
#include "hud/cards/TaskLines.h"
#include "hud/cards/TopRow.h"
#include "hud/panels/CharacterCreator.h"
#include "hud/panels/ChatPanel.h"
#include "hud/panels/ConversationPanel.h"
#include "hud/panels/DevelopmentPanel.h"
#include "hud/panels/GameMenu.h"
#include "hud/panels/GraphicsPanel.h"

namespace Zolvan {

// `Call` looks up the element by its class and runs the method inherited from `HudPanel`, so the
// checks and the closing of other views happen there.
void CompactCityHud::Open()
{
    Call<GameMenu>(&HudPanel::Open);
}

bool CompactCityHud::IsOpen() const
{
    return Call<GameMenu>(&HudPanel::IsOpen);
}

// Only the menu's own state decides. With another panel open and the menu closed, this opens the
// menu, and that closes the other panel. With the menu open, `Close` goes through every panel.
void CompactCityHud::Toggle()
{
    if (IsOpen())
        Close();
    else
        Open();
}

// The page name is passed on as a view, so its characters must live at least until the call
// returns.
void CompactCityHud::ShowMenuPage(std::string_view page)
{
    Call<GameMenu>(&GameMenu::ShowPage, page);
}

void CompactCityHud::MenuBack()
{
    Call<GameMenu>(&GameMenu::Back);
}

// `Call` strips references from its result type, so the caller gets a string of its own.
std::string CompactCityHud::MenuPage() const
{
    return Call<GameMenu>(&GameMenu::Page);
}

std::string CompactCityHud::CompactGoal() const
{
    return Call<TaskLines>(&TaskLines::Task);
}

// Like the other button queries here, this gives an empty reference until the element is built, so
// callers must test it.
Ref<UiButton> CompactCityHud::MenuButton() const
{
    return Call<TopRow>(&TopRow::MenuButton);
}

Ref<UiButton> CompactCityHud::FightButton() const
{
    return Call<ActionButtons>(&ActionButtons::FightButton);
}

Ref<UiButton> CompactCityHud::JumpButton() const
{
    return Call<ActionButtons>(&ActionButtons::JumpButton);
}

// Comes from the flight controls, not from the action buttons that supply the fight and jump
// buttons.
Ref<UiButton> CompactCityHud::DebugButton() const
{
    return Call<FlightControls>(&FlightControls::DebugButton);
}

Ref<UiButton> CompactCityHud::SoundButton() const
{
    return Call<GameMenu>(&GameMenu::SoundButton);
}

Ref<UiButton> CompactCityHud::ExitButton() const
{
    return Call<GameMenu>(&GameMenu::ExitButton);
}

Ref<UiButton> CompactCityHud::LeaveWorldButton() const
{
    return Call<GameMenu>(&GameMenu::LeaveWorldButton);
}

Ref<UiButton> CompactCityHud::QuitGameButton() const
{
    return Call<GameMenu>(&GameMenu::QuitGameButton);
}

Ref<UiButton> CompactCityHud::CancelExitButton() const
{
    return Call<GameMenu>(&GameMenu::CancelExitButton);
}

void CompactCityHud::OpenIdentity()
{
    Call<CharacterCreator>(&HudPanel::Open);
}

// Harmless when the panel is already closed, since `HudPanel::Close` returns before it changes
// anything.
void CompactCityHud::CloseIdentity()
{
    Call<CharacterCreator>(&HudPanel::Close);
}

bool CompactCityHud::IdentityOpen() const
{
    return Call<CharacterCreator>(&HudPanel::IsOpen);
}

void CompactCityHud::OpenGraphics()
{
    Call<GraphicsPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseGraphics()
{
    Call<GraphicsPanel>(&HudPanel::Close);
}

bool CompactCityHud::GraphicsOpen() const
{
    return Call<GraphicsPanel>(&HudPanel::IsOpen);
}

// Its row in the table asks for a refresh on every frame, so the page keeps up with replicated
// state while it is open.
void CompactCityHud::OpenDevelopment()
{
    Call<DevelopmentPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseDevelopment()
{
    Call<DevelopmentPanel>(&HudPanel::Close);
}

bool CompactCityHud::DevelopmentOpen() const
{
    return Call<DevelopmentPanel>(&HudPanel::IsOpen);
}

Ref<SceneObject> CompactCityHud::DevelopmentView() const
{
    return Call<DevelopmentPanel>(&HudPanel::View);
}

// Only hands the choice to the panel; showing the panel is the separate job of `OpenDevelopment`.
void CompactCityHud::SelectDevelopment(bool skills)
{
    Call<DevelopmentPanel>(&DevelopmentPanel::ShowPage, skills);
}

// False also comes back when the element is not built yet, so it does not by itself mean that the
// goal was refused.
bool CompactCityHud::PinPersonalGoal(int goal)
{
    return Call<PersonalJourney>(&PersonalJourney::Pin, goal);
}

void CompactCityHud::ClearPersonalGoal()
{
    Call<PersonalJourney>(&PersonalJourney::Unpin);
}

int CompactCityHud::TrackedPersonalGoal() const
{
    // `Call` is avoided here because its fallback for an int is 0, which would not read as "none".
    // The explicit test returns `NoGoal` instead.
    const auto journey = Find<PersonalJourney>();
    return journey ? journey->Pinned() : PersonalJourney::NoGoal;
}

std::string CompactCityHud::PersonalGoalPreferenceKey() const
{
    return Call<PersonalJourney>(&PersonalJourney::PreferenceKey);
}

bool CompactCityHud::PersonalJourneyReady() const
{
    return Call<PersonalJourney>(&PersonalJourney::Ready);
}

bool CompactCityHud::PersonalGoalVisible() const
{
    return Call<PersonalJourney>(&PersonalJourney::CardVisible);
}

std::string CompactCityHud::PersonalGoalCaption() const
{
    return Call<PersonalJourney>(&PersonalJourney::CardCaption);
}

// The toast and the goal card belong to the same element but are queried separately, so one being
// visible says nothing about the other.
bool CompactCityHud::JourneyToastVisible() const
{
    return Call<PersonalJourney>(&PersonalJourney::ToastVisible);
}

std::string CompactCityHud::JourneyToastCaption() const
{
    return Call<PersonalJourney>(&PersonalJourney::ToastCaption);
}

// The table keeps the chat open when the player dies, unlike panels with the default rules.
void CompactCityHud::OpenChat()
{
    Call<ChatPanel>(&HudPanel::Open);
}

void CompactCityHud::CloseChat()
{
    Call<ChatPanel>(&HudPanel::Close);
}

bool CompactCityHud::ChatOpen() const
{
    return Call<ChatPanel>(&HudPanel::IsOpen);
}

// Starts through the panel's own `Begin` rather than the plain `Open` used for the other panels,
// while `CloseDialogue` uses the common `Close`.
void CompactCityHud::BeginDialogue()
{
    Call<ConversationPanel>(&ConversationPanel::Begin);
}

void CompactCityHud::CloseDialogue()
{
    Call<ConversationPanel>(&HudPanel::Close);
}

bool CompactCityHud::DialogueOpen() const
{
    return Call<ConversationPanel>(&HudPanel::IsOpen);
}

Ref<NpcDialogue> CompactCityHud::Conversation() const
{
    return Call<ConversationPanel>(&ConversationPanel::Speaker);
}

std::string CompactCityHud::DialogueText() const
{
    return Call<ConversationPanel>(&ConversationPanel::Words);
}

Ref<UiButton> CompactCityHud::TalkButton() const
{
    return Call<ConversationPanel>(&ConversationPanel::TalkButton);
}

// Before the panel is built, the fallback is an array of three empty references, so its size is
// the same but each entry needs a test.
std::array<Ref<UiButton>, 3> CompactCityHud::DialogueChoices() const
{
    return Call<ConversationPanel>(&ConversationPanel::Choices);
}

} // namespace Zolvan
