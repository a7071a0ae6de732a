/*
 * Checks how people look: the player's body, clothes and face, the creator's portrait, and the
 * residents of the city. The player's checks walk the detail levels with small predicates, since a
 * leftover or missing piece may show at one distance only. The idle watch samples over game time,
 * while the resident checks judge the crowd as it stands when they are called. Garment styles and
 * face numbers are gathered into sets to prove variety.
 */
#include "engine/render/DetailGroup.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/characters/motion/MotionSmokeTest.h"

#include <set>

namespace Zolvan {
namespace {

constexpr size_t BodyBones = 15;
/// The wardrobe holds each cut twice: the second half of it recolours the first.
constexpr size_t GarmentCuts = 8;
// Face numbers run gender by gender: gender * 3 + variant, so gender 1 with variant 2 is face 5.
// Dividing by 3 gives the gender back.
constexpr int FacesPerGender = 3;
constexpr size_t ResidentsBaked = 12;
constexpr double IdleSeconds = 6;

constexpr std::string_view GenderButton = "AppearanceOption0";
constexpr std::string_view NextFaceButton = "AppearanceOption1";

bool AtEveryLevel(const SceneObject& figure, const auto& holds)
{
    return std::ranges::all_of(figure.Require<DetailGroup>().Levels(), holds);
}

// True as soon as one renderer at one level is accepted. It is the negation of "every level has no
// such renderer", so a group without levels gives false.
bool AtAnyLevel(const SceneObject& figure, const auto& accepts)
{
    return !AtEveryLevel(
        figure, [&](const DetailLevel& level) { return Where(level.renderers, accepts).empty(); });
}

// Matching by prefix lets one test serve all levels, whose pieces differ in the number at the end
// of the name.
size_t CountBeginning(const DetailLevel& level, std::string_view prefix)
{
    return std::ranges::count_if(level.renderers, [prefix](const Ref<Renderer>& renderer) {
        return renderer->Name().starts_with(prefix);
    });
}

bool SameCloth(const MaterialList& a, const MaterialList& b)
{
    return a.at(GarmentSlot::Cloth)->MainColor() == b.at(GarmentSlot::Cloth)->MainColor();
}

} // namespace

// Covers the player's garment in two steps: the bindings and textures of the finest mesh, then the
// renderers of every detail level, where nothing of the plain legs or sleeves may remain.
void MotionSmokeTest::CheckBody()
{
    const auto garment = root->Get<GarmentPresentation>();
    Check(garment, "PLAYER_GARMENT_BOUND");
    Check(garment->FullBody(), "AUTHORED_FULL_BODY_INSTALLED");
    Check(root->Find("leftLeg/Knee/Ankle") && root->Find("rightLeg/Knee/Ankle"),
          "ARTICULATED_ANKLES");

    const SkinRenderer& body = root->Find("GarmentLOD0")->Require<SkinRenderer>();
    // Bones and bind poses are matched by index, so both lists must have the same length, here
    // fifteen.
    Check(body.bones.size() == BodyBones && body.mesh->Data().bindPoses.size() == BodyBones &&
              body.bonesPerVertex == 4,
          "FULL_BODY_SKIN_BINDINGS");
    const Material& cloth = *body.materials.at(GarmentSlot::Cloth);
    Check(cloth.MainTexture() && cloth.GetTexture("_BumpMap") &&
              body.materials.at(GarmentSlot::Skin)->MainTexture(),
          "AUTHORED_CLOTH_AND_BODY_TEXTURES");

    // A piece counts as a plain leg by its name or by hanging under either leg, so a renamed
    // leftover below a leg is still found.
    const auto isPlainLeg = [this](const Renderer& piece) {
        return piece.Name().starts_with("JeansCloth") ||
               piece.Object().IsUnder(*root->Find("leftLeg")) ||
               piece.Object().IsUnder(*root->Find("rightLeg"));
    };
    const auto wearsOnlyGarment = [](const DetailLevel& level) {
        return CountBeginning(level, "GarmentLOD") == 1 &&
               CountBeginning(level, "SleeveCloth") == 0;
    };
    Check(!AtAnyLevel(*root, isPlainLeg), "OLD_LEGS_REMOVED_FROM_ALL_LODS");
    Check(AtEveryLevel(*root, wearsOnlyGarment), "GARMENTS_REPLACE_LEGACY_AT_ALL_LODS");
}

void MotionSmokeTest::CheckWardrobe()
{
    const auto wardrobe = Resources::Require<GarmentCatalog>("CharacterBodies");
    Check(wardrobe->looks.size() == 2 * GarmentCuts, "SIXTEEN_GARMENT_STYLES");
    // Entry i is paired with the one eight places earlier: 8 with 0, 15 with 7. The size check
    // above is what makes this pairing meaningful.
    for (size_t i = GarmentCuts; i < wardrobe->looks.size(); ++i) {
        const GarmentLook& base = wardrobe->looks[i - GarmentCuts];
        const GarmentLook& variant = wardrobe->looks[i];
        const auto shares = [&](size_t slot) {
            return variant.materials.at(slot) == base.materials.at(slot);
        };
        Check(variant.male == base.male && variant.female == base.female,
              fmt::format("WARDROBE_SHARED_GEOMETRY_{}", i));
        // The cloth must differ in main colour for both sets of materials, while skin and trousers
        // must be the very entries the base look uses.
        Check(!SameCloth(variant.materials, base.materials) &&
                  !SameCloth(variant.femaleMaterials, base.femaleMaterials) &&
                  shares(GarmentSlot::Skin) && shares(GarmentSlot::Trousers),
              fmt::format("WARDROBE_CLOTH_ONLY_COLOUR_{}", i));
    }
}

void MotionSmokeTest::CheckFace()
{
    Check(root->Get<CitizenFacePresentation>(), "TEXTURED_PLAYER_FACE_BOUND");
    Check(Resources::Require<CitizenFaceCatalog>("CitizenFaces")->looks.size() == 6,
          "SIX_TEXTURED_FACE_LOOKS");

    // Exactly one of each part is wanted: zero leaves a hole in the head at that distance, and two
    // would draw it twice.
    const auto hasWholeHead = [](const DetailLevel& level) {
        return CountBeginning(level, "NaturalFaceLOD") == 1 &&
               CountBeginning(level, "NaturalHairLOD") == 1 &&
               CountBeginning(level, "NaturalEyesLOD") == 1;
    };
    // The name alone is not enough; the piece must also be a direct child of the head rig.
    const auto isPlainHead = [this](const Renderer& piece) {
        return piece.Name().starts_with("Render") &&
               piece.Object().Parent() == root->Find("HeadRig");
    };
    Check(AtEveryLevel(*root, hasWholeHead), "FACE_HAIR_EYES_AT_ALL_LODS");
    Check(!AtAnyLevel(*root, isPlainHead), "LEGACY_HEAD_REMOVED_FROM_LODS");
}

Routine MotionSmokeTest::BrowseCreatorFaces()
{
    hud->OpenIdentity();
    const auto& portrait =
        Objects::FindByName("CharacterPortrait")->Find("Model")->Require<CitizenFacePresentation>();
    for (const int gender : {0, 1}) {
        // The gender button is clicked only when the portrait shows the other gender, so the loop
        // works whichever one the creator opens with.
        if (portrait.Appearance() / FacesPerGender != gender)
            Click(hud, GenderButton);
        // Checks before it clicks, so each gender must begin at its first variant: 0, 1, 2 for
        // gender 0, then 3, 4, 5 for gender 1.
        for (int variant = 0; variant < FacesPerGender; ++variant) {
            Check(portrait.Appearance() == gender * FacesPerGender + variant,
                  fmt::format("CREATOR_FACE_{}_{}", gender, variant));
            Click(hud, NextFaceButton);
        }
    }
    co_await Shot("creator");
    hud->CloseIdentity();
    hud->Close();
}

Routine MotionSmokeTest::WatchIdleFace()
{
    const Ref<SceneObject> head = root->Find("HeadRig");
    Check(head, "ARTICULATED_HEAD_PRESENT");
    const Ref<SceneObject> lid = head->Find("LeftEyelid");
    Check(lid, "EYELID_PRESENT");

    const Quat firstHead = head->LocalRotation();
    Extremes blink, lidHeight, headTurn;
    // The end is not constant, because slow frames below can push it back.
    for (double end = Clock::Game() + IdleSeconds; Clock::Game() < end;) {
        co_await EndOfFrame();
        // A blink is brief, and a long frame can skip it whole. Until one has been seen, such a
        // frame restarts the six seconds: at second 4 it moves the end to second 10. Once a blink
        // is noted, slow frames no longer extend the watch.
        const bool blinkSeen = blink.high > 0.5f && lidHeight.high > 0.75f;
        if (!blinkSeen && Clock::Delta() > LongestTellingFrame)
            end = Clock::Game() + IdleSeconds;
        blink.Note(root->Require<CitizenFacePresentation>().Blink());
        lidHeight.Note(lid->LocalScale().y);
        headTurn.Note(Angle(firstHead, head->LocalRotation()));
    }
    // Both ends are required, since a lid stuck shut would satisfy the high limit alone and an
    // open one the low limit alone.
    Check(blink.low < 0.01f && blink.high > 0.5f, "AUTHORED_FACE_BLINK_CYCLE");
    Check(lidHeight.low < 0.04f && lidHeight.high > 0.75f, "LIVE_BLINK_CYCLE");
    Check(headTurn.high > 1, "LIVE_HEAD_IDLE_MOTION");
}

Routine MotionSmokeTest::TakePortraits()
{
    // Camera and target are given in the figure's own space, so the framing holds wherever the
    // player stands and faces.
    const Pose figure = root->WorldPose();
    co_await FramedShot("face", figure.ToWorld({0.1, 1.68, 0.85}), figure.ToWorld({0, 1.635, 0}));
    co_await FramedShot("outfit", figure.ToWorld({0.7, 1.3, 3}), figure.ToWorld({0, 0.95, 0}));
    co_await Shot("idle");
}

void MotionSmokeTest::CheckResidentsPresent()
{
    Check(Objects::FindFirst<AmbientCitizen>([](const AmbientCitizen& citizen) {
              return citizen.visual && citizen.visual->ActiveInHierarchy();
          }),
          "AMBIENT_RESIDENTS_PRESENT");
}

void MotionSmokeTest::CheckResidentLooks()
{
    // Keeps only outfits that sit under a resident, which leaves out the player and the creator's
    // portrait.
    const auto outfits = Where(Objects::FindAll<GarmentPresentation>(), [](const Component& rig) {
        return bool(rig.Object().GetInParents<AmbientCitizen>());
    });
    std::set<int> styles;
    for (const auto& outfit : outfits)
        styles.insert(outfit->Style());
    Check(styles.size() >= 2, "NPC_DISTINCT_GARMENTS");

    // The number of baked outfits is capped at twelve, and the minimum keeps first() within the
    // span when fewer residents exist.
    for (const auto& outfit : std::span(outfits).first(std::min(outfits.size(), ResidentsBaked))) {
        for (const auto& skin : outfit->Object().GetAllInChildren<SkinRenderer>()) {
            // Compares the diagonal of the posed bounds. A body of 0.6 by 1.8 by 0.4 gives about
            // 1.9, while a single vertex flung several units away breaks the limit of 4.
            if (skin->Name() == "GarmentLOD0")
                Check(skin->Bake().ComputeBounds().Size().Length() < 4, "NPC_GARMENT_POSE_BOUNDED");
        }
    }

    const auto faceOf = [](const Ref<GarmentPresentation>& outfit) {
        return outfit->Get<CitizenFacePresentation>();
    };
    Check(std::ranges::all_of(outfits, [&](const auto& outfit) { return bool(faceOf(outfit)); }),
          "NPC_TEXTURED_FACES_BOUND");
    std::set<int> faces;
    for (const auto& outfit : outfits)
        faces.insert(faceOf(outfit)->Appearance());
    Check(faces.size() >= 2, "NPC_DISTINCT_FACE_LOOKS");
    // The set is sorted, so its ends are the lowest and highest face. Faces 1 and 4 pass, as they
    // fall on both sides of 3; faces 0 and 2 belong to one gender and fail.
    Check(*faces.begin() < FacesPerGender && *faces.rbegin() >= FacesPerGender,
          "MALE_AND_FEMALE_RESIDENTS");

    const auto people = Objects::FindAll<AmbientCitizen>();
    const auto hasHeadRig = [](const Ref<AmbientCitizen>& citizen) {
        return bool(citizen->visual->Find("HeadRig"));
    };
    // Inactive parts are searched too, so a backpack that is switched off at the moment still
    // counts.
    const auto wearsBackpack = [](const Ref<AmbientCitizen>& citizen) {
        return std::ranges::any_of(citizen->visual->Descendants(Inactive::Include),
                                   [](const Ref<SceneObject>& part) {
                                       return part->Name().starts_with("ResidentBackpack");
                                   });
    };
    // The test for an empty list is needed because all_of is true when there is nobody to examine.
    Check(!people.empty() && std::ranges::all_of(people, hasHeadRig),
          "STREAMED_RESIDENT_HEAD_RIGS");
    Check(std::ranges::any_of(people, wearsBackpack), "RESIDENT_ACCESSORIES_STREAMED");
}

} // namespace Zolvan
