/*
 * Creates, copies and changes materials. Changes of shader or keywords end in Touch, as the state
 * resolved for drawing depends on both.
 */
#include "engine/render/Material.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace Zolvan {

std::shared_ptr<Material> Material::Create(std::string name, std::string_view shader,
                                           const Color& color)
{
    const Shader* found = Shader::Find(shader);
    if (!found)
        throw std::invalid_argument(fmt::format("Material {}: no shader {}", name, shader));
    auto material = std::make_shared<Material>(std::move(name), *found);
    material->SetMainColor(color);
    return material;
}

Material::Material(std::string name, const Shader& shader) : name(std::move(name)), shader(&shader)
{
}

std::shared_ptr<Material> Material::Copy(std::string copyName) const
{
    auto copy = std::make_shared<Material>(std::move(copyName), *shader);
    // Assigns only the inherited properties, so the copy keeps its own name; keywords follow
    // separately, and the resolved draw state is not carried over.
    static_cast<PropertyBlock&>(*copy) = *this;
    copy->keywords = keywords;
    return copy;
}

void Material::SetShader(const Shader& value)
{
    shader = &value;
    Touch();
}

bool Material::HasKeyword(std::string_view keyword) const
{
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

void Material::SetKeyword(std::string_view keyword, bool enabled)
{
    // Removing first keeps each keyword listed at most once, however often it is enabled, and
    // serves for disabling too.
    std::erase(keywords, keyword);
    if (enabled)
        keywords.emplace_back(keyword);
    Touch();
}

} // namespace Zolvan
