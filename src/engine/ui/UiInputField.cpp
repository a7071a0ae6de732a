/*
 * Edits a single line of text, kept decoded in `characters` for the caret to index and encoded in
 * `value` for the outside. The router hands keys and text to the one focused field; edits by the
 * user go through `Replace`, and those and `SetValue` end in `Commit`, which updates both forms,
 * then the caret, and raises `Changed`. The label is only a view: `OnLate` refills it with the
 * part of the value that fits, and a pointer press reads `firstShown` back to find the character
 * under it.
 */
#include "engine/ui/UiInputField.h"

#include "engine/core/Text.h"
#include "engine/os/SdlInput.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "engine/ui/text/Font.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr char32_t MaskCharacter = U'•';
constexpr double BlinkSeconds = 1.1;
constexpr float CaretWidth = 2;
constexpr Color SelectionColor{0.3f, 0.7f, 0.9f, 0.35f};

Ref<UiInputField> focusedField;

/// Puts a blank for each line break and tab, but none at the end of a copied line. Drops other
/// control characters, and all from the first character that `units` has no room for.
std::u32string Acceptable(std::string_view text, int units)
{
    // Makes a Windows line break one character first, or it would turn into two blanks.
    std::u32string accepted = Text::Decode(Text::Replace(text, "\r\n", "\n"));
    while (!accepted.empty() && Text::IsControl(accepted.back()))
        accepted.pop_back();
    for (char32_t& character : accepted)
        if (Text::IsControl(character) && Text::IsWhiteSpace(character))
            character = U' ';
    // Comes after the loop, which has already saved line breaks and tabs as blanks.
    std::erase_if(accepted, Text::IsControl);
    return Text::Decode(Text::Left(Text::Encode(accepted), units));
}

} // namespace

Ref<UiInputField> UiInputField::Focused()
{
    return focusedField;
}

void UiInputField::SetValue(std::string_view newValue)
{
    std::u32string accepted = Acceptable(newValue, Capacity());
    // Read before the call below, where the move may already have emptied `accepted`.
    const size_t end = accepted.size();
    // Setting the same text again raises nothing, so a `Changed` handler may write the value back
    // without going round forever.
    if (accepted != characters)
        Commit(std::move(accepted), end);
}

bool UiInputField::IsFocused() const
{
    return focusedField == this;
}

void UiInputField::Focus()
{
    if (!ActiveAndEnabled() || !IsInteractable())
        return;
    // Taking over this reference is all that unfocuses another field, so text entry stays on
    // between the two.
    focusedField = *this;
    caret = characters.size();
    allSelected = false;
    blinkStart = Clock::Unscaled();
    SdlInput::SetTextEntry(true);
}

void UiInputField::Blur()
{
    if (!IsFocused())
        return;
    focusedField = nullptr;
    allSelected = false;
    SdlInput::SetTextEntry(false);
}

void UiInputField::HandleKey(Key key, bool control)
{
    blinkStart = Clock::Unscaled();
    switch (key) {
    case Key::A:
        // Without Control nothing happens here: the letter itself arrives as text, through `Type`.
        allSelected |= control;
        return;
    case Key::Left:
        // The index is unsigned, so 0 - 1 would wrap round and `MoveCaret` would jump to the end.
        return MoveCaret(caret > 0 ? caret - 1 : 0);
    case Key::Right:
        return MoveCaret(caret + 1);
    case Key::Home:
        return MoveCaret(0);
    case Key::End:
        return MoveCaret(characters.size());
    case Key::Backspace:
        return Replace(caret > 0 ? caret - 1 : 0, caret, {});
    case Key::Delete:
        return Replace(caret, std::min(caret + 1, characters.size()), {});
    case Key::Tab:
        return FocusNext();
    case Key::Escape:
        return Blur();
    case Key::Enter:
    case Key::KeypadEnter:
        // Blurs first, so that a handler of `Submitted` can focus a field and have it stay
        // focused.
        Blur();
        return Submitted.Raise(std::string(value));
    default:
        return;
    }
}

void UiInputField::Type(std::string_view typed)
{
    blinkStart = Clock::Unscaled();
    // Selected text makes way for the new, so it takes up no room: with a limit of 10 and 8 units
    // in use, 2 more fit, or 10 when all is selected.
    const std::u32string accepted =
        Acceptable(typed, Capacity() - (allSelected ? 0 : Text::Length(value)));
    // A picture on the clipboard is pasted as no text, and must not clear the selection.
    if (!accepted.empty())
        Replace(caret, caret, accepted);
}

void UiInputField::OnPointerDown(const PointerEvent& event)
{
    UiControl::OnPointerDown(event);
    // Puts the caret at the end; the loop below then moves it to the pointer.
    Focus();
    if (!IsFocused() || !label)
        return;
    const UiPlacement placement = label->Frame().Placement();
    float remaining = placement.ToLocal(event.position).x - placement.local.x;
    // Passes each character whose middle lies left of the pointer. With advances of 10 and the
    // pointer 17 in, 17 > 5 passes the first and 7 > 5 the second, so the caret lands after two.
    for (caret = firstShown; caret < characters.size() && remaining > AdvanceAt(caret) / 2; ++caret)
        remaining -= AdvanceAt(caret);
}

void UiInputField::OnLate()
{
    // A group above can go out of use without telling the field, so this is checked every time.
    if (IsFocused() && !IsInteractable())
        Blur();
    if (placeholder)
        placeholder->SetEnabled(characters.empty());
    if (label)
        ShowValue();
}

void UiInputField::OnDisabled()
{
    UiControl::OnDisabled();
    Blur();
}

int UiInputField::Capacity() const
{
    return characterLimit > 0 ? characterLimit : std::numeric_limits<int>::max();
}

void UiInputField::MoveCaret(size_t index)
{
    caret = std::min(index, characters.size());
    allSelected = false;
}

/// A selection stands in for the range.
void UiInputField::Replace(size_t begin, size_t end, const std::u32string& inserted)
{
    if (allSelected) {
        begin = 0;
        end = characters.size();
    }
    if (begin != end || !inserted.empty())
        Commit(std::u32string(characters).replace(begin, end - begin, inserted),
               begin + inserted.size());
}

void UiInputField::Commit(std::u32string edited, size_t newCaret)
{
    characters = std::move(edited);
    value = Text::Encode(characters);
    MoveCaret(newCaret);
    // A shorter text may end before `firstShown`. The caret is within the text, so this keeps the
    // index valid until the label is next filled.
    firstShown = std::min(firstShown, caret);
    Changed.Raise(std::string(value));
}

void UiInputField::FocusNext()
{
    auto fields = Objects::FindAll<UiInputField>();
    std::erase_if(fields, [](const auto& field) { return !field->IsInteractable(); });
    const auto own = std::find(fields.begin(), fields.end(), this);
    // Wraps round: of three fields the last gives (2 + 1) % 3 = 0. A lone field focuses itself
    // again.
    if (own != fields.end())
        fields[(own - fields.begin() + 1) % fields.size()]->Focus();
}

/// Shows the stretch of the value that fits the label and holds the caret.
void UiInputField::ShowValue()
{
    const float room = label->Frame().Extent().x - CaretWidth;
    float caretX = 0;
    size_t earliest = IsFocused() ? caret : 0;
    // Walks back from the caret while the text before it fits. With room for 50, advances of 10
    // and the caret at 8, it stops at 3 with `caretX` at 50. Unfocused, the text shows from its
    // start.
    while (earliest > 0 && caretX + AdvanceAt(earliest - 1) <= room)
        caretX += AdvanceAt(--earliest);
    firstShown = earliest;

    float width = 0;
    label->text.clear();
    for (size_t index = firstShown;
         index < characters.size() && width + AdvanceAt(index) <= room + CaretWidth; ++index) {
        width += AdvanceAt(index);
        Text::Append(label->text, masked ? MaskCharacter : characters[index]);
    }
    // Set on every pass, so that typed text is not read as markup and stays on one line.
    label->style.markup = label->style.wrap = false;
    label->style.alignment = TextAlignment::MiddleLeft;
    ShowCursor(caretX, width);
}

void UiInputField::ShowCursor(float caretX, float textWidth)
{
    // Made on first use as a child of the label, so it is placed in the label's units. The same
    // image serves as caret and as selection.
    if (!cursor) {
        cursor = label->Object().CreateChild("Caret").Add<UiImage>();
        cursor->takesHits = false;
        cursor->Frame().pivot = Anchor::Left;
    }
    // Lit for the first 0.55 of every 1.1 seconds. Each key or text restarts the count, so the
    // caret stays visible during typing.
    const bool lit = std::fmod(Clock::Unscaled() - blinkStart, BlinkSeconds) < BlinkSeconds / 2;
    const float height = label->style.fontSize * Font::LineHeight;
    cursor->SetEnabled(IsFocused() && (lit || allSelected));
    cursor->color = allSelected ? SelectionColor : label->color;
    cursor->Frame().Place({allSelected ? 0 : caretX, 0},
                          {allSelected ? textWidth : CaretWidth, height}, Anchor::Left);
}

float UiInputField::AdvanceAt(size_t index) const
{
    // Measures the character that is shown, so scrolling and pointer presses also fit a masked
    // value. Needs a label and an index within the text.
    const char32_t shown = masked ? MaskCharacter : characters[index];
    return label->ActiveFont().Advance(shown, label->style.bold) * label->style.fontSize;
}

} // namespace Zolvan
