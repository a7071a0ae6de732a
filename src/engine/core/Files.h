#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Small whole files. Nothing here throws.
namespace Zolvan::Files {

/// Where the game keeps what outlives a run: ZOLVAN_DATA_DIR, or "zolvan" in the user's data home.
std::string DataFolder();
/// The path of a file in the data folder.
std::string DataPath(std::string_view name);

bool Exists(const std::string& path);
bool CreateFolder(const std::string& path);
/// True when the file is gone afterwards.
bool Remove(const std::string& path);

std::optional<std::string> Read(const std::string& path);
/// Reads a file and deletes it, for files that hold a secret.
std::optional<std::string> Take(const std::string& path);

/// Writes a file, making its folder if need be. A reader, or the next run after a crash, sees the
/// old content or the new and never a mixture.
[[nodiscard]] bool Replace(const std::string& path, std::string_view content);

} // namespace Zolvan::Files
