#pragma once

#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class NetworkIdentity;
struct CharacterLookCatalog;

/// Keeps a player's body, and the figure in the driver's seat, looking as the profile says.
class CharacterLookPresentation final : public Component {
public:
    std::shared_ptr<const CharacterLookCatalog> catalog;

    /// Dresses any rig as this player; in the neutral look while there is no profile.
    void ApplyTo(SceneObject& visual) const;

private:
    void OnCreated() override;
    void OnStarted() override;

    void Apply();

    Ref<NetworkIdentity> identity;
};

} // namespace Zolvan
