/*
 * Turns the visible entries into lists of draws and issues them to OpenGL. Build comes before any
 * drawing: it fills the arrays of instances, bones and slot colours, which the draws refer to by
 * index. AddInstance records what a renderer's slots share, and AddDraws adds the draws of its
 * slots to the opaque or blended list and to the shadow cascades. Issue then walks a list and sets
 * only the state that differs from the previous draw. Estimate merely counts, from the same
 * entries.
 */
#include "engine/render/gl/DrawList.h"

#include "engine/render/SkinRenderer.h"

namespace Zolvan {
namespace {

/// The length of `slotColors` in mesh.vert.
constexpr size_t MostJoinedSlots = 8;

void SetCapability(GLenum capability, bool on)
{
    on ? glEnable(capability) : glDisable(capability);
}

/// Leaves out of a shader what this draw has no use for.
uint32_t FrameFeatures(const DrawState& state, ViewLighting::Selection lights,
                       const FrameUniforms& frame)
{
    // Either wetness or snow is enough, but only the season shader takes them.
    const bool weathered =
        frame.wetness + frame.snowCover > 0 && state.shader->name == Shaders::SeasonSurface;
    return (weathered ? Feature::Weather : 0) |
           (state.shader->lit && lights.count > 0 ? Feature::LocalLights : 0);
}

/// Very bright light is shown as white. Only so much of a lamp's colour counts, so that a brake
/// light stays red and a beacon blue.
Vec3 Glow(const Color& emission)
{
    constexpr float StrongestColor = 1.7f;
    const Vec3 light = ViewLighting::Linear(emission);
    // Splits the light into its white part and the colour above it, and limits the latter: (5, 1,
    // 1) is white 1 plus (4, 0, 0), which becomes (2.7, 1, 1). A pure white of any strength passes
    // unchanged.
    const Vec3 white = Vec3::One * std::min({light.x, light.y, light.z});
    return white + ClampLength(light - white, StrongestColor);
}

} // namespace

/// The inputs of a slot's material, or what the renderer's property blocks put in their place.
struct DrawList::Overrides {
    Color color;
    Color emission;
    std::shared_ptr<Texture> texture;

    Overrides(const Renderer& renderer, size_t slot, const DrawState& state)
        : color(state.color), emission(state.emission), texture(state.mainTexture)
    {
        // The slot's block comes second so that it wins. Each lookup falls back on the value so
        // far, and a slot beyond the list has no overrides of its own.
        Take(renderer.properties);
        if (slot < renderer.slotProperties.size())
            Take(renderer.slotProperties[slot]);
    }

    void Take(const PropertyBlock& block)
    {
        if (block.Empty())
            return;
        color = block.GetColor("_Color", color);
        emission = block.GetColor("_EmissionColor", emission);
        // A block can replace the texture but not take it away, as null keeps the one before.
        if (auto replacement = block.GetTexture("_MainTex"))
            texture = std::move(replacement);
    }
};

DrawList::DrawList(GpuAssets& assets, Programs& programs, Graphics::FrameStatistics& statistics)
    : assets(assets), programs(programs), statistics(statistics)
{
}

// Adds up what the view would cost if each filled submesh took one draw. Materials and shadows are
// not considered.
void DrawList::Estimate(const VisibleSet& visible, const CameraView& view)
{
    for (const VisibleSet::Entry& entry : visible.Entries()) {
        if (!entry.inView)
            continue;
        const std::shared_ptr<Mesh>& mesh = entry.renderer->MeshFor(view);
        if (!mesh || !assets.Prepare(mesh))
            continue;
        for (const auto& indices : mesh->Data().submeshes)
            statistics.drawCalls += !indices.empty();
        statistics.triangles += mesh->TriangleCount();
    }
}

// Rebuilds all lists for one view. What it stores is relative to that view's position, so the
// lists serve no other view.
void DrawList::Build(const VisibleSet& visible, const CameraView& view,
                     const ViewLighting& lighting, const ShadowMap& shadows,
                     const FrameUniforms& frame)
{
    instances.clear();
    bones.clear();
    slotColors.clear();
    for (auto* draws : {&opaque, &blended, &casters[0], &casters[1]})
        draws->clear();

    for (const VisibleSet::Entry& entry : visible.Entries()) {
        Renderer& renderer = *entry.renderer;
        const Bounds relative{entry.bounds.min - view.position, entry.bounds.max - view.position};
        // Bit i is set when cascade i holds the box, so a caster in the first two gives 0b11.
        uint32_t cascades = 0;
        for (size_t i = 0; entry.castsShadow && i < shadows.Cascades().size(); ++i)
            cascades |= shadows.Cascades()[i].Holds(relative) << i;

        if (!entry.inView && cascades == 0) {
            // It may be in view after the next turn of the camera.
            const std::shared_ptr<Mesh>* waiting = renderer.BoundingMesh();
            // Asks for the bounding mesh, since MeshFor may do the work of building one for this
            // view.
            if (waiting && *waiting && !assets.buildAtOnce)
                assets.Prepare(*waiting);
            continue;
        }

        const std::shared_ptr<Mesh>& mesh = renderer.MeshFor(view);
        // A mesh that is not ready is left out of this frame.
        if (!mesh || !assets.Prepare(mesh))
            continue;
        // Has to come first: the lights and AddDraws both work on the latest instance.
        AddInstance(renderer, *mesh, view);
        // One that merely casts a shadow is not shaded and needs no lights.
        if (entry.inView)
            instances.back().lights = lighting.LightsFor(entry.bounds, renderer.Object().Layer());
        AddDraws(entry, cascades, relative.Center().Length(), frame);
    }

    // The sort is not stable, so instance and slot settle ties. Decals all share one order and are
    // drawn by these two.
    const auto inOrder = [](const Draw& a, const Draw& b) {
        return std::tie(a.order, a.instance, a.slot) < std::tie(b.order, b.instance, b.slot);
    };
    // For opaque draws the order only saves shading, so it may be skipped; for blended ones it
    // decides the picture.
    if (view.occlusionCulling)
        std::ranges::sort(opaque, inOrder);
    std::ranges::sort(blended, inOrder);
}

void DrawList::AddInstance(Renderer& renderer, Mesh& mesh, const CameraView& view)
{
    Instance& instance = instances.emplace_back();
    instance.mesh = &assets.Upload(mesh);
    instance.receivesShadows = renderer.receiveShadows;
    // A mesh that faces the camera is already relative to its position, so its instance keeps the
    // default matrix.
    if (!renderer.FacesCamera()) {
        instance.model = renderer.Object().LocalToWorld();
        const Vec4* axes = instance.model.columns;
        // The sign of the three axes' volume tells a reflection: a scale of (-1, 1, 1) makes it
        // negative. Such a model turns its triangles' winding round, which SetInstance makes up
        // for.
        instance.mirrored = Dot(Cross(axes[0].XYZ(), axes[1].XYZ()), axes[2].XYZ()) < 0;
        // Moves the origin to the camera to keep the numbers small: an object at x = 10005 seen
        // from 10000 is drawn at 5.
        instance.model.columns[3] =
            axes[3] - Vec4{view.position.x, view.position.y, view.position.z};
    }

    // Stays null for a mesh without deformation data, which is then drawn rigid.
    instance.skin = instance.mesh->deformation.Valid() ? renderer.AsSkin() : nullptr;
    if (!instance.skin)
        return;
    std::array<Mat4, MeshData::MaximumBones> pose;
    instance.firstBone = bones.size();
    // A mesh with blend shapes but no bind poses yields no matrices. One is stored even so,
    // because SetInstance reads the first.
    instance.boneCount = std::max<size_t>(instance.skin->PoseMatrices(pose), 1);
    bones.insert(bones.end(), pose.begin(), pose.begin() + instance.boneCount);
}

void DrawList::AddDraws(const VisibleSet::Entry& entry, uint32_t cascades, float distance,
                        const FrameUniforms& frame)
{
    const Renderer& renderer = *entry.renderer;
    const Instance& instance = instances.back();
    // Materials without a submesh, and submeshes without a material, are not drawn.
    const size_t slots = std::min(renderer.materials.size(), instance.mesh->submeshes.size());
    // A mesh with more slots than the shader's array holds falls back to a draw for each.
    const bool single = instance.skin && instance.skin->singleDraw && slots <= MostJoinedSlots;
    // JoinSlots sets colorCount on this same instance, which ends the loop after the one joined
    // draw.
    for (uint32_t slot = 0; slot < slots && instance.colorCount == 0; ++slot) {
        if (!renderer.materials[slot] || instance.mesh->submeshes[slot].count == 0)
            continue;
        const DrawState& state = DrawState::Of(*renderer.materials[slot]);
        // Blossom is left out as soon as winter begins to show.
        if (state.blossom && ShaderGlobals().GetFloat("_ZolvanWinter") > 0)
            continue;
        const Overrides inputs(renderer, slot, state);
        // The slot waits until its textures are ready.
        if ((inputs.texture && !assets.Prepare(inputs.texture)) ||
            (state.secondTexture && !assets.Prepare(state.secondTexture)))
            continue;

        // These bits choose the variant of the program, from what the material, its overrides and
        // the mesh call for.
        const uint32_t features = state.features | (inputs.texture ? Feature::MainTexture : 0) |
                                  (instance.skin ? Feature::Skinned : 0) |
                                  (single ? Feature::SlotColors : 0);
        // Halfway into the night, a tint of 0.4 leaves 0.7 of the colour, while the night glow is
        // added at half strength. The texture is held by a bare pointer, so the material or
        // property block must keep it alive until the draw is issued.
        Draw draw{.state = &state,
                  .mainTexture = inputs.texture.get(),
                  .color = Lerp(inputs.color, inputs.color * state.nightTint, frame.night),
                  .emission =
                      Glow(inputs.emission) + ViewLighting::Linear(state.nightGlow) * frame.night,
                  .twoSided = state.twoSided || renderer.FacesCamera(),
                  .instance = uint32_t(instances.size() - 1),
                  .slot = slot,
                  .indices = instance.mesh->submeshes[slot]};
        // Must come before the draw is copied into any list, so that the shadow covers the joined
        // slots too.
        if (single)
            JoinSlots(renderer, slots, draw);

        const bool solid = state.blend == DrawState::Blend::Opaque;
        if (entry.inView) {
            // Near things first hide far ones before they are shaded. Blending needs the reverse,
            // over the decals.
            draw.program = &programs.Get(*state.shader,
                                         features | FrameFeatures(state, instance.lights, frame));
            // Sorted upwards, solid draws at 3 and 10 keep that order, while blended ones become
            // -10 and -3, the far one first. Minus infinity puts decals before them all.
            draw.order = solid ? distance : (state.decal ? -Math::Infinity : -distance);
            (solid ? opaque : blended).push_back(draw);
        }

        // Blended, unlit and water surfaces cast no shadow.
        if (cascades == 0 || !solid || !state.shader->lit || state.shader->name == Shaders::Water)
            continue;
        // Holes need the texture's alpha. Other casters drop the texture bit, so that more of them
        // share one program and can be joined.
        const uint32_t cutout =
            features & Feature::Cutout ? Feature::Cutout | Feature::MainTexture : 0;
        // The visible list holds its own copy by now, so the draw can be given the shadow program.
        draw.program =
            &programs.Get(Programs::ShadowCaster,
                          Feature::ShadowCaster | (features & (Feature::Skinned | cutout)));
        for (size_t i = 0; i < std::size(casters); ++i) {
            if (cascades >> i & 1)
                AddCaster(casters[i], draw);
        }
    }
}

/// Makes the draw of the latest instance's first slot take in those that follow.
void DrawList::JoinSlots(const Renderer& renderer, size_t slots, Draw& first)
{
    Instance& instance = instances.back();
    // From here on the instance owns a run of slotColors, with one colour per slot in slot order.
    instance.firstColor = slotColors.size();
    instance.colorCount = slots;
    for (size_t slot = 0; slot < slots; ++slot) {
        const std::shared_ptr<Material>& material = renderer.materials[slot];
        // A slot without a material takes the first draw's colour. It still needs an entry, or the
        // later colours would move to the wrong slots.
        slotColors.push_back(material ? Overrides(renderer, slot, DrawState::Of(*material)).color
                                      : first.color);
    }
    // Stretches the range to the end of the last slot, which relies on the submeshes lying one
    // after another. From a first index of 0, with the last slot at 90 and 12 long, the count
    // becomes 102.
    const GpuMesh::Range& last = instance.mesh->submeshes[slots - 1];
    first.indices.count = last.first + last.count - first.indices.first;
    // The colours now come from the slots, so the common one must not tint them. It is reset last
    // because the loop above reads it.
    first.color = Color::White;
}

/// A shadow has no material, so neighbouring slots of a mesh mostly cast theirs in one draw.
void DrawList::AddCaster(std::vector<Draw>& casters, const Draw& draw)
{
    Draw* last = casters.empty() ? nullptr : &casters.back();
    // Indices 0 to 29 followed by 30 to 59 become one draw of 60. Cutouts stay apart since each
    // has its own texture, and so do draws that differ in instance, program or sidedness.
    const bool joins = last && last->instance == draw.instance && last->program == draw.program &&
                       last->twoSided == draw.twoSided &&
                       !(draw.state->features & Feature::Cutout) &&
                       last->indices.first + last->indices.count == draw.indices.first;
    if (joins)
        last->indices.count += draw.indices.count;
    else
        casters.push_back(draw);
}

void DrawList::DrawShadows(size_t cascade, const Mat4& projection)
{
    // Pushes the stored depth a little away from the light, more on steep slopes, so that surfaces
    // do not shadow themselves. It is switched off again because the setting is global and would
    // shift later draws.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.6f, 3);
    Issue(casters[cascade], &projection);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// Draws a list in its order. A projection marks the shadow pass; without one the draws are shaded.
void DrawList::Issue(const std::vector<Draw>& draws, const Mat4* casterProjection)
{
    const Draw* previous = nullptr;
    for (const Draw& draw : draws) {
        // Skipped before `previous` moves on, so that the next draw is compared with the state
        // really set.
        if (!draw.program->linked)
            continue;
        const Instance& instance = instances[draw.instance];
        // Uniforms belong to a program, so after a switch the instance and material have to be set
        // again even if they are the same. This also covers the first draw, which has no
        // predecessor to compare with.
        const bool newProgram = !previous || previous->program != draw.program;
        if (newProgram) {
            glUseProgram(draw.program->object);
            if (casterProjection)
                glUniformMatrix4fv(draw.program->casterProjection, 1, GL_FALSE,
                                   casterProjection->Data());
        }
        if (newProgram || previous->instance != draw.instance)
            SetInstance(*draw.program, instance);
        if (newProgram || previous->state != draw.state || previous->color != draw.color ||
            previous->emission != draw.emission || previous->mainTexture != draw.mainTexture ||
            previous->twoSided != draw.twoSided)
            SetMaterial(draw, casterProjection != nullptr);
        previous = &draw;

        const GpuMesh::Range& range = draw.indices;
        // OpenGL takes the start as an offset in bytes: index 30 lies at byte 120.
        glDrawElements(GL_TRIANGLES, GLsizei(range.count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(range.first * sizeof(uint32_t)));
        // Shadow draws are counted too.
        ++statistics.drawCalls;
        statistics.triangles += range.count / 3;
    }
}

void DrawList::SetMaterial(const Draw& draw, bool casting)
{
    const Program& program = *draw.program;
    const DrawState& state = *draw.state;
    const bool additive = state.blend == DrawState::Blend::Additive;
    const bool solid = state.blend == DrawState::Blend::Opaque;
    SetCapability(GL_CULL_FACE, !draw.twoSided);
    SetCapability(GL_DEPTH_TEST, state.depthTest);
    SetCapability(GL_BLEND, !solid);
    // Blended surfaces leave the depth alone, so that they do not hide what is drawn after them.
    glDepthMask(solid);
    // The last two factors keep the target's alpha as it was, whatever is blended over it.
    glBlendFuncSeparate(GL_SRC_ALPHA, additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);

    glUniform4fv(program.finishInputs, 1, &state.finishInputs.x);
    if (draw.mainTexture)
        assets.Bind(*draw.mainTexture, GpuAssets::Use::World);
    // A shadow needs no more than the inputs for cutting holes; colour and light have no effect on
    // it.
    if (casting)
        return;

    glUniform4f(program.mainColor, draw.color.r, draw.color.g, draw.color.b, draw.color.a);
    glUniform3fv(program.emission, 1, &draw.emission.x);
    glUniform4fv(program.seasonInputs, 1, &state.seasonInputs.x);
    glUniform1f(program.depthBias, state.depthBias);
    glUniform2f(program.blending, !solid, additive);
    if (state.secondTexture) {
        glActiveTexture(GL_TEXTURE0 + Binding::SecondTexture);
        assets.Bind(*state.secondTexture, GpuAssets::Use::World);
        // The main texture is bound without choosing a unit, so unit 0 has to be active again.
        glActiveTexture(GL_TEXTURE0);
    }
}

void DrawList::SetInstance(const Program& program, const Instance& instance)
{
    glBindVertexArray(instance.mesh->layout);
    // Clockwise triangles face the front; a mirrored model has them the other way round.
    glFrontFace(instance.mirrored ? GL_CCW : GL_CW);
    glUniformMatrix4fv(program.model, 1, GL_FALSE, instance.model.Data());
    glUniform1f(program.receiveShadows, instance.receivesShadows);
    glUniform1ui(program.lightIndices, instance.lights.indices);
    glUniform1i(program.lightCount, instance.lights.count);
    if (!instance.skin)
        return;

    const auto& shapes = instance.skin->blendWeights;
    const int weights = instance.skin->bonesPerVertex;
    glUniformMatrix4fv(program.bones, GLsizei(instance.boneCount), GL_FALSE,
                       bones[instance.firstBone].Data());
    // Turns the percentages of the first three shapes into fractions, 50 into 0.5.
    glUniform3f(program.blendWeights, shapes[0] / 100, shapes[1] / 100, shapes[2] / 100);
    // Switches off the influences beyond bonesPerVertex: 2 gives (1, 1, 0, 0). The first one stays
    // on even for 0, in line with the clamp in BakeInto.
    glUniform4f(program.weightMask, 1, weights > 1, weights > 2, weights > 3);
    if (instance.colorCount > 0)
        glUniform4fv(program.slotColors, GLsizei(instance.colorCount),
                     &slotColors[instance.firstColor].r);
}

} // namespace Zolvan
