/*
 * Sells apartment tiers at an entrance and moves the owner between the street and a room. Requests
 * go to the server, where the handlers check them against its own state. For a move, the server
 * first changes `inside` and then calls Transfer on the owner, which prepares the room and
 * relocates the player. A numbered slot, reserved while the server runs this object, decides where
 * the room stands and must be given back afterwards.
 */
#include "game/economy/housing/NetworkHousing.h"

#include "engine/scene/ObjectTemplate.h"
#include "game/economy/Payments.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"
#include "game/shared/Reach.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

#include <array>
#include <bitset>

namespace Zolvan {
namespace {

constexpr float EntranceReach = 3.2f;
constexpr int SlotCount = 32;

constexpr Vec3 ArrivalOffset{0, 0.12, -3};
constexpr Vec3 DoorstepOffset{0.8, 0, 0};
/// Heights from the room's floor: within the first one is in it, above the second one has left.
constexpr float RoomHeight = 5;
constexpr float LeftHeight = 8;

// The index is the tier owned now, so an owner of tier 1 pays 2,000,000 for tier 2.
constexpr std::array<int64_t, NetworkHousing::TopTier> Prices = {NetworkHousing::Price, 2'000'000,
                                                                 5'000'000};

/// By slot number, across all players of this server process.
std::bitset<SlotCount + 1> occupied;

} // namespace

int64_t NetworkHousing::PurchasePrice(int ownedTier)
{
    return ownedTier >= 0 && ownedTier < TopTier ? Prices[ownedTier] : 0;
}

std::string_view NetworkHousing::HomeTitle(int tier)
{
    return tier > 2 ? "Премиум" : (tier == 2 ? "Комфорт" : "Студия");
}

void NetworkHousing::OnServerStarted()
{
    // Numbers start at 1 because 0 means no slot. A slot still held is kept, and when all 32 are
    // taken the value stays 0, for which EnsureRoom builds nothing.
    for (int number = 1; number <= SlotCount && reservedSlot == 0; ++number) {
        if (!occupied[number]) {
            occupied[number] = true;
            reservedSlot = number;
        }
    }
    owned.Set(initialHome);
    inside.Set(false);
    slot.Set(reservedSlot);
}

void NetworkHousing::OnClientStarted()
{
    RefreshRoom();
}

void NetworkHousing::OnServerStopped()
{
    ReleaseSlot();
}

void NetworkHousing::OnNetworkStopped()
{
    RemoveRoom();
}

void NetworkHousing::OnDestroyed()
{
    RemoveRoom();
    ReleaseSlot();
}

/// Notices a player who has left the room in some other way than through its door, or whom an
/// arrest keeps from ever reaching it.
void NetworkHousing::OnFrame()
{
    if (!IsServer() || !Inside())
        return;
    // `inside` is set before the owner has moved, so being far above the room does not yet mean
    // having left. The player must first have been within 5 of the floor, unless detained. Between
    // the two limits, at a height of 6 for example, nothing changes.
    const float height = Position().y - RoomOrigin().y;
    if (std::abs(height) < RoomHeight)
        reachedInterior = true;
    else if (height > LeftHeight && (reachedInterior || Engaged(Object(), {Engagement::Detained})))
        inside.Set(false);
}

std::string NetworkHousing::Notice() const
{
    return notice->empty() ? "Подойдите к подъезду в южном жилом квартале." : notice.Value();
}

bool NetworkHousing::AtEntrance() const
{
    return Reach::Clear(Position(), Entrance, EntranceReach);
}

void NetworkHousing::RequestPurchase()
{
    if (IsOwner())
        purchaseRequests.Send(PurchaseRpc, 0);
}

void NetworkHousing::RequestUpgrade(int seenTier)
{
    // Tier 0 is what a first purchase sends, so an upgrade has to name a tier above it.
    if (IsOwner() && seenTier > 0)
        purchaseRequests.Send(PurchaseRpc, seenTier);
}

void NetworkHousing::RequestEnter()
{
    if (IsOwner())
        doorRequests.Send(EnterRpc);
}

void NetworkHousing::RequestExit()
{
    if (IsOwner())
        doorRequests.Send(ExitRpc);
}

bool NetworkHousing::FreeAtEntrance() const
{
    using enum Engagement;
    return AtEntrance() &&
           !Engaged(Object(), {CoffeeBatch, WorkContract, TakingContract, Unconscious, Transport,
                               Detained, RoleAction, Loot, Wanted, CourierOrder, TaxiOrder, Home,
                               Swimming, DebugFlight});
}

void NetworkHousing::HandlePurchase(int32_t expectedTier)
{
    if (!purchaseRequests.TryTake())
        return;

    // The price is 0 at the top tier, so the tier check has to stay ahead of the payment, or the
    // charge would be nothing.
    const int64_t price = PurchasePrice(OwnedHome());
    // The client names the tier it saw. If two first purchases arrive, the first raises the tier
    // to 1 and the second, still saying 0, is refused instead of buying tier 2.
    if (expectedTier != OwnedHome()) {
        notice.Set("Состояние жилья изменилось. Откройте меню повторно.");
    } else if (OwnedHome() >= TopTier) {
        notice.Set("У вас максимальное улучшение квартиры.");
    } else if (!FreeAtEntrance()) {
        notice.Set("Покупка у подъезда: пешком, без розыска и активного задания.");
    } else if (!SettleWithPlayer(Object(), -price, 0)) {
        notice.Set(fmt::format("Для покупки нужно {} ₽.", Money::Rubles(price)));
    } else {
        // Payment is the last condition tried, so a purchase refused for another reason costs
        // nothing, and the tier rises only once the price has been taken.
        owned.Set(OwnedHome() + 1);
        // Raised after the tier is set, so listeners read the new one.
        Changed.Raise();
        notice.Set(fmt::format("Ваше жильё: {}. Теперь можно войти.", HomeTitle(OwnedHome())));
    }
}

void NetworkHousing::HandleEnter()
{
    if (!doorRequests.TryTake())
        return;
    if (OwnedHome() == 0 || !FreeAtEntrance() || !room) {
        notice.Set("Вход доступен владельцу у подъезда. Завершите задания и снимите розыск.");
        return;
    }

    // Cleared before entry, or the flag from an earlier visit would let OnFrame end this one while
    // the player is still on the way.
    reachedInterior = false;
    inside.Set(true);
    notice.Set("Вы дома. Выход — у двери или через меню жилья.");
    // The slot travels with the call, so Transfer does not depend on the replicated value having
    // arrived.
    TransferTargetRpc(Owner(), true, slot.Value());
}

void NetworkHousing::HandleExit()
{
    if (!doorRequests.TryTake() || !Inside() || Engaged(Object(), {Engagement::Detained}))
        return;
    inside.Set(false);
    notice.Set("Вы вышли из квартиры.");
    TransferTargetRpc(Owner(), false, slot.Value());
}

void NetworkHousing::Transfer(bool entering, int32_t roomSlot)
{
    // The room is prepared before the move, so that there is a floor to arrive on.
    EnsureRoom(roomSlot);
    Require<NetworkPlayer>().Departing.Raise();
    const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active();
    // The position changes only through a streamer that belongs to this player.
    if (!streamer || streamer->Owner() != Get<NetworkPlayer>())
        return;

    Object().SetRotation(Quat::FromYaw(entering ? 0 : 90));
    streamer->TransferOwnerTo(entering ? Origin(roomSlot) + ArrivalOffset
                                       : Entrance + DoorstepOffset);
}

void NetworkHousing::RefreshRoom()
{
    EnsureRoom(slot.Value());
}

void NetworkHousing::EnsureRoom(int roomSlot)
{
    // A room of the current tier is kept. After a tier change it is replaced, since each tier may
    // have its own interior.
    if (roomSlot < 1 || roomSlot > SlotCount || !interiorPrefab ||
        (room && roomTier == OwnedHome()))
        return;
    RemoveRoom();

    roomTier = OwnedHome();
    // Tier 2 uses upgraded interior 0 and tier 3 uses 1. Lower tiers give a negative index and,
    // like tiers beyond the list, fall back to the basic interior.
    const int upgrade = roomTier - 2;
    const bool upgraded = upgrade >= 0 && upgrade < std::ssize(upgradedInteriors);
    const ObjectTemplate& interior = upgraded ? *upgradedInteriors[upgrade] : *interiorPrefab;
    room = interior.Instantiate(Object().GetScene(), {Origin(roomSlot)});
    room->SetName(fmt::format("ApartmentInterior_{}", roomSlot));
}

void NetworkHousing::RemoveRoom()
{
    if (room)
        room->Destroy();
    // Clearing the reference lets EnsureRoom build again and makes a second removal do nothing.
    room = nullptr;
}

void NetworkHousing::ReleaseSlot()
{
    // The exchange makes a repeated release harmless: when the server stop is followed by
    // destruction, the second call clears bit 0, which is not handed out. Otherwise it could free
    // a slot that another player has taken in the meantime.
    occupied[std::exchange(reservedSlot, 0)] = false;
}

} // namespace Zolvan
