#include "hud/CompactCityHud.h"

#include "engine/core/RecordJson.h"
#include "engine/input/InputScript.h"
#include "engine/os/Window.h"
#include "engine/ui/Ui.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/work/CityContracts.h"
#include "game/population/places/CityDestination.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/StarterJourney.h"
#include "game/world/WorldArtDirection.h"
#include "hud/HudPanel.h"
#include "hud/devtools/DevelopmentDiagnostics.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/GameMenu.h"
#include "hud/panels/city/LivingPanel.h"
#include "hud/panels/work/WorkCancellationPanel.h"
#include "hud/views/CityRoleHud.h"
#include "hud/views/InventoryView.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"
#include "support/game/TestChunks.h"

namespace Zolvan {
namespace {

// The ratios are 16:9, 20:9 and 4:3. A layout that fits one of them may still overflow in width or
// height on another.
constexpr Vec2 Screens[] = {{1280, 720}, {2400, 1080}, {1024, 768}};

/// With an order under way, offers and pay, so that the work views have something to show.
WorkBoard BusyBoard()
{
    // The expiry below is counted from this time, so the order always has 900 seconds left when
    // the board is made.
    WorkBoard board{.serverNow = Clock::UnixSeconds()};
    board.active = {
        .id = "order", .status = "accepted", .reward = 40'000, .expires = board.serverNow + 900};
    // Both offers carry the same id, so they can fill a list but not serve a test that must tell
    // offers apart.
    board.offers.assign(2, {.id = "offer", .employer = "shop", .status = "open", .reward = 30'000});
    board.credits.push_back({.amount = 40'000});
    return board;
}

// Tests rely on SetUp having left a hosted session with an accepted order. Those that need a
// player without one clear or replace the intercept and then wait for the change to arrive.
class CompactCityHudTest : public GameTest {
protected:
    void SetUp() override
    {
        // Set before Host so that even the first work request gets the busy board. The board is
        // built anew for each request, which keeps its time and expiry current. Requests to other
        // paths get no answer from here.
        backend.intercept = [](const StandInBackend::Request& request) {
            return request.path.starts_with("/internal/work/")
                       ? std::optional(StandInBackend::Reply{200, RecordJson::ToJson(BusyBoard())})
                       : std::nullopt;
        };
        Ui::Install();
        WorldArtDirection::DevelopmentShowImplants();
        Host();
        // Both references belong to the session that Host has just started. A test that leaves and
        // hosts again must fetch the ones it uses once more.
        hud = Own<CompactCityHud>();
        map = hud->Navigation();
    }

    ~CompactCityHudTest() override
    {
        // Done in the destructor so that it also happens when a test stops at a fatal assertion.
        // Otherwise the next test would start with this one's last screen size and with implants
        // showing.
        WorldArtDirection::DevelopmentShowImplants(false);
        Window::Resize(int(screenBefore.x), int(screenBefore.y));
    }

    // Queues one input command and runs the game until the script is idle, so the input has been
    // played when this returns. A fatal assertion leaves only this function: the calling test is
    // marked as failed but carries on.
    void Play(const std::string& command)
    {
        ASSERT_TRUE(InputScript::Shared().Queue(command));
        ASSERT_TRUE(RunUntil([] { return InputScript::Shared().Idle(); }));
    }

    /// With a finger, so that whatever lies over the control gets the tap instead.
    void Tap(std::string_view name)
    {
        // The search starts at the player, not at the HUD, so controls outside the HUD can be
        // tapped too. The first control with the name wins, which matters when a name occurs
        // twice.
        for (const auto& control : player->Object().GetAllInChildren<UiControl>()) {
            if (control->Name() == name) {
                // The script takes fractions of the window, not pixels. A control centred on 640,
                // 180 in a 1280 x 720 window becomes "tap 0.5 0.25".
                const Vec2 point = control->Frame().ScreenCenter() / Window::Size();
                return Play(fmt::format("tap {} {}", point.x, point.y));
            }
        }
        ADD_FAILURE() << "No control named " << name;
    }

    // Finds a button by the whole caption, not a part of it, and searches the HUD only. It throws
    // when no text matches, which one test uses to show that a prompt is absent.
    UiButton& Captioned(std::string_view caption) const
    {
        for (const auto& text : hud->Object().GetAllInChildren<UiText>())
            if (text->text == caption)
                return *text->Object().GetInParents<UiButton>();
        throw std::runtime_error("No button says " + std::string(caption));
    }

    void PutAClubAndABankHere()
    {
        // Club and bank share the player's own position, so the prompts of both are due at the
        // same moment.
        const Vec3 spot = player->Position();
        Own<NetworkLifestyle>().catalog = std::make_shared<CityVenueCatalog>(
            CityVenueCatalog{{{.title = "Клуб", .entrance = spot}}});
        auto& places = Own<NetworkCityLiving>().catalog;
        // The bank is added to a copy, which then replaces the pointer, so whoever else holds the
        // old catalogue does not see it change. The type is stripped of const and reference to
        // make that copy writable.
        auto withBank = std::make_shared<std::remove_cvref_t<decltype(*places)>>(*places);
        withBank->banks.push_back({"Банк", spot});
        places = withBank;
    }

    // Gives the view of the first open panel. Call it only while a panel is open, as there is
    // nothing to return otherwise. The map, the journal and the backpack are not looked at.
    SceneObject& OpenView() const
    {
        const auto open = std::ranges::find_if(hud->Panels(), &HudPanel::IsOpen);
        return *(open != hud->Panels().end() ? (*open)->View() : nullptr);
    }

    // Map, journal and backpack are not among the panels, so each adds one when open: a panel
    // together with the map gives 2. The services view of CityRoleHud is not added here.
    int OpenViews() const
    {
        return int(std::ranges::count_if(hud->Panels(), &HudPanel::IsOpen)) + map->IsOpen() +
               hud->Journal()->IsOpen() + Own<InventoryView>().IsOpen();
    }

    // Checks two different failures: a graphic that reaches past the screen, and a text that needs
    // more height than its frame has even though the frame itself is on screen.
    static void ExpectReadable(const SceneObject& view)
    {
        // The margin lets a graphic that ends exactly at the edge pass despite rounding.
        const Rect screen = Rect::Between({}, Window::Size()).Grown(0.5f);
        for (const auto& graphic : view.GetAllInChildren<UiGraphic>())
            for (const Vec2 corner : graphic->Frame().ScreenCorners())
                EXPECT_TRUE(screen.Contains(corner)) << graphic->Object().Path();
        // An empty text counts as height 0, so its frame may be of any size. A text that needs
        // 20.05 passes in a frame of 20, one that needs 20.2 does not.
        for (const auto& text : view.GetAllInChildren<UiText>())
            EXPECT_LE(text->text.empty() ? 0 : text->PreferredHeight(),
                      text->Frame().Extent().y + 0.1f)
                << text->text;
    }

    // Read while the fixture is constructed, before any test can resize the window.
    const Vec2 screenBefore = Window::Size();
    Ref<CompactCityHud> hud;
    Ref<CityNavigation> map;
};

TEST_F(CompactCityHudTest, EveryPanelIsModalFitsTheScreenAndYieldsToEscape)
{
    // The order and offers must have arrived first, or the work panels would be measured while
    // empty.
    Await([&] { return Own<NetworkBusiness>().WorkReady() && !Own<NetworkBusiness>().WorkBusy(); });
    hud->Find<WorkCancellationPanel>()->Ask();
    for (const Vec2 screen : Screens) {
        Window::Resize(int(screen.x), int(screen.y));
        for (HudPanel* panel : hud->Panels()) {
            ASSERT_TRUE(panel->View());
            SCOPED_TRACE(fmt::format("{} at {} x {}", panel->View()->Name(), screen.x, screen.y));
            // Nothing is open at this point, so the toggle opens the journal. The panel then has a
            // view to displace, and a count of 1 shows that it did.
            hud->Journal()->Toggle();
            panel->Open();
            EXPECT_TRUE(panel->IsOpen() && player->ModalOpen());
            EXPECT_EQ(OpenViews(), 1);
            ExpectReadable(*panel->View());

            // A briefing or a confirmation steps back to the view that it came from.
            Play("key Escape");
            EXPECT_FALSE(panel->IsOpen());
            // For a panel with nothing to step back to, this second press finds no open view and
            // must not open one.
            Play("key Escape");
            EXPECT_EQ(OpenViews(), 0);
            EXPECT_TRUE(player->CanUseActions());
        }
    }
}

TEST_F(CompactCityHudTest, AnyViewReplacesAnyOtherAndHoldsThePlayerUntilItCloses)
{
    Await([&] { return Own<NetworkBusiness>().WorkReady() && !Own<NetworkBusiness>().WorkBusy(); });
    hud->Find<WorkCancellationPanel>()->Ask();
    struct View {
        std::string name;
        std::function<void()> open;
        std::function<void()> close;
        std::function<bool()> isOpen;
    };
    // Wraps views of unrelated classes into one shape by binding their member functions to the
    // object's address. The objects must therefore outlive the list.
    const auto row = [](std::string name, auto& view, auto open, auto close, auto isOpen) {
        return View{std::move(name), std::bind_front(open, &view), std::bind_front(close, &view),
                    std::bind_front(isOpen, &view)};
    };
    std::vector<View> views = {
        row("map", *map, &CityNavigation::Open, &CityNavigation::Close, &CityNavigation::IsOpen),
        row("journal", *hud->Journal(), &QuestJournal::Toggle, &QuestJournal::Close,
            &QuestJournal::IsOpen),
        row("backpack", Own<InventoryView>(), &InventoryView::Toggle, &InventoryView::Close,
            &InventoryView::IsOpen),
        row("services", Own<CityRoleHud>(), &CityRoleHud::Toggle, &CityRoleHud::Close,
            &CityRoleHud::PanelOpen),
    };
    for (HudPanel* panel : hud->Panels())
        views.push_back(row(panel->View()->Name(), *panel, &HudPanel::Open, &HudPanel::Close,
                            &HudPanel::IsOpen));

    for (const View& first : views) {
        for (const View& second : views) {
            // A view is not paired with itself, because for those opened by Toggle the second call
            // would close it again.
            if (&first == &second)
                continue;
            SCOPED_TRACE(first.name + ", then " + second.name);
            first.open();
            second.open();
            EXPECT_TRUE(!first.isOpen() && second.isOpen());
            // The first view has already been replaced, so closing it again must not release the
            // hold that the second one now has on the player.
            first.close();
            EXPECT_FALSE(player->CanUseActions());
            second.close();
            EXPECT_TRUE(player->CanUseActions());
        }
        first.open();
        // The login panel is not in the list of views but follows the same rule in both
        // directions: it closes an open view, and opening a view hides it.
        hud->Connection()->OpenPanel();
        EXPECT_FALSE(first.isOpen()) << first.name;
        first.open();
        EXPECT_FALSE(hud->LoginPanelVisible()) << first.name;
        first.close();
    }
}

TEST_F(CompactCityHudTest, EveryTabFitsTheScreen)
{
    // Tabs are tapped in order without reopening the panel, so each tap starts from the page that
    // the last one left. The three "Далее →" therefore walk three pages further through one list
    // of contracts.
    const std::pair<std::function<void()>, std::vector<const char*>> panels[] = {
        {[&] { hud->OpenIdentity(); }, {"Навыки"}},
        {[&] { hud->OpenDevelopment(); }, {"Карьера", "Бокс", "Тир", "Навыки"}},
        {[&] { hud->OpenCivic(0); }, {"Моё дело", "Юридическая помощь"}},
        {[&] { hud->OpenLiving(0); }, {"Банковский счёт", "Работа в зоопарке"}},
        {[&] { hud->OpenEvents(); }, {"Гонки · ПТ", "Бокс · СБ", "Футбол · ВС"}},
        {[&] { hud->OpenContracts(-1); },
         {"ContractCategory2", "ContractSuitable", "ContractCategory0", "Далее →", "Далее →",
          "Далее →"}},
    };
    for (const Vec2 screen : Screens) {
        Window::Resize(int(screen.x), int(screen.y));
        for (const auto& [open, tabs] : panels) {
            open();
            for (const char* tab : tabs) {
                SCOPED_TRACE(tab);
                Tap(tab);
                ExpectReadable(OpenView());
            }
        }
        // Stops at the first number that is not valid, so this covers all contracts only while
        // their numbers run from 0 without gaps.
        for (int contract = 0; CityContracts::Valid(contract); ++contract) {
            hud->OpenContractBriefing(contract);
            ExpectReadable(OpenView());
        }
    }
}

TEST_F(CompactCityHudTest, EveryQuizQuestionOfTheDayFitsAndTakesOneAnswer)
{
    const NetworkProgression& progression = Own<NetworkProgression>();
    hud->OpenEvents();
    RunFor(1);
    Tap("Участвовать");
    // A kind other than 0 means that the server has started the event. Checking the step before
    // that would read the state from before the quiz.
    Await([&] { return progression.EventRun().kind != 0; });
    for (int question = 0; question < 5; ++question) {
        RunFor(1);
        // The step counts the answers given so far: it is 0 at the first question and 4 at the
        // last.
        ASSERT_EQ(progression.EventRun().step, question);
        ExpectReadable(OpenView());
        UiButton& answer = OpenView().Find("Quiz/QuizAnswer0")->Require<UiButton>();
        answer.Click();
        // No frame has run since the click, so the button must go dim by itself at once and not
        // wait for the server's reply. A double press then cannot answer twice.
        EXPECT_FALSE(answer.interactable);
    }
    RunFor(1);
    EXPECT_TRUE(OpenView().Find("Calendar")->ActiveSelf());
    ExpectReadable(OpenView());
    EXPECT_FALSE(Captioned("Квиз пройден").interactable);

    // Its notice of the reward stands: there is nothing left to cancel.
    EXPECT_FALSE(Captioned("Отменить участие").interactable);
    // Goes past the dim button straight to the request, to show that even then the reward notice
    // is not overwritten.
    Own<NetworkProgression>().RequestCancelEvent();
    RunFor(0.5);
    EXPECT_TRUE(progression.EventNotice().starts_with("Квиз 407"));
}

TEST_F(CompactCityHudTest, OnlyAMarkerSetForAnArmyOrderFollowsIt)
{
    backend.intercept = {};
    // The army order is to be taken with no other job under way, so the accepted order from SetUp
    // has to be gone first.
    Await([&] { return !Own<NetworkBusiness>().ContractActive(); });
    hud->Close();
    NetworkCityRole& role = Own<NetworkCityRole>();
    AddBox(CivicLocations::NorthBase + Vec3::Down, {200, 2, 200});
    Place(CivicLocations::Recruit);
    ASSERT_TRUE(role.SelectOnServer(CityRole::Army) && role.ArmyOnServer(NetworkCityRole::Patrol));

    // Presses the button with this caption in the civic panel and returns the marker that the
    // journal tracks afterwards. The map is closed again so that it does not stay open over the
    // following steps.
    const auto routeBy = [&](std::string_view caption) {
        hud->OpenCivic(0);
        for (const auto& button : OpenView().GetAllInChildren<UiButton>())
            if (button->Caption().text == caption)
                button->Click();
        Step(2);
        map->Close();
        return hud->Journal()->Tracked();
    };
    const Vec3 firstCheckpoint = role.ArmyTarget();
    // This marker is kept on purpose. After the first checkpoint the same object is read again,
    // which proves that it moved and was not merely replaced by a new one.
    const Ref<SceneObject> marker = routeBy("Показать цель наряда");
    EXPECT_EQ(marker->Position(), firstCheckpoint);

    Place(firstCheckpoint);
    Await([&] { return role.ArmyStep() == 1; });
    Step();
    EXPECT_EQ(marker->Position(), role.ArmyTarget());
    // A marker set for the supply base keeps to that base although the army order is still
    // running.
    EXPECT_EQ(routeBy("Южная база · карта")->Position(), CivicLocations::Supply);

    ASSERT_TRUE(routeBy("Показать цель наряда"));
    role.CancelArmy();
    RunFor(1);
    EXPECT_FALSE(hud->Journal()->Tracked()) << "It ends with the order";
    // Without an order the same button leads to the recruiting desk. That marker does not belong
    // to an order, so it must survive the next second, unlike the one before it.
    EXPECT_EQ(routeBy("Показать цель наряда")->Position(), CivicLocations::Recruit);
    RunFor(1);
    EXPECT_TRUE(hud->Journal()->Tracked()) << "The next one is taken there";
}

TEST_F(CompactCityHudTest, TheCivicPromptAppearsWhereItsDeskEnrols)
{
    backend.intercept = {};
    Await([&] { return !Own<NetworkBusiness>().ContractActive(); });
    hud->Close();
    NetworkCityRole& role = Own<NetworkCityRole>();
    const auto saysOffer = [](const Ref<UiText>& text) {
        return text->text == "Армия / юридическое бюро";
    };
    for (const auto& [desk, offered] : {std::pair(CivicLocations::Recruit, CityRole::Army),
                                        {CivicLocations::LegalDesk, CityRole::Lawyer}}) {
        AddBox(desk + Vec3::Down, {40, 2, 40});
        // The distances lie on both sides of the desk's reach and are walked from the outside in,
        // so that a refusal can be seen before enrolment succeeds.
        for (const float metres : {11.5f, 9.2f, 8.8f}) {
            Place(desk + Vec3::Right * metres);
            RunFor(3); // Roles change no faster.
            const auto texts = hud->Object().GetAllInChildren<UiText>();
            // Compares the number of prompts with the server's verdict: 0 with a refusal, 1 with
            // an acceptance. The reach itself is not written here, so changing it on one side only
            // makes this fail.
            EXPECT_EQ(std::ranges::count_if(texts, saysOffer), role.SelectOnServer(offered))
                << metres;
        }
        // Makes sure that at least one distance was accepted. Otherwise the comparison above could
        // pass with no prompt and no enrolment at all.
        EXPECT_EQ(role.Role(), offered);
    }
    Place(CivicLocations::Supply);
    EXPECT_ANY_THROW(Captioned("Армия / юридическое бюро")) << "There is no delivery to hand in";
}

TEST_F(CompactCityHudTest, TwoPromptsAtOnceDoNotCoverEachOther)
{
    hud->Close();
    PutAClubAndABankHere();
    Step(2);

    // A finger tap goes to whatever is on top, so if one prompt covered the other, the wrong view
    // or none would open.
    Tap("Войти");
    EXPECT_TRUE(hud->LifestyleOpen());
    Play("key Escape");
    Tap("Банк / смотритель");
    EXPECT_TRUE(hud->LivingOpen());
}

TEST_F(CompactCityHudTest, AButtonIsDimWhileItsPressWouldBeLost)
{
    PutAClubAndABankHere();
    // Pays for both deposits: a button of 100 ₽ moves 10'000, so amounts are in hundredths of a
    // rouble.
    Own<NetworkWallet>().CreditOnServer(20'000);
    hud->OpenLiving(LivingPanel::Bank);
    UiButton& deposit = Captioned("Внести 100 ₽");
    for (int presses = 1; presses <= 2; ++presses) {
        ASSERT_TRUE(RunUntil([&] { return deposit.interactable; }));
        deposit.Click();
        Step(2);
        // The money has already arrived, yet the button stays dim because the server would not
        // take another press so soon. The next round waits until it is bright again.
        EXPECT_FALSE(deposit.interactable);
        EXPECT_EQ(Own<NetworkCityLiving>().State().bank, presses * 10'000);
    }

    hud->Close();
    Step(2);
    EXPECT_TRUE(Captioned("Войти в заведение").interactable);
    Own<NetworkHealth>().SetOnServer(0);
    Step(2);
    EXPECT_FALSE(Captioned("Войти в заведение").interactable);
}

TEST_F(CompactCityHudTest, TheServerTakesASecondPressAsSoonAsItsButtonIsBright)
{
    // Ends the session from SetUp, because the character below has to be in the backend before a
    // session is hosted.
    Leave();
    backend.intercept = [](const StandInBackend::Request& request) {
        WorkBoard board = BusyBoard();
        board.active = {};
        return request.path.starts_with("/internal/work/")
                   ? std::optional(StandInBackend::Reply{200, RecordJson::ToJson(board)})
                   : std::nullopt;
    };
    backend.character.profile = {.name = "Алсу", .endurance = 3, .strength = 3};
    backend.character.balance = StarterJourney::CarPrice;
    backend.character.enduranceXp = 225;
    // The jobs and the balance allow the car, the cargo and till feed the business case, and the
    // pistol is there to be equipped. Take one away and the second press of its case has nothing
    // to do.
    backend.character.living.jobs = StarterJourney::RequiredJobs;
    backend.character.business = {.owned = 1, .cargo = BusinessEconomy::Pack, .till = 6'000};
    backend.character.items = {{.slot = 0, .itemId = WeaponCatalog::PersonalPistol, .quantity = 1}};
    Host();
    hud = Own<CompactCityHud>();
    AddGround(NetworkBusiness::Shop);
    Place(NetworkBusiness::Shop);
    const NetworkBusiness& business = Own<NetworkBusiness>();
    const NetworkProgression& progression = Own<NetworkProgression>();
    Await([&] { return business.WorkReady(); });

    // In each case the first press makes the second button go dim for a while. The last member
    // tells that the server handled the second press; for the car, a notice asking the player to
    // come closer is enough.
    const struct {
        void (CompactCityHud::*open)();
        const char* first;
        const char* second;
        std::function<bool()> taken;
    } cases[] = {
        {&CompactCityHud::OpenFirstSteps, "Купить · 1 500 ₽", "Выдать машину",
         [&] { return progression.GarageNotice().starts_with("Подойдите"); }},
        {&CompactCityHud::OpenDevelopment, "PersonalReward0", "PersonalReward1",
         [&] { return progression.PersonalClaims() == 0b11; }},
        {&CompactCityHud::OpenBusiness, "Разгрузить партию", "Забрать выручку",
         [&] { return business.State().till == 0; }},
        {&CompactCityHud::OpenWork, "Обновить", "Получить выплаты",
         [&] { return business.WorkBusy(); }},
        {&CompactCityHud::OpenArsenal, "Без оружия", "Взять",
         [&] { return Own<NetworkCombat>().Equipped() != 0; }},
    };
    for (const auto& [open, first, second, taken] : cases) {
        hud->Close();
        (*hud.*open)();
        Step();
        Tap(first);
        const auto button = hud->Object().FindDescendant(second)->Get<UiButton>();
        EXPECT_FALSE(button->interactable) << second;
        Await([&] { return button->interactable; });
        Tap(second);
        // The limit is short so that only a press taken straight away passes. If the button turned
        // bright too early, the server would drop the press and nothing would change in time.
        EXPECT_TRUE(RunUntil(taken, 0.2)) << second;
    }
}

TEST_F(CompactCityHudTest, WhatTheServerSaysIsSeenDuringAJobOrAnEventAndAlsoTheSecondTime)
{
    StreamTheRoom(*player);
    hud->Close();
    Await([&] { return Own<NetworkBusiness>().ContractActive(); });
    // Sends a message and reports whether some text in the HUD shows it within a second, complete
    // and without needing more height than its frame has.
    const auto tells = [&](const std::string& text) {
        const auto shows = [&](const Ref<UiText>& shown) {
            return shown->text == text && shown->PreferredHeight() <= shown->Frame().Extent().y;
        };
        Own<NetworkCityRole>().Tell(text);
        return RunUntil(
            [&] { return std::ranges::any_of(hud->Object().GetAllInChildren<UiText>(), shows); },
            1);
    };
    EXPECT_TRUE(tells("Во время заказа"));
    NetworkProgression& progression = Own<NetworkProgression>();
    ASSERT_TRUE(progression.TryStartEventOnServer(CityEventCalendar::Quiz));
    Await([&] { return hud->EventCompassVisible(); });
    EXPECT_TRUE(
        tells("Наряд недоступен. Вступите в армию на Северной базе, завершите другие задания "
              "и подойдите к нужной точке."));

    progression.RequestCancelEvent();
    for (const char* time : {"first", "second"}) {
        // Long enough for the previous notice to vanish, which the next line confirms. The refusal
        // then has the same wording in both rounds, so a HUD that reacted only to changed text
        // would miss the second.
        RunFor(15);
        ASSERT_FALSE(hud->EventCompassVisible());
        ASSERT_FALSE(progression.TryStartEventOnServer(CityEventCalendar::Race));
        EXPECT_TRUE(RunUntil([&] { return hud->EventCompassVisible(); }, 1)) << time;
    }
}

TEST_F(CompactCityHudTest, NoButtonOfTheStreetViewLiesUnderAnother)
{
    hud->Close();
    // Brings the combat buttons into view as well, so that they take part in the check.
    hud->CombatExpanded = true;
    RunFor(0.5);
    for (const Vec2 screen : Screens) {
        Window::Resize(int(screen.x), int(screen.y));
        Step();
        for (const auto& button : player->localUI->GetAllInChildren<UiButton>()) {
            if (!button->IsInteractable())
                continue;
            // The first hit is the topmost object at the button's centre. It must be the button
            // itself, since anything else there would take the tap.
            const auto hits = Ui::HitsAt(button->Frame().ScreenCenter());
            ASSERT_FALSE(hits.empty()) << button->Name();
            EXPECT_EQ(hits.front()->Path(), button->Object().Path());
        }
    }
}

TEST_F(CompactCityHudTest, EveryMenuPageFitsAndEscapeClimbsBackOut)
{
    hud->Close();
    Play("key Tab");
    for (const char* page : {"Персонаж", "Настройки", "Выход", "Город", "Работа и службы"}) {
        hud->ShowMenuPage(page);
        ExpectReadable(*hud->Find<GameMenu>()->View());
    }
    // An unknown page must change nothing, so the climb below starts from the last page shown and
    // not from the main one.
    hud->ShowMenuPage("Нет такой");
    for (const char* page : {"Работа и службы", "Город", "Главное"}) {
        EXPECT_EQ(hud->MenuPage(), page);
        Play("key Escape");
    }
    EXPECT_FALSE(hud->IsOpen());
    EXPECT_EQ(Logged("Unmapped menu shortcut"), 0);
}

TEST_F(CompactCityHudTest, ANewPlayerIsOfferedTheCreatorAndCreatesACharacterByTouch)
{
    ASSERT_TRUE(hud->IdentityOpen());
    const NetworkIdentity& identity = player->Require<NetworkIdentity>();
    // The name is still empty, so this press must not create anything. The second that follows
    // gives the server time to do so wrongly.
    Tap("Начать жизнь в городе 407");
    RunFor(1);
    EXPECT_FALSE(identity.Created());

    // The tap gives the field the focus, without which the typed text would have nowhere to go.
    Tap("HeroName");
    Play("text Ася Каримова");
    Tap("AppearanceOption0");
    Tap("Начать жизнь в городе 407");
    ASSERT_TRUE(RunUntil([&] { return identity.Created(); }));
    EXPECT_EQ(identity.Profile()->name, "Ася Каримова");
    EXPECT_EQ(identity.Profile()->gender, 1);
}

TEST_F(CompactCityHudTest, EscapeLeavesAFieldFirstAndThenItsViewButClosesTheChatAtOnce)
{
    const auto expectStepsOut = [&](std::string_view field) {
        SCOPED_TRACE(field);
        Tap(field);
        ASSERT_TRUE(UiInputField::Focused());
        Play("key Escape");
        EXPECT_FALSE(UiInputField::Focused());
        EXPECT_EQ(OpenViews(), 1);
        Play("key Escape");
        EXPECT_EQ(OpenViews(), 0);
    };
    // Works without opening anything because a new player's session begins with the creator.
    expectStepsOut("HeroName");
    map->Open();
    expectStepsOut("PlaceSearch");

    Play("key T");
    ASSERT_TRUE(UiInputField::Focused());
    Play("key Escape");
    EXPECT_EQ(OpenViews(), 0);
}

TEST_F(CompactCityHudTest, ChatKeepsTheKeyboardAndClearsOnlyAnAcceptedDraft)
{
    hud->Close();
    Step();
    Play("key T");
    const auto input = UiInputField::Focused();
    ASSERT_TRUE(input);
    // With the chat focused, the map's shortcut must not reach the map.
    Play("key M");
    EXPECT_FALSE(map->IsOpen());

    Play("text /nonsense");
    Play("key Enter");
    RunFor(1);
    // A refused line stays in the field so that the player can correct it instead of typing it
    // again.
    EXPECT_EQ(input->Value(), "/nonsense");

    input->SetValue("Привет");
    Play("key Enter");
    EXPECT_TRUE(RunUntil([&] { return input->Value().empty(); }));
    EXPECT_EQ(player->ChatLines().back().body, "Привет");
    EXPECT_TRUE(input->IsFocused());
}

TEST_F(CompactCityHudTest, DeathClosesTheMenuAndKeepsTheMapShut)
{
    hud->Open();
    player->health->SetOnServer(0);
    Step(2);
    // One count covers both rules: the menu must have closed on death, and this call must not open
    // the map for a dead player.
    map->Open();
    EXPECT_EQ(OpenViews(), 0);
}

TEST_F(CompactCityHudTest, OpeningTheDiagnosticsDoesNotFreeThePlayerBehindAPanel)
{
    DevelopmentDiagnostics::Install();
    hud->OpenGraphics();
    Play("key F3");
    EXPECT_TRUE(DevelopmentDiagnostics::Instance()->PanelVisible());
    EXPECT_TRUE(hud->GraphicsOpen() && player->ModalOpen());

    // The backpack takes the place of the graphics panel. The diagnostics are not part of the
    // count, which looks only at the views that F3 must leave closed.
    Own<InventoryView>().Toggle();
    Play("key F3");
    EXPECT_EQ(OpenViews(), 0);
}

TEST_F(CompactCityHudTest, TheMapPicksSearchesAndNeverZoomsInWhenZoomingOut)
{
    auto atlas = std::make_shared<CityMapAtlas>();
    atlas->worldBounds = {-5000, -9000, 10000, 18000};
    atlas->places = {{"Дальний парк", {900, 0}},
                     {"Ближний парк", {0, -100}},
                     {.title = "Мост", .position = {10, -100}, .alias = "Переправа"},
                     {.title = "Кафе", .position = {40, -100}, .local = true}};
    SceneObject& object = UiKit::Cover(*map->Object().Parent(), "TestMap").Object();
    {
        // Keeps the new map from starting until the end of this block, when its player and atlas
        // are set. The old map is destroyed at once so that two never run together.
        const ActivationHold hold;
        map->Object().DestroyNow();
        map = object.Add<CityNavigation>();
        map->player = player;
        map->atlas = atlas;
    }
    map->Open();
    ExpectReadable(*map->Object().Find("FullMap/MapSheet/MapFooter"));

    EXPECT_TRUE(map->SearchPlaces(" п ").empty());
    ASSERT_EQ(map->SearchPlaces("ПАРК").size(), 2u);
    // The nearer park comes first although the atlas lists the far one before it.
    EXPECT_EQ(map->SearchPlaces("ПАРК")[0].title, "Ближний парк");
    EXPECT_EQ(map->SearchPlaces("перепр").at(0).title, "Мост");

    // Only 3 from the bridge but 7 from the near park, so the pick snaps to the bridge. The next
    // pick is thousands of units from any place and must leave the selection alone.
    map->Pick({7, -100});
    EXPECT_EQ(map->SelectionPosition(), (Vec2{10, -100}));
    map->Pick({5000, 0});
    EXPECT_EQ(map->SelectionPosition(), (Vec2{10, -100}));
    // Dragging to the right moves the centre to a lower x, and the release at the end must not
    // count as a pick.
    Play("drag 0.5 0.5 0.6 0.5 0");
    EXPECT_LT(map->Map().center.x, -50);
    EXPECT_EQ(map->SelectionPosition(), (Vec2{10, -100}));

    map->FitCity();
    const float wholeCity = map->Map().span;
    // A factor above 1 zooms out. The whole city is already in view, so the span must stay as it
    // is and not snap to a smaller limit.
    map->Zoom(1.4f);
    EXPECT_EQ(map->Map().span, wholeCity);
    EXPECT_FALSE(map->Map().Marks(atlas->places.back())) << "There is no room for it";
    // A factor of 0 would give a span of 0, but it stops at the smallest one, 220, where local
    // places such as the café have room for a mark.
    map->Zoom(0);
    EXPECT_EQ(map->Map().span, 220);
    EXPECT_TRUE(map->Map().Marks(atlas->places.back()));

    map->TrackSelection();
    EXPECT_EQ(hud->Journal()->TrackedTitle(), "Мост");
    EXPECT_FALSE(player->ModalOpen());
    // From the origin the bridge at 10, -100 lies almost wholly towards the negative second axis,
    // which is on the right at a heading of 90.
    Place({}, 90);
    const std::string& tracking = hud->Journal()->tracking->text;
    EXPECT_TRUE(tracking.starts_with("Мост\nСправа")) << tracking;
}

TEST_F(CompactCityHudTest, TheJournalsListIsAsHighAsItsRows)
{
    for (const char* place : {"Bridge", "Lake", "Park", "Tower"})
        SceneObject::Create(place).Add<CityDestination>().title = place;
    QuestJournal& journal = *hud->Journal();
    journal.Toggle();
    // Rows that need 200 pass in a list 206 high, but not in one of 199, which cuts them off, or
    // of 215, which leaves a gap.
    const float spare = journal.listing->Frame().size.y - journal.listing->PreferredHeight();
    EXPECT_GE(spare, 0);
    EXPECT_LT(spare, 10);
}

} // namespace
} // namespace Zolvan
