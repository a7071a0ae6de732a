/*
 * Fights a training dummy with fists, feet and pistol, then optionally another client, and
 * compares health and ammunition with exact values. The steps share one running account: the dummy
 * goes from 100 to 88, 68, 44, 20 and 0, and each step starts from the health and ammunition the
 * last one left. Buttons and Request act as a player would, while DevelopmentRequest sends attacks
 * with a chosen action and aim. In the duel the phone loses and the other client wins, each pacing
 * itself by the health it sees.
 */
#include "engine/core/CommandLine.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiButton.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/conflict/combat/CombatEffects.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/world/environment/WorldClimate.h"
#include "hud/views/CombatHud.h"
#include "hud/views/InventoryView.h"
#include "scenarios/conflict/ConflictSmokeTest.h"

namespace Zolvan {
namespace {

using enum CombatAction;

constexpr const char* DuelFlag = "-zolvan-combat-duel";
constexpr float DummyLine = -208;
// The loser stands here and the winner stops at z -220.7, which leaves 1.3 between them, the same
// gap as for the blows against the dummy.
constexpr Vec3 DuelSpot{-10, 0, -222};

/// A client fights a training dummy, and then, when asked, another client.
class CombatSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        soonSeconds = 4;
        // The braces take the z value formatted by GoTo, as in TRAVEL_-204.
        travel = {.requestLabel = "TRAVEL_{}", .readyLabel = "", .settleSeconds = 0.8};
        if (!OnPhone())
            Press("ClientButton");
        co_await EnterWorld();
        combat = Own<NetworkCombat>();
        Own<NetworkCityRole>().RequestRole(CityRole::Police);
        co_await Soon([&] { return combat->HasFirearm(); }, "POLICE_RECEIVES_WEAPON");

        // Each kind of client has its own lane and dummy, so two running at once don't spoil each
        // other's health counts.
        lane = OnPhone() ? -10 : -20;
        target = Objects::FindByName(OnPhone() ? "CombatTrainer2" : "CombatTrainer0")
                     ->Require<NetworkHealth>();
        // All later health checks are absolute and assume a dummy that starts at 100.
        co_await UntilTargetHas(100, "TARGET_HEALTH_SYNC");
        Daylight(12);

        co_await LandBlows();
        co_await TryWhatMustFail();
        co_await EmptyTheMagazine();
        co_await KnockOut();
        if (CommandLine::Has(DuelFlag)) {
            // Both duellists need the same lane, so the desktop client moves over from -20 to -10.
            lane = DuelSpot.x;
            co_await (OnPhone() ? LoseDuel() : WinDuel());
        }

        WorldClimate::Active()->ClearPreview();
        co_await Leave(1.3);
        Check(Objects::FindAll<CombatEffects>().empty(), "TRANSIENT_EFFECTS_CLEANED_UP");
    }

    // Takes 12, 20 and 24 off the dummy, from 100 to 88, 68 and 44. It leaves 11 rounds and the
    // button references that later steps use.
    Routine LandBlows()
    {
        co_await Approach(-206.7f);
        // Inactive objects are included, so the buttons are found even where the HUD is hidden.
        buttons = player->Object().GetInChildren<CombatHud>(Inactive::Include);
        Check(buttons && combat->Ammo() == 12, "MOBILE_ACTION_BUTTONS_AND_AMMO");
        buttons->punch->Click();
        co_await UntilTargetHas(88, "PUNCH_SERVER_DAMAGE_12");
        Check(combat->BloodHits() == 1 && CombatEffects::BloodBursts() > 0,
              "BLOOD_ON_CONFIRMED_HIT");
        co_await Capture("punch");

        buttons->kick->Click();
        co_await UntilTargetHas(68, "KICK_SERVER_DAMAGE_20");
        co_await Capture("kick");

        buttons->shoot->Click();
        co_await Soon([&] { return target->CurrentHealth() == 44 && combat->Ammo() == 11; },
                      "SHOT_SERVER_DAMAGE_24_AND_AMMO");
        co_await Capture("shoot");
    }

    // Each attempt must leave the dummy at 44, the health from which KnockOut counts on. Only two
    // rounds are spent: one at the wall and one out of the burst.
    Routine TryWhatMustFail()
    {
        Own<InventoryView>().Toggle();
        Check(!combat->Request(Shoot), "NO_ATTACK_WITH_INVENTORY_OPEN");
        Own<InventoryView>().Close();

        int ammo = combat->Ammo();
        // Sent through DevelopmentRequest, because the buttons offer neither an undefined action
        // nor an aim that is not a number.
        combat->DevelopmentRequest(static_cast<CombatAction>(255), Vec3::Back);
        co_await Seconds(0.4);
        combat->DevelopmentRequest(Shoot, {std::nanf(""), 0, 1});
        co_await Seconds(0.4);
        Check(combat->Ammo() == ammo && target->CurrentHealth() == 44,
              "INVALID_ACTION_AND_AIM_REJECTED");

        co_await Approach(-201);
        buttons->punch->Click();
        co_await Seconds(0.65);
        Check(target->CurrentHealth() == 44, "MELEE_RANGE_LIMIT");

        // Moves 8 units to the other side of the dummy, where the backstop is in the way. The
        // round must be spent although no damage is done, which tells a blocked shot from a
        // refused one.
        co_await Approach(-216);
        buttons->shoot->Click();
        co_await UntilAmmoIs(ammo - 1, "WALL_SHOT_CONSUMES_AMMO");
        co_await Seconds(0.3);
        Check(target->CurrentHealth() == 44, "BACKSTOP_BLOCKS_SHOT");

        co_await Approach(-204);
        ammo = combat->Ammo();
        const int attacks = combat->ReceivedAttacks();
        // Twelve requests in one go may cost one round. Aiming up keeps the accepted shot away
        // from the dummy.
        for (int i = 0; i < 12; ++i)
            combat->DevelopmentRequest(Shoot, Vec3::Up);
        co_await UntilAmmoIs(ammo - 1, "SERVER_RATE_LIMIT_SINGLE_ROUND");
        // The wait before this ends at the first round spent, so a second shot let through late
        // would only show after this pause.
        co_await Seconds(0.4);
        Check(combat->Ammo() == ammo - 1 && combat->ReceivedAttacks() == attacks + 1,
              "SPAM_REJECTED");
    }

    // Starts with 9 rounds left, so the first reload also tests topping up a part-used magazine.
    // The shots go upwards and leave the dummy at 44.
    Routine EmptyTheMagazine()
    {
        co_await BeginReload("RELOAD_START");
        Check(!combat->Request(Shoot), "NO_SHOOT_DURING_RELOAD");
        co_await FinishReload("RELOAD_COMPLETES_ON_SERVER");

        // The counter is the ammunition expected after the shot: 11 after the first of twelve, 0
        // after the last.
        for (int left = 11; left >= 0; --left) {
            // Five quick shots would overheat the pistol.
            co_await Until([&] { return combat->Heat() < 0.25f; });
            combat->DevelopmentRequest(Shoot, Vec3::Up);
            co_await UntilAmmoIs(left, fmt::format("AMMO_{}", left));
            // Keeps the shots apart, since requests sent close together are dropped, as the burst
            // above shows.
            co_await Seconds(0.32);
        }

        const int attacks = combat->ReceivedAttacks();
        combat->DevelopmentRequest(Shoot, Vec3::Back);
        co_await Seconds(0.4);
        Check(combat->Ammo() == 0 && combat->ReceivedAttacks() == attacks,
              "EMPTY_MAGAZINE_REJECTED");
        co_await BeginReload("SECOND_RELOAD");
        co_await FinishReload("SECOND_RELOAD_COMPLETE");
    }

    Routine KnockOut()
    {
        // The player still stands at z -204 from the burst test, so only the camera has to be set.
        AimAtDummy();
        buttons->shoot->Click();
        co_await UntilTargetHas(20, "TARGET_NEAR_KNOCKOUT");
        co_await Seconds(0.35);
        buttons->shoot->Click();
        // The second shot would take 24 from the remaining 20, and health stops at 0.
        co_await UntilTargetHas(0, "TARGET_UNCONSCIOUS");
        co_await Capture("knockout");

        const int bloodHits = combat->BloodHits();
        buttons->shoot->Click();
        co_await Seconds(0.4);
        Check(target->CurrentHealth() == 0 && combat->BloodHits() == bloodHits,
              "NO_DAMAGE_OR_BLOOD_ON_UNCONSCIOUS_TARGET");
        co_await UntilTargetHas(100, "TRAINER_RECOVERS", 11);
    }

    Routine LoseDuel()
    {
        co_await GoTo(DuelSpot.z);
        // From here the health helpers watch this player's own body and no longer the dummy.
        target = Own<NetworkHealth>();
        co_await UntilTargetHas(88, "PVP_RECEIVED_PUNCH", 90);
        // A range and not exactly 68, so the wait also ends if a shot has already landed by the
        // time it is polled.
        co_await Until([&] { return target->CurrentHealth() < 69; }, "PVP_RECEIVED_KICK", 8);
        co_await UntilTargetHas(0, "PVP_UNCONSCIOUS", 12);
        Check(!combat->CanActLocally() && !combat->Request(Shoot),
              "UNCONSCIOUS_LOCAL_ACTIONS_BLOCKED");

        const int ammo = combat->Ammo();
        // Request was refused on the client just before. This goes round that refusal to show that
        // the server turns the shot down too.
        combat->DevelopmentRequest(Shoot, Vec3::Forward);
        co_await Seconds(0.5);
        Check(combat->Ammo() == ammo, "UNCONSCIOUS_SERVER_REQUEST_REJECTED");

        co_await Seconds(1.3);
        target->RequestDevelopmentRecovery();
        co_await UntilTargetHas(100, "PLAYER_RECOVERY");
        co_await GoTo(-230);
        // Stays connected a little longer, so that the winner can still see the recovered health.
        co_await Seconds(3);
    }

    Routine WinDuel()
    {
        // The other client must be standing at the duel spot and not merely connected, because the
        // aim below is set once and not corrected.
        co_await Until(
            [this] {
                return Players().size() == 2 &&
                       Distance(RemotePlayer()->Position(), DuelSpot) < 0.7f;
            },
            "ANDROID_READY_FOR_PVP", 100);
        target = RemotePlayer()->Require<NetworkHealth>();
        co_await GoTo(-220.7f);
        Aim({-9.5, 1.5, -218}, target->Position() + Vec3::Up * 1.2f);

        Check(combat->Request(Punch), "PVP_PUNCH_REQUEST");
        co_await UntilTargetHas(88, "PVP_PUNCH_REPLICATED");
        co_await Seconds(0.7);
        Check(combat->Request(Kick), "PVP_KICK_REQUEST");
        co_await UntilTargetHas(68, "PVP_KICK_REPLICATED");
        co_await Seconds(0.9);
        // Carries on from the 68 left by the kick: 24 less each time, with the last shot stopping
        // at 0.
        for (const int health : {44, 20, 0}) {
            Check(combat->Request(Shoot), "PVP_SHOOT_REQUEST");
            co_await UntilTargetHas(health, fmt::format("PVP_SHOT_HEALTH_{}", health));
            co_await Seconds(0.4);
        }

        // Allows time for the shot the unconscious loser tries to fire, which must not have hurt
        // this player.
        co_await Seconds(0.9);
        Check(Own<NetworkHealth>().CurrentHealth() == 100,
              "DEAD_ATTACKER_DID_NOT_DAMAGE_OTHER_PLAYER");
        co_await UntilTargetHas(100, "PVP_RECOVERY_REPLICATED", 8);
    }

    bool OnPhone() const { return mode == "android"; }

    Routine UntilTargetHas(int health, std::string label, double seconds = 4)
    {
        // The target is looked up at each poll, so the same helper serves for the dummy, the
        // opponent and the player itself.
        return Until([this, health] { return target->CurrentHealth() == health; }, std::move(label),
                     seconds);
    }

    Routine UntilAmmoIs(int ammo, std::string label)
    {
        return Soon([this, ammo] { return combat->Ammo() == ammo; }, std::move(label));
    }

    Routine BeginReload(std::string label)
    {
        // The button is clicked when this is called; the returned routine only waits for the
        // reload to show.
        buttons->reload->Click();
        return Soon([this] { return combat->Reloading(); }, std::move(label));
    }

    Routine FinishReload(std::string label)
    {
        return Soon([this] { return !combat->Reloading() && combat->Ammo() == 12; },
                    std::move(label));
    }

    Routine GoTo(float z)
    {
        // Aim switches the camera controller off, so it is switched on again before every journey.
        player->cameraController->SetEnabled(true);
        return Travel({lane, 0, z}, fmt::format("{}", z));
    }

    Routine Approach(float z)
    {
        co_await GoTo(z);
        AimAtDummy();
    }

    void AimAtDummy()
    {
        // Puts the eye 1.6 to the side and 2.5 along z from the player, so at z -206.7 it sits at
        // -204.2, looking past the player at the dummy.
        Aim({lane + 1.6f, 1.55, player->Position().z + 2.5f}, {lane, 1.2, DummyLine});
    }

    /// Attacks go where the camera looks.
    void Aim(Vec3 eye, Vec3 point)
    {
        // Left on, the controller could move the camera away again before the attack is sent.
        player->cameraController->SetEnabled(false);
        player->localCamera->Object().SetPosition(eye);
        player->localCamera->Object().LookAt(point);
    }

    Routine Capture(std::string name)
    {
        // Only the phone takes pictures, but the pause below applies to both and also spaces out
        // the attacks.
        if (OnPhone())
            co_await Shot(name, {.path = "combat-{}.png",
                                 .phoneFile = "combat-{}.png",
                                 .leadSeconds = 0.14,
                                 .settleSeconds = 0.4});
        co_await Seconds(1);
    }

    Ref<NetworkCombat> combat;
    Ref<CombatHud> buttons;
    // The dummy at first; in a duel, the loser's own health or the winner's opponent.
    Ref<NetworkHealth> target;
    // The x coordinate at which GoTo and AimAtDummy place the player and the aim.
    float lane = 0;
};

const bool registered = SmokeRegistry::Add<CombatSmokeTest>({.flag = "-zolvan-combat-smoke",
                                                             .objectName = "CombatSmokeTest",
                                                             .word = "COMBAT",
                                                             .deadline = 210});

} // namespace

} // namespace Zolvan
