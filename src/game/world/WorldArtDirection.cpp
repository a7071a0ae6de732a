/*
 * Decides whether implants are shown: in the contemporary city, only once a development build has
 * switched them on.
 */
#include "game/world/WorldArtDirection.h"

#include "engine/core/Application.h"

namespace Zolvan::WorldArtDirection {
namespace {

bool implantsSwitchedOn = false;

} // namespace

bool ShowsImplants()
{
    return !ContemporaryZevud || implantsSwitchedOn;
}

void DevelopmentShowImplants(bool shown)
{
    implantsSwitchedOn = shown && Application::IsDevelopmentBuild();
}

} // namespace Zolvan::WorldArtDirection
