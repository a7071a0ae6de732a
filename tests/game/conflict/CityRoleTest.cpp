/*
 * Plays city roles in a hosted game: working on incidents and people, robbery, arrest, prison,
 * defence, patrol and dispatch. NetworkCityRole is the centre: SelectOnServer sets the role, and
 * BeginOnServer starts an action that runs over frames until it ends or is broken off. Outcomes
 * show up in the wallet, the incident and JusticeState, which is kept with the saved character and
 * so outlives Leave and Host. What a test puts into backend.character must be there before Host
 * loads it. The last test checks JusticeState by itself.
 */
#include "engine/net/NetworkManager.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UiText.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "hud/journal/QuestJournal.h"
#include "support/game/GameTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::HasSubstr;
using testing::Not;

class CityRoleTest : public GameTest {
protected:
    // Some timers here run for minutes, so frames are long: 180 s take 3,600 of them.
    CityRoleTest() { frameSeconds = 0.05; }

    void HostAs(CityRole chosen)
    {
        Host();
        Place({0, 0.05, -2});
        ASSERT_TRUE(Role().SelectOnServer(chosen));
    }

    NetworkCityRole& Role() const { return Own<NetworkCityRole>(); }
    int64_t Balance() const { return Own<NetworkWallet>().BalanceKopeks(); }

    /// The room has no ground out there.
    void Hover(Vec3 position)
    {
        // The motor goes off first, or the player would fall away from where TransferCivic puts
        // it.
        player->motor->SetEnabled(false);
        Role().TransferCivic(position);
    }

    CityIncident& AddIncident(IncidentKind kind, bool eventControlled = false)
    {
        SceneObject& object = SceneObject::Create("Incident");
        object.SetPosition(player->Position() + Vec3::Forward * 2);
        object.Add<NetworkObject>();
        CityIncident& incident = object.Add<CityIncident>();
        incident.kind = kind;
        incident.eventControlled = eventControlled;
        incident.visual = object.CreateChild("Visual");
        network->Server().Spawn(object);
        return incident;
    }

    // The wait also ends when the action is broken off, so the caller has to check the outcome
    // itself.
    void Work(const NetworkComponent& target)
    {
        ASSERT_TRUE(Role().BeginOnServer(target.NetObject()));
        Await([&] { return !Role().Busy(); }, 20);
    }
};

TEST_F(CityRoleTest, RolesChangeSlowlyAndSomeOnlyInPerson)
{
    HostAs(CityRole::Medic);
    EXPECT_FALSE(Role().SelectOnServer(CityRole::Police));
    // Outlasts the wait after a change of role. The refusals in the loop start no new wait, since
    // the choice right after them succeeds.
    RunFor(3.1);
    for (const CityRole refused : {CityRole::Army, CityRole::Lawyer, static_cast<CityRole>(7)})
        EXPECT_FALSE(Role().SelectOnServer(refused));
    EXPECT_TRUE(Role().SelectOnServer(CityRole::Police));
}

TEST_F(CityRoleTest, AFirePaysOnceAndComesBack)
{
    HostAs(CityRole::Firefighter);
    const CityIncident& fire = AddIncident(IncidentKind::Fire);
    EXPECT_FALSE(Role().BeginOnServer(AddIncident(IncidentKind::Patient).NetObject()));

    ASSERT_TRUE(Role().BeginOnServer(fire.NetObject()));
    // The fire is at z = 0, so this goes from 2 m to 4.5 m away, too far to go on working.
    Place({0, 0.05, -4.5});
    EXPECT_FALSE(Role().Busy());
    EXPECT_FALSE(fire.Worker());

    Place({0, 0.05, -2});
    Work(fire);
    EXPECT_EQ(Balance(), 80'000);
    EXPECT_FALSE(fire.Available());
    RunFor(180.5);
    EXPECT_TRUE(fire.Available());
}

TEST_F(CityRoleTest, TheBankNeedsAGunAndPaysOnlyAfterTheEscape)
{
    backend.character.items = {{.itemId = WeaponCatalog::PersonalPistol, .quantity = 1}};
    HostAs(CityRole::Bandit);
    const CityIncident& bank = AddIncident(IncidentKind::Bank);
    EXPECT_TRUE(Own<NetworkCityLiving>().AtBank());
    Work(bank);
    EXPECT_FALSE(Own<NetworkCityLiving>().AtBank()) << "it is closed";
    EXPECT_TRUE(Role().CarryingLoot() && bank.AlarmActive());
    Step();
    EXPECT_GT(player->Object().FindDescendant("LootBag")->Up().y, 0.8f) << "it hangs from the hand";
    // Armed and within reach, but still carrying the loot of the first bank.
    EXPECT_FALSE(Role().BeginOnServer(AddIncident(IncidentKind::Bank).NetObject()));

    // Height does not count as an escape: 100 m straight up pays nothing, while 61 m to the side
    // does.
    Hover(bank.Position() + Vec3::Up * 100);
    RunFor(0.3);
    EXPECT_EQ(Balance(), 0);
    Hover(bank.Position() + Vec3::Right * 61);
    RunFor(0.3);
    EXPECT_EQ(Balance(), 500'000);
    EXPECT_EQ(Role().State().stolen, 500'000);

    // The loot is paid out by now and no longer stands in the way; what is missing is the gun in
    // hand.
    Own<NetworkCombat>().EquipOnServer(0);
    EXPECT_FALSE(Role().Eligible(AddIncident(IncidentKind::Bank).NetObject()));
}

TEST_F(CityRoleTest, ACaseRunsFromOffenceToReleaseAcrossReconnects)
{
    backend.character.items = {{.itemId = WeaponCatalog::PersonalPistol, .quantity = 1}};
    HostAs(CityRole::Bandit);
    Work(AddIncident(IncidentKind::Civilian));
    const std::optional<std::string> caseId = Role().State().caseId;
    EXPECT_EQ(Role().WantedSeconds(), 180);
    // Part of the money is gone before the arrest, which then takes what is left and stops at 0.
    ASSERT_TRUE(Own<NetworkWallet>().SpendOnServer(5'000));

    Leave();
    Host();
    EXPECT_EQ(Role().State().caseId, caseId);
    EXPECT_GT(Role().WantedSeconds(), 160);
    ASSERT_TRUE(Role().ArrestOnServer());
    EXPECT_EQ(Balance(), 0);
    EXPECT_EQ(Role().CustodySeconds(), 150);
    EXPECT_FALSE(Role().RecordOffenceOnServer(GameOffence::Assault));
    EXPECT_FALSE(Own<NetworkCombat>().TryAttackOnServer(CombatAction::Shoot, Vec3::Up));
    ASSERT_TRUE(Role().RequestDefenseOnServer());
    const int64_t fullTerm = Role().State().detainedUntil;

    Leave();
    EXPECT_TRUE(JusticeState::Valid(backend.character.justice));
    Host();
    Await([&] { return CivicLocations::InYard(player->Position()); });
    Await([&] { return Role().State().defenseUsed; }, 21);
    EXPECT_EQ(Role().State().detainedUntil, fullTerm - 30);
    EXPECT_FALSE(Role().RequestDefenseOnServer());

    // 150 s of custody less 30 s for the defence make 120, so the release must come within that
    // time.
    Await([&] { return Role().State().charges == 0; }, 120);
    EXPECT_EQ(JusticeState::Now(), fullTerm - 30);
    EXPECT_LT(FlatDistance(player->Position(), CivicLocations::Release), 1);
    EXPECT_EQ(Saved().justice.charges, 0);
}

TEST_F(CityRoleTest, ACaseAndItsTermSurviveAClockThatIsSet)
{
    Host();
    const std::function<bool()> calls[] = {
        [&] { return Role().RecordOffenceOnServer(GameOffence::Assault); },
        [&] { return Role().ArrestOnServer(); },
        [&] { return Role().RequestDefenseOnServer(); },
        [&] { return Role().ReviewDefenseOnServer(nullptr); },
    };
    double step = 3'600;
    for (const auto& call : calls) {
        // exchange returns the old step and stores the next, so the clock jumps by +3,600, -7,200,
        // +14,400 and -28,800 s, one jump before each call.
        Clock::UseManualTime(Clock::Utc() + std::exchange(step, -2 * step));
        ASSERT_TRUE(call());
        RunFor(0.2);
        const JusticeState& stored = Role().State();
        // A case is either wanted or detained, so one end time and one remaining count are 0, and
        // the maximum and the sum pick the live one. The stored end must follow the jump of the
        // clock, or the two sides would differ by an hour or more.
        EXPECT_NEAR(std::max(stored.wantedUntil, stored.detainedUntil) - JusticeState::Now(),
                    Role().WantedSeconds() + Role().CustodySeconds(), 1);
    }
    EXPECT_NEAR(Role().CustodySeconds(), 120 - 22, 3);

    Leave();
    // By this clock the stored end is now more than a day away. Loading must not hand that out as
    // custody but keep it near 118 s.
    Clock::UseManualTime(Clock::Utc() - 86'400);
    Host();
    EXPECT_NEAR(Role().CustodySeconds(), 118, 2);
    // Set back again while the game runs, and the release still comes in time, so the countdown
    // does not hang on the clock.
    Clock::UseManualTime(Clock::Utc() - 3'600);
    Await([&] { return !Role().Detained(); }, 121);
}

TEST_F(CityRoleTest, ACaseThatMakesNoSenseIsDroppedAndTheCharacterLoads)
{
    backend.character.justice = {.charges = 8};
    Host();
    EXPECT_EQ(Role().State(), JusticeState());
}

TEST_F(CityRoleTest, WantedTimeRunsOutAndAContractCountsFromItsPickup)
{
    Host();
    // The 180 s count from the pickup. After 200 s they are over, a pickup in the future is
    // refused, and after 170 s there are 10 s left.
    EXPECT_FALSE(Role().RecordContractOffence(JusticeState::Now() - 200));
    EXPECT_FALSE(Role().RecordContractOffence(JusticeState::Now() + 5));
    ASSERT_TRUE(Role().RecordContractOffence(JusticeState::Now() - 170));
    EXPECT_EQ(Role().WantedSeconds(), 10);
    RunFor(10.3);
    EXPECT_EQ(Role().State(), JusticeState());
}

TEST_F(CityRoleTest, AnActionOnAPlayerWhoLeavesIsBrokenOff)
{
    HostAs(CityRole::Medic);
    NetworkHealth& patient = *SpawnBystander(player->Position() + Vec3::Right * 2).health;
    patient.ApplyDamageOnServer(100);
    Work(patient);
    EXPECT_EQ(patient.CurrentHealth(), 100);

    patient.ApplyDamageOnServer(1);
    ASSERT_TRUE(Role().BeginOnServer(patient.NetObject()));
    RunFor(1);
    // The patient leaves in the middle of the treatment; progress must fall to 0 and not wait for
    // a target that is gone.
    patient.NetObject()->Despawn();
    RunFor(0.5);
    EXPECT_EQ(Role().Progress(), 0);
    EXPECT_EQ(Role().Notice(), "Действие прервано: цель недоступна или слишком далеко");
}

TEST_F(CityRoleTest, AnOfficerArrestsOnlyTheWantedAndALawyerIsPaidForOneDefence)
{
    HostAs(CityRole::Police);
    auto& suspect = SpawnBystander(player->Position() + Vec3::Right * 2).Require<NetworkCityRole>();
    EXPECT_FALSE(Role().BeginOnServer(suspect.NetObject()));
    ASSERT_TRUE(suspect.RecordOffenceOnServer(GameOffence::Bank));
    Work(suspect);
    EXPECT_TRUE(suspect.InPrison() && CivicLocations::InYard(suspect.Position()));
    EXPECT_FALSE(suspect.Require<NetworkHealth>().ApplyDamageOnServer(1));
    EXPECT_EQ(Balance(), 0);

    Hover(CivicLocations::LegalDesk);
    ASSERT_TRUE(Role().SelectOnServer(CityRole::Lawyer));
    // The work below is done from this same place, so the refusal is due to the missing request
    // and not to the distance.
    Hover(suspect.Position() + Vec3::Back * 3.5f);
    EXPECT_FALSE(Role().BeginOnServer(suspect.NetObject())) << "No defence was asked for";
    ASSERT_TRUE(suspect.RequestDefenseOnServer());
    const int64_t fullTerm = suspect.State().detainedUntil;
    // Unaided, a defence is settled within 21 s, as the case test shows. The lawyer starts shortly
    // before that, and the work keeps the defence open until it is done.
    RunFor(19);
    Work(suspect);
    EXPECT_EQ(suspect.State().detainedUntil, fullTerm - 75);
    EXPECT_EQ(Balance(), 20'000);
    EXPECT_FALSE(Role().BeginOnServer(suspect.NetObject()));
}

TEST_F(CityRoleTest, NoLawyerKeepsADefenceWaiting)
{
    Host();
    Hover(CivicLocations::LegalDesk);
    ASSERT_TRUE(Role().SelectOnServer(CityRole::Lawyer));
    Hover(CivicLocations::Cell + Vec3::Back * 3);
    // Leaves a defence in the lawyer's hands past its own time: 19 s of waiting and 2 s of work
    // are 21. It is still pending then, because the lawyer is at work.
    const auto hold = [&] {
        auto& prisoner = SpawnBystander(CivicLocations::Cell).Require<NetworkCityRole>();
        EXPECT_TRUE(prisoner.RecordOffenceOnServer(GameOffence::Bank) &&
                    prisoner.ArrestOnServer() && prisoner.RequestDefenseOnServer());
        RunFor(19);
        EXPECT_TRUE(Role().BeginOnServer(prisoner.NetObject()));
        RunFor(2);
        EXPECT_TRUE(prisoner.DefensePending());
        return Ref(prisoner);
    };

    const Ref<NetworkCityRole> abandoned = hold();
    Role().CancelOnServer();
    RunFor(0.2);
    EXPECT_TRUE(abandoned->State().defenseUsed);

    const Ref<NetworkCityRole> passedOn = hold();
    // This condition also acts: at every look it drops the work and begins again. The defence must
    // be settled within 11 s all the same, so restarts do not buy time, and no fee is paid.
    const auto startAfresh = [&] {
        Role().CancelOnServer();
        Role().BeginOnServer(passedOn->NetObject());
        return passedOn->State().defenseUsed;
    };
    Await(startAfresh, 11);
    EXPECT_EQ(Balance(), 0);
}

TEST_F(CityRoleTest, ARobberWhoLeavesClosesTheBankAndStaysWanted)
{
    backend.character.items = {{.itemId = WeaponCatalog::PersonalPistol, .quantity = 1}};
    HostAs(CityRole::Bandit);
    const CityIncident& bank = AddIncident(IncidentKind::Bank);
    ASSERT_TRUE(Role().BeginOnServer(bank.NetObject()));
    // Leaves before the robbery is done, yet the offence is in the saved character and the bank
    // closes for 60 s.
    player->NetObject()->Despawn();
    Step();
    EXPECT_FALSE(bank.Worker());
    EXPECT_EQ(bank.CooldownSeconds(), 60);
    EXPECT_TRUE(Saved().justice.Has(GameOffence::Bank));
}

TEST_F(CityRoleTest, ABoughtJacketShowsWheneverNoUniformCoversIt)
{
    backend.character.ownedOutfits = backend.character.equippedOutfit = 1;
    Host();
    const Color burgundy = Own<NetworkWardrobe>().redJacket->MainColor();
    Renderer& garment = player->Object().Find("Visual/GarmentLOD0")->Require<Renderer>();
    // Reads the tint afresh at every call, since changes of role alter it.
    const auto tint = [&] { return garment.SlotProperties(0).GetColor("_Color"); };
    EXPECT_EQ(tint(), burgundy);

    ASSERT_TRUE(Role().SelectOnServer(CityRole::Medic));
    RunFor(3.1);
    const auto uniform = tint();
    EXPECT_NE(uniform, burgundy);
    Own<NetworkWardrobe>().RefreshAppearance();
    Step();
    EXPECT_EQ(tint(), uniform) << "as after a change of jackets";
    ASSERT_TRUE(Role().SelectOnServer(CityRole::Citizen));
    Step();
    EXPECT_EQ(tint(), burgundy);
}

TEST_F(CityRoleTest, APatrolNeedsEightUnbrokenSecondsAtEachCheckpoint)
{
    Host();
    Hover(CivicLocations::Recruit);
    ASSERT_TRUE(Role().SelectOnServer(CityRole::Army));
    ASSERT_TRUE(Role().ArmyOnServer(NetworkCityRole::Patrol));
    Hover(Role().ArmyTarget());
    // One second short of the eight. Leaving drops the count to 0 and the patrol stays at step 0,
    // as the loop confirms.
    RunFor(7);
    Hover(CivicLocations::Recruit);
    RunFor(0.3);
    EXPECT_EQ(Role().ArmyProgress(), 0);

    for (int step = 0; step < 3; ++step) {
        EXPECT_EQ(Role().ArmyStep(), step);
        Hover(Role().ArmyTarget());
        RunFor(8.5);
    }
    EXPECT_EQ(Balance(), 60'000);
    Hover(CivicLocations::Recruit);
    EXPECT_FALSE(Role().ArmyOnServer(NetworkCityRole::Delivery));
}

TEST_F(CityRoleTest, ACrewDrivesOutWaitsAndReturnsWhileTheBankIsClosed)
{
    Host();
    CityIncident& bank = AddIncident(IncidentKind::Bank);
    SceneObject& object = SceneObject::Create("Call");
    Ref<CityDispatch> call;
    {
        const ActivationHold hold;
        object.Add<NetworkObject>();
        call = object.Add<CityDispatch>();
        call->incident = AddIncident(IncidentKind::Criminal, true);
        call->bank = bank;
        // The repeated point is a leg of length 0. Sample(9) goes 7 along the first leg, nothing
        // on the second and 2 into the third, which gives {57, 0, 2}.
        call->route = {{50, 0, 0}, {57, 0, 0}, {57, 0, 0}, {57, 0, 7}};
    }
    network->Server().Spawn(object);
    EXPECT_EQ(call->Sample(9).origin, (Vec3{57, 0, 2}));

    ASSERT_TRUE(call->StartOnServer());
    EXPECT_TRUE(!bank.Available() && bank.AlarmActive());
    QuestJournal& journal = Own<QuestJournal>();
    journal.Toggle();
    EXPECT_THAT(journal.Listing(), HasSubstr("Недоступно\n"));
    EXPECT_THAT(journal.detail->text, Not(HasSubstr("Выберите роль")));
    journal.Select(1);
    EXPECT_THAT(journal.detail->text, HasSubstr("Выберите роль"));
    // The crew is still at work after 46 s, on its way back after 48 s and gone after 50 s. The
    // bank is open again while the crew is returning, not just when it has left.
    RunFor(46);
    EXPECT_EQ(call->Phase(), DispatchPhase::Assisting);
    RunFor(2);
    EXPECT_EQ(call->Phase(), DispatchPhase::Returning);
    EXPECT_TRUE(bank.Available());
    RunFor(2);
    EXPECT_FALSE(call->Active());
}

TEST(JusticeState, ContradictoryStoredCasesAreRefused)
{
    const JusticeState wanted{.caseId = std::string(32, 'a'), .charges = 5, .wantedUntil = 1000};
    const JusticeState held{
        .caseId = wanted.caseId, .charges = 1, .detainedUntil = 1150, .bookingUntil = 1030};
    EXPECT_TRUE(JusticeState::Valid(wanted) && JusticeState::Valid(held) &&
                JusticeState::Valid({.caseId = ""}));

    // Takes the state by value and changes a single field of it, so a refusal can be laid to that
    // field.
    const auto refused = [](JusticeState state, auto field, auto value) {
        state.*field = value;
        return !JusticeState::Valid(state);
    };
    EXPECT_TRUE(refused(wanted, &JusticeState::charges, 8));
    EXPECT_TRUE(refused(wanted, &JusticeState::caseId, "not a case"));
    EXPECT_TRUE(refused(wanted, &JusticeState::defenseUsed, true));
    // A suspect cannot be wanted and held at once.
    EXPECT_TRUE(refused(held, &JusticeState::wantedUntil, 1000));
    EXPECT_TRUE(refused(held, &JusticeState::detainedUntil, 1631));
    EXPECT_TRUE(refused(held, &JusticeState::reviewAt, 999));
    EXPECT_TRUE(refused({}, &JusticeState::stolen, 1));
}

} // namespace
} // namespace Zolvan
