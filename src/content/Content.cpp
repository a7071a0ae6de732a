/*
 * Calls the register function of each content area in turn, on the first call only.
 */
#include "content/Content.h"

#include "content/city/City.h"
#include "content/conflict/Weapons.h"
#include "content/people/People.h"
#include "content/population/animals/Animals.h"
#include "content/session/SessionContent.h"
#include "content/vehicles/VehicleTemplates.h"

#include <utility>

namespace Zolvan {

void RegisterContent()
{
    static bool registered = false;
    // The flag is set before the registering starts, so a nested call returns at once too.
    if (std::exchange(registered, true))
        return;

    RegisterPeople();
    RegisterAnimals();
    RegisterSessionContent();
    RegisterWeapons();
    RegisterVehicles();
    RegisterCity();
}

} // namespace Zolvan
