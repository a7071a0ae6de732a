#include "engine/core/Application.h"
#include "engine/core/RecordJson.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/session/persistence/SaveSnapshot.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "support/game/GameTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

/// A sound stored character, with the keys of `change` in place of its own.
std::optional<CharacterSnapshot> Stored(std::string_view change)
{
    Json state = Json::Object({{"stateSchema", 10}, {"items", Json::Array()}});
    // The doubled braces print as single ones, so "balance":-1 becomes {"balance":-1} and an empty
    // change an empty object.
    const Json changes = Json::Parse(fmt::format("{{{}}}", change)).value();
    // Replaces top-level keys whole: a change to "profile" drops the entire earlier record, not
    // just the fields it names.
    for (const auto& [key, value] : changes.AsObject())
        state.Set(key, value);
    return RecordJson::FromJson<CharacterSnapshot>(state);
}

TEST(CharacterSnapshot, AcceptsTheEndsOfEveryRange)
{
    // Each value here is the last one allowed, and many have a neighbour in the next test: 4095
    // claims pass and 4096 fail, slot 11 passes and 12 fails.
    for (const char* change :
         {"", R"("balance":9000000000000000)", R"("ownedOutfits":1,"equippedOutfit":1)",
          R"("profile":{"name":""})", R"("ownedHome":3,"personalClaims":4095,"boxingXp":1000)",
          R"("items":[{"slot":11,"itemId":1,"quantity":5},{"slot":0,"itemId":10,"quantity":1}])",
          R"("cyberware":{"legs":3,"arms":3,"dermis":1,"activeMask":3})"})
        EXPECT_TRUE(Stored(change).value().Valid()) << change;
}

TEST(CharacterSnapshot, RefusesWhatNoGameCouldHaveSaved)
{
    // Some entries are wrong only in combination: an outfit worn but not owned, an active implant
    // that is not fitted, two items that leave out their slot and so share one, or item 3 held
    // twice.
    for (const char* change : {
             R"("stateSchema":9)",
             R"("balance":-1)",
             R"("balance":9000000000000001)",
             R"("version":-1)",
             R"("items":null)",
             R"("items":[null])",
             R"("items":[{"slot":12,"itemId":1,"quantity":1}])",
             R"("items":[{"itemId":1,"quantity":6}])",
             R"("items":[{"itemId":2,"quantity":1}])",
             R"("items":[{"itemId":3,"quantity":2}])",
             R"("items":[{"itemId":1,"quantity":1},{"itemId":3,"quantity":1}])",
             R"("items":[{"itemId":3,"quantity":1},{"slot":1,"itemId":3,"quantity":1}])",
             R"("ownedOutfits":2)",
             R"("equippedOutfit":1)",
             R"("ownedHome":4)",
             R"("ownedCar":2)",
             R"("boxingXp":1001)",
             R"("eventRaceDay":-1)",
             R"("practiceAvailableAt":4102444801)",
             R"("personalClaims":4096)",
             R"("profile":{"name":"Ян"})",
             R"("cyberware":{"activeMask":1})",
             R"("cyberware":{"legs":3,"arms":3,"dermis":1,"activeMask":7})",
             R"("recovery":{"fractured":16})",
             R"("justice":{"charges":8})",
             R"("living":{"bank":-1})",
             R"("body":{"grams":1})",
             R"("business":{"owned":4})",
         })
        EXPECT_FALSE(Stored(change).value().Valid()) << change;
}

TEST(SaveSnapshot, LeavesOutWhatTheBackendOwnsAndWritesBlankRecords)
{
    // The text has to open with balance, although the stored record was built with stateSchema
    // first. The key order is part of the check.
    const std::string text = SaveSnapshot{"id", Stored("").value()}.ToJsonText();
    EXPECT_THAT(text, testing::StartsWith(
                          R"({"balance":0,"version":0,"saveId":"id","items":[],"ownedCar":0,)"));
    EXPECT_THAT(text, testing::HasSubstr(R"("profile":{"name":"","gender":0,)"));
    EXPECT_THAT(text, testing::HasSubstr(R"("work":{"action":"",)"));
}

class Saving : public GameTest {
protected:
    // A failed assertion returns from this helper alone; the test that called it runs on.
    void Earn(int64_t kopeks) { ASSERT_TRUE(Own<NetworkWallet>().CreditOnServer(kopeks)); }
    std::vector<StandInBackend::Request> Saves() const { return backend.Requests("PUT"); }

    bool Claimed() const
    {
        return network->Require<CharacterPersistence>().IsClaimed(backend.character.characterId);
    }

    // Answers PUT requests and lets others through to the backend's usual handling. It stays in
    // force until intercept is cleared or replaced.
    void AnswerSavesWith(StandInBackend::Reply reply)
    {
        backend.intercept = [reply](const StandInBackend::Request& request) {
            return request.method == "PUT" ? std::optional(reply) : std::nullopt;
        };
    }
    void FailSavesWith(int status) { AnswerSavesWith({status}); }
};

TEST_F(Saving, EveryPartComesBackAsItWasLoaded)
{
    // Stored builds a record without the character's id, so the id is put back after the
    // assignment.
    const std::string id = backend.character.characterId;
    backend.character = Stored(R"("balance":5,"ownedCar":1,"ownedOutfits":1,"equippedOutfit":1,
        "ownedHome":2,"enduranceXp":1,"strengthXp":2,"communicationXp":3,"reputationXp":4,
        "shootingXp":5,"shootingAvailableAt":6,"boxingXp":7,"boxingAvailableAt":8,
        "practiceAvailableAt":9,"personalClaims":10,"eventQuizDay":11,"eventRaceDay":12,
        "eventBoxingDay":13,"eventFootballDay":14,"items":[{"slot":3,"itemId":1,"quantity":2}],
        "business":{"owned":1},"body":{"grams":80000,"fitness":9},"living":{"bank":7,"jobs":2},
        "profile":{"name":"Алсу","gender":1,"endurance":3,"strength":3},
        "cyberware":{"arms":2,"activeMask":2})")
                            .value();
    backend.character.characterId = id;
    // Copied before hosting, because the save made below writes to the backend's character.
    CharacterSnapshot expected = backend.character;
    Host();
    RunFor(1);
    EXPECT_THAT(Saves(), testing::IsEmpty()) << "Spawning changes nothing";

    // Loading alone causes no save, so one kopek is earned to bring the whole record back: balance
    // 5 + 1 and version 0 + 1.
    Earn(1);
    expected.balance = 6;
    expected.version = 1;
    // Comparing the JSON text covers all the saved fields at once; the save id is blanked on both
    // sides because it differs from save to save.
    EXPECT_EQ((SaveSnapshot{"", Saved()}.ToJsonText()), (SaveSnapshot{"", expected}.ToJsonText()));
}

TEST_F(Saving, AClockPutBackMakesNoWaitLongerThanItsRule)
{
    const int64_t now = Clock::UnixSeconds();
    constexpr int64_t Day = 86'400;
    CharacterSnapshot& stored = backend.character;
    // Each wait is set to its longest lawful length from now, so any growth shows as a breach.
    stored.practiceAvailableAt = stored.boxingAvailableAt = stored.shootingAvailableAt = now + 60;
    stored.body = {.grams = 80'000, .mealAt = now + 60, .workoutAt = now + 60};
    stored.living.zooAvailableAt = now + 180;
    stored.eventQuizDay = CityEventCalendar::Day(now);
    stored.business = {.owned = 1, .stock = 10, .nextSaleAt = now + 60};
    stored.recovery = {.fractured = 1,
                       .injuryUntil = now + 3 * Day,
                       .legsUntil = now + 3 * Day,
                       .careAvailableAt = now + Day};
    Host();
    // The character is loaded first and the clock put back afterwards. Left alone, a wait of 60 s
    // would become ten days and 60 s.
    Clock::UseManualTime(Clock::Utc() - 10 * Day);
    RunFor(1.1);

    const CharacterSnapshot& saved = Saved();
    const std::pair<int64_t, int64_t> waits[] = {
        {saved.practiceAvailableAt, 60},     {saved.boxingAvailableAt, 60},
        {saved.shootingAvailableAt, 60},     {saved.body.mealAt, 60},
        {saved.body.workoutAt, 60},          {saved.living.zooAvailableAt, 180},
        {saved.business.nextSaleAt, 60},     {saved.recovery.injuryUntil, 3 * Day},
        {saved.recovery.legsUntil, 3 * Day}, {saved.recovery.careAvailableAt, Day}};
    for (const auto& [until, longest] : waits)
        EXPECT_LE(until - Clock::UnixSeconds(), longest) << until;
    // The quiz was paid on a day that now lies in the future, which must not count as paid today.
    EXPECT_FALSE(Own<NetworkProgression>().EventPaid(CityEventCalendar::Quiz));
}

TEST_F(Saving, ABurstMakesOneSaveAndAChangeInFlightAnother)
{
    Host();
    // Keeps the first save unanswered, so that the later change happens while it is in flight.
    backend.stalled = true;
    for (int i = 0; i < 10; ++i) {
        Earn(1);
        RunFor(0.1);
    }
    Await([&] { return !Saves().empty(); });
    Earn(100);
    RunFor(2);
    ASSERT_EQ(Saves().size(), 1u);
    // The save carries all ten kopeks, so it was held back until the burst was over rather than
    // sent at the first change.
    EXPECT_EQ(Saves()[0].body["balance"].AsInteger(), 10);

    backend.stalled = false;
    EXPECT_EQ(Saved().balance, 110);
    ASSERT_EQ(Saves().size(), 2u);
    // New contents get a new save id, unlike a retry, which repeats its body.
    EXPECT_NE(Saves()[0].body["saveId"], Saves()[1].body["saveId"]);
}

TEST_F(Saving, AnOutageIsOutlastedEvenAfterThePlayerHasLeft)
{
    Host();
    FailSavesWith(503);
    Earn(7);
    const double left = Clock::Unscaled();
    // Leaving sends the pending change at once, as the check on the first save's time shows.
    screen->CancelAccountConnection();
    frameSeconds = 0.05;
    // The waits add up to 1 + 2 + 4 = 7 s before the fourth attempt and 8 s for each one after it,
    // so the hundredth falls at 7 + 96 * 8 = 775 s and the run goes past it.
    RunFor(830);
    // The claim is kept for the absent player, since the backend still holds the older state.
    EXPECT_TRUE(Claimed());
    EXPECT_EQ(Logged("attempt=100"), 0);

    const auto saves = Saves();
    EXPECT_GT(saves.size(), 100u);
    EXPECT_NEAR(saves[0].at, left, 0.2);
    for (size_t i = 1; i < saves.size(); ++i) {
        // Gaps double from 1 s and stay at 8: the shift gives 1, 2 and 4 for the first three.
        EXPECT_NEAR(saves[i].at - saves[i - 1].at, i < 4 ? 1 << (i - 1) : 8, 0.4) << i;
        // A retry repeats the same body, save id included.
        EXPECT_EQ(saves[i].body, saves[0].body);
    }
    backend.intercept = {};
    EXPECT_EQ(Saved().balance, 7);
    EXPECT_FALSE(Claimed());
}

TEST_F(Saving, ChangesThatNeverPauseAreStillSavedEveryTwoSeconds)
{
    Host();
    double last = Clock::Unscaled();
    // A change every 0.25 s for 7.5 s leaves no quiet moment, so these three saves come from the
    // upper limit on waiting and not from a pause.
    for (int i = 0; i < 30; ++i) {
        Earn(1);
        RunFor(0.25);
    }
    const auto saves = Saves();
    EXPECT_EQ(saves.size(), 3u);
    // The exchange yields the previous save's time while storing this one; the first gap is
    // counted from the start.
    for (const StandInBackend::Request& save : saves)
        EXPECT_LT(save.at - std::exchange(last, save.at), 2.3);
}

TEST_F(Saving, ARefusedSaveDropsThePlayerWhoReturnsAsStored)
{
    for (const int status : {400, 409}) {
        Host();
        FailSavesWith(status);
        const size_t before = Saves().size();
        Earn(1);
        Await([&] { return !player; });
        // Long enough for several retries, had there been any; the count must stay one above what
        // it was.
        RunFor(20);
        EXPECT_EQ(Saves().size(), before + 1);
        EXPECT_EQ(Logged(fmt::format("ZOLVAN_SAVE_PENDING status={} attempt=100; snapshot retained "
                                     "in memory.",
                                     status)),
                  1);
        ASSERT_FALSE(Claimed());
    }
    const std::string& id = backend.character.characterId;
    // Counts cover the whole test, so 2 is one for each status.
    EXPECT_EQ(Logged("/internal/characters/" + id + "/state: not today."), 2);
    EXPECT_EQ(Logged("ZOLVAN_SAVE_ABANDONED character=" + id), 2);
    Host();
    // The refused kopek is gone: the player comes back with what the backend holds.
    EXPECT_EQ(Own<NetworkWallet>().BalanceKopeks(), 0);
}

TEST_F(Saving, WhatAProxyAnswersWhileTheServiceIsAwayEndsNoSave)
{
    const Json page = "<html>Not the service</html>";
    // The status alone does not decide. A 200 without the service's own reply confirms nothing,
    // and a 409 with a web page or a generic error body refuses nothing, so all of these lead to a
    // retry.
    const StandInBackend::Reply answers[] = {
        {200, page}, {200},
        {302, page}, {400, page},
        {401, page}, {403, page},
        {404, page}, {404},
        {409, page}, {409, Json::Object({{"status", 409}, {"error", "Conflict"}})},
        {413, page}};
    Host();
    int64_t earned = 0;
    for (const StandInBackend::Reply& answer : answers) {
        AnswerSavesWith(answer);
        const size_t before = Saves().size();
        Earn(1);
        // The second request with the answer unchanged proves the retry; the player must still be
        // in the game.
        Await([&] { return Saves().size() == before + 2; });
        ASSERT_TRUE(player) << answer.status;
        backend.intercept = {};
        // The balance grows by one per answer, so no round has lost its kopek.
        EXPECT_EQ(Saved().balance, ++earned) << answer.status;
    }
}

TEST_F(Saving, ARefusalAfterThePlayerHasLeftReleasesTheCharacterToo)
{
    Host();
    FailSavesWith(409);
    Earn(1);
    Leave();
    EXPECT_FALSE(Claimed());
    EXPECT_EQ(Logged("ZOLVAN_SAVE_ABANDONED"), 1);
}

TEST_F(Saving, ARefusedCredentialDropsThePlayerButNotTheSave)
{
    int64_t earned = 0;
    for (const int status : {401, 403}) {
        Host();
        FailSavesWith(status);
        Earn(1);
        Await([&] { return !player; });
        // Time for retries, through which the claim has to hold although the player is gone.
        RunFor(3);
        EXPECT_TRUE(Claimed());
        backend.intercept = {};
        // The rounds share one character: the first ends at 1 and the second starts from there and
        // ends at 2.
        EXPECT_EQ(Saved().balance, ++earned);
        EXPECT_FALSE(Claimed());
    }
}

TEST_F(Saving, AQuitWaitsForTheLastSave)
{
    Host();
    backend.stalled = true;
    Earn(3);
    Await([&] { return !Saves().empty(); });
    // Earned after the first save left with 3, so quitting has to wait for that save and for
    // another with 7.
    Earn(4);
    Application::Quit();
    EXPECT_FALSE(Application::ShouldQuit());
    backend.stalled = false;
    // A service that is stopped as well waits no longer than this for the next save.
    Await(Application::ShouldQuit, 0.4);
    EXPECT_EQ(backend.character.balance, 7);
    EXPECT_EQ(Logged("ZOLVAN_SHUTDOWN_UNSAVED"), 0);
}

TEST_F(Saving, AQuitWaitsForNoRetryAndFailsWhenItsLastSaveIsRefused)
{
    Host();
    FailSavesWith(503);
    Earn(3);
    screen->CancelAccountConnection();
    // The fourth request comes about 7 s in, and the next retry would be 8 s later.
    Await([&] { return Saves().size() == 4; });
    RunFor(0.5);
    FailSavesWith(409);
    Application::Quit();
    // Ending within a second shows that quitting cuts the retry's wait short; the refusal of that
    // last save gives the failing exit status.
    Await(Application::ShouldQuit, 1);
    EXPECT_EQ(Application::ExitStatus(), 1);
}

TEST_F(Saving, AQuitGivesUpAfterAMinute)
{
    Host();
    FailSavesWith(500);
    Earn(3);
    Application::Quit();
    frameSeconds = 0.05;
    // False means the time ran out: after 59 s the game still holds on, and the next wait allows
    // up to 61.
    EXPECT_FALSE(RunUntil(Application::ShouldQuit, 59));
    Await(Application::ShouldQuit, 2);
    EXPECT_EQ(Logged("ZOLVAN_SHUTDOWN_UNSAVED"), 1);
    EXPECT_EQ(Application::ExitStatus(), 1);
}

} // namespace
} // namespace Zolvan
