/*
 * Answers questions about the machine from Linux's system files, PulseAudio and sysconf, asking
 * afresh at each call; only the phone pretence is kept.
 */
#include "engine/os/Device.h"

#include "engine/core/Files.h"
#include "engine/core/Text.h"

#include <pulse/simple.h>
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
    // Also reached when the file cannot be opened, since the loop then reads no line.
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
    const pa_sample_spec format{PA_SAMPLE_S16NE, 44100, 2};
    // Opening a playback stream is the test for a server. Without one, the kernel's list of sound
    // devices decides.
    if (pa_simple* server = pa_simple_new(nullptr, "Zolvan", PA_STREAM_PLAYBACK, nullptr, "Zolvan",
                                          &format, nullptr, nullptr, nullptr)) {
        pa_simple_free(server);
        return true;
    }
    return Text::Contains(Files::Read("/proc/asound/pcm").value_or(""), "playback");
}

std::string Model()
{
    // An empty key fits whatever comes first, so this is the whole first line, trimmed.
    return SystemValue("/sys/class/dmi/id/product_name", "");
}

std::string Processor()
{
    return SystemValue("/proc/cpuinfo", "model name\t:");
}

int MemoryMegabytes()
{
    // The shift divides by 2^20: 4194304 pages of 4096 bytes give 16384.
    return int(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
}

} // namespace Zolvan::Device
