#pragma once

#include "hud/HudPanel.h"

#include <optional>

namespace Zolvan {

/// The chat's button and preview, and the panel with its history and input. A typed draft stays
/// in the input until the server has accepted it.
class ChatPanel final : public HudPanel {
public:
    explicit ChatPanel(CompactCityHud& hud);

    void Update(bool free) override;
    void Refresh() override;

private:
    /// A draft that was sent and awaits the server's verdict.
    struct Submission {
        std::string draft;
        int acceptedRevision = 0; ///< The player's, just before.
    };

    void OnOpened() override;
    void TurnPage(int step);
    void Submit();
    void SettleSubmission();

    Ref<UiButton> openButton;
    Ref<UiText> preview;
    Ref<UiText> history;
    Ref<UiText> status;
    Ref<UiInputField> input;
    Ref<UiButton> send;
    Ref<UiButton> channel;

    std::optional<Submission> waiting;
    int drawnRevision = -1;
    int page = 0;
    bool cityChannel = false;
};

} // namespace Zolvan
