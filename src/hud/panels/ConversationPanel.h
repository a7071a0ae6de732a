#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudPanel.h"

namespace Zolvan {

class NpcDialogue;

/// The talk button that appears beside a citizen, and the card of the conversation.
class ConversationPanel final : public HudPanel {
public:
    explicit ConversationPanel(CompactCityHud& hud);

    /// Opens the card with the citizen that the talk button is shown for.
    void Begin();

    Ref<NpcDialogue> Speaker() const { return speaker; }
    const std::string& Words() const { return words->text; }
    Ref<UiButton> TalkButton() const { return talk; }
    const std::array<Ref<UiButton>, 3>& Choices() const { return choices; }

    void Update(bool free) override;

private:
    void OnClosed() override;

    bool CanConverse() const;
    bool ConversationHolds() const;
    Ref<NpcDialogue> NearestInView() const;
    void Choose(int choice);
    void AnswerRudely();

    Ref<UiButton> talk;
    Ref<UiText> mood;
    Ref<UiText> words;
    std::array<Ref<UiButton>, 3> choices;

    Ref<NpcDialogue> nearby;
    Ref<NpcDialogue> speaker;
    Cooldown nextScan;
};

} // namespace Zolvan
