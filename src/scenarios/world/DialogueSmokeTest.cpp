/*
 * Holds a chain of conversations with people in the world and checks both the words and their
 * effect on the player, the speaker and the economy. Address brings the player close and calls
 * Talk, which clicks the button and confirms who is answering; Choose and Says then work on the
 * open card. The order matters: the menu check needs the courier's card still open, and each role
 * must be taken before the work that belongs to it. The last steps end a talk by distance and then
 * by disconnecting.
 */
#include "engine/core/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/WorldText.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/shared/Layers.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr float SpeechRange = 3.2f;
/// Near enough for an arrest, with room to spare.
constexpr float WithinReach = 2.6f;
/// A little more than the server wants between two changes of role.
constexpr double RoleChangeSeconds = 3.2;
constexpr Vec3 AmongWalkers{0, 0.1, -30};

// Fails at once when nobody matches, so the callers never go on with an empty reference.
Ref<NpcDialogue> FirstSpeaker(const auto& accepts)
{
    return Where(NpcDialogue::All(), accepts).at(0);
}

// Most speakers have no courier point, so its presence is tested before its kind is read.
bool IsCourierTerminal(const NpcDialogue& speaker)
{
    const auto point = speaker.Get<CourierPoint>();
    return point && point->kind == CourierPointKind::Terminal;
}

/// A citizen with an actor walks on while talking, since the server must know where it is.
bool WaitsForListener(const NpcDialogue& speaker)
{
    const auto rig = speaker.Rig();
    return !speaker.Incident() && rig && rig->route.size() > 1 &&
           rig->activity == AmbientActivity::Walk && speaker.Visible() && !speaker.Get<NpcActor>();
}

// Compares only the start of the name, so differently numbered or coloured variants all match.
// Empty material slots are skipped.
bool WearsStreetJacket(const Renderer& part)
{
    return std::ranges::any_of(part.materials, [](const auto& material) {
        return material && material->Name().starts_with("StreetJacket");
    });
}

/// Conversations through the dialogue card: what people say, what a talk blocks, and what ends it.
class DialogueSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.readyLabel = "WORLD_READY",
                  .seconds = 40,
                  .settleSeconds = 0.5,
                  .arrivalLabel = "ARRIVED"};
        shot = {.path = "dialogue-{}.png",
                .phoneFile = "dialogue-{}.png",
                .leadSeconds = 0.6,
                .settleSeconds = 0.7};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 80);
        co_await Seconds(1);
        Daylight();

        const Ref<NpcDialogue> courier = FirstSpeaker(IsCourierTerminal);
        co_await AskCourier(courier);
        // Relies on AskCourier leaving its conversation open.
        CheckMenuTakesOver();
        co_await CheckWallBlocksSpeech(courier);

        const Ref<NpcDialogue> staff =
            FirstSpeaker([](const NpcDialogue& each) { return each.Name() == "StaffMedic"; });
        co_await Address(staff);
        Check(Says("плохо"), "SERVICE_STAFF_DIALOGUE");
        hud->CloseDialogue();

        // IsDefiant is asked first, so the incident is read only for speakers who pass that test.
        // An incident already dealt with could not be used for the arrest later.
        const Ref<NpcDialogue> defiant = FirstSpeaker([](const NpcDialogue& each) {
            return each.IsDefiant() && each.Incident()->Available();
        });
        co_await Confront(defiant);
        co_await TakeRole(CityRole::Police, "POLICE_ROLE");
        co_await Attend(defiant->Incident(), "ARREST", 8);
        co_await TakeRole(CityRole::Medic, "MEDIC_ROLE");
        co_await TreatPatient();

        CheckLabels();
        co_await StopWalker();
        co_await WalkAwayAndLeave(staff);
    }

    Routine AskCourier(Ref<NpcDialogue> courier)
    {
        co_await Address(courier);
        Check(Says("посылка"), "COURIER_CONTEXT");
        Check(player->ModalOpen() && !player->interactor->Enabled() &&
                  !player->joystick->Enabled() && !player->lookArea->Enabled(),
              "MODAL_INPUT_BLOCKED");

        // Read before the first reply is chosen, so a reward from any of the three answers would
        // show up. The pause before the comparison leaves time for a late change to arrive.
        const int64_t before = Balance();
        Choose(0);
        Check(Says("внутрь Кул-Шарифа"), "COURIER_REPLY");
        Choose(1);
        Check(Says("Центральной"), "DIRECTIONS_REPLY");
        Choose(2);
        Check(Says("журнал"), "CITY_ACTIVITIES_REPLY");
        co_await AwaitSilentRefusal(0.5);
        Check(Balance() == before && Own<NetworkCourierJob>().State() == CourierState::None,
              "DIALOGUE_DOES_NOT_GRANT_REWARD_OR_JOB");
        co_await Shot("courier");
    }

    // Opening the menu must close the conversation, not lie on top of it. Closing the menu then
    // has to give full control back, which would fail if the replaced card still counted as open.
    void CheckMenuTakesOver()
    {
        hud->Open();
        Check(!hud->DialogueOpen() && hud->IsOpen() && player->ModalOpen(),
              "MENU_REPLACES_DIALOGUE");
        hud->Close();
        Check(player->CanUseActions(), "CLOSE_RESTORES_CONTROL");
    }

    Routine CheckWallBlocksSpeech(Ref<NpcDialogue> speaker)
    {
        SceneObject& wall = SceneObject::Create("SmokeSpeechWall");
        wall.SetLayer(Layers::Environment);
        // Halfway between the two and raised by one: a player at x 0 and a speaker at x 2 put the
        // wall at x 1. It is thin along X, the line on which Address places the player for a
        // speaker without an incident.
        wall.SetPosition((player->Position() + speaker->Position()) / 2 + Vec3::Up);
        wall.Add<BoxCollider>().SetSize({0.25, 3, 3});
        Check(!speaker->Reachable(*player, SpeechRange), "WALL_BLOCKS_SPEECH");
        wall.Destroy();
        co_await NextFrame();
    }

    Routine Confront(Ref<NpcDialogue> defiant)
    {
        co_await Address(defiant);
        // Checked before any reply is chosen, so the greeting alone must not give the role away.
        Check(!Says("бандит") && !Says("РАЗЫСКИВАЕТСЯ"), "NO_ROLE_DISCLOSURE");
        Choose(0);
        // Any one of three phrases passes, so the check does not depend on which refusal is
        // spoken.
        Check(Says("дела") || Says("нравоучений") || Says("мешай"), "DEFIANT_REPLY");

        co_await CheckAfter(0.6, TurnsBy(defiant->Rig()->rightElbow, 2), "SPEECH_JOINT_ANIMATION");
        const Vec3 stood = defiant->Position();
        co_await Seconds(0.5);
        Check(Distance(defiant->Position(), stood) < 0.15f, "SERVER_NPC_STOPS_NEAR_LISTENER");
        Check(!Where(AllBelow<Renderer>(defiant->Rig()->visual), WearsStreetJacket).empty(),
              "VARIED_CRIMINAL_CLOTHING");
        co_await Shot("street");
        hud->CloseDialogue();
    }

    Routine TakeRole(CityRole next, std::string label)
    {
        // The wait comes before the request, so two calls in a row are always far enough apart for
        // the server. The first call pays for it too.
        co_await Seconds(RoleChangeSeconds);
        Role().RequestRole(next);
        // A request does not change the role at once, so the role is polled until it matches.
        co_await Until([&] { return Role().Role() == next; }, label, 10);
        co_await Seconds(0.4);
    }

    // Waits in two stages. Seeing Busy proves that the work began, and the second wait needs both
    // the incident closed and the role idle again. The time limit passed in covers only the second
    // stage, since starting has its own 10 seconds.
    Routine Attend(Ref<CityIncident> incident, std::string work, double seconds)
    {
        Role().RequestAction(incident->NetObject());
        co_await Until([this] { return Role().Busy(); }, work + "_STILL_STARTS", 10);
        co_await Until([&] { return !incident->Available() && !Role().Busy(); },
                       work + "_STILL_COMPLETES", seconds);
    }

    Routine TreatPatient()
    {
        const Ref<NpcDialogue> patient = FirstSpeaker([](const NpcDialogue& each) {
            return each.IsPatient() && each.Incident()->Available();
        });
        co_await Address(patient);
        Check(Says("врача"), "PATIENT_ASKS_FOR_HELP");
        hud->CloseDialogue();
        co_await Attend(patient->Incident(), "TREATMENT", 10);
        // The player is still beside the patient, so the talk is reopened without travelling. The
        // new words must reflect the finished treatment.
        co_await Talk(patient);
        Check(Says("лучше"), "PATIENT_RECOVERY_DIALOGUE");
        hud->CloseDialogue();
    }

    // Looks only at text hung above 1.8 on a speaker, where a name plate would float. Such a label
    // may exist as long as it is inactive.
    void CheckLabels()
    {
        for (const Ref<NpcDialogue>& speaker : NpcDialogue::All())
            for (const SceneObject* child : speaker->Object().Children())
                if (child->Get<WorldText>() && child->LocalPosition().y > 1.8f)
                    Check(!child->ActiveInHierarchy(), "NO_FLOATING_IDENTITY");
        Check(Every(CityIncident::All(),
                    [](const CityIncident& each) {
                        // Reads as "a bank must have a label"; every other kind of incident passes
                        // without one.
                        return each.kind != IncidentKind::Bank || each.label;
                    }),
              "WORLD_BANK_SIGN_RETAINED");
    }

    Routine StopWalker()
    {
        co_await Travel(AmongWalkers);
        // Picked after the journey, because nearest depends on where the player now stands.
        const Ref<NpcDialogue> walker =
            Nearest(Where(NpcDialogue::All(), WaitsForListener), player->Position());
        co_await Address(walker);
        const Vec3 stopped = walker->Position();
        co_await Seconds(1);
        // The limit is tight while the talk lasts and loose after it. In the 0.2 seconds after
        // closing, a walker at 1.5 a second covers 0.3, which passes, while a leap to where the
        // route would have taken them does not.
        Check(Distance(walker->Position(), stopped) < 0.05f, "AMBIENT_PAUSES_FOR_DIALOGUE");
        hud->CloseDialogue();
        co_await Seconds(0.2);
        Check(Distance(walker->Position(), stopped) < 0.7f, "AMBIENT_RESUMES_WITHOUT_JUMP");
    }

    Routine WalkAwayAndLeave(Ref<NpcDialogue> staff)
    {
        co_await Address(staff);
        // Nothing closes the card by hand here, so the distance of 12 has to do it, on the
        // player's side and on the speaker's.
        co_await Travel(staff->Position() + Vec3::Forward * 12);
        Check(!hud->DialogueOpen() && !staff->Talking(), "DISTANCE_CLOSES_DIALOGUE");

        // Opened again because the previous step closed it, and the disconnect has to meet a live
        // conversation.
        co_await Address(staff);
        co_await Leave(1);
        // The interface may be gone after leaving, which counts as closed.
        Check(!hud || !hud->DialogueOpen(), "DISCONNECT_CLOSES_DIALOGUE");
    }

    /// Goes up to the speaker and opens the conversation.
    Routine Address(Ref<NpcDialogue> speaker)
    {
        const Vec3 side = speaker->Incident() ? Vec3::Forward : Vec3::Right;
        // Someone on patrol walks on while the street loads, and stops only for a player nearby.
        do {
            // The speaker's position is read anew on each pass. Arriving 2 away from someone who
            // then walks on by 0.7 leaves 2.7, more than the 2.6 allowed, so the player follows
            // again.
            co_await Travel(speaker->Position() + side * 2);
            Face(*speaker);
            co_await Seconds(0.4);
        } while (Distance(player->Position(), speaker->Position()) > WithinReach);
        co_await Talk(speaker);
    }

    // Expects the player to be near already. The last check compares the speaker as well, because
    // the button could belong to someone else standing close by.
    Routine Talk(Ref<NpcDialogue> speaker)
    {
        Face(*speaker);
        co_await Until([this] { return hud->TalkButton()->Object().ActiveInHierarchy(); },
                       "TALK_BUTTON_NEAR_PERSON", 5);
        hud->TalkButton()->Click();
        co_await NextFrame();
        Check(hud->DialogueOpen() && hud->Conversation() == speaker, "CONVERSATION_OPENS");
    }

    void Face(const NpcDialogue& speaker)
    {
        // The controller is switched off first, or it would move the camera away from the position
        // set below. It is not switched on again in this scenario.
        player->cameraController->SetEnabled(false);
        SceneObject& camera = player->localCamera->Object();
        camera.SetPosition(player->Position() + Vec3{2, 1.7, 0});
        camera.LookAt(speaker.Eye());
    }

    // Counts replies from zero and fails if the card offers fewer.
    void Choose(size_t reply) { hud->DialogueChoices().at(reply)->Click(); }
    bool Says(std::string_view words) const { return Text::Contains(hud->DialogueText(), words); }
    NetworkCityRole& Role() const { return Own<NetworkCityRole>(); }
};

const bool registered = SmokeRegistry::Add<DialogueSmokeTest>({
    .flag = "-zolvan-dialogue-smoke",
    .objectName = "DialogueSmoke",
    .word = "DIALOGUE",
    .deadline = 240,
});

} // namespace
} // namespace Zolvan
