#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

/// Catalogs, templates and other shared assets by type and path. Each is built when it is first
/// asked for and is the same object from then on. Any thread may load.
namespace Zolvan::Resources {

namespace Detail {
void Register(std::type_index type, std::string path,
              std::function<std::shared_ptr<void>()> builder);
std::shared_ptr<void> Load(std::type_index type, std::string_view path, bool required);
} // namespace Detail

template <class T>
void Register(std::string path, std::function<std::shared_ptr<T>()> builder)
{
    Detail::Register(typeid(T), std::move(path), std::move(builder));
}

/// Null when nothing of that type is registered under the path.
template <class T>
std::shared_ptr<T> Load(std::string_view path)
{
    return std::static_pointer_cast<T>(Detail::Load(typeid(T), path, false));
}

/// Throws when nothing of that type is registered under the path.
template <class T>
std::shared_ptr<T> Require(std::string_view path)
{
    return std::static_pointer_cast<T>(Detail::Load(typeid(T), path, true));
}

} // namespace Zolvan::Resources
