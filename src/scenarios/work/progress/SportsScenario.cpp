/*
 * The host referees while a client plays, and each side follows the other through the shared ball,
 * the score and where the client stands. On each court the host centres the ball, the client
 * passes it and walks to the sideline, and the host takes that as the sign to place the ball near
 * the goal. After the goals, the client tours the gyms while the host watches for the lesson's
 * effects on the server. A returning run then checks what the lesson left behind.
 */
#include "engine/render/Light.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/sport/CourtLighting.h"
#include "game/world/environment/ClimateGlobals.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/progress/SportScenario.h"

namespace Zolvan {
namespace {

// Host and client both walk this list in the same order, which keeps their waits on the same
// court.
constexpr int Courts[] = {0, 3};
constexpr int PicturedCourt = 3;
constexpr int LessonGym = 9;
constexpr int LessonXp = 25;
// These two name the flag given to a kick, which would be unreadable as a bare true or false at
// the call.
constexpr bool Pass = true;
constexpr bool Strike = false;

int LitLamps(const SceneObject& object)
{
    const auto lit = [](const Light& lamp) { return lamp.Enabled(); };
    return int(Where(object.GetAllInChildren<Light>(), lit).size());
}

/// A client passes and scores on two courts, with the host placing the ball and judging; then it
/// visits every gym and takes one boxing lesson.
class SportsScenario final : public SportScenario {
    Routine Scenario() override
    {
        if (Hosts()) {
            co_await Referee();
        } else if (role == Role::Returning) {
            CheckRestored();
        } else {
            for (const int id : Courts)
                co_await PlayOn(id);
            for (const int gym : Gyms())
                co_await Visit(gym);
        }
        co_await Leave(3);
    }

    // The host

    Routine Referee()
    {
        // Tried before the client joins, while the host is neither at a boxing bag nor near the
        // ball.
        Check(!Progress().TryBoxingOnServer(), "OUTDOOR_BOXING_REJECTED");
        court = NetworkSportCourt::Find(Courts[0]);
        Check(court && !court->KickOnServer(Life(), Strike), "REMOTE_BALL_KICK_REJECTED");
        Announce("SPORTS_HOST_READY");
        co_await AwaitPlayers(2, "SPORTS_PLAYER_JOINED", 160);

        const Ref<NetworkPlayer> remote = RemotePlayer();
        for (const int id : Courts)
            co_await RefereeOn(id, remote);

        const Ref<NetworkProgression> pupil = remote->Get<NetworkProgression>();
        // Gyms are visited by rising index, so this wait also covers the client's visits to any
        // gym numbered below LessonGym.
        co_await Until([&] { return pupil->BoxingTraining(); }, "SERVER_SEES_BOXING", 80);
        co_await Until([&] { return pupil->Skills().boxing == LessonXp; },
                       "SERVER_AWARDS_BOXING_XP");
        Check(remote->Require<NetworkCombat>().Knows(CombatAction::Jab), "SERVER_UNLOCKS_JAB");

        co_await AwaitPlayers(1, "SPORTS_CLIENT_LEFT", 100);
        co_await AwaitPlayers(2, "SPORTS_RECONNECTED", 100);
        co_await AwaitPlayers(1, "SPORTS_RECONNECT_DONE", 90);
    }

    Routine RefereeOn(int id, Ref<NetworkPlayer> remote)
    {
        court = NetworkSportCourt::Find(id);
        // Before the journey, which the client might otherwise outrun with its pass.
        court->DevelopmentPlaceBall(CentreSpot(*court));
        co_await Travel(court->Entrance() + Vec3::Left * 2);
        co_await Until([this] { return BallAhead() > 2; }, OnCourt("SERVER_SEES_PASS"), 100);
        // Measured while the ball is still rolling from the pass, just after it has gone more than
        // 2 ahead of the centre.
        Check(court->DevelopmentVelocity().Length() < 7, OnCourt("PASS_HAS_BOUNDED_SPEED"));

        // The client's place on the sideline is the signal here. Moving the ball sooner could
        // disturb the pass that the client is still checking.
        co_await Until([&] { return Distance(remote->Position(), Sideline()) < 0.5f; },
                       OnCourt("CLIENT_READY_FOR_GOAL"));
        court->DevelopmentPlaceBall(ShootingSpot(*court));
        co_await Until([this] { return court->Home() == 1; }, OnCourt("SERVER_COUNTS_GOAL"));
        co_await Until([this] { return BallOffCentre() < 0.1f; }, OnCourt("SERVER_RESETS_BALL"));
        // Looked at again after the ball is back at the centre, so a goal counted a second time
        // during the reset would show as 2.
        Check(court->Home() == 1 && court->Away() == 0, OnCourt("GOAL_COUNTED_ONCE"));
    }

    // The client

    Routine PlayOn(int id)
    {
        court = NetworkSportCourt::Find(id);
        // The label is built from id, because OnCourt reads the court, which may be null at this
        // point.
        Check(court && court->sport == Sport::Football, fmt::format("FOOTBALL_COURT_{}", id));
        co_await StandBehind(CentreSpot(*court));
        // The ball is centred by the host, so this wait also holds the client back until the host
        // has reached this court.
        co_await Until([this] { return BallOffCentre() < 0.3f; }, OnCourt("CENTRE_BALL"));
        hud->OpenLifestyle();
        co_await Seconds(0.2);
        Check(hud->LifestyleOpen() && player->ModalOpen(), "SPORTS_MENU_MODAL");
        // The menu is modal, so it has to be closed before the player goes on to kick.
        hud->Close();

        co_await PassBall();
        CheckLamps();
        co_await Score();
        if (id == PicturedCourt)
            co_await SportsShot("football-live", court->Position() + Vec3{-15, 12, -19},
                                court->Position());
    }

    Routine PassBall()
    {
        // Turned away from the ball, the player asks for a kick that must be refused. The half
        // second gives a wrong kick time to move the ball.
        co_await Face(180);
        Life().KickSport(court->courtId, Pass);
        co_await Seconds(0.5);
        Check(BallOffCentre() < 0.1f, OnCourt("BACKWARDS_KICK_REJECTED"));

        co_await Face(0);
        Life().KickSport(court->courtId, Pass);
        co_await Until([this] { return BallAhead() > 2; }, OnCourt("CLIENT_SEES_SHARED_PASS"));
        // The score must still be 0:0 here, or the wait for Home() == 1 in Score could pass
        // without a strike.
        Check(court->Home() == 0 && court->Away() == 0, OnCourt("PASS_IS_NOT_GOAL"));
    }

    void CheckLamps()
    {
        // The two lamps are expected only once night has begun to fall. By day this part is
        // skipped and just the total below is checked.
        if (ClimateGlobals::NightAmount() > 0.08f)
            Check(LitLamps(court->Object()) == 2, OnCourt("COURT_NIGHT_LIGHTS"));
        int lit = 0;
        for (const CourtLighting& lighting : Objects::Each<CourtLighting>())
            lit += LitLamps(lighting.Object());
        // At most two lamps may burn over all the courts together, however many courts there are.
        Check(lit < 3, OnCourt("COURT_LIGHT_BUDGET"));
    }

    Routine Score()
    {
        co_await Travel(Sideline());
        // The host places the ball 3 short of the end and this asks for less than 4 short, which
        // leaves 1 to spare. For a half length of 20, the ball at 17 passes the limit of 16.
        co_await Until([this] { return BallAhead() > court->halfSize.y - 4; },
                       OnCourt("NEAR_GOAL_FIXTURE"));
        // The ball's position must be read after the wait above. Before it, this would lead the
        // player to where the pass ended.
        co_await StandBehind(court->Ball());
        Life().KickSport(court->courtId, Strike);
        co_await Until([this] { return court->Home() == 1; }, OnCourt("CLIENT_SEES_GOAL"));
        co_await Until([this] { return BallOffCentre() < 0.1f; }, OnCourt("CLIENT_SEES_RESET"));
    }

    Routine Visit(int gym)
    {
        co_await EnterVenue(gym, fmt::format("ENTER_GYM_{}", gym));
        co_await Travel(NetworkProgression::BoxingSpot(Venue(gym)));
        Check(Progress().AtBoxingBag(), fmt::format("REACH_BOXING_BAG_{}", gym));
        if (gym == LessonGym)
            co_await TakeLesson(Venue(gym).interior);
        co_await LeaveVenue(fmt::format("LEAVE_GYM_{}", gym));
    }

    Routine TakeLesson(Vec3 room)
    {
        // Holds only when no session runs and the experience is exactly one lesson's worth. A
        // second lesson breaks it at once by starting, and later by adding to the 25.
        const auto rests = [this] {
            return !Progress().Training() && Progress().Skills().boxing == LessonXp;
        };
        Progress().RequestBoxing();
        co_await Until([this] { return Progress().BoxingTraining(); }, "BOXING_SESSION_STARTED");
        co_await Until([this] { return ShowsWeapon(player->Object()); }, "TRAINING_GLOVES_VISIBLE");
        // Taken in the middle of the session, so it must come before the wait for the end.
        co_await SportsShot("boxing-live", room + Vec3{1.2, 2, -6}, room + Vec3{5, 1.4, -2.5});
        co_await Until(rests, "BOXING_SESSION_COMPLETED", 25);

        // Asked for right after the first lesson, while the pupil should still be resting. The
        // request must start nothing and add nothing.
        Progress().RequestBoxing();
        co_await Seconds(0.6);
        Check(rests(), "REST_PREVENTS_XP_SPAM");
    }

    void CheckRestored()
    {
        Check(Progress().Skills().boxing == LessonXp && Progress().BoxingLevel() == 1,
              "BOXING_XP_PERSISTED");
        Check(Own<NetworkCombat>().Knows(CombatAction::Jab), "JAB_PERSISTED");
        // The gloves shown during the lesson are only worn for it, so the saved inventory must not
        // hold them.
        Check(!Own<NetworkInventory>().Contains(WeaponCatalog::Gloves),
              "TRAINING_GLOVES_NOT_ADDED_TO_INVENTORY");
    }

    Routine SportsShot(std::string name, Vec3 eye, Vec3 target)
    {
        // Held in a local so that the framing lasts until the picture is taken and ends with the
        // routine.
        const OnExit framed = Frame(eye, target);
        co_await Picture(name, 0.6, 0.6);
    }

    // Adds the court's number, so the same step reads as CENTRE_BALL_0 on one court and
    // CENTRE_BALL_3 on the other.
    std::string OnCourt(std::string_view label) const
    {
        return fmt::format("{}_{}", label, court->courtId);
    }

    /// Where the client stands to tell the host that it wants the ball before the goal.
    Vec3 Sideline() const { return court->Position() + Vec3::Left * 6; }
    // Along the z axis from the centre, positive towards the goal the client shoots at and
    // negative behind.
    float BallAhead() const { return court->Ball().z - court->Position().z; }
    // Measured from the ball's resting height, so a ball lying at the centre gives about 0.
    float BallOffCentre() const { return Distance(court->Ball(), CentreSpot(*court)); }

    // The court in play, set at the start of each court's routine. The helpers above use it
    // without a check, so it must be found first.
    Ref<NetworkSportCourt> court;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddSports(SceneObject& object)
{
    return object.Add<SportsScenario>();
}

} // namespace Zolvan
