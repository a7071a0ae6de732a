#include "engine/audio/AudioDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/os/Device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

namespace Zolvan {
namespace {

using namespace std::chrono_literals;
using Found = std::unique_ptr<AudioDevice>;

constexpr auto PauseBetweenTries = 2s;

constexpr ALCint LoopbackFormat[] = {ALC_FORMAT_CHANNELS_SOFT,
                                     ALC_STEREO_SOFT,
                                     ALC_FORMAT_TYPE_SOFT,
                                     ALC_FLOAT_SOFT,
                                     ALC_FREQUENCY,
                                     AudioClip::SampleRate,
                                     0};

/// OpenAL 1.19 stays on the output that it began on. So does the PipeWire driver of 1.24, which
/// also misses the end of its server; the PulseAudio driver reaches PipeWire too.
constexpr std::string_view Settings =
    "[pulse]\nallow-moves = true\n[general]\ndrivers = -pipewire,\n";

Found Open(ALCdevice* device, const ALCint* format)
{
    if (!device)
        return nullptr;
    if (ALCcontext* context = alcCreateContext(device, format))
        return std::make_unique<AudioDevice>(device, context);
    alcCloseDevice(device);
    return nullptr;
}

Found OpenSpeakers()
{
    // Unless a driver is named, OpenAL chooses one at its first call and keeps to it. Without an
    // output that would be one that never finds any.
    if (!Environment::Get("ALSOFT_DRIVERS") && !Device::HasSpeakers())
        return nullptr;
    return Open(alcOpenDevice(nullptr), nullptr);
}

Found Search(Found lost, const std::shared_future<void>& ended)
{
    auto pause = lost ? PauseBetweenTries : 0s;
    lost.reset();
    while (ended.wait_for(pause) != std::future_status::ready) {
        if (Found found = OpenSpeakers())
            return found;
        pause = PauseBetweenTries;
    }
    return nullptr;
}

} // namespace

void AudioDevice::FollowChosenOutput()
{
    // OpenAL reads the machine's settings, those in these folders from the last to the first, and
    // the user's own. The later ones count, so the machine's are repeated behind the game's.
    const std::string folder = std::filesystem::absolute(Files::DataPath("openal"));
    const std::string machine = Files::Read("/etc/openal/alsoft.conf").value_or("");
    if (!Files::Replace(folder + "/alsoft.conf", std::string(Settings) + machine))
        return;
    const std::string others = Environment::Get("XDG_CONFIG_DIRS").value_or("");
    setenv("XDG_CONFIG_DIRS", ((others.empty() ? "/etc/xdg" : others) + ":" + folder).c_str(), 1);
}

std::future<Found> AudioDevice::Find(Found lost, std::shared_future<void> ended)
{
    std::packaged_task<Found()> task([lost = std::move(lost), ended = std::move(ended)]() mutable {
        return Search(std::move(lost), ended);
    });
    std::future<Found> result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

Found AudioDevice::OpenLoopback()
{
    return Open(alcLoopbackOpenDeviceSOFT(nullptr), LoopbackFormat);
}

AudioDevice::~AudioDevice()
{
    alcDestroyContext(context);
    alcCloseDevice(handle);
}

bool AudioDevice::IsConnected() const
{
    ALCint connected = ALC_FALSE;
    alcGetIntegerv(handle, ALC_CONNECTED, 1, &connected);
    return connected != ALC_FALSE;
}

} // namespace Zolvan
