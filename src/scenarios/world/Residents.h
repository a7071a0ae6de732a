/*
 * Gives the tests one view of a district's citizens, filtered by what they do or whether they are
 * shown. It holds a reference to the district and no list of its own, so each question is answered
 * from the state at that moment.
 */
#pragma once

#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "scenarios/harness/Lookups.h"

namespace Zolvan {

/// The citizens of the one loaded district of that name.
class Residents {
public:
    using List = std::vector<Ref<AmbientCitizen>>;

    explicit Residents(std::string_view name) : district(OnlyNamed<AmbientDistrict>(name)) {}

    static bool IsShown(const AmbientCitizen& citizen) { return citizen.visual->ActiveSelf(); }

    const AmbientDistrict& District() const { return *district; }
    const List& All() const { return district->citizens; }
    List Shown() const { return Where(All(), IsShown); }

    List Doing(AmbientActivity activity) const
    {
        return Where(All(), [activity](const auto& each) { return each.activity == activity; });
    }

    // Relies on there being exactly one guitar player in the district.
    Ref<AmbientCitizen> Musician() const { return Single(Doing(AmbientActivity::Guitar)); }

    // Looks only at the citizens on show; a weekend resident who exists but is hidden does not
    // count against it.
    bool WeekendCrowdHidden() const
    {
        return Every(Shown(), [](const AmbientCitizen& each) {
            return each.schedule != ResidentSchedule::Weekend &&
                   each.schedule != ResidentSchedule::WeekendEvening;
        });
    }

private:
    Ref<AmbientDistrict> district;
};

} // namespace Zolvan
