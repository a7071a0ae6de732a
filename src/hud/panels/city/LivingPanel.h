#pragma once

#include "hud/cards/ProximityPrompt.h"
#include "hud/panels/TabbedActionsPanel.h"

namespace Zolvan {

class NetworkCityLiving;
enum class LivingAction : uint8_t;
struct LivingPlace;

/// The resident's rank and goals, the bank account, and the shift at the zoo.
class LivingPanel final : public TabbedActionsPanel {
public:
    enum Tab : int { Goals, Bank, Zoo };

    explicit LivingPanel(CompactCityHud& hud);

    void Update(bool free) override;

private:
    std::string TextOf(int tab) const override;
    std::vector<Action> ActionsOf(int tab) override;
    std::vector<Action> GoalActions();
    std::vector<Action> BankActions();
    std::vector<Action> ZooActions();
    /// Out of use for as long as the server would drop it.
    Action Request(std::string caption, LivingAction action, bool enabled, int goal = 0);

    /// Null while no shift runs.
    const LivingPlace* NextCareStand() const;
    bool AtZoo() const;
    void Track(const LivingPlace& place, std::function<bool()> needed = {});

    Ref<NetworkCityLiving> living;
    Ref<SceneObject> target;
    ProximityPrompt prompt;
};

} // namespace Zolvan
