/*
 * Dresses and poses a player on each client according to the replicated role. `OnLate` compares
 * the role with `shown` and calls `Dress` on a change; `WearUniform` then applies clothes, tint
 * and hats to each figure, and runs again when the wardrobe raises `Dressed`. Tools, loot bag and
 * arm pose are worked out afresh in each late update from the current target and loot.
 */
#include "game/conflict/roles/CityRolePresentation.h"

#include "engine/render/LineRenderer.h"
#include "game/characters/appearance/DriverFigure.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Staging.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkIdentity.h"

namespace Zolvan {
namespace {

struct Uniform {
    std::optional<Color> tint;
    /// A look of the garment catalog; without one the player's own clothes stay on.
    std::optional<int> look;
};

// Indexed by the numeric value of `CityRole`, so the rows have to keep the order of that enum.
constexpr std::array<Uniform, CityRoles.size()> Uniforms{{
    {},                              // Citizen
    {Color{0.82f, 0.30f, 0.05f}},    // Firefighter
    {Color{0.07f, 0.16f, 0.32f}},    // Police
    {Color{0.12f, 0.12f, 0.15f}},    // Bandit
    {Color{0.75f, 0.93f, 0.93f}},    // Medic
    {Color{0.25f, 0.31f, 0.16f}, 5}, // Army
    {Color{0.16f, 0.20f, 0.27f}, 2}, // Lawyer
}};

const Uniform& UniformOf(CityRole role)
{
    return Uniforms[IsKnownRole(role) ? static_cast<size_t>(role) : 0];
}

} // namespace

void CityRolePresentation::OnCreated()
{
    role = Require<NetworkCityRole>();
    visual = Object().Find("Visual");
    // Subscribed so that the uniform goes over whatever the wardrobe has just put on.
    Require<NetworkWardrobe>().Dressed.Subscribe(*this, &CityRolePresentation::WearUniform);
}

void CityRolePresentation::OnLate()
{
    if (!role->IsClient())
        return;
    if (shown != role->Role())
        Dress(role->Role());

    const Ref<NetworkObject> target = role->Target();
    // A target alone is not enough: the tools stay hidden while the player is down, detained or in
    // a vehicle, or when the peace zone forbids the reach.
    const bool acting = target && role->CanAct() && role->PeaceAllows(target->Position());
    const bool spraying = acting && shown == CityRole::Firefighter;
    extinguisher->SetActive(spraying);
    water->SetEnabled(spraying);
    medicalBag->SetActive(acting && shown == CityRole::Medic);
    if (lootBag)
        lootBag->SetActive(role->CarryingLoot() && !KremlinPeaceZone::Contains(Position()) &&
                           !Engaged(Object(), {Engagement::Transport}));

    if (acting) {
        PoseActing(target->Position());
    } else if (role->CarryingLoot()) {
        Bend(*leftArm, -8, 0, -8);
        Bend(*leftElbow, -18);
    }
    // `exchange` yields the last update's value while storing the new one, so this holds just
    // once, when acting stops. It undoes the turn towards the target that `PoseActing` made.
    if (std::exchange(wasActing, acting) && !acting)
        visual->SetLocalRotation(Quat::Identity);
}

void CityRolePresentation::Dress(CityRole next)
{
    // `shown` takes the new role first, because `WearUniform` reads it: if the refresh below leads
    // to `Dressed`, the new uniform goes on and not the old one.
    const std::optional<CityRole> previous = std::exchange(shown, next);
    // The tint stands for the whole uniform here. The rows with a look have a tint as well, so
    // leaving those roles also refreshes the clothes.
    if (previous && UniformOf(*previous).tint) {
        // A bought jacket is a tint too, so the wardrobe has to put it back.
        for (const Ref<SceneObject>& figure : Figures())
            TintJacket(*figure, std::nullopt);
        Require<NetworkWardrobe>().RefreshAppearance();
    }
    // Both hats are switched before `WearUniform`, which copies their active state to the hats of
    // the same name on the figures.
    policeCap->SetActive(next == CityRole::Police);
    fireHelmet->SetActive(next == CityRole::Firefighter);
    WearUniform();
}

void CityRolePresentation::WearUniform()
{
    // `Dressed` can come before the first `Dress`; an empty `shown` then counts as a citizen,
    // whose uniform changes no clothes.
    const Uniform& uniform = UniformOf(shown.value_or(CityRole::Citizen));
    const std::optional<CharacterProfile>& profile = Require<NetworkIdentity>().Profile();
    for (const Ref<SceneObject>& figure : Figures()) {
        // The look goes on before the tint, since `TintJacket` colours only the renderers it finds
        // at that moment.
        if (const auto garments = uniform.look ? GarmentPresentation::Ensure(*figure) : nullptr)
            garments->SetLook(*uniform.look, profile ? profile->gender : 0, nullptr);
        if (uniform.tint)
            TintJacket(*figure, uniform.tint);
        for (const Ref<SceneObject>& hat : {policeCap, fireHelmet})
            if (const auto worn = figure->Find("HeadRig/" + hat->Name()))
                worn->SetActive(hat->ActiveSelf());
    }
}

/// The body, and the one that stands in for it at the wheel.
std::vector<Ref<SceneObject>> CityRolePresentation::Figures() const
{
    std::vector<Ref<SceneObject>> figures{visual};
    if (const Ref<SceneObject> driver = DriverFigureOf(Object()))
        figures.push_back(driver);
    return figures;
}

void CityRolePresentation::TintJacket(const SceneObject& figure, std::optional<Color> tint)
{
    // Hidden renderers are included, so one that is shown later already has the right colour.
    for (const Ref<Renderer>& renderer : figure.GetAllInChildren<Renderer>(Inactive::Include)) {
        for (size_t slot = 0; slot < renderer->materials.size(); ++slot) {
            const std::shared_ptr<Material>& material = renderer->materials[slot];
            // On a renderer named `GarmentLOD...` the first slot counts as the jacket, whatever
            // its material is called.
            if (!material || !(material->Name().starts_with("Jacket") ||
                               (slot == 0 && renderer->Name().starts_with("GarmentLOD"))))
                continue;
            PropertyBlock& overrides = renderer->SlotProperties(slot);
            // The colour lives in the slot's overrides and the material itself stays untouched.
            // Clearing first means that an empty tint brings the material's own colour back.
            overrides.Clear();
            if (tint)
                overrides.SetColor("_Color", *tint);
        }
    }
}

void CityRolePresentation::PoseActing(Vec3 target)
{
    // Flattened so that the body does not tilt towards a higher or lower target. Within 0.1 there
    // is no useful direction, and the heading is kept.
    const Vec3 offset = (target - Position()).Flat();
    if (offset.Length() > 0.1f)
        visual->SetRotation(Quat::LookRotation(offset));
    Bend(*rightArm, -65, 0, 8);
    Bend(*leftArm, -48, 0, -15);
    Bend(*rightElbow, -25);
    Bend(*leftElbow, -45);

    water->points = {extinguisher->Position() + Vec3::Up * 0.1f, target + Vec3::Up * 0.6f};
    // The width swings between 0.027 and 0.043, nearly five times per second of game time.
    water->startWidth = 0.035f + 0.008f * static_cast<float>(std::sin(Clock::Game() * 30));
    water->endWidth = 0.16f;
}

} // namespace Zolvan
