#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Renderer;

/// Holds a player's implant meshes. The contemporary city shows none, whatever is installed.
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
