/*
 * Follows one account from its first character to driving and sightseeing, or, in mode "reload",
 * checks only that the saved character is still there. Refused profiles are tried before the real
 * one, since their checks rely on an account without a profile. The same Heroine record is used to
 * create, to compare after a reload and to recognise her hair on any figure that shows her. Rides
 * and visits then repeat one sequence for each vehicle and place, with labels built from its name.
 */
#include "engine/audio/AudioSource.h"
#include "engine/physics/Walker.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/characters/appearance/CharacterLookCatalog.h"
#include "game/characters/appearance/CharacterLookPresentation.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WaterSurface.h"
#include "game/world/sound/StreetMusicVolume.h"
#include "scenarios/characters/Creation.h"
#include "scenarios/characters/Fleet.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

// The kind is also the ending of the chunk's id and part of the model's name, so it must match the
// content exactly. Music is checked only where hasMusic is set.
struct Landmark {
    std::string kind;
    bool hasMusic;
};

const Landmark Landmarks[] = {
    {"tandem", true}, {"parkhouse", true}, {"kfu", true}, {"kai", false}, {"kgeu", false}};

/// 25 for the square of each starting stat.
constexpr int StartingStrength = 100;
// By this rule 100 belongs to a stat of 2, as 25 * 2 * 2, and 25 to a stat of 1. Both must follow
// the stats that Heroine carries.
constexpr int StartingSocialSkill = 25;

// The reload compares the whole record, so the run that creates her and the run that finds her
// must build the same one. A changed field fails against an account saved earlier.
CharacterProfile Heroine()
{
    CharacterProfile profile = TestProfile("Лина Сорвина");
    profile.gender = 1;
    profile.appearance = 2;
    return profile;
}

// Works for any figure, be it the player's own body or the rider on a seat.
bool ShowsHerHair(const SceneObject& figure)
{
    const CharacterProfile heroine = Heroine();
    const CitizenFaceLook& own =
        Resources::Require<CitizenFaceCatalog>(CitizenFaceCatalog::Path)
            ->looks.at(CitizenFaceCatalog::Index(heroine.gender, heroine.appearance));
    const Ref<SceneObject> hair = figure.FindDescendant("NaturalHairLOD0");
    // The order guards the dereference: a figure without that hair object gives false. The mesh
    // must be the very one that the catalogue lists first for her face, so another character's
    // hair does not pass.
    return hair && hair->ActiveSelf() && hair->Require<MeshRenderer>().mesh == own.hair[0];
}

/// A new account creates its heroine, who rides a motorcycle and a jet-ski and visits five
/// landmarks. A later process finds her saved.
class CommunitySmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "community-{}.png", .phoneFile = "community-{}.png", .settleSeconds = 0.8};
        // The braces take the label given to Travel: "PLACE_kfu" is marked as "PLACE_kfu_REQUEST",
        // "PLACE_kfu" and "PLACE_kfu_ARRIVED".
        travel = {.requestLabel = "{}_REQUEST",
                  .readyLabel = "{}",
                  .seconds = 40,
                  .settleSeconds = 0.8,
                  .arrivalLabel = "{}_ARRIVED",
                  .closesHud = true};
        // A seeded phone signs in with the account from the fixture, and mode "android" does
        // nothing here. All other modes, "reload" among them, press the host button.
        if (mode == "android-seeded")
            SignIn(co_await TakeFixture("community-fixture.json", "FIXTURE_READY", 40));
        else if (mode != "android")
            Press("HostButton");
        co_await EnterWorld("AUTH", 100);
        identity = Own<NetworkIdentity>();
        co_await Seconds(2);
        Daylight();
        // Ends the script here, as everything below would need an account without a profile.
        if (mode == "reload")
            co_return CheckReloaded();

        co_await TryInvalidProfiles();
        co_await CreateHeroine();
        CheckLooks();

        const auto jetSkis = Vehicles(IsWatercraft);
        Check(jetSkis.size() == 2, "TWO_JETSKIS");
        Check(Vehicles(IsMotorcycle).size() == 3, "THREE_MOTORCYCLES");
        co_await Ride(NearestMotorcycle(), "MOTORCYCLE");
        // The one with the smallest x, so the choice does not hang on the order in which the
        // vehicles are found.
        co_await Ride(
            std::ranges::min(jetSkis, {}, [](const auto& each) { return each->Position().x; }),
            "JETSKI");

        for (const Landmark& landmark : Landmarks)
            co_await Visit(landmark);
        co_await Seconds(4);
    }

    void CheckReloaded()
    {
        // Passes only if an earlier run has created the heroine in the same account.
        Check(identity->Profile() == Heroine(), "PROFILE_RELOADED");
        Check(Skills().strength == StartingStrength, "STARTING_POINTS_RELOADED");
    }

    Routine TryInvalidProfiles()
    {
        Check(!identity->Created(), "NEW_ACCOUNT_NO_PROFILE");
        hud->OpenIdentity();
        Check(hud->IdentityOpen() && player->ModalOpen(), "CREATOR_MODAL");
        co_await Shot("creator");

        // Differs from the valid heroine in one field, so a refusal can only be due to that. The
        // same holds for the name with markup below.
        CharacterProfile tooStrong = Heroine();
        tooStrong.strength = 9;
        co_await AskToCreate(identity, tooStrong, 0.7);
        // A refusal shows only as a profile that is still missing after the 0.7 seconds, so the
        // wait must be long enough for an accepted one to appear.
        Check(!identity->Created(), "INVALID_POINTS_REJECTED");

        CharacterProfile markedUp = Heroine();
        markedUp.name = "<b>Лина</b>";
        co_await AskToCreate(identity, markedUp, 0.7);
        Check(!identity->Created(), "MARKUP_NAME_REJECTED");
    }

    Routine CreateHeroine()
    {
        identity->Create(Heroine());
        // Creation is answered later, so the script waits for the profile and does not rely on the
        // call's return.
        co_await Until([this] { return identity->Created(); }, "PROFILE_CREATED", 12);
        co_await Seconds(0.8);
        // Closed and opened again, so that the picture shows the creator as it opens with a
        // profile in place.
        hud->CloseIdentity();
        hud->OpenIdentity();
        co_await Shot("hero");
        Check(Skills().strength == StartingStrength &&
                  Skills().communication == StartingSocialSkill &&
                  Skills().reputation == StartingSocialSkill,
              "STARTING_SKILLS_GRANTED");

        // Sends the same valid profile again. If the starting points were added a second time,
        // strength would no longer be 100.
        co_await AskToCreate(identity, Heroine(), 0.8);
        Check(Skills().strength == StartingStrength, "DUPLICATE_GRANT_REJECTED");
        hud->Close();
    }

    void CheckLooks()
    {
        const auto& looks = Own<CharacterLookPresentation>().catalog->looks;
        const auto bare = [](const CharacterLook& look) { return look.parts.empty(); };
        // Also refuses a catalogue of the right size in which some look has no parts.
        Check(looks.size() == 6 && std::ranges::none_of(looks, bare), "SIX_LOOKS");
        Check(ShowsHerHair(*player->Object().Find("Visual/HeadRig")), "FEMALE_HAIR_VISIBLE");
    }

    Routine Ride(Ref<NetworkVehicle> vehicle, std::string label)
    {
        const bool onWater = IsWatercraft(*vehicle);
        co_await Mount(vehicle, label);

        // Read before the throttle is applied, as the distance is measured from here.
        const Vec3 parked = vehicle->Position();
        HoldControls({.Throttle = 1});
        co_await CheckAfter(
            2, [&] { return Distance(vehicle->Position(), parked) > 1.5f; }, label + "_MOVES");
        // Taken while driving straight, so that only the turn after steering counts. The angle has
        // no sign and does not tell left from right.
        const Quat straight = vehicle->Rotation();
        HoldControls({.Throttle = 0.5f, .Steering = 0.35f});
        co_await CheckAfter(
            0.6, [&] { return Angle(straight, vehicle->Rotation()) > 1; }, label + "_STEERS");
        co_await StopVehicle(vehicle, label + "_BRAKES", 12, 0.6f);
        co_await Seconds(0.6);
        co_await Shot(label);
        if (onWater) {
            // Sample gives an empty result where there is no water, so that is tested before the
            // height is compared.
            const auto level = WaterSurface::Sample(vehicle->Position());
            Check(level && std::abs(vehicle->Position().y - *level) < 0.5f, "JETSKI_FLOATS");
            // The upward axis may lean by about 8 degrees, whose cosine is 0.99.
            Check(vehicle->Object().Up().y > 0.99f, "JETSKI_STABLE");
        }

        co_await ExitVehicle(vehicle, label + "_EXIT", 12);
        co_await Seconds(1);
        Check(player->characterController->Enabled(), label + "_WALK_RESTORED");
        // Leaving a jet-ski puts the player into the water, so walking restored is not enough:
        // swimming must have begun as well.
        if (onWater)
            Check(Own<PlayerSwimming>().Swimming(), "WATER_EXIT_SWIMS");
    }

    Routine Mount(Ref<NetworkVehicle> vehicle, std::string label)
    {
        // An offset in the vehicle's own axes, turned into a world point below, so it lands on the
        // same side however the vehicle is parked. For watercraft it lies lower, at -1 and not
        // 0.1.
        const Vec3 beside{-1.45, IsWatercraft(*vehicle) ? -1 : 0.1, -0.2};
        co_await Travel(vehicle->Object().PointToWorld(beside), label + "_APPROACH");
        // Comes after the travel, because the direction to the seat depends on where the player
        // ended up.
        FaceSeat(*vehicle);
        co_await Seconds(0.5);
        co_await EnterVehicle(
            vehicle, {.by = EntryBy::RawRequest, .seatedLabel = label + "_ENTER", .seconds = 12});

        // The seat shows a figure of its own, which must be visible while the player's walking
        // controller is off. It has to wear the heroine's hair too, not that of a default rider.
        const SceneObject& rider = *vehicle->Seat()->occupiedVisual;
        Check(rider.ActiveInHierarchy() && !player->characterController->Enabled(),
              label + "_SEATED");
        Check(ShowsHerHair(rider), label + "_PROFILE_PRESENTATION");
    }

    Routine Visit(Landmark landmark)
    {
        const std::string& kind = landmark.kind;
        const WorldChunkManifest& manifest = *Stream().manifest;
        const auto& chunk = manifest.chunks.at(manifest.IndexOf("Chunk_Growth_Landmark_" + kind));
        co_await Travel(chunk.safePoint, "PLACE_" + kind);

        const Ref<Scene> scene = Scenes::Find(chunk.id);
        // Compares the full name, so "kfu" needs a renderer called "Growth_kfuDetail".
        const auto isModel = [&](const Renderer& each) {
            return each.Name() == "Growth_" + kind + "Detail";
        };
        const auto plays = [](const StreetMusicVolume& music) {
            return music.source && music.source->clip;
        };
        // Must come before the searches below, which dereference the scene.
        Check(scene, "LOADED_" + kind);
        Check(!Where(scene->FindAll<Renderer>(), isModel).empty(), "MODEL_" + kind);
        Check(!scene->FindAll<AmbientCitizen>().empty(), "PEOPLE_" + kind);
        // Inactive volumes count too, so the music need not be playing during the visit. It must
        // have a source with a clip, though.
        if (landmark.hasMusic)
            Check(!Where(scene->FindAll<StreetMusicVolume>(Inactive::Include), plays).empty(),
                  "MUSIC_" + kind);

        const Vec3 centre = chunk.bounds.Center();
        // Looks down from a fixed offset to the middle of the chunk, so the pictures of all
        // landmarks share one angle.
        co_await FramedShot(kind, centre + Vec3{100, 75, -130}, centre.WithY(-7));
    }

    // Fetched on each call, so a check sees the skills as they are then and not a copy from before
    // a grant.
    PlayerSkills Skills() const { return Own<NetworkProgression>().Skills(); }

    Ref<NetworkIdentity> identity;
};

// The deadline covers the whole run, with both rides and five visits, so further stages may need a
// larger one.
const bool registered = SmokeRegistry::Add<CommunitySmokeTest>({.flag = "-zolvan-community-smoke",
                                                                .objectName = "CommunitySmoke",
                                                                .word = "COMMUNITY",
                                                                .deadline = 320});

} // namespace
} // namespace Zolvan
