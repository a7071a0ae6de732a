/*
 * Runs an army delivery from the order to the pay. The fixture enlists the player, takes the order
 * and seats him in the truck; the tests then differ in how the truck gets to the supply point. The
 * role watches the truck's movement on the way, so one that arrives by a jump earns nothing.
 */
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/NetworkWallet.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

using CivicLocations::Recruit;
using CivicLocations::Supply;

/// A soldier with a delivery order, at the wheel of a truck beside the recruiting desk.
class SupplyRun : public DrivingTest {
protected:
    SupplyRun()
    {
        frameSeconds = 0.05;
        AddGround(Recruit);
        AddGround(Supply);
        Park(VehicleTemplates::ArmyTruck, Recruit + Vec3::Right * 6 - Field);
        // Tried before enlisting, because the same door has to open once the player is a soldier.
        EXPECT_FALSE(TryEnter(Door)) << "The truck is for soldiers";

        Place(Recruit);
        EXPECT_TRUE(Role().SelectOnServer(CityRole::Army));
        EXPECT_TRUE(Role().ArmyOnServer(NetworkCityRole::Delivery));
        EXPECT_TRUE(TryEnter(Door));
        RunFor(0.3);
    }

    static constexpr Vec3 Door{-2.2, 0, 1.5};

    NetworkCityRole& Role() const { return Own<NetworkCityRole>(); }

    /// Carries the truck along the straight line, that many metres every 0.15 s.
    void Haul(Vec3 goal, float stride)
    {
        // Stops early when the order is cancelled. MoveTowards ends exactly on the goal, so the
        // comparison does come true.
        for (Vec3 at = vehicle->Position(); at != goal && Role().ArmyOrder() != 0;) {
            at = MoveTowards(at, goal, stride);
            physics->PlaceAtRest({at, {}});
            Step(3);
        }
    }
};

TEST_F(SupplyRun, IsHandedInOnFootBesideTheParkedTruck)
{
    Haul(Supply + Vec3::Right * 10, 28);
    RunFor(2);
    EXPECT_FALSE(Role().ArmyOnServer(NetworkCityRole::HandIn));
    seat->RequestExit();
    Await([&] { return !player->InTransport(); });
    Place(Supply);
    EXPECT_TRUE(Role().ArmyOnServer(NetworkCityRole::HandIn));
    // The order is used up by the first hand-in, so the pay comes once.
    EXPECT_FALSE(Role().ArmyOnServer(NetworkCityRole::HandIn));
    EXPECT_EQ(Own<NetworkWallet>().BalanceKopeks(), 180'000);
}

TEST_F(SupplyRun, PaysOnlyForATruckThatWasDrivenThere)
{
    seat->RequestExit();
    Await([&] { return !player->InTransport(); });
    // Puts the truck in the right place without a drive.
    physics->PlaceAtRest({Supply + Vec3::Right * 10, {}});
    Place(Supply);
    EXPECT_FALSE(Role().ArmyOnServer(NetworkCityRole::HandIn));
}

TEST_F(SupplyRun, EndsWhenTheTruckJumps)
{
    // 32 m in 0.15 s is taken for a jump, while the 28 m strides above pass as driving.
    Haul(Supply, 32);
    RunFor(0.2);
    EXPECT_EQ(Role().Notice(), "Доставка отменена: машина перемещена вне маршрута");
}

} // namespace
} // namespace Zolvan
