#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

#include <optional>
#include <string>

namespace Zolvan {

class LineRenderer;
class NetworkPlayer;
class WorldText;

/// A ring and a caption that show their owner where to go. It moves its own object there.
class GoalBeacon : public Component {
public:
    bool Visible() const { return visual && visual->ActiveSelf(); }

protected:
    /// Starts hidden. Lengths here and below are metres.
    SceneObject& CreateVisual(NetworkPlayer& owner, std::string name);
    LineRenderer& AddRing(Color color, float radius, float height, float width);
    /// An upright line from the middle of the ring, in its colour.
    void AddSignal(const LineRenderer& ring, float height, float width);
    WorldText& AddLabel(std::string name, float height, float characterSize);
    /// A dark board behind the label.
    void AddLabelPlate();

    /// Nothing hides the beacon. With a goal it appends its words to `caption`.
    virtual std::optional<Vec3> Goal(const NetworkPlayer& owner, std::string& caption) const = 0;

private:
    void OnLate() override;
    int LateOrder() const override { return LateStage::Hud; }

    Ref<NetworkPlayer> player;
    Ref<SceneObject> visual;
    Ref<WorldText> label;
    Ref<SceneObject> plate;
};

} // namespace Zolvan
