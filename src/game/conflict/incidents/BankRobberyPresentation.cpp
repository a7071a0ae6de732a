/*
 * Drives the lamps and the bell from the incident's alarm, frame by frame on clients. The lamps
 * blink regardless of distance, while the bell also needs a player nearby.
 */
#include "game/conflict/incidents/BankRobberyPresentation.h"

#include "engine/audio/AudioSource.h"
#include "engine/render/Renderer.h"
#include "game/conflict/Staging.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/Audience.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {
namespace {

constexpr Color DimLamp{0.22f, 0.025f, 0.02f};
constexpr Color BrightLamp{1, 0.03f, 0.01f};
constexpr float AudibleMetres = 45;
constexpr float AlarmVolume = 0.28f;

} // namespace

void BankRobberyPresentation::OnFrame()
{
    const bool alarm = incident->IsClient() && incident->AlarmActive();
    // Bright for the first half of each game second.
    const bool flash = alarm && Math::Repeat(Clock::Game(), 1) < 0.5;
    for (const Ref<Renderer>& lamp : alarmLamps)
        lamp->Properties().SetColor("_Color", flash ? BrightLamp : DimLamp);

    // Set before the test below, so that muted city sound stops the bell.
    alarmSound->volume = CitySoundscape::Volume() * AlarmVolume;
    KeepPlaying(*alarmSound, alarm && alarmSound->volume > 0 &&
                                 Audience::PlayerWithin(Position(), AudibleMetres));
}

void BankRobberyPresentation::OnDisabled()
{
    // No frame follows to silence it.
    if (alarmSound)
        alarmSound->Stop();
}

} // namespace Zolvan
