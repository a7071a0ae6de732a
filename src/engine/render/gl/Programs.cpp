#include "engine/render/gl/Programs.h"

#include "engine/core/Log.h"
#include "engine/render/ShaderSources.h"

namespace Zolvan {
namespace {

constexpr std::string_view Preamble =
    "#version 300 es\nprecision highp float;\nprecision highp int;\n";

/// In the order of the bits of `Feature`.
constexpr std::string_view FeatureMacros[] = {
    "MAIN_TEXTURE", "WORLD_UV",      "MASONRY", "DETAIL",  "BUMP",         "WINDOWS",     "CUTOUT",
    "SKINNED",      "SHADOW_CASTER", "PLANT",   "WEATHER", "LOCAL_LIGHTS", "SLOT_COLORS", "DARK"};
static_assert(1 << std::size(FeatureMacros) == Feature::End);

/// Appends the file with its `#include "file"` lines replaced by those files.
void AppendSource(std::string_view file, std::string& text)
{
    constexpr std::string_view Directive = "#include \"";
    std::string_view rest = ShaderSource(file);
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
    glDeleteShader(stage);
}

Program Link(const Shader& shader, uint32_t features)
{
    std::string header(Preamble);
    if (!shader.variant.empty())
        header += fmt::format("#define {}\n", shader.variant);
    for (size_t bit = 0; bit < std::size(FeatureMacros); ++bit) {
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
        return {};
    }

    Program program{std::move(object), true};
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

const Program& Programs::Get(const Shader& shader, uint32_t features)
{
    const std::pair key(&shader, features);
    const auto found = compiled.find(key);
    if (found != compiled.end())
        return found->second;
    return compiled.emplace(key, Link(shader, features)).first->second;
}

} // namespace Zolvan
