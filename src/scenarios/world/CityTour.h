#pragma once

#include "game/world/environment/WorldClimate.h"
#include "hud/map/CityNavigation.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class AmbientCitizen;

/// The base of the tests that take one player round a part of the city.
class CityTour : public SmokeTest {
protected:
    /// From here every chunk of the outlying places is out of range.
    static constexpr Vec3 Plaza{0, 0.1, -70};
    /// The road from the mosque's hill down to the palace, on the ground plan.
    static constexpr std::array<Vec2, 9> PalaceDescent = {{{0, -90},
                                                           {90, -90},
                                                           {160, -90},
                                                           {275, -90},
                                                           {275, 120},
                                                           {285, 190},
                                                           {310, 250},
                                                           {340, 310},
                                                           {396, 314}}};

    enum Weekday : int { Wednesday = 2, Saturday = 5, Sunday = 6 };

    /// Presses "ClientButton" in any mode but a phone's: most tours cannot host.
    void ConnectAsClient();

    /// A fast walk with one time limit for all of its points.
    static WalkStyle Brisk(double seconds);

    static WorldClimate& Climate() { return *WorldClimate::Active(); }
    /// The climate's calendar has the weekday of that date, and its hour to within the tolerance.
    static bool CalendarShows(const DateTime& date, float hourTolerance);

    /// In manifest order.
    static std::vector<WorldChunkDefinition> ChunksNamed(std::string_view prefix);
    static bool ChunkLoaded(std::string_view id);
    static bool ChunkUnloaded(std::string_view id);

    /// Where the `CityDestination` with that object name stands.
    static Vec3 Destination(std::string_view name);

    CityNavigation& Map() const { return Own<CityNavigation>(); }
    bool MapMarks(std::string_view title) const;
    static bool SamePlace(std::optional<Vec2> point, Vec2 place);

    /// Opens the journal for a moment and gives its list.
    Task<std::string> ReadJournal();

    /// A framed picture on a phone run; nothing at all on any other.
    Routine PhoneShot(std::string name, Vec3 eye, Vec3 target);
    /// The same of the map, fitted to the whole city.
    Routine PhoneMapShot(Vec3 target);

    /// Holds while the joint is turned more than that from where it is now.
    static Condition TurnsBy(Ref<SceneObject> joint, float degrees);

    /// Passes once the citizen is that far from where it is now. It may rest or turn first, so its
    /// pause is added to the time allowed.
    Routine UntilMoved(Ref<AmbientCitizen> citizen, float metres, std::string label,
                       double seconds);
};

} // namespace Zolvan
