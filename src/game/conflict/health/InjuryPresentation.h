#pragma once

#include "engine/scene/Component.h"
#include "game/conflict/health/LimbInjury.h"
#include "game/shared/LateStage.h"

#include <array>

namespace Zolvan {

class Mesh;
class NetworkHealth;
class NpcActor;
class SkinRenderer;
class VehicleSeat;

/// On a character's model: cuts severed limbs out of its garments, throws them as they come off,
/// and bends the broken ones.
class InjuryPresentation final : public Component {
public:
    /// Adds one to the model unless it has one, or this process does not draw.
    static void Ensure(SceneObject& model);

    /// The limbs that are cut away.
    uint8_t PresentedMask() const { return presented.value_or(0); }

private:
    struct Slot {
        Ref<SkinRenderer> renderer;
        std::shared_ptr<Mesh> original;
        std::shared_ptr<Mesh> cut;
        uint8_t mask = 0; ///< The limbs missing from `cut`.
    };

    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::InjuryPose; }
    void OnDisabled() override;
    LimbInjury CurrentInjuries();
    void ThrowLimbs(uint8_t limbs);
    void BendLimbs(uint8_t limbs);
    static void Cut(Slot& slot, uint8_t severed);

    std::vector<Slot> slots;
    Ref<NetworkHealth> health;
    Ref<NpcActor> npc;
    Ref<VehicleSeat> seat;
    /// Nothing before the first frame, in which no limb is thrown.
    std::optional<uint8_t> presented;
};

} // namespace Zolvan
