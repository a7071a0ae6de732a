/*
 * Drives the in-game menu with one client: joins a public world, creates a character, checks the
 * layout of six pages, cancels one exit, goes back to the login screen, joins again and finally
 * quits. Script runs these steps in order, because each leaves the state the next one starts from:
 * the character created first is the one LeaveAndReturn looks for after rejoining. Success is
 * recorded in the quitting handler, so a script that outlives the wait after the quit click counts
 * as failed.
 */
#include "engine/core/Application.h"
#include "engine/os/Window.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

constexpr const char* CharacterName = "Проверка Меню";
constexpr const char* Fixture = "menu-fixture.json";
// The titles double as keys for ShowMenuPage, so they must match the menu's own page names
// exactly.
constexpr std::array Pages = {"Главное",         "Персонаж",  "Город",
                              "Работа и службы", "Настройки", "Выход"};

/// Walks the game menu's pages, leaves the world, comes back, and quits through the menu. The quit
/// itself writes the pass line.
class PublicMenuSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "menu-{}.png",
                .phoneFile = "menu-{}.png",
                .inCaptureFolder = true,
                .leadSeconds = 0,
                .line = CaptureLine::None,
                .skippedInBatchMode = true};
        // Subscribed before the first check, since the process ends inside the quit. A quit with a
        // recorded failure, or one where the UI is not leaving, writes no pass line.
        Application::Quitting().Subscribe(*this, [this] {
            if (Failure().empty() && ui && ui->Leaving())
                Mark("PASSED");
        });

        Check(Silent(), "SILENT");
        co_await JoinPublicGame(Fixture);
        Own<NetworkIdentity>().Create(TestProfile(CharacterName, 1));
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "TEST_CHARACTER", 30);

        hud->Close();
        hud->Open();
        co_await NextFrame();
        Check(hud->IsOpen() && player->ModalOpen(), "MENU_OPEN");
        Check(ShownButtons().size() == 6, "SIX_HOME_ACTIONS");
        Check(hud->ExitButton()->Object().ActiveInHierarchy(), "EXIT_VISIBLE");
        for (const char* page : Pages)
            co_await CheckPage(page);

        co_await CancelAnExit();
        co_await LeaveAndReturn();

        OpenPage("Выход");
        Mark("QUIT_REQUESTED");
        hud->QuitGameButton()->Click();
        // The application should close during this wait, so the throw is reached only when the
        // quit click had no effect within 8 real seconds.
        co_await RealSeconds(8);
        throw std::runtime_error("QUIT_DID_NOT_CLOSE_APPLICATION");
    }

    Routine CheckPage(std::string title)
    {
        hud->ShowMenuPage(title);
        co_await NextFrame();

        std::vector<Rect> rects;
        for (const Ref<UiButton>& button : ShownButtons()) {
            const Rect& rect = rects.emplace_back(ScreenRect(button));
            // Two opposite corners inside a rectangular area put the whole button inside.
            Check(Window::SafeArea().Contains(rect.Min()) &&
                      Window::SafeArea().Contains(rect.Max()),
                  "IN_SAFE_AREA_" + title + "_" + button->Name());
        }
        // Starting at i + 1 compares each pair once: six buttons give 15 comparisons.
        for (size_t i = 0; i < rects.size(); ++i)
            for (size_t j = i + 1; j < rects.size(); ++j)
                Check(!rects[i].Overlaps(rects[j]),
                      fmt::format("NO_OVERLAP_{}_{}_{}", title, i, j));
    }

    Routine CancelAnExit()
    {
        hud->ShowMenuPage("Главное");
        co_await Shot("home");
        hud->ExitButton()->Click();
        Check(hud->MenuPage() == "Выход" && player, "EXIT_CHOICE");
        co_await Shot("exit");
        hud->CancelExitButton()->Click();
        Check(!hud->IsOpen() && !player->ModalOpen(), "CANCEL_EXIT_KEEPS_WORLD");

        OpenPage("Настройки");
        hud->OpenGraphics();
        Check(hud->GraphicsOpen(), "GRAPHICS_STILL_OPENS");
        hud->CloseGraphics();
    }

    // Create is not called again after rejoining, so the name checked last must have come back
    // with the account.
    Routine LeaveAndReturn()
    {
        OpenPage("Выход");
        hud->LeaveWorldButton()->Click();
        co_await Until([this] { return !player && ui->Login()->Visible(); }, "BACK_TO_LOGIN", 20);
        co_await Shot("login");

        co_await JoinPublicGame(Fixture);
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "PROFILE_RELOADED", 30);
        Check(Own<NetworkIdentity>().DisplayName() == CharacterName, "IDENTITY_PRESERVED");
    }

    // Opens the menu first, because it may be closed, as it is after the cancel click in
    // CancelAnExit.
    void OpenPage(std::string_view title)
    {
        hud->Open();
        hud->ShowMenuPage(title);
    }

    std::vector<Ref<UiButton>> ShownButtons() const
    {
        return hud->Object().Find("GameMenu")->GetAllInChildren<UiButton>();
    }
};

const bool registered = SmokeRegistry::Add<PublicMenuSmokeTest>({.flag = "-zolvan-public-menu",
                                                                 .modeWord = ModeWord::None,
                                                                 .objectName = "PublicMenuSmoke",
                                                                 .word = "MENU",
                                                                 .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
