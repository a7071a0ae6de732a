/*
 * Plays one resident through banking, housing, business and zoo work by sending the same requests
 * a player would, then checks the resulting state by label. Script() runs the stages in a fixed
 * order, and later ones rely on the money, jobs and goal bits that earlier ones leave. Requests go
 * out through the living, home and business components bound in Arrive(). A stage then waits for a
 * notice or a state change, and pauses so that the next request is not turned away for coming too
 * soon. In "reload" mode it only joins and compares the loaded state with what a full run ends
 * with.
 */
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/population/animals/CityAnimal.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/economy/EconomySteps.h"
#include "scenarios/harness/SmokeTest.h"

#include <map>

namespace Zolvan {
namespace {

constexpr Vec3 Shop = NetworkBusiness::Shop;
constexpr Vec3 Warehouse = NetworkBusiness::Warehouse;
/// A little longer than the server's own gates.
constexpr double PauseSeconds = 0.9;
constexpr double AnswerSeconds = 10;
constexpr double TransferSeconds = 35;

// What Save() leaves in the bank: 100'000 deposited less 10'000 withdrawn. Deposit1000 moves
// 100'000 units, so amounts are a hundred times the number in the action's name.
constexpr int64_t Savings = 90'000;
// Goal numbers are bit positions in the goals mask, so claiming goal 0 turns an empty mask into 1.
constexpr int HeroGoal = 0;
constexpr int FirstJobGoal = 1;
constexpr int SavingsGoal = 2;
constexpr int GoalCount = 7;
// Sets the lowest seven bits: (1 << 7) - 1 = 127.
constexpr int AllGoals = (1 << GoalCount) - 1;
constexpr int GoalsTab = 0;
constexpr int BankTab = 1;

struct Sitter {
    CityAnimalKind kind;
    const char* name;
};
// Each kind listed here must have an animal in the zoo scene, because LookAtAnimals() looks it up
// among those only.
constexpr Sitter Portraits[] = {{CityAnimalKind::Elephant, "Elephant"},
                                {CityAnimalKind::Giraffe, "Giraffe"},
                                {CityAnimalKind::Tiger, "Tiger"}};

/// A resident's whole career: savings, a premium home, a city cafe, a zoo shift and all the goals.
class CityLivingSmokeTest final : public SmokeTest {
    // The picture settings and travel have to be in place before the first stage uses them. A
    // reload run returns before any stage that would change the stored progress.
    Routine Script() override
    {
        shot = {.path = "living-{}.png",
                .phoneFile = "living-{}.png",
                .leadSeconds = PauseSeconds,
                .settleSeconds = PauseSeconds};
        travel = NamedTravel(45, PauseSeconds, 2);
        co_await Arrive();
        if (mode == "reload")
            co_return CheckReloaded();

        co_await BecomeAHero();
        co_await Save();
        co_await VisitBranches();
        co_await BuyHomes();
        co_await VisitHome();
        co_await BuildCafe();
        co_await SellCoffee();
        co_await WorkAtZoo();
        co_await LookAtAnimals();
        co_await ClaimGoals();
        co_await Seconds(5);
    }

    // Must finish before any other stage, since State(), Ledger() and Places() read through the
    // references bound here, and those need the player that EnterWorld() provides.
    Routine Arrive()
    {
        if (mode == "android-seeded")
            SignIn(co_await TakeFixture("living-fixture.json", "FIXTURE_READY", 40));
        else
            Press("HostButton");
        co_await EnterWorld("AUTH", 110);
        living = player->Get<NetworkCityLiving>();
        home = player->Get<NetworkHousing>();
        business = player->Get<NetworkBusiness>();
        co_await Seconds(2);
        Daylight();
    }

    // Expects the end state of a full run: home tier 3 after a purchase and two upgrades, business
    // tier 3 after two constructions, 90'000 saved and a goal mask of 127. It sends no requests.
    void CheckReloaded()
    {
        Check(Own<NetworkIdentity>().Created() && home->OwnedHome() == 3 && Ledger().owned == 3,
              "PROPERTY_RELOADED");
        Check(State().bank == Savings && State().jobs >= 10 && State().goals == AllGoals,
              "PROGRESSION_RELOADED");
        // Stage 0 is where a finished shift ends, so the positive availability time is checked as
        // well to show that the cooldown was kept.
        Check(living->ZooStage() == 0 && State().zooAvailableAt > 0, "ZOOKEEPER_STATE_RELOADED");
    }

    Routine BecomeAHero()
    {
        Own<NetworkIdentity>().Create({.name = "Степан Облаков",
                                       .appearance = 1,
                                       .endurance = 1,
                                       .strength = 1,
                                       .communication = 2,
                                       .reputation = 2});
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "HERO_CREATED", 12);
        hud->Close();

        const int64_t before = Balance();
        // The hero has not travelled to a bank yet, so the deposit must change neither the cash
        // nor the savings.
        co_await BeRefused(LivingAction::Deposit1000);
        Check(Balance() == before && State().bank == 0, "REMOTE_BANK_REJECTED");
        co_await BeRefused(LivingAction::ClaimGoal, FirstJobGoal);
        Check(State().goals == 0, "UNFINISHED_GOAL_REJECTED");

        // Both refusals above left the balance alone, so the reward can be measured from the
        // figure taken before them.
        const int64_t rewarded = before + 10'000;
        co_await Claim(HeroGoal);
        Check(State().goals == 1 && Balance() == rewarded, "HERO_REWARD");
        // Claim() would not do for a repeat: it waits for the goal's bit, which is already set.
        // BeRefused() waits for a new notice instead.
        co_await BeRefused(LivingAction::ClaimGoal, HeroGoal);
        Check(Balance() == rewarded, "DUPLICATE_REWARD_REJECTED");
    }

    Routine Save()
    {
        Check(Places().banks.size() == 5, "FIVE_BANK_LOCATIONS");
        co_await Travel(Places().banks[0].point, "BANK");
        const int64_t before = Balance();
        co_await Ask(LivingAction::Deposit1000);
        Check(State().bank == 100'000 && Balance() == before - 100'000, "DEPOSIT_AT_BANK");
        // Claimed while the full 100'000 is still banked, before the withdrawal lowers it.
        co_await Claim(SavingsGoal);
        co_await Ask(LivingAction::Withdraw100);
        Check(State().bank == Savings, "WITHDRAW_AT_BANK");

        // The withdrawal has changed the balance since the first reading, so the refusal needs a
        // fresh one to compare with.
        const int64_t cash = Balance();
        co_await BeRefused(LivingAction::Withdraw10000);
        Check(Balance() == cash && State().bank == Savings, "INSUFFICIENT_SAVINGS_REJECTED");
        co_await PictureTab(BankTab, "bank");
    }

    // Starts at 1 because Save() already used bank 0. Each round adds 10'000 and takes it out
    // again, so the next branch also starts from 90'000, which is how one account shared by the
    // branches shows itself.
    Routine VisitBranches()
    {
        for (size_t branch = 1; branch < Places().banks.size(); ++branch) {
            co_await Travel(Places().banks[branch].point, fmt::format("BRANCH_{}", branch));
            Check(living->AtBank(), fmt::format("BRANCH_ACCESS_{}", branch));
            co_await Ask(LivingAction::Deposit100);
            // Read before the withdrawal, which brings the savings back to 90'000 and would hide
            // whether the deposit arrived.
            const bool deposited = State().bank > Savings;
            co_await Ask(LivingAction::Withdraw100);
            Check(deposited && State().bank == Savings,
                  fmt::format("SHARED_BANK_ACCOUNT_{}", branch));
        }
    }

    // The number passed is the tier the buyer believes is owned. After the first upgrade tier 2 is
    // owned, so repeating the request with 1 is out of date; if that number were ignored, the
    // repeat could sell tier 3 too early.
    Routine BuyHomes()
    {
        co_await Travel(NetworkHousing::Entrance, "HOME");
        co_await BuyHome(0, "STUDIO_PURCHASED");
        co_await BuyHomeAgain(0, "DUPLICATE_HOME_PURCHASE_REJECTED");
        co_await BuyHome(1, "COMFORT_PURCHASED");
        co_await BuyHomeAgain(1, "STALE_UPGRADE_REJECTED");
        co_await BuyHome(2, "PREMIUM_PURCHASED");
    }

    // Answer() also returns when no notice comes, so the tier check is what decides. Buying from
    // seenTier 0 must end at tier 1.
    Routine BuyHome(int seenTier, std::string label)
    {
        RequestHome(seenTier);
        co_await Answer(NewNotice(home));
        Check(home->OwnedHome() == seenTier + 1, label);
    }

    // Called after BuyHome() with the same tier. The home must stay at seenTier + 1 and no second
    // payment may be taken.
    Routine BuyHomeAgain(int seenTier, std::string label)
    {
        const int64_t before = Balance();
        RequestHome(seenTier);
        co_await AwaitRefusal(PauseSeconds, NewNotice(home));
        Check(home->OwnedHome() == seenTier + 1 && Balance() == before, label);
    }

    Routine VisitHome()
    {
        home->RequestEnter();
        co_await Until([this] { return home->Inside() && Settled(); }, "PREMIUM_ENTERED",
                       TransferSeconds);
        co_await Seconds(PauseSeconds);
        // The premium room is recognised by its stretched interior, wider than 1.2 times, and by a
        // player standing more than 100 units below zero.
        Check(home->Interior()->LocalScale().x > 1.2f && player->Position().y < -100,
              "PREMIUM_ROOM");
        co_await Shot("home");

        home->RequestExit();
        co_await Until([this] { return !home->Inside() && Settled(); }, "HOME_EXIT",
                       TransferSeconds);
        co_await Seconds(PauseSeconds);
    }

    Routine BuildCafe()
    {
        co_await Travel(Shop, "BUSINESS");
        co_await Order(
            BusinessAction::Buy, [this] { return Ledger().owned == 1; }, "BUSINESS_PURCHASED");
        // The two constructions take 3 + 5 = 8 deliveries, in line with the 8 jobs expected below.
        co_await Construct(1, 3);
        co_await Construct(2, 5);
        Check(living->Rank() >= 2 && State().jobs >= 8, "CAREER_ADVANCES");
        co_await PictureSite("cafe");
    }

    // Takes the business from the given tier to the next. Ledger().building counts the loads still
    // owed: it starts at loads and falls by one with each delivery.
    Routine Construct(int tier, int loads)
    {
        co_await Order(
            BusinessAction::Upgrade, [&] { return Ledger().building == loads; },
            fmt::format("CONSTRUCTION_STARTED_{}", tier));
        // Taken after the construction was paid for, so any later drop would mean that the
        // repeated order was charged too.
        const int64_t before = Balance();
        co_await WhenWorkIsFree([this] { business->Request(BusinessAction::Upgrade); });
        // Not any new notice, as the order may have been sent twice.
        co_await AwaitRefusal(PauseSeconds, [this] {
            return Text::Contains(business->Notice(), "Завершите текущую стройку");
        });
        Check(Balance() == before, fmt::format("DUPLICATE_CONSTRUCTION_REJECTED_{}", tier));
        if (tier == 1)
            co_await PictureSite("construction");

        // With 3 loads, the trips expect 2, 1 and then 0 left, and the new tier is checked only
        // after the last.
        for (int load = 0; load < loads; ++load)
            co_await CarryMaterials(fmt::format("{}_{}", tier, load), loads - 1 - load);
        Check(Ledger().owned == tier + 1, fmt::format("BUILDING_COMPLETED_{}", tier));
    }

    Routine CarryMaterials(std::string trip, int loadsLeft)
    {
        co_await Travel(Warehouse, "MATERIALS_" + trip);
        co_await Order(
            BusinessAction::Supply, [this] { return Ledger().cargo == 1; },
            "MATERIALS_LOADED_" + trip);
        co_await Travel(Shop, "SITE_" + trip);
        co_await Order(
            BusinessAction::Deliver,
            [&] { return Ledger().cargo == 0 && Ledger().building == loadsLeft; },
            "MATERIALS_DELIVERED_" + trip);
    }

    // Has to follow BuildCafe(): the same Supply action that gave one unit of cargo during
    // construction now loads ten units of coffee.
    Routine SellCoffee()
    {
        co_await Travel(Warehouse, "COFFEE_SUPPLY");
        co_await Order(
            BusinessAction::Supply, [this] { return Ledger().cargo == 10; }, "COFFEE_LOADED");
        co_await Travel(Shop, "COFFEE_DELIVERY");
        co_await Order(
            BusinessAction::Deliver, [this] { return Ledger().stock == 10; }, "COFFEE_DELIVERED");
        co_await Until([this] { return Ledger().till >= 6'000; }, "CAFE_SALE", 25);

        // The whole till must move into the balance. With 6'000 in the till, the balance grows by
        // 6'000 and the till drops to zero.
        const int64_t collected = Balance() + Ledger().till;
        co_await Order(
            BusinessAction::Collect, [&] { return Balance() == collected && Ledger().till == 0; },
            "CAFE_REVENUE_COLLECTED");
    }

    Routine WorkAtZoo()
    {
        co_await Travel(Places().zooEntrance, "ZOO");
        co_await Ask(LivingAction::StartZoo);
        Check(living->ZooStage() == 1, "ZOOKEEPER_STARTED");
        // Sent from the entrance, away from the care points. This refusal brings no notice, so the
        // stage is checked after a plain wait.
        living->Request(LivingAction::CareZoo);
        co_await AwaitSilentRefusal(PauseSeconds);
        Check(living->ZooStage() == 1, "DISTANT_CARE_REJECTED");
        co_await Shot("zoo");

        // Fixed before the first stand, because the 40'000 is expected for the shift as a whole
        // and is checked after the last one.
        const int64_t paid = Balance() + 40'000;
        // The stage expected after each stand: 1 becomes 2, then 3, and the third stand ends the
        // shift at 0.
        constexpr int StageAfter[] = {2, 3, 0};
        for (size_t stand = 0; stand < std::size(StageAfter); ++stand) {
            co_await Travel(Places().care.at(stand).point, fmt::format("CARE_{}", stand));
            co_await Seconds(3.2);
            living->Request(LivingAction::CareZoo);
            // Used both to end the wait and as the check, since Answer() may also return because
            // time ran out.
            const auto fed = [&] { return living->ZooStage() == StageAfter[stand]; };
            co_await Answer(fed);
            Check(fed(), fmt::format("CARE_DELIVERED_{}", stand));
        }
        Check(Balance() == paid && State().jobs >= 10, "ZOOKEEPER_PAID");

        co_await Travel(Places().zooEntrance, "ZOO_RETURN");
        co_await BeRefused(LivingAction::StartZoo);
        Check(living->ZooStage() == 0, "ZOO_COOLDOWN");
    }

    Routine LookAtAnimals()
    {
        std::map<CityAnimalKind, Ref<CityAnimal>> firstOfKind;
        // try_emplace keeps the first animal met for each kind, so the map's size is the number of
        // species in the zoo scene.
        for (CityAnimal& animal : Objects::Each<CityAnimal>())
            if (animal.Object().GetScene().Name() == "Chunk_CityZoo")
                firstOfKind.try_emplace(animal.kind, animal);
        Check(firstOfKind.size() >= 9, "NINE_ZOO_SPECIES");

        for (const auto& [kind, name] : Portraits) {
            const Ref<CityAnimal> animal = firstOfKind[kind];
            // The player stands off the start of the route, while the camera is placed from the
            // animal's position read after the trip, as it may have moved on by then.
            co_await Travel(animal->route.at(0) + Vec3::Forward * 18, fmt::format("VIEW_{}", name));
            co_await FramedShot(name, animal->Position() + Vec3{9, 5, -12},
                                animal->Position() + Vec3::Up * 1.8f);
        }

        const auto roams = [](CityAnimalKind kind) {
            return Objects::FindFirst<CityAnimal>(
                [kind](const CityAnimal& animal) { return animal.kind == kind; });
        };
        Check(roams(CityAnimalKind::Cat) && roams(CityAnimalKind::Dog), "STREET_PETS");
    }

    Routine ClaimGoals()
    {
        // Goes over all seven, including the hero and savings goals claimed earlier. Their bits
        // are already set, so their waits are satisfied from the start.
        for (int goal = 0; goal < GoalCount; ++goal)
            co_await Claim(goal);
        Check(State().goals == AllGoals, "ALL_GOALS_CLAIMED");
        co_await PictureTab(GoalsTab, "progress");
    }

    /// The pause after a request counts from its answer, so that a late one closes no gate.
    Routine Answer(Condition arrived)
    {
        // Running out of time only ends the wait and reports nothing, so callers have to check the
        // state themselves.
        const double end = Clock::Real() + AnswerSeconds;
        co_await Until([&] { return arrived() || Clock::Real() > end; });
        co_await Seconds(PauseSeconds);
    }

    // Finishes on any new notice, whether it grants or refuses the action, so success has to be
    // read from the state afterwards.
    Routine Ask(LivingAction action, int goal = 0)
    {
        living->Request(action, goal);
        return Answer(NewNotice(living));
    }

    Routine BeRefused(LivingAction action, int goal = 0)
    {
        living->Request(action, goal);
        return AwaitRefusal(PauseSeconds, NewNotice(living));
    }

    // The goal is captured by value because this function returns before the condition is polled.
    // For goal 2 the condition tests 1 << 2 = 4.
    Routine Claim(int goal)
    {
        living->Request(LivingAction::ClaimGoal, goal);
        return Answer([this, goal] { return (State().goals & 1 << goal) != 0; });
    }

    // With tier 0 there is no home to upgrade, so a purchase is sent. Any other tier travels with
    // the upgrade, which lets an outdated one be refused.
    void RequestHome(int seenTier)
    {
        seenTier == 0 ? home->RequestPurchase() : home->RequestUpgrade(seenTier);
    }

    /// A business request that must succeed. The gate is open again when this returns.
    Routine Order(BusinessAction action, Condition effect, std::string label)
    {
        co_await RequestUntil([&] { business->Request(action); }, effect, label, AnswerSeconds);
        co_await Seconds(PauseSeconds);
    }

    Routine PictureTab(int tab, std::string name)
    {
        hud->OpenLiving(tab);
        co_await Shot(name);
        hud->Close();
    }

    Routine PictureSite(std::string name)
    {
        return FramedShot(std::move(name), Shop + Vec3{9, 6, -10}, Shop + Vec3::Up * 1.6f);
    }

    const CityLivingCatalog& Places() const { return *living->catalog; }
    const CityLivingState& State() const { return living->State(); }
    const BusinessLedger& Ledger() const { return business->State(); }

    Ref<NetworkCityLiving> living;
    Ref<NetworkHousing> home;
    Ref<NetworkBusiness> business;
};

// Registration happens as a side effect of initialising this constant. The deadline has to leave
// room for every stage together.
const bool registered = SmokeRegistry::Add<CityLivingSmokeTest>({.flag = "-zolvan-living-smoke",
                                                                 .objectName = "CityLivingSmoke",
                                                                 .word = "LIVING",
                                                                 .deadline = 580});

} // namespace
} // namespace Zolvan
