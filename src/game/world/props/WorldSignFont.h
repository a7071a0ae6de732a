#pragma once

#include "engine/scene/Component.h"

#include <memory>

namespace Zolvan {

class Font;
class Scene;

/// Gives all 3D text of every scene one font, whose atlas the interface does not share.
class WorldSignFont final : public Component {
public:
    std::shared_ptr<Font> signs;

private:
    void OnCreated() override;
    void Scan(Scene& scene);
};

} // namespace Zolvan
