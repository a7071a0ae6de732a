#pragma once

namespace Zolvan::WorldArtDirection {

/// The city is the one of today: implants stay out of sight and have no panel.
constexpr bool ContemporaryZevud = true;

/// False in the contemporary city, unless a development build has switched implants on.
bool ShowsImplants();

/// Call it before a player spawns. Ignored outside development builds.
void DevelopmentShowImplants(bool shown = true);

} // namespace Zolvan::WorldArtDirection
