/*
 * Two thin wrappers over OpenGL: one builds a linked program from a pair of shader sources, the
 * other switches on a vertex attribute and says where its data lies.
 */
#pragma once

#include <epoxy/gl.h>

#include <cstddef>
#include <utility>

// The least that bare drawing needs, to compare the engine with.

namespace ruxi {

inline unsigned program(const char* vertexSource, const char* fragmentSource) {
    const unsigned name = glCreateProgram();
    for (const auto& [kind, source] :
         {std::pair(GL_VERTEX_SHADER, vertexSource), std::pair(GL_FRAGMENT_SHADER, fragmentSource)}) {
        const unsigned shader = glCreateShader(kind);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(name, shader);
    }
    glLinkProgram(name);
    return name;
}

inline void attribute(unsigned index, int size, unsigned type, bool isShare, int stride, std::size_t offset) {
    glEnableVertexAttribArray(index);
    // The offset counts bytes into whatever buffer is bound to GL_ARRAY_BUFFER now, so buffer and
    // vertex array must be bound before.
    glVertexAttribPointer(index, size, type, isShare, stride, reinterpret_cast<void*>(offset));
}

}  // namespace ruxi
