#pragma once

#include <AL/alc.h>

#include <future>
#include <memory>

namespace Zolvan {

/// An output with its OpenAL context. The voices and buffers made in that are gone with it.
class AudioDevice {
public:
    /// Lets the sound move when another output is chosen, unless the user's settings for OpenAL say
    /// otherwise. It changes the environment, so call it before there are other threads.
    static void FollowChosenOutput();

    /// Closes the device that was lost, if any, and looks for the speakers until they are there or
    /// `ended` is set. A thread of its own does it all, since a sound server may be slow or hang.
    static std::future<std::unique_ptr<AudioDevice>> Find(std::unique_ptr<AudioDevice> lost,
                                                          std::shared_future<void> ended);

    /// Null when there is no such device.
    static std::unique_ptr<AudioDevice> OpenLoopback();

    AudioDevice(ALCdevice* handle, ALCcontext* context) : handle(handle), context(context) {}
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;
    ~AudioDevice();

    /// False once the output was unplugged or its sound server has ended.
    bool IsConnected() const;

    ALCdevice* const handle;
    ALCcontext* const context;
};

} // namespace Zolvan
