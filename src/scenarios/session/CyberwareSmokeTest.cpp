/*
 * Checks implants from both ends of a connection. The client buys and switches them at the clinic
 * until it reaches FinalBuild, while the host waits for that build to show up on the server and
 * then deals damage, which the client in turn waits to see. A later process in mode "reconnect"
 * buys nothing and compares the build and balance with the same constants. The purchases and
 * switches form one chain: each step relies on the levels, mask and balance left by the one
 * before.
 */
#include "engine/core/CommandLine.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/CyberwarePresentation.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/progression/ImplantClinic.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WorldArtDirection.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

using enum CyberwareState::Slot;

constexpr Vec3 Clinic = NetworkProgression::CyberClinic;
constexpr int64_t StartingBalance = 10'000'000;
// The purchases come to 1,880,000 in all, the first of them costing 80,000.
constexpr int64_t FinalBalance = 8'120'000;

/// Everything but the arms is switched on.
constexpr CyberwareState FinalBuild{
    .legs = 3, .arms = 1, .dermis = 1, .reactor = 2, .activeMask = 13};

// Multipliers are floats, so they are compared within a thousandth.
bool About(float value, float expected)
{
    return std::abs(value - expected) < 0.001f;
}

/// A client buys, upgrades and switches implants while the host watches from the server's side;
/// a third process finds the build saved.
class CyberwareSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        travel = {.requestLabel = "TRAVEL_REQUEST",
                  .readyLabel = "TRAVEL_READY",
                  .seconds = 20,
                  .settleSeconds = 0.6};
        Check(Silent(), "SILENT_TEST_PROCESS");
        WorldArtDirection::DevelopmentShowImplants();
        Press(mode == "host" ? "HostButton" : "ClientButton");
        co_await EnterWorld("AUTHENTICATED_WORLD", 100);
        // Fetched only after the world is entered; Build and most later steps read through it.
        progress = Own<NetworkProgression>();
        co_await Seconds(0.7);
        co_await CloseOnboarding();
        Check(!player->ModalOpen(), "ONBOARDING_CLOSED");

        if (mode == "host") {
            co_await Host();
        } else if (mode == "reconnect") {
            Check(Build() == FinalBuild, "IMPLANTS_PERSIST_AFTER_RECONNECT");
            Check(Balance() == FinalBalance, "BALANCE_PERSIST_AFTER_RECONNECT");
        } else {
            co_await VisitClinic();
            co_await BuyImplants();
            co_await SwitchImplants();
            co_await ReviewBuild();
            co_await FireBlaster();
        }
        co_await Leave(mode == "host" ? 1 : 2);
    }

    Routine Host()
    {
        co_await Travel(Clinic + Vec3{-1, 0.12, 1});
        // Calls the server's method directly, without a request; it must return false and leave
        // the legs at level 0.
        Check(!progress->TryImplantOnServer(Legs, true, 0, 0) && Build().legs == 0,
              "INSUFFICIENT_FUNDS_NO_STATE_CHANGE");
        // Runs beside the rest and starts before HOST_READY is printed, so the client's upgrades
        // do not meet an implant that is still healing.
        Run(MatureRegressionFixtures());
        Mark("HOST_READY");

        co_await AwaitPlayers(2, "REMOTE_JOIN", 100);
        const Ref<NetworkPlayer> remote = RemotePlayer();
        const Ref<NetworkProgression> theirs = remote->Get<NetworkProgression>();
        // The switched-on levels add up to 6: legs 3, dermis 1 and reactor 2. The arms are owned
        // at level 1 but switched off, so they do not count.
        co_await Until(
            [&] {
                return theirs->Cyberware().Used() == 6 &&
                       theirs->Cyberware().activeMask == FinalBuild.activeMask;
            },
            "SERVER_FINAL_LOADOUT", 90);
        Check(theirs->Cyberware() == FinalBuild, "SERVER_OWNS_LEVELS");
        co_await Until([&] { return About(theirs->CoolingMultiplier(), 1.4f); },
                       "SERVER_COOLING_MULTIPLIER", 20);

        const auto onlyLegsShown = [&] {
            const CyberwarePresentation& body = remote->Require<CyberwarePresentation>();
            const auto shown = [](const Ref<Renderer>& part) { return part->Enabled(); };
            // all_of is true for an empty list, so a body without leg parts has to be ruled out
            // first.
            return !body.legs.empty() && std::ranges::all_of(body.legs, shown) &&
                   std::ranges::none_of(body.arms, shown);
        };
        co_await Until(onlyLegsShown, "OBSERVER_BODY_VISUALS", 20);

        // Of 24 points of damage 23 get through. The client's ReviewBuild waits for the resulting
        // health of 77, so this hit must come after the final build and must happen once.
        const int before = remote->health->CurrentHealth();
        Check(remote->health->ApplyDamageOnServer(24) &&
                  remote->health->CurrentHealth() == before - 23,
              "SERVER_ARMOR_MITIGATES_DAMAGE");
        // The counts follow two processes in turn: the client leaves, the reconnecting one joins,
        // then that one leaves too.
        co_await AwaitPlayers(1, "FIRST_DISCONNECT", 30);
        co_await AwaitPlayers(2, "RECONNECT", 60);
        co_await AwaitPlayers(1, "FINAL_DISCONNECT", 30);
    }

    /// Implants take days to heal in, and cannot be upgraded meanwhile.
    Routine MatureRegressionFixtures()
    {
        while (!Finished()) {
            for (const Ref<NetworkPlayer>& patient : ServerPlayers()) {
                RecoveryState healed = patient->health->Recovery();
                healed.legsUntil = healed.armsUntil = healed.dermisUntil = healed.reactorUntil = 0;
                // Written only when a healing time was set, so an unchanged state is not set again
                // in every frame.
                if (healed != patient->health->Recovery())
                    TestAccess::Recovery(*patient->health).Set(healed);
            }
            co_await NextFrame();
        }
    }

    Routine VisitClinic()
    {
        Check(Balance() == StartingBalance, "DISPOSABLE_ACCOUNT_FUNDED");
        // Asked for before the trip to the clinic, so it must change neither level nor balance.
        co_await Refused([&] { progress->RequestImplant(Legs, true); });
        Check(Build().legs == 0 && Balance() == StartingBalance, "REMOTE_PURCHASE_REJECTED");

        co_await Travel(Clinic + Vec3{-0.8, 0.12, -0.6});
        Check(progress->NearCyberClinic(), "CLINIC_REACHABLE");
        hud->OpenCyberware();
        Check(hud->CyberwareOpen() && player->ModalOpen(), "MOBILE_IMPLANT_MENU");
        Click(hud, "Мастерская на карте");
        const Ref<SceneObject> tracked = Own<QuestJournal>().Tracked();
        Check(tracked && Distance(tracked->Position(), Clinic) < 0.01f, "FIXED_WORLD_CLINIC_ROUTE");
        Own<CityNavigation>().Close();
        // Opened again because ReviewBuild later reads the menu's power cells and closes it.
        hud->OpenCyberware();
    }

    Routine BuyImplants()
    {
        co_await Purchase(Legs);
        // Repeats the order with the zeros that fitted before the first purchase. The legs must
        // stay at level 1 and the balance at 9,920,000, which is one charge of 80,000.
        co_await Refused([&] { TestAccess::ImplantServerRpc (*progress)(Legs, true, 0, 0); });
        Check(Build().legs == 1 && Balance() == 9'920'000, "STALE_PURCHASE_NO_DOUBLE_CHARGE");
        // Brings the legs to 3 and the others to 1, which uses 3 + 1 + 1 + 1 = 6 cells. One more
        // arms level would need 7, so the request after this loop is refused.
        for (const int slot : std::array{Legs, Legs, Arms, Dermis, Reactor})
            co_await Purchase(slot);

        const int64_t balance = Balance();
        co_await Refused([&] { progress->RequestImplant(Arms, true); });
        Check(Build().arms == 1 && Balance() == balance,
              "CAPACITY_REJECTS_PURCHASE_WITHOUT_CHARGE");
        Check(About(progress->WalkMultiplier(), 1.24f) &&
                  About(progress->StrengthMultiplier(), 1.08f),
              "ACTIVE_MOVEMENT_AND_MELEE_BONUSES");
    }

    Routine SwitchImplants()
    {
        // The mask goes from 15 to 14, so the legs hold bit 1. That frees three cells, enough for
        // the reactor's second level.
        co_await Toggle(Legs, 14);
        Check(About(progress->WalkMultiplier(), 1), "DISABLED_MODULE_LOSES_EFFECT");
        co_await Purchase(Reactor);
        // Arms 1, dermis 1 and reactor 2 use 4 cells; the legs' 3 would make 7. Once the arms are
        // off, mask 12, only 3 are in use and the legs fit again, which gives mask 13.
        co_await Refused([&] { progress->RequestImplant(Legs, false); });
        Check(Build().activeMask == 14, "CAPACITY_REJECTS_REACTIVATION");
        co_await Toggle(Arms, 12);
        co_await Toggle(Legs, 13);
        Check(Balance() == FinalBalance, "FREE_SWITCHES_AND_TOTAL_COST");
    }

    Routine Refused(std::function<void()> request)
    {
        // Kept as a copy, to be compared with whatever notice the request brings.
        const std::string notice(progress->CyberNotice());
        request();
        // A changed notice only ends the wait. Whether the request was really refused is for the
        // caller to check, by level, mask or balance.
        co_await AwaitRefusal(0.7, [&] { return progress->CyberNotice() != notice; });
    }

    Routine ReviewBuild()
    {
        co_await Seconds(0.3);
        const auto cells =
            Where(hud->Object().GetAllInChildren<UiImage>(),
                  [](const UiImage& image) { return image.Name().starts_with("Capacity_"); });
        // All six cells must be lit, matching the 6 used by the final build; the red part of the
        // colour tells a lit cell.
        Check(cells.size() == 6 &&
                  std::ranges::all_of(
                      cells, [](const Ref<UiImage>& cell) { return cell->color.r > 0.6f; }),
              "SIX_POWER_CELLS_MATCH_LOADOUT");
        // Strength is back from 1.08 to 1 because the arms are off; the reactor at level 2 gives
        // the 1.4.
        Check(About(progress->StrengthMultiplier(), 1) &&
                  About(progress->CoolingMultiplier(), 1.4f),
              "FINAL_BUILD_EFFECTS");
        // Comes from the host's hit, which waits for the final build, so this cannot be met before
        // SwitchImplants is through.
        co_await Until([this] { return player->health->CurrentHealth() == 77; },
                       "ARMOR_DAMAGE_REPLICATED", 20);

        if (CommandLine::Has("-zolvan-cyber-visual")) {
            // Buttons without a text child are passed over; a caption may exceed its button's
            // width by 0.1 at most.
            for (const Ref<UiButton>& button : hud->Object().GetAllInChildren<UiButton>())
                if (const auto label = button->Object().GetInChildren<UiText>())
                    Check(TextFits(*label, 0.1f) &&
                              label->PreferredWidth() <= label->Require<UiRect>().Extent().x + 0.1f,
                          "VISIBLE_BUTTON_CAPTION_FITS");
            co_await Shot("menu", {.path = "cyberware-{}.png",
                                   .inCaptureFolder = true,
                                   .leadSeconds = 0,
                                   .settleSeconds = 1,
                                   .line = CaptureLine::None});
        }
        hud->CloseCyberware();
        Check(!player->ModalOpen(), "MENU_CLOSE_RESTORES_CONTROL");
    }

    Routine FireBlaster()
    {
        NetworkCombat& combat = Own<NetworkCombat>();
        // The weapon is awaited after the role request, since the shots below need a firearm.
        Own<NetworkCityRole>().RequestRole(CityRole::Police);
        co_await Until([&] { return combat.HasFirearm(); }, "IMPLANTED_BLASTER_READY", 20);
        for (int pulse = 0; pulse < 5; ++pulse) {
            // Read afresh for each pulse: the next shot is asked for only after this one has taken
            // one round off, so no request is lost among the others.
            const int ammo = combat.Ammo();
            combat.DevelopmentRequest(CombatAction::Shoot, Vec3::Up);
            co_await Until([&] { return combat.Ammo() == ammo - 1; }, "IMPLANTED_BLASTER_PULSE",
                           20);
            co_await Seconds(0.32);
        }
        co_await Until([&] { return combat.Overheated(); }, "IMPLANTED_BLASTER_STILL_OVERHEATS",
                       20);
        co_await Seconds(0.55);
        // Heat is sampled one second apart, after a short pause, and must fall by more than 0.28
        // in that time.
        const float heat = combat.Heat();
        co_await Seconds(1);
        Check(heat - combat.Heat() > 0.28f, "REACTOR_ACCELERATES_REAL_SERVER_COOLING");
        co_await Seconds(3);
    }

    Routine Purchase(int slot)
    {
        // The level before the purchase is also the one that sets the price: legs going from 0 to
        // 1 are priced at level 0. Both values must be read before the request.
        const int previous = Build().Level(slot);
        const int64_t balance = Balance();
        progress->RequestImplant(slot, true);
        co_await Until([&] { return Build().Level(slot) == previous + 1; },
                       fmt::format("PURCHASE_{}_{}", slot, previous + 1), 20);
        Check(Balance() == balance - NetworkProgression::ImplantPrice(slot, previous),
              "EXACT_SERVER_PRICE");
        co_await Seconds(0.6);
    }

    // Here `mask` is the whole mask expected afterwards, not the bit to flip. The false in the
    // request asks for a switch, where Purchase passes true to buy.
    Routine Toggle(int slot, int mask)
    {
        progress->RequestImplant(slot, false);
        co_await Until([&] { return Build().activeMask == mask; }, fmt::format("SWITCH_{}", mask),
                       20);
        co_await Seconds(0.6);
    }

    const CyberwareState& Build() const { return progress->Cyberware(); }

    Ref<NetworkProgression> progress;
};

const bool registered =
    SmokeRegistry::Add<CyberwareSmokeTest>({.flag = "-zolvan-cyber-smoke",
                                            .objectName = "CyberwareSmoke",
                                            .word = "CYBER",
                                            .deadline = 240,
                                            .deadlineFormat = "ZOLVAN_CYBER_TIMEOUT",
                                            .failureFormat = "ZOLVAN_CYBER_FAIL {}",
                                            .timeoutFormat = "TIMEOUT {}",
                                            .takesPort = true});

} // namespace
} // namespace Zolvan
