#pragma once

namespace Zolvan::WorldArtDirection {

/// The city is the one of today: implants stay out of sight and have no panel.
constexpr bool ContemporaryZevud = true;

} // namespace Zolvan::WorldArtDirection
