#pragma once

#include "hud/panels/work/WorkView.h"

namespace Zolvan {

/// Asks before the active contract is given up, and leaves by itself when that contract ends.
class WorkCancellationPanel final : public WorkView {
public:
    explicit WorkCancellationPanel(CompactCityHud& hud);

    void Ask();
    void Refresh() override;

private:
    void OnEscape() override { hud.OpenWork(); }

    bool StillActive() const;
    void Confirm();

    Ref<UiText> text;
    Ref<UiButton> confirm;
    std::string order;
};

} // namespace Zolvan
