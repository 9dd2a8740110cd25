#pragma once

#include <GLES2/gl2.h>

namespace zandrel {

/// The functions of OpenGL ES 2 that drawing uses. They are looked up at run time, so that a machine without them gets
/// a sentence instead of a program that does not start.
struct Gl {
    /// Needs a current context.
    Gl();

// clang-format off
#define ZANDREL_GL_FUNCTIONS(USE) \
    USE(AttachShader) USE(BindAttribLocation) USE(BindBuffer) USE(BindFramebuffer) USE(BindTexture) \
    USE(BlendFunc) USE(BufferData) USE(CheckFramebufferStatus) USE(Clear) USE(ClearColor) \
    USE(CompileShader) USE(CreateProgram) USE(CreateShader) USE(DeleteBuffers) USE(DeleteFramebuffers) \
    USE(DeleteProgram) USE(DeleteShader) USE(DeleteTextures) USE(Disable) USE(DrawElements) USE(Enable) \
    USE(EnableVertexAttribArray) USE(Finish) USE(FramebufferTexture2D) USE(GenBuffers) \
    USE(GenFramebuffers) USE(GenTextures) USE(GenerateMipmap) USE(GetError) USE(GetProgramiv) \
    USE(GetShaderInfoLog) USE(GetShaderiv) USE(GetUniformLocation) USE(LinkProgram) USE(ReadPixels) \
    USE(Scissor) USE(ShaderSource) USE(TexImage2D) USE(TexParameteri) USE(TexSubImage2D) USE(Uniform1f) \
    USE(Uniform4f) USE(UniformMatrix3fv) USE(UseProgram) USE(VertexAttribPointer) USE(Viewport)
    // clang-format on

#define ZANDREL_GL_MEMBER(name) decltype(&gl##name) name = nullptr;
    ZANDREL_GL_FUNCTIONS(ZANDREL_GL_MEMBER)
#undef ZANDREL_GL_MEMBER
};

}  // namespace zandrel
