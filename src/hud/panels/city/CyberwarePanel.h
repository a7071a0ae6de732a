#pragma once

#include "hud/HudPanel.h"
#include "hud/cards/ProximityPrompt.h"

namespace Zolvan {

class NetworkHealth;
class NetworkProgression;

/// The implant workshop. Where the art direction has no implants it builds nothing and never opens.
class CyberwarePanel final : public HudPanel {
public:
    explicit CyberwarePanel(CompactCityHud& hud);

    void Refresh() override;
    void Update(bool free) override;

private:
    struct Row {
        Ref<UiText> label;
        Ref<UiButton> buy;
        Ref<UiButton> toggle;
    };

    void BuildSlots();
    bool Allowed() const;
    void RefreshSlot(int slot);
    std::string EffectLine(int slot) const;
    std::string StateLine(int slot) const;
    void RefreshCare();

    Ref<NetworkProgression> progression;
    Ref<NetworkHealth> health;
    std::optional<ProximityPrompt> prompt;
    Ref<UiText> summary;
    Ref<UiText> message;
    Ref<UiButton> care;
    std::vector<Row> rows;
    std::vector<Ref<UiImage>> powerCells;
};

} // namespace Zolvan
