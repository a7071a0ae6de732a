#pragma once

#include <string>
#include <string_view>

/// The device's settings, kept in the data folder. Changes reach the disk on `Save` and when the
/// process ends; keys that another process wrote meanwhile are kept. Reading does not allocate
/// beyond the string it returns. Main thread only.
namespace Zolvan::Preferences {

bool Has(std::string_view key);

/// A key that is missing or holds another kind of value gives the fallback.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, std::string_view fallback = {});

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetString(std::string_view key, std::string_view value);
void Remove(std::string_view key);

/// False when the file could not be written; the changes then stay pending.
bool Save();

/// Drops unsaved changes and reads the current data folder afresh.
void Reload();

} // namespace Zolvan::Preferences
