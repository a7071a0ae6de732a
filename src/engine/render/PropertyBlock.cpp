/*
 * Keeps named values in a list that is searched from the front. Setters go through Write, which
 * raises the revision and finds or adds the entry; getters go through Find and leave the revision
 * alone. Numbers, colours and vectors share one Vec4, so a colour read as a float gives its red,
 * while a texture has its own field beside it.
 */
#include "engine/render/PropertyBlock.h"

namespace Zolvan {

void PropertyBlock::SetFloat(std::string_view name, float value)
{
    Write(name).value = {value, 0, 0, 0};
}

void PropertyBlock::SetColor(std::string_view name, const Color& value)
{
    Write(name).value = {value.r, value.g, value.b, value.a};
}

void PropertyBlock::SetVector(std::string_view name, const Vec4& value)
{
    Write(name).value = value;
}

void PropertyBlock::SetTexture(std::string_view name, std::shared_ptr<Texture> value)
{
    Write(name).texture = std::move(value);
}

float PropertyBlock::GetFloat(std::string_view name, float absent) const
{
    const Entry* entry = Find(name);
    return entry ? entry->value.x : absent;
}

Color PropertyBlock::GetColor(std::string_view name, const Color& absent) const
{
    const Entry* entry = Find(name);
    return entry ? Color{entry->value.x, entry->value.y, entry->value.z, entry->value.w} : absent;
}

Vec4 PropertyBlock::GetVector(std::string_view name) const
{
    const Entry* entry = Find(name);
    return entry ? entry->value : Vec4{};
}

std::shared_ptr<Texture> PropertyBlock::GetTexture(std::string_view name) const
{
    const Entry* entry = Find(name);
    // Null also comes back for a name that has only had a number set.
    return entry ? entry->texture : nullptr;
}

void PropertyBlock::Clear()
{
    entries.clear();
    Touch();
}

const PropertyBlock::Entry* PropertyBlock::Find(std::string_view name) const
{
    for (const Entry& entry : entries) {
        if (entry.name == name)
            return &entry;
    }
    return nullptr;
}

PropertyBlock::Entry& PropertyBlock::Write(std::string_view name)
{
    // Write does not see the new value, so setting an equal one counts as a change too.
    Touch();
    // Find gives a const pointer; its distance from the start of the list leads to the writable
    // entry.
    if (const Entry* found = Find(name))
        return entries[found - entries.data()];
    Entry& added = entries.emplace_back();
    added.name = name;
    // Use the reference at once, as adding another entry may move the list.
    return added;
}

PropertyBlock& ShaderGlobals()
{
    static PropertyBlock globals;
    return globals;
}

} // namespace Zolvan
