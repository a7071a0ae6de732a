#pragma once

#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/work/WorkSmokeTest.h"

namespace Zolvan {

/// The steps on a football court and in a gym.
class SportScenario : public WorkSmokeTest {
protected:
    /// Where the ball lies at the start, and where it is put for a sure goal.
    static Vec3 CentreSpot(const NetworkSportCourt& court);
    static Vec3 ShootingSpot(const NetworkSportCourt& court);

    /// Stands within reach of a ball there, facing it and the far goal.
    Routine StandBehind(Vec3 ball);
    /// Turns the player, and gives the server time to see it.
    Routine Face(float yaw);

    /// Indices of venues, rising.
    std::vector<int> Gyms() const;
    const CityVenue& Venue(int index) const;
    /// From the street door.
    Routine EnterVenue(int index, std::string label);
    Routine LeaveVenue(std::string label);

    NetworkLifestyle& Life() const { return player->Require<NetworkLifestyle>(); }
};

} // namespace Zolvan
