#pragma once

#include "engine/scene/Component.h"
#include <memory>

namespace Zolvan {

class Camera;
class Material;

/// Ink lines over its camera's picture while the graphics settings ask for them, except inside a
/// mall, whose fill light it switches on instead.
class ComicOutlineEffect final : public Component {
public:
    /// Reads the graphics settings again.
    void Apply();

private:
    friend struct TestAccess;

    void OnEnabled() override;
    void OnDisabled() override;

    void SetDrawing(bool drawing);
    void PreparePicture();

    Ref<Camera> view;
    std::shared_ptr<Material> material;
    bool draw = false;
    bool addedNormals = false; ///< It was this that switched the camera's depth on.
};

} // namespace Zolvan
