#pragma once

#include <string>
#include <string_view>

namespace Zolvan::HudText {

/// A text of more than `longest` UTF-16 units becomes its first `longest - 3` and an ellipsis.
std::string Shortened(std::string_view text, int longest);

} // namespace Zolvan::HudText
