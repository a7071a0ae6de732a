#pragma once

#include <cstdint>
#include <string_view>

namespace Zolvan {

struct RobotLines {
    std::string_view title;
    std::string_view greeting;
    std::string_view details;

    /// 0 guide, 1 courier, 2 repair; any other kind is the security robot.
    static const RobotLines& Of(int32_t kind);
};

} // namespace Zolvan
