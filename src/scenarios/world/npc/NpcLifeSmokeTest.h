#pragma once

#include "game/population/citizens/AmbientActivity.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class NetworkCombat;
class NetworkVehicle;
class NpcActor;

/// Disturbed citizens: on a host, from a phone, and in a review of the third-person camera.
class NpcLifeSmokeTest final : public SmokeTest {
    static constexpr Vec3 Kremlin{0, 0, -60};

    Routine Script() override;

    Routine HostScenario();
    Routine FightBoldCitizen(Ref<NpcActor> bold);
    Routine KnockDown(Ref<NpcActor> victim);
    Routine RunOver();
    Routine PhoneScenario();

    Routine Review();
    Routine ReviewWalkingCamera();
    void ReviewThrow();
    Routine ReviewImpact(Ref<NetworkVehicle> car);

    /// The first registered citizen that fits; fails the run when none does.
    Ref<NpcActor> FirstCitizen(const std::function<bool(const NpcActor&)>& fits) const;
    /// The first calm one with that activity and no incident.
    Ref<NpcActor> Bystander(AmbientActivity activity) const;
    static std::vector<Ref<NpcActor>> EveningGuests(bool shownOnly);
    static void PreviewFridayEvening();
    Routine VisitGathering();

    /// Those without a driver and well outside the peace zone.
    static std::vector<Ref<NetworkVehicle>> FreeCars();
    Routine EnterCar(Ref<NetworkVehicle> car);
    void ExitCar(const NetworkVehicle& car);
    /// One impact test of the car at that speed, after which it stands again.
    static void Bump(NetworkVehicle& car, float speed);
    bool HitAsVehicle(NpcActor& citizen, int damage, float speed) const;

    Ref<NetworkCombat> combat;
};

} // namespace Zolvan
