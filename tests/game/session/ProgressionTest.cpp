#include "content/kit/Kit.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/WalkCounter.h"
#include "support/game/GameTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::StartsWith;

TEST(Levels, BeginAtTheirThresholds)
{
    using Row = std::pair<int, int>;
    for (const auto& [xp, level] :
         {Row{-5, 1}, {24, 1}, {25, 2}, {2024, 9}, {2025, 10}, {5000, 10}})
        EXPECT_EQ(NetworkProgression::Level(xp), level) << xp;
    for (const auto& [xp, level] : {Row{0, 0}, {1, 1}, {99, 1}, {100, 2}, {899, 9}, {1000, 10}})
        EXPECT_EQ(NetworkProgression::BoxingRank(xp), level) << xp;
    for (const auto& [score, level] : {Row{29, 1}, {30, 2}, {10829, 19}, {11600, 20}})
        EXPECT_EQ(PersonalProgress::Level(score), level) << score;
    EXPECT_EQ(PersonalProgress::RankName(19), "Мастер");
}

TEST(PersonalProgress, SuggestsWhatIsReadyAndThenWhatIsNearest)
{
    EXPECT_EQ(PersonalProgress::Suggest(0, {}), 0);
    EXPECT_EQ(PersonalProgress::Suggest(0b01, {.endurance = 225}), 1);
    EXPECT_EQ(PersonalProgress::Suggest(0b11, {.endurance = 225}), 2);
    EXPECT_EQ(PersonalProgress::Suggest(0b11, {.endurance = 225, .jobs = 2}), 3);
    EXPECT_EQ(PersonalProgress::Suggest(PersonalProgress::AllClaims, {}), -1);
}

TEST(WalkCounter, CountsOnlyWhatCouldHaveBeenWalked)
{
    WalkCounter walk({}, 0);
    EXPECT_EQ(walk.Sample({5, 0, 0}, 1, true), 0);
    EXPECT_EQ(walk.Sample({12, 0, 0}, 2, true), 0) << "Too fast";
    EXPECT_EQ(walk.Sample({17, 2, 0}, 3, true), 0) << "Too steep";
    EXPECT_EQ(walk.Sample({22, 2, 0}, 4, false), 0);
    EXPECT_EQ(walk.Sample({27, 2, 0}, 7, true), 0) << "Too long ago";
    EXPECT_EQ(walk.Sample({32, 2, 0}, 8, true), 1);
}

class Progression : public GameTest {
protected:
    NetworkProgression& Growth() const { return Own<NetworkProgression>(); }
    int64_t Cash() const { return Own<NetworkWallet>().BalanceKopeks(); }

    void GoToClinic()
    {
        Kit::AddSolid(SceneObject::Create("Clinic"), "Floor",
                      NetworkProgression::CyberClinic + Vec3::Down, {20, 2, 20});
        Place(NetworkProgression::CyberClinic + Vec3::Right);
    }

    void EnterGym()
    {
        NetworkLifestyle& lifestyle = Own<NetworkLifestyle>();
        lifestyle.catalog = std::make_shared<CityVenueCatalog>(CityVenueCatalog{{gym}});
        Place(gym.entrance);
        ASSERT_TRUE(lifestyle.ApplyOnServer(LifestyleAction::Enter, 0));
        frameSeconds = 0.05;
    }

    void HoldEventClock(int daysAfterWednesday)
    {
        Growth().DevelopmentEventClock(static_cast<int64_t>(StartUtc) +
                                       daysAfterWednesday * 86'400);
    }

    const CityVenue gym{
        .kind = VenueKind::Gym, .entrance = {25, 0.12, 20}, .interior = {25, 0, 20}};
};

TEST_F(Progression, APracticePaysOnlyWhenStoodThroughAndAlwaysCoolsDown)
{
    Host();
    Place({0, 0, -3});
    ASSERT_TRUE(Growth().TryPracticeOnServer());
    Place({0.7, 0, -3});
    EXPECT_FALSE(Growth().Training() || Growth().TryPracticeOnServer());

    frameSeconds = 0.1;
    RunFor(58);
    EXPECT_FALSE(Growth().TryPracticeOnServer());
    // The owner's clock may be ahead, so that they ask a moment too early.
    while (Growth().Skills().practiceAvailableAt - Clock::Utc() > 0.24)
        RunFor(0.1);
    EXPECT_FALSE(Growth().TryBoxingOnServer()) << "There is no gym here";
    Growth().RequestPractice();
    RunFor(11.5);
    EXPECT_TRUE(Growth().Training());
    RunFor(1);
    EXPECT_EQ(Saved().enduranceXp, 5);
    EXPECT_EQ(Saved().strengthXp, 10);
}

TEST_F(Progression, TheGymTeachesAtItsBagAndItsLane)
{
    backend.character.boxingXp = 990;
    backend.character.shootingXp = 875;
    Host();
    EnterGym();

    Place(NetworkProgression::BoxingSpot(gym) + Vec3::Right * 1.4f);
    EXPECT_FALSE(Growth().TryBoxingOnServer());
    Place(NetworkProgression::BoxingSpot(gym));
    ASSERT_TRUE(Growth().TryBoxingOnServer());
    EXPECT_FALSE(Growth().TryPracticeOnServer());
    RunFor(20.5);
    EXPECT_EQ(Saved().boxingXp, 1000);
    EXPECT_EQ(Saved().body.grams, 74'970);

    Place(NetworkProgression::ShootingSpot(gym));
    ASSERT_TRUE(Growth().TryShootingOnServer());
    RunFor(20.5);
    EXPECT_EQ(Own<NetworkLifestyle>().Notice(),
              "Стрельба: +25 XP · уровень 10. Перезарядка быстрее на 20%.");
}

TEST_F(Progression, AnImplantIsPaidOnceAndWorksAtHalfWhileItHeals)
{
    backend.character.balance = 100'000;
    Host();
    EXPECT_FALSE(Growth().TryImplantOnServer(0, true, 0, 0));
    EXPECT_EQ(Growth().CyberNotice(), "Подойдите к терминалу мастерской имплантов.");

    GoToClinic();
    EXPECT_FALSE(Growth().TryImplantOnServer(1, true, 0, 0));
    EXPECT_EQ(Growth().CyberNotice(), "Недостаточно игровой валюты.");
    EXPECT_TRUE(Growth().TryImplantOnServer(0, true, 0, 0));
    EXPECT_FALSE(Growth().TryImplantOnServer(0, true, 0, 0));
    EXPECT_THAT(Growth().CyberNotice(), StartsWith("Сборка уже изменилась."));
    EXPECT_FALSE(Growth().TryImplantOnServer(0, true, 1, 1));
    EXPECT_THAT(Growth().CyberNotice(), StartsWith("Дождитесь приживления"));

    EXPECT_FLOAT_EQ(Growth().WalkMultiplier(), 1.04f);
    EXPECT_EQ(Saved().balance, 20'000);
    EXPECT_EQ(Saved().cyberware, (CyberwareState{.legs = 1, .activeMask = 1}));

    Place(NetworkProgression::CyberClinic + Vec3::Right * 5);
    EXPECT_FALSE(Growth().TryRecoveryCareOnServer());
    Place(NetworkProgression::CyberClinic + Vec3::Right);
    EXPECT_TRUE(Growth().TryRecoveryCareOnServer());
}

TEST_F(Progression, ImplantsShareTheirPower)
{
    backend.character.cyberware = {.legs = 3, .arms = 3, .dermis = 1, .activeMask = 0b011};
    Host();
    GoToClinic();
    EXPECT_FALSE(Growth().TryImplantOnServer(2, false, 1, 0b011));
    EXPECT_TRUE(Growth().TryImplantOnServer(0, false, 3, 0b011));
    EXPECT_TRUE(Growth().TryImplantOnServer(2, false, 1, 0b010));
    EXPECT_FLOAT_EQ(Growth().DamageTakenMultiplier(), 0.95f);
}

TEST_F(Progression, AQuizPaysForItsRightAnswersOnceADay)
{
    Host();
    EXPECT_FALSE(Growth().TryStartEventOnServer(CityEventCalendar::Race));
    EXPECT_EQ(Growth().EventNotice(), "Событие начнётся 17.07 в 00:00 МСК.");

    ASSERT_TRUE(Growth().TryStartEventOnServer(CityEventCalendar::Quiz));
    const CityEventRun run = Growth().EventRun();
    for (int step = 0; step < 4; ++step) {
        const int right = CityQuiz::Question(run.day, step).correct;
        EXPECT_TRUE(
            Growth().AnswerQuizOnServer(run.serial, step, step < 3 ? right : (right + 1) % 3));
        EXPECT_FALSE(Growth().AnswerQuizOnServer(run.serial, step, right)) << "A repeated tap";
    }
    Growth().DevelopmentEventClock(Growth().EventNow() + 20);
    RunFor(0.3);
    EXPECT_THAT(Growth().EventNotice(), StartsWith("Квиз 407: верно 3/5 · +300 игровых ₽."));
    EXPECT_EQ(Saved().balance, 30'000);
    EXPECT_EQ(Saved().eventQuizDay, run.day);
    EXPECT_FALSE(Growth().TryStartEventOnServer(CityEventCalendar::Quiz));
}

TEST_F(Progression, SaturdayBoxingPaysForThreeSessionsAtTheBag)
{
    Host();
    HoldEventClock(3);
    EXPECT_FALSE(Growth().TryStartEventOnServer(CityEventCalendar::Boxing));
    EnterGym();
    ASSERT_TRUE(Growth().TryStartEventOnServer(CityEventCalendar::Boxing));
    Place(NetworkProgression::BoxingSpot(gym));
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(Growth().EventRun().step, round);
        Await([&] { return Growth().TryBoxingOnServer(); }, 61);
        RunFor(20.5);
    }
    EXPECT_EQ(Saved().balance, 50'000);
    EXPECT_EQ(Saved().eventBoxingDay, Growth().EventDay());
}

TEST_F(Progression, SundayFootballPaysForThreeGoalsOnItsCourt)
{
    Host();
    HoldEventClock(4);
    EXPECT_FALSE(Growth().TryStartEventOnServer(CityEventCalendar::Football));
    SceneObject& field = SceneObject::Create("Court");
    field.SetPosition({0, 0, -300});
    Kit::AddSolid(field, "Ground", {0, -1, 0}, {100, 2, 100});
    field.Add<NetworkObject>();
    NetworkSportCourt& court = field.Add<NetworkSportCourt>();
    court.courtId = 7;
    network->Server().Spawn(field);
    Place(field.Position() + Vec3::Forward * 24);
    ASSERT_TRUE(Growth().TryStartEventOnServer(CityEventCalendar::Football));

    Growth().EventFootballGoal(court.courtId + 1);
    for (int goals = 0; goals < 3; ++goals) {
        EXPECT_EQ(Growth().EventRun().step, goals);
        court.DevelopmentPlaceBall(player->Position() + Vec3{0, court.Radius(), 1});
        ASSERT_TRUE(court.KickOnServer(Own<NetworkLifestyle>(), false));
        RunFor(2);
    }
    EXPECT_EQ(Saved().balance, 60'000);
}

TEST_F(Progression, MoscowMidnightEndsARunUnpaid)
{
    Host();
    const int64_t midnight = static_cast<int64_t>(StartUtc) + 12 * 3600;
    Growth().DevelopmentEventClock(midnight - 1);
    ASSERT_TRUE(Growth().TryStartEventOnServer(CityEventCalendar::Quiz));
    Growth().DevelopmentEventClock(midnight);
    RunFor(0.3);
    EXPECT_THAT(Growth().EventNotice(), StartsWith("Событие завершено: день сменился"));
    EXPECT_EQ(Growth().EventRewards(), CityEventRewards{});
}

TEST_F(Progression, AGoalWaitsForRoomInTheWalletAndPaysOnce)
{
    backend.character.enduranceXp = 25;
    backend.character.balance = NetworkWallet::MaximumBalance;
    Host();
    EXPECT_FALSE(Growth().TryPersonalRewardOnServer(0));
    ASSERT_TRUE(Own<NetworkWallet>().SpendOnServer(Cash()));
    EXPECT_TRUE(Growth().TryPersonalRewardOnServer(0));
    for (const int id : {0, 1, 12, -1})
        EXPECT_FALSE(Growth().TryPersonalRewardOnServer(id)) << id;
    EXPECT_EQ(Saved().balance, 10'000);
    EXPECT_EQ(Saved().personalClaims, 1);
}

TEST_F(Progression, TheSedanTakesAHeroThreeJobsAndItsPrice)
{
    backend.character.profile = {.name = "Алсу", .endurance = 3, .strength = 3};
    backend.character.balance = 150'000;
    backend.character.living.jobs = 2;
    Host();
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::BuyCar));
    Growth().RewardServiceOnServer();
    EXPECT_TRUE(Growth().TryGarageOnServer(NetworkProgression::BuyCar));
    EXPECT_EQ(Saved().ownedCar, 1);
    EXPECT_EQ(Saved().balance, 0);
    ASSERT_TRUE(Own<NetworkWallet>().CreditOnServer(150'000));
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::BuyCar));
    EXPECT_FALSE(Growth().TryGarageOnServer(NetworkProgression::IssueCar));
    EXPECT_EQ(Growth().GarageNotice(), "Подойдите к автомобильной парковке (до 35 м).");
}

} // namespace
} // namespace Zolvan
