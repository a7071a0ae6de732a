#pragma once

#include "hud/HudPanel.h"
#include "hud/cards/ProximityPrompt.h"

namespace Zolvan {

class NetworkLifestyle;
class NetworkProgression;
enum class LifestyleAction : uint8_t;
enum class TrainingKind : uint8_t;
enum class VenueKind : uint8_t;

/// The body and the city's venues: entering and leaving, meals, workouts and training.
class LifestylePanel final : public HudPanel {
public:
    explicit LifestylePanel(CompactCityHud& hud);

    void Refresh() override;
    void Update(bool free) override;

private:
    void BuildVenueButtons();
    void BuildRouteButtons();
    std::string StateText() const;
    void RefreshVenueButtons();
    void RefreshTrainingButtons();

    bool Inside(VenueKind kind) const;
    bool AtCounterOf(VenueKind kind) const;
    /// Of the button that sells a drink in a club, and a burger elsewhere.
    std::string OrderCaption() const;
    bool CanStart(TrainingKind kind) const;
    /// Entering or leaving, where the player stands at a mall's door.
    std::optional<LifestyleAction> MallDoor() const;
    std::string PromptCaption() const;
    void UsePrompt();

    Ref<NetworkLifestyle> lifestyle;
    Ref<NetworkProgression> progression;
    ProximityPrompt prompt;
    Ref<UiText> text;
    Ref<UiButton> enter;
    Ref<UiButton> exit;
    Ref<UiButton> burger;
    Ref<UiButton> lightMeal;
    Ref<UiButton> workout;
    Ref<UiButton> boxing;
    Ref<UiButton> shooting;
};

} // namespace Zolvan
