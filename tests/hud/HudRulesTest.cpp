/*
 * Checks the HUD's rules for wording, paging, drafts, contracts, notices, frame averages and
 * touches on plain values, with no world, window or fixture. The touch test works on state kept in
 * a namespace and not in an object, so it switches that on and off itself.
 */
#include "engine/core/Text.h"
#include "game/characters/input/DevelopmentTouchState.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/session/player/NetworkIdentity.h"
#include "hud/HudText.h"
#include "hud/cards/JourneyNotices.h"
#include "hud/devtools/FrameWindow.h"
#include "hud/panels/CharacterDraft.h"
#include "hud/panels/ChatHistory.h"
#include "hud/panels/city/CityEventPresentation.h"
#include "hud/panels/work/ContractFinder.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

TEST(HudTextTest, CutsByCharactersNotBytes)
{
    // Each of these letters takes two bytes in UTF-8, so 48 of them are 96 bytes and still pass
    // whole. One more leaves 45 letters and the ellipsis, 46 characters in all.
    const std::string longest = Text::Encode(std::u32string(48, U'ж'));
    EXPECT_EQ(HudText::Shortened(longest, 48), longest);
    EXPECT_EQ(HudText::Shortened(longest + "ж", 48), Text::Left(longest, 45) + "…");
}

TEST(ChatHistoryTest, PagesRunBackFromTheNewestLines)
{
    std::vector<CityChatLine> lines;
    EXPECT_TRUE(ChatHistory::Page(lines, 0).starts_with("Поздоровайтесь"));
    EXPECT_EQ(ChatHistory::LastPage(lines), 0);
    // Pages hold three lines, counted from the end: 7 lines give 4 to 6, then 1 to 3, then 0 alone
    // on page 2. Sender -1 is shown without a number, and 22:00 UTC reads 01:00, three hours on.
    for (int index = 0; index < 7; ++index)
        lines.push_back(
            {.utc = 22 * 3600, .sender = index - 1, .name = "Ася", .body = std::to_string(index)});

    EXPECT_EQ(ChatHistory::LastPage(lines), 2);
    EXPECT_EQ(ChatHistory::Preview(lines), "Ася: 4\nАся: 5\nАся: 6\n");
    EXPECT_TRUE(ChatHistory::Page(lines, 1).starts_with("01:00 · РЯДОМ · Ася #0\n1\n\n"));
    EXPECT_EQ(ChatHistory::Page(lines, 2), "01:00 · РЯДОМ · Ася\n0\n\n");
    EXPECT_EQ(ChatHistory::Page(lines, 3), "");
}

TEST(CharacterDraftTest, APointMustBeFreedBeforeItIsSpent)
{
    CharacterProfile draft = CharacterDraft::New();
    // A new draft has no points to spare, so this press changes nothing.
    CharacterDraft::AdjustStat(draft, 0, 1);
    EXPECT_EQ(draft, CharacterDraft::New());
    for (int press = 0; press < 3; ++press)
        CharacterDraft::AdjustStat(draft, 1, -1);
    for (int press = 0; press < 2; ++press)
        CharacterDraft::AdjustStat(draft, 0, 1);
    EXPECT_EQ(draft.strength, 0);
    EXPECT_EQ(draft.endurance, 3);
    // Three points freed and two spent leave 3 - 2 = 1.
    EXPECT_EQ(CharacterDraft::PointsLeft(draft), 1);
}

TEST(CharacterDraftTest, EveryLookThatCanBeChosenIsOneTheServerAccepts)
{
    CharacterProfile draft = CharacterDraft::New();
    draft.name = "Ася Каримова";
    for (int look = 0; look < CharacterDraft::LookCount; ++look) {
        for (int press = 0; press < 7; ++press) {
            CharacterDraft::CycleLook(draft, look);
            EXPECT_TRUE(NetworkIdentity::Valid(draft)) << CharacterDraft::LookCaption(draft, look);
        }
    }
    const CharacterProfile old{"Ася", 1, 1, 2, 2, 1, 1};
    EXPECT_TRUE(NetworkIdentity::CanUpgrade(old, CharacterDraft::From(old)));
    EXPECT_EQ(CharacterDraft::From(old).hair, 2);
}

TEST(CityEventPresentationTest, ProgressStaysInRange)
{
    using namespace CityEventPresentation;
    EXPECT_EQ(Completed({.kind = 2, .step = 1}), 0);
    EXPECT_FALSE(RaceTarget({.kind = 2, .step = 5}));
    EXPECT_EQ(Step({.kind = 1, .step = 5, .score = 3}), "Вопрос 5 / 5 · верно 3");
    // Written out in full because the engine has a Clock too.
    EXPECT_EQ(CityEventPresentation::Clock(125), "02:05");
}

TEST(ContractFinderTest, FiltersAndOrders)
{
    using enum ContractSort;
    using ContractFinder::Select;
    constexpr Vec3 From = BusinessEconomy::Warehouse;
    EXPECT_EQ(Select(From, -1, Nearest, true, false, false), (std::vector{0, 2, 4, 6, 8, 10}));
    EXPECT_EQ(Select(From, -1, Nearest, true, true, false).size(), 9u);
    EXPECT_EQ(Select(From, 1, Nearest, true, false, true), std::vector<int>{});
    EXPECT_EQ(Select(From, 1, Shortest, false, false, false), (std::vector{1, 5, 9}));
    EXPECT_EQ(Select(From, -1, HighestPay, false, false, false),
              (std::vector{11, 7, 3, 9, 5, 1, 10, 6, 2, 8, 4, 0}));
}

TEST(JourneyNoticesTest, TellsOfGoalsFirstAndOfSkillsOnlyWhenTheyGrewEnough)
{
    // Every call starts with new notices, and the second Take proves that one announcement queues
    // at most one.
    const auto told = [](const JourneyStanding& now, int pinned = -1) {
        JourneyNotices notices;
        notices.Announce({}, now, pinned);
        const std::string first = notices.Take().value_or("");
        EXPECT_FALSE(notices.Take());
        return first;
    };
    // A gain of 4 in one skill is not told, and a loss adds nothing.
    EXPECT_EQ(told({.facts = {.endurance = 4, .strength = -9}}), "");
    // The gains of 1 + 2 + 1 + 1 = 5 are enough. Two skills are named and the other two only
    // counted.
    EXPECT_EQ(told({.facts = {1, 0, 2, 1, 1}}),
              "НАВЫКИ РАСТУТ\nВыносливость +1 · Общение +2 · ещё 2");
    // Bits 1 and 3 are set, so goals 1 and 3 are ready. The lower goes first unless 3 is pinned,
    // and the gain of 50 does not displace either.
    const JourneyStanding twoReady{.ready = 0b1010, .facts = {.endurance = 50}};
    EXPECT_TRUE(Text::Contains(told(twoReady), PersonalProgress::Title(1)));
    EXPECT_TRUE(Text::Contains(told(twoReady, 3), PersonalProgress::Title(3)));
}

TEST(JourneyNoticesTest, AFifthNoticeDropsTheOldest)
{
    JourneyNotices notices;
    for (const char* text : {"1", "2", "3", "4", "5"})
        notices.Queue(text);
    EXPECT_EQ(notices.Take(), "2");
}

TEST(FrameWindowTest, AveragesTheLastFramesAndIgnoresNonsense)
{
    FrameWindow frames;
    // Capacity frames follow, so this slow one has to drop out of the average: 1 / 0.02 = 50 a
    // second.
    frames.Add(5);
    for (int frame = 0; frame < FrameWindow::Capacity; ++frame)
        frames.Add(0.02f);
    for (const float nonsense : {0.0f, -1.0f, INFINITY, NAN})
        frames.Add(nonsense);
    EXPECT_NEAR(frames.Fps(), 50, 1e-3);
    EXPECT_NEAR(frames.Milliseconds(), 20, 1e-3);
}

TEST(DevelopmentTouchStateTest, HoldsTenFingersAndReusesTheLowestFreeSlot)
{
    using namespace DevelopmentTouchState;
    Record(1, {}, Purpose::UI, nullptr);
    EXPECT_EQ(Count(), 0);
    SetEnabled(true);
    // One finger more than fits, so the last is refused. Ids come in order, so id 3 sits in slot 3
    // until its release, and 42 then takes that slot over.
    for (int id = 0; id <= Capacity; ++id)
        Record(id, {}, Purpose::UI, nullptr);
    Release(3, nullptr);
    // Finger 5 is already held, so it moves and the count stays.
    Record(5, {7, 7}, Purpose::Look, nullptr);
    EXPECT_EQ(Count(), Capacity - 1);
    Record(42, {}, Purpose::UI, nullptr);
    EXPECT_EQ(Get(3).Id, 42);
    EXPECT_EQ(Get(5).Position, (Vec2{7, 7}));
    SetEnabled(false);
}

} // namespace
} // namespace Zolvan
