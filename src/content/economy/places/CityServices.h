#pragma once

namespace Zolvan {

class SceneObject;

/// A cash machine beside each bank's point.
void AddCashMachines(SceneObject& map);

/// The zoo's service desk and the stands where its keeper's assistant leaves the feed.
void AddZooStands(SceneObject& chunk);

/// The interior of that venue of the catalog, under its entrance.
void AddVenueInterior(SceneObject& chunk, int venueIndex);

} // namespace Zolvan
