#pragma once

#include "engine/render/Bitmap.h"
#include "engine/render/LazyAsset.h"

#include <memory>
#include <string>

namespace Zolvan {

struct GpuTexture;

enum class TextureFilter : uint8_t { Nearest, Bilinear, Trilinear };
enum class TextureWrap : uint8_t { Repeat, Clamp };

struct TextureSampling {
    /// Only a trilinear texture has mip levels.
    TextureFilter filter = TextureFilter::Trilinear;
    TextureWrap wrap = TextureWrap::Repeat;
};

/// A named picture that materials and the interface share. It may be made on any thread; edit it
/// on the main one.
class Texture {
public:
    using Recipe = LazyAsset<Bitmap>::Recipe;

    static std::shared_ptr<Texture> Create(std::string name, Bitmap bitmap,
                                           TextureSampling sampling = {});

    /// The recipe runs at most once, on any thread, when something first needs the pixels.
    static std::shared_ptr<Texture> FromRecipe(std::string name, Recipe recipe,
                                               TextureSampling sampling = {});

    /// A texture for a camera to draw into; see `Camera::target`.
    static std::shared_ptr<Texture> CreateTarget(std::string name, int width, int height,
                                                 int samples = 1);

    Texture(std::string name, Bitmap bitmap, TextureSampling sampling);
    Texture(std::string name, Recipe recipe, TextureSampling sampling);

    const std::string& Name() const { return name; }
    const TextureSampling& Sampling() const { return sampling; }

    /// Builds the pixels when they are not built yet. Safe on any thread.
    const Bitmap& Pixels() const { return pixels.Get(); }
    bool Built() const { return pixels.Built(); }

    /// The pixels, to be changed or resized before the frame is drawn.
    Bitmap& Edit();

    int Width() const { return Pixels().width; }
    int Height() const { return Pixels().height; }
    int MipCount() const;

private:
    friend class GpuAssets;

    std::string name;
    LazyAsset<Bitmap> pixels;
    TextureSampling sampling;
    /// Above 0 only for a camera's target, whose pixels exist on the graphics device alone.
    int targetSamples = 0;
    uint32_t revision = 0;
    bool buildRequested = false;
    std::shared_ptr<GpuTexture> uploaded;
};

} // namespace Zolvan
