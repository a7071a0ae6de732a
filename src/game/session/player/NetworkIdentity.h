#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkComponent.h"
#include "game/session/player/CharacterProfile.h"
#include "game/shared/Cooldown.h"

#include <optional>
#include <string>

namespace Zolvan {

/// Who a player's character is. The owner creates it once; a character from before bodies could
/// be chosen may choose one, once.
class NetworkIdentity final : public NetworkComponent {
public:
    static constexpr int LongestName = 24; ///< Characters.
    /// A new character's stats add up to the first, and none exceeds the second.
    static constexpr int StatPoints = 6;
    static constexpr int HighestStat = 3;

    /// Raised when the profile changes, and on the owner when a notice arrives.
    Event<> Changed;

    /// Having no profile is valid.
    static bool Valid(const std::optional<CharacterProfile>& profile);
    static bool CustomizationValid(const CharacterProfile& profile);
    /// Present but blank, which is how a missing profile is stored.
    static bool Empty(const std::optional<CharacterProfile>& profile);
    /// From version 0 to a valid version 1, with the same name and stats.
    static bool CanUpgrade(const CharacterProfile& old, const CharacterProfile& next);

    const std::optional<CharacterProfile>& Profile() const { return profile.Value(); }
    bool Created() const { return Profile().has_value(); }
    bool CanCustomize() const { return !Created() || Profile()->customizationVersion == 0; }
    const std::string& DisplayName() const;
    /// The server's answer to the owner's last request.
    const std::string& Notice() const { return notice; }

    /// Before the player is spawned.
    void InitializePersistent(std::optional<CharacterProfile> stored);

    /// The owner's request.
    void Create(const CharacterProfile& wanted);
    bool TryCreateOnServer(const std::optional<CharacterProfile>& wanted);

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnProfileChanged();
    void HandleCreate(std::optional<CharacterProfile> wanted);
    void ShowNotice(std::string text);

    Replicated<std::optional<CharacterProfile>> profile{*this, &NetworkIdentity::OnProfileChanged};
    ServerCall<std::optional<CharacterProfile>> CreateServerRpc{*this,
                                                                &NetworkIdentity::HandleCreate};
    TargetCall<std::string> NoticeTargetRpc{*this, &NetworkIdentity::ShowNotice};
    std::optional<CharacterProfile> initial;
    Cooldown requests;
    std::string notice;
};

} // namespace Zolvan
