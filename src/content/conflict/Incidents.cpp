/*
 * Sets out the city's incidents, and the calls to which a service crew is sent. One builder takes
 * the standing places, then the cash desk with its hall, then the calls, each of which adds an
 * incident of its own. Its counters run through the whole sequence, so the order settles the
 * incidents' names and the citizens' numbers, and with these their clothes. Incident visuals,
 * crews and vehicles start switched off, and the components get references to them.
 */
#include "content/conflict/CityConflict.h"
#include "content/conflict/ConflictSounds.h"
#include "content/conflict/Fittings.h"
#include "content/conflict/IncidentScenery.h"
#include "content/conflict/RoleProps.h"
#include "content/kit/Kit.h"
#include "content/people/Citizens.h"
#include "content/people/Cloths.h"
#include "content/session/Usables.h"
#include "content/vehicles/ServiceCars.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Color.h"
#include "engine/net/NetworkTransform.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/WorldText.h"
#include "game/characters/vehicles/VehicleLighting.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/citizens/AmbientCitizen.h"

#include <map>

namespace Zolvan {
namespace {

using enum IncidentKind;

// Positions are in the map's frame. Without a patrol end, the incident stays where it is.
struct IncidentPlace {
    IncidentKind kind;
    Vec3 position;
    std::optional<Vec3> patrolEnd;
    float yaw = 0;
};

/// Incidents are numbered by kind in this order, and those of the calls after them.
constexpr IncidentPlace StandingIncidents[] = {
    {Fire, {36, 0, -225}},
    {Fire, {-70, 0, -225}},
    {Fire, {-32, 0, -335}},
    {Patient, {-25, 0, -170}},
    {Patient, {38, 0, -368}},
    {Criminal, {-82, 0, -330}, {{-82, 0, -390}}},
    {Criminal, {68, 0, -415}, {{68, 0, -470}}},
    {Civilian, {-28, 0, -262}, {{-28, 0, -298}}},
    {Civilian, {44, 0, -150}, {{44, 0, -200}}},
    {Civilian, {-98, 0, -150}, {{-98, 0, -205}}},
    {Civilian, {-98, 0, -230}, {{-98, 0, -290}}},
    {Civilian, {52, 0, -200}, {{52, 0, -240}}},
    {Civilian, {-60, 0, -132}, {{-20, 0, -132}}},
};

// Kept apart from the standing places because its incident is needed again, for the hall and for
// the robbery call.
constexpr IncidentPlace CashDesk{Bank, {-70, 0, -160}, {}, 90};

/// Looks of the garment catalog.
constexpr int Hoodie = 9;
constexpr int Tracksuit = 12;

// The route must not be empty: the vehicle is placed at its first point and the crew at its last.
struct CallPlan {
    DispatchKind kind;
    CityRole service;
    Cloths::Service uniform;
    IncidentPlace incident;
    std::vector<Vec3> route;
};

/// A player ahead halts a crew, so each route ends beside its incident and not at it. The crew then
/// walks straight to the incident's east side, and must not have to walk through it.
std::vector<CallPlan> Calls()
{
    // The fire call, for one, ends at (60, -387), 8 m across and 11 m along from its fire at (68,
    // -398).
    return {
        {DispatchKind::Fire,
         CityRole::Firefighter,
         Cloths::Service::Rescue,
         {Fire, {68, 0, -398}},
         {{60, 0, -285}, {60, 0, -387}}},
        {DispatchKind::Medical,
         CityRole::Medic,
         Cloths::Service::Medic,
         {Patient, {68, 0, -186}},
         {{60, 0, -285}, {60, 0, -197}}},
        {DispatchKind::BankRobbery,
         CityRole::Police,
         Cloths::Service::Police,
         {Criminal, {-56, 0, -150}},
         {{-90, 0, -290}, {-90, 0, -142}, {-58, 0, -142}}},
        {DispatchKind::ClubFight,
         CityRole::Police,
         Cloths::Service::Police,
         {Criminal, {68, 0, -320}},
         {{60, 0, -460}, {60, 0, -331}}},
    };
}

// Adds incidents and calls to one map. Use a single builder for the whole map, since a second
// would start its counters again and repeat names and citizen numbers.
class IncidentBuilder {
public:
    explicit IncidentBuilder(SceneObject& map) : map(map) {}

    CityIncident& Add(const IncidentPlace& place, bool eventControlled = false)
    {
        // Counts start at zero for each kind. The three standing fires take 0 to 2, so the fire
        // call's incident gets 3.
        const std::string name =
            fmt::format("Incident_{}{}", ToString(place.kind), counts[place.kind]++);
        SceneObject& object = map.CreateChild(name, place.position, Quat::FromYaw(place.yaw));
        object.Add<NetworkObject>();
        object.Add<NetworkTransform>();
        AddPickTrigger(object, {0, 0.9, 0},
                       place.kind == Fire ? Vec3{1.6, 1.8, 1.6} : Vec3{0.9, 1.8, 0.9});

        CityIncident& incident = object.Add<CityIncident>();
        incident.kind = place.kind;
        incident.eventControlled = eventControlled;
        // Falls back to the incident's own place, which makes a patrol of no length.
        incident.patrolEnd = place.patrolEnd.value_or(place.position);
        if (place.kind == Fire) {
            incident.visual = AddFire(object);
            incident.label = Fittings::AddLabel(object, "", 3.1f, 0.34f, Color::Hex(0xffd27a));
        } else if (place.kind == Bank) {
            incident.visual = AddCashDesk(object);
            incident.label = Fittings::AddLabel(object, "", 3.1f, 0.34f, Color::Hex(0xffd27a));
        } else {
            // A criminal gets a street jacket and a fixed look, the others no set jacket.
            // Patients, and people whose incident belongs to a call, are not to be disturbed.
            CitizenPlan plan = place.kind == Criminal ? NextThug(Hoodie) : NextCitizen(nullptr);
            plan.disturbable = place.kind != Patient && !eventControlled;
            plan.bold = place.kind == Criminal;
            incident.animationRig = BuildCitizen(object, plan);
            incident.visual = incident.animationRig->visual;
        }
        // Each branch above has set the visual by now. A label hangs from the incident itself, so
        // it is not switched off along with it.
        incident.visual->SetActive(false);
        return incident;
    }

    CityDispatch& Add(const CallPlan& plan)
    {
        // Created without a position, it stays at the map's origin, so route points and incident
        // positions serve unchanged as local positions of its children.
        SceneObject& object = map.CreateChild(fmt::format("Dispatch_{}", ToString(plan.kind)));
        object.Add<NetworkObject>();
        CityDispatch& call = object.Add<CityDispatch>();
        call.kind = plan.kind;
        call.route = plan.route;
        // Made before the crew, so a person in the incident takes the lower citizen number. The
        // flag marks it as controlled by the call.
        call.incident = Add(plan.incident, true);

        AddVehicle(call, plan.service);
        call.crew = AddHiddenCitizen(object, "Crew", plan.route.back(), 0,
                                     NextCitizen(Cloths::Uniform(plan.uniform)));
        // It walks straight to its fire, and would push people into the flames.
        call.crew->solid = false;
        // Medics go bareheaded. The hat hangs from the head's rig, so it follows the head and is
        // hidden with the visual.
        if (plan.service != CityRole::Medic) {
            const auto& hat =
                plan.service == CityRole::Police ? RoleProps::PoliceCap() : RoleProps::FireHelmet();
            Kit::AddMesh(*call.crew->visual->Find("HeadRig"), hat->Name(), hat);
        }
        if (plan.kind == DispatchKind::Fire)
            call.hose = Fittings::AddWaterJet(object, "Hose");
        // Stands 1.1 m in front of the call's criminal and is turned by 180 degrees, so the two
        // face each other.
        if (plan.kind == DispatchKind::ClubFight)
            call.companion =
                AddHiddenCitizen(object, "Companion", plan.incident.position + Vec3::Forward * 1.1f,
                                 180, NextThug(Tracksuit));
        return call;
    }

private:
    // Takes the next number, the first being 20,001. A given jacket always means a man; without
    // one, even numbers are women. The jacket is tested before it is moved from.
    CitizenPlan NextCitizen(std::shared_ptr<Material> jacket)
    {
        ++citizenNumber;
        const bool female = !jacket && citizenNumber % 2 == 0;
        return {.number = citizenNumber, .attire = {female, std::move(jacket)}};
    }

    /// A citizen's number picks the clothes.
    CitizenPlan NextThug(int look)
    {
        constexpr int Looks = 16;
        CitizenPlan plan = NextCitizen(Cloths::StreetJacket());
        // Multiplying by 16 leaves room for the look as the remainder. Number 20,003 with look 9
        // becomes 320,057, which still gives 9 modulo 16, and different citizens keep different
        // numbers.
        plan.number = plan.number * Looks + look;
        return plan;
    }

    // Only the visual is switched off; the citizen's object itself stays active.
    static AmbientCitizen& AddHiddenCitizen(SceneObject& parent, std::string name, Vec3 position,
                                            float yaw, const CitizenPlan& plan)
    {
        AmbientCitizen& citizen = AddCitizen(parent, std::move(name), position, yaw, plan);
        citizen.visual->SetActive(false);
        return citizen;
    }

    // Parks the vehicle at the start of the route. The whole object is inactive, so its lamps can
    // be lit and its siren attached now without being seen or heard.
    static void AddVehicle(CityDispatch& call, CityRole service)
    {
        SceneObject& vehicle = call.Object().CreateChild("Response", call.route.front());
        vehicle.SetActive(false);
        call.response = vehicle;
        const ServiceCarModel model = ServiceCarModel::AddTo(vehicle, service);
        for (const Ref<Renderer>& lamp : model.car.headlamps)
            lamp->Properties().SetColor("_EmissionColor", VehicleLighting::HeadlightOn);
        for (const Ref<Renderer>& lamp : model.car.tailLamps)
            lamp->Properties().SetColor("_EmissionColor", VehicleLighting::TailLightOn);
        call.beacons = model.beacons;
        // One light on the first beacon serves for the whole vehicle, so the model must have at
        // least one beacon.
        Light& flash = call.beacons.front()->Object().Add<Light>();
        flash.color = Color::Hex(0x3a66ff);
        flash.intensity = 2.5f;
        flash.range = 12;

        AudioSource& siren = vehicle.Add<AudioSource>();
        siren.clip = ConflictSounds::Siren();
        siren.loop = siren.spatial = true;
        siren.minDistance = 8;
        siren.maxDistance = 110;
        call.siren = siren;
    }

    // Held by reference, so the map must outlive the builder.
    SceneObject& map;
    std::map<IncidentKind, int> counts;
    /// Above the numbers of the districts' citizens.
    int citizenNumber = 20'000;
};

} // namespace

void AddIncidents(SceneObject& map)
{
    IncidentBuilder builder(map);
    for (const IncidentPlace& place : StandingIncidents)
        builder.Add(place);

    // Comes before the calls, because the robbery call below refers to this incident as its bank.
    // That call's own incident is a separate criminal.
    CityIncident& cashDesk = builder.Add(CashDesk);
    AddBankHall(map, cashDesk);

    for (const CallPlan& plan : Calls()) {
        CityDispatch& call = builder.Add(plan);
        if (plan.kind == DispatchKind::BankRobbery)
            call.bank = cashDesk;
    }
}

} // namespace Zolvan
