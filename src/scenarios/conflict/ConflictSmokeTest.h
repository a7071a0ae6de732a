#pragma once

#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/lifestyle/CityVenue.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

/// What the tests of roles, justice and combat in the city have in common.
class ConflictSmokeTest : public SmokeTest {
protected:
    /// Inside the peace zone.
    static constexpr Vec3 Courtyard{0, 0, -60};
    /// A shot from here along -z hits `Dummy`.
    static constexpr Vec3 FiringLine{-20, 0, -204};
    /// Outside the peace zone, with nobody in reach.
    static constexpr Vec3 EmptyLot{-35, 0, -200};
    static constexpr int PistolDamage = 24;
    static constexpr int FullMagazine = 12;

    /// In a body's own frame.
    static constexpr Vec3 LeftLeg{-0.18, 0.5, 0};
    static constexpr Vec3 RightArm{0.22, 1.2, 0};

    NetworkCityRole& Role() const { return Own<NetworkCityRole>(); }
    NetworkCombat& Combat() const { return Own<NetworkCombat>(); }
    NetworkHealth& Health() const { return *player->health; }

    /// Signs in from the fixture in a phone's mode, and presses the button in any other.
    Routine Connect(std::string_view button, std::string fixture, std::string label = "FIXTURE",
                    double seconds = 40);

    /// A check that may take `soonSeconds` to come true.
    Routine Soon(Condition condition, std::string label)
    {
        return Until(std::move(condition), std::move(label), soonSeconds);
    }

    // Roles

    /// Asks for the role and waits for it. The server changes a role once in three seconds.
    Routine TakeRole(CityRole role, std::string label, double seconds);
    /// Asks for the role's action on the target and waits until the player is busy.
    Routine StartAction(Ref<NetworkComponent> target, std::string label, double seconds);

    /// Each sends a request that the server should turn down, waits for the notice that answers it,
    /// and then that many seconds more.
    Routine TryRole(CityRole role, double seconds);
    Routine TryAction(Ref<NetworkComponent> target, double seconds);
    Routine TryArmyOrder(int order, double seconds);

    /// Attacks along +z, skipping the client's own tests, and waits as `AwaitRefusal` does. Only a
    /// host sees the server's counter.
    Routine TryAttack(CombatAction action, double seconds);

    /// Waits until the condition holds for another player, and gives the first such.
    Task<Ref<NetworkCityRole>> AwaitOther(std::function<bool(const NetworkCityRole&)> accepts,
                                          std::string label, double seconds);

    // The city

    static std::vector<Ref<CityIncident>> Incidents(IncidentKind kind);
    static Ref<CityIncident> Incident(IncidentKind kind, int index);
    /// Watches someone on patrol cover half a metre, which takes longer where they turn round.
    Routine CheckPatrols(Ref<CityIncident> walker, std::string label);
    /// Travels to someone on patrol, and again if they have walked out of reach meanwhile.
    Routine CatchUp(Ref<CityIncident> walker, Vec3 offset);

    static NetworkHealth& Dummy();
    /// A solid box on the layer "Environment", for as long as the result lives.
    static OnExit BuildWall(std::string name, const Pose& pose, Vec3 size);

    /// How the tests that visit venues travel and take their pictures, which `test` names.
    void UseVenueStyles(const std::string& test);
    /// Travels to the first venue of that kind and goes in.
    Task<CityVenue> EnterVenue(VenueKind kind, std::string label);
    Routine LeaveVenue(std::string label);

    /// Hits the body at a point of its own frame, on the server.
    static bool Strike(NetworkHealth& body, int damage, Vec3 point, InjuryCause cause);

    /// A picture of the HUD's panel that `open` shows.
    Routine PanelShot(std::string name, std::function<void()> open);
    /// Of a test that takes pictures on a phone alone.
    Routine PhoneShot(std::string name);

    double soonSeconds = 10;

private:
    Routine AskInVain(std::function<void()> request, double seconds);
};

} // namespace Zolvan
