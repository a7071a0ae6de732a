/*
 * Drives the frame loop, by single steps or in a child process, and checks what reaches
 * components, routines and listeners, and in which order. The stepping tests let their subjects
 * append words to one string and compare it whole, so a missing, doubled or misplaced call shows
 * alike. The quitting tests run in death-test children, since their handlers and raised signals
 * would otherwise act on the test process, and they report through the exit code.
 */
#include "engine/scene/FrameLoop.h"

#include "engine/core/Application.h"
#include "engine/scene/Component.h"
#include "support/EngineTest.h"

#include <csignal>
#include <thread>

namespace Zolvan {
namespace {

using FrameLoopTest = EngineTest;

/// Writes down what the frame loop does to it.
class Witness final : public Component {
public:
    Witness(std::string& story, int order) : story(story), order(order) {}

private:
    void OnPhysicsStep() override { story += "step "; }
    void OnFrame() override { story += "frame "; }
    void OnLate() override { story += fmt::format("late{} ", order); }
    int LateOrder() const override { return order; }
    void OnFocusChanged(bool focused) override { story += focused ? "focus " : "blur "; }
    void OnPauseChanged(bool) override { story += "pause "; }

    std::string& story;
    int order;
};

// The wait and the word are passed by value, so the suspended routine owns them; `story` is only
// pointed to and must outlive it.
Routine NoteAfter(Wait wait, std::string* story, std::string word)
{
    co_await wait;
    *story += word;
}

TEST_F(FrameLoopTest, AFrameGoesThroughItsPartsInOrder)
{
    std::string story;
    const Tracked listener;
    // Subscribed in another order than expected below, so that the phase decides and not the order
    // of subscription.
    for (const auto& part :
         {std::pair(FramePhase::NetworkOut, "out"), std::pair(FramePhase::Draw, "draw "),
          std::pair(FramePhase::NetworkIn, "in ")})
        FrameLoop::On(part.first).Subscribe(listener, [&story, part] { story += part.second; });
    SceneObject& object = SceneObject::Create("Witnesses");
    // The witness with the higher late order is added first: "late1 late2" can then come only from
    // sorting.
    object.Add<Witness>(story, 2).Run(NoteAfter(EndOfFrame(), &story, "end "));
    object.Add<Witness>(story, 1).Run(NoteAfter(NextFrame(), &story, "routine "));

    // A frame as long as one physics step gives each of the two witnesses one step.
    frameSeconds = Clock::PhysicsStep;
    Step();
    EXPECT_EQ(story, "in step step frame frame routine late1 late2 draw end out");
}

TEST_F(FrameLoopTest, FocusAndPauseReachComponentsBeforeAnyFrame)
{
    std::string story;
    SceneObject::Create("Witness").Add<Witness>(story, 0);
    Application::SetFocused(false);
    Application::PauseChanged().Raise(true);
    Application::SetFocused(true);
    // No Step() was called, so the words must come from the calls themselves, with no "frame "
    // among them.
    EXPECT_EQ(story, "blur pause focus ");
}

TEST(QuitDeathTest, ARefusedRequestKeepsItsStatusUntilASignalEndsTheLoop)
{
    const auto run = [] {
        const Tracked listener;
        int requests = 0;
        Application::QuitOnSignals();
        Application::QuitRequested().Subscribe(listener, [&](bool& refuse) {
            // The first request is refused (1 < 2), and the signal raised meanwhile brings the
            // second, which is granted (2 < 2 is false).
            refuse = ++requests < 2;
            std::raise(SIGTERM);
        });
        Application::Quit(2);
        const int status = FrameLoop::Run();
        // One exit code carries both results: two requests and the kept status 2 make 22.
        std::_Exit(10 * requests + status);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(22), "");
}

TEST(QuitDeathTest, AHangUpIsAQuitRequestUnlessItWasIgnoredFromTheStart)
{
    const auto hangUp = [](sighandler_t inherited) {
        // Stands for what a parent process hands down, so it must precede QuitOnSignals().
        std::signal(SIGHUP, inherited);
        Application::QuitOnSignals();
        std::raise(SIGHUP);
        std::_Exit(Application::ShouldQuit());
    };
    EXPECT_EXIT(hangUp(SIG_DFL), testing::ExitedWithCode(1), "");
    EXPECT_EXIT(hangUp(SIG_IGN), testing::ExitedWithCode(0), "");
}

TEST(QuitDeathTest, OnlyAProcessThatIsStuckDiesOfASecondSignal)
{
    const auto hang = [] {
        Application::QuitOnSignals();
        std::raise(SIGINT);
        std::raise(SIGINT);
        // Two interrupts in quick succession must not kill. After five seconds without a running
        // loop, the next signal must.
        std::this_thread::sleep_for(std::chrono::seconds(5));
        std::raise(SIGTERM);
    };
    EXPECT_EXIT(hang(), testing::KilledBySignal(SIGTERM), "");
}

} // namespace
} // namespace Zolvan
