/*
 * Shared steps for sports runs: placing the player by a ball, and moving in and out of venues.
 * Entering and leaving each send a request, then poll until the player has settled on the right
 * side of the door.
 */
#include "scenarios/work/progress/SportScenario.h"

#include "game/economy/lifestyle/CityVenueCatalog.h"

namespace Zolvan {
namespace {

constexpr float BallHeight = 0.24f;
/// Every interior lies deeper than this.
constexpr float InteriorCeiling = -250;

} // namespace

Vec3 SportScenario::CentreSpot(const NetworkSportCourt& court)
{
    return court.Position() + Vec3::Up * BallHeight;
}

Vec3 SportScenario::ShootingSpot(const NetworkSportCourt& court)
{
    // Three short of the far end: with a half length of 20, the ball lies 17 ahead of the centre.
    return CentreSpot(court) + Vec3::Forward * (court.halfSize.y - 3);
}

Routine SportScenario::StandBehind(Vec3 ball)
{
    co_await Travel(ball + Vec3{0, -0.12, -1.4});
    co_await Face(0);
}

Routine SportScenario::Face(float yaw)
{
    player->Object().SetRotation(Quat::FromYaw(yaw));
    co_await Seconds(0.5);
}

std::vector<int> SportScenario::Gyms() const
{
    std::vector<int> gyms;
    for (int index = 0; index < std::ssize(Life().catalog->venues); ++index)
        if (Venue(index).kind == VenueKind::Gym)
            gyms.push_back(index);
    return gyms;
}

const CityVenue& SportScenario::Venue(int index) const
{
    return Life().catalog->venues.at(index);
}

Routine SportScenario::EnterVenue(int index, std::string label)
{
    co_await Travel(Venue(index).entrance);
    Life().Request(LifestyleAction::Enter, index);
    co_await Until(
        [&] {
            // Inside() counts from one and is 0 outdoors, so venue 9 reads as 10.
            return Life().Inside() == index + 1 && Settled() &&
                   player->Position().y < InteriorCeiling;
        },
        label);
}

Routine SportScenario::LeaveVenue(std::string label)
{
    // Read before the exit request, because Inside() no longer names the venue afterwards. Call
    // this only while inside.
    const Vec3 door = Venue(Life().Inside() - 1).entrance;
    Life().Request(LifestyleAction::Exit);
    co_await Until(
        [&] { return Life().Inside() == 0 && Settled() && Distance(player->Position(), door) < 4; },
        label);
}

} // namespace Zolvan
