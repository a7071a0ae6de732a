/*
 * Carries a stop number from one player to the other through the city chat, and measures from
 * positions whether a ride moves the player and how far apart the two stand.
 */
#include "scenarios/work/transit/PassengerScenario.h"

#include "engine/core/Text.h"
#include "engine/physics/Walker.h"

namespace Zolvan {

void PassengerScenario::SayStop(std::string_view prefix, int stop)
{
    Say(fmt::format("{}{}", prefix, stop));
}

Task<int> PassengerScenario::HearStop(std::string prefix, std::string label, double seconds)
{
    std::optional<std::string> number;
    const auto heard = [&] {
        // The loop runs on after a match, so the latest line wins: "METRO_TEST_STOP:7" leaves "7".
        for (const CityChatLine& line : player->ChatLines())
            if (line.body.starts_with(prefix))
                number = line.body.substr(prefix.size());
        return number.has_value();
    };
    co_await Until(heard, label, seconds);
    co_return Text::ParseInt(*number).value();
}

Routine PassengerScenario::CheckCarried(std::string label)
{
    const Vec3 before = player->Position();
    co_await Seconds(3);
    // Straight-line distance, not the length of the track.
    Check(Distance(player->Position(), before) > 8, label);
}

bool PassengerScenario::Walks() const
{
    return player->characterController->Enabled();
}

float PassengerScenario::GapToOtherPlayer() const
{
    return Distance(player->Position(), RemotePlayer()->Position());
}

} // namespace Zolvan
