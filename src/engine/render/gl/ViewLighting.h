#pragma once

#include "engine/core/Color.h"
#include "engine/render/CameraView.h"
#include "engine/render/gl/FrameUniforms.h"

#include <vector>

namespace Zolvan {

class Light;

/// Gathers the sun, the sky, the air and the lights that matter to one view.
class ViewLighting {
public:
    /// Which of the frame's lights reach a draw, four bits each.
    struct Selection {
        uint32_t indices = 0;
        int count = 0;
    };

    /// Fills in everything but the shadows.
    void Gather(const CameraView& view, FrameUniforms& frame);

    bool SunCastsShadows() const { return sunShadows; }
    Selection LightsFor(const Bounds& bounds, int layer) const;

    static Vec3 Linear(const Color& color);

private:
    struct Candidate {
        const Light* light;
        Vec3 position;
        float importance;
    };

    void GatherSun(FrameUniforms& frame);
    void GatherLocalLights(const CameraView& view, FrameUniforms& frame);

    /// The most important first.
    std::vector<Candidate> lights;
    bool sunShadows = false;
};

} // namespace Zolvan
