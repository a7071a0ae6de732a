/*
 * Exercises the contract search twice: first by calling the selection functions directly, before
 * any game is joined, then through the work screen of a newly made character. The screen steps
 * form one chain, since each starts from the category, page, panel or job that the step before
 * left behind. Filtering ends with the full list that sorting needs, and the job accepted later is
 * the one that browsing must not disturb and that cancelling removes.
 */
#include "engine/core/Text.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/work/ContractFinder.h"
#include "scenarios/economy/PublicResidentSmokeTest.h"

#include <set>

namespace Zolvan {
namespace {

// Passed as the kind to lift the category restriction. The other filters still apply, so it gives
// twelve contracts only when suitability is ignored too.
constexpr int EveryKind = -1;
constexpr int ContractCount = 12;
constexpr const char* AcceptButton = "Принять контракт";
/// High above the warehouse, where three contracts start.
constexpr Vec3 Origin = NetworkBusiness::Warehouse.WithY(999);

// One sort to verify. The key is worked out again from each id, so the order is judged by the
// values themselves and not by a stored list of ids.
struct Ordering {
    ContractSort sort;
    const char* name;
    float (*key)(int id); ///< Never falls from one row to the next.
};
// The wage is negated so that one rising comparison serves the three sorts: pay of 100 followed by
// 40 becomes -100 followed by -40, which does not fall.
constexpr Ordering Orderings[] = {
    {ContractSort::Nearest, "Nearest", [](int id) { return ContractFinder::Approach(id, Origin); }},
    {ContractSort::Shortest, "Shortest", [](int id) { return ContractFinder::Trip(id, Origin); }},
    {ContractSort::HighestPay, "HighestPay", [](int id) { return -float(WorkRoutes::Wage(id)); }},
};

/// The contract finder's rules, and then its screen: filters, pages, previews, one accepted job.
class PublicContractFinderSmokeTest final : public PublicResidentSmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("contract-finder-{}.png", 1);
        Check(Silent(), "SILENT");
        // The rule checks need no world or character, so a wrong rule shows up before a connection
        // is made.
        CheckFilters();
        CheckOrders();

        co_await JoinPublicGame("contract-finder-fixture.json");
        co_await CreateCharacter("Искатель Работы");
        co_await UntilExchangeIdle("WORK_READY");
        co_await Seconds(2);

        co_await Filter();
        co_await SortAndPage();
        // Read before the preview, so previewing, accepting and browsing must together leave the
        // money unchanged.
        const int64_t cash = Balance();
        Preview();
        co_await Accept();
        co_await BrowseWithAJob(cash);
        co_await Cancel();
        co_await Leave(3);
    }

    void CheckFilters()
    {
        const auto suitable = [](int kind, bool driving, bool bandit) {
            return ContractFinder::Select(Origin, kind, ContractSort::Nearest, true, driving,
                                          bandit);
        };
        const std::vector<int> onFoot = suitable(EveryKind, false, false);
        // The contracts open to someone who neither drives nor is a bandit are the even ids: 0, 2,
        // 4, 6, 8 and 10.
        const auto walked = [](int id) { return id % 4 == 0 || id % 4 == 2; };
        Check(onFoot.size() == 6 && std::ranges::all_of(onFoot, walked), "SIX_FOOT_JOBS");
        // Contracts that start at the same place tie on distance, and the lower id has to come
        // first for the list to be repeatable.
        Check(onFoot[0] == 0 && onFoot[1] == 2 && onFoot[2] == 4, "STABLE_SHARED_START");
        // Each ability on its own adds three contracts to the six walked ones, 6 + 3 = 9.
        Check(suitable(EveryKind, true, false).size() == 9, "DRIVER_FILTER");
        Check(suitable(EveryKind, false, true).size() == 9, "ROLE_FILTER");
        Check(suitable(WorkRoutes::Cargo, false, false).empty(), "EMPTY_DRIVER_FILTER");
    }

    void CheckOrders()
    {
        for (const auto& [sort, name, key] : Orderings) {
            // With suitability off, the two abilities given as false must not remove anything.
            const auto ids = ContractFinder::Select(Origin, EveryKind, sort, false, false, false);
            // The set drops duplicates, so a list of twelve that repeats one id and loses another
            // fails despite its correct length.
            Check(ids.size() == ContractCount &&
                      std::set(ids.begin(), ids.end()).size() == ContractCount,
                  fmt::format("ALL_IDS_{}", name));
            for (int i = 1; i < ContractCount; ++i)
                Check(key(ids[i]) >= key(ids[i - 1]), fmt::format("ORDER_{}_{}", name, i));
        }
        // Origin hangs at a height of 999, so a distance that included height could not come out
        // near zero.
        Check(ContractFinder::Approach(0, Origin) < 0.01f, "IGNORE_ALTITUDE");
        // The approach to contract 0 is almost nothing, so these 110 metres or more have to come
        // from the delivery leg.
        Check(ContractFinder::Trip(0, Origin) >= 110, "TOTAL_INCLUDES_DELIVERY");
    }

    Routine Filter()
    {
        hud->Close();
        hud->OpenWork();
        Tap("Подобрать работу");
        Check(hud->ContractResultCount() == 6, "UI_DEFAULT_FOOT_JOBS");
        co_await Review("nearby");

        Tap("ContractCategory2");
        // An empty list is a valid result, and a row without a contract answers -1 for its id.
        Check(hud->ContractResultCount() == 0 && hud->ShownContractId(0) == -1, "UI_EMPTY_DRIVER");
        co_await Review("empty");

        // Switches suitability off while the driver category stays chosen, which brings its three
        // contracts back into view.
        Tap("ContractSuitable");
        Check(hud->ContractResultCount() == 3, "UI_ALL_DRIVER_JOBS");
        Tap("ContractDetails0");
        Check(hud->ContractBriefingOpen(), "DRIVER_DETAILS");
        // Listing an unsuitable contract does not lift its requirement: the briefing opens, but
        // the button stays disabled.
        Check(!CanAccept(), "DRIVER_REQUIREMENT_REMAINS");

        Tap("К списку заказов");
        Tap("ContractCategory0");
        Check(hud->ContractResultCount() == ContractCount, "UI_ALL_JOBS");
    }

    Routine SortAndPage()
    {
        Tap("ContractSort");
        Tap("ContractSort");
        Check(WorkRoutes::Wage(hud->ShownContractId(0)) == 100'000, "UI_HIGHEST_PAY");

        Tap("Далее →");
        // Remembered from the second page. If the click used a row number counted from the first
        // page, it would open another contract and the heading would differ.
        const int selected = hud->ShownContractId(0);
        const std::string heading = Text::Upper(CityContracts::Get(selected).title);
        Tap("ContractDetails0");
        Check(std::ranges::any_of(ShownTexts(hud->WorkView()),
                                  [&](const Ref<UiText>& shown) { return shown->text == heading; }),
              "OPEN_EXACT_VISIBLE_ID");

        Tap("К списку заказов");
        Check(hud->ShownContractId(0) == selected && hud->ContractResultCount() == ContractCount,
              "BACK_PRESERVES_PAGE_AND_FILTERS");
        co_await Review("pay");
    }

    void Preview()
    {
        // Kept to show that looking at a pickup point on the map neither starts a job nor changes
        // what the journal follows.
        const Ref<SceneObject> tracked = Own<QuestJournal>().Tracked();
        Tap("ContractDetails0");
        Tap("На карте: получение");
        Check(Own<CityNavigation>().IsOpen() && !Work() && Own<QuestJournal>().Tracked() == tracked,
              "PREVIEW_NO_ACCEPT_OR_TRACK_CHANGE");
    }

    Routine Accept()
    {
        hud->OpenContracts(WorkRoutes::Courier);
        const int accepted = hud->ShownContractId(0);
        Tap("ContractDetails0");
        // Does nothing once the briefing has closed, so a further call while waiting for the
        // answer does not look for a button that is gone.
        const auto accept = [this] {
            if (hud->ContractBriefingOpen())
                Tap(AcceptButton);
        };
        co_await RequestUntil(
            accept, [&] { return Work() && Work()->job == accepted; },
            "SERVER_ACCEPTS_SELECTED_JOB", AnswerSeconds);
    }

    Routine BrowseWithAJob(int64_t cash)
    {
        // A copy of the text, so the comparison below does not depend on the work object staying
        // the same.
        const std::string active = Work()->id;
        co_await UntilExchangeIdle("ACTIVE_READY");
        hud->OpenContracts(EveryKind);
        Tap("ContractSort");
        Tap("ContractDetails0");
        Check(!CanAccept(), "SECOND_JOB_DISABLED");
        Tap("На карте: сдача");
        co_await Seconds(1);
        Check(Work() && Work()->id == active && Balance() == cash,
              "BROWSING_PRESERVES_JOB_AND_MONEY");
    }

    Routine Cancel()
    {
        hud->OpenWork();
        // Giving up takes two presses: the first opens the confirmation and the next one answers
        // it, so the label follows the current state.
        const auto giveUp = [this] {
            Tap(hud->WorkCancellationOpen() ? "Да, отказаться" : "Отказаться");
        };
        co_await RequestUntil(
            giveUp, [this] { return !Work(); }, "SERVER_CANCELS_TEST_JOB", AnswerSeconds);
        hud->Close();
        Check(!player->ModalOpen(), "INPUT_RESTORED");
    }

    Routine Review(std::string name)
    {
        co_await CheckLayout(hud->WorkView(), name);
        co_await Shot(name);
    }

    void Tap(std::string_view button) const { Click(hud->WorkView(), button); }
    // The callers open a briefing first, because the button is looked up below the work view.
    bool CanAccept() const
    {
        return NamedBelow<UiButton>(hud->WorkView(), AcceptButton).interactable;
    }
};

// Initialising this constant puts the test in the registry at program start, so nothing has to
// name the class.
const bool registered =
    SmokeRegistry::Add<PublicContractFinderSmokeTest>({.flag = "-zolvan-public-contract-finder",
                                                       .modeWord = ModeWord::None,
                                                       .objectName = "PublicContractFinderSmoke",
                                                       .word = "FINDER",
                                                       .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
