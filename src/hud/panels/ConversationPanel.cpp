/*
 * Finds the citizen that the player can talk to and runs the conversation on a card. Update scans
 * a few times a second and keeps the result in `nearby`, which the talk button stands for; Begin
 * turns it into `speaker`, whose replies fill the card. While the card is open, Update checks each
 * frame that the conversation still holds and closes it if not. OnClosed releases the speaker,
 * whichever way the card was closed.
 */
#include "hud/panels/ConversationPanel.h"

#include "engine/render/Camera.h"
#include "engine/scene/Objects.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/views/CombatHud.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

/// A conversation holds further than it begins, so that a small step does not end it.
constexpr float BeginMetres = 3.2f;
// Someone addressed at 3 m may drift to 4 m and still be spoken to, but cannot be addressed anew
// from there.
constexpr float HoldMetres = 4.2f;
constexpr double ScanSeconds = 0.2;
// In viewport coordinates, so a citizen at the very edge of the picture is not offered.
constexpr Rect InnerView{0.05f, 0.05f, 0.9f, 0.9f};

/// The first is replaced by the speaker's own topic.
constexpr const char* Questions[] = {"", "Как пройти к достопримечательностям?",
                                     "Чем здесь можно заняться?"};

// A robot gets the line with its name, even if it is defiant.
std::string MoodOf(const NpcDialogue& speaker)
{
    if (const auto robot = speaker.Get<RobotCitizen>())
        return fmt::format("{} · канал связи открыт", robot->Name());
    return speaker.IsDefiant() ? "Смотрит прямо на вас и слегка усмехается."
                               : "Собеседник обращается к вам.";
}

} // namespace

using namespace UiKit;

ConversationPanel::ConversationPanel(CompactCityHud& hud) : HudPanel(hud)
{
    talk = Button(
        hud, "Поговорить · T", {-165, 345}, {280, 64}, [this] { Begin(); }, Anchor::BottomRight);
    SetActive(talk, false);

    UiImage& view = Fill(Cover(hud, "Conversation"), Color::Clear);
    UiImage& card = Card(view, "ConversationCard", {}, {940, 780});
    SetView(view.Object(), card.Frame());
    Title(card, "Разговор", {0, 328}, {840, 50}, 30);
    mood = Label(card, {}, {0, 282}, {840, 38}, 19);
    mood->color = UiTheme::Muted;
    words = LeftLabel(Inset(card, "Speech", {0, 152}, {840, 196}), {}, {}, {796, 180}, 25);
    words->bestFitMinimum = 18;
    // The captions double as the layout order, at y = 2, -76 and -154. The index is passed on to
    // the speaker as the number of the question.
    for (int choice = 0; choice < int(choices.size()); ++choice)
        choices[choice] = Button(card, Questions[choice], {0, 2 - 78 * choice}, {840, 64},
                                 [this, choice] { Choose(choice); });
    Button(card, "Ответить грубо", {0, -240}, {840, 62}, [this] { AnswerRudely(); })
        .Background()
        .color = UiTheme::Danger;
    Button(card, "До встречи · Esc", {0, -322}, {840, 62}, [this] { Close(); });
}

void ConversationPanel::Begin()
{
    // The scan behind `nearby` may be up to 0.2 seconds old, so the reach and the player's state
    // are checked again here.
    if (!CanConverse() || !Player().CanUseActions() || hud.LoginPanelVisible() || !nearby ||
        !nearby->Reachable(Player(), BeginMetres))
        return;
    Open();
    speaker = nearby;
    speaker->SetTalking(true);
    words->text = speaker->Greet();
    mood->text = MoodOf(*speaker);
    choices[0]->SetCaption(speaker->Topic());
}

void ConversationPanel::Update(bool free)
{
    if (IsOpen() && (!ConversationHolds() || hud.LoginPanelVisible() || !Player().ModalOpen()))
        Close();
    // The caption is renewed with the scan, since T stops being the talk key while it is taken for
    // firing.
    if (nextScan.TryStart(ScanSeconds)) {
        nearby = free && CanConverse() ? NearestInView() : nullptr;
        talk->SetCaption(CombatHud::TakesFireKey(PlayerObject()) ? "Поговорить" : "Поговорить · T");
    }
    const bool offered = free && nearby && !IsOpen() && CanConverse();
    SetActive(talk, offered);
    if (offered && DesktopInput::Pressed(Key::T) && !CombatHud::TakesFireKey(PlayerObject()))
        Begin();
}

void ConversationPanel::OnClosed()
{
    // The speaker is cleared before it is told, so a second close finds nobody to release.
    if (const auto leaving = std::exchange(speaker, nullptr))
        leaving->SetTalking(false);
}

bool ConversationPanel::CanConverse() const
{
    // Both the player's own state and the city role must allow it. A player without a role
    // component cannot converse.
    const auto role = Own<NetworkCityRole>();
    return Player().IsOwner() && PlayerAlive() && role && role->CanAct() && !role->Busy() &&
           !role->CarryingLoot() && !Player().InTransport() && !Player().DebugViewing() &&
           !PlayerSwimming::InWater(PlayerObject());
}

bool ConversationPanel::ConversationHolds() const
{
    return speaker && CanConverse() && speaker->Reachable(Player(), HoldMetres);
}

Ref<NpcDialogue> ConversationPanel::NearestInView() const
{
    Ref<NpcDialogue> nearest;
    // Starts at the limit and shrinks with each find: after one at 2.1 m, another at 2.6 m is
    // dropped before its view and reach are tested. Exactly 3.2 m is already too far.
    float nearestMetres = BeginMetres;
    for (NpcDialogue& citizen : Objects::Each<NpcDialogue>()) {
        const float metres = Distance(citizen.Position(), Player().Position());
        if (metres >= nearestMetres || !citizen.Enabled())
            continue;
        const Vec3 seen = Player().OwnerCamera()->WorldToViewport(citizen.Eye());
        // A point behind the camera can also project into the view, so the depth must be positive.
        if (seen.z > 0 && InnerView.Contains({seen.x, seen.y}) &&
            citizen.Reachable(Player(), BeginMetres)) {
            nearest = citizen;
            nearestMetres = metres;
        }
    }
    return nearest;
}

void ConversationPanel::Choose(int choice)
{
    // The conversation may have stopped holding since the last Update, and then the click ends it.
    if (IsOpen() && ConversationHolds())
        words->text = speaker->Reply(choice);
    else
        Close();
}

void ConversationPanel::AnswerRudely()
{
    // Fetched before Close, which clears `speaker` through OnClosed. A speaker without an actor is
    // left without being provoked.
    const auto actor = speaker ? speaker->Get<NpcActor>() : nullptr;
    Close();
    if (const auto combat = Own<NetworkCombat>(); combat && actor)
        combat->RequestProvoke(actor->stableId);
}

} // namespace Zolvan
