/*
 * Feeds handmade SDL events to SdlInput and reads the outcome from a focused text field. Key
 * events and text events are translated at once, but the field is read only after a Step, so a
 * whole shortcut, from Ctrl down to Ctrl up, falls into one frame. The tests tell shortcuts from
 * typing: copy, paste and select all must leave no letter behind, while AltGr and input methods
 * must still type theirs.
 */
#include "engine/os/SdlInput.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiInputField.h"
#include "support/EngineTest.h"

#include <SDL.h>

namespace Zolvan {
namespace {

constexpr SDL_Scancode Control = SDL_SCANCODE_LCTRL;
// AltGr can be reported as left Ctrl plus right Alt, so Ctrl alone does not prove a shortcut.
constexpr uint16_t AltGr = KMOD_LCTRL | KMOD_RALT;

/// A keyboard and a clipboard, with the focus in a field. Frames are slow: whatever happens before
/// a `Step` comes in one.
class SdlInputTest : public EngineTest {
protected:
    SdlInputTest()
    {
        // The driver has to be chosen before the video subsystem starts, and SDL's clipboard needs
        // that subsystem.
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        Ui::Install();
        SceneObject& root = SceneObject::Create("Canvas");
        root.Add<UiCanvas>();
        field = root.CreateChild("Field").Add<UiInputField>();
        field->Focus();
        field->Type("ключ");
    }

    ~SdlInputTest() override
    {
        // The field gives up the focus while SDL's video is still running.
        field->Blur();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    static void Turn(SDL_Scancode code, bool down, uint16_t modifiers = KMOD_NONE)
    {
        SDL_Event event{.type = down ? SDL_KEYDOWN : SDL_KEYUP};
        event.key.keysym = {.scancode = code, .mod = modifiers};
        SdlInput::Translate(event);
    }

    static void Type(const char* text)
    {
        SDL_Event event{.type = SDL_TEXTINPUT};
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        SdlInput::Translate(event);
    }

    /// Taps a key of a Russian keyboard, which types its letter with Ctrl too.
    static void TapWithControl(SDL_Scancode code, const char* letter)
    {
        Turn(Control, true, KMOD_LCTRL);
        Turn(code, true, KMOD_LCTRL);
        Type(letter);
        Turn(code, false, KMOD_LCTRL);
        Turn(Control, false);
    }

    std::string ValueAfterFrame()
    {
        Step();
        return field->Value();
    }

    Ref<UiInputField> field;
};

TEST_F(SdlInputTest, AShortcutTypesNoLetterOfItsOwn)
{
    // The field has a single line, so the pasted line break becomes a space.
    SDL_SetClipboardText(" от\nдома");
    TapWithControl(SDL_SCANCODE_V, "м");
    TapWithControl(SDL_SCANCODE_C, "с");
    EXPECT_EQ(ValueAfterFrame(), "ключ от дома");

    TapWithControl(SDL_SCANCODE_A, "ф");
    EXPECT_EQ(ValueAfterFrame(), "ключ от дома");
    Turn(SDL_SCANCODE_BACKSPACE, true);
    EXPECT_EQ(ValueAfterFrame(), "") << "all was selected, though Ctrl was up by the frame's end";
}

TEST_F(SdlInputTest, PastingWhatIsNoTextKeepsTheSelection)
{
    for (const char* copied : {"", "\n"}) {
        SDL_SetClipboardText(copied);
        TapWithControl(SDL_SCANCODE_A, "ф");
        TapWithControl(SDL_SCANCODE_V, "м");
        EXPECT_EQ(ValueAfterFrame(), "ключ");
    }
    // Typing replaces a selection. Only "я" is left, which proves that the failed pastes kept all
    // of the text selected.
    Turn(SDL_SCANCODE_Z, true);
    Type("я");
    EXPECT_EQ(ValueAfterFrame(), "я");
}

TEST_F(SdlInputTest, AltGrAndInputMethodsTypeLetters)
{
    SDL_SetClipboardText("вставка");
    for (const auto& [code, letter] : {std::pair(SDL_SCANCODE_A, "ą"), {SDL_SCANCODE_V, "„"}}) {
        // These are the keys of select all and paste, yet with AltGr they must only type their
        // letters.
        Turn(code, true, AltGr);
        Type(letter);
        Turn(code, false, AltGr);
    }
    EXPECT_EQ(ValueAfterFrame(), "ключą„");

    // The copy shortcut suppresses its own letter and no more: the "ш" after it comes without any
    // key event and must be typed.
    TapWithControl(SDL_SCANCODE_C, "с");
    Type("ш"); // An input method swallows the keys that it is given.
    // Ctrl is down but no other key was pressed, so "щ" belongs to no shortcut.
    Turn(Control, true, KMOD_LCTRL);
    Type("щ");
    EXPECT_EQ(ValueAfterFrame(), "ключą„шщ");
}

} // namespace
} // namespace Zolvan
