#pragma once

#include "engine/core/Ray.h"
#include "engine/net/NetworkComponent.h"
#include "game/conflict/incidents/DispatchFrame.h"
#include "game/shared/Cooldown.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class AmbientCitizen;
class AudioSource;
class CityIncident;
class LineRenderer;
class Renderer;

/// A service call: now and then a crew drives along a fixed route to its incident, stays while it
/// is dealt with, and drives back. The server moves one number; clients place everything from it.
class CityDispatch final : public NetworkComponent {
public:
    DispatchKind kind = DispatchKind::Fire;
    /// Its own, and event-controlled.
    Ref<CityIncident> incident;
    /// For a bank robbery: the cash desk, which is closed to players meanwhile.
    Ref<CityIncident> bank;
    /// From the depot to the incident, in the world.
    std::vector<Vec3> route;
    Ref<SceneObject> response;
    std::vector<Ref<Renderer>> beacons;
    Ref<AmbientCitizen> crew;
    Ref<AmbientCitizen> companion;
    Ref<AudioSource> siren;
    Ref<LineRenderer> hose;

    /// Every enabled dispatch, as a fresh list. `Objects::Each` allocates nothing.
    static std::vector<Ref<CityDispatch>> All();
    /// A call about this bank is running.
    static bool BankAlarm(const CityIncident& cashDesk);
    /// Poses a rig as a boxer at that moment.
    static void PoseFight(AmbientCitizen& rig, float time);

    DispatchPhase Phase() const { return state->phase; }
    int Serial() const { return state->serial; }
    bool Active() const { return Phase() != DispatchPhase::Quiet; }
    std::string_view Title() const;
    std::string_view Status() const;
    /// There is a way to drive, and it keeps clear of the peace zone.
    bool SafeRoute() const;
    /// The point that far along the route, and the direction of the way out there.
    Ray Sample(float distance) const;
    bool RoadBlocked(Vec3 position, Vec3 direction) const;

    bool StartOnServer();
    /// Waits, doing nothing, while a player works the incident.
    void EndOnServer();
    void PauseScheduleForTest();

private:
    void OnCreated() override;
    void OnServerStarted() override;
    void OnFrame() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::Default; }

    /// Where the crew is, and which way it is going.
    Ray Heading() const;
    void ScheduleIn(int fromSeconds, int toSeconds);
    void Assist(float elapsed);
    void Drive();

    void PresentVehicle(const Ray& heading, bool visible);
    void PresentCrew(Vec3 vehicle, bool visible);
    void PresentFight();

    Replicated<DispatchFrame> state{*this, {.interval = 0.15f}};

    Cooldown nextEvent;
    double phaseStarted = 0; ///< Unscaled time.
    float total = 0;         ///< The route's length.
    int shownSerial = -1;
};

} // namespace Zolvan
