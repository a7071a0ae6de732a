#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudElement.h"

namespace Zolvan {

/// Two lines under the top row: what to do now, and the player's role.
class TaskLines final : public HudElement {
public:
    explicit TaskLines(CompactCityHud& hud);

    const std::string& Task() const { return task->text; }

    void Update(bool free) override;

private:
    /// Each is empty when its source has nothing to say.
    std::string EventLine() const;
    std::string JobLine() const;
    std::string RoleActionLine() const;
    std::string TrackedLine() const;

    std::string TaskLine() const;
    std::string RoleLine() const;

    Ref<UiText> task;
    Ref<UiText> role;
    Cooldown nextRefresh;
    bool showsNotice = false;
};

} // namespace Zolvan
