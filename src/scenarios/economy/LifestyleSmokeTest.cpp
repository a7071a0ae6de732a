/*
 * Takes one player through every venue in the catalog and then to each court, checking that the
 * server grants what is asked in the right place and refuses the rest. The first food venue serves
 * a meal and the first gym a workout, and the weight after the meal is kept between visits to
 * judge the workout. A "reload" run does none of this and only checks the body and balance an
 * earlier run left. Other runs start from a fresh body, and "host" also credits its own wallet.
 */
#include "engine/net/NetworkTransform.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/NetworkWallet.h"
#include "game/world/WaterSurface.h"
#include "scenarios/economy/EconomySteps.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr int64_t Funds = 100'000;
constexpr int64_t BurgerPrice = 22'000;
constexpr double AnswerSeconds = 10;
constexpr double TransferSeconds = 20;
// Bounds the tries for a goal, so a ball that stays out ends in a failed check and not in an
// endless loop.
constexpr int MostKicks = 9;

struct CourtRules {
    int id;
    // The score must rise by exactly this much: court 2 counts 2 for a goal, the others 1.
    int pointsPerGoal;
    float restHeight; ///< Of the ball's centre.
};
constexpr CourtRules Courts[] = {{0, 1, 0.24f}, {1, 1, 0.12f}, {2, 2, 0.24f}};

/// A round of every venue, with a meal and a workout, and then a goal on each court.
class LifestyleSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "lifestyle-{}.png",
                .phoneFile = "lifestyle-{}.png",
                .leadSeconds = 0.3,
                .settleSeconds = 0.7};
        travel = NamedTravel(35, 0.8, 1.5f);
        if (mode != "android")
            Press("HostButton");
        co_await EnterWorld("AUTHENTICATED", 100);
        life = player->Get<NetworkLifestyle>();
        co_await Seconds(2);
        Daylight();
        if (mode == "reload") {
            // The meal adds 180 grams and the workout takes 100, so 75'000 becomes 75'080. The
            // range leaves room for other changes, while the balance must be exactly 78'000.
            Check(Body().grams > 74'000 && Body().grams < 75'500 && Body().fitness >= 10 &&
                      Balance() == Funds - BurgerPrice,
                  "BODY_BALANCE_RELOADED");
            co_return;
        }

        // Comes before any venue, as it expects an untouched body and a player far from the first
        // entrance.
        co_await LookFromAfar();
        if (mode == "host")
            Check(Own<NetworkWallet>().CreditOnServer(Funds), "TEST_ACCOUNT_FUNDED");
        for (int index = 0; index < std::ssize(Venues()); ++index)
            co_await Visit(index);
        for (const CourtRules& rules : Courts)
            co_await Play(rules);
        Check(Body().fitness >= 10, "SPORT_FORM");
        co_await Seconds(4);
    }

    Routine LookFromAfar()
    {
        Check(Body().grams == 75'000 && Body().fitness == 0, "DEFAULT_BODY");
        // The rooms lie far below the street, so a point inside one could be mistaken for deep
        // water.
        for (const CityVenue& venue : Venues())
            Check(!WaterSurface::Deep(venue.Exit()), "INTERIOR_NOT_WATER_" + venue.title);

        hud->OpenLifestyle();
        Check(hud->LifestyleOpen() && player->ModalOpen(), "MENU_MODAL");
        co_await Shot("menu");
        hud->Close();
        life->Request(LifestyleAction::Enter, 0);
        co_await AwaitSilentRefusal(1);
        Check(life->Inside() == 0, "REMOTE_ENTRY_REJECTED");
    }

    Routine Visit(int index)
    {
        const CityVenue& venue = Venues()[index];
        co_await Travel(venue.entrance, fmt::format("ENTRANCE_{}", index));
        life->Request(LifestyleAction::Enter, index);
        // Inside() is the venue's index plus one, with 0 for the street, so venue 0 reports 1. The
        // height below -250 shows that the body has moved as well.
        co_await Until(
            [&] { return life->Inside() == index + 1 && Settled() && player->Position().y < -250; },
            fmt::format("ROOM_{}", index), TransferSeconds);
        // The arrival point is 1.2 in front of the exit, and Near allows 2 around it.
        Check(Near(venue.Exit() + Vec3::Forward * 1.2f), fmt::format("ROOM_CLEAR_{}", index));

        // An empty fedGrams means no meal yet, so later food venues are passed by. A food venue
        // has to come before the first gym in the catalog, because WorkOut compares against this
        // value.
        if (venue.kind == VenueKind::Food && !fedGrams)
            co_await Eat(venue.Counter());
        // The exchange sets the flag and returns its old value. It is reached for a gym only, so
        // other venues leave the flag alone.
        if (venue.kind == VenueKind::Gym && !std::exchange(trained, true))
            co_await WorkOut(venue.Counter());
        if (index == 0)
            co_await Shot("club");
        co_await Seconds(0.8);

        life->Request(LifestyleAction::Exit);
        co_await Until(
            [this] { return life->Inside() == 0 && Settled() && player->Position().y > -100; },
            fmt::format("EXIT_{}", index), TransferSeconds);
        Check(Near(venue.entrance), fmt::format("STREET_RETURN_{}", index));
    }

    // Asks once from the arrival point, where the counter is too far, and again at the counter.
    // Cash and weight are noted before both, so the refused try must not show in either.
    Routine Eat(Vec3 counter)
    {
        const int64_t cash = Balance();
        const int grams = Body().grams;
        co_await AskWhenHeard(LifestyleAction::Burger);
        co_await AwaitSilentRefusal(0.5);
        Check(Balance() == cash, "FOOD_REQUIRES_COUNTER");

        co_await Travel(counter, "FOOD_COUNTER");
        life->Request(LifestyleAction::Burger);
        co_await Until([&] { return Body().grams > grams; }, "MEAL_EATEN", AnswerSeconds);
        // The wait ends on the weight alone. The debit has to be there at that same moment, not
        // some time later.
        Check(Body().grams == grams + 180 && Balance() == cash - BurgerPrice, "MEAL_ATOMIC_DEBIT");
        // Asks for another dish than the one just eaten, so the break must cover both.
        co_await RepeatTooSoon(LifestyleAction::Meal);
        Check(Balance() == cash - BurgerPrice, "MEAL_COOLDOWN");
        fedGrams = Body().grams;

        hud->OpenLifestyle();
        co_await Shot("food");
        hud->Close();
    }

    Routine WorkOut(Vec3 mat)
    {
        co_await Travel(mat, "GYM_COUNTER");
        life->Request(LifestyleAction::Workout);
        co_await Until([this] { return life->WorkingOut(); }, "WORKOUT_STARTED", AnswerSeconds);
        co_await Shot("workout");
        co_await Until([this] { return !life->WorkingOut(); }, "WORKOUT_COMPLETED", 25);
        // Written as a sum to compare with the weight after the meal: 75'080 + 100 = 75'180.
        // Fitness starts at 0, so one workout gives exactly 10.
        Check(Body().grams + 100 == fedGrams && Body().fitness == 10, "WORKOUT_BODY_REWARD");
        co_await RepeatTooSoon(LifestyleAction::Workout);
        Check(!life->WorkingOut(), "WORKOUT_COOLDOWN");
    }

    Routine Play(CourtRules rules)
    {
        const Ref<NetworkSportCourt> court = NetworkSportCourt::Find(rules.id);
        Check(court, fmt::format("COURT_NETWORKED_{}", rules.id));
        const Vec3 start = court->Ball();
        // The player is still at the last venue or the previous court, so this kick comes from too
        // far away and the ball must stay put.
        life->KickSport(rules.id, false);
        co_await Seconds(0.8);
        Check(Distance(court->Ball(), start) < 0.1f,
              fmt::format("REMOTE_KICK_REJECTED_{}", rules.id));

        // Adds both sides, so it does not matter which of them the goal is counted for. It reads
        // the court afresh on each call.
        const auto score = [&] { return court->Home() + court->Away(); };
        const int before = score();
        for (int kick = 0; kick < MostKicks && score() == before; ++kick)
            co_await KickFromBehind(court, fmt::format("BALL_{}_{}", rules.id, kick));
        Check(score() == before + rules.pointsPerGoal, fmt::format("SCORED_{}", rules.id));

        co_await Shot(fmt::format("sport{}", rules.id));
        const Vec3 centre = court->Position() + Vec3::Up * rules.restHeight;
        // After a goal the ball has to be back at the middle of the court, at its own resting
        // height.
        co_await CheckAfter(
            2.2, [&] { return Distance(court->Ball(), centre) < 0.1f; },
            fmt::format("BALL_RESET_{}", rules.id));
    }

    Routine KickFromBehind(Ref<NetworkSportCourt> court, std::string name)
    {
        // Stands 0.7 behind the ball, at a height taken from the court because the ball may be off
        // the ground. With yaw 0 the player then faces it, so repeated kicks drive it the same
        // way.
        co_await Travel(court->Ball().WithY(court->Position().y + 0.12f) + Vec3::Back * 0.7f, name);
        player->Object().SetRotation(Quat::FromYaw(0));
        // The server has to know the new facing before the kick is asked for, hence the immediate
        // send and the short pause.
        Own<NetworkTransform>().SendNow();
        co_await Seconds(0.4);
        life->KickSport(court->courtId, false);
        // Lets the ball roll on before Play() reads the score and decides on another kick.
        co_await Seconds(2.5);
    }

    /// The server drops a request that comes too soon after another, unread.
    Routine AskWhenHeard(LifestyleAction action)
    {
        co_await Seconds(1);
        life->Request(action);
    }

    /// Only the action's own break refuses it.
    Routine RepeatTooSoon(LifestyleAction action)
    {
        co_await AskWhenHeard(action);
        co_await AwaitRefusal(1, NewNotice(life));
    }

    const std::vector<CityVenue>& Venues() const { return life->catalog->venues; }
    const BodyState& Body() const { return life->Body(); }
    // Measures height too, so a point on the street is not near one in a room below it.
    bool Near(Vec3 point) const { return Distance(player->Position(), point) < 2; }

    Ref<NetworkLifestyle> life;
    // Weight right after the meal, empty until then.
    std::optional<int> fedGrams;
    bool trained = false;
};

const bool registered = SmokeRegistry::Add<LifestyleSmokeTest>({.flag = "-zolvan-lifestyle-smoke",
                                                                .objectName = "LifestyleSmoke",
                                                                .word = "LIFESTYLE",
                                                                .deadline = 400});

} // namespace
} // namespace Zolvan
