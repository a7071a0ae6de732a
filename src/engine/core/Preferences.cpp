/*
 * Keeps the settings in one store that is loaded on first use. Reads come from `values`; a write
 * goes there and also into `changes`, the list of what is not yet on disk. Saving reads the file
 * again and replays only those changes over it, so keys from another process survive.
 */
#include "engine/core/Preferences.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"

namespace Zolvan::Preferences {
namespace {

class Store {
public:
    Store() { Reload(); }
    ~Store() { Save(); }

    const Json& Get(std::string_view key) const { return values[key]; }

    /// A null value removes the key.
    void Set(std::string_view key, const Json& value)
    {
        Apply(values, key, value);
        // A removal is recorded as a null member, not left out, so that `Save` knows to remove the
        // key from the file too.
        changes.Set(key, value);
    }

    void Reload()
    {
        // The path is kept, so later saves go to the folder that was loaded, until the next
        // reload.
        path = Files::DataPath("preferences.json");
        values = ReadFile();
        changes = Json::Object();
    }

    bool Save()
    {
        if (changes.AsObject().empty())
            return true;

        values = ReadFile();
        for (const Json::Member& change : changes.AsObject())
            Apply(values, change.key, change.value);
        if (!Files::Replace(path, values.ToString(true)))
            return false;
        // Cleared only after the file is replaced; a failed write returns earlier and leaves the
        // changes for another try.
        changes = Json::Object();
        return true;
    }

private:
    static void Apply(Json& object, std::string_view key, const Json& value)
    {
        if (value.IsNull())
            object.Remove(key);
        else
            object.Set(key, value);
    }

    Json ReadFile() const
    {
        // A missing or malformed file counts as an empty object.
        return Json::Parse(Files::Read(path).value_or("")).value_or(Json::Object());
    }

    std::string path;
    Json values;
    Json changes;
};

Store& TheStore()
{
    static Store store;
    return store;
}

} // namespace

bool Has(std::string_view key)
{
    return !TheStore().Get(key).IsNull();
}

int GetInt(std::string_view key, int fallback)
{
    return static_cast<int>(TheStore().Get(key).AsInteger(fallback));
}

float GetFloat(std::string_view key, float fallback)
{
    return static_cast<float>(TheStore().Get(key).AsNumber(fallback));
}

std::string GetString(std::string_view key, std::string_view fallback)
{
    const Json& value = TheStore().Get(key);
    return value.IsString() ? value.AsString() : std::string(fallback);
}

void SetInt(std::string_view key, int value)
{
    TheStore().Set(key, value);
}

void SetFloat(std::string_view key, float value)
{
    TheStore().Set(key, value);
}

void SetString(std::string_view key, std::string_view value)
{
    TheStore().Set(key, value);
}

void Remove(std::string_view key)
{
    TheStore().Set(key, Json());
}

bool Save()
{
    return TheStore().Save();
}

void Reload()
{
    TheStore().Reload();
}

} // namespace Zolvan::Preferences
