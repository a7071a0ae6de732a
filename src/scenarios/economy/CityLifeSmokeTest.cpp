/*
 * Plays courier deliveries and a clothing stand through the same interactor a player uses, on a
 * host and on a client that joins it. Both try the stand without money, make one delivery and
 * spend its pay on a jacket. After that the host earns savings and stays online while the client
 * shops, reconnects and leaves, and the client checks that its purchase was saved. Use is the
 * common step underneath: it walks to a target, waits until the interactor has picked it, and
 * sends the request.
 */
#include "engine/net/NetworkTransform.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/economy/CityCourierSmokeTest.h"

namespace Zolvan {
namespace {

constexpr int Base = NetworkWardrobe::BaseJacket;
constexpr int Burgundy = NetworkWardrobe::BurgundyJacket;
/// The second and third deliveries; the reputation of the first two raises the last by 2 %.
constexpr int64_t HostSavings = 101'000;
constexpr double AnswerSeconds = 0.8;

/// The first money loop: one delivery buys the jacket, which everyone sees and a reconnect keeps.
class CityLifeSmokeTest final : public CityCourierSmokeTest {
    Routine Script() override
    {
        shot = {.inCaptureFolder = true,
                .leadSeconds = 0,
                .settleSeconds = HoldsPictures() ? 3.0 : 0.0,
                .line = CaptureLine::Before};
        travel = {.requestLabel = "APPROACH",
                  .readyLabel = "",
                  .settleSeconds = 0,
                  .offset = {0, 0.1, -1.7}};
        PressConnect();
        co_await Connect();
        // The steps below use the route, its deliveries and the stand without testing them again.
        Check(Job().Route() && !Route().deliveries.empty() && Shop(), "CITY_ROUTE_AND_STORE");
        // The sums further on count from zero, so an account with earlier progress has to stop
        // here.
        Check(Balance() == 0 && !Wardrobe().OwnsJacket(), "FRESH_ACCOUNT");
        if (mode == "client")
            co_await LookAtHost();

        co_await ShopWithoutMoney();
        co_await Deliver();
        co_await BuyAndChange();
        co_await (mode == "host" ? EarnBesideClient() : CheckSavedPurchase());
        co_await Leave(2);
    }

    Routine Connect()
    {
        co_await EnterWorld();
        co_await Seconds(1);
    }

    Routine LookAtHost()
    {
        const Ref<NetworkPlayer> host = RemotePlayer();
        // The host buys its jacket before a client is let in, but its appearance may take a moment
        // to arrive.
        co_await Until([&] { return host->Require<NetworkWardrobe>().Equipped() == Burgundy; });
        // The host owns the jacket and has savings by now, yet the client must read no ownership
        // and a zero balance. What is worn is shared; the wardrobe and the wallet are not.
        Check(!host->Require<NetworkWardrobe>().OwnsJacket() &&
                  host->Require<NetworkWallet>().BalanceKopeks() == 0,
              "PRIVATE_OWNERSHIP_PUBLIC_APPEARANCE");
        // A renderer can have empty material slots, so a material is tested before its name is
        // read.
        const auto burgundy = [](const Renderer& part) {
            return std::ranges::any_of(part.materials, [](const auto& material) {
                return material && material->Name() == "JacketBurgundy";
            });
        };
        Check(!Where(AllBelow<Renderer>(host->Object().Find("Visual")), burgundy).empty(),
              "REMOTE_JACKET_RENDERED");
        // The server's method is called on a client here and has to refuse.
        Check(!ShopDirectly(), "CLIENT_CANNOT_BUY_LOCALLY");
    }

    Routine ShopWithoutMoney()
    {
        // Tried before walking to the stand, so the player is still away from it.
        if (mode == "host")
            Check(!ShopDirectly(), "REMOTE_SHOP_REJECTED");
        co_await Use(Shop());
        // A refusal changes nothing that could be waited for, so the check comes after a fixed
        // pause.
        co_await Seconds(AnswerSeconds);
        Check(!Wardrobe().OwnsJacket() && Balance() == 0, "NO_MONEY_NO_PURCHASE");
        if (mode == "host") {
            player->health->ApplyDamageOnServer(100);
            Check(!ShopDirectly(), "UNCONSCIOUS_SHOP_REJECTED");
            // Revived at once, because the same player has to walk the delivery next.
            player->health->ReviveOnServer();
        }
    }

    Routine Deliver()
    {
        // Worked out before the job, since the delivery itself can raise the multiplier. At 1.02
        // the pay is 51'000 on top of the present balance.
        const int64_t paid =
            Balance() + Math::RoundToInt(Own<NetworkProgression>().RewardMultiplier() * 50'000);
        co_await Use(Route().terminal);
        // Some routes hand over the parcel at the terminal, and one use leads straight to
        // Delivering. On the others the terminal just starts the job, and the parcel waits at the
        // pickup point.
        if (!Route().handoverAtTerminal) {
            co_await CheckAfter(
                AnswerSeconds, [this] { return Job().State() == CourierState::GoToPickup; },
                "START_JOB");
            co_await Use(Route().pickup);
        }
        co_await CheckAfter(
            AnswerSeconds, [this] { return Job().State() == CourierState::Delivering; },
            "COLLECT_PARCEL");
        // The address is empty without an order, and the next step would follow an empty
        // reference.
        Check(Address(), "ASSIGNED_ADDRESS");
        co_await Shot("parcel");

        co_await Use(Address());
        co_await CheckAfter(
            AnswerSeconds, [&] { return !Job().Active() && Balance() == paid; },
            "ONE_DELIVERY_SKILL_REWARD");
        // Asks again on the same spot after the parcel is gone; the pay must not come twice.
        Interactor().RequestInteraction();
        co_await Seconds(0.5);
        Check(Balance() == paid, "NO_DUPLICATE_REWARD");
    }

    Routine BuyAndChange()
    {
        // The first change uses up the whole 50'000 of the delivery. The two after it happen at a
        // balance of zero, which shows that switching between owned jackets is free.
        co_await ChangeInto(Burgundy, "BUY_JACKET_FOR_REWARD");
        co_await Shot("purchase");
        co_await ChangeInto(Base, "SWITCH_DEFAULT_FREE");
        co_await ChangeInto(Burgundy, "SWITCH_PURCHASED_FREE");
    }

    Routine EarnBesideClient()
    {
        co_await Deliver();
        co_await Deliver();
        // The second delivery pays 50'000 and the third 51'000; the pay of the first went on the
        // jacket.
        Check(Balance() == HostSavings, "REPEATED_DELIVERIES");

        const Ref<NetworkPlayer> client = co_await AwaitClient();
        // Waits for the client's purchase, then makes sure that it left the host's own balance
        // alone.
        co_await Until([&] { return client->Require<NetworkWardrobe>().Equipped() == Burgundy; });
        Check(Balance() == HostSavings, "INDEPENDENT_WALLETS");
        // The client's reconnect needs this server, so the host may not leave before the client is
        // done.
        co_await OutstayClient();
    }

    Routine CheckSavedPurchase()
    {
        co_await Seconds(1);
        co_await Reconnect(2);
        co_await Connect();
        Check(SpentAllAndWears(Burgundy) && !Job().Active(), "RECONNECT_PERSISTS_PURCHASE");
        co_await ChangeInto(Base, "RECONNECT_FREE_SWITCH");
        co_await Use(Shop());
        co_await Seconds(AnswerSeconds);
        co_await Shot("reconnected");
    }

    Routine ChangeInto(int jacket, std::string label)
    {
        // The stand is not told which jacket is wanted: the result depends on what is worn now.
        // The callers therefore have to alternate between the two.
        co_await Use(Shop());
        co_await CheckAfter(
            AnswerSeconds, [&] { return SpentAllAndWears(jacket); }, label);
    }

    /// Stands south of the target, lets the interactor find it, and uses it.
    Routine Use(Ref<NetworkComponent> target)
    {
        co_await Travel(target->Position());
        // The travel offset leaves the target straight ahead at a yaw of 0. The pose is sent at
        // once so that the server has it before the request, and the camera is brought back in
        // line with the player.
        player->Object().SetRotation(Quat::FromYaw(0));
        Own<NetworkTransform>().SendNow();
        player->cameraController->ResetView();
        // The request carries no target of its own, so it must not go out while the interactor
        // still points at something else.
        co_await CheckAfter(
            0.8, [&] { return Interactor().Current() == target->Get<IInteractable>(); },
            "REAL_UI_TARGET_" + target->Name());
        Interactor().RequestInteraction();
    }

    // Goes past the prompt to the server's method. A success would really buy or change, so it is
    // used where a refusal is expected.
    bool ShopDirectly() const { return Wardrobe().TryShopOnServer(*Shop(), Interactor()); }
    bool SpentAllAndWears(int jacket) const
    {
        // The zero balance is part of the test, so this can't hold for the host once it has
        // savings.
        return Balance() == 0 && Wardrobe().OwnsJacket() && Wardrobe().Equipped() == jacket;
    }
    NetworkWardrobe& Wardrobe() const { return Own<NetworkWardrobe>(); }
    static Ref<ClothingStand> Shop() { return Objects::FindFirst<ClothingStand>(); }
};

const bool registered =
    SmokeRegistry::Add<CityLifeSmokeTest>({.flag = "-zolvan-city-smoke",
                                           .objectName = "CityLifeSmoke",
                                           .word = "CITY",
                                           .deadline = 240,
                                           .deadlineFormat = "ZOLVAN_CITY_TIMEOUT",
                                           .failureFormat = "ZOLVAN_CITY_FAIL {}"});

} // namespace
} // namespace Zolvan
