#pragma once

#include "engine/core/Color.h"
#include "engine/core/Vec4.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

class Texture;

/// Named shader inputs: those of a material, a renderer's overrides, or the global ones.
/// Setting a name that is already there allocates nothing.
class PropertyBlock {
public:
    void SetFloat(std::string_view name, float value);
    void SetColor(std::string_view name, const Color& value);
    void SetVector(std::string_view name, const Vec4& value);
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value);

    float GetFloat(std::string_view name, float absent = 0) const;
    Color GetColor(std::string_view name, const Color& absent = {0, 0, 0, 0}) const;
    Vec4 GetVector(std::string_view name) const;
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;

    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    bool Empty() const { return entries.empty(); }
    void Clear();

    /// Changes whenever a value may have.
    uint32_t Revision() const { return revision; }

protected:
    void Touch() { ++revision; }

private:
    struct Entry {
        std::string name;
        Vec4 value{0, 0, 0, 0};
        std::shared_ptr<Texture> texture;
    };

    const Entry* Find(std::string_view name) const;
    Entry& Write(std::string_view name);

    std::vector<Entry> entries;
    uint32_t revision = 0;
};

/// The values that every shader sees, such as "_ZolvanNight". Main thread only.
PropertyBlock& ShaderGlobals();

} // namespace Zolvan
