#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/session/interaction/IInteractable.h"
#include "game/session/interaction/IPlayerContextInteractable.h"

namespace Zolvan {

class WorldText;

/// Sells the personal pistol over the counter. Standing here also opens the whole arsenal for sale.
class WeaponVendor final : public NetworkComponent,
                           public IInteractable,
                           public IPlayerContextInteractable {
public:
    static constexpr int64_t Price = WeaponCatalog::Get(WeaponCatalog::PersonalPistol).Price;

    std::string vendorName;
    /// Kept hidden: the name is shown by the journal and in conversation.
    Ref<WorldText> label;

    /// The first available vendor in reach and in sight of someone standing there.
    static Ref<WeaponVendor> Near(Vec3 feet);
    /// Takes the price and puts the weapon into the backpack, or does neither.
    [[nodiscard]] static bool Sell(const SceneObject& buyer, const WeaponSpec& weapon);

    Vec3 InteractionPosition() const override { return Position() + Vec3::Up * 1.1f; }
    std::string ActionText() const override;
    bool IsAvailable() const override;
    bool TryInteractOnServer(PlayerInteractor& player) override;
    bool IsAvailableFor(const PlayerInteractor& player) const override;
    std::string ActionTextFor(const PlayerInteractor& player) const override;

private:
    void OnLate() override;
};

} // namespace Zolvan
