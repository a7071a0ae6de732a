#pragma once

#include "engine/render/Shader.h"
#include "engine/render/gl/GlObject.h"
#include "engine/render/gl/SoftwareRasteriser.h"

#include <map>
#include <string>
#include <vector>

namespace Zolvan {

/// The macros that a program is compiled with, one bit each.
namespace Feature {
enum : uint32_t {
    MainTexture = 1 << 0,
    WorldUv = 1 << 1,
    Masonry = 1 << 2,
    Detail = 1 << 3,
    Bump = 1 << 4,
    Windows = 1 << 5,
    Cutout = 1 << 6,
    Skinned = 1 << 7,
    ShadowCaster = 1 << 8,
    Plant = 1 << 9,
    /// These two follow from the frame, not from the material.
    Weather = 1 << 10,
    LocalLights = 1 << 11,
    /// With `Skinned`, for `SkinRenderer::singleDraw`.
    SlotColors = 1 << 12,
    /// Of the sky: the moon and the stars are out.
    Dark = 1 << 13,
    /// One program for every weather, lamp and hour, which a GPU draws as fast. A software
    /// rasteriser pays for both sides of an `if`.
    AnyFrame = 1 << 14 | Weather | LocalLights | Dark,
    End = 1 << 15,
};
} // namespace Feature

/// The texture units and the uniform block that all programs agree on.
namespace Binding {
constexpr int MainTexture = 0;
constexpr int SecondTexture = 1;
constexpr int ShadowMap = 2;
constexpr int Backdrop = 3;
constexpr int Frame = 0;
} // namespace Binding

/// A linked program and where its uniforms are; -1 for those it lacks.
struct Program {
    GlObject object;
    bool linked = false;

    GLint Locate(const char* uniform) const
    {
        return linked ? glGetUniformLocation(object, uniform) : -1;
    }

    GLint model = Locate("model");
    GLint depthBias = Locate("depthBias");
    GLint casterProjection = Locate("casterProjection");
    GLint bones = Locate("bones");
    GLint blendWeights = Locate("blendWeights");
    GLint weightMask = Locate("weightMask");
    GLint slotColors = Locate("slotColors");
    GLint mainColor = Locate("mainColor");
    GLint emission = Locate("emission");
    GLint blending = Locate("blending");
    GLint finishInputs = Locate("finishInputs");
    GLint seasonInputs = Locate("seasonInputs");
    GLint receiveShadows = Locate("receiveShadows");
    GLint lightIndices = Locate("lightIndices");
    GLint lightCount = Locate("lightCount");
    GLint screenSize = Locate("screenSize");
};

/// Compiles each variant of a shader when it is first needed, or ahead. A failure is logged once.
class Programs {
public:
    static constexpr Shader ShadowCaster{"Shadow caster", "mesh.vert", "shadow.frag"};
    static constexpr Shader Backdrop{"Backdrop", "screen.vert", "sky.frag", "BACKDROP"};
    static constexpr Shader Copy{"Copy", "screen.vert", "copy.frag"};
    static constexpr Shader Interface{"Interface", "overlay.vert", "overlay.frag"};

    explicit Programs(bool software = SoftwareRasteriser::InUse());

    const Program& Get(const Shader& shader, uint32_t features = 0);

    /// On a GPU, builds one more of the programs that the city needs, if any is missing.
    void BuildAhead();

private:
    using Variant = std::pair<const Shader*, uint32_t>;

    /// The features that every program has.
    const uint32_t always;
    std::vector<Variant> expected;
    std::map<Variant, Program> compiled;
};

} // namespace Zolvan
