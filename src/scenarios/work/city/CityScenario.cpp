/*
 * Gives the city tours their common steps: finding street objects by name prefix, placing a camera
 * clear of walls, and checking ground, clock and transport. The static helpers need no player,
 * while the arrival, ground and nudge steps read the player's position, so they belong after the
 * player has been brought to the place.
 */
#include "scenarios/work/city/CityScenario.h"

#include "engine/physics/Walker.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/MetroLine.h"
#include "game/world/environment/WorldClimate.h"

namespace Zolvan {

std::vector<Ref<BoxCollider>> CityScenario::Houses()
{
    return AllBeginning<BoxCollider>("ProfFacade_");
}

std::vector<Ref<MeshRenderer>> CityScenario::Facades()
{
    return AllBeginning<MeshRenderer>("ProfFacades");
}

bool CityScenario::ShowsMasonry(const MeshRenderer& facade)
{
    // One and the same material must have both the keyword and a supported shader; two materials
    // with one trait each do not count.
    return AnyMaterial(facade, [](const Material& material) {
        return material.HasKeyword("ZOLVAN_MASONRY") && material.GetShader().Supported();
    });
}

Vec3 CityScenario::InOpenAir(Vec3 open, Vec3 eye)
{
    const auto wall = CastAtWorld(open, eye - open, Distance(open, eye));
    // The camera stops 0.7 m before the wall, on the side of the open point. If the wall is hit 10
    // m along a 15 m way, it stands at 9.3 m.
    return wall ? MoveTowards(wall->point, open, 0.7f) : eye;
}

Vec3 CityScenario::BeforeHouse(const Pose& house, Vec3 eye)
{
    return InOpenAir(house.ToWorld(OwnPavement.WithY(eye.y)), house.ToWorld(eye));
}

void CityScenario::CheckStandsAt(Vec3 spot, std::string_view arrivedLabel,
                                 std::string_view dryLabel)
{
    Check(Distance(player->Position(), spot) < 2, arrivedLabel);
    Check(!PlayerSwimming::InWater(player->Object()), dryLabel);
}

Routine CityScenario::CheckGroundAtLowDetail(std::vector<Ref<DetailGroup>> groups,
                                             std::string label)
{
    constexpr int Coarsest = 2;
    for (const Ref<DetailGroup>& group : groups)
        group->ForceLevel(Coarsest);
    co_await NextFrame();
    // The ray begins 0.3 m above the player and is 1 m long, so it finds ground down to 0.7 m
    // below. An empty list of groups fails too, since nothing was coarsened.
    Check(!groups.empty() && CastAtWorld(player->Position() + Vec3::Up * 0.3f, Vec3::Down, 1),
          label);
    for (const Ref<DetailGroup>& group : groups)
        group->ForceLevel(std::nullopt);
}

Task<Vec3> CityScenario::Nudge(Vec3 step, int frames)
{
    const Vec3 start = player->Position();
    for (int frame = 0; frame < frames; ++frame) {
        player->characterController->Move(step);
        co_await NextFrame();
    }
    co_return player->Position() - start;
}

void CityScenario::CheckRealTime()
{
    constexpr double HoursPerDay = 24;
    const WorldClimate& climate = *WorldClimate::Active();
    // Midnight may have passed between the two readings.
    const double hoursOff =
        std::remainder(climate.Current().hour - WorldClimate::LocalDate().HourOfDay(), HoursPerDay);
    // At 23.99 against 0.01 the plain difference is 23.98 hours, but the remainder is -0.02 and
    // passes. The tolerance is three minutes.
    Check(!climate.PreviewActive() && std::abs(hoursOff) < 0.05, "REAL_MOSCOW_TIME_RESTORED");
}

bool CityScenario::TransportRuns()
{
    return MetroLine::Active() && CityBusTraffic::Active();
}

} // namespace Zolvan
