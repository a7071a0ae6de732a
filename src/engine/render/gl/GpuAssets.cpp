/*
 * Copies meshes and textures to the device when they are first used or have changed. Each asset
 * carries its device copy and the revision that copy was made from; Upload and Bind compare
 * revisions before sending data again, and replace a copy whose device has gone. A mesh becomes a
 * vertex array over a packed vertex buffer, an index buffer and, if it deforms, a second vertex
 * buffer. Bind also remembers the sampling parameters it last set, to touch the device only when
 * they change.
 */
#include "engine/render/gl/GpuAssets.h"

#include "engine/render/RenderQuality.h"
#include "engine/render/gl/SoftwareRasteriser.h"
#include "engine/render/gl/VertexLayout.h"

#include <GLES2/gl2ext.h>
#include <cstring>

namespace Zolvan {
namespace {

constexpr int BuilderThreads = 2;
constexpr float WantedAnisotropy = 8;

/// The locations in mesh.vert.
enum Attribute : GLuint {
    Position,
    Normal,
    Uv,
    VertexColor,
    Bones,
    Weights,
    Slot,
    // Stays last, because each further blend shape takes the next location after it.
    FirstBlendShape
};

struct Deformation {
    // Must remain the first member: UploadDeformation passes offsets within BoneWeights as offsets
    // within the whole vertex.
    BoneWeights skin;
    uint8_t slot = 0;
    Vec3 blendOffsets[MeshData::MaximumBlendShapes];
};

// Scales each axis to -511..511 and keeps its low ten bits, x lowest. The mask stops the sign bits
// of a negative value from spilling into its neighbours: -1 becomes 513, and straight up packs to
// 511 << 10.
uint32_t PackNormal(Vec3 normal)
{
    const auto bits = [](float value) {
        return uint32_t(int(Math::Clamp(value, -1, 1) * 511)) & 1023;
    };
    return bits(normal.x) | bits(normal.y) << 10 | bits(normal.z) << 20;
}

// Lets optional vertex lists be empty or shorter than the positions.
template <class T>
T OrDefault(const std::vector<T>& list, size_t index, T absent = {})
{
    return index < list.size() ? list[index] : absent;
}

// Expects the mesh's vertex array to be bound, as the attributes are recorded there. Shapes beyond
// MaximumBlendShapes are left out.
void UploadDeformation(const MeshData& data, GpuMesh& gpu)
{
    std::vector<Deformation> vertices(data.positions.size());
    const size_t shapes = std::min(data.blendShapes.size(), MeshData::MaximumBlendShapes);
    for (size_t i = 0; i < vertices.size(); ++i) {
        vertices[i].skin = OrDefault(data.boneWeights, i);
        for (size_t shape = 0; shape < shapes; ++shape)
            vertices[i].blendOffsets[shape] = OrDefault(data.blendShapes[shape].offsets, i);
    }
    // Slot 0 is already the default, so only later slots are marked. A vertex shared between slots
    // keeps the highest of them.
    for (size_t slot = 1; slot < data.submeshes.size(); ++slot) {
        for (const uint32_t corner : data.submeshes[slot])
            vertices[corner].slot = uint8_t(slot);
    }

    constexpr size_t Stride = sizeof(Deformation);
    gpu.deformation = GlObject(GlObject::Kind::Buffer);
    glBindBuffer(GL_ARRAY_BUFFER, gpu.deformation);
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * Stride, vertices.data(), GL_STATIC_DRAW);
    DescribeAttribute(Bones, 4, GL_UNSIGNED_BYTE, false, Stride, offsetof(BoneWeights, bones));
    DescribeAttribute(Weights, 4, GL_FLOAT, false, Stride, offsetof(BoneWeights, weights));
    DescribeAttribute(Slot, 1, GL_UNSIGNED_BYTE, false, Stride, offsetof(Deformation, slot));
    for (GLuint shape = 0; shape < shapes; ++shape)
        DescribeAttribute(FirstBlendShape + shape, 3, GL_FLOAT, false, Stride,
                          offsetof(Deformation, blendOffsets) + shape * sizeof(Vec3));
}

void UploadIndices(const MeshData& data, GpuMesh& gpu, GLenum usage)
{
    // This binding is stored in the bound vertex array, so binding the layout is enough to draw
    // with these indices.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu.indices);
    gpu.submeshes.clear();
    size_t total = 0;
    for (const auto& indices : data.submeshes) {
        // Ranges count indices, not bytes. Slots of 6 and 12 indices give {0, 6} and {6, 12}; the
        // buffer takes 72 bytes and the second slot is written from byte 24.
        gpu.submeshes.push_back({total, indices.size()});
        total += indices.size();
    }
    // Null data only reserves the space; the slots are then copied in one by one.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, total * sizeof(uint32_t), nullptr, usage);
    for (size_t slot = 0; slot < data.submeshes.size(); ++slot)
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, gpu.submeshes[slot].first * sizeof(uint32_t),
                        gpu.submeshes[slot].count * sizeof(uint32_t), data.submeshes[slot].data());
}

void UploadPixels(const Bitmap& bitmap, TextureSampling sampling)
{
    const bool mask = bitmap.channels == 1;
    // Rows are tightly packed. Under the default alignment of 4, a one-channel row 5 pixels wide
    // would be read as 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, mask ? GL_R8 : GL_RGBA8, bitmap.width, bitmap.height, 0,
                 mask ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, bitmap.bytes.data());
    // A mask shows its one channel as grey. The other branch restores the usual channels, since
    // the same texture object may have held a mask before.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, mask ? GL_RED : GL_GREEN);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, mask ? GL_RED : GL_BLUE);

    const bool mipmapped = sampling.filter == TextureFilter::Trilinear;
    const GLint filter = sampling.filter == TextureFilter::Nearest ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = sampling.wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    mipmapped ? GL_LINEAR_MIPMAP_LINEAR : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    // Bind may have raised the base level, and mipmaps are generated from that level, so it has to
    // be back at 0 first.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    if (mipmapped)
        glGenerateMipmap(GL_TEXTURE_2D);
}

} // namespace

GpuAssets::GpuAssets() : builders(BuilderThreads)
{
    // Needs a current context. If the filter is not available, `mostAnisotropy` stays 1, which
    // Bind takes as off.
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));

    // The software rasteriser's anisotropic filter takes minutes over ground seen at a low angle.
    if (std::strstr(extensions, "GL_EXT_texture_filter_anisotropic") &&
        !SoftwareRasteriser::InUse())
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &mostAnisotropy);
}

const GpuMesh& GpuAssets::Upload(Mesh& mesh)
{
    // The layout speaks for the whole mesh, as its buffers belong to the same device.
    const bool present = mesh.uploaded && mesh.uploaded->layout.Valid();
    if (present && mesh.uploaded->revision == mesh.Revision())
        return *mesh.uploaded;
    if (!present)
        mesh.uploaded = std::make_shared<GpuMesh>();

    GpuMesh& gpu = *mesh.uploaded;
    const MeshData& data = mesh.Data();
    // A mesh uploaded a second time is expected to keep changing.
    const GLenum usage = present ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
    gpu.revision = mesh.Revision();
    glBindVertexArray(gpu.layout);
    UploadVertices(data, gpu, usage);
    UploadIndices(data, gpu, usage);
    // A mesh that has lost its weights and shapes still refreshes an existing deformation buffer,
    // because the layout goes on pointing at it and the vertex count may have changed.
    if (!data.boneWeights.empty() || !data.blendShapes.empty() || gpu.deformation.Valid())
        UploadDeformation(data, gpu);
    return gpu;
}

void GpuAssets::UploadVertices(const MeshData& data, GpuMesh& gpu, GLenum usage)
{
    packed.resize(data.positions.size());
    // Vertices without a normal face up.
    for (size_t i = 0; i < packed.size(); ++i)
        packed[i] = {data.positions[i], OrDefault(data.uvs, i), OrDefault(data.colors, i),
                     PackNormal(OrDefault(data.normals, i, Vec3::Up))};

    constexpr size_t Stride = sizeof(Vertex);
    glBindBuffer(GL_ARRAY_BUFFER, gpu.vertices);
    glBufferData(GL_ARRAY_BUFFER, packed.size() * Stride, packed.data(), usage);
    DescribeAttribute(Position, 3, GL_FLOAT, false, Stride, offsetof(Vertex, position));
    // The packed format requires four components; the top two bits are zero, so the fourth reads
    // as 0.
    DescribeAttribute(Normal, 4, GL_INT_2_10_10_10_REV, true, Stride, offsetof(Vertex, normal));
    DescribeAttribute(Uv, 2, GL_FLOAT, false, Stride, offsetof(Vertex, uv));
    DescribeAttribute(VertexColor, 4, GL_UNSIGNED_BYTE, true, Stride, offsetof(Vertex, color));
}

void GpuAssets::Bind(Texture& texture, Use use)
{
    // A camera's target has no pixels to upload, and neither the quality settings nor `use` affect
    // it.
    if (texture.targetSamples > 0) {
        glBindTexture(GL_TEXTURE_2D, TargetOf(texture).ColorTexture());
        return;
    }

    const bool present = texture.uploaded && texture.uploaded->texture.Valid();
    if (!present)
        texture.uploaded = std::make_shared<GpuTexture>();
    GpuTexture& gpu = *texture.uploaded;
    glBindTexture(GL_TEXTURE_2D, gpu.texture);
    // A new copy has revision 0, which could equal the texture's, so its absence is tested too.
    // The fields reset here are those whose parameters UploadPixels has just set; it leaves
    // anisotropy alone, so that field keeps its value.
    if (!present || gpu.revision != texture.revision) {
        UploadPixels(texture.Pixels(), texture.sampling);
        gpu.revision = texture.revision;
        gpu.baseLevel = 0;
        gpu.finestLevelOnly = false;
    }

    const RenderQuality& quality = RenderQuality::Current();
    // Letters stay sharp at every setting.
    const bool letters = texture.Pixels().channels == 1;
    const bool adjustable = use == Use::World && texture.MipCount() > 1 && !letters;
    // Skips the finest levels but leaves at least one: a limit of 3 on a texture with two levels
    // gives level 1.
    const int baseLevel =
        adjustable ? std::min(quality.textureMipLimit, texture.MipCount() - 1) : 0;
    // Parameters stay with the texture object, so the exchange records the new value and calls the
    // device only if it differs. A texture used in both the world and the interface is switched
    // back and forth.
    if (std::exchange(gpu.baseLevel, baseLevel) != baseLevel)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, baseLevel);
    // The interface looks no further, and without a GPU each of its pixels would pay for more.
    const bool finestLevelOnly = use == Use::Interface && letters && texture.MipCount() > 1;
    if (std::exchange(gpu.finestLevelOnly, finestLevelOnly) != finestLevelOnly)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        finestLevelOnly ? GL_LINEAR : GL_LINEAR_MIPMAP_LINEAR);
    const bool anisotropic = adjustable && quality.anisotropicFiltering && mostAnisotropy > 1;
    // A device maximum of 16 gives 8, and one of 4 gives 4. Writing 1 turns the filter off again.
    if (std::exchange(gpu.anisotropic, anisotropic) != anisotropic)
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT,
                        anisotropic ? std::min(mostAnisotropy, WantedAnisotropy) : 1);
}

// Sizes the target on each call, so a change to the texture's size or samples takes effect at the
// next use, whether for drawing into it or through Bind.
RenderTarget& GpuAssets::TargetOf(Texture& texture)
{
    if (!texture.uploaded || !texture.uploaded->texture.Valid())
        texture.uploaded = std::make_shared<GpuTexture>();
    texture.uploaded->target.Resize(texture.Width(), texture.Height(), texture.targetSamples);
    return texture.uploaded->target;
}

} // namespace Zolvan
