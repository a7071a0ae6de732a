#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Renderer;

/// Shows the meshes of the implants that are switched on. The contemporary city shows none.
class CyberwarePresentation final : public Component {
public:
    std::vector<Ref<Renderer>> legs; ///< Two a leg, left first.
    std::vector<Ref<Renderer>> arms; ///< Two an arm, left first.
    std::vector<Ref<Renderer>> dermis;
    std::vector<Ref<Renderer>> reactor;

private:
    void OnLate() override;
};

} // namespace Zolvan
