#pragma once

#include <GLES3/gl3.h>
#include <cstddef>

namespace Zolvan {

/// Makes the bound vertex array read an attribute from the bound buffer.
inline void DescribeAttribute(GLuint attribute, int size, GLenum type, bool normalized,
                              size_t stride, size_t offset)
{
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, size, type, normalized, GLsizei(stride),
                          reinterpret_cast<const void*>(offset));
}

} // namespace Zolvan
