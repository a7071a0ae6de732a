/*
 * Replaces a rig's plain pieces with skinned garments in three levels of detail. Ensure builds
 * them once: the plain pieces are collected and retired, the bones are gathered, the renderers are
 * installed, and DressAsAuthored picks a first look. After that, changes of look go through
 * SetLook, which keeps the request in `chosen` and what the weather makes of it in `style`.
 * OnFrame repeats the request when the weather calls for another style.
 */
#include "game/characters/appearance/GarmentPresentation.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/body/HumanMeasures.h"
#include "game/conflict/health/InjuryPresentation.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/simulation/NpcActor.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/environment/WorldClimate.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr Bounds GarmentBounds = Bounds::Around({0, 1.05, 0}, {2.2, 2.4, 2.2});
// Indexed by face style: style 1 wears look 3.
constexpr int LookOfFaceStyle[] = {0, 3, 2};
constexpr std::string_view UniformCloths[] = {"RescueRed", "ServiceBlue", "ServiceWhite"};
constexpr std::string_view WomensHeadwear[] = {"ResidentHeadwear1", "ResidentHeadwear4",
                                               "ResidentHeadwear10"};

// Expects both arms with their elbows, and with withLegs both legs too. Otherwise the leg pieces
// are left out, so they stay visible below a garment that does not cover them.
std::vector<Ref<Renderer>> PlainPieces(SceneObject& model, bool withLegs)
{
    std::vector<Ref<Renderer>> pieces;
    const auto takeChildren = [&](const Ref<SceneObject>& parent, std::string_view prefix) {
        for (const SceneObject* child : parent->Children()) {
            if (child->Name().starts_with(prefix))
                std::ranges::move(child->GetAll<Renderer>(), std::back_inserter(pieces));
        }
    };
    takeChildren(model, "Render");
    for (const std::string side : {"left", "right"}) {
        takeChildren(model.Find(side + "Arm"), "SleeveCloth");
        takeChildren(model.Find(side + "Arm/Elbow"), "Render");
        if (withLegs)
            std::ranges::move(
                model.Find(side + "Leg")->GetAllInChildren<Renderer>(Inactive::Include),
                std::back_inserter(pieces));
    }
    return pieces;
}

std::shared_ptr<Material> UniformCloth(std::span<const Ref<Renderer>> pieces)
{
    for (const Ref<Renderer>& piece : pieces) {
        for (const auto& material : piece->materials) {
            if (std::ranges::count(UniformCloths, material->Name()) > 0)
                return material;
        }
    }
    return nullptr;
}

/// What picks a citizen's look and face, the same on every client. 0 for anyone else.
int StableNumber(const SceneObject& model)
{
    // The actor's id takes precedence; a citizen without one uses its phase, rounded, so 12.4
    // gives 12.
    if (const auto actor = model.GetInParents<NpcActor>())
        return actor->stableId;
    const auto citizen = model.GetInParents<AmbientCitizen>();
    return citizen ? Math::RoundToInt(citizen->phase) : 0;
}

} // namespace

Ref<GarmentPresentation> GarmentPresentation::Ensure(SceneObject& model)
{
    if (model.GetInParents<RobotCitizen>())
        return nullptr;
    if (auto existing = model.Get<GarmentPresentation>())
        return existing;
    if (!model.Find("leftArm/Elbow"))
        return nullptr;

    auto catalog = Resources::Load<GarmentCatalog>(GarmentCatalog::Path);
    if (!catalog)
        catalog = Resources::Load<GarmentCatalog>(GarmentCatalog::FallbackPath);
    if (!catalog)
        return nullptr;

    auto& garments = model.Add<GarmentPresentation>(std::move(catalog));
    garments.Initialize();
    return garments;
}

void GarmentPresentation::Identity(SceneObject& model, int gender, int appearance)
{
    // Only the garment's table lookup is clamped: an appearance of 7 wears look 2, and the face is
    // given 7 as it is.
    if (const auto garments = Ensure(model))
        garments->SetLook(LookOfFaceStyle[Math::Clamp(appearance, 0, 2)], gender);
    if (const auto face = CitizenFacePresentation::Ensure(model))
        face->SetIdentity(gender, appearance);
}

SceneObject& GarmentPresentation::Joint(SceneObject& parent, const std::string& name,
                                        Vec3 localPosition)
{
    // A joint that is already there keeps its position, so localPosition matters only at creation.
    const Ref<SceneObject> existing = parent.Find(name);
    return existing ? *existing : parent.CreateChild(name, localPosition);
}

void GarmentPresentation::SetLook(int wanted, int gender, const std::shared_ptr<Material>& cloth)
{
    // The wish is stored before the weather alters it; OnFrame could not return to it otherwise.
    // The catalog must hold at least one look.
    chosen = {Math::Clamp(wanted, 0, static_cast<int>(catalog->looks.size()) - 1), gender, cloth};
    style = StyleForWeather();
    const GarmentLook& look = catalog->looks[style];
    const bool woman = gender == 1;
    // A copy, so the skin and cloth put in below stay with this figure and leave the catalog
    // untouched.
    MaterialList materials =
        woman && !look.femaleMaterials.empty() ? look.femaleMaterials : look.materials;
    if (auto skin = WearerSkin())
        materials.at(GarmentSlot::Skin) = std::move(skin);
    // A cloth replaces the material of a partial garment, while a full-body one keeps its material
    // and is only tinted with the cloth's colour below.
    if (cloth && !FullBody())
        materials.at(GarmentSlot::Cloth) = cloth;

    for (const Ref<Renderer>& piece : trousers)
        piece->SetMainMaterial(materials.at(GarmentSlot::Trousers));
    for (size_t level = 0; level < garments.size(); ++level) {
        SkinRenderer& garment = *garments[level];
        garment.mesh = (woman ? look.female : look.male)[level];
        garment.materials = materials;
        PropertyBlock& tint = garment.SlotProperties(GarmentSlot::Cloth);
        // Without this the colour of an earlier uniform would remain when the new look has no
        // cloth.
        tint.Clear();
        if (cloth && FullBody())
            tint.SetColor("_Color", cloth->MainColor());
    }
}

// A null skin keeps the present one. The change lasts until the next SetLook, which rebuilds the
// material lists and asks WearerSkin again.
void GarmentPresentation::SetSkin(const std::shared_ptr<Material>& skin)
{
    if (!skin)
        return;
    for (const Ref<SkinRenderer>& garment : garments)
        garment->materials.at(GarmentSlot::Skin) = skin;
}

const std::string& GarmentPresentation::Title() const
{
    return catalog->looks[style].title;
}

/// People come in from the cold, and the season turns.
void GarmentPresentation::OnFrame()
{
    // Passes the choice, not the worn style: if look 1 names 4 for the cold, a citizen wears 4 in
    // winter and goes back by way of 1.
    if (StyleForWeather() != style)
        SetLook(chosen.style, chosen.gender, chosen.cloth);
}

int GarmentPresentation::StyleForWeather() const
{
    if (!dressesForWeather)
        return chosen.style;
    // Looked up from the chosen look, so one substitute never leads on to another.
    const GarmentLook& look = catalog->looks[chosen.style];
    const bool cold = ClimateGlobals::IsWinter() && Position().y > WorldClimate::DeepestOutdoors;
    return cold ? look.inTheCold[chosen.gender == 1] : look.inTheWarm;
}

void GarmentPresentation::Initialize()
{
    SceneObject& model = Object();
    // Must be set before DressAsAuthored, since SetLook already asks for the weather style.
    dressesForWeather = static_cast<bool>(model.GetInParents<AmbientCitizen>());
    const std::vector<Ref<Renderer>> plainPieces = PlainPieces(model, FullBody());
    FigureDetail::Retire(model, plainPieces);

    const Ref<SceneObject> leftElbow = model.Find("leftArm/Elbow");
    const auto hand = std::ranges::find_if(plainPieces, [&](const Ref<Renderer>& piece) {
        return piece->Object().Parent() == leftElbow;
    });
    oldHand = hand != plainPieces.end() ? *hand : nullptr;
    trousers = model.GetAllInChildren<Renderer>(Inactive::Include);
    std::erase_if(trousers, [](const Ref<Renderer>& piece) {
        return !piece->Name().starts_with("JeansCloth");
    });

    const std::vector<Ref<SceneObject>> bones = BuildSkeleton();
    for (size_t level = 0; level < garments.size(); ++level) {
        auto& garment = model.CreateChild(fmt::format("GarmentLOD{}", level)).Add<SkinRenderer>();
        garment.bones = bones;
        garment.rootBone = model;
        garment.bonesPerVertex = FullBody() ? 4 : 2;
        garment.localBounds = GarmentBounds;
        garment.singleDraw = level > 0;
        garments[level] = garment;
    }
    FigureDetail::Install(model, {garments[0], garments[1], garments[2]});

    DressAsAuthored(plainPieces);
    if (FullBody())
        InjuryPresentation::Ensure(model);
}

// The order is the one the meshes are bound to: model, chest, then root, middle and end of each
// arm make 8; the two legs and HeadRig make 15. Changing it would deform the garments.
std::vector<Ref<SceneObject>> GarmentPresentation::BuildSkeleton()
{
    SceneObject& model = Object();
    const auto wristOf = [&](std::string_view elbow) -> SceneObject& {
        return Joint(*model.Find(elbow), "Wrist", Vec3::Down * HumanMeasures::Forearm);
    };
    chest = Joint(model, "GarmentChest", Vec3::Up * HumanMeasures::ChestHeight);
    leftWrist = wristOf("leftArm/Elbow");
    rightWrist = wristOf("rightArm/Elbow");

    std::vector<Ref<SceneObject>> bones{model, chest};
    const auto addLimb = [&](const Ref<SceneObject>& end) {
        // Climbs from the end joint: from a wrist, its grandparent is the arm and its parent the
        // elbow.
        bones.insert(bones.end(), {end->Parent()->Parent(), end->Parent(), end});
    };
    addLimb(leftWrist);
    addLimb(rightWrist);
    if (!FullBody())
        return bones;

    for (const std::string_view knee : {"leftLeg/Knee", "rightLeg/Knee"})
        addLimb(Joint(*model.Find(knee), "Ankle", Vec3::Down * HumanMeasures::Shin));
    bones.push_back(model.Find("HeadRig"));
    return bones;
}

void GarmentPresentation::DressAsAuthored(std::span<const Ref<Renderer>> plainPieces)
{
    const int number = StableNumber(Object());
    const int gender = AuthoredAsWoman() ? 1 : 0;
    const std::shared_ptr<Material> uniform = UniformCloth(plainPieces);
    // The remainder is taken before abs, so a negative number is fine: with 6 looks, -8 gives -2
    // and then 2.
    const int ownLook = std::abs(number % static_cast<int>(catalog->looks.size()));
    SetLook(uniform ? GarmentCatalog::UniformLook : ownLook, gender, uniform);
    // Dividing by 7 keeps the face from following the look: numbers 7 to 13 share face 1, 14 to 20
    // face 2.
    if (const auto face = CitizenFacePresentation::Ensure(Object()))
        face->SetIdentity(gender, std::abs(number / 7 % 3));
}

// A hand mesh with the female prefix settles it; headwear is looked at only for ambient citizens.
bool GarmentPresentation::AuthoredAsWoman() const
{
    const auto hand = oldHand.As<MeshRenderer>();
    if (hand && hand->mesh && hand->mesh->Name().starts_with("Female_"))
        return true;
    return Object().GetInParents<AmbientCitizen>() &&
           std::ranges::any_of(WomensHeadwear, [&](std::string_view name) {
               return static_cast<bool>(Object().FindDescendant(name));
           });
}

// The face's body skin comes before the old hand's material; if neither exists, null makes SetLook
// keep the look's own skin.
std::shared_ptr<Material> GarmentPresentation::WearerSkin() const
{
    if (const auto face = Get<CitizenFacePresentation>(); face && face->BodySkin())
        return face->BodySkin();
    if (!oldHand)
        return nullptr;
    for (const auto& material : oldHand->materials) {
        if (material->Name() == "Skin" || material->Name().find("Hand") != std::string::npos)
            return material;
    }
    return nullptr;
}

} // namespace Zolvan
