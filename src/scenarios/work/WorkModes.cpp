/*
 * Maps the mode word of a work smoke run to a scenario and a role. The registry calls AddScenario
 * with the test object and the word; the table supplies the function that adds the scenario, and
 * the role is then written into the test it returns. One scenario class can thus play host, client
 * and returning client in separate processes, with the word as the only difference.
 */
#include "scenarios/work/WorkScenarios.h"

namespace Zolvan {
namespace {

using namespace WorkScenarios;
using enum WorkSmokeTest::Role;

// The function pointer is shared by all the words of one scenario, so the role alone tells them
// apart.
struct WorkMode {
    std::string_view word;
    WorkSmokeTest::Role role;
    WorkSmokeTest& (*add)(SceneObject&);
};

// Words are matched whole: "metro" joins as a client, "metrohost" hosts, and "metroreconnect"
// comes back on the client's account. Keep the words unique, since the search stops at the first
// match.
constexpr WorkMode Modes[] = {
    {"dams", Host, AddDams},
    {"tandem", Host, AddTandem},
    {"preview", Host, AddWorkOverlay},
    {"journey", Client, AddPersonalJourney},
    {"journeyhost", Host, AddPersonalJourney},
    {"journeyreconnect", Returning, AddPersonalJourney},
    {"metro", Client, AddMetroPassengers},
    {"metrohost", Host, AddMetroPassengers},
    {"metroreconnect", Returning, AddMetroPassengers},
    {"bus", Client, AddBusPassengers},
    {"bushost", Host, AddBusPassengers},
    {"busreconnect", Returning, AddBusPassengers},
    {"universities", Host, AddUniversities},
    {"zevud", Host, AddContemporaryZevud},
    {"firststeps", Host, AddFirstSteps},
    {"futurestreets", Host, AddFutureStreets},
    {"presentation", Host, AddBodyCarPresentation},
    {"graphics", Host, AddGraphicsSettings},
    {"alpha", Client, AddAlphaChat},
    {"alphahost", Host, AddAlphaChat},
    {"calendar", Client, AddCalendarEvents},
    {"calendarhost", Host, AddCalendarEvents},
    {"calendarreconnect", Returning, AddCalendarEvents},
    {"quiz", Client, AddCalendarEvents},
    {"quizhost", Host, AddCalendarEvents},
    {"quizreconnect", Returning, AddCalendarEvents},
    {"progress", Client, AddPersonalPath},
    {"progresshost", Host, AddPersonalPath},
    {"progressreconnect", Returning, AddPersonalPath},
    {"robots", Client, AddRobots},
    {"robotshost", Host, AddRobots},
    {"sports", Client, AddSports},
    {"sportshost", Host, AddSports},
    {"sportsreconnect", Returning, AddSports},
    {"arsenal", Client, AddArsenal},
    {"arsenalhost", Host, AddArsenal},
    {"arsenalreconnect", Returning, AddArsenal},
    {"physics", Client, AddPeoplePhysics},
    {"physicshost", Host, AddPeoplePhysics},
    {"environment", Host, AddEnvironmentModels},
    {"contenthost", Host, AddCityContract},
    {"content", Client, AddCityContract},
    {"contentreconnect", Returning, AddCityContract},
    {"host", Host, AddPlayerOrder},
    {"savehost", Host, AddSaveInFlight},
    {"publisher", Client, AddSaveInFlight},
    {"reconnect", Returning, AddPlayerOrder},
};

/// What every other word plays.
constexpr WorkMode Worker{"worker", Client, AddPlayerOrder};

SmokeScript& AddScenario(SceneObject& object, std::string_view word)
{
    // An unlisted word is no error. A misspelt "metrohots" quietly plays the Worker entry, which
    // is the player order as a client.
    const auto listed = std::ranges::find(Modes, word, &WorkMode::word);
    const WorkMode& mode = listed != std::end(Modes) ? *listed : Worker;
    WorkSmokeTest& test = mode.add(object);
    // Set after the scenario is added, so code that runs during the adding still sees the default
    // role, Client. The role is meant to be read from the script onwards.
    test.role = mode.role;
    return test;
}

const bool registered = SmokeRegistry::Add({.flag = "-zolvan-work-smoke",
                                            .objectName = "WorkSmoke",
                                            .word = "WORK",
                                            .deadline = 600,
                                            .deadlineFormat = "ZOLVAN_WORK_TIMEOUT",
                                            .failureFormat = "ZOLVAN_WORK_FAIL {}",
                                            .timeoutFormat = "TIMEOUT {}",
                                            .takesPort = true},
                                           AddScenario);

} // namespace
} // namespace Zolvan
