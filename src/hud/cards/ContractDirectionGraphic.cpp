#include "hud/cards/ContractDirectionGraphic.h"

#include "engine/ui/UiRect.h"

namespace Zolvan {

void ContractDirectionGraphic::PointAlong(Vec3 offset, const SceneObject& camera)
{
    // Taken from the camera's right, which stays level whether it looks down, ahead or up.
    const Vec3 right = camera.Right().Flat().Normalized();
    const Vec3 ahead = Cross(right, Vec3::Up);
    Require<UiRect>().rotation = Math::Degrees(std::atan2(-Dot(offset, right), Dot(offset, ahead)));
}

void ContractDirectionGraphic::BuildMesh(UiMesh& mesh, const Rect& rect)
{
    constexpr Vec2 Corners[] = {{0, 0.5}, {-0.46, -0.4}, {0, -0.15}, {0.46, -0.4}};
    for (const Vec2 corner : Corners)
        mesh.vertices.push_back({rect.Center() + corner * rect.Size(), color});
    mesh.AddTriangle(0, 1, 2);
    mesh.AddTriangle(0, 2, 3);
}

} // namespace Zolvan
