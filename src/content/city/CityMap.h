#pragma once

#include "game/session/connection/WorldSession.h"

#include <string_view>
#include <vector>

namespace Zolvan {

class SceneObject;
class Site;
struct CityMapPlace;
struct ScenePlan;

/// The city's map scene: what is there wherever the player goes.
namespace CityMap {

constexpr std::string_view SceneName = WorldSession::MainMap;

void Plan(ScenePlan& plan);

/// Its share of the built city: the parking sites and the riverside trees.
void Fixtures(Site& site);

/// The places that the journal lists, with the markers of dams, campuses and the Tandem.
void AddDestinations(SceneObject& root);
std::vector<CityMapPlace> DestinationPlaces();

} // namespace CityMap
} // namespace Zolvan
