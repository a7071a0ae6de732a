#pragma once

#include <string_view>

namespace Zolvan {

/// The text of a file under shaders/, built into the executable. Empty when there is no such file.
std::string_view ShaderSource(std::string_view file);

} // namespace Zolvan
