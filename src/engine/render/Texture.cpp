/*
 * Makes textures from finished pixels, from a recipe or as a camera's target, and counts their
 * edits. Pixels from a recipe are built when first asked for, be it through Edit or through a
 * question about the size.
 */
#include "engine/render/Texture.h"

#include <bit>

namespace Zolvan {

std::shared_ptr<Texture> Texture::Create(std::string name, Bitmap bitmap, TextureSampling sampling)
{
    return std::make_shared<Texture>(std::move(name), std::move(bitmap), sampling);
}

std::shared_ptr<Texture> Texture::FromRecipe(std::string name, Recipe recipe,
                                             TextureSampling sampling)
{
    return std::make_shared<Texture>(std::move(name), std::move(recipe), sampling);
}

std::shared_ptr<Texture> Texture::CreateTarget(std::string name, int width, int height, int samples)
{
    // A target gets a size and four channels but no pixel data. At least one sample is stored,
    // since a count above 0 is what marks a target.
    auto target = Create(std::move(name), {width, height, 4, {}},
                         {TextureFilter::Bilinear, TextureWrap::Clamp});
    target->targetSamples = std::max(samples, 1);
    return target;
}

Texture::Texture(std::string name, Bitmap bitmap, TextureSampling sampling)
    : name(std::move(name)), pixels(std::move(bitmap)), sampling(sampling)
{
}

Texture::Texture(std::string name, Recipe recipe, TextureSampling sampling)
    : name(std::move(name)), pixels(std::move(recipe)), sampling(sampling)
{
}

Bitmap& Texture::Edit()
{
    // Each call counts as a change, whether or not the caller then writes.
    ++revision;
    return pixels.Get();
}

int Texture::MipCount() const
{
    if (sampling.filter != TextureFilter::Trilinear)
        return 1;
    // Counts the halvings of the longer side down to 1: 256 x 64 gives 9 levels, 256 to 1.
    return std::bit_width(unsigned(std::max(Width(), Height())));
}

} // namespace Zolvan
