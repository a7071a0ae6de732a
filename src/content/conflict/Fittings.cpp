/*
 * Makes small parts that hang from an object the caller already has. Most are returned by
 * reference, so the caller can go on setting them up or hand them to a component.
 */
#include "content/conflict/Fittings.h"

#include "engine/physics/CapsuleCollider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/WorldText.h"
#include "game/conflict/combat/CombatHitbox.h"
#include "game/shared/Layers.h"

namespace Zolvan {

const std::shared_ptr<Material>& Fittings::EffectsMaterial()
{
    // Made on the first call and shared afterwards, so a change to it shows on everything that
    // uses it.
    static const auto material = Material::Create("CombatEffects", Shaders::Effects);
    return material;
}

WorldText& Fittings::AddLabel(SceneObject& parent, std::string text, float height, float emSize,
                              Color color)
{
    WorldText& label = parent.CreateChild("Label", {0, height, 0}).Add<WorldText>();
    label.text = std::move(text);
    label.color = color;
    label.bold = true;
    label.SetEmSize(emSize);
    return label;
}

LineRenderer& Fittings::AddWaterJet(SceneObject& parent, std::string name)
{
    LineRenderer& jet = parent.CreateChild(std::move(name)).Add<LineRenderer>();
    jet.SetEnabled(false);
    jet.SetMainMaterial(EffectsMaterial());
    // The two ends must exist before anyone moves them; their places are left to whoever switches
    // the jet on.
    jet.points.resize(2);
    jet.startWidth = 0.05f;
    jet.endWidth = 0.3f;
    jet.startColor = {0.85f, 0.95f, 1, 0.95f};
    jet.endColor = {0.7f, 0.88f, 1, 0.6f};
    return jet;
}

void Fittings::AddHitbox(SceneObject& body, float radius)
{
    SceneObject& hitbox = body.CreateChild("Hitbox");
    hitbox.SetLayer(Layers::Player);
    hitbox.Add<CombatHitbox>();
    CapsuleCollider& capsule = hitbox.Add<CapsuleCollider>();
    capsule.SetTrigger(true);
    capsule.SetRadius(radius);
    capsule.SetHeight(1.8f);
    // Half the height of 1.8, so the capsule runs from the body's origin at the feet up to the
    // head.
    capsule.SetCenter({0, 0.9, 0});
}

} // namespace Zolvan
