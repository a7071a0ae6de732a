#include "engine/scene/Resources.h"

#include <fmt/format.h>

#include <map>
#include <mutex>
#include <stdexcept>

namespace Zolvan::Resources {
namespace {

/// Each entry has its own lock, so that a builder can load other resources and a slow one holds up
/// only those who want the same thing.
struct Entry {
    std::function<std::shared_ptr<void>()> builder;
    std::shared_ptr<void> built;
    std::mutex building;
};

struct Registry {
    std::map<std::pair<std::type_index, std::string>, std::shared_ptr<Entry>> entries;
    std::mutex mutex;
};

Registry& TheRegistry()
{
    // Never destroyed: assets may hold on to devices that are closed by then.
    static Registry& registry = *new Registry;
    return registry;
}

std::shared_ptr<Entry> FindEntry(std::type_index type, std::string_view path)
{
    Registry& registry = TheRegistry();
    const std::lock_guard lock(registry.mutex);
    const auto found = registry.entries.find({type, std::string(path)});
    return found != registry.entries.end() ? found->second : nullptr;
}

} // namespace

void Detail::Register(std::type_index type, std::string path,
                      std::function<std::shared_ptr<void>()> builder)
{
    auto entry = std::make_shared<Entry>();
    entry->builder = std::move(builder);
    Registry& registry = TheRegistry();
    const std::lock_guard lock(registry.mutex);
    registry.entries.insert_or_assign({type, std::move(path)}, std::move(entry));
}

std::shared_ptr<void> Detail::Load(std::type_index type, std::string_view path, bool required)
{
    const std::shared_ptr<Entry> entry = FindEntry(type, path);
    if (!entry && required)
        throw std::runtime_error(fmt::format("there is no resource \"{}\"", path));
    if (!entry)
        return nullptr;
    const std::lock_guard lock(entry->building);
    if (!entry->built)
        entry->built = entry->builder();
    return entry->built;
}

} // namespace Zolvan::Resources
