/*
 * Plays a hosted session against a scripted account service and checks how work contracts are
 * polled, paid, saved, walked and shown. The fixture's `board` stands for the service's state: a
 * test edits it, then calls Poll so that the game takes the edit over. Posted actions are recorded
 * in `actions` and replace the active contract, while saves pass through to the backend unless
 * `failingSaves` turns them away. Tests that need a fresh session call Leave and Host, and the
 * board outlives both.
 */
#include "content/kit/Kit.h"
#include "engine/core/Guid.h"
#include "engine/core/RecordJson.h"
#include "engine/core/Text.h"
#include "engine/physics/Walker.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/player/NetworkWallet.h"
#include "hud/CompactCityHud.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/map/WorkNavigation.h"
#include "support/game/GameTest.h"
#include "support/game/TestChunks.h"

namespace Zolvan {
namespace {

/// A player with a coffee point, on ground that reaches the contracts' streets.
class WorkExchangeTest : public GameTest {
protected:
    // The character and the intercept must be in place before Host, because the session starts
    // from them. The slab of ground is centred at y -0.5 and is 1 high, so its top lies at 0, and
    // it spans z from -450 to -50, which takes in the -340 and -330 used by the arrow test.
    WorkExchangeTest()
    {
        board.actor = backend.character.characterId;
        backend.character.balance = 100'000;
        backend.character.business = {1};
        backend.intercept = [this](const StandInBackend::Request& request) {
            return Answer(request);
        };
        Host();
        Kit::AddSolid(SceneObject::Create("Streets"), "Ground", {0, -0.5, -250}, {200, 1, 400});
    }

    // Returning nothing hands the request on to the backend's own handling, which is how saves get
    // stored. The checks run in order, and a save that is made to fail returns before it can touch
    // the credits.
    std::optional<StandInBackend::Reply> Answer(const StandInBackend::Request& request)
    {
        // The counter drops on PUT requests alone, since the method is tested first. With 2 set,
        // two saves get a 503 and the third goes through; below zero it has no effect.
        if (request.method == "PUT" && failingSaves-- > 0)
            return {{503}};
        // The credits vanish only when the save that claims them gets through. After a failed one
        // the board still offers them, which is what tempts the game to pay twice.
        if (request.method == "PUT" && request.body["work"]["action"].AsString() == "claim")
            board.credits.clear();
        // This path also begins with the prefix tested below, so it has to be matched first. A
        // pickup leaves a picked contract; other actions, "npc" and "accept" among them, leave an
        // empty one, so no contract stands after them.
        if (request.path == "/internal/work/action") {
            actions.push_back(request.body["action"].AsString());
            board.active = actions.back() == "pickup" ? Contract("picked") : WorkContract{};
            return {{200}};
        }
        if (request.path.starts_with("/internal/work/")) {
            // Each answer gets a later time than the one before, even within the same second:
            // after 1000 with the clock still at 1000 it says 1001. Poll relies on this to tell a
            // new board from an old one.
            board.serverNow = std::max(board.serverNow + 1, ServiceNow());
            return {{exchangeUp ? 200 : 503, RecordJson::ToJson(board)}};
        }
        return std::nullopt;
    }

    /// The account service runs on another machine, whose clock is ten minutes ahead.
    static int64_t ServiceNow() { return Clock::UnixSeconds() + 600; }

    // The pickup time is filled in whatever the status is, and it is read from the service's
    // clock, as the game has to compare it with the board's time and not its own.
    static WorkContract Contract(std::string status)
    {
        return {.id = "order", .status = std::move(status), .job = 2, .pickedAt = ServiceNow()};
    }

    /// Waits for the next board, or for the news that there is none.
    void Poll()
    {
        // Noted before waiting, so an answer given before this call does not count even if it
        // arrives during it. While the exchange is down no newer board can come, so the wait is
        // for readiness to be lost, and it ends at once if that has already happened.
        const int64_t last = board.serverNow;
        Await([&] {
            return exchangeUp ? Business().Board().serverNow > last : !Business().WorkReady();
        });
    }

    /// Leaves a poll of the board without an answer.
    void StallAPoll()
    {
        // The count is taken before the wait, so the request that ends it was sent after the stall
        // began. The backend stays stalled on return, and the caller has to release it.
        const auto polls = [&] { return backend.Requests("GET /internal/work/").size(); };
        backend.stalled = true;
        Await([&, before = polls()] { return polls() > before; });
    }

    // Moves at most 0.12 a frame, about 7.2 a second at 60 frames, because a delivery counts only
    // when walked and Place would jump. The way must be clear: the loop ends on arrival and has no
    // time limit. Height is ignored in both the distance and the step.
    void WalkTo(Vec3 goal)
    {
        while (FlatDistance(player->Position(), goal) > 0.2f) {
            player->characterController->Move(
                ClampLength((goal - player->Position()).Flat(), 0.12f));
            Step();
        }
    }

    // Looked up on each call instead of being kept, so it can be used again after Leave and Host.
    NetworkBusiness& Business() const { return Own<NetworkBusiness>(); }
    int64_t Balance() const { return Own<NetworkWallet>().BalanceKopeks(); }

    WorkBoard board;
    std::vector<std::string> actions;
    // How many of the next saves are answered with a 503.
    int failingSaves = 0;
    // Governs only the reading of the board. Actions and saves are still answered while it is
    // false.
    bool exchangeUp = true;
};

TEST_F(WorkExchangeTest, AClaimIsPaidOnceThoughItsSaveFailsAndTheRequestIsRepeated)
{
    board.credits = {{.id = "wage", .kind = "pay", .amount = 40'000}};
    Poll();
    // Two saves fail while the claim is requested eight times, a second apart. The wage of 40,000
    // on top of 100,000 must give 140,000, not 180,000 or more.
    failingSaves = 2;
    for (int second = 0; second < 8; ++second) {
        Business().RequestWork("claim");
        RunFor(1);
    }

    EXPECT_EQ(Balance(), 140'000);
    EXPECT_EQ(Saved().balance, 140'000);
    EXPECT_EQ(Saved().living.jobs, 1);
    // A set, because a repeated save should carry the same id: however many attempts were sent,
    // one id shows that they were retries of one claim.
    std::set<std::string> claimingSaves;
    for (const StandInBackend::Request& save : backend.Requests("PUT")) {
        if (save.body["work"]["action"].AsString() == "claim")
            claimingSaves.insert(save.body["saveId"].AsString());
    }
    EXPECT_EQ(claimingSaves.size(), 1u);
    EXPECT_FALSE(Business().PendingWork());
}

TEST_F(WorkExchangeTest, APostIsSavedWithItsPaymentEvenWhenThePlayerLeavesAtOnce)
{
    Poll();
    Business().RequestWork("post", "", 0, 20'000);
    // The balance drops in memory first, and leaving right then puts the save to the test: the
    // last PUT must hold both the lowered balance and the order it paid for. Posting takes 50,000
    // here, while the order itself names 20,000.
    Await([&] { return Balance() == 50'000; });
    Leave();

    const Json save = backend.Requests("PUT").back().body;
    EXPECT_EQ(save["balance"].AsInteger(), 50'000);
    EXPECT_EQ(save["work"]["amount"].AsInteger(), 20'000);
}

TEST_F(WorkExchangeTest, APostIsNotSavedAgainWithAChangeThatFollows)
{
    Poll();
    Business().RequestWork("post", "", 0, 20'000);
    Await([&] { return Balance() == 50'000; });
    // With the backend stalled, the save with the post has been sent but not answered when the
    // credit changes the balance again. The connection is then cancelled, so leaving must write a
    // second save, and the post may not travel in it too.
    backend.stalled = true;
    Await([&] { return !backend.Requests("PUT").empty(); });
    Own<NetworkWallet>().CreditOnServer(1);
    screen->CancelAccountConnection();
    backend.stalled = false;
    Leave();

    const auto saves = backend.Requests("PUT");
    ASSERT_EQ(saves.size(), 2u);
    EXPECT_EQ(saves[0].body["work"]["action"].AsString(), "post");
    EXPECT_EQ(saves[1].body["work"]["action"].AsString(), "");
}

TEST_F(WorkExchangeTest, ARoutinePollCostsNoPressAndLeavesTheNewsOfAnOutage)
{
    auto& hud = Own<CompactCityHud>();
    Poll();
    Place(NetworkBusiness::Shop);
    // The poll hangs from here until the stall is lifted below, so both presses in between are
    // made while a request is open. The till must answer within 0.2 seconds.
    StallAPoll();
    Business().Request(BusinessAction::Collect);
    RunFor(0.2);
    EXPECT_EQ(Business().Notice(), "Касса пока пуста. Привезите товар и дождитесь продаж.");

    hud.OpenContractBriefing(WorkRoutes::Courier);
    auto& accept = hud.WorkView()->Find("Принять контракт")->Require<UiButton>();
    EXPECT_TRUE(accept.interactable);
    accept.Click();
    RunFor(0.2);
    // The exchange goes down before the stall ends, so the next board fails. The accepted press
    // still gets its 200, since actions do not depend on `exchangeUp`, and the news of the outage
    // must be what remains on show.
    exchangeUp = false;
    backend.stalled = false;
    Poll();
    EXPECT_EQ(actions, std::vector<std::string>{"npc"});
    EXPECT_TRUE(Business().WorkNotice().starts_with("Биржа временно недоступна."));
}

TEST_F(WorkExchangeTest, NothingIsClaimedFromAStaleBoard)
{
    board.credits = {{.id = "wage", .kind = "pay", .amount = 40'000}};
    Poll();
    // The first poll has brought a board with a wage on it and the second fails. The old credits
    // may not be paid out on the strength of the earlier answer, so the balance stays at 100,000.
    exchangeUp = false;
    Poll();
    Business().RequestWork("claim");
    RunFor(0.5);
    EXPECT_EQ(Business().WorkNotice(), "Дождитесь загрузки биржи.");
    EXPECT_EQ(Balance(), 100'000);
}

TEST_F(WorkExchangeTest, ADeliveryMustBeWalkedAndARepairTakesEightSeconds)
{
    board.active = Contract("accepted");
    Poll();
    Place(NetworkBusiness::Warehouse);
    Await([&] { return Business().ActiveWork()->IsPicked(); });
    Own<QuestJournal>().Track();
    EXPECT_TRUE(Own<QuestJournal>().IsTrackingWork());

    // Place jumps to the shop, so even 30 seconds there, far more than the eight needed, complete
    // nothing. The player then goes back to the goods and covers the same way on foot.
    Place(NetworkBusiness::Shop);
    RunFor(30);
    EXPECT_TRUE(Business().WorkNotice().starts_with("Пройдите маршрут."));

    Place(NetworkBusiness::Warehouse);
    WalkTo(NetworkBusiness::Shop);
    // Brackets the eight seconds: after 6.5 the pickup is still the only action, and the contract
    // has to be over within 3 more, that is by 9.5.
    RunFor(6.5);
    EXPECT_EQ(actions, std::vector<std::string>{"pickup"});
    Await([&] { return !Business().ContractActive(); }, 3);
    EXPECT_EQ(actions.back(), "complete");
    RunFor(0.6);
    EXPECT_FALSE(Own<QuestJournal>().Tracked());
}

TEST_F(WorkExchangeTest, TheCardSaysWhyWaitingAtTheGoalCannotWork)
{
    const auto card = Own<CompactCityHud>().Object().Find("ContractCompass");
    const UiText& line = card->Find("ContractAction")->Require<UiText>();
    // Waits up to 6 seconds for the text, which leaves time for a routine poll, as some board
    // edits below are not followed by Poll.
    const auto says = [&](std::string_view text) {
        return RunUntil([&] { return line.text.starts_with(text); }, 6);
    };
    StreamTheRoom(*player);
    Own<CompactCityHud>().Close();
    board.active = Contract("picked");
    board.active.expires = ServiceNow() + 900;
    Poll();
    // Measured before a warning is shown, and compared again at the end, when the player stands 20
    // away from the goal.
    const float usualHeight = card->Require<UiRect>().size.y;

    Place(NetworkBusiness::Shop);
    ASSERT_TRUE(says("Пройдите маршрут.")) << line.text;
    // The warning must fit its own frame, and the frame's corners must lie inside the card, so a
    // long line is neither cut off nor spills over the edge.
    EXPECT_LE(line.PreferredHeight(), line.Frame().Extent().y);
    for (const Vec2 corner : line.Frame().ScreenCorners())
        EXPECT_TRUE(card->Require<UiRect>().Contains(corner));

    Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
    EXPECT_TRUE(says("Завершите другие задания и снимите розыск."));
    board.active.job = WorkRoutes::Raid;
    Place(WorkRoutes::Destination(WorkRoutes::Raid));
    EXPECT_TRUE(says("Нужна роль бандита; завершите другие задания."));
    Place(NetworkBusiness::Shop + Vec3::Forward * 20);
    EXPECT_EQ(card->Require<UiRect>().size.y, usualHeight);
}

TEST_F(WorkExchangeTest, TheArrowKeepsPointingAheadOfWhoWalksBesideTheLine)
{
    const WorkNavigation& route = Objects::FindOnly<WorkNavigation>();
    board.active = Contract("picked");
    board.active.expires = ServiceNow() + 900;
    Poll();
    // Two lines beside the route, each walked for 60 frames of 0.12, or 7.2 in all. The target is
    // checked in each frame, since a single one behind the player would make the arrow flip.
    for (const float x : {-6.6f, -5.8f}) {
        Place({x, 0.12, -340});
        RunFor(1);
        for (int frame = 0; frame < 60; ++frame) {
            player->characterController->Move(Vec3::Forward * 0.12f);
            Step();
            ASSERT_TRUE(route.HasRoute());
            ASSERT_GT(route.DirectionTarget().z, player->Position().z) << x << ", frame " << frame;
        }
    }

    // Losing the exchange must remove the route and getting it back must restore it, here from the
    // middle of the road. The Step after Poll lets the navigation see the new state.
    Place({-1, 0.12, -330});
    for (const bool up : {false, true}) {
        exchangeUp = up;
        Poll();
        Step();
        EXPECT_EQ(route.HasRoute(), up) << "in the middle of the road";
    }

    // The player is lifted by 0.9 and left to fall. The target has to stay exactly the same
    // throughout, so height may play no part in choosing it.
    const Vec3 ahead = route.DirectionTarget();
    player->characterController->Move(Vec3::Up * 0.9f);
    for (int frame = 0; frame < 60; ++frame) {
        Step();
        ASSERT_EQ(route.DirectionTarget(), ahead) << "at " << player->Position().y;
    }
}

TEST_F(WorkExchangeTest, AContractIsTrackedOnceWhenItAppearsUnlessSomethingElseIs)
{
    // The contract is on the board before the session starts, so the game finds it on signing in.
    // Tracking it must not close the graphics page the player has opened.
    board.active = Contract("accepted");
    Leave();
    Host();
    auto& hud = Own<CompactCityHud>();
    hud.OpenGraphics();
    Await([&] { return Business().ContractActive(); });
    Step();
    EXPECT_TRUE(hud.WorkRouteTracked());
    EXPECT_TRUE(hud.GraphicsOpen());

    // The player drops the target while the contract keeps its id. The next poll brings the same
    // contract and must not track it again; only the new id further down does.
    hud.Journal()->TrackTarget(nullptr);
    Poll();
    EXPECT_FALSE(hud.WorkRouteTracked());

    board.active.id = "accepted on the board";
    Poll();
    Step();
    EXPECT_TRUE(hud.WorkRouteTracked());
    hud.Navigation()->ClearWaypoint();
    EXPECT_TRUE(hud.WorkRouteTracked()) << "The contract still needs it";
    // Now something else is tracked, so a contract with yet another id may not take its place.
    // Clearing the waypoint then drops that target, unlike the contract's own a few lines above.
    hud.Journal()->TrackTarget(player->Object());
    board.active.id = "another";
    Poll();
    Step();
    EXPECT_FALSE(hud.WorkRouteTracked());
    hud.Navigation()->ClearWaypoint();
    EXPECT_FALSE(hud.Journal()->Tracked());
}

TEST_F(WorkExchangeTest, WhoeverIsAtHomeIsSentOutsideBeforeTakingAContract)
{
    backend.character.ownedHome = 1;
    Leave();
    Host();
    Poll();
    Place(NetworkHousing::Entrance);
    Own<NetworkHousing>().RequestEnter();
    Await([&] { return Own<NetworkHousing>().Inside(); });

    auto& hud = Own<CompactCityHud>();
    hud.OpenContractBriefing(WorkRoutes::Courier);
    EXPECT_FALSE(hud.WorkView()->Find("Принять контракт")->Require<UiButton>().interactable);
    // Asks for the contract without the button, so the refusal has to come from the business
    // itself, and nothing may reach the service.
    Business().RequestWork("npc", "", WorkRoutes::Courier);
    RunFor(0.5);
    EXPECT_EQ(Business().WorkNotice(), "Контракт можно принять, только выйдя на улицу.");
    EXPECT_TRUE(actions.empty());
}

TEST_F(WorkExchangeTest, NothingElseBeginsUntilTheExchangeHasSaidWhetherThereIsAContract)
{
    backend.character.ownedHome = 1;
    Leave();
    Host();
    // These references are taken after Leave and Host, as they belong to the new session's player.
    NetworkHousing& home = Own<NetworkHousing>();
    NetworkLifestyle& life = Own<NetworkLifestyle>();
    NetworkCourierJob& courier = Own<NetworkCourierJob>();
    const CourierPoint& terminal = *courier.Route()->terminal;
    // Each entry pairs the place an activity starts from with an attempt to start it. The courier
    // comes last because the clean-up at the end of the loop leaves a venue and a home but does
    // not end a courier job.
    const struct {
        Vec3 place;
        std::function<bool()> begins;
    } others[] = {{life.catalog->venues[0].entrance,
                   [&] { return life.ApplyOnServer(LifestyleAction::Enter, 0); }},
                  {NetworkHousing::Entrance,
                   [&] {
                       home.RequestEnter();
                       RunFor(0.8);
                       return home.Inside();
                   }},
                  {terminal.Position() + terminal.Object().Forward(),
                   [&] { return courier.TryStartOnServer(terminal); }}};
    for (const auto& [place, begins] : others) {
        Poll();
        Place(place);
        backend.stalled = true;
        Business().RequestWork("npc", "", WorkRoutes::Courier);
        RunFor(0.1);
        EXPECT_FALSE(begins()) << place.z;
        backend.stalled = false;
        Await([&] { return !Business().WorkBusy(); });
        EXPECT_TRUE(begins()) << place.z;

        life.ApplyOnServer(LifestyleAction::Exit, -1);
        home.RequestExit();
        RunFor(0.8);
    }
}

TEST_F(WorkExchangeTest, OnlyAnOpenOrderOfAnotherPlayerIsAcceptedAndWithItsOwnJob)
{
    // Only the last offer qualifies: the others are the player's own, already taken, or a raid,
    // which needs the bandit role this player has not chosen. "unlisted" is on no board at all.
    board.offers = {{.id = "own", .employer = board.actor, .status = "open"},
                    {.id = "taken", .employer = "other", .status = "accepted"},
                    {.id = "raid", .employer = "other", .status = "open", .job = WorkRoutes::Raid},
                    {.id = "open", .employer = "other", .status = "open"}};
    for (const char* id : {"own", "taken", "raid", "unlisted", "open"}) {
        Poll();
        // Technician is passed on purpose although the order has another job. The request that is
        // sent must carry the order's own, Courier.
        Business().RequestWork("accept", id, WorkRoutes::Technician);
        RunFor(0.7);
    }

    ASSERT_EQ(actions, std::vector<std::string>{"accept"});
    const Json sent = backend.Requests("/internal/work/action").back().body;
    EXPECT_EQ(sent["order"].AsString(), "open");
    EXPECT_EQ(sent["job"].AsInteger(), WorkRoutes::Courier);
}

TEST_F(WorkExchangeTest, ARaidMakesItsBanditWantedOnceForWhatIsLeftOfThreeMinutes)
{
    NetworkCityRole& role = Own<NetworkCityRole>();
    ASSERT_TRUE(role.SelectOnServer(CityRole::Bandit));
    // Picked up 160 seconds ago, so 180 - 160 leaves at most 20, and the check allows 12 to 20.
    // Measured against the local clock, the pickup would seem to lie 440 seconds ahead.
    board.active = {
        .id = "raid", .status = "picked", .job = WorkRoutes::Raid, .pickedAt = ServiceNow() - 160};
    Poll();
    Step();
    EXPECT_NEAR(role.WantedSeconds(), 16, 4);
    EXPECT_TRUE(Business().WorkAvailable(WorkRoutes::Raid));
    EXPECT_FALSE(Business().WorkAvailable(WorkRoutes::Courier));

    // Longer than the 20 seconds that could be left. The raid is still on the board as picked, and
    // later polls must not start the term again.
    RunFor(22);
    EXPECT_EQ(role.WantedSeconds(), 0);
}

TEST_F(WorkExchangeTest, WhoeverPicksUpTheGoodsOfARaidThatWasOpenedAgainIsWantedToo)
{
    for (const char* bandit : {"first", "second"}) {
        Leave();
        // A new character with a clean record takes over the same contract id. That the first
        // bandit was already made wanted for "reopened" must not spare the second.
        backend.character.characterId = Guid::New().ToString();
        backend.character.justice = {};
        Host();
        board.active = {.id = "reopened",
                        .status = "picked",
                        .job = WorkRoutes::Raid,
                        .pickedAt = ServiceNow()};
        Poll();
        Step();
        EXPECT_GT(Own<NetworkCityRole>().WantedSeconds(), 170) << bandit;
    }
}

TEST_F(WorkExchangeTest, ARaidIsAtonedForInCustodyHoweverOftenItsBanditSignsIn)
{
    board.active = {.id = Guid::New().ToString(),
                    .status = "picked",
                    .job = WorkRoutes::Raid,
                    .pickedAt = ServiceNow()};
    Poll();
    Step();
    ASSERT_TRUE(Own<NetworkCityRole>().ArrestOnServer());
    ASSERT_TRUE(Own<NetworkCityRole>().RequestDefenseOnServer());
    // The first return finds the player still in custody and waits for release, up to 130 seconds;
    // the second finds them free. Neither may make the player wanted again for the raid that is
    // still on the board.
    for (const bool detained : {true, false}) {
        Leave();
        Host();
        Poll();
        EXPECT_EQ(Own<NetworkCityRole>().Detained(), detained);
        Await([&] { return !Own<NetworkCityRole>().Detained(); }, 130);
        RunFor(1);
        EXPECT_EQ(Own<NetworkCityRole>().WantedSeconds(), 0);
    }
    // Proves that the zeros above come from custody: fewer than 180 seconds have passed since the
    // pickup, so the wanted term would not yet have run out by itself.
    EXPECT_LT(ServiceNow() - board.active.pickedAt, 180);
}

} // namespace
} // namespace Zolvan
