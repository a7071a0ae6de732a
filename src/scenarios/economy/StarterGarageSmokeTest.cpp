/*
 * Buys, issues and stores a personal car through NetworkProgression and checks wallet, ownership
 * and driver rights on the way. On a computer the script hosts the world itself, so it can call
 * the server's methods directly and read a refusal at once. On a phone it signs in to a remote
 * server, sends requests and waits for the replicated state. The order of the steps matters: each
 * starts from what the one before left, and the car must be empty to be stored.
 */
#include "engine/audio/AudioListener.h"
#include "engine/core/Environment.h"
#include "engine/os/Device.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

using enum NetworkProgression::GarageAction;

// The account must be seeded with exactly this balance. The car takes 150,000 of it, which leaves
// the 50,000 of Change.
constexpr int64_t StartingCash = 200'000;
constexpr int64_t Change = 50'000;
/// A little longer than the server's own gate.
constexpr double GateSeconds = 1.1;

/// The first sedan: bought once, issued at a parking, driven by its owner alone, and stored.
class StarterGarageSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "starter-{}.png",
                .phoneFile = "starter-{}.png",
                .leadSeconds = 0,
                .settleSeconds = 0.8,
                .line = Device::IsPhone() ? CaptureLine::After : CaptureLine::None};
        return Device::IsPhone() ? OnPhone() : OnHost();
    }

    Routine OnHost()
    {
        Press("HostButton");
        co_await EnterWorld("WORLD_READY", 100);
        co_await Seconds(2);
        hud->Close();
        // This run expects an earlier full one on the same saved data: the car is owned, none
        // stands in the world, and 50,000 is left. It returns before Buy, whose first check wants
        // an account without a car.
        if (Environment::Get("ZOLVAN_GARAGE_RESTORE") == "1") {
            Check(Owned() && !Car(), "RESTORED_OWNERSHIP_STORED_CAR");
            Check(Balance() == Change, "PAYMENT_PERSISTED_ONCE");
            co_return;
        }

        co_await Buy();
        co_await Issue();
        co_await SitAndStore();
        // Play can quit the application once the script ends, so the wait for pending writes comes
        // last; a later restore run reads what they saved.
        co_await Until([] { return Objects::FindOnly<CharacterPersistence>().PendingCount() == 0; },
                       "PERSISTENCE_FLUSHED", 30);
    }

    Routine Buy()
    {
        Check(!Owned() && Garage().PersonalFacts().jobs > 2, "SEEDED_NEW_OWNER");
        Check(Balance() == StartingCash, "INITIAL_CASH");
        // Takes 200,000 down to 99,999, which is below the price of 150,000. The same sum is
        // credited back after the refusal, so that the later check for 50,000 still holds.
        constexpr int64_t Withheld = 100'001;
        (void)Own<NetworkWallet>().SpendOnServer(Withheld);
        Check(!Garage().TryGarageOnServer(BuyCar) && !Owned(), "INSUFFICIENT_FUNDS_NO_OWNERSHIP");
        (void)Own<NetworkWallet>().CreditOnServer(Withheld);

        hud->OpenFirstSteps();
        co_await Seconds(0.4);
        Check(hud->FirstStepsOpen(), "STORY_MENU_OPEN");
        co_await Shot("story");

        Garage().RequestGarage(BuyCar);
        co_await Until([this] { return Owned(); }, "PURCHASE_RPC", 8);
        Check(Balance() == Change, "EXACT_PRICE_DEBITED");
        Check(!Garage().TryGarageOnServer(BuyCar) && Balance() == Change,
              "REPEAT_PURCHASE_REJECTED");
    }

    Routine Issue()
    {
        co_await Go(BesideParking(), "PARKING_APPROACH", "PARKING_READY", 40, 1);
        Check(Garage().TryGarageOnServer(IssueCar), "ISSUE_CAR");
        const Ref<NetworkVehicle> car = Car();
        Check(CarIsOwn(), "OWNER_LINK");
        // The car's own network object serves as one that is valid but not the owner's; null must
        // be refused as well.
        Check(car->AllowsDriver(player->NetObject()) && !car->AllowsDriver(car->NetObject()) &&
                  !car->AllowsDriver(nullptr),
              "OWNER_ONLY_ACCESS");
        Check(!Garage().TryGarageOnServer(IssueCar) && Car() == car, "NO_DUPLICATE_SPAWN");
        co_await Seconds(1);
        Check(Distance(car->Position(), car->SpawnPosition()) < 2, "SPAWN_STABLE_ON_GROUND");
    }

    Routine SitAndStore()
    {
        const Ref<NetworkVehicle> car = Car();
        const Ref<VehicleSeat> seat = car->Seat();
        co_await Go(seat->InteractionPosition(), "APPROACH_CAR_DOOR", "DOOR_READY", 30, 0.5);
        Check(seat->TryInteractOnServer(*player->interactor), "OWNER_CAN_ENTER");
        // Tried while the player sits inside. The exit below has to come before the second
        // attempt, which must succeed.
        Check(!Garage().TryGarageOnServer(StoreCar) && Car() == car, "OCCUPIED_CAR_NOT_STORED");
        co_await Seconds(1);
        co_await ExitVehicle(car, "OWNER_CAN_EXIT", 8);

        Check(Garage().TryGarageOnServer(StoreCar) && !Car(), "STORE_EMPTY_CAR");
        co_await PictureStory("key");
        hud->Close();
    }

    Routine OnPhone()
    {
        co_await SignInFromFixture();
        co_await BuyFromStory();

        co_await Go(BesideParking(), "ANDROID_PARKING_TRAVEL", "ANDROID_PARKING_READY", 60, 1);
        Garage().RequestGarage(IssueCar);
        co_await Until([this] { return bool(Car()); }, "ANDROID_PRIVATE_CAR_REPLICATED", 15);
        Check(CarIsOwn(), "ANDROID_OWNER_REPLICATED");

        // The target lies 3 to the right of where the car stands now. Settling for GateSeconds
        // (1.1) keeps the store request from reaching the server while its gate is still shut.
        co_await Go(Car()->Position() + Car()->Object().Right() * 3, "ANDROID_RETURN_APPROACH",
                    "ANDROID_RETURN_READY", 30, GateSeconds);
        Garage().RequestGarage(StoreCar);
        co_await Until([this] { return !Car(); }, "ANDROID_STORED", 15);
        co_await PictureStory("android");
        Check(AudioListener::volume == 0, "ANDROID_MUTED");
    }

    Routine SignInFromFixture()
    {
        const Credentials fixture =
            co_await TakeFixture("starter-garage-fixture.json", "ANDROID_FIXTURE", 80);
        Check(network->Require<BackendSettings>().SetDevelopmentEndpoints(fixture.backend,
                                                                          fixture.gameHost),
              "ANDROID_ENDPOINTS");
        TypeCredentials(fixture);
        Press("LoginButton");
        co_await EnterWorld("REMOTE_READY", 120);
        co_await Until([this] { return Own<NetworkBusiness>().WorkReady(); }, "WORK_READY", 30);
        co_await Seconds(2);
    }

    Routine BuyFromStory()
    {
        hud->Close();
        hud->OpenFirstSteps();
        Check(hud->FirstStepsOpen(), "ANDROID_STORY_OPEN");
        ClickShown(hud, "Ася · доставка");
        Check(hud->ContractBriefingOpen(), "ANDROID_BRANCH_BRIEFING");

        hud->Close();
        hud->OpenFirstSteps();
        // ShownButton compares object names, so the button's name must hold this text exactly,
        // price included. The 1,500 roubles are 150,000 in the wallet, a hundred units to the
        // rouble.
        ClickShown(hud, "Купить · 1 500 ₽");
        co_await Until([this] { return Owned(); }, "ANDROID_PURCHASE_RPC", 15);
        Check(Balance() == Change, "ANDROID_CASH_DEBIT");
        co_await Seconds(GateSeconds);
        // Kept as its own string, so that it still holds the old text when the answer replaces the
        // notice. The refusal is recognised by that change alone; the same text again would count
        // as no answer and fail after 8 seconds.
        const std::string notice(Garage().GarageNotice());
        Garage().RequestGarage(BuyCar);
        co_await AwaitRefusal(GateSeconds, [&] { return Garage().GarageNotice() != notice; });
        Check(Balance() == Change, "ANDROID_REPEAT_NO_CHARGE");
    }

    Routine Go(Vec3 point, std::string requested, std::string ready, double seconds, double settle)
    {
        return Travel(point, TravelStyle{.requestLabel = std::move(requested),
                                         .readyLabel = std::move(ready),
                                         .seconds = seconds,
                                         .settleSeconds = settle,
                                         .closesHud = true});
    }

    Routine PictureStory(std::string name)
    {
        hud->OpenFirstSteps();
        co_await Seconds(0.5);
        co_await Shot(name);
    }

    static Vec3 BesideParking()
    {
        // Single throws unless exactly one spawn point has this id. The point returned is 4 to its
        // right, so the player stands beside the spot and not on it.
        const Ref<VehicleSpawnPoint> parking =
            Single(Where(Objects::FindAll<VehicleSpawnPoint>(), [](const VehicleSpawnPoint& spot) {
                return spot.stableId == "city-fleet-Tank300";
            }));
        return parking->Position() + parking->Object().Right() * 4;
    }

    NetworkProgression& Garage() const { return Own<NetworkProgression>(); }
    bool Owned() const { return Garage().OwnedCar() == 1; }
    Ref<NetworkVehicle> Car() const { return Garage().PersonalCar(); }
    bool CarIsOwn() const
    {
        return Car() && Car()->PrivateCar() && Car()->RegisteredOwner() == player->NetObject();
    }
};

// Initialising this constant enters the test in the registry. The object name lets the flag work
// outside development builds too, and ModeWord::None keeps a word after the flag from being taken
// as the mode.
const bool registered =
    SmokeRegistry::Add<StarterGarageSmokeTest>({.flag = "-zolvan-starter-garage-smoke",
                                                .modeWord = ModeWord::None,
                                                .objectName = "StarterGarageSmoke",
                                                .word = "GARAGE",
                                                .timeoutFormat = "{}"});

} // namespace
} // namespace Zolvan
