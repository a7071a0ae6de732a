#pragma once

#include "engine/ui/UiGraphic.h"
#include "engine/ui/text/TextLayout.h"

#include <string>

namespace Zolvan {

/// How a text is shown, set over the head of the code that writes it.
struct UiTextDisplay {
    std::shared_ptr<Font> font;
    /// Each first is drawn as its second, in this order; a little smaller where room is short.
    std::vector<std::pair<std::string, std::string>> spellings;
};

/// Text drawn from distance fields, sharp at any scale. Assigning the same text again is free.
class UiText final : public UiGraphic {
public:
    std::string text;
    std::shared_ptr<Font> font; ///< Empty for the default font.
    TextStyle style;
    /// Above 0, the text shrinks from `style.fontSize` as far as this size to fit its rectangle.
    float bestFitMinimum = 0;
    /// An outline is drawn when this is not transparent; it keeps text readable over the world.
    Color outlineColor{0, 0, 0, 0};
    /// Likewise a rounded plate behind it, as large as what is written.
    Color plateColor{0, 0, 0, 0};

    /// Optional. It changes the drawing only: `text` and the preferred sizes stay as written.
    std::shared_ptr<const UiTextDisplay> display;

    /// The widest line when nothing is wrapped.
    float PreferredWidth() const;
    /// The height of the text wrapped to its rectangle's width.
    float PreferredHeight() const;

    Font& ActiveFont() const;
    std::shared_ptr<Texture> MainTexture() const override;

private:
    struct Look {
        const Font* font = nullptr;
        TextStyle style;
        float bestFitMinimum = 0;
        Color outlineColor;
        Color plateColor;
        const UiTextDisplay* display = nullptr;

        bool operator==(const Look&) const = default;
    };

    void BuildMesh(UiMesh& mesh, const Rect& rect) override;
    bool NoteChanges() override;
    Font& DrawnFont() const;

    std::string notedText;
    Look noted;
};

} // namespace Zolvan
