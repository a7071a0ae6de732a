/*
 * Declares the functions that the mode table in WorkModes.cpp points to, so that the table needs
 * no scenario class. All share one signature because the table stores them as plain function
 * pointers, and each returns the new test so that the caller can set its role.
 */
#pragma once

#include "scenarios/work/WorkSmokeTest.h"

/// Each adds its scenario to the test's object, and stands in the file of that scenario's class.
namespace Zolvan::WorkScenarios {

WorkSmokeTest& AddAlphaChat(SceneObject& object);
WorkSmokeTest& AddArsenal(SceneObject& object);
WorkSmokeTest& AddBodyCarPresentation(SceneObject& object);
WorkSmokeTest& AddBusPassengers(SceneObject& object);
// Serves the "quiz" words as well as the "calendar" ones.
WorkSmokeTest& AddCalendarEvents(SceneObject& object);
WorkSmokeTest& AddCityContract(SceneObject& object);
WorkSmokeTest& AddContemporaryZevud(SceneObject& object);
WorkSmokeTest& AddDams(SceneObject& object);
WorkSmokeTest& AddEnvironmentModels(SceneObject& object);
WorkSmokeTest& AddFirstSteps(SceneObject& object);
WorkSmokeTest& AddFutureStreets(SceneObject& object);
WorkSmokeTest& AddGraphicsSettings(SceneObject& object);
WorkSmokeTest& AddMetroPassengers(SceneObject& object);
WorkSmokeTest& AddPeoplePhysics(SceneObject& object);
WorkSmokeTest& AddPersonalJourney(SceneObject& object);
WorkSmokeTest& AddPersonalPath(SceneObject& object);
// Also the fallback for words that the table does not list.
WorkSmokeTest& AddPlayerOrder(SceneObject& object);
WorkSmokeTest& AddRobots(SceneObject& object);
WorkSmokeTest& AddSaveInFlight(SceneObject& object);
WorkSmokeTest& AddSports(SceneObject& object);
WorkSmokeTest& AddTandem(SceneObject& object);
WorkSmokeTest& AddUniversities(SceneObject& object);
WorkSmokeTest& AddWorkOverlay(SceneObject& object);

} // namespace Zolvan::WorkScenarios
