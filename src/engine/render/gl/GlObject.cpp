/*
 * Ties the names of device objects to C++ lifetimes. A destructor only queues the name under a
 * lock, and CollectGarbage makes the delete calls later, on a thread where the context is current.
 * ForgetDevice empties the queue and raises the device number, which turns all earlier handles
 * invalid at once.
 */
#include "engine/render/gl/GlObject.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace Zolvan {
namespace {

struct Garbage {
    std::mutex guard;
    std::vector<std::pair<GlObject::Kind, GLuint>> objects;
};

std::atomic<uint32_t> currentDevice = 1;

/// Never destroyed: static meshes and textures drop their objects as the process ends.
Garbage& Dropped()
{
    static auto& garbage = *new Garbage;
    return garbage;
}

struct Lifecycle {
    void (*generate)(GLsizei, GLuint*);
    void (*remove)(GLsizei, const GLuint*);
};

/// In the order of `GlObject::Kind`.
const Lifecycle Lifecycles[] = {
    {glGenBuffers, glDeleteBuffers},
    {glGenVertexArrays, glDeleteVertexArrays},
    {glGenTextures, glDeleteTextures},
    {glGenRenderbuffers, glDeleteRenderbuffers},
    {glGenFramebuffers, glDeleteFramebuffers},
    {[](GLsizei, GLuint* name) { *name = glCreateProgram(); },
     [](GLsizei, const GLuint* name) { glDeleteProgram(*name); }},
};

} // namespace

GlObject::GlObject(Kind kind) : kind(kind), device(currentDevice)
{
    Lifecycles[size_t(kind)].generate(1, &name);
}

GlObject& GlObject::operator=(GlObject&& other) noexcept
{
    // The swap leaves the old object with `other`, whose destructor queues it.
    std::swap(kind, other.kind);
    std::swap(name, other.name);
    std::swap(device, other.device);
    return *this;
}

GlObject::~GlObject()
{
    // Taken before the check, so that ForgetDevice cannot change the device between the check and
    // the queueing.
    const std::scoped_lock lock(Dropped().guard);
    if (Valid())
        Dropped().objects.emplace_back(kind, name);
}

bool GlObject::Valid() const
{
    // Device numbers start at 1, so an empty handle, with 0, does not match.
    return device == currentDevice;
}

void GlObject::CollectGarbage()
{
    const std::scoped_lock lock(Dropped().guard);
    for (const auto& [kind, name] : Dropped().objects)
        Lifecycles[size_t(kind)].remove(1, &name);
    Dropped().objects.clear();
}

void GlObject::ForgetDevice()
{
    const std::scoped_lock lock(Dropped().guard);
    Dropped().objects.clear();
    ++currentDevice;
}

} // namespace Zolvan
