#pragma once

#include "hud/HudPanel.h"
#include "hud/panels/CharacterDraft.h"
#include "hud/panels/CharacterPortrait.h"

#include <optional>

namespace Zolvan {

class NetworkIdentity;

/// Where a new player chooses a name, a look and starting stats, and an old character may update
/// its look once. It opens by itself for a player who has no character.
class CharacterCreator final : public HudPanel {
public:
    explicit CharacterCreator(CompactCityHud& hud);

    void ShowPage(bool skills);

    void Update(bool free) override;
    void Refresh() override;

    /// The creator has opened by itself, or found that it need not.
    bool Offered() const { return offered; }

private:
    void OnOpened() override;
    void OnClosed() override;

    void BuildPortrait(SceneObject& window);
    void BuildAppearancePage(SceneObject& window);
    void BuildSkillsPage(SceneObject& window);

    bool LookEditable() const;
    bool StatsEditable() const;
    bool CanSubmit() const;
    void CycleLook(int look);
    void AdjustStat(int stat, int amount);
    void Submit();
    std::string_view ConfirmCaption() const;
    std::string Summary() const;

    Ref<NetworkIdentity> identity;
    CharacterProfile draft = CharacterDraft::New();
    std::optional<CharacterPortrait> portrait;
    /// While an answer is awaited: the unscaled time at which the player may try again.
    std::optional<double> pendingUntil;
    bool offered = false;

    Ref<UiInputField> name;
    Ref<UiButton> appearanceTab;
    Ref<UiButton> skillsTab;
    Ref<UiRect> appearancePage;
    Ref<UiRect> skillsPage;
    std::vector<Ref<UiButton>> lookButtons;
    std::vector<Ref<UiText>> statLabels;
    std::vector<Ref<UiButton>> pointButtons;
    Ref<UiText> summary;
    Ref<UiButton> confirm;
};

} // namespace Zolvan
