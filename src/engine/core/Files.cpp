/*
 * Reads and writes whole files, reporting failure through return values. Replace makes the folder,
 * has WriteToDisk fill a draft beside the target, and renames the draft over the target only once
 * that has succeeded. Take combines Read with Remove, and DataPath builds on DataFolder.
 */
#include "engine/core/Files.h"

#include "engine/core/Environment.h"
#include "engine/core/Guid.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <memory>

namespace Zolvan::Files {
namespace {

namespace fs = std::filesystem;

struct FileCloser {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, FileCloser>;

bool WriteToDisk(const std::string& path, std::string_view content)
{
    // Mode x refuses a file that already exists, and e closes the descriptor when another program
    // is executed.
    const File file(std::fopen(path.c_str(), "wbxe"));
    // The bytes must reach the disk before the caller renames the file, or a crash could leave the
    // final name on incomplete content.
    return file && std::fwrite(content.data(), 1, content.size(), file.get()) == content.size() &&
           std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0;
}

} // namespace

std::string DataFolder()
{
    if (std::string chosen = Environment::Get("ZOLVAN_DATA_DIR").value_or(""); !chosen.empty())
        return chosen;
    if (const std::string home = Environment::Get("XDG_DATA_HOME").value_or(""); !home.empty())
        return home + "/zolvan";
    return Environment::Get("HOME").value_or(".") + "/.local/share/zolvan";
}

std::string DataPath(std::string_view name)
{
    return fs::path(DataFolder()) / name;
}

bool Exists(const std::string& path)
{
    std::error_code error;
    return fs::exists(path, error);
}

bool CreateFolder(const std::string& path)
{
    std::error_code error;
    fs::create_directories(path, error);
    return !error;
}

bool Remove(const std::string& path)
{
    std::error_code error;
    // A file that was never there sets no error, so it counts as removed.
    fs::remove(path, error);
    return !error;
}

std::optional<std::string> Read(const std::string& path)
{
    const File file(std::fopen(path.c_str(), "rbe"));
    if (!file)
        return std::nullopt;

    std::string content;
    char block[16384];
    while (const size_t count = std::fread(block, 1, sizeof block, file.get()))
        content.append(block, count);
    // fread returns 0 both at the end and on an error, so ferror has to tell them apart.
    if (std::ferror(file.get()))
        return std::nullopt;
    return content;
}

std::optional<std::string> Take(const std::string& path)
{
    std::optional<std::string> content = Read(path);
    Remove(path);
    return content;
}

bool Replace(const std::string& path, std::string_view content)
{
    const fs::path folder = fs::path(path).parent_path();
    if (!folder.empty() && !CreateFolder(folder))
        return false;

    // A name of its own, since several processes may share one data folder.
    const std::string draft = path + "." + Guid::New().ToCompactString() + ".tmp";
    // Both names are in one folder, so the rename stays within a file system and swaps the content
    // in one step.
    if (WriteToDisk(draft, content) && std::rename(draft.c_str(), path.c_str()) == 0)
        return true;
    Remove(draft);
    return false;
}

} // namespace Zolvan::Files
