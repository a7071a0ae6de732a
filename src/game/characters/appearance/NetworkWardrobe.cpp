/*
 * Keeps jacket ownership and the worn jacket as replicated values that the server sets, and
 * dresses figures from them. A change of the worn jacket arrives in OnEquippedChanged, which
 * redresses the body and the driver figure, if there is one. Dressing goes in layers: garments are
 * ensured, the profile's look is restored for the base jacket, then ApplyTo lays the jacket
 * materials over it.
 */
#include "game/characters/appearance/NetworkWardrobe.h"

#include "engine/render/Renderer.h"
#include "game/characters/appearance/CharacterLookPresentation.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/characters/appearance/DriverFigure.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkWallet.h"

namespace Zolvan {
namespace {

constexpr double PurchaseInterval = 0.4;

} // namespace

// Only parks the values; OnServerStarted copies them into the replicated ones, so a later call has
// no effect until the server side starts again.
void NetworkWardrobe::InitializePersistent(bool owns, int32_t outfit)
{
    initialOwned = owns;
    initialEquipped = outfit;
}

bool NetworkWardrobe::TryShopOnServer(ClothingStand& shop, PlayerInteractor& player)
{
    if (!IsServer() || player.NetObject() != NetObject() || !shop.IsSpawned())
        return false;
    // Reach is tested first, so a player standing too far off does not use up the interval.
    if (!player.CanReachOnServer(shop) || !purchases.TryStart(PurchaseInterval))
        return false;

    if (OwnsJacket()) {
        const bool putsOn = Equipped() == BaseJacket;
        equipped.Set(putsOn ? BurgundyJacket : BaseJacket);
        Notice(putsOn ? "Бордовая куртка надета" : "Базовая куртка надета");
        return true;
    }

    // Payment comes before the grant: a failed one leaves both values as they were.
    if (!Require<NetworkWallet>().SpendOnServer(JacketPrice)) {
        Notice(fmt::format("Нужно {} ₽. Выполните одну доставку.", Money::Spelled(JacketPrice)));
        return false;
    }
    owned.Set(true);
    equipped.Set(BurgundyJacket);
    Notice(
        fmt::format("Куплена бордовая куртка −{} ₽. Она уже на вас!", Money::Spelled(JacketPrice)));
    return true;
}

void NetworkWardrobe::RefreshAppearance()
{
    if (const Ref<SceneObject> visual = Object().Find("Visual"))
        Dress(*visual);
    if (const Ref<SceneObject> driver = DriverFigureOf(Object()))
        Dress(*driver);
    Dressed.Raise();
}

void NetworkWardrobe::ApplyTo(SceneObject& figure) const
{
    if (!defaultJacket || !redJacket)
        return;

    const bool burgundy = Equipped() == BurgundyJacket;
    if (burgundy) {
        const auto identity = Get<NetworkIdentity>();
        const int gender = identity && identity->Profile() ? identity->Profile()->gender : 0;
        for (const auto& garments : figure.GetAllInChildren<GarmentPresentation>(Inactive::Include))
            garments->SetLook(GarmentCatalog::UniformLook, gender, redJacket);
    }

    // Comes after SetLook, which fills in the garment materials that this pass goes over.
    for (const Ref<Renderer>& renderer : figure.GetAllInChildren<Renderer>(Inactive::Include)) {
        for (std::shared_ptr<Material>& material : renderer->materials) {
            const bool covered =
                burgundy && material && material->Name().starts_with("ProfileJacket");
            // Profile jackets are overwritten only by the burgundy one. Nothing here brings them
            // back, so Dress applies the profile's look before calling ApplyTo for the base
            // jacket.
            if (covered || material == defaultJacket || material == redJacket)
                material = burgundy ? redJacket : defaultJacket;
        }
    }
}

void NetworkWardrobe::OnServerStarted()
{
    owned.Set(initialOwned);
    equipped.Set(initialEquipped);
    purchases.Reset();
}

void NetworkWardrobe::OnClientStarted()
{
    RefreshAppearance();
}

void NetworkWardrobe::OnOwnedChanged()
{
    Changed.Raise();
}

void NetworkWardrobe::OnEquippedChanged()
{
    // Dressing comes first, so listeners of Changed find the figures up to date.
    RefreshAppearance();
    Changed.Raise();
}

/// The base jacket is whatever the profile wears.
void NetworkWardrobe::Dress(SceneObject& figure) const
{
    const auto garments = GarmentPresentation::Ensure(figure);
    if (Equipped() == BaseJacket) {
        if (const auto look = Get<CharacterLookPresentation>())
            look->ApplyTo(figure);
        else if (garments)
            garments->SetLook(0, 0);
    }
    ApplyTo(figure);
}

void NetworkWardrobe::Notice(const std::string& text) const
{
    NoticeTargetRpc(Owner(), text);
}

void NetworkWardrobe::ShowNotice(const std::string& text)
{
    Notified.Raise(text);
}

} // namespace Zolvan
