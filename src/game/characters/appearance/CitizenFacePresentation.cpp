/*
 * Replaces the built-in face and hair under a figure's HeadRig with its own levels of detail, and
 * animates them. Ensure adds the component once and runs Initialize, which retires the old pieces,
 * builds the levels and puts on a first look; the other methods rely on those levels. SetIdentity
 * and SetCustomization change meshes and materials, while OnLate moves the blend shapes and eyes.
 * SetBodySkin hands the body's skin to the garments.
 */
#include "game/characters/appearance/CitizenFacePresentation.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/player/CharacterProfile.h"
#include "game/shared/LateStage.h"

namespace Zolvan {
namespace {

constexpr Bounds FaceBounds = Bounds::Around({0, 0.13, 0}, {0.4, 0.5, 0.4});
constexpr float BlinkSeconds = 0.17f;
constexpr float RestingSmile = 0.12f;
constexpr float TalkingSmile = 0.7f;
// Weights are kept as fractions and multiplied by this for the renderer, so the resting smile is
// sent as 12.
constexpr float FullWeight = 100;
constexpr std::string_view BuiltInPrefixes[] = {"Render", "ResidentHair", "ResidentBeard",
                                                "ResidentHeadwear"};

bool IsBuiltIn(const Renderer& piece)
{
    const std::string& name = piece.Name();
    return name == "ProfileHair" || piece.Object().Parent()->Name().find("Eyelid") != name.npos ||
           std::ranges::any_of(BuiltInPrefixes,
                               [&](std::string_view prefix) { return name.starts_with(prefix); });
}

template <class T>
std::array<Ref<T>, FigureDetail::LevelCount> AddLevels(SceneObject& head, std::string_view prefix)
{
    std::array<Ref<T>, FigureDetail::LevelCount> levels;
    for (size_t level = 0; level < levels.size(); ++level)
        levels[level] = head.CreateChild(fmt::format("{}{}", prefix, level)).template Add<T>();
    // The levels are listed by hand, so this must change along with LevelCount.
    FigureDetail::Install(*head.Parent(), {levels[0], levels[1], levels[2]});
    return levels;
}

} // namespace

Ref<CitizenFacePresentation> CitizenFacePresentation::Ensure(SceneObject& visual)
{
    if (visual.GetInParents<RobotCitizen>())
        return nullptr;
    if (auto existing = visual.Get<CitizenFacePresentation>())
        return existing;
    auto catalog = Resources::Load<CitizenFaceCatalog>(CitizenFaceCatalog::Path);
    const Ref<SceneObject> head = visual.Find("HeadRig");
    if (!catalog || !head)
        return nullptr;

    auto& face = visual.Add<CitizenFacePresentation>(std::move(catalog));
    face.Initialize(*head);
    return face;
}

void CitizenFacePresentation::SetIdentity(int gender, int style)
{
    appearance = CitizenFaceCatalog::Index(gender, style);
    const CitizenFaceLook& look = catalog->looks.at(appearance);
    for (size_t level = 0; level < faces.size(); ++level) {
        faces[level]->mesh = look.head[level];
        faces[level]->materials = {look.skin, look.brows};
        hair[level]->mesh = look.hair[level];
        hair[level]->materials = {look.hairMaterial};
        eyes[level]->mesh = look.eyes[level];
        eyes[level]->materials = {look.eyeMaterial};
    }
    // The hair put on by CharacterLookCatalog would otherwise show together with this one.
    if (const auto profileHair = Object().Find("HeadRig/ProfileHair"))
        profileHair->SetActive(false);

    const auto garments = Get<GarmentPresentation>();
    SetBodySkin(garments && garments->FullBody() ? look.skin : look.bodySkin);
}

void CitizenFacePresentation::SetCustomization(const CharacterProfile& profile,
                                               const CharacterCustomizationCatalog& palette)
{
    // Sets the head and eye meshes and undoes an earlier choice. It must come first, as it would
    // overwrite the materials and hair set below.
    SetIdentity(profile.gender, profile.appearance);
    SetBodySkin(palette.skins.at(profile.skin));

    const std::shared_ptr<Material>& hairColor = palette.hairColors.at(profile.hairColor);
    // Hair 1 to 3 means styles 0 to 2. For 0 the index is clamped to the first style, which goes
    // unused because the mesh is then null.
    const CitizenFaceLook& hairLook =
        catalog->looks.at(CitizenFaceCatalog::Index(profile.gender, profile.hair - 1));
    for (size_t level = 0; level < faces.size(); ++level) {
        faces[level]->materials = {bodySkin, hairColor};
        hair[level]->mesh = profile.hair != 0 ? hairLook.hair[level] : nullptr;
        hair[level]->materials = {hairColor};
    }
}

void CitizenFacePresentation::OnLate()
{
    // A figure seen only at the last level keeps its expression as it was.
    if (!faces[0]->WasVisible() && !faces[1]->WasVisible())
        return;

    const double time = Clock::Game() + phase;
    // With a phase of 1.37 this face blinks every 5.27 seconds, along half a sine wave: open at 0,
    // shut at 0.085 and open again at 0.17.
    const auto sinceBlink = static_cast<float>(std::fmod(time, 4.8 + Math::Repeat(phase, 0.9f)));
    blink = sinceBlink < BlinkSeconds ? std::sin(Math::Pi * sinceBlink / BlinkSeconds) : 0;

    // Not kept: a citizen can be dressed before its scene has loaded and given it a dialogue.
    const auto dialogue = Object().GetInParents<NpcDialogue>();
    const bool talking = dialogue && dialogue->Talking();
    expression = Math::Lerp(expression, talking ? TalkingSmile : RestingSmile,
                            Math::Decay(5, Clock::Delta()));
    // The negative half of the wave is clamped away, so the mouth opens and rests about every 0.7
    // seconds.
    const float speech =
        talking ? 0.65f * Math::Clamp01(static_cast<float>(std::sin(9 * time))) : 0;
    // Levels out of view get the same weights, so the expression does not jump when the level
    // changes.
    for (const Ref<SkinRenderer>& face : faces)
        face->blendWeights = {blink * FullWeight, expression * FullWeight, speech * FullWeight};

    const Vec3 drift{0.0013 * std::sin(0.53 * time), 0.0005 * std::sin(0.37 * time), 0};
    gaze = Lerp(gaze, drift, Math::Decay(8, Clock::Delta()));
    // The eye meshes share the head's frame, so they rest at the origin and the drift can be set
    // as their whole position.
    for (const Ref<MeshRenderer>& pair : eyes)
        pair->Object().SetLocalPosition(gaze);
}

int CitizenFacePresentation::LateOrder() const
{
    return LateStage::Face;
}

void CitizenFacePresentation::Initialize(SceneObject& head)
{
    const auto actor = Object().GetInParents<NpcActor>();
    const int64_t id = actor ? actor->stableId : static_cast<int64_t>(Serial());
    // Taking the remainder before abs keeps the value within 996, so no id can overflow it and the
    // phase stays below 137 seconds. A stableId gives a citizen the same rhythm each time.
    phase = static_cast<float>(std::abs(id % 997)) * 0.137f;

    auto builtIn = head.GetAllInChildren<Renderer>(Inactive::Include);
    std::erase_if(builtIn, [](const Ref<Renderer>& piece) { return !IsBuiltIn(*piece); });
    FigureDetail::Retire(Object(), builtIn);

    faces = AddLevels<SkinRenderer>(head, "NaturalFaceLOD");
    hair = AddLevels<MeshRenderer>(head, "NaturalHairLOD");
    eyes = AddLevels<MeshRenderer>(head, "NaturalEyesLOD");
    for (size_t level = 0; level < faces.size(); ++level) {
        SkinRenderer& face = *faces[level];
        // One bone carries the whole mesh, so the face follows the head rigidly and only the blend
        // shapes deform it.
        face.bones = {head};
        face.rootBone = head;
        face.bonesPerVertex = 1;
        face.localBounds = FaceBounds;
        face.singleDraw = level > 0;
        eyes[level]->castShadows = false;
        hair[level]->castShadows = level + 1 < faces.size();
    }
    SetIdentity(0, 0);
}

void CitizenFacePresentation::SetBodySkin(std::shared_ptr<Material> skin)
{
    bodySkin = std::move(skin);
    if (const auto garments = Get<GarmentPresentation>())
        garments->SetSkin(bodySkin);
}

} // namespace Zolvan
