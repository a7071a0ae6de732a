/*
 * Turns two hands from the active climate's hour about once a second, and at once when enabled.
 */
#include "game/world/props/CityClockHands.h"

#include "game/world/environment/WorldClimate.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 1;

} // namespace

void CityClockHands::Refresh(const Ref<WorldClimate>& climate)
{
    if (!hour || !minute)
        return;
    const float hours =
        climate ? climate->Calendar().hour : float(WorldClimate::LocalDate().HourOfDay());
    // With the hour at 3.5, this hand turns -105 degrees and the minute hand -1260, which is three
    // and a half turns.
    hour->SetLocalRotation(Quat::Euler(0, 0, -30 * hours));
    minute->SetLocalRotation(Quat::Euler(0, 0, -360 * hours));
}

void CityClockHands::OnEnabled()
{
    Refresh(WorldClimate::Active());
}

void CityClockHands::OnFrame()
{
    if (!nextUpdate.TryStart(RefreshSeconds))
        return;
    Refresh(WorldClimate::Active());
}

} // namespace Zolvan
