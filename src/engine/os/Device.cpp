#include "engine/os/Device.h"

#include "engine/core/Text.h"

#include <SDL.h>
#include <unistd.h>

#include <fstream>

namespace Zolvan::Device {
namespace {

bool pretendsToBePhone = false;

/// What follows `key` on the first line of a system file that begins with it.
std::string SystemValue(const char* path, std::string_view key)
{
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(key))
            return Text::Trim(line.substr(key.size()));
    return "unknown";
}

} // namespace

bool IsPhone()
{
    return pretendsToBePhone;
}

void PretendToBePhone(bool phone)
{
    pretendsToBePhone = phone;
}

bool HasSpeakers()
{
    const bool has = SDL_AudioInit(nullptr) == 0 && SDL_GetNumAudioDevices(SDL_FALSE) > 0;
    SDL_AudioQuit();
    return has;
}

std::string Model()
{
    return SystemValue("/sys/class/dmi/id/product_name", "");
}

std::string Processor()
{
    return SystemValue("/proc/cpuinfo", "model name\t:");
}

int MemoryMegabytes()
{
    return int(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
}

} // namespace Zolvan::Device
