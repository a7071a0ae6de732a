/*
 * Builds shader programs from source files and feature bits, and keeps each under its shader and
 * bits. Get is the one way in: it adds the bits that every program has, looks the variant up and
 * links it if it is missing. Link puts a header of macros before both stages, then sets the
 * texture units and the uniform block. On a GPU the constructor also queues the variants that
 * BuildAhead compiles one at a time through Get.
 */
#include "engine/render/gl/Programs.h"

#include "engine/core/Log.h"
#include "engine/render/ShaderSources.h"

namespace Zolvan {
namespace {

constexpr std::string_view Preamble =
    "#version 300 es\nprecision highp float;\nprecision highp int;\n";

/// In the order of the bits of `Feature`.
constexpr std::string_view FeatureMacros[] = {
    "MAIN_TEXTURE", "WORLD_UV",     "MASONRY",     "DETAIL",        "BUMP",
    "WINDOWS",      "CUTOUT",       "SKINNED",     "SHADOW_CASTER", "PLANT",
    "WEATHER",      "LOCAL_LIGHTS", "SLOT_COLORS", "DARK",          "ANY_FRAME"};
// This checks the number of names, not their order: two swapped names would still compile and
// switch on the wrong code.
static_assert(1 << std::size(FeatureMacros) == Feature::End);

/// Appends the file with its `#include "file"` lines replaced by those files.
void AppendSource(std::string_view file, std::string& text)
{
    constexpr std::string_view Directive = "#include \"";
    std::string_view rest = ShaderSource(file);
    // Each round copies the text before the directive, then pastes the file named between the
    // quotes. A file included twice is pasted twice, so includes must not form a circle.
    for (size_t at = rest.find(Directive); at != rest.npos; at = rest.find(Directive)) {
        text += rest.substr(0, at);
        rest.remove_prefix(at + Directive.size());
        const size_t end = rest.find('"');
        AppendSource(rest.substr(0, end), text);
        rest.remove_prefix(end + 1);
    }
    text += rest;
}

void AttachStage(GLuint program, GLenum kind, std::string_view file, std::string text)
{
    AppendSource(file, text);
    const GLuint stage = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(stage, 1, &source, nullptr);
    glCompileShader(stage);

    GLint succeeded = GL_FALSE;
    glGetShaderiv(stage, GL_COMPILE_STATUS, &succeeded);
    if (!succeeded) {
        char reason[2048] = "";
        glGetShaderInfoLog(stage, sizeof reason, nullptr, reason);
        Log::Error("Shader {} does not compile: {}", file, reason);
    }
    glAttachShader(program, stage);
    // An attached stage is only marked for deletion and goes when the program does.
    glDeleteShader(stage);
}

Program Link(const Shader& shader, uint32_t features)
{
    // GLSL wants `#version` first, and the macros must precede the code that tests them.
    std::string header(Preamble);
    if (!shader.variant.empty())
        header += fmt::format("#define {}\n", shader.variant);
    for (size_t bit = 0; bit < std::size(FeatureMacros); ++bit) {
        // Features of 5, binary 101, define MAIN_TEXTURE and MASONRY.
        if (features >> bit & 1)
            header += fmt::format("#define {}\n", FeatureMacros[bit]);
    }

    GlObject object(GlObject::Kind::Program);
    AttachStage(object, GL_VERTEX_SHADER, shader.vertexFile, header);
    AttachStage(object, GL_FRAGMENT_SHADER, shader.fragmentFile, header);
    glLinkProgram(object);
    GLint linked = GL_FALSE;
    glGetProgramiv(object, GL_LINK_STATUS, &linked);
    if (!linked) {
        char reason[2048] = "";
        glGetProgramInfoLog(object, sizeof reason, nullptr, reason);
        Log::Error("Shader {} does not link: {}", shader.name, reason);
        // Get stores this empty program as well, so a failed variant is not compiled again and
        // callers see `linked` as false.
        return {};
    }

    // The remaining members find their locations through Locate, which reads `object` and
    // `linked`. Those two must therefore stay declared first.
    Program program{std::move(object), true};
    // glUniform1i acts on the program in use and ignores a location of -1. The program remembers
    // its units, so setting them once is enough.
    glUseProgram(program.object);
    glUniform1i(program.Locate("mainTexture"), Binding::MainTexture);
    glUniform1i(program.Locate("secondTexture"), Binding::SecondTexture);
    glUniform1i(program.Locate("shadowMap"), Binding::ShadowMap);
    glUniform1i(program.Locate("backdrop"), Binding::Backdrop);
    const GLuint frame = glGetUniformBlockIndex(program.object, "Frame");
    if (frame != GL_INVALID_INDEX)
        glUniformBlockBinding(program.object, frame, Binding::Frame);
    return program;
}

} // namespace

Programs::Programs(bool software) : always(software ? 0 : Feature::AnyFrame)
{
    if (software)
        return;

    using namespace Feature;
    using namespace Shaders;
    constexpr uint32_t Placed = MainTexture | WorldUv;
    constexpr uint32_t Body = MainTexture | Skinned;
    // What the streets, the rooms and whoever is there take, whatever the settings.
    const struct {
        const Shader* shader;
        std::vector<uint32_t> variants;
    } city[] = {
        {Shader::Find(SeasonSurface),
         {0, MainTexture, MainTexture | Masonry, MainTexture | Detail, MainTexture | Windows,
          Placed, Placed | Plant}},
        {Shader::Find(Standard),
         {0, MainTexture, MainTexture | Masonry, MainTexture | Windows, Placed, Skinned,
          Skinned | SlotColors, Body}},
        {Shader::Find(CitizenSkin), {0, Body, Body | SlotColors}},
        {Shader::Find(CitizenFabric), {Body | Bump, Body | Bump | SlotColors}},
        {Shader::Find(VehicleComic), {0}},
        {Shader::Find(StreetDecal), {0}},
        {Shader::Find(Water), {0}},
        {Shader::Find(Effects), {0}},
        {Shader::Find(Unlit), {0, MainTexture}},
        {Shader::Find(WorldSign), {MainTexture}},
        {&Programs::ShadowCaster, {Feature::ShadowCaster, Feature::ShadowCaster | Skinned}},
        {&Backdrop, {0}},
        {Shader::Find(WorldSky), {0}},
        {Shader::Find(ComicOutline), {0, Detail}},
        {&Copy, {0}},
    };
    // BuildAhead takes from the back, so the last entries of the table are built first.
    for (const auto& [shader, variants] : city) {
        for (const uint32_t features : variants)
            expected.emplace_back(shader, features);
    }
}

const Program& Programs::Get(const Shader& shader, uint32_t features)
{
    // On a GPU, asking with or without Weather thus leads to the same key and one program.
    features |= always;
    const std::pair key(&shader, features);
    const auto found = compiled.find(key);
    if (found != compiled.end())
        return found->second;
    // The key holds the shader's address, so the shader must outlive this map. Returned references
    // stay valid, as a std::map does not move its entries.
    return compiled.emplace(key, Link(shader, features)).first->second;
}

void Programs::BuildAhead()
{
    const size_t before = compiled.size();
    // Variants that Get has already built are dropped without cost; the loop stops after the first
    // that adds an entry, linked or not.
    while (!expected.empty() && compiled.size() == before) {
        const auto [shader, features] = expected.back();
        expected.pop_back();
        Get(*shader, features);
    }
}

} // namespace Zolvan
