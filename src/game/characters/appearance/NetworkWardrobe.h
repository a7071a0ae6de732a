#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/shared/Cooldown.h"

#include <memory>
#include <string>

namespace Zolvan {

class ClothingStand;
class Material;
class PlayerInteractor;

/// Whether a player owns the burgundy jacket and wears it. The server decides; every peer dresses
/// the player's figures to match.
class NetworkWardrobe final : public NetworkComponent {
public:
    static constexpr int64_t JacketPrice = 50'000; ///< Kopeks.
    static constexpr int32_t BaseJacket = 0;
    static constexpr int32_t BurgundyJacket = 1;

    std::shared_ptr<Material> defaultJacket;
    std::shared_ptr<Material> redJacket;

    Event<> Changed;
    /// The body has been dressed anew, and may have new pieces.
    Event<> Dressed;
    /// On the owner's client.
    Event<const std::string&> Notified;

    /// Only the server and the owner know.
    bool OwnsJacket() const { return owned.Value(); }
    int32_t Equipped() const { return equipped.Value(); }

    /// The saved values, handed over before the player spawns.
    void InitializePersistent(bool owns, int32_t outfit);

    /// Buys and puts on the jacket, or changes jackets once it is owned.
    bool TryShopOnServer(ClothingStand& shop, PlayerInteractor& player);

    void RefreshAppearance();

    /// Puts the worn jacket on every rig at or below `figure`.
    void ApplyTo(SceneObject& figure) const;

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnClientStarted() override;

    void OnOwnedChanged();
    void OnEquippedChanged();
    void Dress(SceneObject& figure) const;
    void Notice(const std::string& text) const;
    void ShowNotice(const std::string& text);

    Replicated<bool> owned{*this, &NetworkWardrobe::OnOwnedChanged, Readers::Owner};
    Replicated<int32_t> equipped{*this, &NetworkWardrobe::OnEquippedChanged};
    TargetCall<std::string> NoticeTargetRpc{*this, &NetworkWardrobe::ShowNotice};

    bool initialOwned = false;
    int32_t initialEquipped = BaseJacket;
    Cooldown purchases;
};

} // namespace Zolvan
