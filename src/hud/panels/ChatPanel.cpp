/*
 * Draws the chat and sends what is typed, with the player object holding the lines, the status and
 * the busy flag. Submit hands over a draft and remembers it; Update then waits, frame by frame,
 * until the player is no longer busy and lets SettleSubmission decide whether the input is
 * cleared. The history is redrawn when the player's chat revision moves, or when the page or
 * channel is changed here.
 */
#include "hud/panels/ChatPanel.h"

#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "game/characters/input/DesktopInput.h"
#include "game/session/chat/CityChatRules.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/panels/ChatHistory.h"
#include "hud/views/CombatHud.h"

#include <algorithm>

namespace Zolvan {

using namespace UiKit;

ChatPanel::ChatPanel(CompactCityHud& hud) : HudPanel(hud)
{
    openButton = Button(
        hud, "Чат", {433, -42}, {140, 58}, [this] { Open(); }, Anchor::TopLeft);
    preview = Backed(Label(hud, {}, {270, -271}, {505, 120}, 17, Anchor::TopLeft));
    preview->style = {.fontSize = 17, .markup = false};

    SceneObject& window = BuildWindow("CityChat", {1000, 850});
    Title(window, "ГОРОД ГОВОРИТ", {0, 378}, {900, 52}, 30);
    Label(window, "Рядом — 25 м · город — весь сервер · /help — команды", {0, 328}, {920, 45}, 19)
        .color = UiTheme::Muted;
    history = Label(Inset(window, "History", {0, 50}, {920, 500}), {}, {}, {884, 470}, 21);
    history->style = {.fontSize = 21, .markup = false};
    status = Label(window, {}, {0, -222}, {920, 36}, 17);
    status->color = UiTheme::Gold;

    input = InputField(window, "ChatInput", {-80, -278}, {760, 65}, 23, CityChatRules::MaxLength,
                       "Напишите сообщение…");
    send = Button(window, "→", {390, -278}, {140, 65}, [this] { Submit(); });
    Select(*send, true);
    channel = Button(window, "Рядом / город", {-330, -360}, {260, 54}, [this] {
        cityChannel = !cityChannel;
        Refresh();
    });
    Button(window, "↑", {-125, -360}, {100, 54}, [this] { TurnPage(1); });
    Button(window, "↓", {-5, -360}, {100, 54}, [this] { TurnPage(-1); });
    Button(window, "Закрыть", {275, -360}, {370, 54}, [this] { Close(); });
}

void ChatPanel::Update(bool free)
{
    Player().PollChatTimeout();
    // Settled before the button is set, so that a verdict makes sending possible again in the same
    // frame.
    SettleSubmission();
    send->interactable = !Player().ChatBusy() && !waiting;
    status->text = Player().ChatStatus();
    SetActive(openButton, free);
    SetActive(preview, free);

    // T must not open the chat while it serves as the fire key. The branches are exclusive, so one
    // frame opens, closes or submits, but does not do two of these.
    if (free && !Player().ModalOpen() && DesktopInput::Pressed(Key::T) &&
        !CombatHud::TakesFireKey(Player().Object()))
        Open();
    else if (IsOpen() && Input::Pressed(Key::Escape))
        Close();
    else if (IsOpen() && (Input::Pressed(Key::Enter) || Input::Pressed(Key::KeypadEnter)))
        Submit();
    if (drawnRevision != Player().ChatRevision())
        Refresh();
}

void ChatPanel::Refresh()
{
    drawnRevision = Player().ChatRevision();
    history->text = ChatHistory::Page(Player().ChatLines(), page);
    preview->text = ChatHistory::Preview(Player().ChatLines());
    channel->SetCaption(cityChannel ? "Канал: город" : "Канал: рядом");
}

void ChatPanel::OnOpened()
{
    page = 0;
    input->Focus();
}

void ChatPanel::TurnPage(int step)
{
    // Pages grow towards older lines, so a step of 1 goes back in time. The clamp holds the page
    // at either end.
    page = std::clamp(page + step, 0, ChatHistory::LastPage(Player().ChatLines()));
    Refresh();
}

void ChatPanel::Submit()
{
    input->Focus();
    const std::string text = Text::Trim(input->Value());
    if (text.empty() || waiting || Player().ChatBusy())
        return;
    // Taken before the send: an acceptance that came during the call would otherwise count as the
    // starting value, and the draft would stay in the input.
    const int revision = Player().ChatAcceptedRevision();
    // In the city channel "hello" goes out as "/g hello", but a typed command such as "/help" is
    // left as it is.
    if (Player().TrySendChat(cityChannel && !text.starts_with('/') ? "/g " + text : text)) {
        // The untrimmed value is kept, because SettleSubmission compares it with the input as it
        // stands.
        waiting = Submission{input->Value(), revision};
        page = 0;
    }
}

/// A refused draft stays for another try, and so does one that was edited meanwhile.
void ChatPanel::SettleSubmission()
{
    if (!waiting || Player().ChatBusy())
        return;
    // A moved revision, say from 4 to 5, means that the draft was accepted. An unmoved one means
    // that it was refused or timed out.
    if (Player().ChatAcceptedRevision() != waiting->acceptedRevision &&
        input->Value() == waiting->draft)
        input->SetValue({});
    waiting.reset();
}

} // namespace Zolvan
