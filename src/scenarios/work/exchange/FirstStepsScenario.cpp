/*
 * Leads a new character from the invitation to the first pay, and then tests which vehicles may
 * load cargo. FollowGuide holds the story, and each of its steps starts from the state that the
 * one before it left: the hero exists before a job is taken, the job is active before it is
 * delivered, and the pay waits before it is claimed. The balance read at the start is the measure
 * throughout, so any money that appears too early, or twice, fails a check. The panels are checked
 * for which of them are open and whether the player has control again.
 */
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/economy/work/CityContracts.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/shared/Money.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/work/FirstStepsPanel.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/exchange/ExchangeScenario.h"

namespace Zolvan {
namespace {

constexpr int FirstJob = 0;
constexpr int OtherJob = 4;
/// Its object keeps this name whatever its caption has become.
constexpr const char* JobButton = "Выбрать доставку";
constexpr const char* AcceptButton = "Принять контракт";
constexpr const char* PickupMapButton = "На карте: получение";

// One button of the guide, the job whose briefing it must open, and the label of that check.
struct StoryButton {
    const char* name;
    int job;
    const char* label;
};

// The last entry is the button that later starts the real delivery. Here it is pressed just to see
// its briefing.
constexpr StoryButton StoryButtons[] = {{"Ася · доставка", OtherJob, "GUIDE_TO_GRAPHICS"},
                                        {"Ника · сервис", 2, "GUIDE_TO_CHAT"},
                                        {JobButton, FirstJob, "GUIDE_TO_EVENTS"}};

/// A newcomer's first minutes: the guide, a hero, the briefings, one delivery and its pay.
class FirstStepsScenario final : public ExchangeScenario {
    Routine Scenario() override
    {
        co_await Until([this] { return hud->FirstStepsHintVisible(); }, "NEW_PLAYER_INVITATION");
        Check(!player->ModalOpen() && !hud->FirstStepsOpen(), "INVITATION_DOES_NOT_BLOCK_PLAY");
        // Taken before the guide opens, since the later checks compare the wallet with this value
        // or with it plus the reward.
        balance = Balance();
        key = hud->Find<FirstStepsPanel>()->PreferenceKey();
        guide = hud->Object().FindDescendant("FirstSteps");
        // The key ends with the character's work identity, so one character's dismissal does not
        // hide the invitation from another.
        Check(key.ends_with(Business().WorkIdentity()), "INVITATION_SCOPED_TO_CHARACTER");

        co_await FollowGuide();
        co_await GroundCargoEligibility();
        co_await Leave(2);
    }

    Routine FollowGuide()
    {
        // Runs however the steps below end, a failure included. Without it the stored dismissal
        // would keep the invitation away from the next run, which waits for it first.
        const OnExit inviteAgain([this] {
            Preferences::Remove(key);
            Preferences::Save();
            // The interface may already be gone when the routine is torn down.
            if (hud)
                hud->Close();
        });
        co_await OpenGuide();
        co_await CreateHero();
        TryStoryButtons();
        co_await ContractBriefings();
        co_await AcceptFirstJob();
        co_await KeepFirstJob();
        co_await Deliver();
        co_await CollectPay();
        co_await DismissGuide();
    }

    Routine OpenGuide()
    {
        hud->DismissFirstStepsHint();
        co_await Seconds(0.5);
        // Dismissed looks at the stored value as well as the screen, so a hint that was hidden
        // without being saved would fail.
        Check(Dismissed(), "INVITATION_DISMISS_PERSISTS_FOR_BEGINNER");

        OpenGuideFromMenu();
        co_await Seconds(0.4);
        // The guide must be the one open panel: it takes control from the player while the menu
        // that led to it and the hint are both gone.
        Check(hud->FirstStepsOpen() && player->ModalOpen() && !hud->IsOpen() &&
                  !hud->FirstStepsHintVisible(),
              "GUIDE_MODAL_EXCLUSIVE");
        Check(OnScreen(guide), "GUIDE_FITS_LANDSCAPE");
        CheckTexts(
            guide, [](const UiText& text) { return FitsBothWays(text, 1); },
            [](const UiText&) { return "GUIDE_TEXT_FITS"; });
        co_await Picture("alpha-first-steps", 0, 1);
        // Opening the guide must change neither the wallet nor the contract.
        Check(Balance() == balance && !HasContract(), "GUIDE_GRANTS_NO_MONEY_OR_CONTRACT");
    }

    Routine CreateHero()
    {
        ClickInGuide("Открыть героя");
        Check(hud->IdentityOpen() && !hud->FirstStepsOpen(), "GUIDE_TO_CHARACTER");
        NamedBelow<UiInputField>(hud, "HeroName").SetValue("Альфа Испытатель");
        ClickShown(hud, "Начать жизнь в городе 407");
        // The character is created by the server, so its identity arrives some time after the
        // click.
        co_await Until([this] { return Own<NetworkIdentity>().Created(); },
                       "CHARACTER_CREATED_ON_SERVER");
        hud->CloseIdentity();
        // The guide is opened again so that it shows the state after the creation and not the text
        // from before.
        hud->OpenFirstSteps();
        Check(ShowsText(guide, "Мира ждёт у склада."), "GUIDE_READS_REAL_CHARACTER_STATE");
    }

    void TryStoryButtons()
    {
        // ClickInGuide opens the guide afresh for each entry, because the button before it closed
        // the guide in favour of a briefing.
        for (const auto& [name, job, label] : StoryButtons) {
            ClickInGuide(name);
            Check(hud->ContractBriefingOpen() && !hud->FirstStepsOpen() && player->ModalOpen() &&
                      ShowsText(hud->WorkView(), Text::Upper(CityContracts::Get(job).title)),
                  label);
            hud->CloseWork();
        }

        // The map opens, selects the nearest parking, and closes again as it starts to track it.
        ClickInGuide("К парковке");
        // The map's selection is a point on the ground plane, so the target's height is dropped
        // before the two are compared. They must lie within 0.1 of each other.
        Check(!hud->FirstStepsOpen() && TrackedTarget() && Map().SelectionPosition() &&
                  Distance(*Map().SelectionPosition(), TrackedTarget()->Position().XZ()) < 0.1f,
              "GUIDE_TO_MAP");
        // Clears the route to the parking, so that the briefing checks start without it.
        Map().ClearWaypoint();
        Map().Close();
    }

    Routine ContractBriefings()
    {
        // Remembered so that the map previews below can be shown to leave the tracked target
        // alone.
        const Ref<SceneObject> tracked = TrackedTarget();
        for (int job = 0; job < CityContracts::Count; ++job)
            co_await CheckBriefing(job);

        // The first pass looks at the pickup point and the second at the destination, both of the
        // same job.
        for (const bool delivery : {false, true}) {
            hud->OpenContractBriefing(FirstJob);
            WorkButton(delivery ? "На карте: сдача" : PickupMapButton).Click();
            const Vec3 point =
                delivery ? WorkRoutes::Destination(FirstJob) : WorkRoutes::Pickup(FirstJob);
            Check(Map().IsOpen() && !hud->WorkOpen() && Map().SelectionPosition() &&
                      Distance(*Map().SelectionPosition(), point.XZ()) < 0.1f,
                  fmt::format("BRIEFING_MAP_{}", Text::Flag(delivery)));
            // Gives the server time to react, or a contract or payment that was wrongly caused by
            // the preview could arrive after the check.
            co_await LetServerAct();
            Check(TrackedTarget() == tracked && !HasContract() && Balance() == balance,
                  "PREVIEW_HAS_NO_GAMEPLAY_MUTATION");
            Map().Close();
        }
        hud->CloseWork();
        Check(!player->ModalOpen(), "BRIEFING_RESTORES_CONTROL");
    }

    Routine CheckBriefing(int job)
    {
        hud->OpenContractBriefing(job);
        co_await Seconds(0.3);
        Check(hud->ContractBriefingOpen() && player->ModalOpen(),
              fmt::format("BRIEFING_MODAL_{}", job));
        CheckTexts(
            hud->WorkView(), [](const UiText& text) { return TextFits(text, 1); },
            [job](const UiText& text) {
                return fmt::format("BRIEFING_TEXT_FITS_{}_{}", job, text.Name());
            });
        Check(OnScreen(hud->WorkView()), fmt::format("BRIEFING_BOUNDS_{}", job));

        const int kind = WorkRoutes::Kind(job);
        // Cargo needs a car and a raid needs a role. The newcomer has neither, so the accept
        // button must be disabled for those two kinds and enabled for the others.
        const bool qualified = kind != WorkRoutes::Cargo && kind != WorkRoutes::Raid;
        Check(WorkButton(AcceptButton).interactable == qualified,
              fmt::format("BRIEFING_REQUIREMENTS_{}", job));
        if (job == FirstJob)
            co_await Picture("contract-briefing", 0, 0.5);
    }

    Routine AcceptFirstJob()
    {
        ClickInGuide(JobButton);
        Check(hud->WorkOpen() && !hud->FirstStepsOpen() && !HasContract(),
              "DELIVERY_CHOICE_REQUIRES_ACCEPTANCE");
        Check(hud->ContractBriefingOpen() && !HasContract(), "DETAILS_DO_NOT_ACCEPT_JOB");
        // Granted may repeat this, and the briefing may have closed since the last try. Then the
        // guide is used to bring it back before the button is pressed.
        const auto accept = [this] {
            if (!hud->ContractBriefingOpen())
                ClickInGuide(JobButton);
            WorkButton(AcceptButton).Click();
        };
        co_await Granted(
            accept, [this] { return Holds(FirstJob); }, "FIRST_COURIER_CONTRACT_ACCEPTED");
        hud->CloseWork();
        co_await Seconds(0.4);

        // The compass counts two stages, and "1/2" is the way to the pickup. Deliver expects "2/2"
        // once the parcel is taken.
        Check(CompassShows("1/2") && CompassShows("Первая партия"),
              "COMPASS_SHOWS_SERVER_CONTRACT");
        Check(OnScreen(hud->Object().FindDescendant("ContractCompass")), "COMPASS_FITS_LANDSCAPE");
        co_await Picture("work-compass-active", 0, 1);
        hud->OpenWorkCompass();
        co_await NextFrame();
        // The compass must make way for the map it opens, which takes control from the player.
        Check(player->ModalOpen() && !hud->WorkCompassVisible(),
              "COMPASS_OPENS_MAP_AND_HIDES_IN_MODAL");
        Map().Close();
    }

    Routine KeepFirstJob()
    {
        // The id and the target stand for the active job. Every step below tries to disturb it,
        // and both are compared again afterwards.
        const std::string id = Contract().id;
        const Ref<SceneObject> target = TrackedTarget();
        Check(target, "ACCEPTED_JOB_TRACKED");

        // A second job can still be read and shown on the map while the first is active, but not
        // accepted.
        hud->OpenContractBriefing(OtherJob);
        Check(!WorkButton(AcceptButton).interactable, "ACTIVE_WORK_BLOCKS_SECOND_ACCEPTANCE");
        WorkButton(PickupMapButton).Click();
        Check(Contract().id == id && TrackedTarget() == target, "PREVIEW_PRESERVES_ACTIVE_ROUTE");
        Map().Close();

        hud->OpenWork();
        // This button just opens the confirmation. The contract must survive that, and also the
        // choice to go on working.
        WorkButton("Отказаться").Click();
        co_await NextFrame();
        Check(hud->WorkCancellationOpen() && Contract().id == id, "CANCEL_REQUIRES_CONFIRMATION");
        WorkButton("Продолжить работу").Click();
        co_await Seconds(0.4);
        Check(!hud->WorkCancellationOpen() && Contract().id == id, "KEEP_CONTRACT_PRESERVES_JOB");

        hud->CloseWork();
        // With a job active, the same guide button leads to its route instead of offering the
        // briefing again, so the id has to stay the same.
        ClickInGuide(JobButton);
        Check(!hud->FirstStepsOpen() && Contract().id == id && TrackedTarget(),
              "ACTIVE_JOB_ROUTES_WITHOUT_REPLACEMENT");
        Map().Close();
    }

    Routine Deliver()
    {
        co_await PickUp(FirstJob, "FIRST_PARCEL_PICKED_UP");
        // The compass follows the server's contract, so it may show the new stage a moment after
        // PickUp has seen it.
        co_await CheckAfter(
            0.4, [this] { return CompassShows("2/2"); }, "COMPASS_ADVANCES_AFTER_SERVER_PICKUP");
        co_await WalkDelivery();
        co_await UntilDelivered("FIRST_DELIVERY_COMPLETED", 35);
    }

    Routine CollectPay()
    {
        // The reward is the sum of the credits the server has granted, so no fixed wage is assumed
        // here. With credits of 300 and 200 kopeks the wallet would have to grow by 500.
        int64_t reward = 0;
        for (const WorkCredit& credit : Board().credits)
            reward += credit.amount;
        Check(reward > 0, "FIRST_DELIVERY_HAS_SERVER_REWARD");
        co_await Seconds(0.4);
        Check(CompassShows("ВЫПЛАТЫ") && CompassShows(fmt::to_string(Money::Rubles(reward))),
              "COMPASS_SHOWS_REAL_PENDING_REWARD");
        co_await Picture("work-compass-payment", 0, 1);
        // The pay has been shown for a while by now, yet it must stay unclaimed until the player
        // asks for it.
        Check(Balance() == balance, "COMPASS_DOES_NOT_AUTOCLAIM");
        hud->OpenWorkCompass();
        Check(hud->WorkOpen(), "PAYMENT_COMPASS_OPENS_BOARD");

        hud->CloseWork();
        hud->OpenFirstSteps();
        // The button is found by its object's name, while the changed caption is what the check
        // reads.
        Check(ShownButton(guide, JobButton).Caption().text == "Забрать оплату",
              "GUIDE_POINTS_TO_PENDING_PAYMENT");
        co_await Picture("alpha-first-payment", 0, 1);
        ClickInGuide(JobButton);
        Check(hud->WorkOpen() && !hud->FirstStepsOpen(), "GUIDE_TO_PAYMENT_BOARD");
        // Claims through the board's own button. The wallet must reach the old balance plus the
        // whole reward, so a part payment does not pass.
        co_await Granted([this] { WorkButton("Получить выплаты").Click(); },
                         [&] { return Balance() == balance + reward; }, "FIRST_REWARD_CREDITED");

        hud->CloseWork();
        co_await Seconds(0.7);
        // A second claim is sent directly, without the board's button, to see that the server
        // itself refuses it.
        co_await Refused(Ask("claim"), NothingToClaim, 0.7);
        Check(Balance() == balance + reward, "FIRST_REWARD_NOT_DUPLICATED");
        co_await Until([this] { return !hud->WorkCompassVisible(); },
                       "COMPASS_CLEARS_AFTER_PAYMENT");
    }

    Routine DismissGuide()
    {
        // Or the invitation's earlier dismissal would pass for this one.
        Preferences::Remove(key);
        ClickInGuide("Понятно, в город");
        co_await Seconds(0.5);
        Check(!hud->FirstStepsOpen() && !player->ModalOpen() && Dismissed(),
              "DISMISS_SAVES_AND_RESTORES_CONTROL");
        // Dismissing the guide stops the invitation, but the menu must still be able to open it.
        OpenGuideFromMenu();
        Check(hud->FirstStepsOpen(), "GUIDE_REMAINS_AVAILABLE_FROM_MENU");
        hud->Close();
        Check(!hud->FirstStepsOpen() && !player->ModalOpen(), "CLOSE_CLEARS_GUIDE_MODAL");
    }

    Routine GroundCargoEligibility()
    {
        const Ref<NetworkVehicle> car = FreeOrdinaryCar();
        const Ref<VehicleSeat> seat = car->Seat();
        const Ref<VehiclePhysics> physics = car->Physics();
        co_await Travel(seat->InteractionPosition());
        // The car must have all but stopped before anyone gets in, and its position is later used
        // as the cargo point.
        co_await Until([&] { return physics->SpeedKph() < 1; }, "GROUND_CARGO_CAR_STOPPED");
        // The seat is taken on the server's side, so the client has to wait until its own player
        // shows the same seat.
        Check(seat->TryInteractOnServer(*player->interactor), "GROUND_CARGO_ENTERED");
        co_await Until([&] { return player->VehicleSeat() == seat; },
                       "GROUND_CARGO_DRIVER_REPLICATED");

        // Kept as a fixed point. The first check is made right at the car, so the later refusals
        // can be put down to distance, vehicle type or being on foot.
        const Vec3 point = physics->Position();
        Check(LoadsAt(point), "GROUND_CAR_ACCEPTED_AT_CARGO_POINT");
        Check(!LoadsAt(point + Vec3::Forward * 20), "CARGO_STILL_REQUIRES_PROXIMITY");
        // Both checks borrow the same car and change one flag on it, so nothing else differs from
        // the case that was accepted.
        Check(!LoadsAs(physics->twoWheeler, point), "CARGO_REJECTS_TWO_WHEELER");
        Check(!LoadsAs(physics->watercraft, point), "CARGO_REJECTS_BOAT");

        co_await ExitVehicle(car, "GROUND_CARGO_EXIT", AnswerSeconds);
        // The point is the same as before and the player has merely left the car, so being near it
        // is not enough.
        Check(!LoadsAt(point), "CARGO_REJECTS_PEDESTRIAN");
    }

    bool LoadsAt(Vec3 point) const { return Business().WorkAt(point, WorkRoutes::Cargo); }

    bool LoadsAs(bool& vehicleFlag, Vec3 point) const
    {
        // This changes the live vehicle and not a copy. The guard puts the flag back after the
        // answer has been worked out, and it expects the flag to have been false before.
        vehicleFlag = true;
        const OnExit restore([&vehicleFlag] { vehicleFlag = false; });
        return LoadsAt(point);
    }

    void OpenGuideFromMenu()
    {
        hud->Open();
        hud->ShowMenuPage("Персонаж");
        ClickShown(hud, "История / гараж");
    }

    void ClickInGuide(std::string_view button)
    {
        // Opens the guide each time, so callers need not care which panel the step before left
        // open.
        hud->OpenFirstSteps();
        ClickShown(guide, button);
    }

    bool CompassShows(std::string_view part) const
    {
        // A hidden compass counts as showing nothing, even if its caption still holds the text.
        return hud->WorkCompassVisible() && Text::Contains(hud->WorkCompassCaption(), part);
    }

    bool Dismissed() const
    {
        // Needs both the hidden hint and the stored 1, since either could be true without the
        // other.
        return !hud->FirstStepsHintVisible() && Preferences::GetInt(key) == 1;
    }
    CityNavigation& Map() const { return *hud->Navigation(); }
    Ref<SceneObject> TrackedTarget() const { return hud->Journal()->Tracked(); }

    Ref<SceneObject> guide;
    std::string key; ///< Of the preference that remembers the invitation's dismissal.
    // In kopeks, as read before the guide was opened. It is not updated when the reward arrives.
    int64_t balance = 0;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddFirstSteps(SceneObject& object)
{
    return object.Add<FirstStepsScenario>();
}

} // namespace Zolvan
