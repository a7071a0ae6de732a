/*
 * Runs an emergency call: the server sends a vehicle along a fixed route to an incident, keeps it
 * there while help is given, drives it back and schedules the next call. `OnFrame` advances the
 * phases and writes them, with the distance driven, into `state`. On clients, `OnLate` derives the
 * vehicle, crew, hose and fight from that state alone and decides nothing. `SafeRoute` is checked
 * before a start and on every server frame of a call, so `Assist` and `Drive` may count on an
 * incident.
 */
#include "game/conflict/incidents/CityDispatch.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Objects.h"
#include "game/characters/body/HumanMotion.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Staging.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/Audience.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Reach.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {
namespace {

constexpr int MostCallsAtOnce = 2;
constexpr float DriveSpeed = 7;
// For each way. At 7 m/s an unhindered vehicle covers 1260 m in this time, so a longer route would
// be cut short.
constexpr double LongestDriveSeconds = 180;
/// On site, unless a player is at work.
constexpr float LongestStaySeconds = 45;

constexpr float VisibleMetres = 180;
constexpr float CompanionVisibleMetres = 140;
constexpr float CrewWalkSpeed = 1.5f;
constexpr float SirenVolume = 0.22f;
constexpr Color BeaconGlow{0.12f, 0.6f, 4};

} // namespace

std::vector<Ref<CityDispatch>> CityDispatch::All()
{
    std::vector<Ref<CityDispatch>> all = Objects::FindAll<CityDispatch>();
    std::erase_if(all, [](const Ref<CityDispatch>& dispatch) { return !dispatch->Enabled(); });
    return all;
}

// True while a running call belongs to this cash desk and its incident is still open, so the alarm
// ends with the robbery, not with the crew's return.
bool CityDispatch::BankAlarm(const CityIncident& cashDesk)
{
    return static_cast<bool>(Objects::FindFirst<CityDispatch>([&](const CityDispatch& call) {
        return call.Enabled() && call.bank == &cashDesk && call.Active() &&
               call.incident->Available();
    }));
}

std::string_view CityDispatch::Title() const
{
    constexpr std::string_view Titles[] = {"Пожар · выезд МЧС", "Пострадавший · скорая",
                                           "Банк · нападение", "Драка у клуба"};
    // The titles must stay in the order of `DispatchKind`.
    return Titles[static_cast<size_t>(kind)];
}

std::string_view CityDispatch::Status() const
{
    if (Phase() == DispatchPhase::Responding)
        return "Экипаж едет на вызов";
    return Phase() == DispatchPhase::Assisting ? "Службы на месте"
                                               : "Вызов завершён · экипаж возвращается";
}

// Demands an incident, a route of at least two points and one metre, and no contact with the peace
// zone, either at the site or along a leg.
bool CityDispatch::SafeRoute() const
{
    if (!incident || route.size() < 2 || total < 1 ||
        KremlinPeaceZone::Contains(incident->Position()))
        return false;
    const auto touches = [](Vec3 from, Vec3 to) { return KremlinPeaceZone::Crosses(from, to); };
    // Used as a search over neighbouring points: it reaches the end when no leg crosses the zone.
    return std::ranges::adjacent_find(route, touches) == route.end();
}

// Finds the point and direction at a distance along the route. With legs of 10 and 5 metres, 12
// lies 2 metres into the second; a distance past the end gives the last point.
Ray CityDispatch::Sample(float distance) const
{
    Ray sample{route.empty() ? Position() : route.back()};
    for (size_t i = 1; i < route.size(); ++i) {
        const Vec3 leg = route[i] - route[i - 1];
        const float length = leg.Length();
        // Doubled points have no direction and would divide by zero.
        if (length < 0.01f)
            continue;
        sample.direction = leg / length;
        sample.origin = route[i - 1] + sample.direction * Math::Clamp(distance, 0, length);
        if (distance <= length)
            break;
        distance -= length;
    }
    return sample;
}

// The distance shrinks on the way back, so the direction is turned to face the way of travel.
Ray CityDispatch::Heading() const
{
    const Ray sample = Sample(state->distance);
    return {sample.origin,
            Phase() == DispatchPhase::Returning ? -sample.direction : sample.direction};
}

bool CityDispatch::RoadBlocked(Vec3 position, Vec3 direction) const
{
    constexpr float LookAhead = 3;
    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>()) {
        // Covers a sphere of 3 metres around a point 3 metres ahead, so from the vehicle itself to
        // 6 metres in front. The unconscious do not stop it here.
        if (player.IsSpawned() &&
            Distance(player.Position(), position + direction * LookAhead) < LookAhead &&
            player.Require<NetworkHealth>().IsAlive())
            return true;
    }
    return Physics::SphereCast(position + Vec3::Up, 0.8f, direction, 3.5f, Reach::WallsAndVehicles)
        .has_value();
}

void CityDispatch::OnCreated()
{
    // `total` is measured once, so the route must be complete before creation and must not change
    // afterwards.
    for (size_t i = 1; i < route.size(); ++i)
        total += Distance(route[i - 1], route[i]);
}

// On the server

void CityDispatch::OnServerStarted()
{
    ScheduleIn(35, 109);
}

void CityDispatch::ScheduleIn(int fromSeconds, int toSeconds)
{
    nextEvent.Start(Random::Shared().Int(fromSeconds, toSeconds + 1));
}

void CityDispatch::PauseScheduleForTest()
{
    if (IsServer())
        nextEvent.Start(10'000);
}

bool CityDispatch::StartOnServer()
{
    // `SafeRoute` comes before the uses of `incident` because it also rejects a missing one.
    if (!IsServer() || Active() || !SafeRoute() || (bank && (bank->Worker() || !bank->Available())))
        return false;
    const auto running =
        std::ranges::count_if(All(), [](const Ref<CityDispatch>& call) { return call->Active(); });
    // Opening the incident is the last test, so a call refused for the limit leaves it untouched.
    if (running >= MostCallsAtOnce || !incident->SetEventOnServer(true))
        return false;
    // The raised serial tells clients that this is a new call; distance and assistance start
    // afresh.
    state.Set({.phase = DispatchPhase::Responding, .serial = Serial() + 1});
    phaseStarted = Clock::Unscaled();
    return true;
}

void CityDispatch::EndOnServer()
{
    // A player at work on the incident holds the call open; `OnFrame` tries again on the next
    // frame. The incident may be missing, since that is one reason for ending.
    if (!IsServer() || (incident && incident->Worker()))
        return;
    if (incident)
        incident->SetEventOnServer(false);
    // The serial survives the reset, so the next call gets a different one.
    state.Set({.serial = Serial()});
    ScheduleIn(150, 299);
}

void CityDispatch::OnFrame()
{
    if (!IsServer())
        return;

    const double elapsed = Clock::Unscaled() - phaseStarted;
    if (!Active()) {
        if (!nextEvent.Ready())
            return;
        // Set before the attempt, so that a refused start waits for another interval instead of
        // retrying each frame.
        ScheduleIn(60, 129);
        if (Objects::FindFirst<NetworkPlayer>(
                [](const NetworkPlayer& player) { return player.IsSpawned(); }))
            StartOnServer();
    } else if (!SafeRoute()) {
        EndOnServer();
    } else if (Phase() == DispatchPhase::Assisting) {
        // Comes before the drive limit, which must not count time spent on site.
        Assist(static_cast<float>(elapsed));
    } else if (elapsed > LongestDriveSeconds) {
        EndOnServer();
    } else {
        Drive();
    }
}

void CityDispatch::Assist(float elapsed)
{
    DispatchFrame frame = state.Value();
    frame.assistance = elapsed;
    // Leaves when the incident is over, or after 45 seconds if nobody is working on it.
    if (!incident->Available() || (elapsed >= LongestStaySeconds && !incident->Worker())) {
        incident->SetEventOnServer(false);
        frame.phase = DispatchPhase::Returning;
        phaseStarted = Clock::Unscaled();
    }
    state.Set(frame);
}

void CityDispatch::Drive()
{
    const Ray heading = Heading();
    // The vehicle waits where it is, but the phase's clock runs on, so a lasting obstacle ends the
    // call after `LongestDriveSeconds`.
    if (RoadBlocked(heading.origin, heading.direction))
        return;

    DispatchFrame frame = state.Value();
    const bool outbound = frame.phase == DispatchPhase::Responding;
    // A frame of 0.02 seconds moves it 0.14 metres, and it stops exactly at either end, which the
    // tests below rely on.
    frame.distance =
        Math::MoveTowards(frame.distance, outbound ? total : 0, DriveSpeed * Clock::Delta());
    // Returns without writing `frame`, which would bring the finished call back.
    if (!outbound && frame.distance <= 0)
        return EndOnServer();
    if (outbound && frame.distance >= total) {
        frame.phase = DispatchPhase::Assisting;
        phaseStarted = Clock::Unscaled();
    }
    state.Set(frame);
}

// On clients

void CityDispatch::OnLate()
{
    if (!IsClient() || !response)
        return;
    const Ray heading = Heading();
    const bool visible = Active() && Audience::PlayerWithin(heading.origin, VisibleMetres);
    PresentVehicle(heading, visible);
    PresentCrew(heading.origin, visible && Phase() == DispatchPhase::Assisting);
    PresentFight();
}

void CityDispatch::PresentVehicle(const Ray& heading, bool visible)
{
    constexpr float JumpMetres = 15;
    response->SetActive(visible);
    // A new call or a gap over 15 metres places the vehicle at once instead of sliding it across
    // the city. The exchange stands first so that it runs each frame and remembers the serial.
    const bool jumps = std::exchange(shownSerial, Serial()) != Serial() ||
                       Distance(response->Position(), heading.origin) > JumpMetres;
    response->SetPose(
        Lerp(response->Position(), heading.origin, jumps ? 1 : Math::Decay(14, Clock::Delta())),
        Slerp(response->Rotation(), Quat::LookRotation(heading.direction),
              Math::Decay(8, Clock::Delta())));

    if (siren) {
        siren->volume = CitySoundscape::Volume() * SirenVolume;
        KeepPlaying(*siren, visible && Phase() == DispatchPhase::Responding);
    }

    // Changes five times a second: the first beacon alternates with all the others.
    const bool firstIsLit = Math::ToInt64(Clock::Game() * 5) % 2 == 0;
    for (size_t i = 0; i < beacons.size(); ++i) {
        const bool lit = Active() && (i == 0) == firstIsLit;
        beacons[i]->Properties().SetColor("_EmissionColor", lit ? BeaconGlow : Color::Black);
        // The light source also needs a player nearby, while the glowing material does not.
        if (const Ref<Light> light = beacons[i]->Get<Light>())
            light->SetEnabled(lit && visible);
    }
}

void CityDispatch::PresentCrew(Vec3 vehicle, bool visible)
{
    if (!crew)
        return;
    crew->visual->SetActive(visible);
    const Vec3 site = incident->Position();
    // Computed from the time on site, not added up per frame, so a client that joins late sees the
    // crew in the right place: after 10 seconds, 15 metres along or already at the site.
    const Vec3 position = MoveTowards(vehicle + Vec3::Right * 2, site + Vec3::Right * 1.5f,
                                      state->assistance * CrewWalkSpeed);
    if (hose) {
        // Updated before the early return, so that the hose disappears with the crew.
        hose->SetEnabled(visible && incident->Available() && Distance(position, site) < 3);
        hose->points = {position + Vec3::Up, site + Vec3::Up * 0.5f};
    }
    if (!visible)
        return;

    crew->Object().SetPosition(position);
    // Looking at the crew's own height keeps the body upright.
    crew->Object().LookAt(site.WithY(position.y));
    crew->Animate(Clock::Game(), Distance(position, site) > 2);
    // Applied after `Animate`, so that the raised arms are not overwritten.
    if (kind == DispatchKind::Fire) {
        Bend(*crew->rightArm, -65);
        Bend(*crew->leftArm, -55);
    }
}

void CityDispatch::PresentFight()
{
    const float time = HumanMotion::Time(Clock::Game());
    const bool fighting = incident && incident->Available();
    if (companion) {
        const bool visible = Active() && fighting &&
                             Audience::PlayerWithin(incident->Position(), CompanionVisibleMetres);
        companion->visual->SetActive(visible);
        if (visible) {
            companion->Animate(time, false);
            // A second's offset keeps the two fighters from striking together.
            PoseFight(*companion, time + 1);
        }
    }
    // The incident's own figure fights only at the club, and whether or not the vehicle is on its
    // way.
    if (kind == DispatchKind::ClubFight && fighting && incident->animationRig)
        PoseFight(*incident->animationRig, time);
}

void CityDispatch::PoseFight(AmbientCitizen& rig, float time)
{
    // The fifth power leaves a short jab with a long pause: a sine of 0.5 gives about 0.03. At the
    // peak the shoulder reaches -100 and the elbow is straight at 0.
    const float punch = std::pow(std::max(0.0f, std::sin(3 * time)), 5.0f);
    Bend(*rig.rightArm, -45 - 55 * punch, 0, 15);
    Bend(*rig.rightElbow, -65 * (1 - punch));
    Bend(*rig.leftArm, -40, 0, -15);
    Bend(*rig.leftElbow, -75);
    Bend(*rig.visual, 0, 8 * std::sin(2 * time), 4 * std::sin(1.3f * time));
}

} // namespace Zolvan
