/*
 * Declares a tabbed panel whose overrides supply the text and the actions of one tab at a time.
 */
#pragma once

#include "hud/cards/ProximityPrompt.h"
#include "hud/panels/TabbedActionsPanel.h"

namespace Zolvan {

class NetworkCityRole;

/// Army duty, the player's own case, and the lawyer's work.
class CivicPanel final : public TabbedActionsPanel {
public:
    // An unscoped enum over int, so a value converts to the plain tab number that TextOf and
    // ActionsOf take: Army is 0, MyCase 1, LegalHelp 2.
    enum Tab : int { Army, MyCase, LegalHelp };

    explicit CivicPanel(CompactCityHud& hud);

    void Update(bool free) override;

private:
    std::string TextOf(int tab) const override;
    std::vector<Action> ActionsOf(int tab) override;
    std::vector<Action> ArmyActions();
    std::vector<Action> CaseActions();
    std::vector<Action> LegalActions();

    bool Near(Vec3 place, float reach) const;
    bool AtSomeDesk() const;
    Tab NearbyTab() const;
    std::function<void()> RouteTo(Vec3 place, const char* title);
    void TrackOrder();
    void StudyNearestCase();

    Ref<NetworkCityRole> role;
    Ref<SceneObject> target;
    ProximityPrompt prompt;
    bool targetFollowsOrder = false;
};

} // namespace Zolvan
