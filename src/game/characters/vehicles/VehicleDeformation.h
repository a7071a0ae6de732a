#pragma once

#include "engine/scene/Component.h"
#include "game/characters/vehicles/VehicleDents.h"
#include <memory>
#include <vector>

namespace Zolvan {

class Mesh;
class MeshRenderer;

/// Shows dents on a client. The "Body_LOD" meshes are shared, so the first dent copies them.
class VehicleDeformation final : public Component {
public:
    /// Always starts from the undamaged shape.
    void Apply(const VehicleDents& dents);

    int MeshCount() const { return int(parts.size()); }

private:
    struct Part {
        Ref<MeshRenderer> renderer;
        std::shared_ptr<Mesh> original;
        std::shared_ptr<Mesh> dented;
    };

    /// Something too small to bend, which moves with the panel that it sits in.
    struct Fitting {
        Ref<SceneObject> object;
        Vec3 undamaged; ///< In the vehicle's frame.
    };

    void OnDestroyed() override;

    void CopyBodyMeshes();
    void FindLamps();

    std::vector<Part> parts;
    std::vector<Fitting> lamps;
};

} // namespace Zolvan
