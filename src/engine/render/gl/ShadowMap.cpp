#include "engine/render/gl/ShadowMap.h"

#include "engine/render/RenderQuality.h"
#include "engine/render/gl/Programs.h"
#include "engine/render/gl/RenderTarget.h"

namespace Zolvan {
namespace {

/// How much of the shadow distance the sharper cascade covers.
constexpr float NearShare = 0.27f;
/// Metres towards the sun from which a tower or a hill still shades the view.
constexpr float CasterReach = 220;
constexpr float SoftnessTexels = 1.1f;

/// The smallest sphere about a point of the view's axis that holds all of the view within a range.
/// Its size does not depend on where the camera looks, which keeps the texels steady.
struct Sphere {
    float ahead;
    float radius;
};

Sphere AroundView(const CameraView& view, float range)
{
    const float cornerCosine = 1 / std::sqrt(1 + view.halfExtent.LengthSquared());
    const float ahead = range * std::min(cornerCosine, 0.5f / cornerCosine);
    return {ahead, std::sqrt(range * range + ahead * ahead - 2 * range * ahead * cornerCosine)};
}

/// How far the point lies past the last line of a grid that is fixed in the world.
float PastTexel(Vec3 camera, Vec3 offset, Vec3 axis, float texel)
{
    const double along = double(camera.x) * axis.x + double(camera.y) * axis.y +
                         double(camera.z) * axis.z + Dot(offset, axis);
    return float(Math::Repeat(along, double(texel)));
}

} // namespace

bool ShadowMap::Cascade::Holds(const Bounds& relativeToCamera) const
{
    return relativeToCamera.Transformed(projection).Overlaps({-Vec3::One, Vec3::One});
}

void ShadowMap::Fit(const CameraView& view, bool wanted, FrameUniforms& frame)
{
    const RenderQuality& quality = RenderQuality::Current();
    const float range = std::min(quality.shadowDistance, view.farClip);
    count = 0;
    frame.shadowDistance = 0;
    if (!wanted || quality.shadows == ShadowQuality::Off || range <= 0) {
        Allocate(std::max(resolution, 1));
        return;
    }

    Allocate(quality.shadowResolution);
    count = quality.shadowCascades >= 2 ? 2 : 1;
    frame.shadowDistance = range;
    frame.shadowSoftness = quality.shadows == ShadowQuality::Soft ? SoftnessTexels / resolution : 0;

    const Quat facing = Quat::LookRotation(
        -frame.toSun, std::abs(frame.toSun.y) > 0.99f ? Vec3::Forward : Vec3::Up);
    const Mat4 clipToTexture = Mat4::Compose(Vec3::One / 2, {}, Vec3::One / 2);
    for (size_t i = 0; i < count; ++i) {
        const Sphere sphere = AroundView(view, i + 1 < count ? range * NearShare : range);
        const float half = sphere.radius * 1.03f;
        const float texel = 2 * half / resolution;
        Vec3 center = view.forward * sphere.ahead;
        for (const Vec3 axis : {facing * Vec3::Right, facing * Vec3::Up})
            center -= axis * PastTexel(view.position, center, axis, texel);

        cascades[i].projection =
            Mat4::Orthographic({-half, -half}, {half, half}, -half - CasterReach, half) *
            Mat4::Compose(center, facing).Inverse();
        frame.shadowMatrices[i] = clipToTexture * cascades[i].projection;
        (i == 0 ? frame.shadowTexels.x : frame.shadowTexels.y) = texel;
    }
    if (count == 1)
        frame.shadowMatrices[1] = frame.shadowMatrices[0];
}

void ShadowMap::Allocate(int texels)
{
    if (std::exchange(resolution, texels) == texels)
        return;
    depth = CreateAttachment(GL_DEPTH_COMPONENT16, GL_LINEAR, 2 * texels, texels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glBindTexture(GL_TEXTURE_2D, 0);
    framebuffer = GlObject(GlObject::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
}

void ShadowMap::Begin(size_t cascade) const
{
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(int(cascade) * resolution, 0, resolution, resolution);
    glDepthMask(GL_TRUE);
    if (cascade == 0)
        glClear(GL_DEPTH_BUFFER_BIT);
}

void ShadowMap::BindForReading() const
{
    glActiveTexture(GL_TEXTURE0 + Binding::ShadowMap);
    glBindTexture(GL_TEXTURE_2D, depth);
    glActiveTexture(GL_TEXTURE0);
}

} // namespace Zolvan
