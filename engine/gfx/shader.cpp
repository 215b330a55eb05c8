/*
 * Turns one file of GLSL into a linked program plus what materials need to know about it. Load
 * reads the file, and Compile runs the steps in order: ReadPragmas, Build, then ListUniforms,
 * which needs the linked program. A failure to read, compile or link is logged and gives no
 * shader, and ShaderLibrary remembers that result by name too.
 */
#include "engine/gfx/shader.h"

#include <GLES3/gl3.h>

#include <sstream>

#include "engine/console/console.h"
#include "engine/files/files.h"

namespace engine {
namespace {

// The text begins right after the bracket because #version must come first in a shader. VERTEX is
// defined here and not in FragmentStart, which is how one file yields both stages.
constexpr const char* VertexStart = R"(#version 300 es
#define VERTEX
precision highp float;
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 uv0;
layout(location = 3) in vec2 uv1;
layout(location = 4) in vec2 uv2;
layout(location = 5) in vec2 uv3;
uniform mat4 worldToScreen;
vec4 Premultiply(vec4 c) { return vec4(c.rgb * c.a, c.a); }
)";

// For files without a vertex stage. Its outputs uv and tint must match PlainFragmentInputs in name
// and type, or the program doesn't link.
constexpr const char* PlainVertexStage = R"(out vec2 uv;
out vec4 tint;
void main() {
    gl_Position = worldToScreen * vec4(position, 1.0);
    uv = uv0;
    tint = Premultiply(color);
}
)";

constexpr const char* FragmentStart = R"(#version 300 es
precision highp float;
out vec4 fragment;
vec4 Premultiply(vec4 c) { return vec4(c.rgb * c.a, c.a); }
)";

constexpr const char* PlainFragmentInputs = R"(in vec2 uv;
in vec4 tint;
)";

// Serves shaders and programs alike, as the functions that ask are passed in. The first line of
// the log is all that is kept.
std::string LogOf(GLuint object, decltype(glGetShaderiv) get, decltype(glGetShaderInfoLog) read) {
    GLint length = 0;
    get(object, GL_INFO_LOG_LENGTH, &length);
    std::string log(std::size_t(length), '\0');
    if (length > 0) read(object, length, nullptr, log.data());
    // The explicit length 2 makes the zero byte part of the search set; without it the set would
    // end after the newline.
    return log.substr(0, log.find_first_of(std::string_view("\n\0", 2)));
}

GraphicsHandle CompileStage(GLenum kind, std::initializer_list<const char*> sources, const std::string& name) {
    const GLuint number = glCreateShader(kind);
    GraphicsHandle stage(number, [](std::uint32_t used) { glDeleteShader(used); });
    glShaderSource(number, GLsizei(sources.size()), sources.begin(), nullptr);
    glCompileShader(number);
    GLint compiled = 0;
    glGetShaderiv(number, GL_COMPILE_STATUS, &compiled);
    if (compiled) return stage;
    LogError("The shader \"" + name + "\" doesn't compile: " + LogOf(number, glGetShaderiv, glGetShaderInfoLog));
    return {};
}

}  // namespace

std::shared_ptr<const Shader> Shader::Load(const std::string& path, std::string name) {
    if (const std::optional<std::string> source = ReadWholeFile(path)) return Compile(*source, std::move(name));
    LogError("The shader " + path + " can't be read");
    return nullptr;
}

std::shared_ptr<const Shader> Shader::Compile(const std::string& source, std::string name) {
    // The constructor is private, which rules out std::make_shared.
    const std::shared_ptr<Shader> shader(new Shader(std::move(name)));
    shader->ReadPragmas(source);
    // Without graphics the shader still knows its blend mode and defaults, but has no program and
    // no uniforms.
    if (!GraphicsHandle::CanDraw()) return shader;
    if (!shader->Build(source)) return nullptr;
    shader->ListUniforms();
    return shader;
}

void Shader::ReadPragmas(const std::string& source) {
    static const std::unordered_map<std::string, BlendMode> modes{{"alpha", BlendMode::Alpha},
                                                                  {"additive", BlendMode::Additive},
                                                                  {"multiply", BlendMode::Multiply},
                                                                  {"opaque", BlendMode::Opaque}};
    std::istringstream lines(source);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string pragma, kind, name;
        if (!(words >> pragma >> kind >> name) || pragma != "#pragma") continue;
        if (const auto mode = modes.find(name); kind == "blend" && mode != modes.end()) blend_ = mode->second;
        if (kind != "parameter") continue;
        Vec4 value;
        words >> value.x;
        // "0.01" alone fails here and becomes a single number; "1 0 0 1" becomes a Vec4. Two or
        // three numbers count as one, the first.
        if (words >> value.y >> value.z >> value.w) {
            defaults_.Set(name, value);
        } else {
            defaults_.Set(name, value.x);
        }
    }
}

bool Shader::Build(const std::string& source) {
    const bool hasVertexStage = source.find("#ifdef VERTEX") != std::string::npos;
    const char* file = source.c_str();
    // The driver counts lines from here on as the file does.
    const char* firstLine = "#line 1\n";
    const GraphicsHandle vertex =
        CompileStage(GL_VERTEX_SHADER,
                     {VertexStart, hasVertexStage ? firstLine : PlainVertexStage, hasVertexStage ? file : ""}, name_);
    if (!vertex.Number()) return false;
    const GraphicsHandle fragment = CompileStage(
        GL_FRAGMENT_SHADER, {FragmentStart, hasVertexStage ? "" : PlainFragmentInputs, firstLine, file}, name_);
    if (!fragment.Number()) return false;

    const GLuint number = glCreateProgram();
    // Owned before linking, so a program that fails to link is freed with the shader. The stages
    // may go at the end of this function: GL keeps attached ones until the program is deleted.
    handle_ = {number, [](std::uint32_t used) { glDeleteProgram(used); }};
    glAttachShader(number, vertex.Number());
    glAttachShader(number, fragment.Number());
    glLinkProgram(number);
    GLint linked = 0;
    glGetProgramiv(number, GL_LINK_STATUS, &linked);
    if (linked) return true;
    LogError("The shader \"" + name_ + "\" doesn't link: " + LogOf(number, glGetProgramiv, glGetProgramInfoLog));
    return false;
}

void Shader::ListUniforms() {
    const GLuint number = handle_.Number();
    GLint count = 0, units = 0;
    glGetProgramiv(number, GL_ACTIVE_UNIFORMS, &count);
    // glUniform1i below writes to the program in use.
    glUseProgram(number);
    for (GLint i = 0; i < count; ++i) {
        char name[128];
        GLint size = 0;
        Uniform uniform;
        glGetActiveUniform(number, GLuint(i), sizeof name, nullptr, &size, &uniform.type, name);
        uniform.name = name;
        uniform.location = glGetUniformLocation(number, name);
        if (uniform.name == "worldToScreen") {
            worldToScreen_ = uniform.location;
            continue;
        }
        // Texture units are dealt out once here, in the order the driver lists the samplers: 0, 1,
        // 2.
        if (uniform.type == GL_SAMPLER_2D) glUniform1i(uniform.location, uniform.unit = units++);
        uniforms_.push_back(std::move(uniform));
    }
}

bool Shader::HasParameter(std::string_view name) const {
    return defaults_.Find(name) || std::any_of(uniforms_.begin(), uniforms_.end(),
                                               [&](const Uniform& uniform) { return uniform.name == name; });
}

std::shared_ptr<const Shader> ShaderLibrary::Find(const std::string& name) {
    // The entry is made before loading, so a failed shader stays as null and isn't read or logged
    // again.
    const auto [entry, isNew] = shaders_.try_emplace(name);
    if (isNew) entry->second = Shader::Load(folder_ + "/" + name + ".glsl", name);
    return entry->second;
}

}  // namespace engine
