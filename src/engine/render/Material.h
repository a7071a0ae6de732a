#pragma once

#include "engine/render/PropertyBlock.h"
#include "engine/render/Shader.h"

namespace Zolvan {

struct DrawState;

/// A shader with its inputs, which `Shaders` lists. Renderers share materials, and two materials
/// are the same only when they are one object. It may be made on any thread; once in use, change
/// it on the main one.
class Material : public PropertyBlock {
public:
    /// Throws when no shader has that name.
    static std::shared_ptr<Material> Create(std::string name,
                                            std::string_view shader = Shaders::Standard,
                                            const Color& color = {1, 1, 1, 1});

    Material(std::string name, const Shader& shader);

    std::shared_ptr<Material> Copy(std::string copyName) const;

    const std::string& Name() const { return name; }

    const Shader& GetShader() const { return *shader; }
    std::string_view ShaderName() const { return shader->name; }
    void SetShader(const Shader& value);

    Color MainColor() const { return GetColor("_Color", {1, 1, 1, 1}); }
    void SetMainColor(const Color& color) { SetColor("_Color", color); }
    std::shared_ptr<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(std::shared_ptr<Texture> map) { SetTexture("_MainTex", std::move(map)); }

    bool HasKeyword(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool enabled = true);

private:
    friend struct DrawState;

    std::string name;
    const Shader* shader;
    std::vector<std::string> keywords;
    mutable std::shared_ptr<DrawState> resolved;
};

using MaterialList = std::vector<std::shared_ptr<Material>>;

} // namespace Zolvan
