#pragma once

#include "engine/scene/Component.h"
#include "game/conflict/combat/AttackReport.h"

namespace Zolvan {

class AudioClip;
class Material;

/// The sparks or blood, the tracer and the sound of one attack. It removes itself.
class CombatEffects final : public Component {
public:
    struct Style {
        std::shared_ptr<Material> material;
        std::shared_ptr<AudioClip> shot;
        std::shared_ptr<AudioClip> impact;
        bool pulse = false; ///< A blaster's pulse in place of a tracer.
    };

    /// Shows nothing of an attack that touches the peace zone.
    static void Play(const AttackReport& attack, const Style& style);
    /// Effects with blood that this process has played.
    static int BloodBursts();
};

} // namespace Zolvan
