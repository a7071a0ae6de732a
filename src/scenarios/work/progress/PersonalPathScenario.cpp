/*
 * A host and a client work through the goals of the personal path together, and a second client
 * run checks what was saved. The client claims one goal too early, trains, then claims four goals,
 * sending each request twice. The host waits for exactly those four claims before it awards a job,
 * and that job opens the career goal. Once the client has left, the host waits for the save before
 * it announces that the player may return. The returning run then claims again, to show that
 * nothing is paid twice.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/os/Window.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/PersonalPath.h"
#include "game/session/progression/SkillTraining.h"
#include "scenarios/harness/TestAccess.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/progress/PathScenario.h"

namespace Zolvan {
namespace {

constexpr int EnduranceGoal = 0;
constexpr int CareerGoal = 3;
constexpr int FirstBoxingGoal = 6;
constexpr int SecondBoxingGoal = 7;
constexpr int ShootingGoal = 9;
// The career goal is left out because it needs a job that the host awards only after these four
// are claimed.
constexpr int FirstGoals[] = {EnduranceGoal, FirstBoxingGoal, SecondBoxingGoal, ShootingGoal};

// One bit for each goal claimed.
constexpr int FirstClaims = 705;
// The shift binds tighter than the bitwise or, so this adds bit 3: 705 + 8 = 713.
constexpr int AllClaims = FirstClaims | 1 << CareerGoal;

// What all five goals pay together, in kopeks. The server's wallet and the client's balance are
// both held to this one sum.
constexpr int64_t AllRewards = 120'000;
constexpr int TrainedStrength = 10;
constexpr int CareerJobs = 5;

// The host says this text and the returning client listens for it, so both sides must share the
// same constant.
constexpr const char* SawBothClaims = "both claims decided";

// Strength must match exactly, so a session that trains too far fails just as one that stops
// short. Endurance needs only to pass 24.
bool Trained(const PlayerSkills& skills)
{
    return skills.strength == TrainedStrength && skills.endurance > 24;
}

/// The goals of the personal path against the server: old skills count, each reward is paid once,
/// and all of it is saved.
class PersonalPathScenario final : public PathScenario {
    Routine Scenario() override
    {
        if (Hosts()) {
            co_await Judge();
            co_await AwaitReturn();
        } else if (role == Role::Returning) {
            co_await CheckRestored();
        } else {
            co_await Train();
            co_await ClaimAll();
            co_await CheckPanel();
        }
        co_await Leave(2);
    }

    Routine Judge()
    {
        Announce("PROGRESS_HOST_READY");
        co_await AwaitPlayers(2, "PROGRESS_CLIENT_JOIN", 150);
        const Ref<NetworkProgression> remote = RemotePlayer()->Get<NetworkProgression>();
        // The player waits for its own refusal's notice, which the next two would leave too.
        co_await UntilDecided(1);
        Check(!remote->TryPersonalRewardOnServer(-1) && !remote->TryPersonalRewardOnServer(12),
              "INVALID_REWARD_IDS_REJECTED");

        // Strength is also 0 before training begins, so a zero counts as a cancelled session only
        // once training has been seen to run.
        bool sawTraining = false;
        // Polled until the claims match. Throwing from here ends the run at once with the reason,
        // where a cancelled session would otherwise use up the whole 120 seconds.
        const auto claimedFirst = [&] {
            if (remote->Training())
                sawTraining = true;
            else if (sawTraining && remote->Skills().strength == 0)
                throw std::runtime_error(WhyCancelled(*remote));
            // The whole mask is compared, so an extra claim fails too. The career bit cannot slip
            // in early, because its job is awarded below this wait.
            return remote->PersonalClaims() == FirstClaims;
        };
        co_await Until(claimedFirst, "SERVER_SEES_FIRST_CLAIMS", 120);
        Check(Trained(remote->Skills()), "COMPLETED_TRAINING_ADVANCES_PERSISTENT_SKILLS");

        // The client is waiting for its job count to reach CareerJobs and claims the career goal
        // only then.
        remote->RewardServiceOnServer();
        co_await Until([&] { return remote->PersonalClaims() == AllClaims; },
                       "CAREER_REWARD_CLAIMED", 50);
        Check(remote->Require<NetworkWallet>().BalanceKopeks() == AllRewards,
              "SERVER_WALLET_REWARDS_EXACTLY_ONCE");
    }

    // Called at the moment of failure, while the trainee's position, the origin of its practice
    // and its footing can still explain what broke the session off.
    static std::string WhyCancelled(NetworkProgression& trainee)
    {
        return fmt::format("TRAINING_CANCELLED position={} origin={} allowed={} grounded={}",
                           trainee.Position(), TestAccess::PracticeOrigin(trainee),
                           Text::Flag(trainee.CanPractice()), Text::Flag(trainee.Grounded()));
    }

    Routine AwaitReturn()
    {
        co_await AwaitPlayers(1, "PROGRESS_CLIENT_LEFT", 50);
        co_await UntilSaved("PROGRESS_SAVE_FLUSHED", 50);
        // Announced after the save is flushed, so a player who comes back on this signal is
        // measured against finished data.
        Announce("PROGRESS_RECONNECT_READY");
        co_await AwaitPlayers(2, "PROGRESS_REJOIN", 120);
        // The returning client makes two claims, one for endurance and one for boxing. The client
        // can judge its balance only after both are decided.
        co_await UntilDecided(2);
        Say(SawBothClaims);
        co_await AwaitPlayers(1, "PROGRESS_REJOIN_LEFT", 60);
    }

    // This returns before the polling starts, so the count is captured by value. The remote player
    // is looked up anew at each poll, since the player leaves and rejoins between the two uses.
    Wait UntilDecided(int claims)
    {
        return Until([this, claims] {
            return RemotePlayer()->Get<PersonalPath>()->DecidedClaims() == claims;
        });
    }

    Routine Train()
    {
        Check(Claims() == 0 && Balance() == 0, "EXISTING_SKILLS_WITHOUT_CLAIMS");
        // These three are ready before any training here, on the skills the account already has.
        Check(Ready(FirstBoxingGoal) && Ready(SecondBoxingGoal) && Ready(ShootingGoal),
              "RETROACTIVE_SKILL_MILESTONES");
        Check(!Ready(EnduranceGoal) && !Ready(CareerGoal), "UNFINISHED_GOALS_LOCKED");
        // This refused claim is the one decision the host waits for before it tries its own
        // invalid ids.
        co_await ClaimInVain(EnduranceGoal);
        Check(Claims() == 0 && Balance() == 0, "EARLY_CLAIM_REJECTED");

        co_await Travel(PracticeSpot);
        co_await Seconds(2);
        hud->OpenDevelopment();
        ClickInPanel("Навыки");
        // Taken before the practice, so the check below measures only what this session adds,
        // which must be at least 15.
        const int oldScore = Progress().PersonalScore();
        co_await Practise(TrainedStrength, "PERSONAL");
        Check(Progress().PersonalScore() >= oldScore + 15 && Ready(EnduranceGoal),
              "PRACTICE_ADVANCES_MASTERY_AND_GOAL");
        hud->CloseDevelopment();
    }

    Routine ClaimAll()
    {
        for (const int goal : FirstGoals) {
            Progress().RequestPersonalReward(goal);
            // The duplicate follows at once, before the first can be seen as claimed. If it were
            // paid as well, the balance check at the end would exceed AllRewards.
            Progress().RequestPersonalReward(goal);
            co_await UntilClaimed(goal, fmt::format("CLAIM_PERSONAL_{}", goal));
            co_await Seconds(0.6);
        }
        co_await Until([this] { return Jobs() == CareerJobs; },
                       "SERVER_JOB_ADVANCES_PERSONAL_CAREER");
        Progress().RequestPersonalReward(CareerGoal);
        co_await UntilClaimed(CareerGoal, "CLAIM_CAREER_GOAL");
        Check(Balance() == AllRewards, "CLIENT_REWARDS_EXACTLY_ONCE");
    }

    Routine CheckPanel()
    {
        hud->OpenDevelopment();
        co_await Picture("personal-progress", 0.5, 1);
        for (const char* group : Groups)
            co_await CheckGroupLayout(group);
        co_await CheckGroupLayout("Навыки");
        co_await CheckGroupLayout("Личный путь");
        co_await Picture("personal-progress", 0, 1);
        hud->CloseDevelopment();
        co_await Seconds(2);
    }

    // The group's name is taken by value, so the routine keeps its own copy across the wait for
    // the panel.
    Routine CheckGroupLayout(std::string group)
    {
        ClickInPanel(group);
        co_await Seconds(0.35);
        CheckTexts(
            hud->DevelopmentView(), [](const UiText& text) { return TextFits(text, 0.5f); },
            [&](const UiText& text) {
                // Line breaks are replaced so that each label stays on one line. The two heights
                // show by how much a text overflows.
                return fmt::format("PERSONAL_TEXT_FITS_{} {} height={} bounds={}", group,
                                   Text::Replace(text.text, "\n", " / "), text.PreferredHeight(),
                                   text.Require<UiRect>().Extent().y);
            });
        // Grown by one, so that a corner lying right on the edge of the window, or rounded just
        // past it, still passes.
        const Rect screen = Rect::Between(Vec2::Zero, Window::Size()).Grown(1);
        for (const Vec2 corner : hud->DevelopmentView()->Require<UiRect>().ScreenCorners())
            Check(screen.Contains(corner), "PERSONAL_PANEL_ON_SCREEN");
    }

    Routine CheckRestored()
    {
        Check(Claims() == AllClaims, "REWARDS_PERSIST_AFTER_RECONNECT");
        Check(Balance() == AllRewards, "PERSONAL_WALLET_PERSISTS");
        Check(Trained(Progress().Skills()) && Jobs() == CareerJobs, "PERSONAL_FACTS_PERSIST");
        co_await ClaimInVain(EnduranceGoal);
        Progress().RequestPersonalReward(FirstBoxingGoal);
        // A refused claim leaves nothing to wait for on this side, and an unchanged balance means
        // little before the server has decided. The host's word marks that point, and the pause
        // after it leaves time for a wrong payment to show.
        co_await Heard(SawBothClaims);
        co_await Seconds(ClaimGateSeconds);
        Check(Balance() == AllRewards && Claims() == AllClaims, "NO_RECLAIM_AFTER_RECONNECT");
    }

    // Not a coroutine itself: it hands back the wait, so the goal is captured by value and the
    // label is moved in.
    Routine UntilClaimed(int goal, std::string label)
    {
        return Until([this, goal] { return Progress().PersonalClaimed(goal); }, std::move(label));
    }

    bool Ready(int goal) const { return Progress().PersonalReady(goal); }
    int Claims() const { return Progress().PersonalClaims(); }
    int Jobs() const { return Own<NetworkCityLiving>().State().jobs; }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddPersonalPath(SceneObject& object)
{
    return object.Add<PersonalPathScenario>();
}

} // namespace Zolvan
