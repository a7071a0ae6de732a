#pragma once

#include "engine/scene/Component.h"

#include <string_view>

namespace Zolvan {

class AmbientCitizen;
class CityIncident;
class NetworkPlayer;
class Scene;
struct Speaker;

/// Makes a figure someone the local player can talk to. Talks stay on the client and change
/// nothing.
class NpcDialogue final : public Component {
public:
    /// Gives a dialogue to every speaker of every scene that loads from now on.
    static void Initialize();
    static void Install(Scene& scene);

    /// The enabled dialogues.
    static const std::vector<Ref<NpcDialogue>>& All();

    Ref<AmbientCitizen> Rig() const { return rig; }
    Ref<CityIncident> Incident() const { return incident; }

    /// While the conversation card shows this speaker.
    bool Talking() const { return talking; }
    void SetTalking(bool value) { talking = value; }

    bool IsDefiant() const;
    bool IsPatient() const;

    /// The speaker is shown, calm, and not in anyone's hands.
    bool Visible() const;
    Vec3 Eye() const;
    bool Reachable(const NetworkPlayer& player, float range) const;

    /// The caption of the player's first question.
    std::string_view Topic() const;
    std::string_view Greet() const;
    /// 0 the topic, 1 the way to the sights, 2 what there is to do.
    std::string_view Reply(int choice) const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLate() override;
    int LateOrder() const override;

    Speaker Describe() const;

    Ref<AmbientCitizen> rig;
    Ref<CityIncident> incident;
    int variant = 0;
    bool talking = false;
    bool externallyAnimated = false;
};

} // namespace Zolvan
