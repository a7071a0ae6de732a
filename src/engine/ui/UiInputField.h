#pragma once

#include "engine/core/Event.h"
#include "engine/input/InputEvent.h"
#include "engine/ui/UiControl.h"

#include <string>

namespace Zolvan {

class UiImage;
class UiText;

/// One line of editable text.
class UiInputField final : public UiControl {
public:
    Ref<UiText> label;       ///< Shows the value; a child of the field.
    Ref<UiText> placeholder; ///< Optional; shown while the value is empty.
    int characterLimit = 0;  ///< In UTF-16 units; 0 for no limit.
    bool masked = false;     ///< Shows bullets, for a password.

    Event<const std::string&> Changed;
    /// Enter was pressed. The field has given up the focus by then.
    Event<const std::string&> Submitted;

    /// The field that takes the keyboard, if any.
    static Ref<UiInputField> Focused();

    const std::string& Value() const { return value; }
    /// Keeps to one line and to the limit; raises `Changed` on a difference.
    void SetValue(std::string_view newValue);

    bool IsFocused() const;
    void Focus();
    void Blur();

    /// Edits as the keyboard would. Escape gives up the focus and Tab hands it to the next field.
    void HandleKey(Key key, bool control);
    void Type(std::string_view typed);

    void OnPointerDown(const PointerEvent& event) override;

private:
    void OnLate() override;
    void OnDisabled() override;
    int Capacity() const;
    void MoveCaret(size_t index);
    void Replace(size_t begin, size_t end, const std::u32string& inserted);
    void Commit(std::u32string edited, size_t newCaret);
    void FocusNext();
    void ShowValue();
    void ShowCursor(float caretX, float textWidth);
    float AdvanceAt(size_t index) const;

    std::string value;
    std::u32string characters; ///< `value`, decoded.
    size_t caret = 0;          ///< Index into `characters`, like `firstShown`.
    size_t firstShown = 0;
    bool allSelected = false;
    double blinkStart = 0;
    Ref<UiImage> cursor;
};

} // namespace Zolvan
