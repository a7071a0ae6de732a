#pragma once

#include "hud/panels/work/WorkView.h"

namespace Zolvan {

/// One city contract in full, with the reason why it cannot be taken now, if there is one.
class ContractBriefingPanel final : public WorkView {
public:
    explicit ContractBriefingPanel(CompactCityHud& hud);

    /// An unknown id is ignored.
    void OpenContract(int id);
    void Refresh() override;

private:
    void OnEscape() override { ReturnToList(); }

    UiText& AddLine(std::string name, float y, float height, float fontSize);
    std::optional<std::string> Blocker() const;
    void Accept();
    void ReturnToList();
    void Preview(bool ofDelivery);

    Ref<UiText> title;
    Ref<UiText> story;
    Ref<UiText> pickup;
    Ref<UiText> delivery;
    Ref<UiText> terms;
    Ref<UiText> notice;
    Ref<UiButton> accept;
    int job = 0;
    bool cameFromFinder = false;
};

} // namespace Zolvan
