#pragma once

#include "engine/ui/UiGraphic.h"

namespace Zolvan {

/// An arrowhead with a notched base that points up until it is turned. It takes no hits.
class ContractDirectionGraphic final : public UiGraphic {
public:
    ContractDirectionGraphic() { takesHits = false; }

    /// Points along a world offset as the camera sees the ground: up is straight ahead.
    void PointAlong(Vec3 offset, const SceneObject& camera);

private:
    void BuildMesh(UiMesh& mesh, const Rect& rect) override;
};

} // namespace Zolvan
