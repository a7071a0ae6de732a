#include "engine/render/gl/SoftwareRasteriser.h"

#include "engine/core/Text.h"

#include <GLES3/gl3.h>
#include <atomic>
#include <ctime>
#include <dlfcn.h>
#include <pthread.h>

namespace Zolvan::SoftwareRasteriser {
namespace {

std::atomic<bool> mending = false;

} // namespace

bool InUse()
{
    // A virtual machine says "virgl (LLVMPIPE ...)" where its host has no GPU either.
    return Text::ContainsIgnoringCase(reinterpret_cast<const char*>(glGetString(GL_RENDERER)),
                                      "llvmpipe");
}

void MendFences()
{
    mending = true;
}

} // namespace Zolvan::SoftwareRasteriser

/// The driver, like every library, finds this one before the C library's.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept
{
    static const auto destroy = reinterpret_cast<decltype(&pthread_mutex_destroy)>(
        dlsym(RTLD_NEXT, "pthread_mutex_destroy"));

    // Another library may destroy a mutex that nobody will ever release.
    const timespec limit{std::time(nullptr) + 2, 0};
    if (Zolvan::SoftwareRasteriser::mending && pthread_mutex_timedlock(mutex, &limit) == 0)
        pthread_mutex_unlock(mutex);
    return destroy(mutex);
}
