/*
 * Shortens long texts: with `longest` 10, eleven units become seven plus the ellipsis.
 */
#include "hud/HudText.h"

#include "engine/core/Text.h"

namespace Zolvan::HudText {

std::string Shortened(std::string_view text, int longest)
{
    return Text::Length(text) > longest ? Text::Left(text, longest - 3) + "…" : std::string(text);
}

} // namespace Zolvan::HudText
