#pragma once

#include "engine/scene/Component.h"
#include "game/population/dialogue/RobotLines.h"

namespace Zolvan {

/// Marks a citizen as a robot: it gets no garments and no face, and does not bleed.
class RobotCitizen final : public Component {
public:
    /// 0 guide, 1 courier, 2 repair; any other kind is the security robot.
    int32_t kind = 0;

    static std::string_view Title(int32_t robotKind) { return RobotLines::Of(robotKind).title; }

    /// What it calls itself, which is not its object's name.
    std::string_view Name() const { return Title(kind); }
    std::string_view Greeting() const { return RobotLines::Of(kind).greeting; }
    std::string_view Details() const { return RobotLines::Of(kind).details; }
};

} // namespace Zolvan
