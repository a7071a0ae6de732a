/*
 * Checks how implant and injury timers start, shorten, survive a reconnect and run out, with the
 * mode choosing which part this process plays. The host strikes the visiting character and reads
 * the server's state, while the other modes look at the same timers from the client's side. Within
 * the first visit the two sides keep in step by waiting for changes the other one caused: an
 * installed implant, applied care, a module switched off, a new injury. The steps of AttendTo and
 * of Client therefore have to stay in matching order, and the later visits check what the first
 * one left behind.
 */
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WorldArtDirection.h"
#include "scenarios/conflict/ConflictSmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

constexpr int Legs = CyberwareState::Legs;
constexpr int64_t Savings = 10'000'000;
// One level costs 80,000, so 10,000,000 becomes 9,920,000. A second charge, or a price on the
// care, would show up as a different balance.
constexpr int64_t AfterImplant = 9'920'000;
constexpr int64_t Day = 86'400;
constexpr int64_t CareSeconds = 21'600;
constexpr Vec3 Torso{0, 1.2, 0};

/// The days that an implant and an injury take to heal. One host outlasts three visits of the same
/// character: "client", "reconnect" and, with its timers run out meanwhile, "expired".
class RecoverySmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        soonSeconds = 25;
        Check(Silent(), "SILENT_TEST_PROCESS");
        WorldArtDirection::DevelopmentShowImplants();
        Press(mode == "host" ? "HostButton" : "ClientButton");
        co_await EnterWorld("AUTHENTICATED_WORLD", 110);
        co_await Seconds(0.7);
        co_await CloseOnboarding();
        if (mode == "host") {
            co_await Host();
            co_return;
        }

        // The two later visits send no clinic requests and only read state, so what they see comes
        // from the first visit and the time since. Any other mode name plays that first visit.
        if (mode == "reconnect")
            CheckAllKept();
        else if (mode == "expired")
            CheckHealedOffline();
        else
            co_await Client();
        co_await Seconds(3);
        co_await Leave(2);
    }

    Routine Host()
    {
        co_await Travel(NetworkProgression::CyberClinic + Vec3{-1, 0.12, 1},
                        {.requestLabel = "HOST_TRAVEL",
                         .readyLabel = "HOST_CLINIC",
                         .seconds = 25,
                         .settleSeconds = 0.5});
        CheckLightHits();
        Mark("HOST_READY");

        // The player count goes 2, 1 for each of the three visits, so they have to come one after
        // another, and each must leave before the next one joins.
        co_await AwaitPlayers(2, "CLIENT_JOIN", 100);
        co_await AttendTo(RemotePlayer()->Require<NetworkProgression>(), RemotePlayer()->health);
        co_await AwaitPlayers(1, "FIRST_DISCONNECT", 40);
        co_await AwaitPlayers(2, "RECONNECT", 100);
        co_await AwaitPlayers(1, "RECONNECT_DISCONNECT", 40);
        co_await AwaitPlayers(2, "EXPIRED_CONNECT", 100);
        co_await AwaitPlayers(1, "EXPIRED_DISCONNECT", 40);
        co_await Leave(1);
    }

    void CheckLightHits()
    {
        // The deadline is set one day ahead because a fresh leg injury runs for two. If a light
        // hit restarted the timer, injuryUntil would move from one day to two and the comparison
        // below would fail.
        const RecoveryState halfHealed{.fractured = LimbInjury::Bit(LimbInjury::LeftLeg),
                                       .injuryUntil = Health().RecoveryNow() + Day};
        const auto leavesTimer = [&](int damage, Vec3 point) {
            return Strike(Health(), damage, point, InjuryCause::Blunt) &&
                   Timers().injuryUntil == halfHealed.injuryUntil;
        };
        TestAccess::Recovery(Health()).Set(halfHealed);
        // One point on the leg that is already fractured, then twenty on the torso: the first is
        // too light and the second lands elsewhere, so neither may touch the leg's deadline.
        Check(leavesTimer(1, LeftLeg), "MINOR_HIT_DOES_NOT_RESET_RECOVERY");
        Check(leavesTimer(20, Torso), "TORSO_HIT_DOES_NOT_RESET_LIMB_RECOVERY");
        // Clears the staged fracture and the damage of both hits before HOST_READY is marked.
        TestAccess::Recovery(Health()).Set({});
        Health().HealOnServer(100);
    }

    /// Hurts the client's player twice, and checks the server's side of all that it does.
    Routine AttendTo(Ref<NetworkProgression> patient, Ref<NetworkHealth> body)
    {
        co_await Soon([&] { return patient->Cyberware().legs == 1; }, "SERVER_INSTALLED");
        // Three days are 259,200 seconds. The lower bound of 259,171 leaves 29 seconds for the
        // time between the installation and this look.
        Check(Within(body->ImplantWait(Legs), 3 * Day - 29, 3 * Day), "SERVER_THREE_DAY_DEADLINE");
        Check(Strike(*body, 20, LeftLeg, InjuryCause::Blunt), "SERVER_LEG_INJURY");
        Check(body->Recovery().injuryUntil - body->RecoveryNow() > 2 * Day - 2,
              "SERVER_TWO_DAY_INJURY");

        // The care is started by the client from its panel. A positive careAvailableAt is the sign
        // that it went through, and the checks below depend on it.
        co_await Soon([&] { return body->Recovery().careAvailableAt > 0; }, "SERVER_CARE_APPLIED");
        // Care removes the injury at once, but walking stays at 0.9 of normal speed while recovery
        // goes on.
        Check(!body->Injuries().Any() && body->RecoveryWalkMultiplier() == 0.9f,
              "TREATED_BUT_RECOVERING");
        // Six hours off three days is 259,200 - 21,600 = 237,600 seconds. The 99 seconds of slack
        // cover the time since the installation.
        Check(Within(body->ImplantWait(Legs), 3 * Day - CareSeconds - 99, 3 * Day - CareSeconds),
              "CARE_REDUCES_IMPLANT_BY_SIX_HOURS");

        // The client keeps the module off until the arm injury below reaches it, so this wait
        // cannot miss the moment. Striking earlier would let the client go on before the server
        // had seen the module off.
        co_await Soon([&] { return patient->Cyberware().activeMask == 0; }, "MODULE_DISABLED");
        Check(Strike(*body, 20, RightArm, InjuryCause::Blunt), "NEW_ARM_INJURY");
        // Called straight on the server. Were it to succeed, it would heal the arm that the client
        // is about to wait for, and that the "reconnect" visit expects to find fractured.
        Check(!patient->TryRecoveryCareOnServer(), "NEW_INJURY_CANNOT_BYPASS_CARE_COOLDOWN");
    }

    Routine Client()
    {
        // The clinic does not answer this one, and would drop a second that came too soon after.
        Progress().RequestRecoveryCare();
        co_await Seconds(2);
        co_await TryClinic([this] { Progress().RequestImplant(Legs, true); });
        // Relies on a character that arrives with Savings and an injury: the host strikes only
        // after the implant is in, so an injury gone by now would mean that the distant care
        // request was granted.
        Check(Balance() == Savings && Progress().Cyberware().legs == 0 && Health().Injuries().Any(),
              "REMOTE_REQUESTS_REJECTED");

        co_await Travel(
            NetworkProgression::CyberClinic + Vec3{-0.8, 0.12, -0.6},
            {.requestLabel = "TRAVEL_REQUEST", .readyLabel = "CLINIC_READY", .seconds = 25});
        co_await BuyImplant();
        co_await TakeCare();
        co_await InspectPanel();
        co_await SwitchOffAndOn();
        hud->CloseCyberware();
    }

    Routine BuyImplant()
    {
        Progress().RequestImplant(Legs, true);
        // Needs both halves: the implant from this request, and the leg injury with which the host
        // answers it.
        co_await Soon(
            [&] { return Progress().Cyberware().legs == 1 && Health().Injuries().Legs(); },
            "IMPLANT_AND_INJURY_REPLICATED");
        Check(EffectIs(0.5f), "NEW_LEVEL_HALF_EFFECT");
        co_await Seconds(0.7);

        // The same request again would buy the next level, which is refused while the first is
        // still adapting.
        co_await TryClinic([this] { Progress().RequestImplant(Legs, true); });
        Check(HasPaidForOneLevel(), "ADAPTING_UPGRADE_REJECTED_WITHOUT_CHARGE");
    }

    Routine TakeCare()
    {
        hud->OpenCyberware();
        co_await Seconds(0.3);
        // The click finds the button by its exact label, so a change of this text in the panel has
        // to be made here too.
        Click(hud, "Реабилитация · бесплатно");
        co_await Soon([&] { return Timers().careAvailableAt > 0 && !Health().Injuries().Any(); },
                      "UI_REHAB_SUCCESS");
        // A point in time, not a remaining wait, so the later checks can demand exact equality
        // however long the steps between them take.
        adaptedAt = Timers().legsUntil;
        co_await Seconds(0.7);

        // A second care would pull the deadline another 21,600 seconds closer. The unchanged
        // balance also shows that the first one was free.
        co_await TryClinic([this] { Progress().RequestRecoveryCare(); });
        Check(Timers().legsUntil == adaptedAt && Balance() == AfterImplant,
              "CARE_COOLDOWN_AND_FREE_PRICE");
    }

    Routine InspectPanel()
    {
        // Works on the panel that TakeCare opened and Client closes at the end. Buttons without a
        // text are passed over, and 0.1 is the slack for rounding.
        for (const Ref<UiButton>& button : ShownButtons(hud))
            if (const auto label = button->Object().GetInChildren<UiText>())
                Check(TextFits(*label, 0.1f) &&
                          label->PreferredWidth() <= label->Require<UiRect>().Extent().x + 0.1f,
                      "BUTTON_TEXT_FITS");
        co_await Shot("menu", {.path = "recovery-{}.png",
                               .inCaptureFolder = true,
                               .leadSeconds = 0,
                               .settleSeconds = 0.7,
                               .line = CaptureLine::None});
    }

    Routine SwitchOffAndOn()
    {
        Progress().RequestImplant(Legs, false);
        // The host makes this injury on seeing the module off, so waiting for it holds back the
        // second request until the server's side is done.
        co_await Soon([&] { return Health().Injuries().Arms(); }, "SECOND_INJURY_REPLICATED");
        Check(Timers().legsUntil == adaptedAt && EffectIs(0), "DISABLE_PRESERVES_TIMER");
        co_await Seconds(0.7);

        // The same call as above: on an installed implant it flips the module, off the first time
        // and on again now.
        Progress().RequestImplant(Legs, false);
        co_await Soon([&] { return Progress().Cyberware().activeMask == 1; }, "REENABLE_MODULE");
        Check(Timers().legsUntil == adaptedAt && EffectIs(0.5f), "REENABLE_CANNOT_SKIP_ADAPTATION");
    }

    void CheckAllKept()
    {
        Check(HasPaidForOneLevel(), "IMPLANT_AND_BALANCE_PERSISTED");
        // Exact equality: the left leg was healed by the care, so only the right arm, struck after
        // it, may remain.
        Check(Health().Injuries().fractured == LimbInjury::Bit(LimbInjury::RightArm) && CareRests(),
              "INJURY_AND_CARE_COOLDOWN_PERSISTED");
        // After the care 237,600 seconds were left. The range allows over two hours to pass before
        // the reconnect, while a timer restarted on load would read about 259,200 and fail.
        Check(Within(Health().ImplantWait(Legs), 230'001, 237'999),
              "ADAPTATION_DEADLINE_NOT_RESET");
        Check(EffectIs(0.5f), "HALF_BONUS_AFTER_RECONNECT");
    }

    void CheckHealedOffline()
    {
        // Pending has to leave the care cooldown out of account, since CareRests below must still
        // hold while nothing is pending.
        Check(!Health().Injuries().Any() && !Timers().Pending(Health().RecoveryNow()),
              "OFFLINE_COMPLETION_ON_LOAD");
        Check(EffectIs(1), "FULL_BONUS_AFTER_COMPLETION");
        Check(CareRests(), "OFFLINE_COMPLETION_KEEPS_CARE_COOLDOWN");
    }

    /// Waits for the clinic's answer, and then until it will hear the next request.
    Routine TryClinic(std::function<void()> request)
    {
        // The old notice is kept from before the request, so that a change of text can be taken as
        // the answer.
        const std::string before(Progress().CyberNotice());
        request();
        co_await AwaitRefusal(0.7, [&] { return Progress().CyberNotice() != before; });
    }

    static bool Within(int64_t value, int64_t least, int64_t most)
    {
        return value >= least && value <= most;
    }
    bool EffectIs(float level) const
    {
        return std::abs(Progress().ImplantEffect(Legs) - level) < 0.001f;
    }
    bool HasPaidForOneLevel() const
    {
        return Progress().Cyberware().legs == 1 && Balance() == AfterImplant;
    }
    bool CareRests() const { return Health().RecoveryNow() < Timers().careAvailableAt; }
    const RecoveryState& Timers() const { return Health().Recovery(); }
    NetworkProgression& Progress() const { return Own<NetworkProgression>(); }

    int64_t adaptedAt = 0; ///< The implant's deadline after the care.
};

// Initialising this constant adds the test to the registry, so nothing has to call the class by
// name.
const bool registered =
    SmokeRegistry::Add<RecoverySmokeTest>({.flag = "-zolvan-recovery-smoke",
                                           .objectName = "RecoverySmoke",
                                           .word = "RECOVERY",
                                           .deadline = 360,
                                           .deadlineFormat = "ZOLVAN_RECOVERY_TIMEOUT",
                                           .failureFormat = "ZOLVAN_RECOVERY_FAIL {}",
                                           .timeoutFormat = "TIMEOUT {}",
                                           .takesPort = true});

} // namespace
} // namespace Zolvan
