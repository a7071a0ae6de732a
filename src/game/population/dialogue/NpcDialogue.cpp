/*
 * Makes figures of a scene into speakers and answers for them. Install adds the component,
 * creation caches the rig, the incident and the wording, and enabling or disabling keeps the
 * shared registry in step. Eye and Reachable build on the cached state, while Topic, Greet and
 * Reply each describe the speaker afresh and leave the choice of words to DialogueLines. The late
 * update animates a rig only where no other part is taken to do so.
 */
#include "game/population/dialogue/NpcDialogue.h"

#include "engine/physics/Physics.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Scenes.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/citizens/UnsteadyVisitor.h"
#include "game/population/dialogue/DialogueLines.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/DedicatedServer.h"
#include "game/shared/LateStage.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr float EyeHeight = 1.5f;
constexpr float LyingEyeHeight = 0.65f;
constexpr float NameLabelHeight = 1.8f;

std::vector<Ref<NpcDialogue>>& Registry()
{
    static std::vector<Ref<NpcDialogue>> dialogues;
    return dialogues;
}

Speaker::Incident PartIn(IncidentKind kind)
{
    switch (kind) {
    case IncidentKind::Criminal:
        return Speaker::Incident::Criminal;
    case IncidentKind::Civilian:
        return Speaker::Incident::Civilian;
    case IncidentKind::Patient:
        return Speaker::Incident::Patient;
    default:
        return Speaker::Incident::Other;
    }
}

} // namespace

void NpcDialogue::Initialize()
{
    // Serves only as the key of the subscription. Unsubscribing it first keeps a second Initialize
    // from installing everything twice.
    static const Tracked installer;
    Scenes::Loaded().Unsubscribe(installer);
    Scenes::Loaded().Subscribe(installer, Install);
}

// Inactive figures are included, since they may be shown later. GetOrAdd leaves one component on a
// figure that several searches find, or that is installed again.
void NpcDialogue::Install(Scene& scene)
{
    for (const auto& citizen : scene.FindAll<AmbientCitizen>(Inactive::Include))
        citizen->Object().GetOrAdd<NpcDialogue>();
    for (const auto& stand : scene.FindAll<ClothingStand>(Inactive::Include))
        stand->Object().GetOrAdd<NpcDialogue>();
    for (const auto& point : scene.FindAll<CourierPoint>(Inactive::Include)) {
        // A courier point without a "Citizen" object has nobody to talk to.
        if (point->Object().Find("Citizen"))
            point->Object().GetOrAdd<NpcDialogue>();
    }
}

const std::vector<Ref<NpcDialogue>>& NpcDialogue::All()
{
    return Registry();
}

bool NpcDialogue::IsDefiant() const
{
    return incident && incident->kind == IncidentKind::Criminal;
}

bool NpcDialogue::IsPatient() const
{
    return incident && incident->kind == IncidentKind::Patient;
}

bool NpcDialogue::Visible() const
{
    const Ref<NpcActor> actor = Get<NpcActor>();
    // Each test of a part applies only where that part exists, so a stand without a rig or an
    // actor needs just to be active and enabled.
    if (!ActiveAndEnabled() || (actor && actor->Active()) ||
        (rig && !rig->visual->ActiveInHierarchy()))
        return false;
    // A worker on the incident always hides the speaker. Otherwise a criminal counts only while
    // the incident is available, but a civilian or a patient stays visible after that.
    return !incident || (!incident->Worker() && (incident->Available() || !IsDefiant()));
}

Vec3 NpcDialogue::Eye() const
{
    // A patient is taken to lie only while the incident is available; afterwards the eye is at
    // standing height again.
    return Position() +
           Vec3::Up * (IsPatient() && incident->Available() ? LyingEyeHeight : EyeHeight);
}

bool NpcDialogue::Reachable(const NetworkPlayer& player, float range) const
{
    if (Distance(player.Position(), Position()) > range || !Visible())
        return false;
    // The line runs from eye height to eye height, so a low obstacle does not end a talk, while a
    // wall or a vehicle between the two does.
    return !Physics::Linecast(player.Position() + Vec3::Up * EyeHeight, Eye(),
                              Layers::Mask(Layers::Environment, Layers::Vehicle));
}

std::string_view NpcDialogue::Topic() const
{
    return DialogueLines::Topic(Describe());
}

std::string_view NpcDialogue::Greet() const
{
    return DialogueLines::Greeting(Describe());
}

std::string_view NpcDialogue::Reply(int choice) const
{
    return DialogueLines::Reply(Describe(), choice);
}

void NpcDialogue::OnCreated()
{
    rig = Get<AmbientCitizen>();
    incident = Get<CityIncident>();
    // Decided once, at creation. OnLate leaves such figures alone, so that they are not animated
    // twice in a frame.
    externallyAnimated =
        incident || Get<UnsteadyVisitor>() || Object().GetInParents<AmbientDistrict>();
    // A walker may have set off before this component came, by a different way on each client.
    const Vec3 home = rig && !rig->route.empty() ? rig->route.front() : Position();
    variant = DialogueLines::Variant(home.x, home.z);

    // Hides the text above the head, not lower signs: a label at a local height of 2.0 goes, one
    // at 1.8 or below stays.
    for (SceneObject* child : Object().Children()) {
        if (child->Get<WorldText>() && child->LocalPosition().y > NameLabelHeight)
            child->SetActive(false);
    }
}

void NpcDialogue::OnEnabled()
{
    Registry().emplace_back(this);
}

void NpcDialogue::OnDisabled()
{
    // A speaker disabled in the middle of a talk must not still count as talking when it is
    // enabled again.
    std::erase(Registry(), this);
    talking = false;
}

void NpcDialogue::OnLate()
{
    if (IsDedicatedServer())
        return SetEnabled(false);
    if (!rig || externallyAnimated ||
        !Audience::Within(Audience::ViewGoal(), Position(), AmbientCitizen::ShownWithin))
        return;
    if (Visible())
        rig->Animate(Clock::Game(), false);
}

int NpcDialogue::LateOrder() const
{
    return LateStage::BodyMotion;
}

// Built anew on each call, because the availability of the incident and the rig's activity can
// change during a talk. Parts the figure lacks keep the defaults of Speaker.
Speaker NpcDialogue::Describe() const
{
    Speaker speaker{.name = Name(), .variant = variant};
    speaker.sellsWeapons = static_cast<bool>(Get<WeaponVendor>());
    speaker.sellsClothes = static_cast<bool>(Object().GetInParents<ClothingStand>());
    if (const auto robot = Get<RobotCitizen>())
        speaker.robotKind = robot->kind;
    if (const auto point = Get<CourierPoint>())
        speaker.courier = point->kind == CourierPointKind::Terminal ? Speaker::Courier::Terminal
                                                                    : Speaker::Courier::Receiver;
    if (incident) {
        speaker.incident = PartIn(incident->kind);
        speaker.incidentAvailable = incident->Available();
    }
    if (rig)
        speaker.activity = rig->activity;
    return speaker;
}

} // namespace Zolvan
