#include "game/population/citizens/AmbientDistrict.h"

#include "engine/net/NetworkClock.h"
#include "game/population/citizens/AmbientCitizen.h"

namespace Zolvan {
namespace {

constexpr float LoungeEffectsWithin = 60;

} // namespace

double AmbientDistrict::SharedTime()
{
    return NetworkClock::Now();
}

void AmbientDistrict::OnFrame()
{
    const Audience::Viewer viewer = Audience::ViewGoal();
    const double time = Audience::Time();
    for (const Ref<AmbientCitizen>& citizen : citizens) {
        if (citizen)
            citizen->Present(time, viewer && citizen->Scheduled() ? viewer : std::nullopt);
    }
    if (loungeEffects)
        loungeEffects->SetActive(
            Audience::Within(viewer, loungeEffects->Position(), LoungeEffectsWithin));
}

} // namespace Zolvan
