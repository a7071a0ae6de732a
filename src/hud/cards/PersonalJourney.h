#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudElement.h"
#include "hud/cards/JourneyNotices.h"

namespace Zolvan {

class NetworkBusiness;
class NetworkProgression;

/// The pinned goal of the personal path, which the device remembers for each character, with its
/// card and the toast that announces progress.
class PersonalJourney final : public HudElement {
public:
    static constexpr int NoGoal = -1;

    explicit PersonalJourney(CompactCityHud& hud);

    /// "40 / 120 XP" or "1 / 3 работ".
    static std::string GoalCount(int goal, const PersonalProgressFacts& facts);
    static float GoalShare(int goal, const PersonalProgressFacts& facts);

    /// The first reading since joining has been taken, and the character is known.
    bool Ready() const { return standing.has_value(); }
    const std::string& PreferenceKey() const { return preferenceKey; }
    int Pinned() const { return pinned; }
    /// Refuses an unknown or claimed goal, and any before `Ready`.
    bool Pin(int goal);
    void Unpin();

    bool CardVisible() const { return card->ActiveSelf(); }
    const std::string& CardCaption() const { return cardLabel->text; }
    bool ToastVisible() const;
    const std::string& ToastCaption() const { return toastLabel->text; }

    void Update(bool free) override;
    void Reset() override;

private:
    bool CharacterKnown() const;
    void ReadProgress();
    void RefreshCard();
    void AnimateToast();
    void Hide();

    Ref<NetworkProgression> progression;
    Ref<NetworkBusiness> business;
    Ref<SceneObject> card;
    Ref<UiText> cardLabel;
    Ref<UiImage> cardFill;
    Ref<UiGroup> toast;
    Ref<UiText> toastLabel;

    std::optional<JourneyStanding> standing; ///< At the last reading.
    std::string character;                   ///< Its work identity.
    std::string preferenceKey;
    int pinned = NoGoal;
    JourneyNotices notices;
    Cooldown nextReading;
    float toastSeconds = 0;
};

} // namespace Zolvan
