/*
 * Builds small interfaces on a test screen, plays input into them and checks what they do and
 * draw. Input arrives in two ways: as raw events posted directly, or as script commands that are
 * queued and played over several frames. Either way it takes effect only when a frame is stepped,
 * so the helpers step before a test looks at the result. Window, input and overlay are shared by
 * the whole process, which is why the fixture puts them back at the end.
 */
#include "engine/ui/Ui.h"

#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/os/Window.h"
#include "engine/render/Overlay.h"
#include "engine/ui/UiBatcher.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiGroup.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiMask.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiText.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

/// Writes down the pointer events it gets.
class Recorder final : public Component, public IPressHandler, public IDragHandler {
public:
    // One word for each event with the pointer's number, such as "down0 ", so two fingers can be
    // told apart.
    std::string log;

    void OnPointerDown(const PointerEvent& event) override { Note("down", event); }
    void OnPointerUp(const PointerEvent& event) override { Note("up", event); }
    void OnPointerClick(const PointerEvent& event) override { Note("click", event); }
    void OnDrag(const PointerEvent& event) override { Note("drag", event); }

private:
    void Note(const char* what, const PointerEvent& event)
    {
        log += fmt::format("{}{} ", what, event.pointerId);
    }
};

/// A canvas whose units are the pixels of a 1000 x 500 screen.
class UiTest : public EngineTest {
protected:
    UiTest()
    {
        Ui::Install();
        Window::Resize(1000, 500);
        canvas.referenceSize = {};
    }

    ~UiTest() override
    {
        // Keys and fingers still down are let go, and the step lets that take effect before the
        // next test begins.
        Input::ReleaseAll();
        Overlay::Edit() = {};
        Step();
        Window::Resize(int(screenBefore.x), int(screenBefore.y));
    }

    /// `center` is from the parent's bottom left.
    static SceneObject& Plate(SceneObject& parent, std::string name, Vec2 center,
                              Vec2 size = {100, 100})
    {
        UiImage& image = parent.CreateChild(std::move(name)).Add<UiImage>();
        image.Frame().Place(center, size, Anchor::BottomLeft);
        return image.Object();
    }

    // Joins the names with the topmost first, so "cba" means that c lies on top.
    static std::string HitsAt(Vec2 point)
    {
        std::string names;
        for (const auto& hit : Ui::HitsAt(point))
            names += hit->Name();
        return names;
    }

    UiInputField& Field(Vec2 center)
    {
        UiInputField& field = Plate(root, "Field", center).Add<UiInputField>();
        // The field shows its value through this label, which fills the plate and so gets its
        // width of 100.
        field.label = field.Object().CreateChild("Label").Add<UiText>();
        field.label->Frame().Stretch();
        return field;
    }

    // Each event gets a frame of its own, so a press and its release are not merged.
    void Finger(int id, TouchPhase phase, Vec2 position)
    {
        Input::Post(Touch{id, phase, position});
        Step();
    }

    // Queues the commands first and then runs frames until the script is idle. A failed ASSERT
    // leaves only this helper, and the test itself goes on.
    void Play(std::initializer_list<std::string_view> commands)
    {
        for (const std::string_view command : commands)
            ASSERT_TRUE(InputScript::Shared().Queue(command)) << command;
        ASSERT_TRUE(RunUntil([] { return InputScript::Shared().Idle(); }));
    }

    // Members are initialised before the constructor's body resizes the window, so this is the
    // size to go back to.
    const Vec2 screenBefore = Window::Size();
    SceneObject& root = SceneObject::Create("Canvas");
    UiCanvas& canvas = root.Add<UiCanvas>();
};

TEST_F(UiTest, RectanglesFollowAnchorsPivotScaleAndTheScreen)
{
    // Half the screen's size in both directions, so one canvas unit is two pixels.
    canvas.referenceSize = {500, 250};
    UiRect& corner = UiRect::Of(root.CreateChild("Corner"));
    corner.Place({-10, -20}, {100, 40}, Anchor::TopRight);
    corner.pivot = Anchor::TopRight;
    UiRect& inner = UiRect::Of(corner.Object().CreateChild("Inner"));
    // The corner spans (390, 190) to (490, 230) in units. A margin of 5 leaves (395, 195) to (485,
    // 225), which doubles to the pixels below.
    inner.Stretch(5);
    EXPECT_EQ(inner.Extent(), (Vec2{90, 30}));
    EXPECT_EQ(inner.ScreenCorners()[0], (Vec2{790, 390}));
    EXPECT_EQ(inner.ScreenCorners()[2], (Vec2{970, 450}));

    // Scaling works about the pivot at (490, 230): the inner corner, 95 and 35 away, comes to 47.5
    // and 17.5, so to (442.5, 212.5) or pixel (885, 425).
    corner.scale = {0.5f, 0.5f};
    EXPECT_EQ(inner.ScreenCorners()[0], (Vec2{885, 425}));
    corner.rotation = 90;
    // Half scale and two pixels a unit cancel out, so ten units stay ten pixels, now pointing up.
    EXPECT_NEAR(Distance(inner.ToScreen({10, 0}) - inner.ToScreen({}), {0, 10}), 0, 1e-3);
    EXPECT_NEAR(Distance(inner.ToLocal(inner.ToScreen({7, -3})), {7, -3}), 0, 1e-3);

    // The width is now 4 times the reference and the height 1 time; the factor 2 is their
    // geometric mean.
    Window::Resize(2000, 250);
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 2);
}

TEST_F(UiTest, PreferredSizesFollowTheRectangleAndBestFit)
{
    UiText& text = root.CreateChild("Text").Add<UiText>();
    text.text = "Начать жизнь в городе";
    text.style.fontSize = 30;
    const float width = text.PreferredWidth();
    text.Frame().size = {width, 40};
    const float oneLine = text.PreferredHeight();
    // Five units too few force a second line. The preferred width stays that of the unbroken text,
    // so it does not depend on the rectangle.
    text.Frame().size.x = width - 5;
    EXPECT_FLOAT_EQ(text.PreferredHeight(), 2 * oneLine);
    EXPECT_FLOAT_EQ(text.PreferredWidth(), width);

    text.bestFitMinimum = 10;
    EXPECT_LT(text.PreferredHeight(), oneLine);
    EXPECT_LE(text.PreferredWidth(), width - 5);
}

TEST_F(UiTest, HitsComeTopmostFirstAndHeedCanvasesGroupsAndMasks)
{
    SceneObject& a = Plate(root, "a", {100, 100});
    // The place counts from a's corner at (50, 50), so b spans x from 90 to 190 and sticks out of
    // a, which ends at 150. Hence x = 120 meets all three plates and x = 170 only b.
    SceneObject& b = Plate(a, "b", {90, 50});
    SceneObject& c = Plate(root, "c", {100, 100});
    EXPECT_EQ(HitsAt({120, 100}), "cba");

    UiCanvas& raised = b.Add<UiCanvas>();
    // The order has no effect until overrideSorting is set; until then b keeps its place in the
    // tree.
    raised.sortingOrder = 1;
    EXPECT_EQ(HitsAt({120, 100}), "cba");
    raised.overrideSorting = true;
    EXPECT_EQ(HitsAt({120, 100}), "bca");

    EXPECT_EQ(HitsAt({170, 100}), "b");
    // The mask cuts b off at a's edge for hits too.
    a.Add<UiMask>();
    EXPECT_EQ(HitsAt({170, 100}), "");

    // A clear colour does not keep c from being hit, while the hidden group takes out a and
    // everything under it.
    c.Require<UiImage>().color = Color::Clear;
    a.Add<UiGroup>().Show(false);
    EXPECT_EQ(HitsAt({120, 100}), "c");
}

TEST_F(UiTest, PointersAreFollowedApartAndBubbleToTheirHandler)
{
    Recorder& left = Plate(root, "left", {100, 100}).Add<Recorder>();
    // Covers the point that is pressed but handles no events, so the press has to pass up to its
    // parent.
    Plate(left.Object(), "child", {50, 50});
    Recorder& right = Plate(root, "right", {800, 100}).Add<Recorder>();

    Finger(0, TouchPhase::Began, {100, 100});
    Finger(1, TouchPhase::Began, {800, 100});
    // Three pixels are too few for a drag, so nothing is written down until the next move.
    Finger(0, TouchPhase::Moved, {103, 100});
    Finger(0, TouchPhase::Moved, {800, 100});
    Finger(1, TouchPhase::Ended, {800, 100});
    // The finger is lifted over the other plate: the release still goes to the one it pressed, and
    // neither gets a click.
    Finger(0, TouchPhase::Ended, {800, 100});
    EXPECT_EQ(left.log, "down0 drag0 up0 ");
    EXPECT_EQ(right.log, "down1 up1 click1 ");

    right.log.clear();
    Finger(2, TouchPhase::Began, {800, 100});
    // Input that is let go from outside ends the press without a click.
    Input::ReleaseAll();
    Step();
    EXPECT_EQ(right.log, "down2 up2 ");
}

TEST_F(UiTest, AFingerMayRollFurtherOnAFinerScreenWithoutDragging)
{
    Recorder& plate = Plate(root, "plate", {100, 100}).Add<Recorder>();
    for (const int fineness : {1, 2}) {
        Window::Resize(1000 * fineness, 500 * fineness);
        // At 500 pixels of height 9 pass as a tap and 11 start a drag. At twice the fineness these
        // become 18 and 22 with the same outcome, so the limit grows with the screen.
        for (const float roll : {9, 11}) {
            Finger(0, TouchPhase::Began, {100, 100});
            Finger(0, TouchPhase::Moved, {100 + roll * float(fineness), 100});
            Finger(0, TouchPhase::Ended, {100, 100});
        }
    }
    EXPECT_EQ(plate.log, "down0 up0 click0 down0 drag0 up0 click0 "
                         "down0 up0 click0 down0 drag0 up0 click0 ");
}

TEST_F(UiTest, AButtonIsClickedOnlyWhileInUseButCanAlwaysBeInvoked)
{
    int clicks = 0;
    UiButton& button = Plate(root, "button", {500, 250}).Add<UiButton>();
    button.Clicked.Subscribe(*this, [&] { ++clicks; });
    // Places are fractions of the screen: 0.5 0.5 is the button's centre, while 0.1 0.1 is (100,
    // 50) and misses it.
    Play({"tap 0.5 0.5", "click 0.5 0.5", "tap 0.1 0.1"});
    EXPECT_EQ(clicks, 2);

    // The group sits on the canvas and so reaches the button below it. Click() called from code
    // ignores both this and the inactive object.
    root.Add<UiGroup>().interactable = false;
    Play({"tap 0.5 0.5"});
    EXPECT_EQ(clicks, 2);
    button.Object().SetActive(false);
    button.Click();
    EXPECT_EQ(clicks, 3);
}

TEST_F(UiTest, DraggingAListByItsButtonScrollsAndDoesNotClick)
{
    UiScrollView& view = Plate(root, "view", {500, 250}, {200, 200}).Add<UiScrollView>();
    UiButton& row = Plate(view.Object(), "row", {}).Add<UiButton>();
    // The button is itself the content, so there is no place to drag the list without pressing it.
    view.content = row.Frame();
    view.content->Place({}, {200, 300}, Anchor::Top);
    view.content->pivot = Anchor::Top;
    row.Clicked.Subscribe(*this, [] { ADD_FAILURE(); });

    // A fifth of the 500 pixels is 100, just what the content of 300 has beyond the view of 200.
    Play({"drag 0.5 0.4 0.5 0.6 0"});
    EXPECT_NEAR(view.Offset(), 100, 10.1);
    // The wheel asks for more than is left, and the offset stops at 0.
    Play({"wheel 0.5 0.5 9"});
    EXPECT_EQ(view.Offset(), 0);
}

TEST_F(UiTest, AFieldEditsCyrillicWithinItsLimit)
{
    UiInputField& field = Field({500, 250});
    UiInputField& other = Field({100, 100});
    field.characterLimit = 5;
    std::string submitted;
    field.Submitted.Subscribe(*this, [&](const std::string& value) { submitted = value; });

    // The first text comes before the field has focus and is lost. The backspace character is
    // dropped, and "!" is over the limit, which leaves "Дамир". Left and Backspace then remove
    // "и", and "Җ" takes its place.
    Play({"text ignored", "tap 0.5 0.5", "text Да\bмир!", "key Left", "key Backspace", "text Җ"});
    EXPECT_EQ(field.Value(), "ДамҖр");
    EXPECT_TRUE(Ui::IsTyping());
    field.masked = true;
    Step();
    EXPECT_EQ(field.label->text, "•••••");

    Play({"key Tab"});
    EXPECT_TRUE(other.IsFocused());
    // Tab goes round: from the last field it returns to the first, whose value Enter then submits.
    Play({"key Tab", "key Enter"});
    EXPECT_EQ(submitted, "ДамҖр");
    EXPECT_FALSE(Ui::IsTyping());

    // By code points the emoji would fit as the fifth. It must be left out all the same, with no
    // part of it remaining.
    field.SetValue("1234😀");
    EXPECT_EQ(field.Value(), "1234");
}

TEST_F(UiTest, PastedLinesAndColumnsStayApart)
{
    UiInputField& field = Field({500, 250});
    // A line break or a tab becomes one blank, "\r\n" counts as one break, and a break at the very
    // end leaves nothing.
    for (const auto& [pasted, shown] : {std::pair("первая\nвторая\tтретья", "первая вторая третья"),
                                        {"первая\r\nвторая", "первая вторая"},
                                        {"a long pass phrase\r\n", "a long pass phrase"}}) {
        field.SetValue({});
        field.Type(pasted);
        EXPECT_EQ(field.Value(), shown);
    }
}

TEST_F(UiTest, ALongValueScrollsToKeepTheCaretInView)
{
    UiInputField& field = Field({500, 250});
    field.SetValue("начало очень длинного сообщения и конец");
    field.Focus();
    Step();
    // The label holds only the stretch of the value that fits the field, here its end, where the
    // caret stands after Focus().
    EXPECT_TRUE(field.label->text.ends_with("конец"));
    EXPECT_LE(field.label->PreferredWidth(), 100);
    Play({"key Home"});
    EXPECT_TRUE(field.label->text.starts_with("начало"));
}

TEST_F(UiTest, AKeyTappedWithinOneFrameReadsPressedForThatFrameOnly)
{
    Input::Post(KeyEvent{Key::M, true});
    Input::Post(KeyEvent{Key::M, false});
    Input::Post(KeyEvent{Key::W, true});
    Step();
    // Asked twice, as reading a press must not use it up. The key is already up again, so it is
    // not held.
    EXPECT_TRUE(Input::Pressed(Key::M) && Input::Pressed(Key::M) && !Input::Held(Key::M));

    // A second press without a release is a repeat: the key stays held but does not count as newly
    // pressed.
    Input::Post(KeyEvent{Key::W, true});
    Step();
    EXPECT_FALSE(Input::Pressed(Key::M) || Input::Pressed(Key::W));
    EXPECT_TRUE(Input::Held(Key::W));
    EXPECT_FALSE(InputScript::Shared().Queue("key Nothing"));
}

TEST_F(UiTest, PlatesAndTextsShareABatchThatIsRebuiltOnlyOnChange)
{
    Ref<UiText> text;
    // Images and labels take turns in the drawing order, and still must not split into several
    // batches.
    for (int row = 0; row < 5; ++row) {
        text = Plate(root, "row", {100, 100 * row}).CreateChild("Label").Add<UiText>();
        text->text = "Строка";
        text->Frame().Stretch();
    }
    UiBatcher batcher;
    EXPECT_TRUE(batcher.Update());
    EXPECT_EQ(Overlay::Current().batches.size(), 1u);
    // Setting an equal value is no change and must not cause a rebuild.
    text->text = "Строка";
    EXPECT_FALSE(batcher.Update());

    // The order matters: the last change destroys the label that earlier ones use.
    const std::function<void()> changes[] = {
        [&] { text->text = "Другая"; },
        [&] { text->color = Color::Black; },
        [&] { text->Frame().position.x += 1; },
        [&] { root.Child(0).Require<UiImage>().fillAmount = 0.5f; },
        [&] { root.Child(0).SetAsLastSibling(); },
        [&] { root.Add<UiGroup>().alpha = 0.5f; },
        [&] { text->Object().DestroyNow(); },
    };
    for (const auto& change : changes) {
        change();
        EXPECT_TRUE(batcher.Update()) << &change - changes;
        // The update before has taken the change in, so a second one finds nothing to do.
        EXPECT_FALSE(batcher.Update());
    }
}

} // namespace
} // namespace Zolvan
