#pragma once

#include <GLES3/gl3.h>
#include <cstdint>
#include <utility>

namespace Zolvan {

/// Owns one object of the graphics device. It may be dropped on any thread, and after the device
/// has gone: the object itself is deleted by the next `CollectGarbage`.
class GlObject {
public:
    enum class Kind : uint8_t { Buffer, VertexArray, Texture, Renderbuffer, Framebuffer, Program };

    GlObject() = default;
    explicit GlObject(Kind kind);
    GlObject(GlObject&& other) noexcept { *this = std::move(other); }
    GlObject& operator=(GlObject&& other) noexcept;
    ~GlObject();

    /// False when empty, or made on a device that has gone since.
    bool Valid() const;
    operator GLuint() const { return name; }

    static void CollectGarbage();
    /// The device is about to go, and takes all objects with it.
    static void ForgetDevice();

private:
    Kind kind = Kind::Buffer;
    GLuint name = 0;
    uint32_t device = 0;
};

} // namespace Zolvan
