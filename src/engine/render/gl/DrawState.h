#pragma once

#include "engine/core/Vec3.h"
#include "engine/render/Material.h"

namespace Zolvan {

/// A material's inputs in the form that the shaders take.
struct DrawState {
    enum class Blend : uint8_t { Opaque, Alpha, Additive };

    const Shader* shader = nullptr;
    /// Bits of `Feature`.
    uint32_t features = 0;
    Blend blend = Blend::Opaque;
    bool twoSided = false;
    bool depthTest = true;
    bool decal = false;
    bool blossom = false;
    float depthBias = 0;

    Color color;
    Color emission;
    Color nightGlow;
    Color nightTint;
    Vec4 finishInputs;
    Vec4 seasonInputs;
    std::shared_ptr<Texture> mainTexture;
    std::shared_ptr<Texture> secondTexture;

    /// Worked out again only after the material has changed.
    static const DrawState& Of(const Material& material);

private:
    void Read(const Material& material);

    uint32_t revision = 0;
};

} // namespace Zolvan
