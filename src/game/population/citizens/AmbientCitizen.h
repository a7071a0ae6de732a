#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanJoints.h"
#include "game/population/Audience.h"
#include "game/population/citizens/AmbientActivity.h"
#include "game/population/citizens/CitizenRoute.h"
#include "game/world/environment/CalendarState.h"

#include <memory>

namespace Zolvan {

class CitizenAnimator;
class NpcActor;
class NpcDialogue;

/// A figure that follows a short route by the shared clock alone, so that every client sees it in
/// the same place without any traffic. It moves only when an `AmbientDistrict` lists it.
class AmbientCitizen final : public Component, public HumanJoints {
public:
    static constexpr float ShownWithin = 140;

    AmbientActivity activity = AmbientActivity::Walk;
    ResidentSchedule schedule = ResidentSchedule::Always;
    std::vector<Vec3> route; ///< In world space, walked there and back.
    float speed = 1.15f;
    float phase = 0; ///< Seconds ahead of the clock.
    float pause = 2; ///< Seconds of rest at each end.
    /// Whether it stops walking players.
    bool solid = true;
    Ref<SceneObject> visual;
    std::vector<Ref<SceneObject>> wheels; ///< Of a rider's scooter.

    AmbientCitizen();
    ~AmbientCitizen() override;

    void SetRoute(std::vector<Vec3> points);
    float RouteLength() const { return Walk().Length(); }
    RouteSample PositionAt(double time) const;

    /// Whether the city's calendar lets the citizen out now.
    bool Scheduled() const;

    /// Places the citizen, and shows and poses it when there is a viewer near enough.
    void Present(double time, const Audience::Viewer& viewer);
    /// -1 before the first presentation.
    int64_t PresentedFrame() const { return presentedFrame; }

    /// Poses the rig for this frame; for those who move a citizen themselves.
    void Animate(double time, bool moving);

    /// Turns a step towards a direction, as fast as citizens do.
    void TurnTowards(Vec3 direction);

private:
    void OnStarted() override;

    CitizenRoute Walk() const;
    void Glance(double time, Vec3 viewer);

    std::unique_ptr<CitizenAnimator> animator; ///< Made when the citizen is first shown.
    int64_t presentedFrame = -1;
    double lastTime = 0;
    double heldTime = 0; ///< Spent talking, and so lost against the clock.
    float glance = 0;    ///< Degrees.
};

} // namespace Zolvan
