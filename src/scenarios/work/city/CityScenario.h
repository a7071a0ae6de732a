#pragma once

#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "scenarios/work/WorkSmokeTest.h"

namespace Zolvan {

/// The steps of those who tour the city's streets and landmarks.
class CityScenario : public WorkSmokeTest {
protected:
    /// In the first section of the street of facades.
    static constexpr Vec3 FacadeStreet{275, -13.8, -430};
    /// From the centre of a house, in its own frame.
    static constexpr Vec3 OwnPavement{0, 0, 18};

    /// The collision boxes of that street's houses, and the meshes of their fronts.
    static std::vector<Ref<BoxCollider>> Houses();
    static std::vector<Ref<MeshRenderer>> Facades();
    static bool ShowsMasonry(const MeshRenderer& facade);

    /// Where a camera can be: at `eye`, or short of the first wall on the way there from `open`.
    static Vec3 InOpenAir(Vec3 open, Vec3 eye);
    /// The same for a camera at that point of a house's frame, which may lie across the street.
    static Vec3 BeforeHouse(const Pose& house, Vec3 eye);

    /// The player has arrived within 2 m of the spot, and does not swim.
    void CheckStandsAt(Vec3 spot, std::string_view arrivedLabel, std::string_view dryLabel);
    /// Checks the ground under the player while the groups show their coarsest level.
    Routine CheckGroundAtLowDetail(std::vector<Ref<DetailGroup>> groups, std::string label);
    /// Moves the walker by `step` in each of that many frames, and returns the way it really went.
    Task<Vec3> Nudge(Vec3 step, int frames);

    /// The climate shows no preview, and the hour that it is in Moscow.
    void CheckRealTime();
    static bool TransportRuns();
};

} // namespace Zolvan
